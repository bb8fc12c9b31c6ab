// The screen that celebrates a new rank; the bars of the results open it with RankUpArguments. It shows the ladder of
// all ranks, or for the highest one pages of its own.
#include "app/audio/ui_sounds.h"
#include "app/screens/base_scene.h"
#include "model/config/game_configuration.h"
#include "platform/objects/object_fields.h"
#include "ui/results/pacing.h"
#include "ui/results/ranks/rank_emblem.h"
#include "ui/results/ranks/rank_rewards.h"
#include "widgets/screens/screen_arguments.h"
#include "widgets/sequencer/sequencer.h"

namespace Vantrell::Game {

namespace {

// The arguments carry the kind as a flag, while emblems, requirements and the record of told ranks
// go by RankKind. Everything in here that needs the kind gets it from this one place.
RankKind KindOf(const RankUpArguments& rankUp) { return rankUp.IsTeamRankUp ? RankKind::Team : RankKind::Animal; }

// Both forms leave through here, so the rank counts as told only after a press on a button. It is
// counted before the unload is asked for. The early exit in RankUp::OnStart goes past this and
// leaves the count as it was.
void Close(const RankUpArguments& rankUp) {
    CountRankAsTold(KindOf(rankUp));
    SceneManager::Unload(Scene::RankUp);
}

void SetAllActive(const std::vector<Ref<SceneObject>>& objects, bool isActive) {
    for (const auto& object : objects) object->SetActive(isActive);
}

}  // namespace

// One rung of the ladder: passed, current or still to come.
class RankUpObject final : public Component {
public:
    static const ObjectType<RankUpObject> Type;

    // Exactly one of the three state objects is active afterwards, whatever was active before, so
    // a rung can be set again for another player rank. With a player rank of 3, rung 2 shows as
    // passed, rung 3 as current and rung 4 as upcoming.
    void SetRankObjects(int objectRank, int playerRank, RankKind kind) {
        const int required = kind == RankKind::Team ? GameConfiguration::GetMedalsRequiredForRank(objectRank)
                                                    : GameConfiguration::GetTrophiesRequiredForRank(objectRank);
        _amountRequirementForRank->SetText(std::to_string(required));
        for (const auto& emblem : _emblems) ShowRankEmblem(*emblem, objectRank, kind);
        _previousRankObject->SetActive(objectRank < playerRank);
        _currentRankObject->SetActive(objectRank == playerRank);
        _upcomingRankObject->SetActive(objectRank > playerRank);
    }

    // Here playerRank is the rank just reached. Only the rung below it and its own rung play. A
    // climb from 2 to 5 plays rungs 4 and 5, while 2 and 3 change to passed without a show.
    void SetRankObjectsWithSequencer(int objectRank, int playerRank, RankKind kind) {
        SetRankObjects(objectRank, playerRank, kind);
        if (objectRank + 1 == playerRank) PreviousRankSequencer->Play();
        if (objectRank == playerRank) CurrentRankSequencer->Play();
    }

    Ref<Core::Sequencer> CurrentRankSequencer, PreviousRankSequencer;

private:
    Ref<Text> _amountRequirementForRank;
    std::vector<Ref<Image>> _emblems;
    Ref<SceneObject> _upcomingRankObject, _currentRankObject, _previousRankObject;
};

const ObjectType<RankUpObject> RankUpObject::Type{
    "RankUpObject",
    Required<&RankUpObject::CurrentRankSequencer>(),
    Required<&RankUpObject::PreviousRankSequencer>(),
    Required<&RankUpObject::_amountRequirementForRank>(),
    Field<&RankUpObject::_emblems>(),
    Required<&RankUpObject::_upcomingRankObject>(),
    Required<&RankUpObject::_currentRankObject>(),
    Required<&RankUpObject::_previousRankObject>(),
};

// The form for a new rank other than the highest. It draws the whole ladder as it stood at the old
// rank, waits, then sets the same rungs again for the new one. The button goes by the handle of
// that routine.
class NormalRankup final : public Component {
public:
    static const ObjectType<NormalRankup> Type;

