// The names over the runners. One shows before the start, for a moment whenever its runner comes into view, and from
// its finish on. Names that would cover each other form a column, the player's own at the bottom.
#include <algorithm>

#include "avatars/builder/animal_mesh.h"
#include "model/account/device_settings.h"
#include "model/storage.h"
#include "platform/animation/animator.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/canvas_group.h"
#include "platform/objects/object_fields.h"
#include "platform/text/text.h"
#include "platform/tweens/smooth_damp.h"
#include "race/driver/game_controller.h"
#include "race/effects/player_indicator.h"
#include "race/hud/runner_badge.h"

namespace Vantrell::Game {

// One runner's name. In each frame the spawner calls Follow, which moves the whole plate and fades
// it, and then StackAbove, which lifts only the text within it. Overlaps therefore compares places
// without any lift, and a lifted name doesn't lose the overlap that lifted it.
class RaceNameplate final : public Component {
public:
    static const ObjectType<RaceNameplate> Type;

    void Initialize(Player& player) {
        _player = &player;
        const Qelm::PlayerEntity& runner = *player.GetPlayerEntity();
        _name->SetText(runner.Name);
        _name->SetColor(_colors[static_cast<int>(GetSide(runner))]);
        // Starts unseen, so that Follow fades it in.
        _canvasGroup->SetAlpha(0);
    }

    void Follow(const Camera& camera) {
        if (!_player) return GetObject()->SetActive(false);
        // The offset grows with the runner: by default a runner of size 2 has its name two units
        // up.
        Vector3 head = _player->GetTransform().GetPosition() + _offset * _player->GetSize();
        if (PlayerIndicator::IsMarked(*_player->GetPlayerEntity())) head.Y += _markerHeight;
        GetTransform().SetPosition(camera.WorldToScreen(head).XY());
        const bool isOnScreen = Rect{{0, 0}, {1, 1}}.Contains(camera.WorldToViewport(head).XY());
        const float alpha =
            SmoothDamp(_canvasGroup->GetAlpha(), ShouldShow(isOnScreen) ? 1.0f : 0.0f, _fadeSpeed, _fadeTime);
        // SmoothDamp only creeps towards 0. Without the cut a name that nobody can see would still
        // count in Overlaps and push others up.
        _canvasGroup->SetAlpha(alpha < 0.01f ? 0 : alpha);
    }

    // Only a visible name can be in the way. With an offset of 50 and widths of 200 and 100, two
    // plates overlap up to 175 apart in X and less than 150 in Y.
    bool Overlaps(const RaceNameplate& other) const {
        const Vector3 apart = GetTransform().GetLocalPosition() - other.GetTransform().GetLocalPosition();
        return other._canvasGroup->GetAlpha() > 0 && std::abs(apart.Y) < 3 * _yOffset &&
               std::abs(apart.X) <= (GetWidth() + other.GetWidth() + _yOffset) / 2;
    }

    // Lifts the name to one offset above the other's lifted name. With the other at 300, lifted by
    // 20, a plate at 310 rises by 60, while one at 400 is high enough and stays. Without another
    // it sinks back.
    void StackAbove(const RaceNameplate* other) {
        const float own = GetTransform().GetLocalPosition().Y;
        const float lift =
            other ? std::max(other->GetTransform().GetLocalPosition().Y + other->_lift + _yOffset - own, 0.0f) : 0;
        _lift = SmoothDamp(_lift, lift, _liftSpeed, _smoothTime);
        _name->GetTransform().SetAnchoredPosition({0, _lift});
    }

private:
    float GetWidth() const { return std::min(_name->GetPreferredWidth(), _name->GetTransform().GetSize().X); }

