// The testers' menu: buttons that put the account into a known state, any product as a gift, and the switches that bend
// the next race. Only the main menu of a tester has a way here.
#include <algorithm>

#include "app/diagnostics/testers_mode.h"
#include "app/online/social_server.h"
#include "app/screens/base_scene.h"
#include "app/screens/scene_manager.h"
#include "app/services/outside/scene_requests.h"
#include "devtools/controls/option_picker.h"
#include "devtools/menu/cheating_utils.h"
#include "foundation/services/preferences.h"
#include "foundation/text/numbers.h"
#include "model/account/dev_settings.h"
#include "model/account/onboarding_steps.h"
#include "model/account/player_account.h"
#include "model/config/application_config.h"
#include "model/config/game_configuration.h"
#include "model/config/network_config.h"
#include "model/items/inventory.h"
#include "model/messages/purchases.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/canvas/image.h"
#include "platform/objects/object_fields.h"
#include "platform/text/languages.h"
#include "platform/touch/text_field.h"
#include "race/tutorial/onboarding_screen.h"
#include "simulation/config/qelm_config.h"
#include "ui/account/rate_app.h"
#include "ui/account/start/loading.h"
#include "ui/account/start/soft_restart.h"
#include "ui/match/search/play_overrides.h"
#include "widgets/button/qelm_button.h"
#include "widgets/popups/float_message.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

using Core::Log::Loggers;

// The scene's buttons reach these methods through the operations listed in Type. Most handlers
// start a command from CheatingUtils and let its task go, because a failure has been shown by
// then. Only where a second step needs the first one's result do they use After.
class DevMenu final : public BaseScene {
public:
    static const ObjectType<DevMenu> Type;

    void MaxAccount() {
        FinishOnboarding();
        CheatingUtils::GiveAllAccessories();
        CheatingUtils::SetAllRunnersRoadIdsClaimed();
        // Levels and trophies are set only for animals that the inventory holds at the call, so
        // they wait until the gift has been applied. Started beside it, they would miss the new
        // animals. If the gift fails, none of these four commands is sent.
        CheatingUtils::After(CheatingUtils::GiveAllAnimals(), [] {
            CheatingUtils::GiveAllPowerups();
            CheatingUtils::SetAnimalLevels(Config::Game().MaxAnimalLevel);
            CheatingUtils::SetTrophies(Config::Game().MaxProgressionPerAnimalAfterReset);
            CheatingUtils::IncrementGamesPlayed();
        });
    }

    void FinishOnboarding() { CheatingUtils::SetOnboarding(OnboardingSettingUtils::GetAll(false)); }

    void ResetOnboardingLevel() {
        // The reset waits for the gift. If the server refuses that, both the saved state and the
        // onboarding bits stay as they were.
        CheatingUtils::After(CheatingUtils::GiveProducts(Items::NameChange, 1), [] {
            WritePreference(Loading::OnboardingStateKey, 0);  // as a registration does
            CheatingUtils::WipeOnboarding();
        });
    }

    // A wrapper that drops the task, so that a button can call it with a value of its own.
    void SetTrophies(int value) { CheatingUtils::SetTrophies(value); }
    void SetAnimalLevels(int value) { CheatingUtils::SetAnimalLevels(value); }

    // A basket is opened at once; nothing else would show it.
    void GiveItems(int amount) {
        // Kept for the end of the command, when the new list is opened at the same row.
        const int index = _itemDropdown->GetIndex();
        const auto id = GetProductAt(index);
        if (!id) return;
        const bool isBasket = ItemKinds::IsLootChest(*id);
        // Baskets and items that are owned once go out singly, so a wish for 50 of them sends 1.
        // This must come before the lambda below, which copies the amount for its message.
        if (isBasket || ItemKinds::CheckRunnerPassRewardInInventory(*id)) amount = 1;
        // The screen is held through a Ref and tested before use, since it may have been closed by
        // the time the server answers. The other values are copies and stay valid without it.
        const auto show = [=, screen = Ref(this)] {
            if (isBasket) {
                // Sent only after the gift has succeeded, because the basket must be in the
                // account before it can be opened.
                SocialServer::Instance().SendRequest(ApplyProductRequest{*id, "Cheating Panel", "Give Products"});
            } else {
                FloatMessageScene::Load(
                    "SETTINGS/TEST_GIFT_ARRIVED",
                    {{"ITEM", StoreConfiguration::GetProduct(*id)->Title}, {"AMOUNT", std::to_string(amount)}});
            }
            // An item that is owned once leaves the list after its gift, and the row then shows
            // its successor. With products 10, 20 and 30 and row 1 chosen, giving such a 20 leaves
            // 10 and 30, and row 1 now means 30.
            if (screen) screen->ListProducts(index);
        };
        CheatingUtils::After(CheatingUtils::GiveProducts(*id, amount), show);
    }

