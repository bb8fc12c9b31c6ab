/*
 * Runs the screen on which one animal is outfitted and levelled up. Load writes the animal and the
 * tab into a record and opens the scene, which reads them back. GetAnimalState fetches the state
 * on first use; upgrades then change that same state, and OnDestroy commits the outfit from it. A
 * level is bought through _purchase, whose outcome goes to the preview.
 */
#include "ui/customize/customize.h"

#include "app/online/answer_events.h"
#include "app/online/social_server.h"
#include "app/screens/open_screen.h"
#include "app/services/analytic_call.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/messages/purchases.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/objects/object_fields.h"
#include "ui/animals/advanced_stats.h"
#include "ui/customize/main_tab.h"
#include "ui/customize/reward_juice.h"
#include "ui/customize/upgrade_preview.h"
#include "ui/outfits/outfit_commit.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

namespace {

struct CustomizeArguments {
    static constexpr Scene Screen = Scene::Customize;
    int AnimalId = 0;
    Customize::Tab StartTab = Customize::Tab::Look;
};

}  // namespace

const ObjectType<Customize> Customize::Type{
    "Customize",
    BaseScene::Type,
    Field<&Customize::_defaultTab>(),
    Required<&Customize::_tabs>(),
    Required<&Customize::_tabContainer>(),
    Field<&Customize::_toDisableWhenAnimalNotOwned>(),
    Required<&Customize::_upgradePreview>(),
    Required<&Customize::_juice>(),
    Operation<&Customize::OpenAdvancedStatsPopup>(),
};

// Takes the tab still in the record: the one from the last Load, or _defaultTab once a Customize
// has been destroyed.
bool Customize::Load(int animalId, bool additive) {
    return Load(animalId, ArgumentsOf<CustomizeArguments>().StartTab, additive);
}

bool Customize::Load(int animalId, Tab tab, bool additive) {
    return OpenScreen(CustomizeArguments{animalId, tab}, additive ? LoadMode::Additive : LoadMode::Single);
}

Qelm::AnimalState& Customize::GetAnimalState() {
    if (!_state) {
        const int asked = ArgumentsOf<CustomizeArguments>().AnimalId;
        // An id below 1, such as the record's default 0, means the current animal. _startState is
        // set along with _state, so that OnDestroy can give CommitOutfit both the present state
        // and the one at the start.
        _state = _startState = Storage::Animals->Get(asked < 1 ? Storage::Animals->AnimalId() : asked);
    }
    return *_state;
}

void Customize::OnCreate() {
    SocialServer::Instance().SendPlayerStateUpdate(PlayerOnlineState::Customize);
    BaseAnalyticCall::LogEvent("enter_customize_animal", LogOnce::Yes);
    // The event's argument is ignored and this animal's level read again, so the next
    // PurchaseAnimalUpgrade starts from the stored level whichever animal was upgraded.
    _upgrades = Storage::Animals->OnAnimalUpgraded.Subscribe(
        [this](int) { GetAnimalState().level = Storage::Animals->GetLevel(GetAnimalState().id); });
}

void Customize::OnStart() {
    const bool isOwned = Storage::Animals->HasAnimalState(GetAnimalState().id);
    for (QelmButton* button : _toDisableWhenAnimalNotOwned) button->SetIsInteractable(isOwned);
    const Tab start = ArgumentsOf<CustomizeArguments>().StartTab;
    SetTab(start);
    // SetTab leaves the buttons alone and returns early for the current tab, so the button is
    // selected separately.
    ToggleTabButton(start);
}

void Customize::OnDestroy() {
    InWorld<CustomizeArguments>().StartTab = _defaultTab;
    // _state is empty if nothing asked for the animal, and an outfit is committed only for an
    // animal that the player owns.
    if (_state && Storage::Animals->HasAnimalState(_state->id))
        CommitOutfit(*_state, _startState, OutfitRequest::WithPowerups);
    ReportBackInMenu();
}

void Customize::SetTab(Tab tab) {
    if (tab == _currentTab) return;
    // _currentTab must still name the old page here. Listeners of OnTabChanged run once that is
    // hidden and before the new one shows. The tab's number is its index in _tabs.
    _tabs.at(static_cast<int>(_currentTab))->SetActive(false);
    _currentTab = tab;
    OnTabChanged.Raise(tab);
    _tabs.at(static_cast<int>(_currentTab))->SetActive(true);
    _juice->HideJuice();
}

void Customize::ToggleTabButton(Tab tab) {
    for (MainTab* one : _tabContainer->GetComponentsInChildren<MainTab>()) {
        QelmButton& button = *one->GetComponent<QelmButton>();
        one->Tab() == tab ? button.ToggleSelect() : button.ToggleDeselect();
    }
}

// This screen sells levels by its own preview.
void Customize::OpenAdvancedStatsPopup() {
    AdvancedStatsPopup::Load(GetAnimalState().id, /*forceDisableUpgrading=*/true);
}

// Sells one level at a time: at level 4 the product is the one for level 5. At the top level it
// returns false and sends nothing.
bool Customize::PurchaseAnimalUpgrade() {
    const Qelm::AnimalState& animal = GetAnimalState();
    if (GameConfiguration::AnimalIsMaxLevel(animal.level)) return false;
    const int productId = ItemKinds::GetAnimalUpgradeId(animal.id, animal.level + 1);
    return _purchase.Send(PurchaseItemRequest{.ProductId = productId, .AnalyticsSourceCategory = "Upgrade Animal"},
                          [this](PurchaseOutcome outcome) { OnUpgradeEnded(outcome); });
}

void Customize::OnUpgradeEnded(PurchaseOutcome outcome) {
    if (outcome != PurchaseOutcome::Bought) return _upgradePreview->OnPurchaseFailed();
    _upgradePreview->OnPurchaseComplete();
}

// Any purchase may have changed the purse.
void Customize::SuccessCallback(const Request*, const Response& response) {
    if (MayChangeBelongings(response)) _upgradePreview->Refresh();
}

void Customize::MakeRewardJuice(const Transform& levelElement) {
    _juice->SetJuiceRewardPosition(levelElement);
    SendJuiceIconToTab();
}

void Customize::LoadAnimalAbilityOverlay(const Transform& levelElement) {
    // The position must be set before the overlay opens, because the overlay later calls
    // SendJuiceIconToTab, which passes no position.
    _juice->SetJuiceRewardPosition(levelElement);
    SceneManager::Load(Scene::AnimalAbilityOverlay);
}

// The reward is that of the level now held in the state, so an upgrade must have reached the state
// before this is called.
void Customize::SendJuiceIconToTab() { _juice->Send(GetLevelReward(GetAnimalState().id, GetAnimalState().level)); }

}  // namespace Vantrell::Game