    void InitNormalRankUp(const RankUpArguments& rankUp) {
        _duosTeamText->SetActive(rankUp.IsTeamRankUp);
        _animalText->SetActive(!rankUp.IsTeamRankUp);
        // Climb takes two numbers and a kind by value, so the routine doesn't depend on the
        // reference to the arguments after this method has returned.
        _climb = StartRoutine(Climb(rankUp.OldRank, rankUp.NewRank, KindOf(rankUp)));
    }

    // Nobody leaves before the new rank has been seen.
    void OnClickGreat() {
        // A press during the climb is dropped, not kept for later: the player has to press again
        // once the routine has ended.
        if (!_climb.IsRunning()) Close(ArgumentsOf<RankUpArguments>());
    }

private:
    // A rung is made for each rank, so the ladder fits whatever the configuration has.
    Routine Climb(int oldRank, int newRank, RankKind kind) {
        std::vector<Ref<RankUpObject>> rungs;
        for (int rank = 1; rank <= GameConfiguration::GetMaxRank(); ++rank) {
            // Ranks start at 1 and the vector at 0, so the rung of a rank is at index rank - 1.
            // The second loop relies on this.
            rungs.push_back(_rungTemplate->Clone(_ladder)->GetComponent<RankUpObject>());
            // The old rank and the method without sequencers: the ladder first has to stand still,
            // as it was before the race.
            rungs.back()->SetRankObjects(rank, oldRank, kind);
        }
        ShowRank(oldRank, kind);
        co_await Seconds(_delayBeforeShowingRankUp);

        // From rank 2 to 3 on a ladder of five, rung 2 turns from current to passed and rung 3
        // from upcoming to current, and both play. Rungs 1, 4 and 5 are set to the state they had.
        for (int rank = 1; rank <= std::ssize(rungs); ++rank)
            rungs[rank - 1]->SetRankObjectsWithSequencer(rank, newRank, kind);
        ShowRank(newRank, kind);
        PlayUiSound("RankUp");
        // The last step. No wait follows, so the routine ends and the button starts to work once
        // the listeners have returned.
        _onClimbed.Raise();
    }

    void ShowRank(int rank, RankKind kind) {
        ShowRankEmblem(*_emblem, rank, kind);
        ShowRankName(*_rankName, rank);
    }

    float _delayBeforeShowingRankUp = 1;
    Ref<SceneObject> _rungTemplate, _ladder;
    Ref<SceneObject> _duosTeamText, _animalText;
    Ref<Image> _emblem;
    Ref<LocalizedText> _rankName;
    AuthoredEvent<> _onClimbed;

    RoutineHandle _climb;
};

const ObjectType<NormalRankup> NormalRankup::Type{
    "NormalRankup",
    Field<&NormalRankup::_delayBeforeShowingRankUp>(),
    Required<&NormalRankup::_rungTemplate>(),
    Required<&NormalRankup::_ladder>(),
    Required<&NormalRankup::_duosTeamText>(),
    Required<&NormalRankup::_animalText>(),
    Required<&NormalRankup::_emblem>(),
    Required<&NormalRankup::_rankName>(),
    Field<&NormalRankup::_onClimbed>(),
    Operation<&NormalRankup::OnClickGreat>(),
};

// Congratulations, and the first time a second page that tells what the rank means. All parts are inactive at first.
class ElitesRankup final : public Component {
public:
    static const ObjectType<ElitesRankup> Type;

