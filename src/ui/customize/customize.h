// One animal in three tabs: its look, its powers and its level track. Links open it; no other screen does. Outfit and
// spare powerup are edited on a working copy, which is committed once, when the screen closes.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "app/online/purchase_guard.h"
#include "ui/animals/shown_animal.h"

namespace Vantrell::Game {

class QelmButton;
class RewardJuice;
class UpgradePreview;

class Customize final : public AnimalEditor {
public:
    static const ObjectType<Customize> Type;
    enum class Tab : int { Look, Animal, Level };

    static bool Load(int animalId, bool additive);  // below 1: the selected animal
    static bool Load(int animalId, Tab tab, bool additive);
    Scene GetScene() const override { return Scene::Customize; }
    Qelm::AnimalState& GetAnimalState() override;

    Tab GetCurrentTab() const { return _currentTab; }
    void SetTab(Tab tab);
    void ToggleTabButton(Tab tab);
    void OpenAdvancedStatsPopup();

    // False when nothing was sent: at the last level, without a login, or while the last purchase isn't answered.
    bool PurchaseAnimalUpgrade();

    // The reward of the level that was just reached flies from its row to its tab: at once, or after the overlay.
    void MakeRewardJuice(const Transform& levelElement);
    void LoadAnimalAbilityOverlay(const Transform& levelElement);
    void SendJuiceIconToTab();

    Event<Tab> OnTabChanged;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;
    void SuccessCallback(const Request* request, const Response& response) override;
    void OnUpgradeEnded(PurchaseOutcome outcome);

    Tab _defaultTab = Tab::Animal;
    std::vector<Ref<SceneObject>> _tabs;  // by Tab
    Ref<SceneObject> _tabContainer;
    std::vector<Ref<QelmButton>> _toDisableWhenAnimalNotOwned;
    Ref<UpgradePreview> _upgradePreview;
    Ref<RewardJuice> _juice;

    std::optional<Qelm::AnimalState> _state;
    Qelm::AnimalState _startState;
    Tab _currentTab = Tab::Look;
    PurchaseGuard _purchase;
    Subscription _upgrades;
};

constexpr auto DeclaredNames(Customize::Tab) {
    using enum Customize::Tab;
    return std::array{std::pair{Look, "Look"}, std::pair{Animal, "Animal"}, std::pair{Level, "Level"}};
}

}  // namespace Vantrell::Game
