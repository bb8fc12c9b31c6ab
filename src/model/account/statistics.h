// How many races the player has finished, in all and since the app was opened.
#pragma once

namespace Vantrell::Game {

class Statistics {};

}  // namespace Vantrell::Game
