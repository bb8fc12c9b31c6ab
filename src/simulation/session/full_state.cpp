#include "simulation/session/full_state.h"

#include <algorithm>

#include "simulation/entities/level_objects.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

using Core::Log::Loggers;

namespace {

constexpr int FullCountHeaderBits = 4;

}  // namespace

bool FullState::Holds(const Entity& entity) {
    if (entity.IsRemoved() || entity.ScheduledForDeletion(0)) return false;
    return entity.GetEntityType() != EntityType::Gameplay ||
           !static_cast<const GameplayEntity&>(entity).OnlyGuidesBots();
}

void FullState::Write(const QelmSession& session, NOXBitStream& stream) {
    session.GetState(0).Encode(stream);
    std::vector<const Entity*> entities;
    std::ranges::copy_if(session.GetAllEntities(), std::back_inserter(entities),
                         [](const Entity* entity) { return Holds(*entity); });
    stream.WriteInt(static_cast<int>(entities.size()), FullCountHeaderBits, false);
    for (const Entity* entity : entities) entity->EncodeFullState(stream);
}

std::optional<FullState> FullState::Read(NOXBitStream& stream) try {
    FullState full;
    full.session.Decode(stream);
    for (int left = stream.ReadInt(FullCountHeaderBits, false); left > 0; --left) {
        if (stream.ReadBit()) continue;  // marked as a delta: nothing follows
        const EntityHeader header = EntityHeader::ReadAfterId(stream, EntityHeader::ReadId(stream));
        PooledState state =
            CreateStateForRecord(header.type, full.records.empty() ? -1 : full.records.back().header.type);
        if (!state) return std::nullopt;
        state->Decode(stream);
        full.records.push_back({header, std::move(state)});
    }
    return full;
} catch (const NOX::BitStreamError& error) {
    Loggers::Engine.Error("The server's full state breaks off: {0}", error.what());
    return std::nullopt;
}

PooledState CreateStateForRecord(int entityType, int lastDecodedType) {
    using namespace EntityType;
    if (entityType == Player || entityType == Gameplay || entityType == PowerupBox || IsPowerupType(entityType)) {
        return StatePoolerManager::CreateEmptyState(entityType);
    }
    Loggers::Engine.Error("Error Could not create empty state for entity {0}. Last decoded {1}", entityType,
                          lastDecodedType);
    return nullptr;
}

}  // namespace Vantrell::Qelm
