// The view of one runner. It follows the simulated place smoothly, leans with the ground, shrinks, and tells the
// effects on its object how the runner stands. Whoever looks for runners on the screen finds them here.
#pragma once

#include <vector>

#include "foundation/event.h"
#include "race/actors/actor.h"
#include "simulation/entities/player_entity.h"

namespace Vantrell::Game {

class AnimalMesh;
class MeshToTexture;
class StatusEffectX;

class Player final : public Actor, public Utils::IContextProvider<Qelm::PlayerEntity*> {
public:
    static const ObjectType<Player> Type;

    static constexpr std::string_view SkipCountdownAnimatorStartState = "Running";

    static Player* GetPlayer(int entityId);        // null when there is none
    static std::vector<Player*> GetPlayersList();  // in the order of their creation

    // Both are null for an animal that doesn't race, such as the tutorial's mascot.
    Qelm::PlayerEntity* GetPlayerEntity() const { return _playerEntity; }
    const Qelm::PlayerState* GetPlayerState() const;

    bool IsLocalPlayer() const { return !_playerEntity || _playerEntity->IsLocalPlayer; }
    bool IsMainPlayer() const { return IsLocalPlayer() && !(_playerEntity && _playerEntity->IsBot); }
    bool IsOnlineGameRemotePlayer() const;
    bool IsAlive() const;
    bool IsDead() const { return !IsAlive(); }
    bool IsShownDead() const { return _dead; }  // which OnDied may wait for
    bool IsStealth() const;
    bool NotInStealth() const { return !IsStealth(); }
    bool IsInvulnerable() const;
    bool IsRespawning() const;
    bool IsShunk() const;
    bool CanUseAbility() const;
    bool CanUseSpecial() const;

    float GetSize() const { return _visual->GetLocalScale().Y; }  // below 1 while it is shrunk
    AnimalMesh* GetPlayerMesh() const { return _playerMesh; }
    MeshToTexture& GetPicture() const { return *_picture; }

    int GetLastAim() const { return _lastAim; }  // of the newest input that had one
    void ClearLastAim() { _lastAim = 0; }

    // That of the race, until the runner is home: there, all come to rest on one spot.
    Vector3 GetPlaceToShow() const;

    void SetEntity(Qelm::Entity* entity) override;

    // In each displayed frame: the state, the frame, and whether it is the local runner.
    Event<const Qelm::PlayerState&, int, bool> OnVfxUpdate;
    // Once for each death that is worth showing. A rival's is held back while it is only a guess on a slow connection.
    Event<const Qelm::LifeState&> OnDied;

private:
    using Actor::GetContext;
    void GetContext(Qelm::PlayerEntity*& runner) const override { runner = _playerEntity; }
    void OnSessionSet() override;
    void OnFrame() override;
    void OnDestroy() override;

    void SetupPlayerMesh();
    void SetupAnimation(SceneObject& animal);
    void UpdateTilt();
    void EngineUpdate(int frame, int offset, bool inRewind);
    void UpdateDead(const Qelm::PlayerState& state);
    bool ShouldDelayDeathEffects() const;
    void UpdateShrink(const Qelm::PlayerState& state);

    Ref<Transform> _visual;  // leans and shrinks
    Ref<Transform> _stand;   // of the animal, inside the visual
    Ref<MeshToTexture> _picture;
    Ref<StatusEffectX> _statusEffects;  // may be none
    float _tiltSpeed = 5;
    float _interpolationFirmness = 10;
    float _remoteInterpolationFirmness = 10;

    Qelm::PlayerEntity* _playerEntity = nullptr;
    Ref<AnimalMesh> _playerMesh;
    float _tilt = 0;  // degrees, uphill above 0
    Subscription _simulatedFrames;
    bool _dead = false;
    int _lastAim = 0;
};

}  // namespace Vantrell::Game
