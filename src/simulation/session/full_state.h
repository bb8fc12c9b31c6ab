// A whole race at one frame, as the authority sends it to a client that has lost step: the session's snapshot and that
// of every living entity, without inputs. Areas that only guide bots are left out. They never change, and by their
// number alone they would make it likely that a datagram of the state gets lost. It is read to its end before anything
// is done with it, so a block that breaks off changes nothing.
#pragma once

#include <optional>
#include <vector>

#include "simulation/entities/entity_header.h"
#include "simulation/states/common_states.h"
#include "simulation/states/state_pools.h"

namespace Vantrell::Qelm {

class Entity;
class QelmSession;

struct FullState {
    struct Record {
        EntityHeader header;
        PooledState state;
    };

    static bool Holds(const Entity& entity);
    static void Write(const QelmSession& session, NOXBitStream& stream);
    static std::optional<FullState> Read(NOXBitStream& stream);  // nothing, and a line in the log, when it can't be

    SessionState session;
    std::vector<Record> records;
};

// An empty snapshot for a record of this type; null, and a line in the log, when no entity has the type.
PooledState CreateStateForRecord(int entityType, int lastDecodedType);

}  // namespace Vantrell::Qelm