    void GiveItemsInputField() {
        // Text that isn't a number gives no value, and the button then does nothing.
        if (const auto amount = ParseNumber<int>(_itemInputField->GetText())) GiveItems(*amount);
    }

    void SetIcon(int index) {
        // A row outside the list leaves the former icon in place.
        if (const auto id = GetProductAt(index)) _itemIcon->SetSprite(QelmSpriteMapper::Instance().GetProductIcon(*id));
    }

    void RequestRateApp() { RateApp::Load(); }

    // On this device alone, so a game service that knows the player brings the account back.
    void DeleteAccount() {
        // The token in the model and the saved preferences must both be gone before the restart,
        // so that the new start finds neither. No request goes to the server.
        Storage::Account->SetAuthToken({});
        Current<Preferences>().DeleteAll();
        SoftRestart::Load();
    }

    // The translations' source is their files.
    void UpdateLocalization() {
        Loggers::Settings.Info("Updating Localization");
        Languages::Get().Reload();
        // Loaded after the reload, so the message itself already uses the new texts.
        FloatMessageScene::Load("SETTINGS/LOCALIZATION_UPDATED");
    }

    Scene GetScene() const override { return Scene::DevMenu; }
    bool FullScreenBlocker() const override { return false; }

private:
    void OnCreate() override {
        // These five switches are saved in DevSettings and share one helper. The TCP switch below
        // is a plain field of NetworkConfig, so it is wired by hand.
        Mirror(*_mapOverride, &DevSettings::MapOverride);
        Mirror(*_serverOverride, &DevSettings::ServerOverride);
        Mirror(*_skipMatchmakingWait, &DevSettings::SkipMatchmakingWait);
        Mirror(*_ignoreElitesWindowToggle, &DevSettings::IgnoreElitesPlayWindow);
        Mirror(*_ignoreElitesTicketsToggle, &DevSettings::IgnoreElitesTickets);
        _forceTcpFallbackToggle->SetSwitch(NetworkConfig::Instance().ForceTcpFallback);
        _forceTcpFallbackToggle->OnSwitchChangedCallback.Add(
            [](bool on) { NetworkConfig::Instance().ForceTcpFallback = on; });
        ListServers();
        _itemDropdown->OnValueChanged.Add<&DevMenu::SetIcon>(this);
        // Picks its row without notifying the listener added above, and sets the icon itself.
        ListProducts(0);
        Loggers::Config.Info("Config Hash: {0}", ApplicationConfig::Instance().GetLocalConfigHash());
    }

    static void Mirror(QelmButton& toggle, Preference<bool> DevSettings::*setting) {
        // The switch shows the saved value before the callback is added, so that opening the menu
        // can't count as a change by the tester.
        toggle.SetSwitch((*Storage::DevSettings).*setting);
        toggle.OnSwitchChangedCallback.Add([setting](bool on) {
            ((*Storage::DevSettings).*setting).Set(on);
            // Comes after the value is stored, and only for switching on; switching off needs no
            // notice.
            if (on) TestersMode::TellUnlessObeyed();
        });
    }

    void ListServers() {
        std::vector<OptionPicker::Option> options;
        // The saved ServerId is a position in this list. The options must therefore keep the order
        // of the addresses: if one were left out or moved, the saved number would select a
        // different server.
        for (const ServerAddress& server : DeveloperServers::Instance().serverAddresses)
            options.push_back({server.ToString()});
        _serverDropdown->SetOptions(std::move(options));
        _serverDropdown->SelectWithoutNotify(Storage::DevSettings->ServerId);
        _serverDropdown->OnValueChanged.Add([](int index) { Storage::DevSettings->ServerId.Set(index); });
    }

