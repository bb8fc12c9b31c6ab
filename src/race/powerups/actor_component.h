// The templates of powerups and their effects are put together from small components, each with one job. Whenever a
// copy comes out of the pool, they are told what it is about now.
#pragma once

#include "platform/objects/component.h"
#include "race/powerups/actor_definition.h"
#include "simulation/entities/powerup_entity.h"
#include "simulation/session/race_events.h"

namespace Vantrell::Game {

// A session keeps its entities to its end, also those that have left the race, so neither pointer ever dangles.
struct ActorContext {
    const PowerupLook* Look = nullptr;
    Qelm::PowerupEntity* Source = nullptr;
    Game::Occasion Occasion = Occasion::Life;
    Qelm::Entity* Other = nullptr;  // whom it targets or has hit, or what it has blocked
    Vector3 Position{};             // where the powerup was seen when it happened

    bool IsSourceAlive() const { return !Source->IsRemoved() && Source->IsAlive(0); }
    bool IsHit() const { return Occasion >= Occasion::Hit && Occasion <= Occasion::UnsuccessfulHit; }
    std::string GetSoundTag(std::string_view suffix) const { return Format("{0}_{1}", Look->Type, suffix); }
};

class ActorComponent : public Component {
public:
    // Tells all components of an inactive copy, parents first, and activates it. The context must outlast its use.
    static void Begin(SceneObject& copy, const ActorContext& context);

    // In the powerup itself only: once for each hit or block that is shown.
    virtual void OnFrameEvent(const Qelm::FrameEvent& /*event*/) {}

protected:
    virtual void Refresh() {}
    const ActorContext& Context() const { return *_context; }

private:
    const ActorContext* _context = nullptr;
};

// Where it is drawn, which for a runner is a little behind where the race has it.
Vector3 GetShownPosition(const Qelm::Entity& entity);
// In stealth, and not the player's own runner: nothing on it may give it away.
bool IsUnseenRunner(const Qelm::Entity* entity);

}  // namespace Vantrell::Game
