// For scene files: what claims, counts and explains the tickets. None of it changes the model; answers do.
#include <algorithm>
#include <functional>
#include <optional>
#include <utility>

#include "app/online/social_server.h"
#include "app/screens/scene_manager.h"
#include "model/account/game_settings.h"
#include "model/items/animals.h"
#include "model/messages/leagues.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/elites/elites_rules.h"
#include "ui/menu/main_menu.h"
#include "widgets/currency/floating_text.h"
#include "widgets/labels/counting_text.h"
#include "widgets/labels/time_labels.h"
#include "widgets/sequencer/sequencer.h"

namespace Vantrell::Game {

namespace {

int CountHeldTickets() { return Storage::GameModeStorage->ElitesPlayerCycleState.CurrentElitesTickets; }

}  // namespace

// Asks once for each window, and again when it is shown anew or a season begins, at a moment when the player can watch
// the tickets come.
class ElitesTicketsClaimer final : public Component {
public:
    static const ObjectType<ElitesTicketsClaimer> Type;

private:
    void OnEnable() override {
        _newCycles = GameModeStorage::OnEliteNewCycle.Subscribe([this] { StartClaiming(); });
        _lostRequests = SocialServer::OnRequestLost.Subscribe([this](const Request& lost) {
            if (lost.As<ClaimElitesTicketsRequest>()) StartClaiming();
        });
        StartClaiming();
    }
    void OnDisable() override {
        _newCycles.End();
        _lostRequests.End();
    }

    void StartClaiming() {
        _claims.Stop();
        _claims = StartRoutine(KeepClaiming());
    }

    static int64_t GetWindowStart() { return Storage::GameModeStorage->GetElitesPlayWindow().GetStartTimeMillisUtc(); }

    Routine KeepClaiming() {
        co_await NextFrame();
        while (true) {
            while (!AllConditionsForClaimingEliteTickets()) co_await Seconds(1);
            SocialServer::Instance().SendRequest(ClaimElitesTicketsRequest());
            const int64_t claimedWindow = GetWindowStart();
            while (GetWindowStart() == claimedWindow) co_await Seconds(1);
        }
    }

    static bool AllConditionsForClaimingEliteTickets() {
        return ElitesUtils::IsElitesTimeWindowActive() && SceneManager::IsSceneLoaded(Scene::MainMenu) &&
               SceneManager::GetLoadedScenesCount() == 1 && Storage::Animals->HasEliteAnimal() &&
               Storage::GameSettings->GameMode() == Qelm::GameMode::Elites &&
               SocialServer::Instance().IsConnectedAndAuthenticated();
    }

    RoutineHandle _claims;
    Subscription _newCycles, _lostRequests;
};

const ObjectType<ElitesTicketsClaimer> ElitesTicketsClaimer::Type{"ElitesTicketsClaimer"};

// The counter. It follows the model, but takes a ticket off at the press on the play button already, and puts it back
// when no race comes of it.
class ElitesTickets final : public Component {
public:
    static const ObjectType<ElitesTickets> Type;

private:
    void OnEnable() override {
        const auto follow = [this](auto& event, auto handler) { _subscriptions.push_back(event.Subscribe(handler)); };
        follow(SocialServer::OnNetworkSuccessEvent, std::bind_front(&ElitesTickets::SuccessCallback, this));
        follow(MainMenu::OnAnimInEvent, [this] { SetTicketsNumber(); });
        follow(MainMenu::OnElitesPlayButtonPressedEvent, [this] { UpdateTicketsVisuals(CountHeldTickets(), -1); });
        SetTicketsNumber();
    }
    void OnDisable() override { _subscriptions.clear(); }
    void OnFrame() override {
        if (_held != CountHeldTickets()) SetTicketsNumber();
        _ticketsText->GetComponent<Text>()->SetColor(_ticketsText->GetShown() > 0 ? Color::White : _noneLeft);
    }

    void SuccessCallback(const Request*, const Response& response) {
        if (const auto* claim = response.As<ClaimElitesTicketsResponse>(); claim && claim->ElitesTicketsGained > 0)
            UpdateTicketsVisuals(CountHeldTickets() - claim->ElitesTicketsGained, claim->ElitesTicketsGained);
    }

    void SetTicketsNumber() {
        _held = CountHeldTickets();
        _ticketsText->Set(std::max(0, _held));
    }

    void UpdateTicketsVisuals(int before, int change) {
        _held = CountHeldTickets();
        FloatingText::TrySpawn(*_parentRectTransform, 0, change);
        _ticketsText->Set(std::max(0, before));
        _ticketsText->CountTo(std::max(0, before + change), 1);
        _ticketBounce->Play();
    }

    Ref<CountingText> _ticketsText;
    Ref<SceneObject> _parentRectTransform;  // of the amounts that rise
    Ref<Core::Sequencer> _ticketBounce;
    Color _noneLeft{1, 0, 0, 1};
    int _held = 0;  // as last heard from the model
    std::vector<Subscription> _subscriptions;
};

const ObjectType<ElitesTickets> ElitesTickets::Type{
    "ElitesTickets",
    Required<&ElitesTickets::_ticketsText>(),
    Required<&ElitesTickets::_parentRectTransform>(),
    Required<&ElitesTickets::_ticketBounce>(),
    Field<&ElitesTickets::_noneLeft>(),
};

// Says how many tickets the next window brings, and when.
class ElitesTicketsInfoBubble final : public Component {
public:
    static const ObjectType<ElitesTicketsInfoBubble> Type;

private:
    void OnEnable() override {
        const ElitesCountdown next = GetTimeUntilNextTickets(*Storage::GameModeStorage);
        _text->SetTerm(std::string(next.Term));
        _text->SetParameter("TICKETS", CountNextTickets());
        _timer->SetSecondsRemaining(next.GetSecondsLeft());
    }

    Ref<LocalizedText> _text;
    Ref<LocalizationTimeManager> _timer;
};

const ObjectType<ElitesTicketsInfoBubble> ElitesTicketsInfoBubble::Type{
    "ElitesTicketsInfoBubble",
    Required<&ElitesTicketsInfoBubble::_text>(),
    Required<&ElitesTicketsInfoBubble::_timer>(),
};

// The plain number, on the card of the mode.
class ElitesTicketsIndicator final : public Component {
public:
    static const ObjectType<ElitesTicketsIndicator> Type;

private:
    void OnStart() override { OnFrame(); }
    // No event tells of a window that opens or closes.
    void OnFrame() override {
        const int playable = CountPlayableTickets(*Storage::GameModeStorage);
        if (std::exchange(_shown, playable) != playable) _ticketText->SetText(std::to_string(playable));
    }

    Ref<Text> _ticketText;
    std::optional<int> _shown;
};

const ObjectType<ElitesTicketsIndicator> ElitesTicketsIndicator::Type{"ElitesTicketsIndicator",
                                                                      Required<&ElitesTicketsIndicator::_ticketText>()};

}  // namespace Vantrell::Game
