// What the controls show: which powerup a stick would use, how it can be aimed and when it is ready; whether the slam
// control would slam or slide.
#include "app/audio/ui_sounds.h"
#include "model/tables/powerup_categorization.h"
#include "platform/canvas/image.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/renderers/radial_sprite.h"
#include "platform/text/text.h"
#include "race/controls/readiness.h"
#include "race/driver/game_controller.h"
#include "race/runner/player.h"
#include "race/tutorial/onboarding.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

// Rings round a stick, each cut down to an arc in which it may aim.
class AngleConstraintVisualizer final : public Component {
public:
    static const ObjectType<AngleConstraintVisualizer> Type;

    // Turns on as many rings as there are arcs and switches the others off. No powerup, one that
    // can't be aimed, or an onboarding leaves the list empty, so no ring shows. Arcs beyond the
    // number of rings aren't drawn.
    void Show(const Qelm::PowerupConfig* powerup) {
        std::vector<Qelm::AngleConstraint> arcs;
        if (powerup && powerup->CanAim() && !Onboarding::Instance()) {
            const Qelm::AimConfig aim = powerup->GetOrCreateAimConfig();
            arcs = aim.Constraints();
            // Free aim is drawn as one full circle, whatever arcs the config holds.
            if (aim.Mode == Qelm::AimConfig::ConstraintMode::Unconstrained) arcs = {{.Arc = 360}};
        }
        for (size_t i = 0; i < _rings.size(); ++i) {
            _rings[i]->GetObject()->SetActive(i < arcs.size());
            if (i >= arcs.size()) continue;
            constexpr float top = 90;  // where a ring's fill begins
            _rings[i]->SetFillAmount(arcs[i].Arc / 360.0f);
            // The fill begins at the top, so the ring is turned until that point lies at the arc's
            // greatest angle. An arc of 90 degrees that ends at 45 fills a quarter of the ring and
            // turns it by -45.
            _rings[i]->GetTransform().SetLocalRotation(Quaternion::FromEuler({0, 0, arcs[i].MaxDegrees() - top}));
        }
    }

private:
    std::vector<Ref<FillableGraphic>> _rings;
};

const ObjectType<AngleConstraintVisualizer> AngleConstraintVisualizer::Type{
    "AngleConstraintVisualizer",
    Field<&AngleConstraintVisualizer::_rings>(),
};

// Draws one stick from its Readiness and tells the gesture whether it is locked and can be aimed.
// Each late frame takes a new reading and compares it with the one drawn last: the icon and the
// ready signal wait for a change, while charge and colours are set each time.
class ActionButton final : public Component {
public:
    static const ObjectType<ActionButton> Type;

private:
    // _shown starts without a powerup, and the late frame redraws only when the id changes, so the
    // empty look has to be set here.
    void OnCreate() override { ShowPowerup(nullptr); }

    void OnLateFrame() override {
        const GameController* race = GameController::Instance();
        if (!race) return;
        const ControlKind kind = _gesture->GetKind();
        const Readiness now = Readiness::Of(*race->LocalPlayerEntity, kind);
        // A held powerup may be aimed while its use is still locked.
        _gesture->SetLocked(kind == ControlKind::Powerup ? now.PowerupId == 0 : !now.IsUsable);

        if (now.PowerupId != _shown.PowerupId) ShowPowerup(race->Session().GetConfig().TryGetPowerup(now.PowerupId));
        // A swap of one powerup for another isn't new. The other sticks are new when their charge
        // reaches 1; testing for equality works because Readiness caps the charge at exactly 1. As
        // _shown starts at 1, a stick that is full from the beginning stays quiet.
        const bool isNew = kind == ControlKind::Powerup ? now.PowerupId != 0 && _shown.PowerupId == 0
                                                        : now.Charge == 1 && _shown.Charge < 1;
        if (isNew) {
            _onReady->Play();
            if (!_readySound.empty()) PlayUiSound(_readySound);
        }
        ShowCharge(now);
        FlashAtGain(race->LocalPlayerEntity->GetPlayerState(0));
        // Goes last, since the comparisons above need the old reading.
        _shown = now;
    }

    void ShowPowerup(const Qelm::PowerupConfig* powerup) {
        _icon->SetSprite(powerup ? QelmSpriteMapper::Instance().GetPowerupIcon(powerup->Id) : nullptr);
        _icon->SetEnabled(powerup != nullptr);
        _aimRange->Show(powerup);
        _gesture->ShowsAim = powerup && powerup->CanAim();
        // The plate stands for a powerup's category, so the other sticks keep the one they were
        // set up with.
        if (_gesture->GetKind() != ControlKind::Powerup) return;
        const auto* category = powerup ? PowerupCategorization::TryGetPowerupCategoryInfo(powerup->Category) : nullptr;
        _plate->SetSprite(category ? FindAsset<Sprite>(category->InGamePowerupBackground) : nullptr);
        _plate->SetEnabled(category != nullptr);
    }

    void ShowCharge(const Readiness& now) {
        _icon->SetColor(now.IsUsable ? Color::White : _disabledColor);
        _plate->SetColor(now.IsUsable ? Color::White : _disabledColor.WithAlpha(1));
        _aimRange->GetObject()->SetActive(now.IsUsable);
        _charging->SetActive(now.Charge < 1);
        _preFill->SetFillAmount(now.Charge);
        // Rises by _fillSpeed a second but falls at once: at 0.2 with a charge of 0.5, a speed of
        // 1 and a step of 0.1 it goes to 0.3; with a charge of 0 it drops straight to 0.
        _fill->SetFillAmount(std::min(now.Charge, _fill->GetFillAmount() + _fillSpeed * FrameTime::Now().Step));
        // Powerup and ability leave FramesLeft at 0, so their counter stays empty.
        const double seconds = static_cast<double>(now.FramesLeft) / GameController::FramesPerSecond;
        _counter->SetText(now.FramesLeft > 0 ? Format("{0:0.0}", seconds) : "");
    }

