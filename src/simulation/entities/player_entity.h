// A runner: the animal of one racer, driven by that racer's inputs.
//
// Inputs are made ahead of the frame that they belong to and wait in a queue. The first run of a frame moves its input
// into the input history, from which behaviours read it, also when the frame is computed again; by then the server may
// have corrected it. A frame's input counts from the runner's main pass on: what runs earlier sees the one before.
#pragma once

#include <array>
#include <optional>
#include <tuple>

#include "simulation/config/effects/effect.h"
#include "simulation/entities/entity.h"
#include "simulation/entities/mods.h"
#include "simulation/input/qelm_input.h"
#include "simulation/player_data/animal_state.h"
#include "simulation/states/player_state.h"

namespace Vantrell::Qelm {

class QelmInputLog;
struct AvatarConfig;
struct QelmReplayPlayerInfo;
struct QelmTeam;

enum class BotDifficultySetting { Easy = 0, Medium = 1, Hard = 2, Expert = 3 };

struct BotSetup {
    // Without, the runner is a plain one whose inputs come from the server or a recording.
    bool InstantiateBotEntity = true;
    BotDifficultySetting Difficulty = BotDifficultySetting::Easy;
};

// What bots remember outside the snapshots. Bots think only where nothing is ever computed again.
struct BotFauxState {
    int EvasiveFrame = 0;
    int BreadcrumbIndex = 0;
    bool NoJump = false;
    bool NoPowerup = false;
    Fixed SlamPerc;
    Fixed JumpPerc;
};

class PlayerEntity : public Entity {
public:
    static constexpr Fixed GravityScale = NOX::FixedMath::Create(50, 10);
    static constexpr Fixed Friction = 0;
    static constexpr Fixed Mass = 262144_raw;
    static constexpr Fixed Radius = NOX::FixedMath::Create(7, 10);
    static constexpr Fixed Height = NOX::FixedMath::Create(115, 100);
    static constexpr Vector2D CapsuleSize{Radius * 2, Height + Radius * 2};
    static constexpr Vector2D CapsuleHalfSize = CapsuleSize / 2;
    static constexpr Vector2D CapsuleCenter{Fixed(0), CapsuleHalfSize.Y - Radius};
    static constexpr Fixed CapsuleSquashFactor = 32768_raw;
    static constexpr Fixed UsableCapsuleHeight = Height + Radius * 98304_raw;
    static constexpr int Layer = NOX::NOXLayer::PlayerLayer;
    static constexpr int LayerMask = NOX::NOXLayer::PlayerHitMask;
    static constexpr int DefaultAnimalId = 1000;  // of the tutorial, and instead of an unknown one
    static constexpr int ExtraPrependedInputs = 3;
    static constexpr int MaxParsedInputs = 7;
    static constexpr int MaxRepeatedInputs = 30;  // then an authority lets go of a silent player's buttons
    static constexpr int MaxBlockIds = 127;
    static constexpr int CreatePassivesBeforeRaceStartFrames = 60;

    PlayerEntity(QelmSession& session, int id, int frameCreated);
    ~PlayerEntity() override;
    PlayerEntity* AsPlayer() final { return this; }
    std::string ToString() const override;

    void SetupEntity(int offset, Vector2D position) override;
    void AddBotBehavioursMutatingState(BotDifficultySetting difficulty);  // the rubber band
    void PreFixedUpdate(int offset, bool inRewind, Fixed physicsStep, const QelmConfig& config) override;
    void FixedUpdate(int offset, bool inRewind) override;
    void PostFixedUpdate(int offset, bool inRewind) override;
    void GatherStates(int offset) override;
    void ApplyStates(int offset) override;
    void Rewind(int frameBeforeRewind, int framesBack) override;
    int GetHashCode(int offset) const override;  // what client and server compare

    PlayerState& GetPlayerState(int offset) const { return static_cast<PlayerState&>(GetState(offset)); }
    NOX::NOXBody* GetBody() const override { return _body; }
    Vector2D GetPosition(int offset) const override { return GetPlayerState(offset).BodyState.Position; }
    Vector2D GetVelocity(int offset) const override;
    PlayerAnimationData* GetAnimation() override { return &_animation; }
    void ForceSetPosition(int offset, Vector2D position) override;
    void SetGameplayBehaviorId(int offset, int gameplayId) override;

