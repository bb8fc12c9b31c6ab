#include "app/online/answers/ranking_reset.h"

#include "app/online/menu_news.h"
#include "foundation/time/clock.h"
#include "foundation/within_int.h"
#include "model/account/player_account.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/items/animals.h"
#include "model/preference.h"
#include "model/storage.h"
#include "platform/frame/world_state.h"

namespace Vantrell::Game {

namespace {

struct QueuedReset {
    std::string playerId;
};

std::string KeyOfUnseen() { return "unseenRankingReset " + Storage::Account->PlayerId(); }
int64_t SecondsNow() { return UnixNow() / 1000; }

void Show() {
    InWorld<QueuedReset>() = {};
    if (!Current<Preferences>().HasKey(KeyOfUnseen())) return;
    auto news = ReadPreference<ClampAnimalProgressionResponse>(KeyOfUnseen());
    news.TimeUntilNextCycle = std::max<int64_t>(0, news.TimeUntilNextCycle - SecondsNow());
    Storage::Animals->ClampTrophies();
    AnswerEvents::OnRankingReset.Raise(DescribeRankingReset(news));
}

}  // namespace

RankingResetData DescribeRankingReset(const ClampAnimalProgressionResponse& news) {
    RankingResetData reset{.ResetTrophiesAnimals = news.ResetTrophiesAnimals,
                           .DuosResetTeams = news.DuosResetTeams,
                           .TimeUntilNextCycle = news.TimeUntilNextCycle};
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

void RememberRankingReset(ClampAnimalProgressionResponse news) {
    news.TimeUntilNextCycle += SecondsNow();  // it may be seen much later
    WritePreference(KeyOfUnseen(), news);
}

void CountRankingResetAsSeen() { Current<Preferences>().DeleteKey(KeyOfUnseen()); }

void TellOfRankingReset() {
    std::string& queuedFor = InWorld<QueuedReset>().playerId;
    const std::string& playerId = Storage::Account->PlayerId();
    if (queuedFor == playerId || !Current<Preferences>().HasKey(KeyOfUnseen())) return;
    queuedFor = playerId;
    TellAtMenu(Show);
}

}  // namespace Vantrell::Game
