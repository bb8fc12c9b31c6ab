// A race that has just ended, for the tests and previews of its results. The player is Tansy, with a fox.
//   FinishedRace race;
//   race.Places = {2, 1, 3, 4};
//   race.Open(game);
#pragma once

#include <google/protobuf/text_format.h>

#include "app/screens/scene_manager.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/match/game_session_data.h"
#include "support/fake_servers.h"
#include "support/screens/test_game.h"
#include "ui/results/post_game.h"

namespace Vantrell::Game {

// Stays an aggregate, with no constructor and no private field, because tests build it with
// designated initialisers such as FinishedRace{.Trophies = 75}. These have to name the fields in
// the order of declaration, so moving a field can break a caller. Places may be shorter than Names
// but not longer, since MakeRacer reads Names[index] for each place.
struct FinishedRace {
    Qelm::GameMode Mode = Qelm::GameMode::QuickPlay;
    Qelm::QelmTheme Theme = Qelm::QelmTheme::Forest;
    // Of the player, the team mate in duos, and the two others, of whom the last is a bot.
    std::vector<int> Places{1, 2, 3, 4};
    // For everyone but the player the name serves as the player id too, so the names have to
    // differ.
    std::vector<std::string> Names{"Tansy", "bramble", "Juniper", "Pip"};
    // What the player had before the race. The default message adds 9 and 2, so 44 becomes 55.
    int Trophies = 44;
    bool HasPass = true;
    std::vector<std::pair<int, int>> Outfit;  // the player's: slots and items

    // The server's messages, as text; an empty one never came.
    std::string PlayerStats = R"(
        playerLevelPatch {levelProduct: 1} playerExperiencePatch {experienceProduct: 12}
        trophiesRewards [{trophies: 9}, {source: PLAYER_FINISH_TIME_PERCENTILE trophies: 2}]
        pawTokenRewards [{total: 25}] pawTokenState {buffer: 80}
        animalExperienceState {experienceProduct: 14 experienceDiff: 10}
        finishTimePercentiles [{percentile: 1 timeInMillis: 39800}, {percentile: 10 timeInMillis: 42500},
                               {percentile: 50 timeInMillis: 47250}])";
    // Any text here also makes Prepare mark the player's team as premade.
    std::string TeamStats;
    std::string Look;  // the track's, if it isn't dressed as its theme

    // Signs in and stores the race but opens no screen, so that a test can still change the
    // account, the party or the teams before it calls Show.
    FakeServers& Prepare() const {
        AuthenticationResponse account = YoungAccount();
        account.Animals[0].trophies = Trophies;
        // The rank is worked out from the trophies, so that the two agree whatever number a test
        // sets.
        account.Animals[0].rank = GameConfiguration::GetRankFromTrophies(Trophies);
        FakeServers& servers = SignIn(account);
        Storage::Account->HasUnlockedRunnerPass = HasPass;

        GameSessionData& race = *Storage::GameSessionData;
        race.LocalGame = false;
        race.LobbyState.emplace();
        Match match{.gameMode = Mode};
        std::vector<Results::Result> racers;
        for (size_t index = 0; index < Places.size(); ++index) {
            const Results::Result& racer = racers.emplace_back(MakeRacer(static_cast<int>(index)));
            match.matchPlayers.push_back({.playerId = racer.Player.PlayerId, .bot = index == 3});
            race.LobbyState->add_players()->set_playerid(racer.Player.PlayerId);
        }
        race.SetMatch(match);
        race.Playing2V2AsPremadeTeam = !TeamStats.empty();
        Receive(race.PlayerResultProgression, PlayerStats);
        Receive(race.TeamResultProgression, TeamStats);
        // No statistics are handed over here; the gains are in the messages stored above.
        race.Results = std::make_shared<Results>(std::nullopt, Theme, racers);
        race.Results->Look = Look;
        return servers;
    }

    // Reads no field, so a test can open the screen again for a race that is already stored.
    static void Show(TestGame& game) {
        SceneManager::Load(Scene::PostGame, LoadMode::Single);
        game.RunFrames(1);
    }

    FakeServers& Open(TestGame& game) const {
        FakeServers& servers = Prepare();
        Show(game);
        return servers;
    }

    // As a race without a server leaves them: without an account, and the gains are made up.
    void OpenOffline(TestGame& game) const {
        std::vector<Results::Result> racers;
        for (int index = 0; index < std::ssize(Places); ++index) {
            Results::Result::PlayerInfo& player = racers.emplace_back(MakeRacer(index)).Player;
            // With the ids gone, IsOwn is what marks the player.
            player.PlayerId.clear();
            player.IsOwn = index == 0;
        }
        PostGame::Load({ProgressionStats::Create(), Theme, racers}, false);
        game.RunFrames(1);
    }

private:
    // Trophies and looks vary with the index, the time with the place. At 30 frames a second first
    // place takes 1200 + 37 = 1237 frames, or 41.23 seconds, and second place 1274, or 42.47.
    // Tests expect these times as text.
    Results::Result MakeRacer(int index) const {
        Qelm::AnimalState animal;
        animal.id += index * 3;
        for (const auto& [slot, item] : Outfit) animal.SetOutfitItem(slot, index == 0 ? item : 0);
        const int trophies = Trophies + index * 23;
        return {.Player = {.PlayerId = index == 0 ? FakeServers::PlayerId : Names[index],
                           .Username = Names[index],
                           .ClanName = index == 1 ? "Windfalls" : "",
                           .Icon = 11000 + index * 3,
                           .Marks = 120 + index * 35,
                           .Outfit = animal,
                           .Level = index + 1,
                           .Rank = GameConfiguration::GetRankFromTrophies(trophies),
                           .Trophies = trophies},
                .Frame = 1200 + Places[index] * 37,
                .Placement = Places[index]};
    }

    template <class Message>
    static void Receive(std::optional<Message>& message, const std::string& text) {
        // The check for empty text comes first, because emplace alone would make the message count
        // as received. Text that doesn't parse throws, so a misspelled field ends the test.
        if (!text.empty() && !google::protobuf::TextFormat::ParseFromString(text, &message.emplace()))
            throw std::logic_error("Not a message: " + text);
    }
};

inline FinishedRace DuosRace(std::vector<int> places) {
    return {.Mode = Qelm::GameMode::TwoVsTwo, .Theme = Qelm::QelmTheme::Cloudy, .Places = std::move(places)};
}

}  // namespace Vantrell::Game