    // Turns on the congratulations of one kind and relies on the other parts being inactive still.
    // The kind is kept in a field because the handler of the next button gets no arguments.
    void InitEliteRankUp(const RankUpArguments& rankUp) {
        _isTeamRankUp = rankUp.IsTeamRankUp;
        const bool isFirstTime = rankUp.ReachedEliteForFirstTime;
        SetAllActive(_isTeamRankUp ? _duosRankUpCongrats : _animalRankUpCongrats, true);
        for (const auto& label : _animalNameTexts) label->SetParameter("ANIMAL", rankUp.AnimalName);
        // Must come after the congratulations were turned on: these texts are among them and would
        // otherwise be shown again.
        if (isFirstTime) SetAllActive(_repeatedBottomTexts, false);
        // One of the two buttons is active at any time. The first time it is next, so the page
        // with the details can't be missed; later it is great, which closes at once.
        _nextButton->SetActive(isFirstTime);
        _greatButton->SetActive(!isFirstTime);
        ShowRankEmblem(*_emblem, rankUp.NewRank, KindOf(rankUp));
        PlayUiSound("RankUp");
    }

    void OnClickedNextButton() {
        SetAllActive(_isTeamRankUp ? _duosRankUpCongrats : _animalRankUpCongrats, false);
        SetAllActive(_isTeamRankUp ? _duosRankUpDetails : _animalRankUpDetails, true);
        _nextButton->SetActive(false);
        _greatButton->SetActive(true);
        // A routine that only lets time pass, with no condition to end it early.
        // OnClickGreatButton asks its handle, nothing else does.
        _deafness = StartRoutine(WaitAtMost(DeafSeconds, {}));
    }

    // Where the great button was there from the start, the wait was never begun and the first
    // press closes the screen.
    void OnClickGreatButton() {
        if (!_deafness.IsRunning()) Close(ArgumentsOf<RankUpArguments>());
    }

private:
    static constexpr float DeafSeconds = 0.5f;  // the press that opened the second page must not close it too

    std::vector<Ref<SceneObject>> _animalRankUpCongrats, _animalRankUpDetails, _duosRankUpCongrats, _duosRankUpDetails;
    std::vector<Ref<SceneObject>> _repeatedBottomTexts;  // among the congratulations
    std::vector<Ref<LocalizedText>> _animalNameTexts;
    Ref<SceneObject> _nextButton, _greatButton;
    Ref<Image> _emblem;

    bool _isTeamRankUp = false;
    RoutineHandle _deafness;
};

const ObjectType<ElitesRankup> ElitesRankup::Type{
    "ElitesRankup",
    Field<&ElitesRankup::_animalRankUpCongrats>(),
    Field<&ElitesRankup::_animalRankUpDetails>(),
    Field<&ElitesRankup::_duosRankUpCongrats>(),
    Field<&ElitesRankup::_duosRankUpDetails>(),
    Field<&ElitesRankup::_repeatedBottomTexts>(),
    Field<&ElitesRankup::_animalNameTexts>(),
    Required<&ElitesRankup::_nextButton>(),
    Required<&ElitesRankup::_greatButton>(),
    Required<&ElitesRankup::_emblem>(),
    Operation<&ElitesRankup::OnClickedNextButton>(),
    Operation<&ElitesRankup::OnClickGreatButton>(),
};

// Both forms are inactive at first.
class RankUp final : public BaseScene {
public:
    static const ObjectType<RankUp> Type;
    Scene GetScene() const override { return Scene::RankUp; }

private:
    // Chooses between leaving, the pages of the highest rank and the ladder. With a highest rank
    // of 10, a new rank of 0 unloads the screen, 10 opens the pages and 9 the ladder.
    void OnStart() override {
        const auto& rankUp = ArgumentsOf<RankUpArguments>();
        if (rankUp.NewRank < 1) {
            SceneManager::Unload(Scene::RankUp);
        } else if (rankUp.NewRank == GameConfiguration::GetMaxRank()) {
            _elitesRankup->GetObject()->SetActive(true);
            _elitesRankup->InitEliteRankUp(rankUp);
        } else {
            _normalRankup->GetObject()->SetActive(true);
            _normalRankup->InitNormalRankUp(rankUp);
        }
    }

    Ref<NormalRankup> _normalRankup;
    Ref<ElitesRankup> _elitesRankup;
};

const ObjectType<RankUp> RankUp::Type{"RankUp", BaseScene::Type, Required<&RankUp::_normalRankup>(),
                                      Required<&RankUp::_elitesRankup>()};

}  // namespace Vantrell::Game
