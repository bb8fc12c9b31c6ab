#include "race/camera/high_view.h"

#include <algorithm>

#include "model/display/race_geometry.h"
#include "simulation/entities/player_entity.h"

namespace Vantrell::Game {

namespace {

constexpr float strip = 1.5f;         // how much of the ground the picture shows
constexpr float head = 1.85f;         // above a runner's place
constexpr float marker = 3.8f;        // likewise: the upper end of the one over its head
constexpr float progressBar = 0.86f;  // its lower edge, as a share of the picture from below
constexpr float mostWidening = 1.5f;
constexpr float sinkingInAFrame = 0.7f;  // as fast as runners rise
constexpr float wideningInAFrame = 0.025f;

// How far below the runner there is something to stand on, if one looks that way; 0 where there is nothing.
float FindDepth(const Qelm::PlayerEntity& runner, NOX::Vector2D way) {
    constexpr int carries = NOX::NOXLayer::TerrainLayer | NOX::NOXLayer::CloudLayer;
    const NOX::Vector2D place = runner.GetPosition(0);
    const auto& hits = runner.RaycastAllBodies(place, place + way, carries);
    const auto highest = std::ranges::max_element(hits, {}, [](const auto* hit) { return hit->CollisionPoint.Y; });
    return highest == hits.end() ? 0 : NOX::FixedMath::ToFloat(place.Y - (*highest)->CollisionPoint.Y);
}

// That of where the fall from a high jump ends. Of a pit's floor and its far edge the nearer counts: a single look
// would jump from one to the other, and the picture with it.
float FindDepthOfGround(const Qelm::PlayerEntity& runner) {
    const float steep = FindDepth(runner, {NOX::FixedMath::Create(30), NOX::FixedMath::Create(-40)});
    const float flat = FindDepth(runner, {NOX::FixedMath::Create(37), NOX::FixedMath::Create(-34)});
    return steep > 0 && flat > 0 ? std::min(steep, flat) : std::max(steep, flat);
}

void Approach(float& value, float target, float step) { value += std::clamp(target - value, -step, step); }

}  // namespace

void HighView::Follow(const Qelm::PlayerEntity& runner, float offset, float height) {
    const float below = FindDepthOfGround(runner) + strip;
    Approach(Widening, std::clamp((below + marker) / (progressBar * height), 1.0f, mostWidening), wideningInAFrame);
    const float shown = height * Widening;
    const float lowest = head - (progressBar - 0.5f) * shown;
    Approach(Sinking, offset - std::min(offset, std::max(shown / 2 - below, lowest)), sinkingInAFrame);
}

}  // namespace Vantrell::Game