    // Some products only sell others, some currencies only name what is counted elsewhere, and much is owned only once.
    static bool CanBeGiven(const Product& product) {
        constexpr int names[] = {Items::AccountExperience, Items::AnyAnimalsExperience, Items::ElitesTickets,
                                 Items::LegendaryTrophies, Items::LegendaryMedals};
        const int id = product.ProductId;
        // A product with contents counts as a wrapping unless it's a loot chest. Those stay in the
        // list because GiveItems opens them at once.
        const bool isWrapping = !product.Contents.empty() && product.Kind != ProductKind::LootChest;
        if (isWrapping || std::ranges::count(names, id) > 0) return false;
        // Depends on the inventory, so an animal's upgrades appear when the list is built again
        // after that animal has arrived.
        if (product.Kind == ProductKind::AnimalUpgrade) return Storage::Inventory->HasItem(product.AnimalId);
        // Passes what may be owned more than once, and the rest only while the player has none.
        return !ItemKinds::CheckRunnerPassRewardInInventory(id) || !Storage::Inventory->HasItem(id);
    }

    // Rebuilds the ids, the options and the icon together, on opening and after each gift, since
    // what can be given depends on what is owned.
    void ListProducts(int chosen) {
        _products.clear();
        for (const auto& [id, product] : Config::Store().All) {
            if (CanBeGiven(*StoreConfiguration::GetProduct(id))) _products.push_back(id);
        }
        // Must precede the building of the options, which takes over this order.
        std::ranges::sort(_products);
        std::vector<OptionPicker::Option> options;
        for (const int id : _products)
            options.push_back({Format("[{0}]: {1}", id, StoreConfiguration::GetProduct(id)->Title)});
        // Keeps the row within a list that may have become shorter: row 7 of 7 entries becomes 6.
        // An empty list gives -1, and the cast is needed for that, as an unsigned 0 - 1 would wrap
        // to a huge number. The size must be read here, before the options are moved away.
        chosen = std::min(chosen, static_cast<int>(options.size()) - 1);
        _itemDropdown->SetOptions(std::move(options));
        _itemDropdown->SelectWithoutNotify(chosen);
        // Called by hand, because a selection without notification doesn't reach the listener.
        SetIcon(chosen);
    }

    std::optional<int> GetProductAt(int index) const {
        // Both ends are checked, so -1 for an empty list is a valid question and gets no value.
        // std::ssize is signed, which keeps the comparison with an int free of conversion.
        return index >= 0 && index < std::ssize(_products) ? std::optional(_products[index]) : std::nullopt;
    }

    // What a button that only starts a command is bound to.
    template <Task<> (*Command)()>
    void Start() {
        // The template makes a member function without arguments or result from each command, so
        // that the table below can list them without a wrapper for each. The task is dropped.
        Command();
    }

    // Named as Required in Type, so OnCreate uses them without testing for null.
    Ref<QelmButton> _serverOverride, _mapOverride, _skipMatchmakingWait, _ignoreElitesWindowToggle,
        _ignoreElitesTicketsToggle, _forceTcpFallbackToggle;
    Ref<OptionPicker> _serverDropdown, _itemDropdown;
    Ref<TextField> _itemInputField;
    Ref<Image> _itemIcon;

    // Row i of _itemDropdown stands for entry i here, so the two may only change together, as in
    // ListProducts.
    std::vector<int> _products;  // ascending
};

