// What the top of the results says of the player's race: the place, or in duos whether the team has won.
#include "foundation/text/ordinals.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "ui/results/post_game.h"

namespace Vantrell::Game {

namespace {

// Duos with fewer than four racers, or without the local player, have none; the place is told instead.
bool HasTeamVerdict(const Results& results) {
    return Results::IsDuosGame() && results.GetLocalPlayerResult() && results.GetWinningTeamId();
}

}  // namespace

class WinLossPlacementBanner final : public Component {
public:
    static const ObjectType<WinLossPlacementBanner> Type;

private:
    void OnStart() override {
        const Results* results = PostGame::GetResults();
        if (!results || !HasTeamVerdict(*results)) return GetObject()->SetActive(false);
        const bool hasWon = results->GetLocalPlayerTeamId() == results->GetWinningTeamId();
        _winBanner->SetActive(hasWon);
        _loseBanner->SetActive(!hasWon);
    }

    Ref<SceneObject> _winBanner, _loseBanner;
};

const ObjectType<WinLossPlacementBanner> WinLossPlacementBanner::Type{
    "WinLossPlacementBanner",
    Required<&WinLossPlacementBanner::_winBanner>(),
    Required<&WinLossPlacementBanner::_loseBanner>(),
};

// Its children are the banners: the first for no place, then one for each; the last serves all later ones too.
class SimplePlacementBanner final : public Component {
public:
    static const ObjectType<SimplePlacementBanner> Type;

private:
    void OnStart() override {
        const Results* results = PostGame::GetResults();
        if (!results || HasTeamVerdict(*results)) return GetObject()->SetActive(false);
        const Results::Result* own = results->GetLocalPlayerResult();
        const int shown = std::min(own ? std::max(own->Placement, 0) : 0, GetObject()->GetChildCount() - 1);
        for (SceneObject* banner : GetObject()->GetChildren()) banner->SetActive(banner->GetSiblingIndex() == shown);
    }
};

const ObjectType<SimplePlacementBanner> SimplePlacementBanner::Type{"SimplePlacementBanner"};

// Has the label on its object tell the player's place, or both places of the team.
class PlacementText final : public Component {
public:
    static const ObjectType<PlacementText> Type;

private:
    void OnCreate() override {
        const Results* results = PostGame::GetResults();
        if (results && results->GetLocalPlayerResult()) UpdateText(*GetComponent<LocalizedText>(), *results);
    }

    static void UpdateText(LocalizedText& label, const Results& results) {
        const auto setPlace = [&](const std::string& whose, int placement) {
            label.SetParameter("PLACEMENT" + whose, placement);
            label.SetParameter("SUFFIX" + whose, std::string(Utils::StringUtils::GetSuffixTerm(placement)));
        };
        const std::vector<Results::Result> team = results.GetLocalPlayerTeam();
        if (Results::IsDuosGame() && team.size() > 1) {
            label.SetTerm("POST_GAME/PLACEMENT_DUOS");
            setPlace("_PLAYER1", team[0].Placement);
            setPlace("_PLAYER2", team[1].Placement);
        } else {
            label.SetTerm("POST_GAME/PLACEMENT_DASH");
            setPlace("", results.GetLocalPlayerResult()->Placement);
        }
    }
};

const ObjectType<PlacementText> PlacementText::Type{"PlacementText"};

}  // namespace Vantrell::Game
