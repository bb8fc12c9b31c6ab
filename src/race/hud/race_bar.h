// The strip at the top: a portrait for each runner, placed by how far it has come. Those that would cover each other
// stand side by side round their middle, and share one arrow.
#pragma once

#include <span>
#include <vector>

#include "platform/canvas/image.h"
#include "widgets/sequencer/sequencer.h"

namespace Vantrell::Game {

class RunnerBadge;

struct RaceBarSpot {
    float X = 0;
    bool HasFinished = false;
    int GroupSize = 1;     // of the group that it was placed in last
    bool HasArrow = true;  // the leftmost of a group has the arrow of all
};
void GroupRaceBarSpots(std::span<RaceBarSpot> spots, float threshold);

class RaceBar final : public Component {
public:
    static const ObjectType<RaceBar> Type;

private:
    struct Marker {
        Ref<RunnerBadge> badge;
        Ref<Graphic> arrow;
    };

    void OnStart() override;
    void OnLateFrame() override;
    void Place(const Marker& marker, const RaceBarSpot& spot) const;

    Ref<SceneObject> _marker;      // is copied for each runner
    Ref<FillableGraphic> _ownWay;  // as far as the player has come
    Ref<Core::Sequencer> _outSequencer;
    float _groupingThreshold = 35;
    float _localPlayerScale = 1.25f;
    Color _groupedColor{0.5f, 0.5f, 0.5f, 1};

    std::vector<Marker> _markers;
    std::vector<RaceBarSpot> _spots;
};

}  // namespace Vantrell::Game
