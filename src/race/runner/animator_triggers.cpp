/*
 * Turns the spawn, end and kill frames of a runner's powerups into animator triggers, effects and
 * sounds. Deaths are noted in a map shared within the world, under the id of the killing entity,
 * and each runner's update looks up its own powerups there. Updates repeat the same frames over
 * and over; the FrameStamp in each set of triggers decides whether one is new.
 */
#include "race/runner/animator_triggers.h"

#include <algorithm>
#include <map>

#include "app/audio/audio_pool.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "race/runner/player.h"
#include "simulation/entities/powerup_entity.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Game {

const ObjectType<AnimatorTriggers> AnimatorTriggers::Type{"AnimatorTriggers", Field<&AnimatorTriggers::_triggers>()};

namespace {
// Holds the latest kill of each killer; an earlier one is overwritten.
struct KillFrames {
    std::map<int, int> byKillerId;
};
}  // namespace

void AnimatorTriggers::OnStart() {
    // The map belongs to the world and not to this runner, so each start empties it for all of
    // them.
    InWorld<KillFrames>().byKillerId.clear();
    Player* player = GetObject()->GetComponentInParent<Player>();
    if (!player) return;
    _deaths = player->OnDied.Subscribe([player](const Qelm::LifeState& life) {
        RegisterKill(life.KilledBy, player->GetPlayerEntity()->GetSession().GetFrameCounter());
    });
}

void AnimatorTriggers::RegisterKill(int killerEntityId, int frame) {
    InWorld<KillFrames>().byKillerId[killerEntityId] = frame;
}

void AnimatorTriggers::UpdateTriggers(const Qelm::PlayerEntity& runner, Animator& animator) {
    const Qelm::QelmSession& session = runner.GetSession();
    const auto& kills = InWorld<KillFrames>().byKillerId;
    for (Qelm::Entity* entity : session.GetAllEntities()) {
        const Qelm::PowerupEntity* powerup = entity->AsPowerup();
        if (!powerup || powerup->GetOwnerId() != runner.GetId()) continue;
        // Searched from the back, which is what lets a later entry for the same type win.
        const auto entry = std::ranges::find(_triggers.rbegin(), _triggers.rend(), powerup->GetEntityType(),
                                             &EntityToTrigger::EntityId);
        if (entry == _triggers.rend()) continue;

        const Qelm::PowerupState& state = powerup->GetPowerupState(0);
        Raise(entry->OnSpawned, state.CreationState.FrameCreated, animator);
        const int end = state.LifeState.LifeEnd;
        // The end can lie in the future, so it is held back until the counter gets there: an end
        // of 340 is raised from 340 on.
        if (session.GetFrameCounter() >= end) Raise(entry->OnDeath, end, animator);
        if (const auto kill = kills.find(powerup->GetId()); kill != kills.end()) {
            Raise(entry->OnKill, kill->second, animator);
        }
    }
}

void AnimatorTriggers::Raise(Triggers& triggers, int stamp, Animator& animator) {
    // The stamp is kept per entry and not per powerup, so two powerups of one type share it.
    if (!triggers.LastFrameActedOn.Advance(stamp)) return;
    for (const std::string& name : triggers.Parameters) animator.SetTrigger(name);
    for (const VfxInfo& vfx : triggers.Vfx) {
        if (!vfx.Template) continue;
        SceneObject& effect = *vfx.Template->Clone(vfx.Parent ? GetObject() : nullptr);
        // The template's local position serves as an offset: a runner at (40, 2) and a template at
        // (0, 1) put the effect at (40, 3). Without a parent it stays there while the runner moves
        // on.
        effect.GetTransform().SetPosition(GetTransform().GetPosition() +
                                          vfx.Template->GetTransform().GetLocalPosition());
    }
    for (const std::string& tag : triggers.AudioTags) {
        QelmAudioPooler::PlaySound(&GetTransform(), tag, AudioSpatialMode::FollowStereo);
    }
}

}  // namespace Vantrell::Game
