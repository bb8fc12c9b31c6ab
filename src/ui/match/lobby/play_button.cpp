// For scene files: the words and the state of the main menu's big button. Its press is MainMenu::Play.
#include "app/party/party_module.h"
#include "model/account/game_settings.h"
#include "model/account/player_account.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "ui/match/lobby/party_changes.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

// Keeps no readiness of its own: the words are read from the player's party card each time.
// Changes of party or mode go through Refresh, while changes of a card touch only the words.
class PlayButton final : public Component {
public:
    static const ObjectType<PlayButton> Type;

private:
    void OnEnable() override {
        _subscriptions = FollowPartyAndMode([this] {
            // Who was ready has agreed to another race than this one.
            if (PartyModule::InParty()) PartyModule::Instance().UnReady();
            Refresh();
        });
        // Comes for any member's card, though UpdateTerm looks only at the player's own. Readiness
        // has no part in the block, so a full Refresh isn't needed.
        _subscriptions.push_back(
            PartyModule::OnPlayerLobbyStateChangedEvent.Subscribe([this](const PartyModule::Card&) { UpdateTerm(); }));
    }
    void OnStart() override { Refresh(); }
    void OnDisable() override { _subscriptions.clear(); }

    void Refresh() {
        // Three in a party are blocked in a team mode but can play the others.
        const bool isBlocked = Storage::GameSettings->IsTeamGameMode() && !CanPlayDuos();
        GetComponent<QelmButton>()->SetIsInteractable(!isBlocked);
        _tooManyPlayersForDuosPrompt->SetActive(isBlocked);
        UpdateTerm();
    }

    // Without a party the first test decides, and the party is not dereferenced.
    static bool CanPlayDuos() { return !PartyModule::InParty() || PartyModule::TryGetParty()->Count() <= 2; }

    void UpdateTerm() {
        const Party* party = PartyModule::TryGetParty();
        const Party::Player* own = party ? party->GetPlayer(Storage::Account->PlayerId()) : nullptr;
        // The words name what a press would bring, not the present state: who is ready reads
        // MENU/NOT_READY. A party that has no card for the player counts as unready.
        _localize->SetTerm(!party ? "MENU/PLAY" : own && own->readytoplay() ? "MENU/NOT_READY" : "MENU/READY");
    }

    Ref<SceneObject> _tooManyPlayersForDuosPrompt;
    Ref<LocalizedText> _localize;
    std::vector<Subscription> _subscriptions;
};

const ObjectType<PlayButton> PlayButton::Type{
    "PlayButton",
    Required<&PlayButton::_tooManyPlayersForDuosPrompt>(),
    Required<&PlayButton::_localize>(),
};

}  // namespace Vantrell::Game
