/*
 * Starts a race alone or for a party, either on this device or through the search in PreGame. Both
 * ways first check whether a tester wants a local race; if not, they store the developer options
 * in GameSettings and then open the search. When testers mode is off, the stored options are
 * emptied, so those of an earlier search don't linger.
 */
#include "ui/match/search/play_overrides.h"

#include "app/diagnostics/testers_mode.h"
#include "app/party/party_module.h"
#include "model/account/dev_settings.h"
#include "model/account/game_settings.h"
#include "model/items/animals.h"
#include "model/match/game_session_data.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "race/hud/in_game.h"
#include "ui/match/search/pre_game.h"
#include "ui/match/search/track_loader.h"

namespace Vantrell::Game {

namespace {

bool WantsLocalRace() {
    return TestersMode::IsOn() && Storage::DevSettings->ServerOverride && Storage::DevSettings->ServerId == 0;
}

void SetUpLocalRace() {
    Storage::GameSettings->MatchmakingDeveloperOptions.reset();
    // Clearing has to come before SetupLocalGame, or it would wipe the local race just set up.
    Storage::ClearGameSessionData();
    Storage::GameSessionData->SetupLocalGame(Storage::Animals->AnimalId(), Storage::DevSettings->MapId);
}

// Those that count alone and in a party; nothing while none is on.
std::optional<MatchmakingDeveloperOptions> ReadCommonOptions() {
    const DevSettings& tester = *Storage::DevSettings;
    // IgnoreElitesPlayWindow alone doesn't count here, though it is passed on once another switch
    // is on. PlaySolo makes up for that itself.
    if (!tester.ServerOverride && !tester.MapOverride && !tester.SkipMatchmakingWait) return {};

    MatchmakingDeveloperOptions options;
    options.skipWait = tester.SkipMatchmakingWait;
    options.ignoreElitesPlayWindow = tester.IgnoreElitesPlayWindow;
    if (tester.MapOverride) options.mapId = int{tester.MapId};
    const auto& servers = DeveloperServers::Instance().serverAddresses;
    // Id 0 picks no server. With three entries, 1 and 2 choose one, while 3 or a negative id
    // leaves gameServer unset.
    if (const int id = tester.ServerId; tester.ServerOverride && id > 0 && id < std::ssize(servers))
        options.gameServer = servers[id];
    return options;
}

}  // namespace

const ObjectType<DeveloperServers> DeveloperServers::Type{"DeveloperServers",
                                                          Field<&DeveloperServers::serverAddresses>()};

const DeveloperServers& DeveloperServers::Instance() { return *Ref(FindAsset<DeveloperServers>("Match/Servers")); }

void PlaySolo() {
    const DevSettings& tester = *Storage::DevSettings;
    if (WantsLocalRace()) {
        InGame::LoadLocalRace(tester.MapId);
        return SetUpLocalRace();
    }

    auto options = ReadCommonOptions();
    // Alone, either Elites switch is enough to need options, even when ReadCommonOptions found
    // nothing.
    if (!options && (tester.IgnoreElitesPlayWindow || tester.IgnoreElitesTickets)) options.emplace();
    if (options) {
        options->ignoreElitesPlayWindow = tester.IgnoreElitesPlayWindow;
        // This is set for solo searches only; the options of a party go without it.
        options->ignoreElitesTickets = tester.IgnoreElitesTickets;
    }
    Storage::GameSettings->MatchmakingDeveloperOptions = TestersMode::IsOn() ? options : std::nullopt;
    PreGame::Load(MatchmakingSettings::CreateSolo(Storage::GameSettings->GameMode()));
}

void PlayParty() {
    const Party* party = PartyModule::TryGetParty();
    const bool isAlone = !party || party->Count() <= 1;  // the others can't get to a race on this device
    if (isAlone && WantsLocalRace()) {
        SetUpLocalRace();
        return TrackLoader::LoadMap(Storage::DevSettings->MapId);
    }
    Storage::GameSettings->MatchmakingDeveloperOptions = TestersMode::IsOn() ? ReadCommonOptions() : std::nullopt;
    // The mode is the party's, not the one in this player's settings.
    PreGame::Load(MatchmakingSettings::CreateParty(PartyModule::GetGameMode()));
}

}  // namespace Vantrell::Game
