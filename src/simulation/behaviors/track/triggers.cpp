/*
 * Decides when a touched level object goes off. OnTouch filters the contacts, FixedUpdate applies
 * the rule of the trigger type, and Fire hands the ids of the touchers to OnTrigger. _touched
 * lasts one frame, while Excluded lies in the object's state and carries over to later ones.
 * FireWhenTouched fires for whoever is left in _touched, so any filtering has to come before it.
 */
#include "simulation/behaviors/track/triggers.h"

#include <algorithm>

#include "simulation/entities/player_entity.h"

namespace Vantrell::Qelm {

SwitchBehavior::SwitchBehavior(GameplayEntity& object) : TrackBehavior(object) {
    // The base constructor has already reserved _touched, so the scratch list gets the same room.
    _toucherIds.reserve(_touched.capacity());
}

void SwitchBehavior::Fire(int offset, AnimationData::Data& animation) {
    _toucherIds.clear();
    for (const Entity* toucher : _touched) _toucherIds.push_back(toucher->GetId());
    _gameplay.OnTrigger(offset, _toucherIds);
    animation.Set(1);
}

void GameplayTriggerEntityBehavior::OnTouch(Entity& other, const NOX::NOXCollider&, int /*offset*/) {
    // An ON_START trigger notes nobody, so it fires with an empty list of ids.
    if (other.AsPlayer() && _data.triggerType != ETriggerType::ON_START) NoteTouch(other);
}

void GameplayTriggerEntityBehavior::FixedUpdate(int offset, bool /*inRewind*/) {
    GameplayState& state = _gameplay.GetGameplayState(offset);
    switch (_data.triggerType) {
        case ETriggerType::SINGLE_TOUCH:
            // Each runner counts once: runner 3 fires it and is then filtered out, but runner 5
            // can still fire it later.
            IgnoreExcluded(state);
            FireWhenTouched(state, offset);
            break;
        case ETriggerType::SINGLE_USE:
            // The first frame with a touch locks it for everybody; runners that arrive together
            // share that one firing.
            if (state.Excluded.empty()) FireWhenTouched(state, offset);
            break;
        case ETriggerType::REUSE_AFTER_DURATION:
            FireOncePerDuration(state, offset);
            break;
        case ETriggerType::TOGGLE:
            Toggle(state, offset);
            break;
        case ETriggerType::ON_START:
            if (Frame() == 1) Fire(offset, _gameplay.GetAnimation()->TriggerTriggered);
            break;
        default:
            FireWhenTouched(state, offset);
    }
}

void GameplayTriggerEntityBehavior::FireOncePerDuration(GameplayState& state, int offset) {
    if (state.ActivateFrame > 0 && _data.duration > 0) {
        // With activation at frame 100 and a duration of 60, frames up to 159 stop here. Frame 160
        // clears the list, so a runner touching it then can fire it at once. With a duration of 0
        // this method never clears the list.
        if (Frame() - state.ActivateFrame < _data.duration) return;
        state.Excluded.clear();
        _gameplay.Reset(offset);
    }
    if (state.Excluded.empty()) FireWhenTouched(state, offset);
}

// Each runner that enters switches it over. Switching it off leaves the objects that it has activated as they are.
void GameplayTriggerEntityBehavior::Toggle(GameplayState& state, int offset) {
    // Forgets runners that have left, so that they count as entering when they return. This must
    // come before IgnoreExcluded, which takes those still standing here out of _touched: the other
    // way round they would be forgotten too and switch it over again in the next frame.
    std::erase_if(state.Excluded, [&](int id) { return !IsTouchedBy(id); });
    IgnoreExcluded(state);
    // An activation in this very frame does not count as on, so a touch then fires instead of
    // resetting.
    const bool isOn = state.ActivateFrame > 0 && state.ActivateFrame != Frame();
    if (isOn && !_touched.empty()) {
        _gameplay.Reset(offset);
        // Without this, a runner that merely stays on it would count as entering again in the next
        // frame.
        ExcludeTouchers(state);
    } else {
        FireWhenTouched(state, offset);
    }
}

void GameplayTriggerEntityBehavior::FireWhenTouched(GameplayState& state, int offset) {
    if (_touched.empty()) return;
    Fire(offset, _gameplay.GetAnimation()->TriggerTriggered);
    ExcludeTouchers(state);
}

void GameplayTriggerEntityBehavior::IgnoreExcluded(const GameplayState& state) {
    std::erase_if(_touched,
                  [&](const Entity* toucher) { return std::ranges::count(state.Excluded, toucher->GetId()) > 0; });
}

void GameplayTriggerEntityBehavior::ExcludeTouchers(GameplayState& state) const {
    for (const Entity* toucher : _touched) {
        // Types that fire repeatedly for the same runner would otherwise make the list grow every
        // time.
        if (std::ranges::count(state.Excluded, toucher->GetId()) == 0) state.Excluded.push_back(toucher->GetId());
    }
}

void GameplaySlamEntityBehavior::OnTouch(Entity& other, const NOX::NOXCollider&, int offset) {
    const PlayerEntity* player = other.AsPlayer();
    if (player && player->GetPlayerState(offset).SlamState.HasRecentlySlammed(Frame())) NoteTouch(other);
}

void GameplaySlamEntityBehavior::FixedUpdate(int offset, bool /*inRewind*/) {
    // Nothing is remembered between frames, so it fires again in each frame in which a runner with
    // a recent slam touches it.
    if (!_touched.empty()) Fire(offset, _gameplay.GetAnimation()->SlamTrigger);
}

}  // namespace Vantrell::Qelm
