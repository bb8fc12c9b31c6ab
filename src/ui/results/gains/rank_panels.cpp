// The panels of what a race is run for: an animal's trophies, a team's medals, or points among the Elites.
#include <climits>

#include "avatars/players/bars/trophy_bar.h"
#include "foundation/log.h"
#include "foundation/within_int.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/items/item_kinds.h"
#include "model/season/game_mode_storage.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "simulation/player_data/item_terms.h"
#include "ui/results/gains/stats_panel.h"
#include "ui/results/post_game.h"
#include "ui/results/race_figures.h"
#include "ui/results/ranks/rank_rewards.h"
#include "widgets/labels/player_words.h"

namespace Vantrell::Game {

namespace {

// Coins and gems fly from the bar to their counters. Anything else is worth a popup.
bool NeedsPopup(const TrophyGain& gain) {
    // Both parts must hold. Going from rank 3 to 4 with coins alone opens nothing, nor does a rank
    // without rewards, as any_of is false for an empty list; one further kind of item among them
    // is enough.
    return gain.RankTo > gain.RankFrom && std::ranges::any_of(gain.Rewards, [](const auto& reward) {
               return reward.first != Items::Coins && reward.first != Items::Gems;
           });
}

}  // namespace

class TrophyStats final : public StatsPanel {
public:
    static const ObjectType<TrophyStats> Type;

private:
    // The counterpart of ElitesPointsStats: for a given mode just one of the two panels stays.
    bool IsShownIn(Qelm::GameMode mode) const override { return mode != Qelm::GameMode::Elites; }
    const PostRaceBar* GetBar() const override { return _trophyBar; }

    void Show(const ProgressionStats& gains) override {
        const auto& trophies = gains.Trophies;
        SetQuantity(_deltaValue, trophies.TotalTrophiesEarned);
        // Given by position, so the order has to match Sources: placement, best time, finished.
        SetSources({trophies.Placement, trophies.BestTime, trophies.Finished});
        const TrophyGain gain = Describe(trophies);
        // The old standing is set right away, so that the bar doesn't show anything else when it
        // is revealed; the way to the new one is left to DoTrophyBar.
        _trophyBar->SetStanding(gain.RankFrom, gain.TrophiesFrom);
        WhenRevealed(*_trophyBar, "TrophiesPanelPostGame", [=, this] { DoTrophyBar(gain); });
    }

    // The bar never shows a rank being lost.
    static TrophyGain Describe(const ProgressionStats::TrophyProgression& trophies) {
        // The race result is preferred, as its player data is treated as the standing before the
        // race. Without it the current animal in the storage stands in, whose trophies are taken
        // to include the gain already.
        const Results::Result* own = PostGame::GetResults()->GetLocalPlayerResult();
        const Qelm::AnimalState& animal = own ? own->Player.Outfit : Storage::Animals->GetCurrent();
        const int earned = trophies.TotalTrophiesEarned;
        // With 480 trophies in the result and 30 earned, the bar goes from 480 to 510. Without a
        // result, the 510 in the storage is worked back to 480.
        const int before = own ? own->Player.Trophies : AmountBefore(animal.trophies, earned);
        const int after = SumWithinInt(before, earned);
        // Ranks begin at 1 here, so a 0 from either source is raised.
        const int rank = std::max(own ? own->Player.Rank : animal.rank, 1);
        // The rank reached is computed from the trophies but never falls below the starting one.
        // After a loss TrophiesTo may be lower than TrophiesFrom while both ranks stay equal, and
        // NeedsPopup then says no.
        return {.RankFrom = rank,
                .RankTo = std::max(GameConfiguration::GetRankFromTrophies(after), rank),
                .TrophiesFrom = before,
                .TrophiesTo = after,
                .Rewards = trophies.RankUpRewards,
                .FirstTimeReachedElitesWithAnAnimal = trophies.FirstTimeEliteRankUp,
                .AnimalName = NameTermOf(animal.id)};
    }

    // Called once the bar is visible. The gain is copied into the callback, which runs when the
    // bar's sequence is through, long after the argument may be gone.
    void DoTrophyBar(const TrophyGain& gain) {
        _trophyBar->DoSequence(gain, [=, this] {
            if (!NeedsPopup(gain)) return;
            // Raised before the popup is loaded, so that listeners can react ahead of it.
            _onRankRewards.Raise();
            AnimalRankedUp::Load(gain.RankFrom, gain.RankTo, gain.Rewards);
        });
    }

    Ref<PlayerTrophyBar> _trophyBar;
    AuthoredEvent<> _onRankRewards;  // their popup is about to open
};

const ObjectType<TrophyStats> TrophyStats::Type{"TrophyStats", StatsPanel::Type, Required<&TrophyStats::_trophyBar>(),
                                                Field<&TrophyStats::_onRankRewards>()};

// Medals are only for two who came together; the others are told so.
class MedalStats final : public StatsPanel {
public:
    static const ObjectType<MedalStats> Type;

private:
    bool IsShownIn(Qelm::GameMode mode) const override { return mode == Qelm::GameMode::TwoVsTwo; }
    const PostRaceBar* GetBar() const override { return _medalBar; }

