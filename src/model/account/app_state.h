// What the app is busy with on this device, and when it may ask the player for something.
#pragma once

namespace Vantrell::Game {

class AppState {};

}  // namespace Vantrell::Game