    // Plays the ready sequence when the ability gains charge, also before it is full. The frame of
    // the last gain is kept, so one gain flashes once however many late frames see it.
    void FlashAtGain(const Qelm::PlayerState& state) {
        if (_gesture->GetKind() != ControlKind::Ability || state._lastActiveAbilityChargeFrame <= _lastGainFrame)
            return;
        _lastGainFrame = state._lastActiveAbilityChargeFrame;
        _onReady->Play();
    }

    Ref<VantGesture> _gesture;
    Ref<Image> _icon, _plate;
    Ref<AngleConstraintVisualizer> _aimRange;
    Ref<SceneObject> _charging;
    Ref<FillableGraphic> _fill, _preFill;  // the second shows a gain at once, and the first catches up
    Ref<Text> _counter;
    Ref<Core::Sequencer> _onReady;
    SoundTag _readySound;
    Color _disabledColor{0.5f, 0.5f, 0.5f, 1};
    float _fillSpeed = 1;

    Readiness _shown;
    int _lastGainFrame = 0;
};

const ObjectType<ActionButton> ActionButton::Type{
    "ActionButton",
    Required<&ActionButton::_gesture>(),
    Required<&ActionButton::_icon>(),
    Required<&ActionButton::_plate>(),
    Required<&ActionButton::_aimRange>(),
    Required<&ActionButton::_charging>(),
    Required<&ActionButton::_fill>(),
    Required<&ActionButton::_preFill>(),
    Required<&ActionButton::_counter>(),
    Required<&ActionButton::_onReady>(),
    Field<&ActionButton::_readySound>(),
    Field<&ActionButton::_disabledColor>(),
    Field<&ActionButton::_fillSpeed>(),
};

// Picks the sprite by the ground alone; a wall in front only dims it, and only while the runner is
// grounded. Both contacts are held for a few frames, so a short gap in them doesn't make the
// button flicker.
class SlamButtonVisualState final : public Component {
public:
    static const ObjectType<SlamButtonVisualState> Type;

private:
    void OnLateFrame() override {
        const GameController* race = GameController::Instance();
        if (!race) return;
        const Qelm::PlayerState& state = race->LocalPlayerEntity->GetPlayerState(0);
        const auto wasJustNow = [&](int frame) {
            // Frame 0 counts as no contact; without that check the first frames of a race would
            // take it for a recent one. With 5 sticky frames, an entry at 100 counts up to 105.
            return frame >= 1 && race->GetFrameCounter() - frame <= _stickyFrames;
        };
        const bool isGrounded = state.GroundUnder || wasJustNow(state.JumpState.LastEnteredGround);
        const bool isAtWall = state.WallInFront || wasJustNow(state.JumpState.LastEnteredWall);
        _icon->SetSprite(isGrounded ? _slideSprite : _slamSprite);
        _icon->SetAlpha(isGrounded && isAtWall ? 0.4f : 1);
    }

    Ref<Image> _icon;
    Ref<Sprite> _slamSprite, _slideSprite;
    int _stickyFrames = 5;
};

const ObjectType<SlamButtonVisualState> SlamButtonVisualState::Type{
    "SlamButtonVisualState",
    Required<&SlamButtonVisualState::_icon>(),
    Required<&SlamButtonVisualState::_slamSprite>(),
    Required<&SlamButtonVisualState::_slideSprite>(),
    Field<&SlamButtonVisualState::_stickyFrames>(),
};

// The local runner's passive, which fills up while it rests: an icon among the controls, and a ring over the runner.
class PassiveCooldown final : public Component {
public:
    static const ObjectType<PassiveCooldown> Type;

private:
    void OnStart() override {
        const GameController* race = GameController::Instance();
        const auto* passive =
            race ? race->Session().GetConfig().TryGetPowerup(race->LocalPlayerEntity->GetPassive()) : nullptr;
        // Null where no runner stands above this object, as with an icon among the controls; then
        // only the other conditions can switch it off.
        const Player* runner = GetObject()->GetComponentInParent<Player>();
        if (!passive || !passive->PassiveCooldownConfig || Onboarding::Instance() ||
            (runner && !runner->IsMainPlayer()))
            return GetObject()->SetActive(false);
        if (_icon) _icon->SetSprite(QelmSpriteMapper::Instance().GetPowerupIcon(passive->Id));
    }

    void OnLateFrame() override {
        const GameController* race = GameController::Instance();
        if (!race) return;
        const float share = Readiness::OfPassive(*race->LocalPlayerEntity);
        if (_icon) _icon->SetAlpha(share < 1 ? 0.45f : 1);
        if (_fill) _fill->SetFillAmount(share);
        if (_ring) _ring->SetFill(share);
    }

    // Each of the three is checked before use, so one object can carry the icon and another the
    // ring.
    Ref<Image> _icon;
    Ref<FillableGraphic> _fill;
    Ref<RadialSprite> _ring;
};

const ObjectType<PassiveCooldown> PassiveCooldown::Type{
    "PassiveCooldown",
    Field<&PassiveCooldown::_icon>(),
    Field<&PassiveCooldown::_fill>(),
    Field<&PassiveCooldown::_ring>(),
};

}  // namespace Vantrell::Game
