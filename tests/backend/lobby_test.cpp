/*
 * Plays the game's matchmaking, races and parties against a whole test server and checks what they
 * leave in the accounts. A race usually takes the same path: Queue gets a ticket, server->RunFor
 * gives the matchmaker time, Race connects a client with the match that the ticket's status holds,
 * and RaceFor moves server and clients on together. The results are then read from the account, a
 * new login or the messages that News collects. Parties go over a connection of their own, which
 * PartyLine speaks, but share players and sign-ins with the rest.
 */
#include "backend/backend_test.h"
#include "model/messages/account.h"
#include "model/messages/friends.h"
#include "model/messages/leaderboards.h"
#include "model/messages/matchmaking.h"
#include "model/messages/profiles.h"
#include "model/social/quick_chat.h"
#include "standin/backend/social/friendships.h"
#include "support/full_disk.h"
#include "support/temporary_folder.h"

namespace Vantrell::Game::Backend {

namespace {

using Qelm::GameMode;
using StandIn::RaceClient;

class Lobby : public BackendTest {
protected:
    static CreateMatchTicketRequest TicketFor(std::vector<std::string> ids, GameMode mode = GameMode::QuickPlay) {
        return {{std::move(ids), mode}};
    }
    static std::string Queue(WirePlayer& player, const CreateMatchTicketRequest& request) {
        return player.Ask<CreateMatchTicketResponse>(request).TicketId();
    }
    // Throws if the answer holds no ticket, so it suits only a player whom the ticket concerns;
    // others are refused with a code.
    static MatchTicket Status(WirePlayer& player, const std::string& ticket) {
        return player.Ask<GetMatchTicketStatusResponse>(GetMatchTicketStatusRequest{ticket}).MatchTicket.value();
    }

    std::string FindMatch(WirePlayer& player, GameMode mode) {
        const std::string ticket = Queue(player, TicketFor({player.PlayerId}, mode));
        // A search waits two seconds for other people before the match is made, so this is just
        // long enough.
        server->RunFor(2.1);
        return ticket;
    }
    // Tells how many tickets that gives.
    int BecomeElite(WirePlayer& player) {
        // Both steps are needed for a race in this mode: without a ticket the request ends in code
        // 15, without the trophies in code 16.
        player.Ask<ClaimElitesTicketsResponse>(ClaimElitesTicketsRequest());
        player.Code(SetTrophiesRequest{player.AsTester(), {{1000, 600}}});
        return AccountOf(player).Elites.CurrentElitesTickets;
    }

    // Needs a ticket whose match has been found, or value() throws. The client makes no progress
    // until RaceFor runs its frames. The returned reference stays valid when more racers join,
    // since they are kept in a list, but not beyond racers.clear(). Another token than the
    // player's own lets a test pose as somebody else.
    RaceClient& Race(WirePlayer& player, const std::string& ticket, std::string token = {}) {
        const Match match = Status(player, ticket).match.value();
        return racers.emplace_back(RaceClient::Setup{{match.gameServer, match.matchId},
                                                     player.PlayerId,
                                                     token.empty() ? player.AuthToken : token,
                                                     &raceRules,
                                                     match});
    }
    // The seconds are an upper bound: at 30 frames a second, 60 seconds are at most 1800 frames,
    // and the loop ends as soon as the server has no race left. So a race must have been made
    // before, or no time passes at all.
    void RaceFor(double seconds) {
        for (int frame = 0; frame < seconds * 30 && server->Server.HasRaces(); ++frame) {
            server->RunFor(1.0 / 30);
            for (RaceClient& racer : racers) racer.RunFrame();
        }
    }

