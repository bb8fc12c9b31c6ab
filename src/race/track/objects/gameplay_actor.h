// The base of what a track's scene places for the race. Its fields are what the exporter writes into the map; during a
// race it finds the entity that the map has made of them, by its place, and shows that. It never writes to a snapshot.
#pragma once

#include "race/actors/animated_actor.h"
#include "simulation/config/map_config.h"
#include "simulation/entities/level_objects.h"

namespace Vantrell::Game {

class GameplayEffects;

// Waits for the session, and looks for its entity in each frame until it has one.
class PlacedActor : public AnimatedActor {
public:
    static const ObjectType<PlacedActor> Type;

protected:
    virtual Qelm::Entity* FindEntity(const Qelm::QelmSession& session, Qelm::Vector2D place) const = 0;
    virtual void React() {}  // late in each frame, once it has its entity
    void PlaySound(std::string_view tag) const;

    Ref<Transform> _visual;  // follows the entity; without one the object itself does

private:
    void OnFrame() final;
    void OnLateFrame() final;
    void Bind(Qelm::QelmSession& session);

    bool _hasComplained = false;
};

class GameplayActor : public PlacedActor {
public:
    static const ObjectType<GameplayActor> Type;

    // What the exporter knows of the whole track.
    class Export {
    public:
        virtual int FindId(const GameplayActor* actor) = 0;  // -1, and a problem, when it is not in the map
        virtual void Report(std::string_view problem) = 0;

    protected:
        ~Export() = default;
    };

    int Delay = 0;     // frames from being set off to being active
    int Duration = 0;  // frames of being active
    bool Trigger = false;
    int GameplayObjectId = 0;  // the exporter gives it

    // Adds what its kind has to a record that holds the outline, the id and the fields above.
    virtual void Describe(Qelm::TerrainChunk& /*record*/, Export& /*track*/) const {}
    const SceneObject* GetVisual() const { return _visual ? _visual->GetObject() : nullptr; }

protected:
    void UpdateVisual() override;
    // Makes it something that runners pass through. A trigger would set itself off at a touch, so what has to wait
    // for another object becomes a volume for bots that forbids them nothing.
    static void DescribeAsPassable(Qelm::TerrainChunk& record);

    Qelm::GameplayEntity& GetGameplay() const { return static_cast<Qelm::GameplayEntity&>(*_entity); }
    const Qelm::GameplayState& GetState() const { return GetGameplay().GetGameplayState(0); }
    int GetFrame() const;
    bool IsInActiveWindow() const;

private:
    Qelm::Entity* FindEntity(const Qelm::QelmSession& session, Qelm::Vector2D place) const final;
    void OnStart() final;

    Ref<GameplayEffects> _effects;
};

}  // namespace Vantrell::Game
