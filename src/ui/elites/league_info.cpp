/*
 * Shows the league page of one mode and fills the Elites page with its numbers, a podium preview
 * and its tables of prizes. The mode arrives in LeagueInfoArguments; OnStart takes it out and
 * switches on the container that fits. The components further down don't know of the page: each
 * takes what it needs from Config or Storage in its own OnStart, and of these just the text
 * parameters are filled again later, when a new cycle is announced. The award configuration counts
 * places from 0, while the player reads them from 1.
 */
#include "ui/elites/league_info.h"

#include "avatars/presenter/ui_animal.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/items/item_kinds.h"
#include "model/season/game_mode_storage.h"
#include "model/storage.h"
#include "platform/objects/hierarchy.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "ui/leaderboards/elites_rewards.h"

namespace Vantrell::Game {

const ObjectType<LeagueInfo> LeagueInfo::Type{
    "LeagueInfo",
    BaseScene::Type,
    Required<&LeagueInfo::_dashContentContainer>(),
    Required<&LeagueInfo::_duosContentContainer>(),
    Required<&LeagueInfo::_elitesContentContainer>(),
};

void LeagueInfo::OnStart() {
    using enum Qelm::GameMode;
    // The exchange leaves default arguments behind, so a mode serves one opening only. Without it,
    // an opening that set no arguments of its own would show the previous mode instead of
    // QuickPlay.
    const Qelm::GameMode mode = std::exchange(InWorld<LeagueInfoArguments>(), {}).GameMode;
    _dashContentContainer->SetActive(mode == QuickPlay);
    _duosContentContainer->SetActive(mode == TwoVsTwo);
    _elitesContentContainer->SetActive(mode == Elites);
    if (mode == CustomGame) SceneManager::Unload(GetScene());  // it has no league, and so no page to close
}

class ElitesInfoButton final : public Component {
public:
    static const ObjectType<ElitesInfoButton> Type;
    void OnClick() { LeagueInfo::Load(Qelm::GameMode::Elites); }
};

const ObjectType<ElitesInfoButton> ElitesInfoButton::Type{"ElitesInfoButton", Operation<&ElitesInfoButton::OnClick>()};

// Beside a label: fills in whichever of the leagues' numbers its term asks for.
class LeagueParameters final : public Component {
public:
    static const ObjectType<LeagueParameters> Type;

private:
    void OnStart() override {
        // The season's number can change while the label is on show, so every new cycle fills the
        // whole set again.
        _newCycles = GameModeStorage::OnEliteNewCycle.Subscribe([this] { Fill(); });
        Fill();
    }

    // Gathers all the parameters whether or not this label's term mentions them, so that one
    // component serves any label of the page. The set is built from scratch and handed over in one
    // call, which leaves no mixture of old and new numbers.
    void Fill() {
        const AwardConfiguration::ElitesConfig& elites = Config::Awards().GameModes.ElitesConfig;
        // Null when the configuration yields no such rank; ELITETROPHIES then reads 0.
        const auto* eliteRank = GameConfiguration::GetEliteRank();
        const std::pair<const char*, int> numbers[] = {
            {"SEASON", Storage::GameModeStorage->ElitesCycleTimeData.ElitesCycleNumber},
            {"DAYS", elites.NumberOfPlayWindows},
            {"HOUR", elites.PlayWindowHours},
            {"TICKETSFIRSTDAY", elites.DayOneTicketReward},
            {"TICKETSNORMALDAY", elites.NormalTicketReward},
            {"ELITETROPHIES", eliteRank ? eliteRank->TrophiesRequired : 0},
            {"KEPTTROPHIES", Config::Game().MaxProgressionPerAnimalAfterReset},
            {"KEPTMEDALS", Config::Game().MaxProgressionPerTeamAfterReset},
        };
        TermParameters parameters;
        for (const auto& [name, number] : numbers) parameters.emplace_back(name, std::to_string(number));
        // The names follow the order of the list and begin at 1, because place is raised before it
        // is used. A list of 10, 8 and 6 gives NUMBER1 = 10, NUMBER2 = 8 and NUMBER3 = 6.
        int place = 0;
        for (const int points : GameConfiguration::GetElitesPointsForPlacementList())
            parameters.emplace_back("NUMBER" + std::to_string(++place), std::to_string(points));
        // The label has to sit on the same object as this component.
        GetComponent<LocalizedText>()->SetParameters(parameters);
    }