    WirePlayer ann = Register("Ann"), ben = Register("Ben");
    std::list<RaceClient> racers;
};

TEST_F(Lobby, TwoWhoSearchTogetherMeetAndArePaid) {
    const std::string anns = Queue(ann, TicketFor({ann.PlayerId}));
    server->RunFor(1);
    const std::string bens = Queue(ben, TicketFor({ben.PlayerId}));
    EXPECT_EQ(Status(ann, anns).status, TicketStatus::WaitingForMatch);
    EXPECT_EQ(ben.Code(GetMatchTicketStatusRequest{anns}), 3);
    // The two seconds count from ann's ticket: at 1.0 she was still waiting, at 2.1 she has a
    // match, though ben has waited for only 1.1.
    server->RunFor(1.1);
    const Match match = Status(ann, anns).match.value();
    EXPECT_EQ(match.matchPlayers.at(1).playerId, ben.PlayerId);
    EXPECT_EQ(match.GetNumberOfHumans(), 4) << "residents have accounts, too";
    EXPECT_LT(match.matchPlayers.at(3).state.trophies, 100) << "a beginner meets beginners";

    // Uses ann's id and match with ben's token, and connects before she does. It has to fail
    // without keeping her from her own race.
    const RaceClient& impostor = Race(ann, anns, ben.AuthToken);
    const RaceClient& racer = Race(ann, anns);
    Race(ben, bens);
    RaceFor(60);
    EXPECT_EQ(impostor.GetStatus(), RaceClient::Status::Failed);
    EXPECT_EQ(racer.GetStatus(), RaceClient::Status::Finished);
    EXPECT_FALSE(server->Server.HasRaces());
    ann.LogIn();
    EXPECT_EQ(ann.Login.NumberOfGamesPlayed, 1);
    EXPECT_EQ(ann.Login.Level, racer.PlayerStats->playerlevelpatch().levelproduct());
    const auto& trophies = racer.PlayerStats->trophiesrewards();
    ASSERT_EQ(trophies.size(), 2) << "for the place, and for a fast time on so short a track";
    EXPECT_EQ(ann.Login.Animals[0].trophies, trophies[0].trophies() + trophies[1].trophies());
    EXPECT_EQ(server->Account(match.matchPlayers[3].playerId).GamesPlayed.at(GameMode::QuickPlay), 1);

    const auto& replays = server->World().Replays.All();
    ASSERT_THAT(replays, SizeIs(1));
    const auto& [id, replay] = *replays.begin();
    // Runs the saved race again from its record alone. The finish frames can agree only if the
    // replay holds all that influenced the race and the simulation gives the same result each
    // time.
    const auto playback = Qelm::QelmSession::CreateSessionFromReplay(Qelm::QelmReplay::Deserialize(replay.Replay.json),
                                                                     raceRules, true, false, true);
    while (!playback->GameOver()) playback->FixedUpdate();
    for (const auto& result : racer.Result->playerresults()) {
        EXPECT_EQ(playback->GetPlayer(result.entityid())->GetPlayerState(0).FinishFrame, result.finishframe());
    }
    // Touches may be added by someone who was in the race, and once: cleo is refused, ann's first
    // attempt succeeds and her second doesn't, which leaves a single entry.
    WirePlayer cleo = Register("Cleo");
    const AddPlayerReplayInput touches{id, "AAAA"};
    EXPECT_NE(cleo.Code(touches), 0);
    for (const bool isFirst : {true, false}) EXPECT_EQ(ann.Code(touches) == 0, isFirst);
    EXPECT_THAT(replay.Inputs, SizeIs(1));
}

TEST_F(Lobby, APairEarnsItsMedalsOnce) {
    const std::string ticket = Queue(ann, TicketFor({ann.PlayerId, ben.PlayerId}, GameMode::TwoVsTwo));
    server->RunFor(3);
    // However long the search lasts, it doesn't begin to match before everybody named on the
    // ticket has joined.
    EXPECT_EQ(Status(ann, ticket).status, TicketStatus::WaitingForParty);
    ben.Code(JoinMatchTicketRequest{ticket});
    server->RunFor(2.1);
    const RaceClient &one = Race(ann, ticket), &other = Race(ben, ticket);
    RaceFor(60);
    const auto team = ben.Ask<GetTeamInfoForPopupResponse>(GetTeamInfoForPopupRequest{ann.PlayerId}).Team.value();
    // Both partners finished the same race, yet the team has it in its books once, and both were
    // told the same numbers.
    EXPECT_EQ(team.Wins + team.Losses, 1);
    EXPECT_EQ(one.TeamStats.value().medalspatch().medalsproduct(), team.Medals);
    EXPECT_EQ(other.TeamStats.value().SerializeAsString(), one.TeamStats->SerializeAsString());
    EXPECT_GT(ann.Ask<GetDuosLeaderboardResponse>(GetGlobalDuosLeaderboard()).Highlight->rank, 0);
}

TEST_F(Lobby, AnElitesTicketGoesWithItsRaceAndNoSooner) {
    const int tickets = BecomeElite(ann);
    const auto held = [&] { return AccountOf(ann).Elites.CurrentElitesTickets; };
    // Leaves her without trophies after she has qualified. She can still queue for this mode, and
    // her rivals must be as strong as ever.
    server->Edit(ann.PlayerId, [](Player& account) { account.Animals.at(1000).trophies = 0; });
    FindMatch(ann, GameMode::Elites);
    // Long enough for a race to which nobody connects to be given up.
    server->RunFor(31);
    EXPECT_EQ(held(), tickets) << "she never came";

    RaceClient& racer = Race(ann, FindMatch(ann, GameMode::Elites));
    RaceFor(5);
    EXPECT_EQ(held(), tickets) << "a server that dies now has taken none";
    EXPECT_EQ(racer.GetSession()->GetAllPlayers().at(3)->CreateInfo().BotDifficultySetting,
              Qelm::BotDifficultySetting::Expert)
        << "nobody sinks to have it easy here";
    // Quitting ends the race for her just as finishing does, and that is the moment when the
    // ticket is taken. The next race is driven to its end and takes another.
    racer.Quit();
    RaceFor(1);
    EXPECT_EQ(held(), tickets - 1);
    Race(ann, FindMatch(ann, GameMode::Elites));
    RaceFor(60);
    EXPECT_EQ(held(), tickets - 2);

    // The account still shows one ticket during the race, because it is paid at the end. The
    // request must therefore count the running race as well, or she could enter two races with one
    // ticket.
    server->Edit(ann.PlayerId, [](Player& account) { account.Elites.CurrentElitesTickets = 1; });
    Race(ann, FindMatch(ann, GameMode::Elites));
    RaceFor(5);
    EXPECT_EQ(ann.Code(TicketFor({ann.PlayerId}, GameMode::Elites)), 15) << "the last one is in that race";
}

TEST_F(Lobby, AMatchIsCalledOffUntilItsPlayersHaveConnected) {
    const auto findDuo = [&] {
        const std::string ticket = Queue(ann, TicketFor({ann.PlayerId, ben.PlayerId}, GameMode::TwoVsTwo));
        ben.Code(JoinMatchTicketRequest{ticket});
        server->RunFor(2.1);
        EXPECT_EQ(Status(ben, ticket).status, TicketStatus::MatchFound);
        return ticket;
    };
    const std::string unseen = findDuo();
    // Nobody has connected yet, so one partner's word ends the match for both, and the race
    // disappears from the server.
    ann.Code(CancelMatchTicketRequest{unseen});
    EXPECT_EQ(Status(ben, unseen).cancelledBy, ann.PlayerId);
    server->RunFor(0.1);
    EXPECT_FALSE(server->Server.HasRaces());

    const std::string joined = findDuo();
    const RaceClient& racer = Race(ben, joined);
    RaceFor(1);
    // From here on each cancels only for themselves. Ben is connected, so his request changes
    // nothing; ann's takes her out, while he keeps his match and finishes it without her.
    ben.Code(CancelMatchTicketRequest{joined});  // who has connected comes too late
    ann.Code(CancelMatchTicketRequest{joined});
    EXPECT_EQ(Status(ann, joined).status, TicketStatus::Cancelled);
    EXPECT_EQ(Status(ben, joined).status, TicketStatus::MatchFound);
    RaceFor(60);
    EXPECT_EQ(racer.GetStatus(), RaceClient::Status::Finished);
    EXPECT_EQ(AccountOf(ann).GamesPlayed.at(GameMode::TwoVsTwo), 0);
    EXPECT_EQ(AccountOf(ben).GamesPlayed.at(GameMode::TwoVsTwo), 1);
    EXPECT_FALSE(ben.Ask<GetTeamInfoForPopupResponse>(GetTeamInfoForPopupRequest{ann.PlayerId}).Team)
        << "they haven't raced together";
}

TEST_F(Lobby, WhoLeavesADuoFirstHearsWhatBecomesOfItsMedals) {
    const std::string duo = Duo::IdOf(ann.PlayerId, ben.PlayerId);
    // Starts the pair with 300 medals so that there is something to lose, written in one
    // transaction straight into the world.
    server->World().Transact([&] {
        server->World().Duos.EditOrAdd(duo) = {{.Medals = 300}, ann.PlayerId, ben.PlayerId};
    });
    const std::string ticket = Queue(ann, TicketFor({ann.PlayerId, ben.PlayerId}, GameMode::TwoVsTwo));
    ben.Code(JoinMatchTicketRequest{ticket});
    server->RunFor(2.1);
    RaceClient &one = Race(ann, ticket), &other = Race(ben, ticket);
    RaceFor(5);
    // Ann hears of her own result at once, but the pair's medals aren't settled while ben still
    // races. After he has left, too, a second message reaches her. News hands over what is new, so
    // both counts are 1.
    one.Quit();
    RaceFor(1);
    EXPECT_THAT(ann.News<RaceOutcomeResponse>(), SizeIs(1));
    other.Quit();
    RaceFor(1);
    EXPECT_LT(server->World().Duos.At(duo).Medals, 300);
    EXPECT_THAT(ann.News<RaceOutcomeResponse>(), SizeIs(1)) << "so that her client asks for them";
}

TEST_F(Lobby, ARaceThatEndsOnAFullDiskIsBookedOnceThereIsRoom) {
    log.Allow({"A change couldn't be saved"});
    const TemporaryFolder folder;
    Settings settings = TestServer::ForTesters();
    settings.DataFolder = folder.Path;
    // Goes on with a server that saves to the folder. Ann and Ben were registered with the one
    // before, hence a new player.
    Start(settings);
    WirePlayer cleo = Register("Cleo");
    const int tickets = BecomeElite(cleo);
    int races = 0;
    // The last two cases are Elites races, one finished and one left, which is why two tickets are
    // gone at the end.
    for (const auto& [mode, leaves] : {std::pair(GameMode::QuickPlay, false), std::pair(GameMode::TwoVsTwo, false),
                                       std::pair(GameMode::Elites, false), std::pair(GameMode::Elites, true)}) {
        RaceClient& racer = Race(cleo, FindMatch(cleo, mode));
        RaceFor(4);
        const std::string before = WriteJson(AccountOf(cleo));
        {
            // The disk stays full until this block ends. The race is over for the players by then,
            // but it can't be booked, so the server keeps it and RaceFor runs its full 60 seconds.
            // The account must not change in any field, or memory would be ahead of the disk.
            const FullDisk full;
            if (leaves) racer.Quit();
            RaceFor(60);
            EXPECT_EQ(WriteJson(AccountOf(cleo)), before);
            EXPECT_TRUE(server->Server.HasRaces()) << "its books are open";
        }
        // Gives the server time to try again now that there is room. The games in all modes then
        // add up to the number of races so far, which shows that no attempt was booked twice.
        server->RunFor(6);
        EXPECT_FALSE(server->Server.HasRaces());
        EXPECT_EQ(cleo.News<RaceOutcomeResponse>().at(0).Mode, mode);
        ++races;
        int played = 0;
        for (const auto& [of, count] : AccountOf(cleo).GamesPlayed) played += count;
        EXPECT_EQ(played, races);
    }
    EXPECT_EQ(AccountOf(cleo).Elites.CurrentElitesTickets, tickets - 2);
    // The folder is local to this test and goes before the fixture's members do, so the server
    // that uses it has to be stopped first.
    server.reset();
}

TEST_F(Lobby, LeavingCostsTrophiesAndNotComingCostsNothing) {
    for (const WirePlayer* player : {&ann, &ben}) {
        server->Edit(player->PlayerId, [](Player& account) { account.Animals.at(1000).trophies = 500; });
    }
    const std::string ticket = Queue(ann, TicketFor({ann.PlayerId}));
    // Ben is matched but never connects. When ann leaves as well, nobody is left to wait for and
    // the race ends: she pays 6 of her 500 trophies, he pays nothing.
    Queue(ben, TicketFor({ben.PlayerId}));
    server->RunFor(2.1);
    RaceClient& racer = Race(ann, ticket);
    RaceFor(10);
    racer.Quit();
    RaceFor(1);
    EXPECT_FALSE(server->Server.HasRaces());
    EXPECT_EQ(AccountOf(ann).SumTrophies(), 494);
    EXPECT_EQ(AccountOf(ann).GamesPlayed.at(GameMode::QuickPlay), 1);
    EXPECT_EQ(AccountOf(ben).SumTrophies(), 500);

    // This time nobody connects at all, and the server drops the race by itself within the next 30
    // seconds.
    Queue(ben, TicketFor({ben.PlayerId}));
    server->RunFor(3);
    EXPECT_TRUE(server->Server.HasRaces());
    server->RunFor(30);
    EXPECT_FALSE(server->Server.HasRaces());
}

TEST_F(Lobby, ANewRaceEndsThePlayersOlderOne) {
    const auto race = [&]() -> const RaceClient& {
        const std::string ticket = Queue(ann, TicketFor({ann.PlayerId}));
        server->RunFor(2.1);
        const RaceClient& racer = Race(ann, ticket);
        RaceFor(1);
        return racer;
    };
    // The second call starts while the first race still runs. The older client is cut off and its
    // race is booked as left, before the new one is over.
    const RaceClient &first = race(), &second = race();
    EXPECT_EQ(first.GetStatus(), RaceClient::Status::Failed);
    EXPECT_EQ(second.GetStatus(), RaceClient::Status::Running);
    EXPECT_EQ(AccountOf(ann).GamesPlayed.at(GameMode::QuickPlay), 1) << "she has left it";
    RaceFor(60);
    EXPECT_EQ(AccountOf(ann).GamesPlayed.at(GameMode::QuickPlay), 2);
}

TEST_F(Lobby, WhoAsksForTicketsWithoutPauseTakesNobodysPlace) {
    // One request more than there are places, so all of them can succeed only if her earlier
    // tickets make room for the later ones.
    for (size_t times = 0; times <= Matchmaker::MaxTickets; ++times) {
        ASSERT_EQ(ann.Code(TicketFor({ann.PlayerId})), 0) << times;
    }
    EXPECT_EQ(ben.Code(TicketFor({ben.PlayerId})), 0);
}

TEST_F(Lobby, TheLoginAfterACrashInARaceTellsWhatThatHasCost) {
    server->Edit(ann.PlayerId, [](Player& account) { account.Animals.at(1000).trophies = 500; });
    const std::string ticket = Queue(ann, TicketFor({ann.PlayerId}));
    server->RunFor(2.1);
    Race(ann, ticket);
    RaceFor(10);
    ann.LogIn();
    EXPECT_EQ(ann.Login.Animals[0].trophies, 500) << "only the connection was new: the race goes on";
    EXPECT_TRUE(server->Server.HasRaces());

    // Set before the clients are destroyed, so that whatever they send on the way out is lost, as
    // after a crash. The server has to notice by the silence.
    server->Network.LosesDatagrams = true;
    racers.clear();
    server->RunFor(2.1);
    ann.LogIn();
    EXPECT_EQ(ann.Login.Animals[0].trophies, 494);

    const RaceOutcomeResponse outcome = ann.News<RaceOutcomeResponse>().back();
    EXPECT_EQ(outcome.Trophies, -6);
    // The 494 of the login already contain the loss, so the outcome is there to be told, not to be
    // subtracted again.
    EXPECT_TRUE(outcome.IsInAccount);
    ann.LogIn();
    EXPECT_THAT(ann.News<RaceOutcomeResponse>(), SizeIs(1)) << "until she says that she knows";
    ann.Code(KnowsRaceOutcomeRequest{outcome.MatchId});
    ann.LogIn();
    EXPECT_THAT(ann.News<RaceOutcomeResponse>(), IsEmpty());
}

TEST_F(Lobby, EachRaceHasAnotherTrackAndOtherRivalsThanTheLastTwo) {
    std::vector<int> tracks;
    std::vector<std::string> rivals;
    for (int race = 0; race < 12; ++race) {
        const std::string ticket = Queue(ann, TicketFor({ann.PlayerId}));
        server->RunFor(3);
        const Match match = Status(ann, ticket).match.value();
        for (const MatchPlayer& rival : match.matchPlayers) {
            if (rival.playerId == ann.PlayerId) continue;
            // Each match has three rivals, so six names cover two races; std::min keeps the range
            // inside the vector while there are fewer. As every rival is added at once, the range
            // moves along: the third is compared with the last four names of earlier races and the
            // two just added, which also rules out the same rival twice in one race.
            EXPECT_EQ(
                std::count(rivals.end() - std::min<ptrdiff_t>(6, std::ssize(rivals)), rivals.end(), rival.playerId), 0);
            rivals.push_back(rival.playerId);
        }
        const int track = AccountOf(ann).LastMaps.at(0);
        EXPECT_EQ(std::count(tracks.end() - std::min<ptrdiff_t>(2, std::ssize(tracks)), tracks.end(), track), 0);
        tracks.push_back(track);
        server->RunFor(30);  // nobody comes to that race
    }
}

TEST_F(Lobby, RivalsGoEasierOnWhoHasLostThreeInARow) {
    using enum Qelm::BotDifficultySetting;
    // The easier race comes at three losses and again at six, while after four the rivals are back
    // to Hard: it is a single relief, not a lasting one.
    const std::pair<int, Qelm::BotDifficultySetting> cases[] = {{2, Hard}, {3, Medium}, {4, Hard}, {6, Medium}};
    for (const auto& [lost, difficulty] : cases) {
        // Sets trophies and rank anew for each case, because the race before has changed them and
        // only the losses should make a difference.
        server->Edit(ann.PlayerId, [lost = lost](Player& account) {
            account.Animals.at(1000).trophies = 250;
            account.Animals.at(1000).rank = 10;
            account.LostInARow = lost;
        });
        const std::string ticket = Queue(ann, TicketFor({ann.PlayerId}));
        server->RunFor(3);
        RaceClient& racer = Race(ann, ticket);
        RaceFor(1);
        ASSERT_TRUE(racer.GetSession());
        EXPECT_EQ(racer.GetSession()->GetAllPlayers().at(3)->CreateInfo().BotDifficultySetting, difficulty) << lost;
        racer.Quit();
        RaceFor(1);
        EXPECT_EQ(AccountOf(ann).LostInARow, lost + 1);
    }
}

TEST_F(Lobby, TicketsAreRefusedOrEndForTheirReasons) {
    const std::string me = ann.PlayerId, resident = Resident("Puddle").Id;
    // Each request is refused for one reason, such as a player named twice, the asker missing from
    // the list, or three people for a team of two. The last one fails for want of a ticket; the
    // same request after the claim below gets as far as the trophies and fails with 16.
    const std::pair<CreateMatchTicketRequest, int> cases[] = {
        {TicketFor({}), 1},
        {TicketFor({me, me}), 1},
        {TicketFor({ben.PlayerId}), 2},
        {TicketFor({me, resident}), 3},
        {TicketFor({me, ben.PlayerId, resident}, GameMode::TwoVsTwo), 8},
        {{{{me}, GameMode::CustomGame, 101}}, 12},
        {TicketFor({me, ben.PlayerId}, GameMode::Elites), 13},
        {TicketFor({me}, GameMode::Elites), 15}};
    for (const auto& [request, code] : cases) EXPECT_EQ(ann.Code(request), code);

    EXPECT_EQ(ann.Ask<ClaimElitesTicketsResponse>(ClaimElitesTicketsRequest()).ElitesTicketsGained, 5 + 3 * 6);
    EXPECT_EQ(ann.Code(TicketFor({me}, GameMode::Elites)), 16);
    ann.Code(SetTrophiesRequest{ann.AsTester(), {{1000, 600}}});
    const std::string elites = Queue(ann, TicketFor({me}, GameMode::Elites));
    server->RunFor(2.1);
    const Match match = Status(ann, elites).match.value();
    for (const MatchPlayer& rival : match.matchPlayers) EXPECT_EQ(rival.state.level, 1);
    // She has tickets and enough trophies, so after these 10.8 hours it is the hour that stands in
    // her way.
    SkipDays(0.45);
    EXPECT_EQ(ann.Code(TicketFor({me}, GameMode::Elites)), 14);

    const std::string cancelled = Queue(ann, TicketFor({me, ben.PlayerId}));
    // Ben is named on the ticket and may call it off without having joined. If he does nothing, it
    // ends by itself after ten seconds.
    ben.Code(CancelMatchTicketRequest{cancelled});
    EXPECT_EQ(Status(ann, cancelled).cancelledBy, ben.PlayerId);
    const std::string ignored = Queue(ann, TicketFor({me, ben.PlayerId}));
    server->RunFor(10.1);
    EXPECT_EQ(Status(ann, ignored).status, TicketStatus::AssemblyTimeout);
}

TEST_F(Lobby, ACustomRaceIsAmongFriendsOrWithCompanyForOneAlone) {
    const std::string alone = Queue(ann, TicketFor({ann.PlayerId}, GameMode::CustomGame));
    Queue(ben, TicketFor({ben.PlayerId}, GameMode::CustomGame));
    // One second is enough, as custom races don't wait for strangers. Ann and ben queue side by
    // side and still aren't put together.
    server->RunFor(1);
    const Match match = Status(ann, alone).match.value();
    EXPECT_THAT(match.matchPlayers, SizeIs(4));
    for (const MatchPlayer& rival : match.matchPlayers) EXPECT_NE(rival.playerId, ben.PlayerId);

    const std::string together = Queue(ann, TicketFor({ann.PlayerId, ben.PlayerId}, GameMode::CustomGame));
    ben.Code(JoinMatchTicketRequest{together});
    server->RunFor(1);
    // Friends who come together stay among themselves: the places left over aren't filled.
    EXPECT_THAT(Status(ben, together).match.value().matchPlayers, SizeIs(2));
}

// A player's connection to the party server. The constructor asks to begin a party, or to join the
// one given, and keeps the first answer as Welcome. A refusal is answered, too, before the
// connection closes, so IsClosed tells whether the player was let in.
class PartyLine : public WireLine {
public:
    PartyLine(const WirePlayer& player, const Pump& pump, const std::string& partyId = {})
        : WireLine(player.Ports.Party, pump), _turn(pump) {
        Say([&](PartyMessage& message) {
            auto& request = *message.mutable_connectionrequest();
            request.set_playerid(player.PlayerId);
            request.set_partyid(partyId);
            if (!partyId.empty()) request.set_requesttype(PartyWire::ConnectionRequest::JOIN);
        });
        Welcome = Hear().at(0);
    }