    // The order decides: a finished runner shows its name even off the screen or in stealth, and a
    // rival in stealth returns before the times below are touched.
    bool ShouldShow(bool isOnScreen) {
        const GameController& race = *GameController::Instance();
        if (race.GetFramesToStart() > 0) return HasLanded();
        if (_player->GetPlayerEntity()->HasFinishedRace(0)) return true;
        if (_player->IsStealth() && GetSide(*_player->GetPlayerEntity()) == Side::Rival) return false;
        const float step = FrameTime::Now().Step;
        _timeOnScreen += isOnScreen ? step : 0;
        // In view the name lasts for _onScreenTime and then goes, though the runner stays in
        // sight.
        const bool shows = isOnScreen && _timeOnScreen < _onScreenTime;
        _timeHidden = shows ? 0 : _timeHidden + step;
        // The time is given back only out of view, after the name has been hidden for longer than
        // _fadeCooldown. A runner that flickers at the screen's edge therefore doesn't start its
        // name anew each time.
        if (!isOnScreen && _timeHidden > _fadeCooldown) _timeOnScreen = 0;
        return shows;
    }

    // Runners take their places one after the other.
    bool HasLanded() {
        const AnimalMesh* animal = _player->GetPlayerMesh();
        const Animator* animator = animal ? animal->GetComponent<Animator>() : nullptr;
        // Stays true once it was, as the animator may leave the tagged state again. Without an
        // animator there is nothing to wait for.
        return _hasLanded |= !animator || animator->GetCurrentState().IsTag("ShowNameplate");
    }

    Ref<Text> _name;
    Ref<CanvasGroup> _canvasGroup;
    std::array<Color, 3> _colors;  // by side
    Vector3 _offset{0, 1, 0};      // from the runner, in the world
    float _markerHeight = 0;       // more, over a runner that has one
    float _fadeTime = 0.125f, _onScreenTime = 1, _fadeCooldown = 1;
    float _smoothTime = 0.125f, _yOffset = 50;  // of the stacking

    Ref<Player> _player;
    bool _hasLanded = false;
    float _timeOnScreen = 0, _timeHidden = 0;
    float _fadeSpeed = 0, _lift = 0, _liftSpeed = 0;
};

const ObjectType<RaceNameplate> RaceNameplate::Type{
    "RaceNameplate",
    Required<&RaceNameplate::_name>(),
    Required<&RaceNameplate::_canvasGroup>(),
    Field<&RaceNameplate::_colors>(),
    Field<&RaceNameplate::_offset>(),
    Field<&RaceNameplate::_markerHeight>(),
    Field<&RaceNameplate::_fadeTime>(),
    Field<&RaceNameplate::_onScreenTime>(),
    Field<&RaceNameplate::_fadeCooldown>(),
    Field<&RaceNameplate::_smoothTime>(),
    Field<&RaceNameplate::_yOffset>(),
};

// Keeps the plates in order of rank, the local player's first. Each plate gives way only to those
// before it, so two can't push each other up.
class NameplateSpawner final : public Component {
public:
    static const ObjectType<NameplateSpawner> Type;

private:
    void OnStart() override {
        if (!Storage::DeviceSettings->ShowInGameNames()) return;
        auto players = Player::GetPlayersList();
        std::stable_partition(players.begin(), players.end(), [](Player* player) { return player->IsLocalPlayer(); });
        for (Player* player : players) {
            SceneObject* tag = _template->Clone(GetObject());
            // Reverses the order among the children, so that the player's own plate comes last and
            // is drawn over the others.
            tag->MoveToFront();
            _plates.emplace_back(tag->GetComponent<RaceNameplate>())->Initialize(*player);
        }
    }

    void OnLateFrame() override {
        const Camera* camera = Camera::GetMain();
        if (!camera || !GameController::Instance()) return;
        // The order matters: the plates before this one already have their place and lift of this
        // frame.
        for (auto plate = _plates.begin(); plate != _plates.end(); ++plate) {
            (*plate)->Follow(*camera);
            // Searches backwards for the nearest earlier plate that overlaps. Three plates at
            // height 300 thus settle at 300, 350 and 400; the first finds none and stays down.
            const auto below = std::find_if(std::reverse_iterator(plate), _plates.rend(),
                                            [&](const RaceNameplate* other) { return (*plate)->Overlaps(*other); });
            (*plate)->StackAbove(below == _plates.rend() ? nullptr : below->Get());
        }
    }

    Ref<SceneObject> _template;
    std::vector<Ref<RaceNameplate>> _plates;
};

const ObjectType<NameplateSpawner> NameplateSpawner::Type{"NameplateSpawner", Required<&NameplateSpawner::_template>()};

}  // namespace Vantrell::Game
