// The view of something in the race. It reads its entity in each displayed frame, and never writes to it.
// Views of runners and powerups come from templates (actor_factory.h); those of level objects lie in the track's scene
// and find their entities themselves.
#pragma once

#include "app/audio/pooled_source.h"
#include "platform/objects/component.h"
#include "platform/objects/sub_element.h"

namespace Vantrell::Qelm {
class Entity;
class QelmSession;
}  // namespace Vantrell::Qelm

namespace Vantrell::Game {

class Actor : public Component, public Utils::IContextProvider<Qelm::Entity*> {
public:
    static const ObjectType<Actor> Type;

    // After a rollback it may get another entity with the same id.
    virtual void SetEntity(Qelm::Entity* entity) { _entity = entity; }
    void SetSession(Qelm::QelmSession* session);
    // Its entity has left the race, or a rollback has undone its creation.
    virtual void OnEntityDeleted(bool /*inRewind*/) { GetObject()->Destroy(); }

    Qelm::Entity* GetEntity() const { return _entity; }
    int GetEntityId() const;  // -1 without an entity
    Vector3 GetVelocity() const;

    // A runner and all that it owns play one tag at most twice a second. The player's own sounds are flat, and never
    // left out for others.
    PlayingSound PlaySound(std::string_view tag, bool goThroughLocalPlayerAudio);
    PlayingSound PlayLoopingSound(std::string_view tag, bool allowLocalPlayerMono);
    void StopLoopingAudioSource(const PlayingSound& source);
    void StopAllLoopingAudioSources();

protected:
    void GetContext(Qelm::Entity*& entity) const final { entity = _entity; }
    virtual void OnSessionSet() {}
    virtual void UpdateVisual() {}
    void OnFrame() override { UpdateVisual(); }

    Qelm::Entity* _entity = nullptr;
    Qelm::QelmSession* _session = nullptr;

private:
    PlayingSound Play(std::string_view tag, bool isFlat, bool loops);

    std::vector<PlayingSound> _loopingSources;
};

}  // namespace Vantrell::Game
