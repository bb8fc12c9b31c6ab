// Switches that belong to this device: sound, graphics, controls.
#pragma once

namespace Vantrell::Game {

class DeviceSettings {};

}  // namespace Vantrell::Game
