/*
 * Gives a runner its behaviours and puts back, at the start of a frame, what the other behaviours
 * change while it runs. AddPlayerBehaviors fills the list through the Add helper, each entry
 * getting its part of the animal's config where it has one. PlayerInitializeStatesEntityBehavior
 * heads that list, so its resets come before the slam and slide hooks that set collider layers
 * again from the runner's state.
 */
#include "simulation/behaviors/player/player_behaviors.h"

#include "simulation/behaviors/player/actions.h"
#include "simulation/behaviors/player/climb.h"
#include "simulation/behaviors/player/jump.h"
#include "simulation/behaviors/player/life.h"
#include "simulation/behaviors/player/observers.h"
#include "simulation/behaviors/player/run.h"
#include "simulation/behaviors/player/slam_and_slide.h"
#include "simulation/behaviors/player/terrain_detection.h"
#include "simulation/behaviors/rules/inventory.h"
#include "simulation/behaviors/status/status_effect_behavior.h"
#include "simulation/config/qelm_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

class PlayerInitializeStatesEntityBehavior final : public RunnerBehavior {
public:
    using RunnerBehavior::RunnerBehavior;

    void PreFixedUpdate(int offset, bool, Fixed, const QelmConfig&) override {
        PlayerState& state = _player.GetPlayerState(offset);
        state.CameraTrauma.ResetAddedTrauma();
        state.BodyState.ResetGravityMultiplier();
        state.LifeState.DiedThisFrame = false;
        state.BlockInputState.Active = false;
        state.IdleState.Active = false;
        state.InvulnerabilityState.Active = false;
        state.ImmortalityState.Active = false;
        state.ResetCachedGroundedState();
        // Slam and slide set the collider only while they are active and don't set it back.
        // Without this reset a runner would keep the mask of its last slam and the layer of its
        // last slide.
        ResetColliderLayer();
    }

    // The collider is one object for all frames, so after a rollback it still has the setting of
    // the frame that was left. The Rewind hooks of slam and slide then apply the flags of the
    // restored frame.
    void Rewind(int, int) override { ResetColliderLayer(); }

private:
    void ResetColliderLayer() {
        _player.MainCollider->SetLayer(PlayerEntity::Layer);
        _player.MainCollider->SetLayerMask(PlayerEntity::LayerMask);
    }
};

// The config pack may be empty: such behaviours are built from the player and its session alone.
// The player takes ownership.
template <class T>
void Add(PlayerEntity& player, const auto&... config) {
    player.AddBehavior(std::make_unique<T>(player, player.GetSession(), config...));
}

}  // namespace

// The animal's config must be set and the body must exist, since PlayerSlideBehavior adds a
// collider to it in its constructor.
void AddPlayerBehaviors(PlayerEntity& player, QelmSession& session) {
    const AvatarConfig& animal = *player.AvatarConfig;
    Add<PlayerInitializeStatesEntityBehavior>(player);
    Add<PlayerTerrainDetectionBehavior>(player, animal.TerrainDetectionConfig);
    Add<PlayerRunEntityBehavior>(player, animal.RunBehavior);
    Add<PlayerJumpBehavior>(player, animal.JumpConfig);
    Add<PlayerClimbBehavior>(player, animal.ClimbConfig);
    // Slam changes the collider's mask and slide its layer, so both can hold in the same frame
    // without undoing each other.
    Add<PlayerSlamBehavior>(player, animal.SlamConfig);
    Add<PlayerVaultingBehavior>(player, animal.VaultingConfig);
    Add<PlayerFallEntityBehavior>(player);
    Add<PlayerLifeEntityBehavior>(player);
    Add<PlayerSplatEntityBehavior>(player, animal);
    Add<PlayerAbilityActiveChargeBehavior>(player);
    Add<PlayerAbilityPassiveChargeBehavior>(player, animal.AbilityChargeConfig);
    Add<PlayerPowerupEntityBehavior>(player);
    Add<InventoryEntityBehavior>(player);
    Add<PlayerShieldEntityBehavior>(player);
    Add<PlayerAbilityEntityBehavior>(player);
    Add<PlayerSpecialEntityBehavior>(player);
    Add<PlayerSlideBehavior>(player, animal.SlideConfig);
    Add<PlayerFinishedRaceEntityBehavior>(player);
    Add<StunBehavior>(player);
    Add<StatusEffectBehavior>(player);
    // The two conditional behaviours stay at the end, so those before them have the same place in
    // the list on every machine.
    if (player.IsLocalPlayer) Add<CameraShakeEntityBehavior>(player, session.GetConfig().EffectsConfig);
    if (session.IsServer()) Add<PlayerStatTrackerBehavior>(player);
}

}  // namespace Vantrell::Qelm
