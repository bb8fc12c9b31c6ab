// The screen that every race starts from and returns to. Other screens open on top of it, and so does the search for a
// race, for which its buttons slide away and only the animals stay. What starts a race is in race_start.cpp.
#pragma once

#include <string_view>
#include <vector>

#include "app/online/question.h"
#include "app/screens/base_scene.h"
#include "foundation/time/date_time.h"
#include "platform/frame/routine.h"
#include "widgets/sequencer/sequencer.h"

namespace Vantrell::Game {

class BarButton;
class PartyCharacterRendererManager;
struct Hooks;

class MainMenu final : public BaseScene {
public:
    static const ObjectType<MainMenu> Type;

    static bool Load(bool additive);
    Scene GetScene() const override { return Scene::MainMenu; }

    void Play();               // alone it starts the search; in a party it tells whether the player is ready
    bool TryStartPartyGame();  // only the leader can, once all are ready
    void LeaveParty();
    void CancelTicketFlight();  // of the Elites, who see their ticket go before the search begins

    void AnimOut();
    void OnAnimateOutComplete();
    void AnimIn();
    void OnMatchmakingFailed();
    PartyCharacterRendererManager* GetPartyCharacterRendererManager() const;

    void OnSoftRestart();

    static inline Event<> OnAnimInEvent;
    static inline Event<> OnElitesPlayButtonPressedEvent;

private:
    void OnStart() override;
    void Resume();  // the music, and what friends see the player do
    void SuccessCallback(const Request* request, const Response& response) override;
    void SpawnPostGameRewardsJuice();
    void FlyAnimalExperience(int gain);
    void CollectPopupsAgain();  // once the menu is alone
    Routine ProcessMainMenuPopupQueue();

    // race_start.cpp
    void Play_Party();
    Routine Play_Elites();
    void FollowLeader();
    void PlayAnim(std::string_view tag, bool interactable);
    Core::Sequencer* SetButtonsOfAnim(std::string_view tag, bool interactable);

    Ref<PartyCharacterRendererManager> _partyRenderer;
    Ref<Core::SequencerManager> _sequencerManager;
    Ref<SceneObject> _backFromTicketFlight;  // takes the back key meanwhile
    Ref<BarButton> _runnersRoadButton, _runnerPassButton;
    Ref<Transform> _animalExperienceJuiceFrom, _animalExperienceJuiceTo;
    AuthoredEvent<> _onAnimalLevelUpFromLastGame;

    Question _quests;
    RoutineHandle _popupRoutine, _ticketFlight;
    bool _collectsPopupsAgain = false;
    double _sceneLoadedAt = 0;  // by TouchInput's PressClock
    std::vector<Subscription> _subscriptions;
};

// What the model asks of prompts and popups, and the news that they follow for as long as the world lives.
void ConnectMenuToModel(Hooks& hooks);

}  // namespace Vantrell::Game
