// How entities come into a session, are found, and leave it.
#include <algorithm>
#include <cassert>

#include "simulation/entities/bot_entity.h"
#include "simulation/entities/entity_header.h"
#include "simulation/entities/powerup_catalogue.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

using Core::Log::Loggers;

int QelmSession::DrawEntityId(int offset) {
    int& next = GetState(offset).EntityIdGenerator;
    while (GetEntity(next)) ++next;  // the server has created what this client didn't predict
    return next++;
}

PlayerEntity& QelmSession::CreatePlayer(Vector2D position, const AnimalState& animalState, bool localPlayer,
                                        const BotSetup* botSetup) {
    assert(std::ssize(_players) < MaxNumberOfPlayers);
    const int id = DrawEntityId(0);
    PlayerEntity& player = botSetup && botSetup->InstantiateBotEntity
                               ? Own(std::make_unique<BotEntity>(*this, id, _frameCounter, botSetup->Difficulty))
                               : Own(std::make_unique<PlayerEntity>(*this, id, _frameCounter));
    player.IsBot = botSetup != nullptr;
    player.IsLocalPlayer = localPlayer;
    player.Outfit = animalState;
    player.UpgradeLevel = std::max(animalState.level, 1) - 1;
    player.HitData.reserve(64);
    player.PlayerIndex = static_cast<int>(_players.size());

    player.SetupEntity(0, position);
    if (botSetup) player.AddBotBehavioursMutatingState(botSetup->Difficulty);
    player.GatherStates(0);
    player.OnCreated(0);

    _players.push_back(&player);
    _playersByRacePosition.push_back(&player);
    player.StoreState(_frameCounter, player.GetCurrentState());
    if (_recordReplay) player.RecordInput();
    for (const auto& rule : _sessionBehaviorList) rule->AddPlayerToTeam(player, player.PlayerIndex / 2);
    StatePoolerManager::PreWarmStatePools(animalState.powerupLoadout);
    Announce(player);
    return player;
}

Entity* QelmSession::CreateGameplay(int offset, int type, Vector2D position, const TerrainChunk* chunk) {
    const int id = DrawEntityId(offset);
    Entity* entity = nullptr;
    if (type == EntityType::Gameplay && chunk) {
        entity =
            GameplayEntities.emplace_back(&Own(std::make_unique<GameplayEntity>(*this, id, _frameCounter, *chunk)));
    } else if (type == EntityType::PowerupBox) {
        entity = PowerupBoxes.emplace_back(&Own(std::make_unique<PowerupBoxEntity>(*this, id, _frameCounter)));
    } else {
        Loggers::Game.Error("unhandled CreateGameplay");
        return nullptr;
    }
    entity->SetupEntity(offset, position);
    entity->StoreState(_frameCounter, entity->GetState(offset));
    AddEntity(*entity);
    return entity;
}

PowerupEntity* QelmSession::CreatePowerup(int offset, int type, Vector2D position, int ownerId,
                                          const QelmInput& input) {
    const int id = DrawEntityId(offset);
    if (!EntityType::IsPowerupType(type)) {
        Loggers::Game.Error("You are trying to create an invalid powerupType.  Operation rejected. {0}  frame:{1}",
                            type, _frameCounter);
        return nullptr;
    }
    PowerupEntity& powerup = MakePowerup(offset, {id, type, _frameCounter}, position, ownerId, input);
    powerup.OnCreated(offset);
    powerup.OwnerAddPowerup(offset);
    powerup.GatherStates(offset);
    Announce(powerup);
    return &powerup;
}

PowerupEntity& QelmSession::MakePowerup(int offset, const EntityHeader& header, Vector2D position, int ownerId,
                                        const QelmInput& input) {
    auto made = CreatePowerupEntity(*this, header.type, header.id, header.frameCreated, ownerId, input);
    if (!made) {
        Loggers::Game.Error("unhandled createpower {0}", header.type);
        made = std::make_unique<PowerupEntity>(*this, header.type, header.id, header.frameCreated, ownerId, input);
    }
    PowerupEntity& powerup = Own(std::move(made));
    Entity* predecessor = GetRecentlyRemovedEntity(header.id);
    if (predecessor && predecessor->GetEntityType() == header.type) powerup.TakeOverStoredStates(*predecessor);
    powerup.InitialPosition = position;
    powerup.SetupEntity(offset, position);
    return powerup;
}

void QelmSession::AddEntity(Entity& entity) {
    assert(!GetEntity(entity.GetId()));
    _allEntities.push_back(&entity);
    if (entity.GetId() >= std::ssize(_entitiesById)) _entitiesById.resize(entity.GetId() + 1);
    _entitiesById[entity.GetId()].living = &entity;
}

void QelmSession::Announce(Entity& entity) {
    AddEntity(entity);
    AddEventToFlush({QelmEvent::Type::CreateObject, _frameCounter, entity.GetEntityType(), entity.GetId(), &entity});
}

void QelmSession::RemoveEntity(Entity& entity, int offset, bool inRewind) {
    if (entity.IsRemoved()) return;
    entity.OnRemoveEntity(offset, inRewind);
    std::erase(_allEntities, &entity);
    if (NOX::NOXBody* body = entity.GetBody()) _physicsInstance->DestroyBody(body);
    _entitiesById[entity.GetId()] = {.removed = &entity};
    AddEventToFlush({QelmEvent::Type::DestroyObject, _frameCounter, entity.GetEntityType(), entity.GetId(), &entity,
                     nullptr, inRewind});
}

PlayerEntity* QelmSession::GetPlayer(int id) const {
    const auto found = std::ranges::find(_players, id, &Entity::GetId);
    return found == _players.end() ? nullptr : *found;
}

PowerupEntity* QelmSession::GetPowerup(int id) const {
    Entity* entity = GetEntity(id);
    return entity ? entity->AsPowerup() : nullptr;
}

GameplayEntity* QelmSession::GetGameplayEntityByGameplayObjectId(int gameplayObjectId) const {
    const auto found = std::find_if(GameplayEntities.rbegin(), GameplayEntities.rend(), [&](GameplayEntity* object) {
        return object->IsGameplayObjectId(gameplayObjectId);
    });
    return found == GameplayEntities.rend() ? nullptr : *found;
}

std::vector<PowerupEntity*> QelmSession::GetActiveSpatialPowerups() const {
    std::vector<PowerupEntity*> powerups;
    for (Entity* entity : _allEntities) {
        if (EntityType::IsSpatialPowerupType(entity->GetEntityType())) powerups.push_back(entity->AsPowerup());
    }
    return powerups;
}

}  // namespace Vantrell::Qelm
