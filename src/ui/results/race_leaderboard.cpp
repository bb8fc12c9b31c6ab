// The times of a race, one row for each racer or each team, and below them what is usual on this track.
#include "platform/canvas/canvas_group.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "platform/text/text.h"
#include "ui/results/post_game.h"
#include "ui/results/race_figures.h"

namespace Vantrell::Game {

// One row. RaceLeaderboard clones it from a template and fills it by a single call of Set, for one
// racer or for a whole team.
class RaceLeaderboardElement final : public Component {
public:
    static const ObjectType<RaceLeaderboardElement> Type;

    void Set(int placement, const std::vector<Results::Result>& racers, float otherPlayerAlpha) {
        std::string names;
        // Two racers become "A & B"; the separator is left out before the first.
        for (const Results::Result& racer : racers) names += (names.empty() ? "" : " & ") + racer.Player.Username;
        _placement->SetText(Format("{0}.", placement));
        _name->SetText(names);
        _time->SetText(FormatFrameToTime(Results::GetTimeFrame(racers)));

        const bool isOwn = std::ranges::any_of(racers, &Results::Result::IsLocalPlayer);
        // The row fades as a whole, and only where it has a group. A team's row counts as the
        // player's own if either member is local.
        if (auto* group = GetComponent<CanvasGroup>()) group->SetAlpha(isOwn ? 1 : otherPlayerAlpha);
        Utils::Extensions::SafeSetActive(_ownMark, isOwn);
    }

private:
    Ref<Text> _name, _placement, _time;
    Ref<SceneObject> _ownMark;
};

const ObjectType<RaceLeaderboardElement> RaceLeaderboardElement::Type{
    "RaceLeaderboardElement",
    Required<&RaceLeaderboardElement::_name>(),
    Required<&RaceLeaderboardElement::_placement>(),
    Required<&RaceLeaderboardElement::_time>(),
    Field<&RaceLeaderboardElement::_ownMark>(),
};

// Builds its rows and the usual times once, in OnStart; after that OnTogglePercentiles only
// switches between objects that already exist. It relies on _otherRows, which AddRow fills, to
// know what to hide.
class RaceLeaderboard final : public Component {
public:
    static const ObjectType<RaceLeaderboard> Type;

    // The usual times take the place of the rivals', so that what lies below the board keeps its room.
    void OnTogglePercentiles() {
        // The object's own active flag is the only record of the state, so a second call undoes
        // the first.
        const bool isUnfolded = !_percentiles->IsActiveSelf();
        _percentiles->SetActive(isUnfolded);
        for (SceneObject* row : _otherRows) row->SetActive(!isUnfolded);
        _arrowExpandIcon->SetSprite(isUnfolded ? _expandClose : _expandDown);
    }

private:
    void OnStart() override {
        const Results* results = PostGame::GetResults();
        if (!results) return;
        ShowRows(*results);
        // A race may have no progression; default times then stand in, and IsInvalid decides
        // whether the button appears.
        ShowPercentiles(results->Progression ? results->Progression->Percentiles : ProgressionStats::PercentileInfo());
    }

    // Duos that nobody has won are listed racer by racer.
    void ShowRows(const Results& results) {
        // Any other mode gives nullopt and falls through to the list of single racers.
        if (const auto winners = Results::IsDuosGame() ? results.GetWinningTeamId() : std::nullopt) {
            AddRow(1, results.GetTeam(*winners));
            AddRow(2, results.GetTeam(1 - *winners));
            return;
        }
        // Rows come in the order of the results; the placement is only printed, and nothing is
        // sorted by it here.
        for (const Results::Result& racer : results) AddRow(racer.Placement, {racer});
    }

    void AddRow(int placement, const std::vector<Results::Result>& racers) {
        // Without racers there is no row; none_of below would be true for them and list the row
        // among the others.
        if (racers.empty()) return;
        auto* row = _placementTemplate->Clone(_holder)->GetComponent<RaceLeaderboardElement>();
        row->Set(placement, racers, _otherPlayerAlpha);
        if (std::ranges::none_of(racers, &Results::Result::IsLocalPlayer)) _otherRows.emplace_back(row->GetObject());
    }

    void ShowPercentiles(const ProgressionStats::PercentileInfo& times) {
        _expandButton->SetActive(!times.IsInvalid());
        _percentileAverage->SetText(MillisToTime(times.AverageMillis));
        for (const auto& [label, millis] : {std::pair{_percentileTop1, times.Top1PercentileMillis},
                                            std::pair{_percentileTop10, times.Top10PercentileMillis}}) {
            label->SetText(MillisToTime(millis));
            // Switches the parent, so that whatever stands around the label disappears with it
            // when there is no time.
            label->GetObject()->GetParent()->SetActive(millis > 0);
        }
    }

    Ref<SceneObject> _placementTemplate, _holder;
    float _otherPlayerAlpha = 0.75f;
    Ref<SceneObject> _percentiles, _expandButton;  // the first is inactive until the second is pressed
    Ref<Text> _percentileAverage, _percentileTop1, _percentileTop10;
    Ref<Image> _arrowExpandIcon;
    Ref<Sprite> _expandDown, _expandClose;

    // Filled by AddRow while the board is built, and read again at each toggle.
    std::vector<Ref<SceneObject>> _otherRows;  // without the local player
};

const ObjectType<RaceLeaderboard> RaceLeaderboard::Type{
    "RaceLeaderboard",
    Required<&RaceLeaderboard::_placementTemplate>(),
    Required<&RaceLeaderboard::_holder>(),
    Field<&RaceLeaderboard::_otherPlayerAlpha>(),
    Required<&RaceLeaderboard::_percentiles>(),
    Required<&RaceLeaderboard::_expandButton>(),
    Required<&RaceLeaderboard::_percentileAverage>(),
    Required<&RaceLeaderboard::_percentileTop1>(),
    Required<&RaceLeaderboard::_percentileTop10>(),
    Required<&RaceLeaderboard::_arrowExpandIcon>(),
    Required<&RaceLeaderboard::_expandDown>(),
    Required<&RaceLeaderboard::_expandClose>(),
    Operation<&RaceLeaderboard::OnTogglePercentiles>(),
};

}  // namespace Vantrell::Game
