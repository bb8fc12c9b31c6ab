/*
 * Keeps four parts of the menu in step with the Elites play window and season. The headline and
 * the play button's guard ask for the state on every frame and touch their widgets only when it
 * has changed, while the season's countdown and the badge wait for events. The rules about time
 * and eligibility are asked of ElitesUtils and GetWindowHeadline, so the parts can't disagree
 * about them. They share no state with one another beyond what Storage and the preferences hold.
 */
#include "ui/elites/play_window.h"

#include "model/account/game_settings.h"
#include "model/preference.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/elites/elites_rules.h"
#include "ui/match/modes/game_mode_element.h"
#include "ui/menu/main_menu.h"
#include "widgets/button/qelm_button.h"
#include "widgets/labels/time_labels.h"

namespace Vantrell::Game {

namespace {

bool AreElitesChosen() { return Storage::GameSettings->GameMode() == Qelm::GameMode::Elites; }

}  // namespace

// Hides its object for as long as the mode isn't released, since there is no window to tell of.
class ElitesWindowTimerText final : public Component {
public:
    static const ObjectType<ElitesWindowTimerText> Type;

private:
    void OnStart() override {
        GetObject()->SetActive(ElitesUtils::IsGameModeReleased());
        // Called by hand so that the text is filled at the start and doesn't wait for the next
        // frame.
        OnFrame();
    }

    // No event tells of a window that opens or closes.
    void OnFrame() override {
        const ElitesCountdown headline = GetWindowHeadline(*Storage::GameModeStorage);
        // The exchange stores the new headline and hands back the old one. While both are equal
        // nothing is set, so the timer counts on undisturbed instead of being restarted on every
        // frame.
        if (std::exchange(_shown, headline) == headline) return;
        const bool isOpen = ElitesUtils::IsElitesTimeWindowActive();
        // Gold marks an open window; the empty value takes the gradient off again once it closes.
        _windowTimerText->SetGradient(isOpen ? std::optional(_goldGradient) : std::nullopt);
        _windowTimerText->SetGradientCoversMarkup(isOpen);
        _windowTimerText->SetTerm(std::string(headline.Term));
        _timer->SetSecondsRemaining(headline.GetSecondsLeft());
    }

    Ref<LocalizedText> _windowTimerText;
    Ref<LocalizationTimeManager> _timer;
    Gradient _goldGradient;
    ElitesCountdown _shown;
};

const ObjectType<ElitesWindowTimerText> ElitesWindowTimerText::Type{
    "ElitesWindowTimerText",
    Required<&ElitesWindowTimerText::_windowTimerText>(),
    Required<&ElitesWindowTimerText::_timer>(),
    Field<&ElitesWindowTimerText::_goldGradient>(),
};

// Counts down to the end of the season, and then to that of the next.
class ElitesSeasonTimeLeft final : public Component {
public:
    static const ObjectType<ElitesSeasonTimeLeft> Type;

private:
    void OnStart() override {
        _newCycles = GameModeStorage::OnEliteNewCycle.Subscribe([this] { SetTimeLeftSeason(); });
        SetTimeLeftSeason();
    }
    // Hands over the seconds that are left just once a cycle; the timer does the counting between.
    void SetTimeLeftSeason() {
        _timer->SetSecondsRemaining(Storage::GameModeStorage->ElitesCycleTimeData.GetTimeToEndSeconds());
    }

    Ref<LocalizationTimeManager> _timer;
    Subscription _newCycles;
};

const ObjectType<ElitesSeasonTimeLeft> ElitesSeasonTimeLeft::Type{"ElitesSeasonTimeLeft",
                                                                  Required<&ElitesSeasonTimeLeft::_timer>()};

// Beside the play button: puts it to sleep while no Elites race can start, and says why when it is pressed anyway.
class ElitesInteractiveButton final : public Component {
public:
    static const ObjectType<ElitesInteractiveButton> Type;

    // The result is dropped, because the call is made for the explanation that true asks for.
    // OnFrame passes false, since it only wants the answer.
    void OnDisabledButtonClick() {
        if (IsInCharge()) ElitesUtils::IsEligibleToPlay(true);
    }

private:
    void OnCreate() override {
        _button = GetComponent<QelmButton>();
        // From the press until the menu comes in again the button stays asleep, so a second press
        // can't start the same race twice.
        _presses = MainMenu::OnElitesPlayButtonPressedEvent.Subscribe([this] { _enteringElitesGame = true; });
        _returns = MainMenu::OnAnimInEvent.Subscribe([this] { _enteringElitesGame = false; });
    }

    void OnFrame() override {
        // While another mode is chosen the button is left exactly as it is, so this guard doesn't
        // override what holds for that mode.
        if (!IsInCharge()) return;
        const bool mayStart = !_enteringElitesGame && ElitesUtils::IsEligibleToPlay(false);
        if (mayStart != _button->IsInteractable()) _button->SetIsInteractable(mayStart);
    }

    // With the check switched off the guard applies whatever mode is chosen; with it on, only
    // while the Elites are.
    bool IsInCharge() const { return !_checkSelectedGameMode || AreElitesChosen(); }

    bool _checkSelectedGameMode = true;  // the button also starts the races of other modes

    Ref<QelmButton> _button;
    bool _enteringElitesGame = false;
    Subscription _presses, _returns;
};

const ObjectType<ElitesInteractiveButton> ElitesInteractiveButton::Type{
    "ElitesInteractiveButton",
    Field<&ElitesInteractiveButton::_checkSelectedGameMode>(),
    Operation<&ElitesInteractiveButton::OnDisabledButtonClick>(),
};

const ObjectType<ElitesNotification> ElitesNotification::Type{
    "ElitesNotification",
    Required<&ElitesNotification::_notification>(),
    Field<&ElitesNotification::_gameModeUnlockedNotification>(),
    Field<&ElitesNotification::_windowOpenNotification>(),
};

// The subscription lasts only while the component is enabled. Refreshing here makes up for
// triggers raised in the meantime.
void ElitesNotification::OnEnable() {
    _triggers = RefreshElitesNotification.Subscribe([this] { RefreshNotification(); });
    RefreshNotification();
}

void ElitesNotification::RefreshNotification() {
    // Anything but 1 counts as not yet claimed.
    const bool isNewMode = _gameModeUnlockedNotification && ReadPreference<int>("HAS_CLAIMED_ELITES_GAME_MODE") != 1;
    const bool isNewWindow = _windowOpenNotification && ElitesUtils::IsElitesTimeWindowActive() &&
                             ReadPreference<int>(GameSettings::HasHadElitesSelectedKey) != 1;
    // Either reason is enough to show the badge, but a chosen or locked mode overrules both: a
    // player with the Elites selected sees no badge even if the card is still unclaimed.
    _notification->SetActive((isNewMode || isNewWindow) && !AreElitesChosen() &&
                             !GameModeElement::IsLocked(Qelm::GameMode::Elites));
}

}  // namespace Vantrell::Game