// Members with a name of their own are listed by it. The instances of Start need one in quotes,
// and it may differ from the command: WipeAllAnimals starts PurgeAllAnimals, and
// WipeRunnersRoadClaims starts ClearClaimedRunnersRoadIds. Renaming a command therefore leaves the
// operation's name as it was.
const ObjectType<DevMenu> DevMenu::Type{
    "DevMenu",
    BaseScene::Type,
    Required<&DevMenu::_serverOverride>(),
    Required<&DevMenu::_mapOverride>(),
    Required<&DevMenu::_skipMatchmakingWait>(),
    Required<&DevMenu::_ignoreElitesWindowToggle>(),
    Required<&DevMenu::_ignoreElitesTicketsToggle>(),
    Required<&DevMenu::_forceTcpFallbackToggle>(),
    Required<&DevMenu::_serverDropdown>(),
    Required<&DevMenu::_itemDropdown>(),
    Required<&DevMenu::_itemInputField>(),
    Required<&DevMenu::_itemIcon>(),
    Operation<&DevMenu::MaxAccount>(),
    Operation<&DevMenu::FinishOnboarding>(),
    Operation<&DevMenu::ResetOnboardingLevel>(),
    Operation<&DevMenu::SetTrophies>(),
    Operation<&DevMenu::SetAnimalLevels>(),
    Operation<&DevMenu::GiveItems>(),
    Operation<&DevMenu::GiveItemsInputField>(),
    Operation<&DevMenu::RequestRateApp>(),
    Operation<&DevMenu::DeleteAccount>(),
    Operation<&DevMenu::UpdateLocalization>(),
    Operation("IncrementGamesPlayed", &DevMenu::Start<CheatingUtils::IncrementGamesPlayed>),
    Operation("GiveAllAnimals", &DevMenu::Start<CheatingUtils::GiveAllAnimals>),
    Operation("WipeAllAnimals", &DevMenu::Start<CheatingUtils::PurgeAllAnimals>),
    Operation("GiveAllPowerup", &DevMenu::Start<CheatingUtils::GiveAllPowerups>),
    Operation("RemoveAllPowerup", &DevMenu::Start<CheatingUtils::RemoveAllPowerup>),
    Operation("GiveAllAccessories", &DevMenu::Start<CheatingUtils::GiveAllAccessories>),
    Operation("RemoveAccessories", &DevMenu::Start<CheatingUtils::RemoveAccessories>),
    Operation("SetAllRunnersRoadIdsClaimed", &DevMenu::Start<CheatingUtils::SetAllRunnersRoadIdsClaimed>),
    Operation("WipeRunnersRoadClaims", &DevMenu::Start<CheatingUtils::ClearClaimedRunnersRoadIds>),
    Operation("SetRunnerPassCompleted", &DevMenu::Start<CheatingUtils::SetRunnerPassCompleted>),
    Operation("WipeRunnerPass", &DevMenu::Start<CheatingUtils::WipeRunnerPass>),
    Operation("WipeBattlePassQuests", &DevMenu::Start<CheatingUtils::WipeBattlePassQuests>),
    Operation("WipeOffers", &DevMenu::Start<CheatingUtils::WipeOffers>),
    Operation("WipeDailyRewards", &DevMenu::Start<CheatingUtils::WipeDailyRewards>),
    Operation("WipeInventory", &DevMenu::Start<CheatingUtils::WipeInventory>),
};

// Beside a picker: the track of the next race, for when that is overridden.
class MapSelectDropdown final : public Component {
public:
    static const ObjectType<MapSelectDropdown> Type;

private:
    static std::string GetMapTitle(const Qelm::MapHeader& map) {
        // A map named Canyon with id 12 and theme Desert reads "Canyon: 12 (Desert)".
        return Format("{0}: {1} ({2})", map.displayName, map.mapId, map.theme);
    }

    void OnCreate() override {
        // A copy, so the sorting leaves the shared configuration alone and the rows keep their
        // meaning while the menu is open.
        _maps = Config::QelmConfig().Maps;
        // Rows ascend by id; maps with equal ids keep the order of the configuration.
        std::ranges::stable_sort(_maps, {}, &Qelm::MapHeader::mapId);
        std::vector<OptionPicker::Option> options;
        for (const Qelm::MapHeader& map : _maps) options.push_back({GetMapTitle(map)});

        OptionPicker& picker = *Ref(GetComponent<OptionPicker>());
        picker.SetOptions(std::move(options));
        // The setting holds a map's id and not its row, so the row has to be looked up: with ids
        // 3, 5 and 9 and a saved 5, row 1 is selected. This happens before the listener is added,
        // so showing the choice doesn't write it again.
        const auto chosen = std::ranges::find(_maps, int{Storage::DevSettings->MapId}, &Qelm::MapHeader::mapId);
        picker.SelectWithoutNotify(static_cast<int>(chosen - _maps.begin()));
        picker.OnValueChanged.Add<&MapSelectDropdown::Call>(this);
    }