    // What the runner brings along.
    int GetAbilityId() const;
    const PowerupConfig* GetAbilityConfig() const;
    int GetPassive() const;
    int GetSpecialId() const { return Outfit.powerupLoadout.Special(); }
    const PowerupConfig* GetSpecialConfig() const;
    IntList& ActivePowerups(int offset) const { return GetPlayerState(offset).ActivePowerups; }
    IntList& PassivePowerups(int offset) const { return GetPlayerState(offset).PassivePowerups; }

    // What happens to it.
    bool AddInventory(int offset, int sourceId, int specific) override;
    void Respawn(int offset) override;
    void OnKillPlayer(int offset, int killerId, PlayerEntity& otherPlayer) override;
    void OnCreatePassiveEntity(int offset, PassiveEntity& passive) override;
    void NotifyGameplayEvent(GameplayEvents events, int offset, const EventParameter& parameter = {}) override;
    void OnUsePowerup(int offset, int id, PowerupIndex powerupIndex);
    void OnFinishedRace(int offset, int racePosition);

    // How it stands.
    bool HasFinishedRace(int offset) const { return GetPlayerState(offset).FinishedRace; }
    int GetRacePosition(int offset) const { return GetPlayerState(offset).RacePosition; }
    bool IsAlive(int offset) const override { return IsAlive(GetPlayerState(offset)); }
    static bool IsAlive(const PlayerState& state) { return !state.LifeState.Died; }
    static bool IsDead(const PlayerState& state) { return state.LifeState.Died; }
    using Entity::IsDead;
    static bool IsInStealth(const PlayerState& state) { return state.StealthState.Active; }
    static bool IsImmortal(const PlayerState& state) { return state.ImmortalityState.Active; }
    bool IsInvulnerable(int offset) const;
    bool IsInvulnerable(const PlayerState& state, int currentFrame) const;
    bool IsRespawnInvulnerable(const PlayerState& state, int currentFrame) const;
    static bool IsShielded(const PlayerState& state, int currentFrame);
    bool CanBeHit(int offset) const;
    bool CanBeHit(const PlayerState& state, int currentFrame) const;
    bool CanBlock(const PlayerState& state, int currentFrame) const;
    bool TryBlock(Entity& attacker, int offset);
    bool TryBlock(Entity& attacker, const PlayerState& state, int currentFrame, int offset);
    bool HasStatusEffect(Effect type, int offset) const;
    bool HasStatusEffect(Effect type, const PlayerState& state) const;
    bool IsStatusEffectActive(int statusEffectId, int offset) const;
    bool IsStatusEffectActive(int statusEffectId, const PlayerState& state) const;

    // The ability's charge. Each gives what was really added.
    static Fixed AddCharge(PlayerState& state, Fixed amount);
    Fixed AddActiveCharge(int amount, int offset);
    Fixed AddPassiveCharge(Fixed amount, int offset);
    bool TryAddBlockedChargeId(int killerId, int offset);  // false when this attacker has given charge before

    template <std::derived_from<Mod> T>
    T& GetMod() {
        return std::get<T>(_mods);
    }
    template <std::derived_from<Mod> T>
    const T& GetMod() const {
        return std::get<T>(_mods);
    }

    // The race order: whoever is further right comes first; at the same place the higher entity id.
    static int CompareTo(int offset, const PlayerEntity& a, const PlayerEntity& b);

    // Inputs. Frames are counted by the session; an offset counts back from the newest simulated frame.
    void AddInput(const QelmInput& input, bool rewind, int currentFrame);  // one of an earlier frame only with rewind
    const QelmInput* GetInputInQueueWithFrame(int targetFrame) const;      // valid until the queue changes
    QelmInput* GetInputInQueueWithFrame(int targetFrame);
    int GetQueuedInputsLeft() const { return static_cast<int>(_queuedInputs.size()); }
    const QelmInput& GetLastSubmittedInput() const { return _lastSubmittedInput; }
    const QelmInput* GetInput(int offset) const;              // null from offset 30 on
    const QelmInput* GetPrecedingInput(int offset) const;     // null from offset 29 on
    const QelmInput* GetLastAimInput(int offset) const;       // of the moment of the cast; null when too old
    bool InputIsHandled(const PlayerState& state) const;      // not finished, not blocked, countdown over
    bool Pressed(bool QelmInput::*button, int offset) const;  // down in this frame, up in the one before
    bool Released(bool QelmInput::*button, int offset) const;

