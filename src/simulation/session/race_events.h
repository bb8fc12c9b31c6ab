// What the simulation tells those who show it. None of it decides anything.
#pragma once

#include <span>
#include <vector>

#include "engine/bit_stream.h"

namespace Vantrell::Qelm {

class Entity;
class QelmTerrain;

// Something came into the race or left it. A rollback can remove an entity and the frames after it create it again:
// then its view stays.
struct QelmEvent {
    enum class Type { CreateObject = 0, DestroyObject = 1 };

    Type EventType;
    int Frame;
    int ObjectType;  // an entity type, 2 for terrain
    int EntityId;    // -1 for what the map placed
    Entity* Object = nullptr;
    QelmTerrain* Terrain = nullptr;
    bool Rewinded = false;  // destroyed by a rollback
};

// An event that the server sends beside the state.
class QelmGameEvent {
public:
    static constexpr int GameOver = 6;

    explicit QelmGameEvent(int type) : Type(type) {}
    bool IsReliable() const { return Type == GameOver; }

    // Only the events of the given reliability.
    static void EncodeAllEvents(NOX::NOXBitStream& stream, std::span<const QelmGameEvent> events, bool reliable);
    // Appends what it knows; unknown types are logged.
    static void DecodeAllEvents(NOX::NOXBitStream& stream, std::vector<QelmGameEvent>& events);

    int Type;
};

// A hit or block with its frame. A rollback takes back those that it undoes; views may wait until the server has
// confirmed the frame.
struct FrameEvent {
    enum class Kind { Hit, Block };
    enum class ReactionFlags { None = 0, Blocked = 1 };

    Kind What = Kind::Hit;
    Entity* Source = nullptr;
    Entity* Other = nullptr;  // who was hit, or what was blocked
    ReactionFlags Reaction = ReactionFlags::None;
    int Frame = 0;

    // The same kind between the same two, whatever the reaction.
    bool IsSameAs(const FrameEvent& other) const;
    bool IsConfirmed(int lastConfirmedFrame) const { return lastConfirmedFrame >= Frame; }
    // What the local runner did or suffered shows at once.
    bool RequiresConfirmation() const;
};

}  // namespace Vantrell::Qelm
