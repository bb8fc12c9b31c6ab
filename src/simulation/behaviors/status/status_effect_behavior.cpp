/*
 * Carries a runner's status effects through a frame in three passes over the list in its snapshot
 * at the given offset. The first ends what a newer effect replaces and then calls the hook for the
 * main pass, the second calls the velocity hook, and the third begins entries made in this frame,
 * ends expired ones and calls the hook for after the move. Events can cancel entries as well.
 * Loops that remove entries run from newest to oldest, so a removal doesn't shift those still to
 * be visited.
 */
#include "simulation/behaviors/status/status_effect_behavior.h"

#include "simulation/behaviors/event_match.h"
#include "simulation/behaviors/status/effect_hooks.h"
#include "simulation/config/effects/status_effect_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

using Core::Log::Loggers;

namespace {

// Gives -1 for an empty list, so loops in both directions end at once; the cast comes before the
// subtraction because an unsigned 0 - 1 would wrap.
int Newest(const StatusEffectState& list) { return static_cast<int>(list.Ids.size()) - 1; }

}  // namespace

void StatusEffectBehavior::PreFixedUpdate(int offset, bool, Fixed, const QelmConfig&) {
    // Must come first, or a replaced effect would still get its hook in this frame.
    EndReplacedEffects(offset);
    TellActiveEffects(offset, &EffectAtWork::OnPreUpdate);
}

void StatusEffectBehavior::FixedUpdate(int offset, bool) { TellActiveEffects(offset, &EffectAtWork::OnUpdate); }

void StatusEffectBehavior::PostFixedUpdate(int offset, bool) {
    BeginNewAndEndExpiredEffects(offset);
    // An effect without a duration is still listed in its first frame, and gets this one hook.
    const StatusEffectState& list = ListAt(offset);
    for (int i = 0; i <= Newest(list); ++i) {
        const StatusEffectConfig* config = ConfigOf(list.Ids[i]);
        if (!config || config->IsDelayed(_session.GetFrameCounter(), list.CreationFrames[i])) continue;
        EffectAtWork{*config, _player, offset}.OnPostUpdate();
    }
}

void StatusEffectBehavior::OnGameplayEvent(GameplayEvents events, int offset, const EventParameter& parameter) {
    const StatusEffectState& list = ListAt(offset);
    for (int i = Newest(list); i >= 0; --i) {
        const StatusEffectConfig* config = ConfigOf(list.Ids[i]);
        // Delay isn't asked about, so an event also cancels an entry that is still waiting, and
        // OnEnded runs for it.
        if (config && EventMatches(config->CancelOn, config->Contacts, events, parameter)) End(*config, i, offset);
    }
}

StatusEffectState& StatusEffectBehavior::ListAt(int offset) const {
    return _player.GetPlayerState(offset).StatusEffectState;
}

const StatusEffectConfig* StatusEffectBehavior::ConfigOf(int id) {
    const StatusEffectConfig* config = _session.GetConfig().TryGetStatusEffect(id);
    if (!config && IsFirstComplaintAbout(id)) Loggers::Engine.Warn("Couldn't find a status effect of id {0}!", id);
    return config;
}

bool StatusEffectBehavior::IsFirstComplaintAbout(int id) {
    // The cast keeps the index within the 256 bits. Ids 3 and 259 share a bit, so a complaint
    // about one silences the other.
    const bool first = !_reportedIds[static_cast<uint8_t>(id)];
    _reportedIds[static_cast<uint8_t>(id)] = true;
    return first;
}

// The newer effect ends the older even while it is delayed itself; a delayed older one stays.
void StatusEffectBehavior::EndReplacedEffects(int offset) {
    const StatusEffectState& list = ListAt(offset);
    for (int i = Newest(list); i >= 0; --i) {
        const StatusEffectConfig* newer = ConfigOf(list.Ids[i]);
        if (!newer || newer->AllowDuplicates()) continue;
        for (int j = i - 1; j >= 0; --j) {
            const StatusEffectConfig* older = ConfigOf(list.Ids[j]);
            if (!older || older->Type != newer->Type) continue;
            // Once its delay is over, the older entry is ended here before it gets a hook,
            // provided the newer one is still listed.
            if (older->IsDelayed(_session.GetFrameCounter(), list.CreationFrames[j])) continue;
            End(*older, j, offset);
            // The removal at j moves the newer entry down by one. With three effects of one type,
            // i goes 2, 1, 0 and the newest is left alone at index 0.
            --i;
        }
    }
}

void StatusEffectBehavior::TellActiveEffects(int offset, void (EffectAtWork::*hook)() const) {
    const StatusEffectState& list = ListAt(offset);
    const int frame = _session.GetFrameCounter();
    for (int i = 0; i <= Newest(list); ++i) {
        const StatusEffectConfig* config = ConfigOf(list.Ids[i]);
        if (!config || config->IsDelayed(frame, list.CreationFrames[i])) continue;
        // An expired entry stays listed until the last pass, so it has to be skipped here.
        if (!config->HasExpired(frame, list.ExpiryFrames[i])) (EffectAtWork{*config, _player, offset}.*hook)();
    }
}

void StatusEffectBehavior::BeginNewAndEndExpiredEffects(int offset) {
    StatusEffectState& list = ListAt(offset);
    const int frame = _session.GetFrameCounter();
    for (int i = Newest(list); i >= 0; --i) {
        const StatusEffectConfig* config = ConfigOf(list.Ids[i]);
        if (!config) continue;
        // Expiry is tested from the frame after creation on, so an entry without a duration lasts
        // through its first frame.
        if (list.CreationFrames[i] != frame) {
            if (config->HasExpired(frame, list.ExpiryFrames[i])) End(*config, i, offset);
        } else if (CanBegin(*config, offset)) {
            EffectAtWork{*config, _player, offset}.OnCreated();
        } else {
            // OnEnded is left out because OnCreated hasn't run for this entry.
            list.RemoveAt(i);
        }
    }
}

bool StatusEffectBehavior::CanBegin(const StatusEffectConfig& config, int offset) {
    const PlayerState& state = _player.GetPlayerState(offset);
    // An effect given after the event that would cancel it gets no such event any more, so the
    // runner's state is asked instead.
    if (HasAny(config.CancelOn, GameplayEvents::Death) && PlayerEntity::IsDead(state)) return false;
    if (HasAny(config.CancelOn, GameplayEvents::Finish) && state.FinishedRace) return false;
    if (HasAny(config.CancelOn, GameplayEvents::Slam) && state.InSlam()) return false;

    const std::string fault = config.FindFault();
    // A faulty record is refused each time but logged once; it shares its bit with the complaint
    // about an unknown id.
    if (!fault.empty() && IsFirstComplaintAbout(config.Id)) Loggers::Engine.Error(fault);
    return fault.empty();
}

void StatusEffectBehavior::End(const StatusEffectConfig& config, int index, int offset) {
    // The hook runs while the entry is still listed; the index is good only until the removal
    // below.
    EffectAtWork{config, _player, offset}.OnEnded();
    ListAt(offset).RemoveAt(index);
}

}  // namespace Vantrell::Qelm
