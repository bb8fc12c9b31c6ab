// The components that answer to what befalls a powerup, or to what it waits for.
#include "platform/objects/object_fields.h"
#include "race/powerups/actor_component.h"
#include "race/powerups/powerup_actor.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Game {

namespace {

// Passes what happens to a powerup on to events that are wired up in its template. A block raises
// _onBlock alone. A hit raises _onHit first and then exactly one of the two outcomes, so what is
// wired to an outcome can build on what _onHit did.
class ActorEvents final : public ActorComponent {
public:
    static const ObjectType<ActorEvents> Type;

private:
    void Refresh() override { _onReset.Raise(); }

    void OnFrameEvent(const Qelm::FrameEvent& event) override {
        // Whatever isn't a Block is taken for a hit below.
        if (event.What == Qelm::FrameEvent::Kind::Block) return _onBlock.Raise();
        _onHit.Raise();
        (event.Reaction == Qelm::FrameEvent::ReactionFlags::Blocked ? _onUnsuccessfulHit : _onSuccessfulHit).Raise();
    }

    AuthoredEvent<> _onBlock, _onHit, _onSuccessfulHit, _onUnsuccessfulHit;
    AuthoredEvent<> _onReset;  // before each use, to undo what the others did
};

const ObjectType<ActorEvents> ActorEvents::Type{
    "ActorEvents",
    Field<&ActorEvents::_onBlock>(),
    Field<&ActorEvents::_onHit>(),
    Field<&ActorEvents::_onSuccessfulHit>(),
    Field<&ActorEvents::_onUnsuccessfulHit>(),
    Field<&ActorEvents::_onReset>(),
};

// A passive lasts the whole race; this shows its use whenever the thing happens that it waits for.
class PassiveEffect final : public ActorComponent {
public:
    static const ObjectType<PassiveEffect> Type;

private:
    // A copy from the pool may still hold the frame of an earlier use, which would hide the acts
    // of this one. FindLastAct returns 0 for no act, so 0 also keeps that from being shown.
    void Refresh() override { _shownFrame = 0; }

    void OnFrame() override {
        constexpr int framesWorthShowing = 10;
        const int now = Context().Source->GetSession().GetFrameCounter();
        const int acted = FindLastAct();
        // Passes over an act that was shown already, one that isn't in the past yet, and one that
        // is too old. At frame 500 an act of frame 490 is still shown, one of 489 no longer, and
        // one of 500 has to wait for the next frame.
        if (acted <= _shownFrame || acted >= now || now - acted > framesWorthShowing) return;
        _shownFrame = acted;
        // PowerupActor must be on this same object; a parent or child isn't searched.
        GetComponent<PowerupActor>()->ShowUse();
    }

    // The first config that is set decides, in this order, even if the powerup has several. With
    // none of the four, the end of the countdown counts as the act, so the use is shown once as
    // the race begins.
    int FindLastAct() const {
        const Qelm::QelmSession& session = Context().Source->GetSession();
        const Qelm::PowerupConfig& config = *Context().Source->GetPowerupConfig();
        const Qelm::PlayerEntity* owner = session.GetPlayer(Context().Source->GetOwnerId());
        if (!owner) return 0;
        const Qelm::PlayerState& state = owner->GetPlayerState(0);
        if (config.ApplyStatusEffectOnOwnerPickupConfig) return state.InventoryState.LastPickupPowerupFrame;
        if (config.ApplyStatusEffectOnOwnerRespawnConfig) return state.LifeState.LifeBegin;
        if (config.ApplyStatusEffectOnOwnerGameplayEventConfig) return state.GameplaySpeedBoostFrame;
        if (!config.ApplyStatusEffectOnOwnerKillConfig) return session.GetCountdownFrames();
        int lastKill = 0;
        for (const Qelm::PlayerEntity* runner : session.GetAllPlayers()) {
            const Qelm::LifeState& life = runner->GetPlayerState(0).LifeState;
            // Only runners whose Died is set now are counted, so the result can fall again: with
            // kills at 300 and 340, it drops to 300 once the second victim's Died is cleared.
            // OnFrame doesn't show the older kill then, as 300 is below _shownFrame.
            const Qelm::PowerupEntity* killer = life.Died ? session.GetPowerup(life.KilledBy) : nullptr;
            if (killer && killer->GetOwnerId() == owner->GetId()) lastKill = std::max(lastKill, life.LifeEnd);
        }
        return lastKill;
    }

    int _shownFrame = 0;
};

const ObjectType<PassiveEffect> PassiveEffect::Type{"PassiveEffect"};

}  // namespace

}  // namespace Vantrell::Game
