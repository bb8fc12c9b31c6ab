// For scene files: what follows the chosen game mode on the main menu.
#include <algorithm>

#include "app/party/party_module.h"
#include "app/screens/scene_manager.h"
#include "foundation/log.h"
#include "model/account/game_settings.h"
#include "model/account/player_account.h"
#include "model/display/labels.h"
#include "model/season/battle_pass_state.h"
#include "model/season/map_pool_status.h"
#include "model/storage.h"
#include "platform/canvas/image.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "ui/match/lobby/party_changes.h"
#include "widgets/sequencer/sequencer.h"

namespace Vantrell::Game {

// Names the mode, and bounces when the player comes back with another one.
class GameModeButton final : public Component {
public:
    static const ObjectType<GameModeButton> Type;

private:
    // The subscriptions last from enabling to disabling, so changes in between go unheard. That is
    // why both parts are brought up to date here each time.
    void OnEnable() override {
        const auto follow = [this](auto& event, auto handler) { _subscriptions.push_back(event.Subscribe(handler)); };
        follow(Storage::GameSettings->OnGameModeChanged, [this](Qelm::GameMode) { ShowMode(); });
        follow(Storage::Account->OnCurrentRunnersRoadStepChangedEvent, [this](const std::string&) { Refresh(); });
        follow(SceneManager::OnUnloadedScene, [this](Scene scene) { OnSceneClosed(scene); });
        ShowMode();
        Refresh();
    }
    void OnDisable() override { _subscriptions.clear(); }

    // Their reward is for the season pass, so between seasons there is nothing to claim.
    void Refresh() {
        _claimableMapsNotification->SetActive(Storage::BattlePass->TryGetActiveBattlePass() &&
                                              Storage::MapPoolStatus->GetNumberOfClaimableNewMaps() > 0);
    }

    // Only 2v2 can be refused here; the other modes pass before the account is asked.
    static bool CanSelectGameMode(Qelm::GameMode mode) {
        if (mode != Qelm::GameMode::TwoVsTwo || Storage::Account->HasUnlocked2v2) return true;
        Core::Log::Loggers::Config.Info("Skipping 2v2, we haven't unlocked it yet");
        return false;
    }

    void ShowMode() {
        const Qelm::GameMode mode = Storage::GameSettings->GameMode();
        // In a party the mode is shown even if this player hasn't unlocked it. Alone, a locked 2v2
        // is replaced by Quick Play, and this call returns before it touches the texts or the
        // flag; showing the new mode is left to the handler of OnGameModeChanged.
        if (!PartyModule::InParty() && !CanSelectGameMode(mode))
            return Storage::GameSettings->SetGameMode(Qelm::GameMode::QuickPlay);
        _changedGameMode = true;
        const std::string term(Utils::Extensions::ToLocalizationTerm(mode));
        _gameMode->SetTerm(term);
        // Without the check, a mode that has no term would ask for the bare "_SUBTEXT".
        _subText->SetTerm(term.empty() ? "" : term + "_SUBTEXT");
    }

    void OnSceneClosed(Scene scene) {
        Refresh();  // the reward road has a say in it, too
        if (scene != Scene::GameModes) return;
        // The exchange clears the flag even if there is no bounce to play, so one change is
        // answered once. Other scenes that close return above and leave the flag as it is.
        if (std::exchange(_changedGameMode, false) && _bounce) _bounce->Play();
    }

    Ref<LocalizedText> _gameMode, _subText;
    Ref<SceneObject> _claimableMapsNotification;
    Ref<Core::Sequencer> _bounce;

    // Set when ShowMode has shown a mode, cleared when the GameModes screen closes.
    bool _changedGameMode = false;
    std::vector<Subscription> _subscriptions;
};

const ObjectType<GameModeButton> GameModeButton::Type{
    "GameModeButton",
    Required<&GameModeButton::_gameMode>(),
    Required<&GameModeButton::_subText>(),
    Required<&GameModeButton::_claimableMapsNotification>(),
    Field<&GameModeButton::_bounce>(),
};

// Shows the hub of the Elites to a player who is about to race with them.
class GameModeHUB final : public Component {
public:
    static const ObjectType<GameModeHUB> Type;

private:
    void OnStart() override {
        _subscriptions = FollowPartyAndMode([this] { Refresh(); });
        // Sets the first state itself instead of waiting for a change.
        Refresh();
    }