    // The server's view of the inputs.
    int GetInputHorizon() const { return _inputHorizon; }  // up to here the server has confirmed every input
    void CheckDecodedInput(StateSyncResult& syncResult);   // after a pass of server messages
    void OnResync(int resyncFrame, StateSyncResult& syncResult);
    bool HasInputDifferentFromServerInRingBuffer() const;
    int GetLastParsedInputCount() const { return _lastParsedInputCount; }

    // The runner's record: its snapshot when asked for, then its inputs from three frames before the newest one on, up
    // into the queue. The sizes are estimates.
    void SetEncodeParameters(bool encodeState) { _encodeState = encodeState; }
    int GetCurrentStateBitSize() const override;
    int GetDeltaCurrentStateBitSize(const EntityState& deltaState, int deltaFrames) const override;
    void EncodeCurrentState(NOXBitStream& stream, const PlayerEntity& sentTo) override;
    void EncodeCurrentStateDelta(NOXBitStream& stream, const EntityState& deltaState, int frameDelta,
                                 const PlayerEntity& sentTo) override;
    void DecodeToState(NOXBitStream& stream, int currentFrame, int offset, StateSyncResult& syncResult) override;
    void DecodeToStateDelta(NOXBitStream& stream, int currentFrame, int offset, int referenceFrame,
                            StateSyncResult& syncResult) override;
    static void ReadDetachedRecord(NOXBitStream& stream, EntityState& state);  // a full one that no living runner takes
    bool HasRecentUpdate(int currentFrame, int frameThreshold) const override;

    // Replays.
    void RecordInput();
    const QelmInputLog* GetInputLog() const { return _inputLog.get(); }
    QelmReplayPlayerInfo CreateInfo() const;

    AnimalState Outfit;  // set before SetupEntity
    const Qelm::AvatarConfig* AvatarConfig = nullptr;
    int UpgradeLevel = 0;  // the animal's level - 1
    int PlayerIndex = 0;   // in the order of joining
    std::string PlayerId;
    std::string Name;
    QelmTeam* Team = nullptr;  // in TwoVsTwo
    NOX::NOXCollider* MainCollider = nullptr;
    bool ServerConfirmedDone = false;
    bool IsDisconnected = false;
    int MissingInputs = 0;

    bool IsBot = false;
    BotFauxState BotState;
    QelmInput DeferredInput;  // what the bot behaviours fill in this frame, for two frames later

private:
    // The inputs of consecutive frames that one record carries, oldest first.
    struct InputBlock {
        std::array<QelmInput, MaxParsedInputs> inputs;
        int count = 0;
    };

    void CreatePlayerBody(Vector2D position);
    void ChooseAnimal();
    void CreatePassiveAbilities(int offset);
    void ApplyToBody(PlayerState& state, int frame);
    void EachMod(void (Mod::*hook)(int), int offset);
    void EachPassive(int offset, auto tell);

    void UpdateLatestInput(int currentFrame);
    void TakeQueuedInput(int currentFrame);
    void HandleInput(int offset, bool inRewind);
    const QelmInput& InputAt(int offset) const;

    int GetInputBlockBitSize() const;
    InputBlock FindInputsToEncode() const;
    void EncodeRecord(NOXBitStream& stream, const EntityState* reference);
    static std::optional<InputBlock> ReadInputBlock(NOXBitStream& stream, int serverFrame);
    void ForceSetInput(const InputBlock& block, int serverFrame, int offset);
    void ConfirmInput(const QelmInput& confirmed, int offset);

    NOX::NOXBody* _body = nullptr;
    PlayerAnimationData _animation;
    std::tuple<ClimbMod, ExternalForceMultiplierMod, FrictionMod, JumpMod, SlowMod, SpeedMod, SplatMod> _mods;
    std::optional<BotDifficultySetting> _botDifficulty;

    NOX::RingBuffer<QelmInput> _inputRingBuffer;  // one for each simulated frame
    int _newestInputFrame = -1;                   // the frame of its newest one
    int _handledInputFrame = -1;                  // of the last main pass; it goes back with a rewind
    std::vector<QelmInput> _queuedInputs;         // by frame; those of one frame in the order of their arrival
    QelmInput _lastInput;                         // repeated while nothing newer is known
    QelmInput _lastSubmittedInput;
    int _framesUntilStandingStill = MaxRepeatedInputs;
    int _inputHorizon = 299;  // the countdown needs no confirmation
    int _highestExtrapolatedFrame = 0;
    int _lastReceivedInputFrame = 0;
    int _lastParsedInputCount = 0;
    bool _encodeState = false;
    std::unique_ptr<QelmInputLog> _inputLog;
};

}  // namespace Vantrell::Qelm
