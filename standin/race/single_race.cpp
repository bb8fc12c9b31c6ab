/*
 * Hosts the match of a file on the general race server. The constructor takes the address from the
 * match, hashes the tokens of the humans and opens the match with a ledger that settles each
 * human's race on a temporary account.
 */
#include "standin/race/single_race.h"

#include "model/items/item_kinds.h"
#include "standin/common/secrets.h"

namespace Vantrell::StandIn {

namespace {

RaceServer::Setup AtTheMatchsAddress(RaceServer::Setup setup, const MatchFile& match) {
    setup.Address = match.Address;
    setup.UdpPort = match.Port;
    return setup;
}

}  // namespace

std::optional<RaceLedger::Statistics> MatchFileLedger::Settle(size_t seat, Game::Economy::RaceOutcome outcome) {
    const MatchFile::Player& player = _match.Players[seat];
    if (!player.IsHuman()) return {};
    // Unknown progress counts as the default here, so that the settlement can run; the totals that
    // come of it are cleared again below, while the rewards stay.
    const PlayerProgress before = player.Progress.value_or(PlayerProgress());
    Game::Economy::Account account{player.Id, before.Level, before.Experience};
    account.Animals[player.Animal.id] = player.Animal;
    account.Grant(Game::ItemKinds::GetAnimalExperienceProductId(player.Animal.id), before.AnimalExperience);
    account.Grant(Game::Items::AnimalExperienceDoubler, before.AnimalExperienceDoublers);

    outcome.FinishTimes = _times[_match.MapId];
    Statistics statistics{Game::Economy::SettleRace(account, outcome, {})};
    if (!player.Progress) {
        statistics.Player.clear_playerlevelpatch();
        statistics.Player.clear_playerexperiencepatch();
        statistics.Player.clear_animalexperiencestate();
    }
    return statistics;
}

SingleRace::SingleRace(const Setup& setup, const Qelm::QelmConfig& config)
    : RaceServer(AtTheMatchsAddress(setup, setup.Match), config) {
    // A copy, as the setup is const. Both Open and the ledger get it with the hashes in place of
    // the tokens.
    MatchFile match = setup.Match;
    for (MatchFile::Player& player : match.Players) {
        if (player.IsHuman()) player.Token = HashSecret(player.Token);
    }
    _match = Open(match, std::make_unique<MatchFileLedger>(match, setup.FinishTimes), TimeSpan::MaxValue);
}

}  // namespace Vantrell::StandIn
