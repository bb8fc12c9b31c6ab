// Shows those who are high in the air where they come down. Once the ground ahead would leave the picture, the camera
// stays below them as far as their heads allow, and then shows more of the track.
#pragma once

namespace Vantrell::Qelm {
class PlayerEntity;
}

namespace Vantrell::Game {

struct HighView {
    // In each simulated frame. The offset is how far above the runner the camera usually stands, and the height that of
    // the track that it usually shows.
    void Follow(const Qelm::PlayerEntity& runner, float offset, float height);

    float Sinking = 0;   // how far the camera stands below its usual place
    float Widening = 1;  // how much more of the track it shows
};

}  // namespace Vantrell::Game
