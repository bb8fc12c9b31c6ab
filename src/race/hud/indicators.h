// Bubbles that point at a place of the race, and wait at the screen's edge when that is out of sight: a hit of the
// player's that nobody saw, and what a runner says.
#pragma once

#include <array>
#include <vector>

#include "platform/canvas/image.h"
#include "platform/text/text.h"
#include "race/runner/player.h"
#include "widgets/sequencer/sequencer.h"

namespace Vantrell::Game {

class Indicator final : public Component {
public:
    static const ObjectType<Indicator> Type;
    enum class EIndicatorArrowState { LEFT, RIGHT, DOWN, UP };

    static EIndicatorArrowState GetArrowState(Vector3 worldPosition);  // down for what is in sight

    void Show(Sprite* icon, Vector3 worldPosition);
    void Follow(Player& player) { _player = &player; }
    void Park(Transform& display) { _display = &display; }  // beside it, and pointing to it, for good
    void IncrementCombo();
    void TurnOff();

    bool IsParked() const { return _display; }
    bool IsTurnedOff() const { return _turnedOff; }
    const Sprite* GetIcon() const { return _icon->GetSprite(); }
    EIndicatorArrowState GetArrowState() const {
        return _display ? EIndicatorArrowState::RIGHT : GetArrowState(_worldPos);
    }

private:
    void OnLateFrame() override;

    Ref<Image> _icon;
    Ref<Transform> _arrow;  // points down at first
    Ref<Text> _comboText;
    Ref<Core::Sequencer> _triggerSequencer, _outSequencer;
    float _indicationTime = 2;
    Vector3 _offset;  // from a runner that it follows

    Ref<Player> _player;
    Ref<Transform> _display;
    Vector3 _worldPos;
    float _timer = 0;
    int _comboNum = 1;
    bool _turnedOff = false;
};

class IndicatorManager final : public Component {
public:
    static const ObjectType<IndicatorManager> Type;
    static IndicatorManager* Instance();

    static bool IsLocalChatActive();
    static bool IsFriendChatActive();
    static Sprite* GetChatSprite(int messageId);

    void CreateKillIndicator(const Qelm::PlayerEntity& killedPlayer, int killedWithId);
    void CreateChatIndicator(Player& player, int messageId);

private:
    // What has been told of a runner.
    struct Told {
        bool isDead = false;
        int lastHitFrame = 0;
    };

    void OnCreate() override;
    void OnLateFrame() override;
    Indicator& Create(Sprite* icon, Vector3 worldPosition);

    Ref<SceneObject> _template;

    std::vector<Ref<Indicator>> _killIndicators;
    Ref<Indicator> _localChat, _friendChat;
    std::array<Told, 4> _told;
};

}  // namespace Vantrell::Game
