// What the authority writes about its entities, and what a client does with it. The wire has no lengths and no tags:
// every record is read to its last bit, also one that is thrown away, and after one that can't be read nothing can.
#include <algorithm>

#include "foundation/json/write_json.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/session/full_state.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

using Core::Log::Loggers;
using ReadResult = QelmSession::ReadResult;

namespace {

constexpr int ServerCountHeaderBits = 3;
constexpr size_t MaxRecords = NOXBitStream::MaxNumberForBitHeader(ServerCountHeaderBits);

// The input that created a powerup doesn't travel with it, yet it aims the throw in the frame after.
QelmInput RecallCreatingInput(const QelmSession& session, const EntityHeader& header, int ownerId, int offset) {
    const PlayerEntity* owner = session.GetPlayer(ownerId);
    const PowerupConfig* config = session.GetConfig().TryGetPowerup(header.type);
    if (!owner || !config || config->ParentEntityId >= 1) return {};

    // A cast takes the input of the last frame in which its button was held.
    const int framesBack = session.GetFrameCounter() - header.frameCreated + config->CastTime;
    if (framesBack >= 0 && framesBack < Entity::RingBufferSize) return *owner->GetInput(framesBack);

    Entity* removed = session.GetRecentlyRemovedEntity(header.id);
    if (removed && removed->GetEntityType() == header.type) return removed->AsPowerup()->GetInput();
    const QelmInput* preceding = owner->GetPrecedingInput(offset);
    return preceding ? *preceding : QelmInput();
}

}  // namespace

void QelmSession::WriteStateDataForPlayer(const PlayerEntity& receiver, NOXBitStream& stream,
                                          const std::unordered_map<int, int>& confirmedStates,
                                          std::span<Entity* const> entities) {
    entities = entities.first(std::min(entities.size(), MaxRecords));
    stream.WriteInt(static_cast<int>(entities.size()), ServerCountHeaderBits, false);
    for (size_t i = entities.size(); i-- > 0;) {
        Entity& entity = *entities[i];
        const auto confirmed = confirmedStates.find(entity.GetId());
        const int frame = confirmed == confirmedStates.end() ? -1 : confirmed->second;
        const EntityState* reference = entity.GetStoredState(frame);
        if (frame >= 0 && !reference) {
            Loggers::Engine.Error(" Cannot find stored state confirmed for id {0} type {1}, last confirmed frame {2}",
                                  entity.GetId(), entity.GetEntityType(), frame);
        }
        if (reference && entity.GetCurrentState().DeltaFits(*reference)) {
            entity.EncodeCurrentStateDelta(stream, *reference, _frameCounter - frame, receiver);
        } else {
            entity.EncodeCurrentState(stream, receiver);
        }
    }
}

void QelmSession::WriteInputsForAllPlayers(const PlayerEntity& receiver, NOXBitStream& stream) {
    stream.WriteInt(static_cast<int>(_players.size()), ServerCountHeaderBits, false);
    for (PlayerEntity* player : _players) {
        player->SetEncodeParameters(false);
        player->EncodeCurrentState(stream, receiver);
    }
}

void QelmSession::WriteFullState(NOXBitStream& stream) const { FullState::Write(*this, stream); }

ReadResult QelmSession::ReadStateData(NOXBitStream& stream, int offset, StateSyncResult& syncResult) try {
    int lastType = -1;
    for (int left = stream.ReadInt(ServerCountHeaderBits, false); left > 0; --left) {
        const bool isDelta = stream.ReadBit();
        const int id = EntityHeader::ReadId(stream);
        const std::optional<int> type = isDelta ? ReadDeltaRecord(stream, id, offset, lastType, syncResult)
                                                : ReadFullRecord(stream, id, offset, lastType, syncResult);
        if (!type) return ReadResult::Unreadable;
        lastType = *type;
    }
    return ReadResult::Complete;
} catch (const NOX::BitStreamError& error) {
    Loggers::Engine.Error("The server's state of frame {0} breaks off: {1}", _frameCounter - offset, error.what());
    return ReadResult::Unreadable;
}

