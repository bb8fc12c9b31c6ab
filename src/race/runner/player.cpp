/*
 * Shows a simulated runner and keeps its view in step with the race. SetEntity binds it, lists it
 * in the world and builds the animal. From then on two rhythms drive it: EngineUpdate moves the
 * object as frames are simulated for the first time, while OnFrame leans, scales and raises events
 * for the displayed ones. Position therefore belongs to the object itself, and tilt and scale to
 * _visual.
 */
#include "race/runner/player.h"

#include <algorithm>

#include "avatars/builder/animal_builder.h"
#include "avatars/motion/animator_followers.h"
#include "avatars/render/mesh_to_texture.h"
#include "model/config/game_configuration.h"
#include "model/display/race_geometry.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "platform/physics/scene_collider.h"
#include "race/camera/gameplay_camera.h"
#include "race/driver/game_controller.h"
#include "race/effects/status_effects.h"
#include "race/runner/animation_events.h"
#include "race/runner/animation_writer.h"
#include "race/runner/player_animator.h"
#include "race/tutorial/onboarding.h"

namespace Vantrell::Game {

using namespace Qelm;

const ObjectType<Player> Player::Type{
    "Player",
    Actor::Type,
    Required<&Player::_visual>(),
    Required<&Player::_stand>(),
    Required<&Player::_picture>(),
    Field<&Player::_statusEffects>(),
    Field<&Player::_tiltSpeed>(),
    Field<&Player::_interpolationFirmness>(),
    Field<&Player::_remoteInterpolationFirmness>(),
};

namespace {

// One list for each world, of plain pointers: SetEntity adds a runner with its first entity, and
// OnDestroy has to take it out before the object is gone.
struct RacingPlayers {
    std::vector<Player*> all;
};

}  // namespace

Player* Player::GetPlayer(int entityId) {
    const auto& all = InWorld<RacingPlayers>().all;
    const auto found = std::ranges::find(all, entityId, &Player::GetEntityId);
    return found == all.end() ? nullptr : *found;
}

// A copy: it isn't changed by runners that come or go, and doesn't keep them alive.
std::vector<Player*> Player::GetPlayersList() { return InWorld<RacingPlayers>().all; }

const PlayerState* Player::GetPlayerState() const {
    return _playerEntity ? &_playerEntity->GetPlayerState(0) : nullptr;
}

bool Player::IsOnlineGameRemotePlayer() const { return !IsLocalPlayer() && !_session->LocalGameOffline; }

bool Player::IsAlive() const { return _playerEntity && _playerEntity->IsAlive(0); }

bool Player::IsStealth() const { return _playerEntity && GetPlayerState()->StealthState.Active; }

bool Player::IsInvulnerable() const { return _playerEntity && _playerEntity->IsInvulnerable(0); }

bool Player::IsRespawning() const {
    return _playerEntity && _playerEntity->IsRespawnInvulnerable(*GetPlayerState(), _session->GetFrameCounter());
}

bool Player::IsShunk() const {
    if (!_playerEntity) return false;
    const BodyState& body = GetPlayerState()->BodyState;
    const int frame = _session->GetFrameCounter();
    // Both ends count: a shrink from 100 to 160 holds in frame 160 and is over in 161. An end of 0
    // stands for none.
    return body.ShrinkEnd > 0 && body.ShrinkStart <= frame && frame <= body.ShrinkEnd;
}

bool Player::CanUseAbility() const {
    return _playerEntity && GetPlayerState()->ChargeState.Charge >= NOX::FixedMath::One.raw;
}

bool Player::CanUseSpecial() const {
    // A cooldown that ends at 300 frees the special from 301 on.
    return _playerEntity && GetPlayerState()->SpecialState.EndCooldownFrame < _session->GetFrameCounter();
}

void Player::SetEntity(Entity* entity) {
    Actor::SetEntity(entity);
    // A later call replaces the entity without listing the runner twice.
    if (!std::exchange(_playerEntity, entity->AsPlayer())) InWorld<RacingPlayers>().all.push_back(this);
    // Jumps straight there; the smoothing in EngineUpdate would otherwise start from the old
    // place.
    GetTransform().SetPosition(Utils::MathUtil::ToVector3(entity->GetPosition(0)));
    if (!_playerMesh) SetupPlayerMesh();
}

void Player::SetupPlayerMesh() {
    SceneObject* animal = AnimalBuilder(_playerEntity->Outfit).Build();
    // The mesh stays null then, and the next SetEntity tries again.
    if (!animal) return;
    animal->SetParent(_stand->GetObject(), KeepPlace::InParent);
    _playerMesh = animal->GetComponent<AnimalMesh>();
    SetupAnimation(*animal);
    _picture->SetRoot(*animal);
    _picture->SortingOffset = IsLocalPlayer() ? QelmSession::MaxNumberOfPlayers : _playerEntity->PlayerIndex;
}

// The writer comes first, so that what it writes is shown in the same frame.
void Player::SetupAnimation(SceneObject& animal) {
    auto& writer = *animal.AddComponent<PlayerAnimationWriter>();
    auto& animator = *animal.AddComponent<PlayerAnimator>();
    animator.Initialize(this, *animal.GetComponent<Animator>());
    writer.Initialize(*this, animator);
    animal.AddComponent<PlayerAnimationEvents>();
    animal.AddComponent<EyeBlink>();
}

void Player::OnSessionSet() {
    _simulatedFrames = _session->OnFrameSimulatedEvent.Subscribe<&Player::EngineUpdate>(this);
}

void Player::OnDestroy() { std::erase(InWorld<RacingPlayers>().all, this); }

// Frames that are computed again never move the view, and a dead runner's stays where it fell.
void Player::EngineUpdate(int, int, bool inRewind) {
    if (inRewind || IsDead()) return;
    const float firmness = IsOnlineGameRemotePlayer() ? _remoteInterpolationFirmness : _interpolationFirmness;
    // Two steps close the gap in turn: with a first step of 0.1, 0.9 * 0.81 leaves 0.729 of it.
    // During the onboarding the first step is 1, so the view sits right on its target.
    const float firstStep = Onboarding::Instance() ? 1 : std::min(firmness / GameController::FramesPerSecond, 1.0f);
    constexpr float secondStep = 0.19f;
    const Vector3 target = GetPlaceToShow();
    GetTransform().SetPosition(target + (GetTransform().GetPosition() - target) * ((1 - firstStep) * (1 - secondStep)));
}

// Behind the line, the first rolls out the farthest, and each of the others stands a body behind the one before it.
Vector3 Player::GetPlaceToShow() const {
    constexpr float nearestRest = 3, body = 2, secondsToRest = 1;
    Vector3 place = Utils::MathUtil::ToVector3(_entity->GetPosition(0));
    const PlayerState* state = GetPlayerState();
    const float finish = NOX::FixedMath::ToFloat(_session->FinishLinePos.X);
    if (!state || !state->FinishedRace || place.X < finish) return place;
    // The finish frame counts from the end of the countdown, so that is taken off the session's
    // counter.
    const int frames = _session->GetFrameCounter() - _session->GetCountdownFrames() - state->FinishFrame;
    const float left = 1 - std::clamp(frames / (secondsToRest * GameController::FramesPerSecond), 0.0f, 1.0f);
    const float rest =
        finish + nearestRest + body * static_cast<float>(QelmSession::MaxNumberOfPlayers - state->RacePosition);
    // Half a second after the finish, left is 0.5 and its square leaves a quarter of the way to
    // go, so the runner slows towards its rest. Were MaxNumberOfPlayers 4, the first would rest 9
    // beyond the line and the fourth 3.
    place.X = std::lerp(rest, place.X, left * left);
    return place;
}

void Player::OnFrame() {
    if (!_playerEntity) return;
    const PlayerState& state = *GetPlayerState();
    UpdateTilt();
    OnVfxUpdate.Raise(state, _session->GetFrameCounter(), IsLocalPlayer());
    UpdateDead(state);
    if (const QelmInput* input = _playerEntity->GetInput(0); input && input->HasAim) _lastAim = input->Aim;
    UpdateShrink(state);
}

// It leans with ground that can be run on, quickest where that rises. In the air it rights itself, the slower the
// faster it rises. A status effect may steer it instead.
void Player::UpdateTilt() {
    const Vector3 place = GetTransform().GetPosition();
    const auto ground = CastRay(place, {0, -1}, 1.5f, MaskOf(TerrainLayer));
    float target = 0;
    // Rising at 10 gives 0.5, and at 18 or more 0.1; a fall stays at 1.
    float rate = std::clamp(1 - GetVelocity().Y / 20, 0.1f, 1.0f);
    if (const auto steered = _statusEffects ? _statusEffects->GetTilt() : std::nullopt) {
        target = *steered;
        rate = 6;
    } else if (ground && CastRay(place, {1, 0}, 1, MaskOf(TerrainLayer))) {
        // Terrain within 1 ahead levels the runner out instead of letting it follow the ground.
        rate = 1;
    } else if (ground && std::abs(ground->Normal.X) <= 0.6f) {
        // A rise to the right has a normal that points left: an X of -0.5 gives 30 degrees, at the
        // quick rate.
        target = std::asin(-ground->Normal.X) / DegreesToRadians;
        rate = ground->Normal.X < -0.2f ? 4 : 1;
    }
    // The cap at 1 keeps a long frame from overshooting the target.
    _tilt = std::lerp(_tilt, target, std::min(rate * _tiltSpeed * FrameTime::Now().Step, 1.0f));
    _visual->SetLocalRotation(Quaternion::FromEuler({0, 0, _tilt}));
}

void Player::UpdateDead(const PlayerState& state) {
    const bool died = state.LifeState.Died;
    // A delayed death leaves _dead as it is and is asked about again in the next frame; if the
    // guess is taken back meanwhile, nothing is raised.
    if (died == _dead || (died && ShouldDelayDeathEffects())) return;
    _dead = died;
    if (died && !IsInvulnerable()) OnDied.Raise(state.LifeState);
}

bool Player::ShouldDelayDeathEffects() const {
    if (!IsOnlineGameRemotePlayer()) return false;
    if (GameController::Instance()->GetHalfRTT() <= GameConfiguration::GetFauxDeathOWDThreshold()) return false;
    EntityState* confirmed = nullptr;
    int offset = 0;
    // Waits only while the last confirmed state still has the runner alive; without a confirmed
    // state there is no wait.
    return _entity->TryGetLastConfirmedState(confirmed, offset) && _entity->IsAlive(offset);
}

void Player::UpdateShrink(const PlayerState& state) {
    constexpr float speed = 5;
    const float target = IsShunk() ? state.BodyState.ShrinkFactor / 100.0f : 1;
    GameplayCamera* camera = GameplayCamera::Get();
    // Holds for a target below about 0.577: a factor of 50 gives 0.75, and one of 60 gives 1.08.
    if (camera && IsLocalPlayer() && 3 * target * target < 1) camera->OnLocalPlayerShrink(state.BodyState.ShrinkFactor);
    const float scale = std::lerp(_visual->GetLocalScale().Y, target, std::min(FrameTime::Now().Step * speed, 1.0f));
    _visual->SetLocalScale({scale, scale, scale});
}

}  // namespace Vantrell::Game
