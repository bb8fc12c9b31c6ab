// Finds the mistakes in all scenes, templates and assets below data/ before a player does.
#pragma once

#include <string>
#include <vector>

namespace Vantrell {

// One line for each mistake. Needs a world, and the rooms of all classes that the files name:
//   scenes/greeting.json: Host/Flag: Greeter._seconds: a number was expected
std::vector<std::string> FindDataMistakes();

}  // namespace Vantrell