    Subscription _newCycles;
};

const ObjectType<LeagueParameters> LeagueParameters::Type{"LeagueParameters"};

// The player's animal as the champion's, with the podium effect that the world's first place wins.
class LeagueInfoPodiumPreview final : public Component {
public:
    static const ObjectType<LeagueInfoPodiumPreview> Type;

private:
    void OnStart() override {
        // The effect is put on a local AnimalState for the preview, and nothing here writes it
        // back to Storage.
        Qelm::AnimalState animal = Storage::Animals->GetCurrent();
        // Index 0 is the first place. If its prize holds no podium effect, the animal is shown
        // with whatever it already wears.
        for (const auto& [productId, quantity] :
             Config::Awards().GameModes.ElitesConfig.GetReward(ElitesLeagueType::Global, 0)) {
            if (ItemKinds::IsPodiumEffect(productId)) animal.SetOutfitItem(Qelm::OutfitIndex::PodiumEffect, productId);
        }
        _uiAnimal->Show(animal);
        // This call is given no animal of its own, so it has to follow Show.
        _uiAnimal->TryCreatePodiumEffect();
    }

    Ref<UIAnimal> _uiAnimal;
};

const ObjectType<LeagueInfoPodiumPreview> LeagueInfoPodiumPreview::Type{
    "LeagueInfoPodiumPreview", Required<&LeagueInfoPodiumPreview::_uiAnimal>()};

class LeagueInfoRewardsListElement final : public Component {
public:
    static const ObjectType<LeagueInfoRewardsListElement> Type;

    // Fills one row for a range of places, both ends included. A range of 0 to 0 reads "1", and
    // one of 3 to 9 reads "4 - 10".
    void Init(const AwardConfiguration::PositionRange& places, ElitesLeagueType league) {
        const int first = places.Min + 1, last = places.Max + 1;
        _positionText->SetText(first == last ? std::to_string(first) : Format("{0} - {1}", first, last));
        // Only a single place gets a colour of its own, and only while the list has one for it.
        // With three gradients, place 3 takes index 2, while place 4 and a range such as "1 - 3"
        // keep the look of the template.
        if (first == last && first >= 1 && first <= std::ssize(_placeGradients))
            _positionText->SetGradient(_placeGradients[first - 1]);
        // This wants the place counted from 0, hence Min and not first. The places of a range
        // share one prize, so the first of them can stand for all.
        _icons->ShowForIndex(places.Min, league);
    }

private:
    Ref<Text> _positionText;
    std::vector<Gradient> _placeGradients;  // gold, silver and bronze
    Ref<ElitesRewardIcons> _icons;
};

const ObjectType<LeagueInfoRewardsListElement> LeagueInfoRewardsListElement::Type{
    "LeagueInfoRewardsListElement",
    Required<&LeagueInfoRewardsListElement::_positionText>(),
    Field<&LeagueInfoRewardsListElement::_placeGradients>(),
    Required<&LeagueInfoRewardsListElement::_icons>(),
};

class LeagueInfoRewardsList final : public Component {
public:
    static const ObjectType<LeagueInfoRewardsList> Type;

private:
    void OnStart() override {
        // Rows that are already in the container go first, so that only configured prizes are
        // listed. The template has to be kept outside the container, or it would be among the
        // children destroyed here.
        Utils::Extensions::DestroyChildren(_listContainer->GetTransform());
        for (const auto& prize : Config::Awards().GameModes.ElitesConfig.GetRewardConfigs(_leagueType)) {
            SceneObject* row = _listElementTemplate->Clone(_listContainer);
            row->GetComponent<LeagueInfoRewardsListElement>()->Init(prize.PositionRange, _leagueType);
        }
    }

    Ref<SceneObject> _listContainer, _listElementTemplate;
    // Each table in the scene can name its own league; the same value picks the prizes and is
    // passed on to the rows' icons.
    ElitesLeagueType _leagueType = ElitesLeagueType::Division;
};

const ObjectType<LeagueInfoRewardsList> LeagueInfoRewardsList::Type{
    "LeagueInfoRewardsList",
    Required<&LeagueInfoRewardsList::_listContainer>(),
    Required<&LeagueInfoRewardsList::_listElementTemplate>(),
    Field<&LeagueInfoRewardsList::_leagueType>(),
};

}  // namespace Vantrell::Game