std::optional<int> QelmSession::ReadDeltaRecord(NOXBitStream& stream, int id, int offset, int lastType,
                                                StateSyncResult& syncResult) {
    Entity* entity = GetEntity(id);
    if (!entity) entity = GetRecentlyRemovedEntity(id);
    if (!entity) {
        Loggers::Engine.Error(
            "Got delta encoded object we don't know about, or has been deleted prematurely client-side: {0}  FRAME "
            "{1}-{2}",
            id, _frameCounter, offset);
        return std::nullopt;
    }
    const int serverFrame = _frameCounter - offset;
    const int framesBack = EntityHeader::ReadFramesBack(stream);
    const int referenceFrame = serverFrame - framesBack;
    if (!entity->HasStoredState(referenceFrame)) {
        Loggers::Engine.Error(
            "Missing stored state for entity with id {0} of type {1}, stored_state_frame {2}, small encoding? {3} last "
            "decoded {4} locally stored states: {5} at frame {6}",
            id, entity->GetEntityType(), referenceFrame, EntityHeader::IsSmallDistance(framesBack), lastType,
            WriteJson(entity->GetStoredStateFrames()), _frameCounter);
        return std::nullopt;
    }
    entity->DecodeToStateDelta(stream, serverFrame, offset, referenceFrame, syncResult);
    return entity->GetEntityType();
}

std::optional<int> QelmSession::ReadFullRecord(NOXBitStream& stream, int id, int offset, int lastType,
                                               StateSyncResult& syncResult) {
    const int serverFrame = _frameCounter - offset;
    const EntityHeader header = EntityHeader::ReadAfterId(stream, id);
    Entity* living = GetEntity(id);
    if (living && living->GetEntityType() == header.type) {
        living->DecodeToState(stream, serverFrame, offset, syncResult);
        return header.type;
    }

    const PooledState state = CreateStateForRecord(header.type, lastType);
    if (!state) return std::nullopt;
    header.type == EntityType::Player ? PlayerEntity::ReadDetachedRecord(stream, *state) : state->Decode(stream);

    const auto [announced, isNews] = _idsReceivedFromServer.try_emplace(id, serverFrame);
    if (!isNews && !living) {
        Loggers::Engine.Error(
            "WARN: we knew about this object from before {0}, we have removed it too soon clientside? curr frame {1}, "
            "create frame {2}. Throwing state data for type {3}",
            id, serverFrame, announced->second, header.type);
        Entity* removed = GetRecentlyRemovedEntity(id);
        if (removed && removed->GetEntityType() == header.type) removed->StoreState(serverFrame, *state);
    } else if (header.type == EntityType::Player) {
        Loggers::Engine.Error("ReadStateData_CreateEntity() we should not be creating players at this time?");
    } else if (living && !living->AsPowerup()) {
        Loggers::Engine.Error("The server says that {0} is of type {1}", living->ToString(), header.type);
    } else if (EntityType::IsSpatialPowerupType(header.type) && serverFrame > _lastResyncedFrame) {
        // What a message from before the last full state shows may be gone since.
        if (living) RemoveEntity(*living, offset, true);
        syncResult.AddEntityUpdated(CreatePowerupFromServer(offset, header, *state));
    }
    return header.type;
}

PowerupEntity& QelmSession::CreatePowerupFromServer(int offset, const EntityHeader& header, EntityState& state) {
    const auto& powerupState = static_cast<const PowerupState&>(state);
    const int ownerId = powerupState.OwnerState.OwnerEntityId;
    const QelmInput input = RecallCreatingInput(*this, header, ownerId, offset);
    PowerupEntity& powerup = MakePowerup(offset, header, powerupState.BodyState.Position, ownerId, input);
    powerup.StartFromServerState(state, _frameCounter - offset);
    Announce(powerup);
    return powerup;
}

