// The statistics after a race, on their way into the player's model.
#include "model/match/race_rewards.h"

#include "fuzz/target.h"
#include "model/items/animals.h"
#include "model/match/game_session_data.h"
#include "model/season/battle_pass_state.h"
#include "model/store/store_configuration.h"
#include "net/gameserver/messages.h"
#include "standin/local_race.h"
#include "support/fresh_model.h"

namespace Vantrell::Fuzz {

namespace {

using namespace Game;
using Qelm::Network::GameServerMessage;

FreshModel& ModelWithShippedFiles() {
    static FreshModel model;
    static const Use<DataFiles> shipped(DataFiles::Default());
    return model;
}

// One for each product of the catalogue.
std::vector<Bytes> Samples() {
    ModelWithShippedFiles();
    const auto setup = StandIn::ShippedMatch();
    GameServerMessage message;
    auto& stats = *message.mutable_postgameplayerstatsmessage();
    stats = StandIn::MatchFileLedger(setup.Match, setup.FinishTimes).Settle(0, {.AnimalId = 1000})->Player;
    stats.mutable_animalrankpatch()->set_rankdiff(1);
    stats.mutable_pawtokenstate()->set_timer(1'700'000'000'000);
    stats.mutable_battlepasspatch()->set_progressionproduct(100);
    stats.add_questprogressionpatches()->set_progressiondelta(1);
    message.mutable_postgameteamstatsmessage()->mutable_medalspatch()->set_medalsproduct(3);
    for (int player = 0; player < 2; ++player) message.mutable_lobbystate()->add_players();
    auto& item = *stats.add_itemsrewards()->add_items();
    item.set_amount(300);

    std::vector<Bytes> samples;
    for (const auto& [id, product] : Config::Store().All) {
        item.set_itemid(id);
        samples.push_back(Qelm::Network::ToBytes(message));
    }
    return samples;
}

void Apply(ByteView input) {
    GameServerMessage message;
    if (!message.ParseFromArray(input.data(), static_cast<int>(input.size()))) return;
    ModelWithShippedFiles().Preferences.DeleteAll();
    Storage::Clear();
    Storage::Animals->Set(1000, {Qelm::AnimalState()});
    const auto quest = std::make_shared<Qelm::BpQuestEntry>();
    quest->quests.resize(1);
    Storage::BattlePass->Quests.Add({quest, {}});

    GameSessionData& race = *Storage::GameSessionData;
    race.PlayerResultProgression = message.postgameplayerstatsmessage();
    race.TeamResultProgression = message.postgameteamstatsmessage();
    race.LobbyState = message.lobbystate();
    race.Playing2V2AsPremadeTeam = true;
    ApplyRaceRewards();
}

const bool rewards = Register("rewards", {Samples, Apply});

}  // namespace

}  // namespace Vantrell::Fuzz
