// A runner's portrait in a ring of its colour, on the race bar and wherever else the race shows who is meant.
// The ring goes dark for a moment when a rival has knocked the runner out; marks tell that it has left or is home.
#pragma once

#include <vector>

#include "platform/canvas/image.h"
#include "race/runner/player.h"

namespace Vantrell::Game {

class ModelIcon;

enum class Side { Own, Friend, Rival };
Side GetSide(const Qelm::PlayerEntity& runner);

class RunnerBadge final : public Component {
public:
    static const ObjectType<RunnerBadge> Type;

    void Show(Player& player);
    const Qelm::PlayerEntity& GetRunner() const { return *_runner; }
    Color GetColor() const { return _color; }

private:
    void OnLateFrame() override;

    Ref<Graphic> _ring;
    Ref<ModelIcon> _portrait;
    Ref<SceneObject> _disconnected, _finished;
    Color _localPlayerColour, _friendColour, _deadFrameColour;
    std::vector<Color> _otherPlayerColours;
    float _deadColourFrameDuration = 1;

    const Qelm::PlayerEntity* _runner = nullptr;
    Color _color;
    Subscription _deaths;
    float _deathTimer = 0;
    bool _hasLeft = false;  // before the finish; the body may run on and cross it
};

}  // namespace Vantrell::Game