ReadResult QelmSession::ReadStateData_Resync(NOXBitStream& stream, int offset, int resyncFrame,
                                             StateSyncResult& syncResult) {
    const std::optional<FullState> full = FullState::Read(stream);
    if (!full) return ReadResult::Unreadable;
    if (resyncFrame < _lastResyncedFrame) {
        Loggers::Engine.Info("Last resync happened frame {0}, curr frame {1}, ignore this one", _lastResyncedFrame,
                             resyncFrame);
        return ReadResult::Ignored;
    }

    FlushAllEvents();
    syncResult.Reset();
    syncResult.FullResyncFrame = _lastResyncedFrame = resyncFrame;
    full->session.CopyStateTo(GetState(offset));
    RemovePowerupsReplacedBy(*full, offset, resyncFrame);
    for (const auto& [header, state] : full->records) {
        Entity* living = GetEntity(header.id);
        if (!living && EntityType::IsSpatialPowerupType(header.type)) {
            CreatePowerupFromServer(offset, header, *state);
        } else if (!living || living->GetEntityType() != header.type) {
            Loggers::Game.Info("Got something different than a powerup in creation, should not happen? {0}",
                               header.type);
        } else {
            living->TakeServerState(*state, resyncFrame, offset);
            // No rewind follows for the newest frame, yet the body must learn of the state.
            if (offset == 0 && !living->AsPowerup()) living->Rewind(_frameCounter, 0);
            if (PlayerEntity* player = living->AsPlayer()) player->OnResync(resyncFrame, syncResult);
        }
    }
    std::ranges::sort(_allEntities, {}, &Entity::GetId);
    return ReadResult::Complete;
}

// Powerups are never mended in place. Those created since the full state stay until the rewind takes them.
void QelmSession::RemovePowerupsReplacedBy(const FullState& fullState, int offset, int resyncFrame) {
    for (size_t i = _allEntities.size(); i-- > 0;) {
        Entity& entity = *_allEntities[i];
        const bool isNamed = std::ranges::any_of(
            fullState.records, [&](const FullState::Record& record) { return record.header.id == entity.GetId(); });
        if (entity.AsPowerup()) {
            if (isNamed || entity.GetFrameCreated() < resyncFrame) RemoveEntity(entity, offset, true);
        } else if (!isNamed && FullState::Holds(entity)) {
            Loggers::Engine.Error("The server's full state lacks {0}", entity.ToString());
        }
    }
}

bool QelmSession::ReadStateData_Compare(NOXBitStream& stream, int offset) const {
    const std::optional<FullState> full = FullState::Read(stream);
    if (!full || !full->session.StateEquals(GetState(offset))) return false;
    return std::ranges::all_of(full->records, [&](const FullState::Record& record) {
        const Entity* living = GetEntity(record.header.id);
        if (!living) return true;
        if (living->GetEntityType() != record.header.type) return false;
        record.state->CompleteReceived(living->GetState(offset), _frameCounter - offset);
        return living->GetState(offset).StateEquals(*record.state);
    });
}

int QelmSession::GetInputHorizon() const {
    const auto last = std::ranges::min_element(_players, {}, &PlayerEntity::GetInputHorizon);
    return last == _players.end() ? -1 : (*last)->GetInputHorizon();
}

void QelmSession::UpdateLastServerFrame() {
    const int horizon = GetInputHorizon();
    if (horizon == -1) return;
    const bool isSetBackByFullState = horizon < _lastResyncedFrame;
    if (horizon < _lastConfirmedServerFrame && !isSetBackByFullState) {
        Loggers::Engine.Error("Got a lower confirmed frame {0} than previously {1}", horizon,
                              _lastConfirmedServerFrame);
    }
    _lastConfirmedServerFrame = horizon;
}

int QelmSession::GetServerConfirmedFrameOffset() const {
    return LocalGameOffline ? 0 : std::max(_frameCounter - _lastConfirmedServerFrame, 0);
}

}  // namespace Vantrell::Qelm