    void Say(const std::function<void(PartyMessage&)>& write) {
        PartyMessage message;
        write(message);
        SendFrame(message.SerializeAsString());
        _turn();
    }
    // Takes the waiting frames away, so the next call returns only what has come since. Tests also
    // call it to discard messages before the ones that matter.
    std::vector<PartyMessage> Hear() {
        _turn();
        std::vector<PartyMessage> messages;
        while (const auto frame = TakeFrame()) messages.emplace_back().ParseFromString(*frame);
        return messages;
    }
    const std::string& PartyId() const { return Welcome.partystate().partyid(); }

    PartyMessage Welcome;

private:
    Pump _turn;
};

TEST_F(Lobby, APartyLetsInThreeWhoAreSignedInFromTheirAddress) {
    WirePlayer cleo = Register("Cleo"), dax = Register("Dax");
    PartyLine anns(ann, Turn());
    // Ben signed in from another address than the one he now seems to call from, so knowing his id
    // and the party's isn't enough.
    server->Network.CallersAddress = "10.0.0.9";
    EXPECT_TRUE(PartyLine(ben, Turn(), anns.PartyId()).IsClosed);
    server->Network.CallersAddress = "127.0.0.1";
    EXPECT_TRUE(PartyLine(ben, Turn(), "another").IsClosed);

    PartyLine bens(ben, Turn(), anns.PartyId()), cleos(cleo, Turn(), anns.PartyId());
    EXPECT_EQ(cleos.Welcome.partystate().players(1).version(), "2.4.2");
    EXPECT_THAT(anns.Hear(), SizeIs(2));
    const PartyLine daxs(dax, Turn(), anns.PartyId());
    EXPECT_EQ(daxs.Welcome.connectionrequest().errorcode(), PartyWire::ConnectionRequest::PARTY_FULL);
    EXPECT_TRUE(daxs.IsClosed);

    // Two of the three report cleo. Her message then comes back to her as a notice that she is
    // muted for 60 seconds, and the others hear nothing.
    for (PartyLine* line : {&anns, &bens}) {
        line->Say([&](auto& message) { message.mutable_reportedplayermessage()->set_targetplayer(cleo.PlayerId); });
    }
    cleos.Say([](auto& message) { message.mutable_chatmessage()->set_messagetext("Hey"); });
    EXPECT_EQ(cleos.Hear().back().mutedplayermessage().secondsleft(), 60);
    EXPECT_THAT(anns.Hear(), IsEmpty());

    server->RunFor(10.5);
    // A new login is needed because her first connection is still open and would be preferred. Of
    // the 60 seconds 10.5 have passed, and the 49.5 that remain are told as 50.
    cleo.LogIn();
    PartyLine again(cleo, Turn(), anns.PartyId());
    again.Say([](auto& message) { message.mutable_chatmessage()->set_messagetext("Hey"); });
    EXPECT_EQ(again.Hear().back().mutedplayermessage().secondsleft(), 50) << "leaving doesn't help";
}

TEST_F(Lobby, EverybodySeesWhoIsInAPartyWhateverItsVersionIsCalled) {
    // The accented letter takes two bytes in UTF-8, which makes 33 bytes. A cut after 32 would
    // split it, and a protobuf string must be valid UTF-8 for the others to read the message.
    ben.Exchange(AuthenticationRequest{
        .PlayerId = ben.PlayerId, .AuthToken = ben.AuthToken, .Version = std::string(31, '2') + "\u00E9"});
    PartyLine anns(ann, Turn()), bens(ben, Turn(), anns.PartyId());
    EXPECT_EQ(anns.Hear().at(0).playerjoinedmessage().state().version(), std::string(31, '2') + "\u00E9");
}

TEST_F(Lobby, APartyConnectionBelongsToTheFirstUntilThePlayerSignsInAnew) {
    PartyLine anns(ann, Turn()), bens(ben, Turn(), anns.PartyId());
    EXPECT_TRUE(PartyLine(ben, Turn(), anns.PartyId()).IsClosed);
    bens.Say([](auto& message) { message.mutable_chatmessage()->set_messagetext("Still me"); });
    EXPECT_EQ(anns.Hear().back().chatmessage().messagetext(), "Still me");

    server->RunFor(1);
    // The new login is what decides: now the second connection is let in and the first is closed,
    // the reverse of what happened above.
    ben.LogIn();
    EXPECT_FALSE(PartyLine(ben, Turn(), anns.PartyId()).IsClosed);
    EXPECT_TRUE(bens.IsClosed);
}

TEST_F(Lobby, InAPartyOnlyTheLeaderLeadsAndNobodyForgesACard) {
    PartyLine anns(ann, Turn()), bens(ben, Turn(), anns.PartyId());
    // Discards the news that ben has joined, so that the empty result below speaks of his two
    // attempts alone.
    anns.Hear();
    const auto kick = [](const WirePlayer& player) {
        return [&](PartyMessage& message) { message.mutable_playerleftmessage()->set_playerid(player.PlayerId); };
    };
    const auto start = [](PartyMessage& message) { message.mutable_startmatchmakingmessage()->set_ticketid("t"); };
    bens.Say(kick(ann));
    bens.Say(start);
    EXPECT_THAT(anns.Hear(), IsEmpty());

    // Claims ann's id, 9000 trophies and another animal. Only his being ready is taken over; the
    // id, the trophies and the animal that ann sees are those of ben's own account.
    bens.Say([&](PartyMessage& message) {
        auto& card = *message.mutable_setplayerlobbystate()->mutable_lobbystate();
        card.set_playerid(ann.PlayerId);
        card.set_trophies(9000);
        card.mutable_animalstate()->set_id(1011);
        card.set_readytoplay(true);
    });
    const auto card = anns.Hear().at(0).setplayerlobbystate().lobbystate();
    EXPECT_EQ(std::tuple(card.playerid(), card.trophies(), card.animalstate().id(), card.readytoplay()),
              std::tuple(ben.PlayerId, 0, 1000, true));

    anns.Say(start);
    EXPECT_EQ(bens.Hear().at(0).type(), PartyWire::START_MATCHMAKING);
    anns.Say(kick(ben));
    EXPECT_TRUE(bens.Hear().at(0).playerleftmessage().waskicked());
    EXPECT_TRUE(bens.IsClosed);

    // Who was kicked can't come back with the party's id alone. An invitation from the leader
    // opens the door again.
    EXPECT_TRUE(PartyLine(ben, Turn(), anns.PartyId()).IsClosed);
    ann.Code(FriendRequest{ben.PlayerId});
    ben.Code(FriendRequest{ann.PlayerId});
    EXPECT_EQ(ann.Code(InviteFriendToPartyRequest{ben.PlayerId, {}, anns.PartyId()}), 0);
    EXPECT_FALSE(PartyLine(ben, Turn(), anns.PartyId()).IsClosed);
}

TEST_F(Lobby, ResidentsComeToAPartyWhileTheyAreOnline) {
    const PartyLine party(ann, Turn());
    std::set<int> codes;
    for (const auto& [id, resident] : server->World().Players.All()) {
        if (!resident.IsResident) continue;
        // Makes this resident her only friend, so that the answer depends on nothing but whether
        // the resident is online.
        server->Edit(ann.PlayerId, [&, id = id](Player& account) { account.Friends = {{id, false}}; });
        const int code = ann.Code(InviteFriendToPartyRequest{id, {}, party.PartyId()});
        EXPECT_EQ(code == 0, IsOnline(PresenceOf(server->World(), resident))) << resident.Name;
        codes.insert(code);
    }
    // Makes sure that both cases occurred, since the comparison in the loop would also hold if
    // every resident were offline.
    EXPECT_THAT(codes, ElementsAre(0, ErrorCodes::PlayerOffline));
}

TEST_F(Lobby, WhoseGameRestsInAPartyIsntOffline) {
    server->World().Transact([&] {
        Befriend(server->World(), server->World().Players.Edit(ann.PlayerId),
                 server->World().Players.Edit(ben.PlayerId));
    });
    // Takes the messages away and looks at the last one, so each call needs a change of state
    // since the call before.
    const auto bensState = [&] { return ann.News<SetPlayerStateResponse>().back().FriendStateChange->State; };
    const PartyLine anns(ann, Turn());
    auto bens = std::make_unique<PartyLine>(ben, Turn());
    // Closes ben's main connection and leaves the one to the party open. He counts as present
    // because of it, but an invitation would have to arrive over the main one.
    ben.Line.reset();
    EXPECT_EQ(bensState(), PlayerOnlineState::InParty);
    EXPECT_EQ(ann.Code(InviteFriendToPartyRequest{ben.PlayerId, {}, anns.PartyId()}), ErrorCodes::PlayerOffline)
        << "he couldn't hear of it";
    bens.reset();
    EXPECT_EQ(bensState(), PlayerOnlineState::Offline);
}

TEST_F(Lobby, TheRaceThatBringsAGuestFarEnoughBringsTheHostsGift) {
    ben.Code(AddReferralFriendRequest{ann.PlayerId});
    server->Edit(ben.PlayerId, [](Player& account) { account.Level = 5; });
    // Discards earlier inbox messages after the level has been set, so that the one found below
    // has come with the race.
    ann.News<GetDirectMessageInboxResponse>();
    Race(ben, FindMatch(ben, GameMode::QuickPlay));
    RaceFor(60);
    EXPECT_EQ(ann.News<GetDirectMessageInboxResponse>().at(0).Messages.at(0).Subject,
              "DIRECT_MESSAGES/REFERENT_SUBJECT");
}

// Two residents ask, once the newcomer has come back to the menu from the second race.
TEST_F(Lobby, TheFirstFriendInvitesToAPartyAndRacesAlong) {
    // Goes through what a client reports around a race without driving one: playing, the number of
    // games in the account, then back in the menu. The pauses let the residents notice, and the
    // result is the friend requests that have arrived since.
    const auto comeHomeAfter = [&](int races) {
        ann.Code(SetPlayerStateRequest{PlayerOnlineState::Playing});
        server->Edit(ann.PlayerId, [&](Player& account) { account.GamesPlayed[GameMode::QuickPlay] = races; });
        server->RunFor(2.1);
        ann.Code(SetPlayerStateRequest{PlayerOnlineState::Online});
        ann.Code(HeartbeatRequest());
        server->RunFor(2.1);
        return ann.News<GotFriendRequestResponse>();
    };
    EXPECT_THAT(comeHomeAfter(1), IsEmpty());
    const auto requests = comeHomeAfter(2);
    ASSERT_THAT(requests, SizeIs(2));
    const std::string resident = requests[0].FriendRequest->PlayerId;
    ann.Code(AcceptFriendInviteRequest{resident});
    server->RunFor(2.1);
    // Joins the party to which the new friend has invited her. Though it was the resident's idea,
    // she stands first in it and so leads.
    PartyLine party(ann, Turn(), ann.News<ReceivePartyInviteResponse>().at(0).PartyId);
    EXPECT_EQ(party.Welcome.partystate().players(0).playerid(), ann.PlayerId) << "only her client can start a race";
    EXPECT_EQ(party.Welcome.partystate().players(1).version(), "2.4.2");
    party.Say([](auto& message) { message.mutable_chatmessage()->set_messagetext("Hello"); });
    server->RunFor(2.1);
    const auto heard = party.Hear();
    // Her greeting brings a card that says the resident is ready, and after it a reply in words.
    // The first message isn't examined.
    ASSERT_THAT(heard, SizeIs(3));
    EXPECT_TRUE(heard[1].setplayerlobbystate().lobbystate().readytoplay());
    EXPECT_EQ(heard[2].chatmessage().playerid(), resident);
    party.Say([](auto& message) { message.mutable_chatmessage()->set_messagetext(QuickChat::Write(2)); });
    server->RunFor(2.1);
    EXPECT_THAT(party.Hear(), SizeIs(1)) << "a face in a race wants no words for an answer";

    // No join request is sent for the resident, who has to accept by himself within the time that
    // the search takes.
    const std::string ticket = Queue(ann, TicketFor({ann.PlayerId, resident}, GameMode::TwoVsTwo));
    server->RunFor(2.1);
    EXPECT_EQ(Status(ann, ticket).match.value().matchPlayers.at(1).playerId, resident);
}

}  // namespace

}  // namespace Vantrell::Game::Backend
