// Stands the racers on the podium of their mode: by place, or in duos the winning pair beside the losing one.
#include "foundation/log.h"
#include "model/match/game_session_data.h"
#include "model/match/teams_state.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/results/podium/player_container.h"
#include "ui/results/post_game.h"
#include "ui/results/race_figures.h"

namespace Vantrell::Game {

// Does its work once, in OnStart: the mode picks one of four containers, and the racers are then
// handed to the slots that belong to it. Without results nothing is switched on.
class PlayersContainer final : public Component {
public:
    static const ObjectType<PlayersContainer> Type;

private:
    using Slots = std::vector<Ref<PlayerContainer>>;
    using Racers = std::vector<Results::Result>;
    // The slots of the teams lie in one flat list, pair after pair: 0 and 1 for the winners, 2 and
    // 3 for the losers.
    static constexpr size_t PairSize = 2;

    void OnStart() override {
        const Results* results = PostGame::GetResults();
        if (!results) return;
        using enum Qelm::GameMode;
        const Qelm::GameMode mode = Storage::GameSessionData->GetGameMode();
        const std::optional<int> winners = results->GetWinningTeamId();

        if (mode == CustomGame) {
            _customContainer->SetActive(true);
            DoRivals(*results);
        } else if (mode == TwoVsTwo && winners) {
            _teamContainer->SetActive(true);
            Populate(0, SortedByName(results->GetTeam(*winners)), *results);
            // The team ids are 0 and 1, so subtracting from 1 gives the other one: 1 - 0 = 1 and 1
            // - 1 = 0.
            Populate(1, SortedByName(results->GetTeam(1 - *winners)), *results);
        } else if (mode == Elites) {
            _elitesContainer->SetActive(true);
            DoPlaces(_elitesSlots, *results);
        } else {  // also duos that nobody has won
            _dashContainer->SetActive(true);
            DoPlaces(_dashSlots, *results);
        }
    }

    // Placements count from 1 and slots from 0, so placement 3 stands in slots[2]. A placement
    // with no slot, or below 1, is logged and left out while the others still get theirs. Should
    // two racers share a placement, the later one takes over the slot.
    static void DoPlaces(const Slots& slots, const Results& results) {
        for (const Results::Result& racer : results) {
            if (racer.Placement < 1) {
                Core::Log::Loggers::Scene.Error(
                    "Hey, index was less than zero, did we switch to zero-based indexing here?");
            } else if (racer.Placement > std::ssize(slots) || !slots[racer.Placement - 1]) {
                Core::Log::Loggers::Scene.Warn("Empty slot for placement index: {0}", racer.Placement);
            } else {
                PlayerContainer& slot = *slots[racer.Placement - 1];
                slot.Set(racer, racer.Placement == 1, racer.Placement == 1);
                auto* plate = slot.GetObject()->GetComponentInChildren<ElitesNameplate>();
                if (plate) plate->SetMarks(racer.Player.Marks);
            }
        }
        // Has to come after the loop, as it tells the taken slots by their being active, which Set
        // brings about.
        CloseRanks(slots);
    }

    // They stand behind the player's own animal, which the container shows by itself.
    void DoRivals(const Results& results) {
        // Slots are filled in the order of the results and not by placement. Rivals beyond the
        // last slot aren't shown, and spare slots stay as they were.
        auto place = _customRivals.begin();
        for (const Results::Result& racer : results) {
            if (!racer.IsLocalPlayer() && place != _customRivals.end())
                (*place++)->Set(racer, racer.Placement == 1, /*playPodiumVfx=*/false);
        }
    }

