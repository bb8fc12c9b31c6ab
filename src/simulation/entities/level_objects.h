// What the map places on the track: level objects (platforms, pads, triggers, hazards) and powerup boxes. They live for
// the whole race.
#pragma once

#include "simulation/entities/entity.h"
#include "simulation/states/powerup_states.h"

namespace Vantrell::Qelm {

struct TerrainChunk;

class GameplayEntity : public Entity {
public:
    enum class FadeStatus { Solid = 0, FadingOut = 1, Gone = 2, FadingIn = 3 };
    struct Fading {
        FadeStatus status = FadeStatus::Solid;
        int framesIntoTransition = 0;
        int transitionTime = 0;
        bool over = false;  // the touch that began it can be forgotten

        bool IsSolid() const { return status == FadeStatus::Solid || status == FadeStatus::FadingOut; }
    };

    GameplayEntity(QelmSession& session, int id, int frameCreated, const TerrainChunk& data);
    void SetupEntity(int offset, Vector2D position) override;
    void PostSetupEntity() { GatherTriggerObjects(); }  // once all objects exist

    // By entity id, and the first within a distance of a place; null when there is none.
    static GameplayEntity* GetGameplay(const QelmSession& session, int id);
    static GameplayEntity* FindAtPos(const QelmSession& session, Vector2D position, Fixed minDistance);

    GameplayState& GetGameplayState(int offset) const { return static_cast<GameplayState&>(GetState(offset)); }
    const TerrainChunk& GetData() const { return _data; }
    bool IsGameplayObjectId(int gameplayObjectId) const;
    bool OnlyGuidesBots() const;
    NOX::NOXBody* GetBody() const override { return _body; }
    GameplayEntityAnimationData* GetAnimation() override { return &_animation; }
    Vector2D GetPosition(int offset) const override;
    void GatherStates(int offset) override;
    void ApplyStates(int offset) override;
    void Rewind(int frameBeforeRewind, int framesBack) override;

    // Activates the object, what is linked to it, and tells the behaviours.
    void OnTrigger(int offset, std::span<const int> triggeredBy);
    void Reset(int offset);  // can be triggered again
    static Fading IsFading(const GameplayState& state, int currentFrame, int fadeOutTime, int respawnTime,
                           int fadeInTime);

private:
    void BuildBody();
    void GatherTriggerObjects();

    const TerrainChunk& _data;
    std::vector<GameplayEntity*> _toTrigger;
    bool _isTriggering = false;  // links may lead back here
    NOX::NOXBody* _body = nullptr;
    GameplayEntityAnimationData _animation;
};

class PowerupBoxEntity : public Entity {
public:
    PowerupBoxEntity(QelmSession& session, int id, int frameCreated);
    void SetupEntity(int offset, Vector2D position) override;

    static PowerupBoxEntity* FindAtPos(const QelmSession& session, Vector2D position, Fixed minDistance);
    static bool IsPowerupBox(const QelmSession& session, int id);

    NOX::NOXBody* GetBody() const override { return _body; }
    PowerupAnimationData* GetAnimation() override { return &Animation; }
    Vector2D GetPosition(int offset) const override;

    PowerupAnimationData Animation;

private:
    NOX::NOXBody* _body = nullptr;
};

}  // namespace Vantrell::Qelm
