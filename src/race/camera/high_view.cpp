#include "race/camera/high_view.h"

#include <algorithm>
#include <optional>

#include "model/display/race_geometry.h"
#include "simulation/entities/player_entity.h"

namespace Vantrell::Game {

namespace {

constexpr float strip = 1.5f;         // how much of the ground the picture shows
constexpr float head = 1.85f;         // above a runner's place
constexpr float highestHead = 0.86f;  // a share of the picture, from below; the bar with the race's progress is above
constexpr float mostWidening = 1.5f;
constexpr float sinkingInAFrame = 0.7f;  // as fast as runners rise
constexpr float wideningInAFrame = 0.025f;

// How far below the runner the ground is where the fall from a high jump ends; 0 where there is none.
float FindDepthOfGround(const Qelm::PlayerEntity& runner) {
    constexpr NOX::Vector2D way{NOX::FixedMath::Create(30), NOX::FixedMath::Create(-40)};
    const NOX::Vector2D place = runner.GetPosition(0);
    std::optional<NOX::Fixed> ground;
    for (const auto* hit : runner.RaycastAllBodies(place, place + way, NOX::NOXLayer::HitTerrain)) {
        if (hit->Terrain) ground = std::max(ground.value_or(hit->CollisionPoint.Y), hit->CollisionPoint.Y);
    }
    return ground ? NOX::FixedMath::ToFloat(place.Y - *ground) : 0;
}

void Approach(float& value, float target, float step) { value += std::clamp(target - value, -step, step); }

}  // namespace

void HighView::Follow(const Qelm::PlayerEntity& runner, float offset, float height) {
    const float below = FindDepthOfGround(runner) + strip;
    Approach(Widening, std::clamp((below + head) / (highestHead * height), 1.0f, mostWidening), wideningInAFrame);
    const float shown = height * Widening;
    const float lowest = head - (highestHead - 0.5f) * shown;
    Approach(Sinking, offset - std::min(offset, std::max(shown / 2 - below, lowest)), sinkingInAFrame);
}

}  // namespace Vantrell::Game
