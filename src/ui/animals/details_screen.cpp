/*
 * Runs the screen of one animal, whose id lives in the screen's arguments, so that static code and
 * other widgets can ask for it too. AnimalStanding::Of boils inventory, events and account down to
 * a few flags, and Refresh switches panels and buttons by them. Refresh runs at the start, when
 * this animal's outfit or level changes, after answers that may change belongings, and at the end
 * of a loan. In the last two cases onRefresh follows, for widgets that keep their own display.
 * Selecting changes the model first and then sends the choice, or leaves it to the carousel if
 * that is open.
 */
#include "ui/animals/details_screen.h"

#include "app/online/answer_events.h"
#include "app/online/player_choices.h"
#include "app/online/social_server.h"
#include "app/services/analytic_call.h"
#include "avatars/presenter/ui_animal.h"
#include "model/account/player_account.h"
#include "model/config/award_configuration.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/messages/animals.h"
#include "model/messages/purchases.h"
#include "model/season/events.h"
#include "model/storage.h"
#include "platform/animation/animator.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "ui/animals/advanced_stats.h"
#include "ui/loadout/loadout_popup.h"
#include "ui/loadout/slot_views.h"
#include "ui/outfits/outfit_commit.h"
#include "ui/outfits/outfit_screen.h"
#include "widgets/labels/time_labels.h"
#include "widgets/screens/screen_arguments.h"