    // After a race of fewer than four, the steps that stay empty go and the others move to the middle.
    static void CloseRanks(const Slots& slots) {
        std::vector<Transform*> taken;
        for (const Ref<PlayerContainer>& slot : slots) {
            if (!slot) continue;
            SceneObject* step = slot->GetObject()->GetParent();
            if (slot->GetObject()->IsActiveSelf()) {
                taken.push_back(&step->GetTransform());
            } else {
                step->SetActive(false);
            }
        }
        // minmax needs at least one element.
        if (taken.empty()) return;
        const auto place = [](const Transform* step) { return step->GetAnchoredPosition().X; };
        const auto [left, right] = std::ranges::minmax(taken, {}, place);
        // Only the outermost steps count. With steps at -200 and 0 left over, middle is -100 and
        // they move to -100 and 100, keeping their distance.
        const float middle = (place(left) + place(right)) / 2;
        for (Transform* step : taken) step->SetAnchoredPosition(step->GetAnchoredPosition() - Vector3(middle, 0));
    }

    // The winners are pair 0.
    void Populate(size_t pair, const Racers& team, const Results& results) {
        const bool victor = pair == 0;
        const size_t withEffect = GetFastestPlayerWithPodiumVfxIndex(team);
        // A team may be smaller than a pair, even empty; then its other slots stay unset and it
        // gets no common nameplate.
        for (size_t index = 0; index < std::min(team.size(), PairSize); ++index)
            _teamSlots.at(pair * PairSize + index)->Set(team[index], victor, victor && index == withEffect);
        if (team.size() == PairSize) SetNameplate(*_teamNameplates.at(pair), team, results);
    }

    static size_t GetFastestPlayerWithPodiumVfxIndex(const Racers& team) {
        // False sorts before true, so whoever has an effect goes first and the frame only decides
        // between equals: no effect at frame 900 loses to an effect at frame 950. If nobody has
        // one, the fastest is picked. For an empty team the result is 0, which the loop in
        // Populate never reaches.
        const auto key = [](const Results::Result& racer) {
            return std::pair(racer.Player.Outfit.PodiumEffect() == 0, racer.Frame);
        };
        return std::ranges::min_element(team, {}, key) - team.begin();
    }

    // With the standing before the race; the local team's record has this one in it already.
    static void SetNameplate(TeamNameplate& plate, const Racers& team, const Results& results) {
        const TeamNameplate::Member members[] = {{team[0].Player.PlayerId, team[0].Player.Username},
                                                 {team[1].Player.PlayerId, team[1].Player.Username}};
        plate.GetObject()->SetActive(true);
        const Team* record = Storage::Teams->GetTeam({members[0].PlayerId, members[1].PlayerId});
        if (!record) return plate.SetWithoutProgression(members, results);

        // Only the local team's gain is known here. If it has 120 medals and 8 of them come from
        // this race, the plate shows 112; for another team gain keeps its defaults.
        const bool hasGained = PostGame::HasTeamResult() && std::ranges::any_of(team, &Results::Result::IsLocalPlayer);
        ProgressionStats::MedalProgression gain;
        if (hasGained) gain = results.Progression->Medals.value_or(gain);
        plate.Set(AmountBefore(record->Rank, gain.RankDiff), AmountBefore(record->Medals, gain.TotalMedalsEarned),
                  members, results);
    }

    // All are inactive at first. A custom game has no podium.
    Ref<SceneObject> _dashContainer, _teamContainer, _elitesContainer, _customContainer;
    // _dashSlots and _elitesSlots are indexed by placement - 1, while _customRivals are filled in
    // order.
    Slots _dashSlots, _teamSlots, _elitesSlots, _customRivals;
    std::vector<Ref<TeamNameplate>> _teamNameplates;
};

const ObjectType<PlayersContainer> PlayersContainer::Type{
    "PlayersContainer",
    Required<&PlayersContainer::_dashContainer>(),
    Required<&PlayersContainer::_teamContainer>(),
    Required<&PlayersContainer::_elitesContainer>(),
    Required<&PlayersContainer::_customContainer>(),
    Field<&PlayersContainer::_dashSlots>(),
    Field<&PlayersContainer::_teamSlots>(),
    Field<&PlayersContainer::_elitesSlots>(),
    Field<&PlayersContainer::_customRivals>(),
    Field<&PlayersContainer::_teamNameplates>(),
};

}  // namespace Vantrell::Game