    void Show(const ProgressionStats& gains) override {
        // Both are needed: a team result, and medals in the progression, which are optional. In
        // this mode the panel stays in place without them and shows the locked content instead.
        const bool hasMedals = PostGame::HasTeamResult() && gains.Medals;
        for (const auto& content : _mainContent) content->SetActive(hasMedals);
        _lockedInfoContent->SetActive(!hasMedals);
        // From here on the medals are dereferenced, so this return has to come first.
        if (!hasMedals) return;

        // A copy, because the callback below captures it and runs later.
        const ProgressionStats::MedalProgression medals = *gains.Medals;
        UpdateTeamName(*PostGame::GetResults());
        SetQuantity(_deltaValue, medals.TotalMedalsEarned);
        SetSources({medals.PlacementMedals, medals.BestTimeMedals, medals.FinishedMedals});
        const TrophyGain gain = Describe(medals);
        _medalBar->SetStanding(gain.RankFrom, gain.TrophiesFrom);
        // The empty name means that no sound is played on reveal.
        WhenRevealed(*_medalBar, {}, [=, this] { DoMedalBar(gain, medals.RankUpRewardsLeft); });
    }

    void UpdateTeamName(const Results& results) {
        const std::vector<Results::Result> team = SortedByName(results.GetLocalPlayerTeam());
        if (team.empty())
            Core::Log::Loggers::Engine.Error("No local player result available to populate the team medals.");
        // With a single member there is no pair to name, so the label is hidden. An empty team has
        // only been logged above and ends up hidden too, with no parameters set.
        _teamName->GetObject()->SetActive(team.size() > 1);
        for (size_t index = 0; index < team.size(); ++index)
            _teamName->SetParameter(Format("PLAYER_{0}", index + 1), Verbatim(team[index].Player.Username));
    }

    // Unlike the trophies, the starting rank comes from a difference: rank 5 with a RankDiff of 2
    // starts at 3. No threshold is looked up, and the starting medals are given directly.
    static TrophyGain Describe(const ProgressionStats::MedalProgression& medals) {
        // At least 1, so that the clamps below have ordered bounds even if the configuration names
        // no ranks.
        const int highest = std::max(GameConfiguration::GetMaxRank(), 1);
        const int before = std::clamp(AmountBefore(medals.Rank, medals.RankDiff), 1, highest);
        return {.RankFrom = before,
                .RankTo = std::clamp(medals.Rank, before, highest),
                .TrophiesFrom = medals.PreviousMedals,
                .TrophiesTo = SumWithinInt(medals.PreviousMedals, medals.TotalMedalsEarned),
                .Rewards = medals.RankUpRewards};
    }

    // The same course as the trophies, but the popup is also told how many rewards are left.
    void DoMedalBar(const TrophyGain& gain, int rewardsLeft) {
        _medalBar->DoSequence(gain, [=, this] {
            if (!NeedsPopup(gain)) return;
            _onRankRewards.Raise();
            TeamRankedUp::Load(gain.RankFrom, gain.RankTo, gain.Rewards, rewardsLeft);
        });
    }

    Ref<TeamMedalBar> _medalBar;
    Ref<LocalizedText> _teamName;
    // Shown with medals; _lockedInfoContent takes their place otherwise.
    std::vector<Ref<SceneObject>> _mainContent;
    Ref<SceneObject> _lockedInfoContent;
    AuthoredEvent<> _onRankRewards;
};

const ObjectType<MedalStats> MedalStats::Type{
    "MedalStats",
    StatsPanel::Type,
    Required<&MedalStats::_medalBar>(),
    Required<&MedalStats::_teamName>(),
    Field<&MedalStats::_mainContent>(),
    Required<&MedalStats::_lockedInfoContent>(),
    Field<&MedalStats::_onRankRewards>(),
};

// Its bar only counts, and the summary doesn't wait for that.
class ElitesPointsStats final : public StatsPanel {
public:
    static const ObjectType<ElitesPointsStats> Type;

private:
    bool IsShownIn(Qelm::GameMode mode) const override { return mode == Qelm::GameMode::Elites; }

    void Show(const ProgressionStats& gains) override {
        const auto& points = gains.ElitesPoints;
        SetQuantity(_deltaValue, points.TotalElitesPointsEarned);
        SetSources(
            {points.ElitesPointsFromPlacement, points.ElitesPointsFromPercentile, points.ElitesPointsFromFinishRace});

        // The stored points are taken to include this race: with 340 stored and 40 earned, the
        // count starts at 300 and ends at 340.
        const int total = Storage::GameModeStorage->ElitesPlayerCycleState.ElitesPoints;
        // A single placeholder, so the text is the bare number without a maximum beside it.
        _trophyBar->SetTextFormat("{0}");
        _trophyBar->Initialize(0, INT_MAX, AmountBefore(total, points.TotalElitesPointsEarned), 0, 0);
        WhenRevealed(*_trophyBar, {}, [=, this] {
            // The wait and the fill are queued first and nothing moves until Begin.
            _trophyBar->QueueWait(_sequencing.Delay).QueueFillTextOnly(total).SetDuration(_sequencing.FillDuration);
            _trophyBar->Begin();
        });
    }

    Ref<LagProgressBar> _trophyBar;
    StageTimes _sequencing;
};

const ObjectType<ElitesPointsStats> ElitesPointsStats::Type{
    "ElitesPointsStats",
    StatsPanel::Type,
    Required<&ElitesPointsStats::_trophyBar>(),
    Field<&ElitesPointsStats::_sequencing>(),
};

}  // namespace Vantrell::Game