namespace Vantrell::Game {

using Utils::Extensions::SafeSetActive;

// Required parts are used without a test, while the optional objects go through SafeSetActive. The
// operations at the end are the methods that can be called by name from a scene.
const ObjectType<AnimalUpgrade> AnimalUpgrade::Type{
    "AnimalUpgrade",
    BaseScene::Type,
    Required<&AnimalUpgrade::_uiAnimal>(),
    Field<&AnimalUpgrade::_celebration>(),
    Field<&AnimalUpgrade::_deactivateParticlesAfterSeconds>(),
    Field<&AnimalUpgrade::_activeWhenAnimalNotOwned>(),
    Field<&AnimalUpgrade::_activeWhenAnimalFreeRotation>(),
    Field<&AnimalUpgrade::_activeWhenAnimalOwned>(),
    Field<&AnimalUpgrade::_activeWhenAnimalCanLevelUp>(),
    Field<&AnimalUpgrade::_activeWhenAnimalHasProgression>(),
    Required<&AnimalUpgrade::_FriendRefferalButton>(),
    Required<&AnimalUpgrade::_animalLevelBackgroundBig>(),
    Required<&AnimalUpgrade::_animalLevelBackgroundSmall>(),
    Required<&AnimalUpgrade::_outfitButton>(),
    Required<&AnimalUpgrade::_lockedOutfitButton>(),
    Required<&AnimalUpgrade::_characterImageLight>(),
    Required<&AnimalUpgrade::_fartLoadout>(),
    Field<&AnimalUpgrade::_closeAllScenesExcept>(),
    Field<&AnimalUpgrade::_timeBeforeGotToMainMenuAfterSelectingAnimal>(),
    Operation<&AnimalUpgrade::OpenPowerPopup>(),
    Operation<&AnimalUpgrade::OpenOutfitPopup>(),
    Operation<&AnimalUpgrade::OpenAdvancedStatsPopup>(),
    Operation<&AnimalUpgrade::SelectAnimalButtonPress>(),
    Operation<&AnimalUpgrade::PoseAfterRewards>(),
};

// Worked out afresh at each call and never stored, so a loan that ends or a purchase shows in the
// next call. An owned animal is never on loan, even while it is on offer. CanBeDressed needs a
// saved state and fails for an animal that isn't owned, is on offer and can't be borrowed yet; the
// same animal without an offer may be dressed.
AnimalStanding AnimalStanding::Of(int animalId) {
    Animals& animals = *Storage::Animals;
    const int level = animals.GetLevel(animalId);
    const bool isOwned = Storage::Inventory->HasItem(animalId);
    const bool isOffered = Storage::Events->IsAnimalIdOnTryout(animalId) != nullptr;
    const bool mayBorrow = Storage::Account->HasUnlockedFreeAnimalRotation;
    return {.IsOwned = isOwned,
            .IsOnLoan = !isOwned && isOffered && mayBorrow,
            .CanLevelUp = animals.CanLevelUpAnimal(animalId, level),
            .HasProgression = animals.HasProgression(animalId),
            .IsMaxLevel = GameConfiguration::AnimalIsMaxLevel(level),
            .CanBeDressed = animals.HasAnimalState(animalId) && (isOwned || mayBorrow || !isOffered)};
}

bool AnimalUpgrade::Load(int animalId, bool openAdvancedStats, bool additive) {
    return OpenScreen(AnimalDetailsArguments{animalId, openAdvancedStats},
                      additive ? LoadMode::Additive : LoadMode::Single);
}

// Reads the arguments at each call, so it follows the default that OnCreate puts in.
int AnimalUpgrade::AnimalInFocus() { return ArgumentsOf<AnimalDetailsArguments>().AnimalInFocus; }

Qelm::AnimalState& AnimalUpgrade::GetAnimalState() { return Storage::Animals->Get(AnimalInFocus()); }

// The default has to be in place before anything else reads the id: the first Refresh and the
// filter below both rely on it.
void AnimalUpgrade::OnCreate() {
    // A link names no animal.
    if (AnimalInFocus() == 0) InWorld<AnimalDetailsArguments>().AnimalInFocus = Storage::Animals->AnimalId();
    SocialServer::Instance().SendPlayerStateUpdate(PlayerOnlineState::Customize);
    BaseAnalyticCall::LogEvent("enter_animal_upgrade");
    // Both events carry the id of the animal that changed, and those about other animals are
    // dropped.
    const auto refreshFor = [this](int animalId) {
        if (animalId == AnimalInFocus()) Refresh();
    };
    _changes.push_back(Storage::Animals->OnOutfitChanged.Subscribe(refreshFor));
    _changes.push_back(Storage::Animals->OnAnimalUpgraded.Subscribe(refreshFor));
}

void AnimalUpgrade::OnStart() {
    Refresh();
    // The wait is started only for a borrowed animal. For any other its condition would hold at
    // once and cause a second Refresh.
    if (AnimalStanding::Of(AnimalInFocus()).IsOnLoan) StartRoutine(RefreshAtLoansEnd());
}

Routine AnimalUpgrade::RefreshAtLoansEnd() {
    // Buying the animal ends the loan as well, since an owned one doesn't count as borrowed. The
    // wait then finishes before the offer runs out.
    co_await Until([] { return !AnimalStanding::Of(AnimalInFocus()).IsOnLoan; });
    Refresh();
    onRefresh.Raise();
}

void AnimalUpgrade::OnDestroy() {
    // The handlers hold this object, so they go first.
    _changes.clear();
    ReportBackInMenu();
}

void AnimalUpgrade::Refresh() {
    ApplyOwnershipPanels();
    SafeSetActive(_celebration, false);
    // Lit only if the animal in focus is also the selected one.
    _characterImageLight->SetActive(Storage::Animals->AnimalId() == AnimalInFocus());
    if (ArgumentsOf<AnimalDetailsArguments>().OpenAdvancedStats) OpenAdvancedStatsPopup();
}

void AnimalUpgrade::ApplyOwnershipPanels() {
    const AnimalStanding animal = AnimalStanding::Of(AnimalInFocus());
    // Pairs each list from the scene with the flag that turns it on.
    const std::pair<const Objects*, bool> lists[] = {{&_activeWhenAnimalOwned, animal.IsOwned},
                                                     {&_activeWhenAnimalNotOwned, !animal.IsOwned},
                                                     {&_activeWhenAnimalFreeRotation, animal.IsOnLoan},
                                                     {&_activeWhenAnimalCanLevelUp, animal.CanLevelUp},
                                                     {&_activeWhenAnimalHasProgression, animal.HasProgression}};
    // An object may stand in several lists, and one list that applies is enough to show it. For a
    // borrowed animal, something listed under both owned and free rotation stays on. Setting each
    // list by its own flag would let the last list win.
    const auto isWanted = [&](const Ref<SceneObject>& object) {
        return std::ranges::any_of(lists,
                                   [&](auto& list) { return list.second && std::ranges::count(*list.first, object); });
    };
    for (const auto& list : lists) {
        for (const Ref<SceneObject>& object : *list.first) SafeSetActive(object, isWanted(object));
    }
    _outfitButton->SetActive(animal.CanBeDressed);
    _lockedOutfitButton->SetActive(!animal.CanBeDressed);
    _FriendRefferalButton->SetActive(!animal.IsOwned &&
                                     Config::Awards().Referral.IsFriendReferralReward(AnimalInFocus()));
    // At most one of the two backgrounds shows. The big one is for an owned animal that can still
    // grow, the small one for a fully grown animal, or for one not owned that has progress or is
    // on loan. With none of these, both are off.
    _animalLevelBackgroundBig->SetActive(animal.IsOwned && !animal.IsMaxLevel);
    _animalLevelBackgroundSmall->SetActive(animal.IsMaxLevel ||
                                           (!animal.IsOwned && (animal.HasProgression || animal.IsOnLoan)));
}

// Buttons

void AnimalUpgrade::OpenPowerPopup() {
    // An owned animal, or one that isn't on offer, opens the popup for choosing powers. An animal
    // on offer that the player doesn't own comes with a fixed loadout from the event, which is
    // only shown.
    const int id = AnimalInFocus();
    const auto tryout = Storage::Events->IsAnimalIdOnTryout(id);
    if (!tryout || Storage::Inventory->HasItem(id)) return PowerPopupManager::Load(id, PowerupCategory::Aggressive);
    _fartLoadout->SetLoadOut(
        std::ranges::find(tryout->animals, id, &Qelm::LiveEvents::TryoutAnimal::animalId)->powerupLoadout);
    _fartLoadout->GetObject()->SetActive(true);
}

void AnimalUpgrade::OpenOutfitPopup() {
    // The same flag decides between the outfit button and its locked twin.
    if (AnimalStanding::Of(AnimalInFocus()).CanBeDressed) AnimalUpgradeOutfit::Load(AnimalInFocus());
}

// No server sells a level of an animal that the player doesn't own.
void AnimalUpgrade::OpenAdvancedStatsPopup() {
    AdvancedStatsPopup::Load(AnimalInFocus(), !Storage::Inventory->HasItem(AnimalInFocus()));
}

void AnimalUpgrade::SelectAnimalButtonPress() {
    const int id = AnimalInFocus();
    if (!Storage::Animals->CanRaceWith(id)) return Refresh();  // its loan has just ended
    // Has to be worked out before SetAnimal, after which the two ids would be equal.
    const bool isNewChoice = id != Storage::Animals->AnimalId();
    if (isNewChoice) {
        // The model comes first: SendSelectedAnimal is given no id.
        Storage::Animals->SetAnimal(id);
        // The carousel sends the choice when it closes, if it comes to that. The shop leads here too.
        SceneManager::IsSceneLoaded(Scene::Animals) ? RememberChoice(SelectAnimalRequest{id}) : SendSelectedAnimal();
        TriggerAnimalPose();
    }
    // An empty list means that the screen stays open after a selection.
    if (_closeAllScenesExcept.empty()) return;
    // A new choice leaves time to see the pose. Pressing the button for the animal already
    // selected triggers no pose, so there is no delay.
    StartRoutine(ReturnToMenu(isNewChoice ? _timeBeforeGotToMainMenuAfterSelectingAnimal : 0));
}

Routine AnimalUpgrade::ReturnToMenu(float seconds) {
    co_await Seconds(seconds);
    SceneManager::UnloadAllExcept(_closeAllScenesExcept);
}

// Answers

void AnimalUpgrade::SuccessCallback(const Request*, const Response& response) {
    // Comes before the test below, so a level-up is celebrated whether or not the answer counts as
    // a change of belongings.
    if (response.As<LevelUpAnimalResponse>()) PoseAfterRewards();
    if (!MayChangeBelongings(response)) return;
    const auto* purchase = response.As<PurchaseItemResponse>();
    // Only a purchase that brings this very animal is celebrated. Any other purchase just
    // refreshes the screen.
    if (purchase && purchase->RewardMap.contains(AnimalInFocus())) PoseAfterRewards();
    Refresh();
    // Raised after the screen's own Refresh; the nameplate listens to it.
    onRefresh.Raise();
}

// Holds the pose back until the reward screen no longer covers the animal.
Routine AnimalUpgrade::PoseOnceItemRewardIsDone() {
    // The reward screen may not be loaded yet when the answer arrives, and a test made at once
    // could pass too early. The frames also let the Refresh that follows an answer hide the
    // celebration before it is switched on here.
    co_await NextFrame();
    co_await NextFrame();
    co_await Until([] { return !SceneManager::IsSceneLoaded(Scene::ItemReward); });
    TriggerAnimalPose();
    SafeSetActive(_celebration, true);
    co_await Seconds(_deactivateParticlesAfterSeconds);
    SafeSetActive(_celebration, false);
}

// The figure can consist of several animated parts, so each animator below it gets the same
// parameters. The names must match those in the animation set-up.
void AnimalUpgrade::TriggerAnimalPose() {
    for (Animator* animator : _uiAnimal->GetObject()->GetComponentsInChildren<Animator>()) {
        animator->SetTrigger("PostGame_Win");
        animator->SetBool("WinPose_ReturnToIdle", true);
    }
}

// For how long the animal in focus is still on loan.
class FreeAnimalRotationTimeLeft final : public Component {
public:
    static const ObjectType<FreeAnimalRotationTimeLeft> Type;

private:
    // With no animal in focus the timer is left alone; with no offer for it the component hides
    // its own object. The time left is read once per activation and handed to the timer.
    void OnEnable() override {
        const std::optional<int> id = TryGetAnimalInFocus();
        if (!id) return;
        const auto tryout = Storage::Events->IsAnimalIdOnTryout(*id);
        tryout ? _countdownTimer->Set(static_cast<int>(tryout->TimeLeftInSeconds())) : GetObject()->SetActive(false);
    }

    Ref<CountdownTimer> _countdownTimer;
};

const ObjectType<FreeAnimalRotationTimeLeft> FreeAnimalRotationTimeLeft::Type{
    "FreeAnimalRotationTimeLeft", Required<&FreeAnimalRotationTimeLeft::_countdownTimer>()};

}  // namespace Vantrell::Game
