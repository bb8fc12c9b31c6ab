// What follows the tabs of the boards' screen: the tabs' own buttons, the heading, and whatever only some boards show.
#include <algorithm>

#include "foundation/log.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "ui/leaderboards/leaderboards.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

namespace {

// It goes on following while its object is hidden, so that object is active in the file.
class TabFollower : public Component {
protected:
    // Follow calls this on each change of tabs, so a button that isn't offered for one board comes
    // back with the next that offers it.
    void ShowButton(bool isOffered, bool isChosen) const {
        GetObject()->SetActive(isOffered);
        const Ref<QelmButton> button = GetComponent<QelmButton>();
        isChosen ? button->ToggleSelect() : button->ToggleDeselect();
    }

    Ref<Leaderboards> _screen;

private:
    // Gets the tabs as they are after the change. The screen sets its own state before it raises
    // the event, so what an override asks of _screen fits the tabs it is given.
    virtual void Follow(const LeaderboardTuple& tabs) = 0;

    void OnCreate() final {
        _screen = GetObject()->GetComponentInParent<Leaderboards>();
        // Follow is virtual, so the one subscription here reaches each derived class. The screen
        // raises the first change from its OnStart, and a follower that subscribes later would
        // miss it.
        if (_screen) return void(_changes = _screen->OnTabsChanged.Subscribe<&TabFollower::Follow>(this));
        Core::Log::Loggers::Scene.Error("Leaderboard Game Mode Tab missing Leaderboards scene");
        // Without a screen there is nothing to follow, so the object is hidden and _screen stays
        // null.
        GetObject()->SetActive(false);
    }

    Subscription _changes;
};

// One button for one game mode, offered if the screen lists that mode. A tap changes nothing here:
// the screen takes the mode and its event comes back through Follow to mark the button.
class LeaderboardGameModeTab final : public TabFollower {
public:
    static const ObjectType<LeaderboardGameModeTab> Type;
    void OnClick() { _screen->SetGameModeTab(_gameMode); }

private:
    void Follow(const LeaderboardTuple& tabs) override {
        ShowButton(_screen->IsGameModeTabActive(_gameMode), tabs.GameMode == _gameMode);
    }

    Qelm::GameMode _gameMode = Qelm::GameMode::QuickPlay;
};
const ObjectType<LeaderboardGameModeTab> LeaderboardGameModeTab::Type{"LeaderboardGameModeTab",
                                                                      Field<&LeaderboardGameModeTab::_gameMode>(),
                                                                      Operation<&LeaderboardGameModeTab::OnClick>()};

// One button for one context. Which contexts are offered depends on the game mode, so the button
// may come and go as the mode changes, even when its own context stays chosen.
class LeaderboardContextTab final : public TabFollower {
public:
    static const ObjectType<LeaderboardContextTab> Type;
    void OnClick() { _screen->SetContextTab(_context); }

private:
    void Follow(const LeaderboardTuple& tabs) override {
        ShowButton(_screen->IsContextTabActive(_context), tabs.Context == _context);
    }

    LeaderboardContext _context = LeaderboardContext::Global;
};
const ObjectType<LeaderboardContextTab> LeaderboardContextTab::Type{
    "LeaderboardContextTab", Field<&LeaderboardContextTab::_context>(), Operation<&LeaderboardContextTab::OnClick>()};

// One button for the current or the previous period. Both are offered on every board, but the
// caption changes with the game mode.
class LeaderboardTimeTab final : public TabFollower {
public:
    static const ObjectType<LeaderboardTimeTab> Type;
    void OnClick() { _screen->SetTimeTab(_time); }

private:
    void Follow(const LeaderboardTuple& tabs) override {
        ShowButton(true, tabs.Time == _time);
        Utils::Extensions::SafeSetActive(_timeTab, tabs.Time == _time);
        const bool isCurrent = _time == LeaderboardTime::Current;
        // Boards of the Elites run by the week and the others by the season, so the current tab
        // reads THIS_WEEK or THIS_SEASON.
        if (tabs.GameMode == Qelm::GameMode::Elites) {
            _caption->SetTerm(isCurrent ? "LEADERBOARDS/THIS_WEEK" : "LEADERBOARDS/LAST_WEEK");
        } else {
            _caption->SetTerm(isCurrent ? "LEADERBOARDS/THIS_SEASON" : "LEADERBOARDS/LAST_SEASON");
        }
    }

    LeaderboardTime _time = LeaderboardTime::Current;
    Ref<LocalizedText> _caption;
    Ref<SceneObject> _timeTab;  // only shown for this period
};
const ObjectType<LeaderboardTimeTab> LeaderboardTimeTab::Type{
    "LeaderboardTimeTab",
    Field<&LeaderboardTimeTab::_time>(),
    Required<&LeaderboardTimeTab::_caption>(),
    Field<&LeaderboardTimeTab::_timeTab>(),
    Operation<&LeaderboardTimeTab::OnClick>(),
};

// Beside a label.
class LeaderboardHeader final : public TabFollower {
public:
    static const ObjectType<LeaderboardHeader> Type;

private:
    void Follow(const LeaderboardTuple& tabs) override {
        constexpr const char* termsByContext[] = {"LABEL/GLOBAL", "LABEL/FRIENDS", "LEADERBOARDS/TOP_50"};
        // The context's number is the index, so the terms have to stand in the order of the enum,
        // with one for each value.
        Ref(GetComponent<LocalizedText>())->SetTerm(termsByContext[static_cast<int>(tabs.Context)]);
    }
};
const ObjectType<LeaderboardHeader> LeaderboardHeader::Type{"LeaderboardHeader"};

// Its object is active for the boards that match; with `_toSetIfCondition` off, for the others.
class SetActiveOfTab final : public TabFollower {
public:
    static const ObjectType<SetActiveOfTab> Type;

private:
    void Follow(const LeaderboardTuple& tabs) override {
        // Both conditions have to hold, and one that isn't set holds for any board: value_or then
        // compares the tabs' context with itself.
        const bool matches = (_gameModeToMatch.empty() || std::ranges::count(_gameModeToMatch, tabs.GameMode) > 0) &&
                             _contextToMatch.value_or(tabs.Context) == tabs.Context;
        // With Elites as the only mode to match and the flag off, an Elites board gives true ==
        // false and hides the object, while QuickPlay gives false == false and shows it.
        GetObject()->SetActive(matches == _toSetIfCondition);
    }

    bool _toSetIfCondition = true;
    std::vector<Qelm::GameMode> _gameModeToMatch;       // none: any
    std::optional<LeaderboardContext> _contextToMatch;  // likewise
};
const ObjectType<SetActiveOfTab> SetActiveOfTab::Type{
    "SetActiveOfTab",
    Field<&SetActiveOfTab::_toSetIfCondition>(),
    Field<&SetActiveOfTab::_gameModeToMatch>(),
    Field<&SetActiveOfTab::_contextToMatch>(),
};

}  // namespace

}  // namespace Vantrell::Game
