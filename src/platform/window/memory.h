// How a program with a window gets its memory. Without a graphics card the driver keeps all pictures in it, and needs
// tens of megabytes at once as a screen opens.
#pragma once

namespace Vantrell {

// Asks the system for large pages, since thousands of small ones would hold such a screen up. The C library takes this
// wish only as a program starts, so the first call begins the program anew: make it at the very top of main().
void UseLargePages(char** arguments);

}  // namespace Vantrell
