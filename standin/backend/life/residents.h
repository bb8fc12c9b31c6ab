// What the residents do, so that one player alone finds the social screens alive. They hear the same news as anybody,
// and react a moment later through the same handlers.
#pragma once

#include <deque>
#include <functional>
#include <string>

#include "standin/backend/entry_point.h"
#include "standin/backend/lobby/parties.h"

namespace Vantrell::Game::Backend {

class Residents {
public:
    static constexpr TimeSpan ReactionTime = TimeSpan::FromSeconds(2);

    Residents(Backend::World& world, EntryPoint& entryPoint, Parties& parties)
        : _world(world), _entryPoint(entryPoint), _parties(parties) {}

    void Update();

private:
    static constexpr size_t MaxPlans = 1000;

    struct Plan {
        TimeSpan At;
        std::function<void()> Act;
    };

    void Later(std::function<void()> act);
    void Later(const std::string& residentId, Request request);

    void OnNews(const std::string& playerId, const Response& news);
    void OnPartyNews(const std::string& residentId, const PartyMessage& message);
    void OnServed(const std::string& playerId);

    void JoinParty(const std::string& residentId, const std::string& partyId);
    void BeReady(const std::string& residentId);
    void InviteToParty(const std::string& residentId, const std::string& playerId);
    void InviteToClan(const std::string& playerId);
    std::string ChatLineFor(const std::string& playerId) const;
    bool IsHuman(const std::string& playerId) const;

    Backend::World& _world;
    EntryPoint& _entryPoint;
    Parties& _parties;
    std::deque<Plan> _plans;
    int64_t _hour = 0;  // for which everybody knows who of them is online, and how they stand in the Elites
    Subscription _hearing[3] = {_world.OnNews.Subscribe<&Residents::OnNews>(this),
                                _parties.OnNewsForResident.Subscribe<&Residents::OnPartyNews>(this),
                                _entryPoint.OnServed.Subscribe<&Residents::OnServed>(this)};
};

}  // namespace Vantrell::Game::Backend
