/*
 * Turns the target flags of an effect into runners and writes entries into, or takes them out of,
 * the lists in their snapshots. Giving an effect calls none of its hooks: the entry carries the
 * current frame as its creation frame, and StatusEffectBehavior begins it in the runner's last
 * pass. Removal calls OnEnded right here. Runners that were aimed at must first be hit, which they
 * can avoid or block.
 */
#include "simulation/behaviors/status/status_effects.h"

#include <algorithm>

#include "simulation/behaviors/status/effect_hooks.h"
#include "simulation/config/qelm_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

// Without a ratio for this effect the configured duration stands. Otherwise the active threshold's
// timer is scaled by the ratio: a timer of 0.5, a ratio of 1 and a duration of 60 give 30 frames.
int GetCatchUpAdjustedDuration(const PlayerEntity& target, const StatusEffectConfig& config, int offset) {
    const CatchUpConfig& catchUp = target.GetSession().GetConfig().CatchUpConfig;
    const std::optional<Fixed> ratio = catchUp.EffectTimer.AffectsStatusEffect(config);
    if (!ratio) return config.Duration;
    const Fixed factor = catchUp.GetActiveThreshold(target, target.GetSession(), offset).EffectTimer * *ratio;
    return NOX::FixedMath::ToInt(factor * config.Duration);
}

bool TryAddStatusEffect(PlayerEntity& target, const StatusEffectConfig& config, int offset) {
    StatusEffectState& list = target.GetPlayerState(offset).StatusEffectState;
    int index = 0;
    const bool isListed = list.TryGetStatusEffectIndex(config.Id, index);
    if (isListed && config.DuplicateHandling == DuplicateHandling::Ignore) return false;

    const int frame = target.GetSession().GetFrameCounter();
    const int duration = GetCatchUpAdjustedDuration(target, config, offset);
    // Whatever doesn't extend gets a second entry. The older one isn't removed here but by
    // EndReplacedEffects in the runner's next first pass, unless the record allows duplicates.
    if (!isListed || config.DuplicateHandling != DuplicateHandling::Extend) {
        return list.Add(config.Id, frame, config.Delay, duration);
    }
    if (!config.IsDelayed(frame, list.CreationFrames[index])) {
        // The new time counts from now and isn't added to what is left. In frame 100 with a
        // duration of 60, an expiry of 130 becomes 160, while one of 200 stays. A delayed entry
        // keeps its expiry, yet the call still reports success.
        list.ExpiryFrames[index] = CapFrame(std::max(list.ExpiryFrames[index], frame + duration), frame);
    }
    return true;
}

// False when the runner is out of reach or blocks.
bool Hit(Entity& caster, PlayerEntity& target, int offset) {
    // Comes before the block, so a runner out of reach neither blocks nor causes a hit event.
    if (!target.CanBeHit(offset)) return false;
    QelmSession& session = caster.GetSession();
    if (target.TryBlock(caster, offset)) {
        session.AddFrameEvent_Hit(caster, target, FrameEvent::ReactionFlags::Blocked);
        return false;
    }
    const Entity* owner = caster.GetOwner();
    const PowerupEntity* powerup = caster.AsPowerup();
    // A caster without an owner is reported as id 0, and one that is no powerup passes no config.
    target.OnHit(offset, owner ? owner->GetId() : 0, powerup ? powerup->GetPowerupConfig() : nullptr);
    session.AddFrameEvent_Hit(caster, target, FrameEvent::ReactionFlags::None);
    return true;
}

// Calls visit(runner, role) for those whom the flags name.
void EachRunner(Entity& caster, Targets whom, int offset, auto visit) {
    const auto visitRunner = [&](Entity* entity, Targets role) {
        // Skips a missing entity and whatever is no runner, so the callers below needn't test for
        // either.
        if (PlayerEntity* runner = entity ? entity->AsPlayer() : nullptr) visit(*runner, role);
    };
    // The roles aren't compared with one another: a runner that is both owner and target is
    // visited twice, once in each role.
    if (HasAny(whom, Targets::Self)) visitRunner(&caster, Targets::Self);
    if (HasAny(whom, Targets::Owner)) visitRunner(caster.GetOwner(), Targets::Owner);
    const TargetState* aimedAt = HasAny(whom, Targets::Target) ? caster.GetState(offset).FindTargetState() : nullptr;
    for (size_t i = 0; aimedAt && i < aimedAt->Targets.size(); ++i) {
        visitRunner(caster.GetSession().GetEntity(aimedAt->Targets[i]), Targets::Target);
    }
}

}  // namespace

bool ApplyStatusEffect(const Entity& caster, PlayerEntity& target, const StatusEffectConfig& config, int offset) {
    if (!TryAddStatusEffect(target, config, offset)) return false;
    // Reached only if the entry was added or extended; an ignored duplicate leaves the earlier
    // shield's id in place.
    if (config.Type == Effect::Invulnerability) target.GetPlayerState(offset).DefenseState.ShieldId = caster.GetId();
    return true;
}

void StatusEffects::Apply(Entity& caster, int offset) const {
    for (const StatusEffectConfig& config : Effects) {
        EachRunner(caster, config.Target, offset, [&](PlayerEntity& runner, Targets role) {
            // Caster and owner get the effect without a hit. For a target, Hit is asked anew for
            // each effect in the list.
            if (role != Targets::Target || Hit(caster, runner, offset))
                ApplyStatusEffect(caster, runner, config, offset);
        });
    }
}

void RemoveStatusEffects(Entity& caster, Targets whom, std::span<const int> statusEffectIds, int offset) {
    EachRunner(caster, whom, offset, [&](PlayerEntity& runner, Targets) {
        for (const int id : statusEffectIds) {
            // All entries of the id go at once and before the hook, so three duplicates cause a
            // single OnEnded. A count of 0 means that there was nothing to end.
            if (runner.GetPlayerState(offset).StatusEffectState.RemoveAll(id) == 0) continue;
            const StatusEffectConfig* config = caster.GetSession().GetConfig().TryGetStatusEffect(id);
            // Entries of an id without a config are removed all the same; just the hook is left
            // out.
            if (config) EffectAtWork{*config, runner, offset}.OnEnded();
        }
    });
}

}  // namespace Vantrell::Qelm
