/*
 * Lets residents answer players: news, party messages and served requests become plans, which
 * Update carries out after a delay. The plans act through the same entry point and parties as
 * players do, so the usual rules apply to them. Update also gives out Elites points and announces
 * the residents' presence when the hour changes. Because the world may change while a plan waits,
 * those for parties and clans check again when they run.
 */
#include "standin/backend/life/residents.h"

#include "economy/seeded_chance.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/messages/clans.h"
#include "model/messages/friends.h"
#include "model/messages/matchmaking.h"
#include "model/social/quick_chat.h"
#include "standin/backend/life/population.h"
#include "standin/backend/social/friendships.h"

namespace Vantrell::Game::Backend {

namespace {

// At the main menu, after the second race: the menu that follows the first one leads to a reward and dims all else.
bool IsReadyForStrangers(const World& world, const Player& player) {
    int races = 0;
    for (const auto& [mode, count] : player.GamesPlayed) races += count;
    const PlayerOnlineState state = PresenceOf(world, player);
    return races > 1 && (state == PlayerOnlineState::Online || state == PlayerOnlineState::InParty);
}

}  // namespace

void Residents::Update() {
    // Plans are added at the back with the same delay, so the front one is due first.
    while (!_plans.empty() && _plans.front().At <= Current<Clock>().Steady()) {
        const Plan plan = std::move(_plans.front());
        // Taken out before it acts, since acting can cause news that adds further plans.
        _plans.pop_front();
        plan.Act();
    }
    // Stores the present hour and compares the one before it, so the rest runs once when the hour
    // changes.
    if (std::exchange(_hour, ThisHour()) == ThisHour()) return;
    // Until the chronicle has reached today, the new points wait. An hour skipped this way is made
    // up for by the next, as the points are summed anew.
    const bool hasLastWeekEnded = _world.Chronicles.At(Chronicle::Id).Day == Economy::Today();
    if (hasLastWeekEnded) _world.TryTransact([&] { RaceResidentsInElites(_world, UnixNow()); });
    for (const auto& [id, player] : _world.Players.All()) {
        if (player.IsResident && !_world.Sessions.empty()) AnnouncePresence(_world, player);
    }
}

void Residents::Later(std::function<void()> act) {
    // When the queue is full, the reaction is dropped and the resident stays silent.
    if (_plans.size() < MaxPlans) _plans.push_back({Current<Clock>().Steady() + ReactionTime, std::move(act)});
}

void Residents::Later(const std::string& residentId, Request request) {
    // The id and the request are copied into the plan, as the caller's may be gone by the time it
    // runs.
    Later([=, this] { _entryPoint.ActAs(residentId, request); });
}

void Residents::OnNews(const std::string& id, const Response& news) {
    const Player* resident = _world.Players.Find(id);
    // News for all players passes through here; only that for residents matters.
    if (!resident || !resident->IsResident) return;

    if (const auto* asked = news.As<GotFriendRequestResponse>()) {
        Later(id, AcceptFriendInviteRequest{asked->FriendRequest->PlayerId});
    } else if (const auto* toClan = news.As<GotInviteToClanResponse>()) {
        Later(id, AcceptClanRequest{ClanInvite::For(*toClan->InviteDetails)});
    } else if (const auto* toParty = news.As<ReceivePartyInviteResponse>()) {
        Later(std::bind_front(&Residents::JoinParty, this, id, toParty->PartyId));
    } else if (const auto* chat = news.As<GetClanChatResponse>(); chat && !resident->ClanId.empty()) {
        // All of the clan hear the line, and agree on who answers it.
        const ClanChat& line = chat->Chat.front();
        std::vector<std::string> hearers;
        for (const auto& [member, rank] : _world.Clans.At(resident->ClanId).Members) {
            if (!IsHuman(member)) hearers.push_back(member);
        }
        // The line's id as the seed gives each resident of the clan the same draw from the same
        // list, so just the one who finds its own id answers.
        Economy::SeededChance chance(line.Id);
        // Lines of residents get no answer, or they would talk among themselves without end.
        if (IsHuman(line.PlayerId) && Economy::DrawOne(hearers, chance) == id)
            Later(id, SendClanChatRequest{ChatLineFor(line.PlayerId)});
    }
}

// Clients forget who is ready when a search begins, and each sends its own card when it is back.
void Residents::OnPartyNews(const std::string& id, const PartyMessage& message) {
    if (message.has_chatmessage()) {
        const PartyWire::ChatMessage& line = message.chatmessage();
        // Quick chat gets no reply either, only text that was typed by a player.
        if (!IsHuman(line.playerid()) || QuickChat::Read(line.messagetext())) return;
        PartyMessage answer;
        answer.mutable_chatmessage()->set_messagetext(ChatLineFor(line.playerid()));
        Later([=, this] { _parties.Receive(id, answer); });
    } else if (message.has_playerjoinedmessage() || IsHuman(message.setplayerlobbystate().lobbystate().playerid())) {
        // A resident's own card doesn't lead here, or two residents in a party would keep
        // answering each other.
        Later(std::bind_front(&Residents::BeReady, this, id));
    }
}

// Each of these invitations comes once in a player's life.
void Residents::OnServed(const std::string& id) {
    const Player* player = _world.Players.Find(id);
    if (!player) return;
    const auto isNew = [&](bool Player::*wasDone) {
        // The mark is saved before the invitation is planned. If saving fails there is no
        // invitation, and the next request tries again.
        return !(player->*wasDone) && _world.TryTransact([&] { _world.Players.Edit(id).*wasDone = true; });
    };
    // The flag is cleared last, once the player is ready, so that it isn't used up too early.
    if (player->AwaitsResidents && IsReadyForStrangers(_world, *player) &&
        _world.TryTransact([&] { _world.Players.Edit(id).AwaitsResidents = false; })) {
        for (const std::string& stranger : DrawStrangers(_world, *player)) Later(stranger, FriendRequest{id});
    }
    const auto host = std::ranges::find_if(player->Friends, [&](const auto& one) {
        return !IsHuman(one.first) && IsOnline(PresenceOf(_world, _world.Players.At(one.first)));
    });
    // The host is looked for first: without a resident friend online, the one chance remains for
    // later.
    if (host != player->Friends.end() && isNew(&Player::WasAskedToParty)) {
        Later(std::bind_front(&Residents::InviteToParty, this, host->first, id));
    }
    if (Config::Awards().RunnersRoad.HasUnlockedClansStep(player->ClaimedRoadSteps) && isNew(&Player::WasAskedToClan)) {
        Later(std::bind_front(&Residents::InviteToClan, this, id));
    }
}

void Residents::JoinParty(const std::string& id, const std::string& partyId) {
    // A resident who already plays with people stays with them, and one who couldn't join doesn't
    // report ready.
    if (!_parties.IsWithHumans(id) && _parties.Join(id, partyId)) BeReady(id);
}

void Residents::BeReady(const std::string& id) {
    PartyMessage card;
    card.mutable_setplayerlobbystate()->mutable_lobbystate()->set_readytoplay(true);
    _parties.Receive(id, card);
}

void Residents::InviteToParty(const std::string& residentId, const std::string& playerId) {
    // Either of them may have found a party since this was planned.
    if (IsHuman(residentId) || _parties.PartyOf(residentId) || _parties.PartyOf(playerId)) return;
    _entryPoint.ActAs(residentId, InviteFriendToPartyRequest{playerId, {}, _parties.Create(residentId)});
}

void Residents::InviteToClan(const std::string& playerId) {
    const auto& clans = _world.Settings.Rules.Residents.Clans;
    for (const auto& [id, clan] : _world.Clans.All()) {
        // The clan is found by the name of the first in the rules. If a player leads it by now, no
        // resident can speak for it.
        if (clans.empty() || clan.State.Name != clans.front().Name || IsHuman(clan.LeaderId())) continue;
        _entryPoint.ActAs(clan.LeaderId(), InviteToClanRequest{playerId});
    }
}

std::string Residents::ChatLineFor(const std::string& playerId) const {
    const auto& lines = _world.Settings.Rules.Residents.ChatLines;
    const auto spoken = lines.find(_world.Players.At(playerId).Language);
    // The rules must have lines for English, which serve every language without its own.
    return Economy::DrawOne(spoken == lines.end() ? lines.at("English") : spoken->second, Current<Chance>());
}

bool Residents::IsHuman(const std::string& playerId) const {
    const Player* player = _world.Players.Find(playerId);
    // An unknown id counts as not human, just like a resident.
    return player && !player->IsResident;
}

}  // namespace Vantrell::Game::Backend
