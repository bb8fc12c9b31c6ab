/*
 * Shows one of three markers, picked by the side of its runner, and keeps it near the runner's
 * head. Each update compares the frames left to the start with the turn-on time, asks ShouldShow
 * whether the marker may be seen, and then moves its own object. Until that time it goes right to
 * the head, so the marker is in place when it appears.
 */
#include "race/effects/player_indicator.h"

#include "avatars/builder/animal_mesh.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "race/hud/indicators.h"
#include "race/hud/runner_badge.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Game {

const ObjectType<PlayerIndicator> PlayerIndicator::Type{
    "PlayerIndicator",
    PlayerVfx::Type,
    Field<&PlayerIndicator::_markers>(),
    Field<&PlayerIndicator::_countdownTurnOnTime>(),
    Field<&PlayerIndicator::_heightOverHead>(),
};

bool PlayerIndicator::IsMarked(const Qelm::PlayerEntity& runner) {
    return (runner.IsLocalPlayer || runner.Team) && !runner.HasFinishedRace(0);
}

void PlayerIndicator::UpdateEffect(const Qelm::PlayerState&, int frame) {
    // The side serves as the index, so its values must match the order of _markers.
    SceneObject* marker = _markers[static_cast<int>(GetSide(Runner()))];
    if (!marker) return;
    const int framesToStart = Runner().GetSession().GetCountdownFrames() - frame;
    marker->SetActive(framesToStart < _countdownTurnOnTime && ShouldShow());

    // Once the race runs it follows so slowly that it doesn't nod with each step.
    constexpr float pace = 0.2f;
    // A share of 1 closes the whole distance at once; later, at 60 frames a second, each frame
    // closes about a 300th of it.
    FollowHead(framesToStart >= _countdownTurnOnTime ? 1 : FrameTime::Now().Step * pace);
}

bool PlayerIndicator::ShouldShow() const {
    if (!IsMarked(Runner())) return false;
    switch (GetSide(Runner())) {
        case Side::Own:
            return !IndicatorManager::IsLocalChatActive();
        case Side::Friend:
            return !IndicatorManager::IsFriendChatActive();
        case Side::Rival:
            break;
    }
    // Only rivals get here, so stealth takes the marker from them alone.
    return _player->NotInStealth();
}

void PlayerIndicator::FollowHead(float share) {
    const AnimalMesh* animal = _player->GetPlayerMesh();
    if (!animal || !animal->Bones.Head.Root) return;
    const Vector3 place = GetTransform().GetPosition();
    const Vector3 target{animal->Bones.Head.Root->GetPosition().XY() + Vector2(0, _heightOverHead), place.Z};
    GetTransform().SetPosition(place + (target - place) * share);
}

}  // namespace Vantrell::Game
