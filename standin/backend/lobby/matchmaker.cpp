/*
 * Leads a ticket from a player's wish to an open race. Create checks the wish, and Admit strikes
 * each human off Missing until the ticket can wait for a match. Update ends tickets that have
 * taken too long, cancels those whose players are gone, and starts a race for those that have
 * waited enough. Start joins tickets, seats humans and residents, saves what the players should
 * avoid next time, and opens the race with an AccountLedger that will pay it out. SetStatus
 * restarts the clock by which the time limits are measured.
 */
#include "standin/backend/lobby/matchmaker.h"

#include "economy/seeded_chance.h"
#include "economy/wardrobe.h"
#include "model/config/game_configuration.h"
#include "standin/backend/lobby/account_ledger.h"
#include "standin/race/race_server.h"

namespace Vantrell::Game::Backend {

using Qelm::GameMode;
using StandIn::MatchFile;

namespace {

using Refused = MatchTicketErrorCodes;

constexpr size_t seatsInARace = Qelm::QelmSession::MaxNumberOfPlayers;

// So that the next races are others.
void Remember(Player& player, const MatchFile& match) {
    constexpr size_t mapsToAvoid = 2, rivalsToAvoid = 9;
    // The newest goes to the front and the rest is cut off: after a race on map 8, the maps 5 and
    // 3 become 8 and 5.
    player.LastMaps.insert(player.LastMaps.begin(), match.MapId);
    player.LastMaps.resize(std::min(player.LastMaps.size(), mapsToAvoid));
    for (const MatchFile::Player& rival : match.Players) {
        if (!rival.IsHuman()) player.LastRivals.insert(player.LastRivals.begin(), rival.Id);
    }
    player.LastRivals.resize(std::min(player.LastRivals.size(), rivalsToAvoid));
}

bool NamesMap(const CreateTicketRequest& wish) {
    // A map id of 0 means that the player leaves the choice to the draw.
    return wish.gameMode == GameMode::CustomGame && wish.customGameMapId != 0;
}

}  // namespace

void Matchmaker::Ticket::SetStatus(TicketStatus newStatus) {
    status = newStatus;
    Since = Current<Clock>().Steady();
}

bool Matchmaker::Ticket::IsWaiting() const {
    // In any other status the ticket counts as ended for the clean-up, even if its race has just
    // been found.
    return status == TicketStatus::WaitingForParty || status == TicketStatus::WaitingForMatch;
}

MatchmakingDeveloperOptions Matchmaker::Ticket::Options() const {
    return Wish.developerOptions.value_or(MatchmakingDeveloperOptions());
}

// Custom games and races on a map that a tester has fixed stay among those on the ticket.
bool Matchmaker::Ticket::MeetsStrangers() const { return gameMode != GameMode::CustomGame && !Options().mapId; }

std::string Matchmaker::Create(const std::string& playerId, CreateTicketRequest wish) {
    // Dropped before anything reads them, so the checks below needn't ask again whether testers
    // are obeyed.
    if (!_world.Settings.ObeysTesters) wish.developerOptions.reset();
    Require(wish.gameMode >= GameMode::QuickPlay && wish.gameMode <= GameMode::CustomGame, Codes::InvalidMessage);
    Require(_tickets.size() < MaxTickets, Codes::RequestGameNoServer);
    CheckPlayers(playerId, wish);
    CheckTestersWishes(wish);
    Require(!NamesMap(wish) || MatchFile::CanBeHosted(wish.customGameMapId, _raceRules), Refused::InvalidMap);

    Ticket ticket{{NewObjectId(), wish.playerIds, wish.gameMode}, wish, playerId};
    const Player& player = _world.Players.At(playerId);
    Require(Economy::CanUseAnimal(player, player.SelectedAnimal, _world.EconomyRules()), Codes::PlayerDoNotOwnAnimal);
    if (wish.gameMode == GameMode::Elites) {
        _races.Withdraw(playerId);  // the race that goes on somewhere has cost its ticket
        // Checked after Withdraw, so the number of tickets left already allows for the race that
        // was given up.
        CheckElites(player, ticket.Options());
    }

    for (const std::string& id : wish.playerIds) {
        // The creator is in Missing too, until Admit below strikes him off. Residents have nothing
        // to confirm.
        if (!_world.Players.At(id).IsResident) ticket.Missing.insert(id);
    }
    ticket.SetStatus(TicketStatus::WaitingForParty);
    ForgetEndedTicketsOf(playerId);
    // Who races alone leaves Missing empty here, so the ticket waits for a match at once. With a
    // friend on it, it waits for that friend's Join.
    Admit(_tickets.emplace_back(std::move(ticket)), playerId);
    return _tickets.back().ticketId;
}

// Who was to race along may still ask how the last ones have ended.
void Matchmaker::ForgetEndedTicketsOf(const std::string& creator) {
    constexpr int kept = 2;
    const auto hasEnded = [&](const Ticket& ticket) { return ticket.Creator == creator && !ticket.IsWaiting(); };
    // One goes per call, the first in the list. As this runs before each new ticket, a third ended
    // one is enough to push the oldest out.
    if (std::ranges::count_if(_tickets, hasEnded) > kept) _tickets.erase(std::ranges::find_if(_tickets, hasEnded));
}

// A human agrees by joining the ticket; a resident has agreed by being in the party.
void Matchmaker::CheckPlayers(const std::string& creator, const CreateTicketRequest& wish) const {
    const std::vector<std::string>& ids = wish.playerIds;
    Require(!ids.empty(), Refused::NullPlayerIds);
    Require(std::ranges::count(ids, creator) > 0, Refused::RequesterNotInTicket);
    Require(wish.gameMode != GameMode::Elites || ids.size() == 1, Refused::ElitesTooManyPlayers);
    Require(wish.gameMode != GameMode::TwoVsTwo || ids.size() <= 2, Refused::TooManyPlayers2v2);
    Require(ids.size() <= seatsInARace, Refused::TooManyPlayers);
    for (const std::string& id : ids) {
        const Player* player = _world.Players.Find(id);
        // An id that is named twice would take two seats.
        Require(player && std::ranges::count(ids, id) == 1, Refused::NullPlayerIds);
        // The first test is needed because a resident and a creator who are both in no party would
        // otherwise compare as equal.
        Require(!player->IsResident || (_parties.PartyOf(id) && _parties.PartyOf(id) == _parties.PartyOf(creator)),
                Refused::PlayerNotInTicket);
    }
}

void Matchmaker::CheckElites(const Player& player, const MatchmakingDeveloperOptions& options) const {
    Require(Economy::IsElitesWindowOpen() || options.ignoreElitesPlayWindow, Refused::ElitesWindowInactive);
    Require(player.Elites.CurrentElitesTickets > 0 || options.ignoreElitesTickets, Refused::ElitesNotEnoughTickets);
    // A tester's animal state can stand in for the rank, but the selected animal itself must still
    // belong to the player.
    Require(player.Has(player.SelectedAnimal) &&
                GameConfiguration::IsEliteRank(options.animalState.value_or(player.Animal()).rank),
            Refused::ElitesNotEliteAnimal);
}

void Matchmaker::CheckTestersWishes(const CreateTicketRequest& wish) const {
    if (!wish.developerOptions) return;
    const auto& map = wish.developerOptions->mapId;
    const auto& animal = wish.developerOptions->animalState;
    Require(!map || MatchFile::CanBeHosted(*map, _raceRules), Refused::InvalidMap);
    // These values go into the race as they are, so the animal must be known, its loadout allowed
    // and its level between 1 and the highest.
    Require(!animal || (_raceRules.TryGetAvatarConfig(animal->id) && Economy::CanBeRaced(animal->powerupLoadout) &&
                        animal->level >= 1 && animal->level <= GameConfiguration::GetMaxLevel()),
            Codes::InvalidMessage);
}

Matchmaker::Ticket& Matchmaker::TicketOf(const std::string& playerId, const std::string& ticketId) {
    const auto ticket = std::ranges::find(_tickets, ticketId, &Ticket::ticketId);
    // An unknown ticket and one that doesn't name the player get the same refusal.
    Require(ticket != _tickets.end() && std::ranges::count(ticket->playerIds, playerId) > 0,
            Refused::PlayerNotInTicket);
    return *ticket;
}

// Nobody waits with two tickets.
void Matchmaker::Admit(Ticket& ticket, const std::string& playerId) {
    // A repeated Join, or one for a ticket that has ended, changes nothing.
    if (ticket.status != TicketStatus::WaitingForParty) return;
    for (const Ticket& other : _tickets) {
        // A ticket that still misses this player is a mere invitation and stays open. One that he
        // has joined is cancelled for everybody on it.
        const bool hasJoined = std::ranges::count(other.playerIds, playerId) > 0 && !other.Missing.contains(playerId);
        if (&other != &ticket && hasJoined) Cancel(playerId, other.ticketId);
    }
    ticket.Missing.erase(playerId);
    if (ticket.Missing.empty()) ticket.SetStatus(TicketStatus::WaitingForMatch);
}

MatchTicket Matchmaker::Join(const std::string& playerId, const std::string& ticketId) {
    Ticket& ticket = TicketOf(playerId, ticketId);
    Admit(ticket, playerId);
    return ticket;
}

MatchTicket Matchmaker::Look(const std::string& playerId, const std::string& ticketId) {
    const Ticket& ticket = TicketOf(playerId, ticketId);
    // The answer is a copy, so who has quit sees a cancelled ticket while the friends still see
    // their match.
    MatchTicket seen = ticket;
    if (!ticket.Quitters.contains(playerId)) return seen;
    seen.status = TicketStatus::Cancelled;
    seen.cancelledBy = playerId;
    return seen;
}

void Matchmaker::Cancel(const std::string& playerId, const std::string& ticketId) {
    Ticket& ticket = TicketOf(playerId, ticketId);
    // TryCallOff also says no when just this player was taken out, and then the ticket keeps its
    // status for the others.
    if (!ticket.IsWaiting() && !TryCallOff(ticket, playerId)) return;
    ticket.SetStatus(TicketStatus::Cancelled);
    ticket.cancelledBy = playerId;
}

// Whether the match is off for the whole ticket. Where a friend has connected already, only this player stays away.
bool Matchmaker::TryCallOff(Ticket& ticket, const std::string& playerId) {
    if (ticket.status != TicketStatus::MatchFound) return false;
    const std::string& match = ticket.match->matchId;
    const auto hasCome = [&](const std::string& id) { return _races.HasCome(match, id); };
    // Who has connected can't call the race off from here any more.
    if (hasCome(playerId)) return false;
    const bool hasCompany = std::ranges::any_of(ticket.playerIds, hasCome);
    if (hasCompany) ticket.Quitters.insert(playerId);
    // Say A, B and C share a ticket and A cancels. If C has connected, only A's seat is called off
    // and A is noted as a quitter. If nobody has, all three seats are, and the ticket as a whole
    // is cancelled.
    for (const std::string& id : hasCompany ? std::vector{playerId} : ticket.playerIds) _races.CallOff(match, id);
    return !hasCompany;
}

void Matchmaker::SettleAbandonedRace(const std::string& playerId) { _races.GiveUpAbandonedSeats(playerId); }

void Matchmaker::Update() {
    const TimeSpan now = Current<Clock>().Steady();
    // Ended tickets stay for a while, so that clients can still ask how they ended.
    std::erase_if(_tickets,
                  [&](const Ticket& ticket) { return !ticket.IsWaiting() && now - ticket.Since >= Patience; });
    for (Ticket& ticket : _tickets) {
        // Counted from the ticket's creation. A friend who joins doesn't prolong it, since the
        // status changes only once the last one is there.
        if (ticket.status == TicketStatus::WaitingForParty && now - ticket.Since >= AssemblyTime) {
            ticket.SetStatus(TicketStatus::AssemblyTimeout);
        }
        if (ticket.status != TicketStatus::WaitingForMatch) continue;
        for (const std::string& id : ticket.playerIds) {
            const Player* player = _world.Players.Find(id);
            // Several players may be gone at once. The first cancels the ticket, and for the
            // others Cancel finds it ended and does nothing.
            if (!player || (!player->IsResident && !_world.Sessions.contains(id))) Cancel(id, ticket.ticketId);
        }
    }
    // A second pass, so that FindCompany can't pick a ticket whose players the first pass would
    // still have found missing.
    for (Ticket& ticket : _tickets) {
        // The longer search is worth it only if somebody is connected who isn't on this ticket.
        // Otherwise no one could join.
        const bool mayGetCompany =
            ticket.MeetsStrangers() && std::ranges::any_of(_world.Sessions, [&](const auto& session) {
                return std::ranges::count(ticket.playerIds, session.first) == 0;
            });
        const TimeSpan searchTime = mayGetCompany ? SearchTime : LonelySearchTime;
        const bool hasWaited = now - ticket.Since >= searchTime || ticket.Options().skipWait;
        // Start may have taken a later ticket along as company. Its status has changed by then, so
        // it isn't started twice.
        if (ticket.status == TicketStatus::WaitingForMatch && hasWaited) Start(FindCompany(ticket));
    }
}

// The larger first, so that in duos a pair never sits across two teams.
std::vector<Matchmaker::Ticket*> Matchmaker::FindCompany(Ticket& first) {
    std::vector<Ticket*> company{&first};
    size_t seats = first.playerIds.size();
    for (Ticket& other : _tickets) {
        if (&other == &first || other.status != TicketStatus::WaitingForMatch || other.gameMode != first.gameMode)
            continue;
        // A ticket that is too large is passed over, and the search goes on. If a race had ten
        // seats and nine were taken, a pair would be left out, but a single player further on
        // would still get in.
        if (!first.MeetsStrangers() || !other.MeetsStrangers() || seats + other.playerIds.size() > seatsInARace)
            continue;
        company.push_back(&other);
        seats += other.playerIds.size();
    }
    // Tickets of 1, 2 and 1 players become 2, 1 and 1, so the pair takes the first two seats. In
    // the old order it would have had the second and the third.
    std::ranges::stable_sort(company, std::greater(), [](const Ticket* ticket) { return ticket->playerIds.size(); });
    return company;
}

void Matchmaker::Start(const std::vector<Ticket*>& tickets) {
    for (const Ticket* ticket : tickets) {
        // Done before the races are counted, as nobody should be in an old race and a new one.
        for (const std::string& id : ticket->playerIds) _races.Withdraw(id);
    }
    if (_races.CountMatches() >= MaxRaces) _races.GiveUpOneWithoutPlayers();
    MatchFile match;
    // Counted again, because there may have been no race without players to give up.
    const bool hasRoom = _races.CountMatches() < MaxRaces;
    // The draw and the players' memory of it are saved together, and the race is opened only if
    // that worked. Otherwise the tickets tell whether room or saving was the trouble.
    const bool isReady = hasRoom && _world.TryTransact([&] {
        match = SeatPlayers(tickets);
        for (const Ticket* ticket : tickets) {
            for (const std::string& id : ticket->playerIds) Remember(_world.Players.Edit(id), match);
        }
    });
    std::vector<std::vector<std::string>> parties;
    for (Ticket* ticket : tickets) {
        ticket->SetStatus(isReady   ? TicketStatus::MatchFound
                          : hasRoom ? TicketStatus::NotSaved
                                    : TicketStatus::NoGameServerFound);
        if (isReady) ticket->match = Describe(match);
        // Each ticket is one party, by which the ledger later recognises duos and friends.
        parties.push_back(ticket->playerIds);
    }
    if (isReady) _races.Open(match, std::make_unique<AccountLedger>(_world, match, parties), Patience);
}

MatchFile Matchmaker::SeatPlayers(const std::vector<Ticket*>& tickets) const {
    constexpr int racesForAReplay = 10;
    const Ticket& first = *tickets.front();
    // About one race in ten is kept for a replay, but all of them where testers are obeyed.
    const bool isKept = _world.Settings.ObeysTesters || Current<Chance>().Next(racesForAReplay) == 0;
    MatchFile match{.MatchId = NewObjectId(),
                    .MapId = ChooseMap(tickets),
                    .Mode = first.gameMode,
                    .Seed = Current<Chance>().Next(INT32_MAX),
                    .Address = _world.Settings.AnnouncedAddress,
                    .Port = _races.UdpPort(),
                    .ReplayId = isKept ? NewObjectId() : ""};
    for (const Ticket* ticket : tickets) {
        for (const std::string& id : ticket->playerIds) {
            const Player& player = _world.Players.At(id);
            const Qelm::AnimalState wished = ticket->Options().animalState.value_or(player.Animal());
            // A tester's animal goes to the ticket's creator alone; friends race with their own. A
            // human must have a session here, or the lookup throws, and so Update cancels tickets
            // without one first.
            match.Players.push_back({.Id = id,
                                     .Token = player.IsResident ? "" : _world.Sessions.at(id).TokenHash,
                                     .Animal = id == ticket->Creator ? wished : player.Animal()});
        }
    }
    // The human with the highest difficulty sets it for the whole race. It is handed out after the
    // residents are seated, so they get it as well.
    int difficulty = 0;
    for (const MatchFile::Player& player : match.Players) {
        if (player.IsHuman()) difficulty = std::max(difficulty, DifficultyFor(player, match.Mode));
    }
    const bool isAmongFriends = first.gameMode == GameMode::CustomGame && match.Players.size() > 1;
    // Friends in a custom game get residents only if they asked for them. Who is alone there gets
    // them anyway.
    if (!isAmongFriends || first.Wish.customGameBots) SeatResidents(match);
    for (MatchFile::Player& player : match.Players) player.Difficulty = difficulty;
    return match;
}

// By the rank that today's trophies give, since the one that was reached never falls. That one counts among the Elites:
// their races take no trophies, so who has sunk once would have it easy there for ever. After every third race lost in
// a row, the next one is easier.
int Matchmaker::DifficultyFor(const MatchFile::Player& human, GameMode mode) const {
    const std::vector<int>& byRank = _world.Settings.Rules.BotDifficultyByRank;
    const Qelm::AnimalState& animal = human.Animal;
    const int rank = mode == GameMode::Elites ? animal.rank : GameConfiguration::GetRankFromTrophies(animal.trophies);
    // Ranks beyond the table use its last entry: with five entries, rank 7 reads the one at 4. The
    // table must not be empty.
    const int usual = byRank[std::min<size_t>(rank, byRank.size() - 1)];
    const int lost = _world.Players.At(human.Id).LostInARow;
    // With 3 or 6 losses in a row it is one step easier, with 4 or 5 it is as usual again, and it
    // doesn't fall below 0. The test for more than 0 is needed because 0 can be divided by 3 too.
    return lost > 0 && lost % 3 == 0 ? std::max(usual - 1, 0) : usual;
}

void Matchmaker::SeatResidents(MatchFile& match) const {
    constexpr size_t nearest = 9;
    // The first seat belongs to the largest ticket, and its trophies are the measure for all
    // rivals.
    const int trophies = match.Players.front().Animal.trophies;
    std::set<std::string> known;
    for (const MatchFile::Player& player : match.Players) {
        const std::vector<std::string>& rivals = _world.Players.At(player.Id).LastRivals;
        known.insert(rivals.begin(), rivals.end());
    }
    std::vector<const Player*> residents;
    for (const auto& [id, player] : _world.Players.All()) {
        if (player.IsResident && std::ranges::count(match.Players, id, &MatchFile::Player::Id) == 0)
            residents.push_back(&player);
    }
    std::ranges::stable_sort(residents, {}, [&](const Player* one) {
        const bool isOutOfPlace = match.Mode == GameMode::Elites && !GameConfiguration::IsEliteRank(one->Animal().rank);
        // False sorts before true, so the rank comes first in Elites, then whether the rival is
        // new, and only then the distance in trophies. At 500 trophies, a new rival with 300 goes
        // ahead of a recent one with 510. Recent ones still fill up when there are too few others.
        // The difference is taken in 64 bits so that it can't overflow.
        return std::tuple(isOutOfPlace, known.contains(one->Id), std::abs(int64_t{one->Animal().trophies} - trophies));
    });
    // The draw is among the best nine, so the same player doesn't meet the same field each time.
    residents.resize(std::min(residents.size(), nearest));
    const int free = static_cast<int>(seatsInARace - match.Players.size());
    for (const Player* resident : Economy::Draw(residents, free, Current<Chance>())) {
        MatchFile::Player& rival = match.Players.emplace_back();
        rival.Id = resident->Id;
        rival.Animal = resident->Animal();
        // In Elites the residents race at the level of the first seat's animal, whatever their own
        // is.
        if (match.Mode == GameMode::Elites) rival.Animal.level = match.Players.front().Animal.level;
    }
}

// Another than everybody's last two, as far as the day's suffice.
int Matchmaker::ChooseMap(const std::vector<Ticket*>& tickets) const {
    const Ticket& first = *tickets.front();
    // A tester's map goes before the one named for a custom game, and either skips the pools and
    // the memory of past races.
    if (const auto wished = first.Options().mapId) return *wished;
    if (NamesMap(first.Wish)) return first.Wish.customGameMapId;
    std::vector<int> maps;
    for (const MapPoolGroup& pool : Economy::MapsOfTheDay(first.gameMode, _world.EconomyRules())) {
        maps.insert(maps.end(), pool.Maps.begin(), pool.Maps.end());
    }
    if (maps.empty()) throw std::runtime_error("no map is in a pool");
    // Everybody's latest map is struck out before anybody's second to last, so the freshest memory
    // counts most when maps are few. With maps 1, 2 and 3, and players who last had 1 then 2 and 3
    // then 1, first 1 and then 3 go. Map 2 is left and drawn, though one of them had it two races
    // ago.
    for (const size_t racesAgo : {0, 1}) {
        for (const Ticket* ticket : tickets) {
            for (const std::string& id : ticket->playerIds) {
                const std::vector<int>& last = _world.Players.At(id).LastMaps;
                if (maps.size() > 1 && racesAgo < last.size()) std::erase(maps, last[racesAgo]);
            }
        }
    }
    return Economy::DrawOne(maps, Current<Chance>());
}

Match Matchmaker::Describe(const MatchFile& match) const {
    Match described = match.ToMatch();
    // The match file carries what the race needs; names, icons and clans are added from the
    // accounts for the client's screen.
    for (MatchPlayer& entry : described.matchPlayers) {
        const Player& player = _world.Players.At(entry.playerId);
        entry.bot = false;  // residents have a profile and make friends like anybody
        entry.username = player.Name;
        entry.usernameCode = player.NameCode;
        entry.icon = player.Icon;
        entry.marks = player.Elites.ElitesPoints;
        entry.ClanState = _world.ClanStateOf(player);
    }
    return described;
}

}  // namespace Vantrell::Game::Backend
