// The player's own animal away from the podium: beside the gains, in duos with the partner's, or large and alone.
#include "avatars/presenter/ui_animal.h"
#include "foundation/log.h"
#include "model/match/game_session_data.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "ui/results/post_game.h"
#include "ui/results/race_figures.h"

namespace Vantrell::Game {

struct SummaryAvatar {
    // Activates the container before the animal is shown in it. The marks are switched either way,
    // so a partner's slot has them turned off even if they were authored as active.
    void Show(const Results::Result& racer) const {
        Container->SetActive(true);
        Animal->Show(racer.Player.Outfit);
        for (const auto& mark : EnableIfSelf) Utils::Extensions::SafeSetActive(mark, racer.IsLocalPlayer());
    }

    Ref<UIAnimal> Animal;
    Ref<SceneObject> Container;  // inactive at first
    std::vector<Ref<SceneObject>> EnableIfSelf;

    static constexpr auto Fields() {
        return FieldList(Field<&SummaryAvatar::Animal>(), Field<&SummaryAvatar::Container>(),
                         Field<&SummaryAvatar::EnableIfSelf>());
    }
};

class SummaryAvatarContainer final : public Component {
public:
    static const ObjectType<SummaryAvatarContainer> Type;

private:
    void OnStart() override {
        const Results* results = PostGame::GetResults();
        // After a custom race it stands large on the stage.
        if (!results || Storage::GameSessionData->GetGameMode() == Qelm::GameMode::CustomGame) return;
        const Results::Result* own = results->GetLocalPlayerResult();
        // In duos the whole team is shown, the player included, and the solo slot stays untouched;
        // otherwise it is the other way round.
        if (own) return Results::IsDuosGame() ? DoTeam(*results) : _soloSlot.Show(*own);
        // A missing player is logged only when there is progression, which speaks for a race they
        // took part in. Either way no slot is filled.
        if (results->Progression) Core::Log::Loggers::Engine.Error("Player was not included in the results?");
    }

    void DoTeam(const Results& results) {
        std::vector<Results::Result> team = SortedByName(results.GetLocalPlayerTeam());
        // Moves the local player to the front, and so into the first slot, while the others keep
        // their order by name. For Ann, Bob and the player Cleo it gives Cleo, Ann, Bob.
        std::stable_partition(team.begin(), team.end(), std::mem_fn(&Results::Result::IsLocalPlayer));
        // Bounded by both sizes: members beyond the slots are left out, and slots beyond the
        // members stay inactive as authored.
        for (size_t index = 0; index < std::min(team.size(), _teamSlots.size()); ++index)
            _teamSlots[index].Show(team[index]);
    }

    SummaryAvatar _soloSlot;
    std::vector<SummaryAvatar> _teamSlots;
};

const ObjectType<SummaryAvatarContainer> SummaryAvatarContainer::Type{
    "SummaryAvatarContainer",
    Field<&SummaryAvatarContainer::_soloSlot>(),
    Field<&SummaryAvatarContainer::_teamSlots>(),
};

// Beside a UIAnimal, on the results or on a screen above them. Without a result of the player's it hides its object.
class SelfPlacementRenderer final : public Component {
public:
    static const ObjectType<SelfPlacementRenderer> Type;

private:
    // Both the results and the player's own entry may be absent, and either case hides the object
    // before its UIAnimal is touched.
    void OnStart() override {
        const Results* results = PostGame::GetResults();
        const Results::Result* own = results ? results->GetLocalPlayerResult() : nullptr;
        if (!own) return GetObject()->SetActive(false);
        auto* animal = GetComponent<UIAnimal>();
        // Idle animations are allowed only without cheering, since the win animation is to play
        // instead.
        animal->GetAvatarRenderHelper().UpdateCharacter(own->Player.Outfit, /*allowIdleAnimations=*/!_cheers);
        // The animation is the one from the outfit worn in the race, not from what is selected
        // now.
        if (_cheers) StartRoutine(animal->PlayWinAnimationScheduled(own->Player.Outfit.WinAnimation()));
    }

    bool _cheers = false;
};

const ObjectType<SelfPlacementRenderer> SelfPlacementRenderer::Type{"SelfPlacementRenderer",
                                                                    Field<&SelfPlacementRenderer::_cheers>()};

}  // namespace Vantrell::Game