    // In a party the hub stays hidden, even when Elites is the chosen mode.
    static bool ShouldShowElitesHub() {
        return !PartyModule::InParty() && Storage::GameSettings->GameMode() == Qelm::GameMode::Elites;
    }
    void Refresh() { _elitesHUB->SetActive(ShouldShowElitesHub()); }

    Ref<SceneObject> _elitesHUB;
    std::vector<Subscription> _subscriptions;
};

const ObjectType<GameModeHUB> GameModeHUB::Type{"GameModeHUB", Required<&GameModeHUB::_elitesHUB>()};

// Shows the sprite that its table pairs with the chosen mode, and follows each change of mode from
// its start on.
class GameModeIcon final : public Component {
public:
    static const ObjectType<GameModeIcon> Type;

private:
    // One row of the table. Fields lists the members by which a scene file can fill it.
    struct GameModeToSprite {
        Qelm::GameMode GameMode = Qelm::GameMode::QuickPlay;
        Ref<Vantrell::Sprite> Sprite;
        static constexpr auto Fields() {
            return FieldList(Field<&GameModeToSprite::GameMode>(), Field<&GameModeToSprite::Sprite>());
        }
    };

    void OnStart() override {
        if (!_imageOverride) _imageOverride = GetComponent<Image>();
        // Without any image the object is switched off before the subscription is made, so Show
        // can rely on _imageOverride being there.
        if (!_imageOverride) return GetObject()->SetActive(false);
        _changes = Storage::GameSettings->OnGameModeChanged.Subscribe([this](Qelm::GameMode) { Show(); });
        Show();
    }
    void Show() {
        // The first row for the mode counts, so a second one for the same mode has no effect. A
        // mode without a row clears the sprite instead of keeping that of the mode before.
        const auto entry =
            std::ranges::find(_gameModeSprites, Storage::GameSettings->GameMode(), &GameModeToSprite::GameMode);
        _imageOverride->SetSprite(entry == _gameModeSprites.end() ? nullptr : entry->Sprite);
    }

    Ref<Image> _imageOverride;  // none: the one beside it
    std::vector<GameModeToSprite> _gameModeSprites;
    Subscription _changes;
};

const ObjectType<GameModeIcon> GameModeIcon::Type{
    "GameModeIcon",
    Field<&GameModeIcon::_imageOverride>(),
    Field<&GameModeIcon::_gameModeSprites>(),
};

// Switches a list of objects on while one particular mode is chosen, and off for the others. It
// compares with the stored mode rather than the one the event passes, so Apply works the same from
// OnStart and from a change.
class ActivateForGameMode final : public Component {
public:
    static const ObjectType<ActivateForGameMode> Type;

private:
    void OnEnable() override {
        _changes = Storage::GameSettings->OnGameModeChanged.Subscribe([this](Qelm::GameMode) { Apply(); });
    }
    void OnStart() override { Apply(); }
    // From here on a change of mode no longer reaches the listed objects, until OnEnable
    // subscribes again.
    void OnDisable() override { _changes.End(); }
    void Apply() {
        for (SceneObject* object : _objectsToActivate)
            object->SetActive(Storage::GameSettings->GameMode() == _gameMode);
    }

    Qelm::GameMode _gameMode = Qelm::GameMode::QuickPlay;
    std::vector<Ref<SceneObject>> _objectsToActivate;
    Subscription _changes;
};

const ObjectType<ActivateForGameMode> ActivateForGameMode::Type{
    "ActivateForGameMode",
    Field<&ActivateForGameMode::_gameMode>(),
    Field<&ActivateForGameMode::_objectsToActivate>(),
};

}  // namespace Vantrell::Game