    // Saves the id rather than the row, so the choice still means the same map when others are
    // added. The index must be a row of _maps, as it isn't checked here.
    void Call(int selectionIndex) { Storage::DevSettings->MapId.Set(_maps[selectionIndex].mapId); }

    // In the order of the picker's rows, which Call relies on.
    std::vector<Qelm::MapHeader> _maps;
};

const ObjectType<MapSelectDropdown> MapSelectDropdown::Type{"MapSelectDropdown"};

// Lists the scenes that can be opened by name alone and opens the chosen one.
class OpenSceneDropdown final : public Component {
public:
    static const ObjectType<OpenSceneDropdown> Type;

    void Show() {
        const std::string name = _dropdown->GetText();
        // A scene with an action of its own is opened by that. OnCreate lists just one kind of
        // name without an action, the tutorial's, so what falls through here is the tutorial.
        if (const auto open = ExternalOpenSceneResolver::SceneIdToAction(name)) return open();
        SceneManager::Load(Scene::Onboarding001, LoadMode::Single);
        // The tutorial needs more than its scene: this object is created as well, after the load
        // has been asked for.
        InGame_Onboarding::Create();
    }

private:
    // Beside the tutorial, those that stand alone. The viewer shows the others, with what they need.
    void OnCreate() override {
        std::vector<OptionPicker::Option> options;
        for (std::string& name : SceneManager::GetAllSceneNames()) {
            // The tutorial is let in by name, as it may have no action by which to recognise it.
            const bool isTutorial = SceneManager::TryGetScene(name) == Scene::Onboarding001;
            // The name is moved only after both tests have read it.
            if (isTutorial || ExternalOpenSceneResolver::SceneIdToAction(name)) options.push_back({std::move(name)});
        }
        _dropdown->SetOptions(std::move(options));
    }

    Ref<OptionPicker> _dropdown;
};

const ObjectType<OpenSceneDropdown> OpenSceneDropdown::Type{
    "OpenSceneDropdown",
    Required<&OpenSceneDropdown::_dropdown>(),
    Operation<&OpenSceneDropdown::Show>(),
};

// Asks for the picker's screen as a link would, which opens it from the main menu.
class ExternalOpenSceneTester final : public Component {
public:
    static const ObjectType<ExternalOpenSceneTester> Type;

    void OpenAsDeepLink() {
        ExternalOpenSceneResolver::OpenSceneFromDeepLink({}, _sceneId->GetText());
        // The picker's text has been read by now. This menu then closes itself, which clears the
        // way back to the main menu.
        SceneManager::Unload(Scene::DevMenu);
    }
    void OpenAsDynamicLink() {
        // The same path for the other kind of link, so that both entry points of the resolver can
        // be tried.
        ExternalOpenSceneResolver::OpenSceneFromDynamicLink({}, _sceneId->GetText());
        SceneManager::Unload(Scene::DevMenu);
    }

private:
    Ref<OptionPicker> _sceneId;
};

const ObjectType<ExternalOpenSceneTester> ExternalOpenSceneTester::Type{
    "ExternalOpenSceneTester",
    Required<&ExternalOpenSceneTester::_sceneId>(),
    Operation<&ExternalOpenSceneTester::OpenAsDeepLink>(),
    Operation<&ExternalOpenSceneTester::OpenAsDynamicLink>(),
};

// The game logs the exception and goes on.
class CrashReportTest final : public Component {
public:
    static const ObjectType<CrashReportTest> Type;
    // Nothing here catches it, so it leaves the button's handler and tries out the catching and
    // logging around that.
    void Crash() { throw std::runtime_error("A tester has asked for this exception"); }
};

const ObjectType<CrashReportTest> CrashReportTest::Type{"CrashReportTest", Operation<&CrashReportTest::Crash>()};

}  // namespace Vantrell::Game
