/*
 * Turns the server's news of a reset into totals and compensations, and has the main menu tell the
 * player. TellOfRankingReset first drops news with nothing to tell, or news that is on screen or
 * already answered. What remains runs at the menu, where the trophies are clamped and the screens
 * hear of it through an event. CountRankingResetAsSeen then answers for the cycle told last, so it
 * belongs after the telling.
 */
#include "app/online/answers/ranking_reset.h"

#include "app/online/menu_news.h"
#include "app/online/player_choices.h"
#include "app/screens/scene_manager.h"
#include "foundation/log.h"
#include "foundation/within_int.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/items/animals.h"
#include "model/items/item_kinds.h"
#include "model/messages/leagues.h"
#include "model/storage.h"
#include "model/store/reward_map.h"
#include "platform/frame/world_state.h"

namespace Vantrell::Game {

namespace {

struct ToldReset {
    int cycle = 0;
};

RankingResetData Describe(const ClampAnimalProgressionResponse& news) {
    RankingResetData reset{.ResetTrophiesAnimals = news.ResetTrophiesAnimals,
                           .DuosResetTeams = news.DuosResetTeams,
                           .TimeUntilNextCycle = news.TimeUntilNextCycle};
    // The compensations below are worked out from the totals, not for one animal or team at a
    // time, so both loops come first. Animals that add 40 and 25 give one compensation for 65.
    for (const auto& [animalId, added] : news.ResetTrophiesAnimals)
        reset.NewLegendaryTrophies = SumWithinInt(reset.NewLegendaryTrophies, added);
    for (const DuosResetCompensation& team : news.DuosResetTeams)
        reset.NewLegendaryMedals = SumWithinInt(reset.NewLegendaryMedals, team.newLegendaryMedals);
    const AwardConfiguration& awards = Config::Awards();
    reset.TrophyCompensation =
        awards.CalculatePawtokenCompensation(reset.NewLegendaryTrophies, awards.TrophiesResetCompensation);
    reset.MedalCompensation =
        awards.CalculatePawtokenCompensation(reset.NewLegendaryMedals, awards.MedalsResetCompensation);
    return reset;
}

void Report(const RankingResetData& reset) {
    const int trophies = reset.NewLegendaryTrophies, medals = reset.NewLegendaryMedals;
    LogCurrencyEarn(Items::PawTokens, trophies, "Cycle Reset", "Trophy Reset");
    LogCurrencyEarn(Items::PawTokens, medals, "Cycle Reset", "Medal Reset");
    Core::Log::Loggers::System.Info("Cycle reset, added {0} legendary trophies.", trophies);
    Core::Log::Loggers::System.Info("Cycle reset, added {0} legendary medals.", medals);
}

}  // namespace

void TellOfRankingReset(const ClampAnimalProgressionResponse& news) {
    const RankingResetData reset = Describe(news);
    // One total above zero is enough to tell of both.
    if (reset.NewLegendaryTrophies <= 0 && reset.NewLegendaryMedals <= 0) return;
    if (SceneManager::IsSceneLoaded(Scene::RankReset)) return;
    if (IsChoiceUnanswered(KnowsRankingResetRequest{news.Cycle})) return;  // the server only hasn't heard of it yet
    TellAtMenu(Format("reset {0}", news.Cycle), [reset, cycle = news.Cycle] {
        // CountRankingResetAsSeen reads the cycle from here, so it is set before the event lets a
        // screen react.
        InWorld<ToldReset>().cycle = cycle;
        Report(reset);
        Storage::Animals->ClampTrophies();
        AnswerEvents::OnRankingReset.Raise(reset);
    });
}

void CountRankingResetAsSeen() { SendChoice(KnowsRankingResetRequest{InWorld<ToldReset>().cycle}); }

}  // namespace Vantrell::Game
