/*
 * Shows the quests of the active pass week by week. At the start and on each change of the model's
 * quests, Populate groups the days into weeks and resets the recycling list with them. Each row is
 * filled through UpdateViewsHolder, where a WeekElement makes one card for each day from the
 * template that fits its state, then refreshes the small elements that show its number and
 * countdown. QuestsSafetyNet stands apart and asks the server when the model is empty.
 */
#include "ui/quests/quests_list.h"

#include <algorithm>

#include "app/online/question.h"
#include "app/online/social_server.h"
#include "foundation/log.h"
#include "foundation/time/clock.h"
#include "model/display/quest_state.h"
#include "model/messages/rewards.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/quests/quest_card.h"
#include "widgets/labels/time_labels.h"

namespace Vantrell::Game {

namespace {

constexpr int DaysAWeek = 7;

struct QuestCardTemplate {
    QuestState State = QuestState::None;
    Ref<SceneObject> Card;

    static constexpr auto Fields() {
        return FieldList(Field<&QuestCardTemplate::State>(), Field<&QuestCardTemplate::Card>());
    }
};

// One week: a heading and a card for each of its days.
class WeekElement final : public Component {
public:
    static const ObjectType<WeekElement> Type;

    // Index and Start are set first, because the sub-elements refreshed at the end read them. The
    // cards need no part in that refresh, as Make has already filled each one.
    void Initialize(const QuestsList::Days& days, int weekIndex, const QuestsList::Data& season) {
        Index = weekIndex;
        // Week 2 begins 14 days after the season.
        Start = season.StartTime + TimeSpan::FromDays(weekIndex * DaysAWeek);
        // A row may be filled more than once, for new quests or another week, so the cards of the
        // last filling go first.
        for (SceneObject* card : _content->GetChildren()) card->DestroyNow();
        for (const BattlePassState::QuestDay& day : days) {
            const QuestState state =
                Utils::Extensions::DetermineQuestState(day.Entry.get(), day.Picker, season.CurrentDayIndex);
            // A day without a card is passed over, and the rest of the week is still built.
            if (const SceneObject* card = FindCard(state)) QuestElement::Make(*card, *_content, day);
        }
        Utils::ISubElement<WeekElement>::RefreshChildComponents(*this);
    }

    int Index = 0;
    DateTime Start;

private:
    // The first one stands in for those that are missing.
    const SceneObject* FindCard(QuestState state) const {
        // A missing state falls back to the first template without a word; the warning is for a
        // list with no templates at all.
        const auto fitting = std::ranges::find(_cards, state, &QuestCardTemplate::State);
        if (!_cards.empty()) return (fitting == _cards.end() ? _cards.front() : *fitting).Card;
        Core::Log::Loggers::Scene.Warn("There is no card for quests in the state {0}", state);
        return nullptr;
    }

    Ref<SceneObject> _content;
    std::vector<QuestCardTemplate> _cards;
};

const ObjectType<WeekElement> WeekElement::Type{"WeekElement", Required<&WeekElement::_content>(),
                                                Field<&WeekElement::_cards>()};

// Weeks count from 0, so the first one has a name instead of a number.
class WeekIndex final : public QuestSubElement<WeekElement> {
public:
    static const ObjectType<WeekIndex> Type;

private:
    bool Initialize() override { return FindPart(_label, " requires a LocalizationParamsManager to function."); }

    void Show(WeekElement& week) override {
        _label->SetParameter(_parameter, week.Index);
        _label->SetTerm(week.Index == 0 ? _firstWeekTerm : _term);
    }

    Ref<LocalizedText> _label;
    std::string _parameter = "WEEK";
    TermName _term, _firstWeekTerm;
};

const ObjectType<WeekIndex> WeekIndex::Type{
    "WeekIndex",
    Field<&WeekIndex::_label>(),
    Field<&WeekIndex::_parameter>(),
    Field<&WeekIndex::_term>(),
    Field<&WeekIndex::_firstWeekTerm>(),
};

class WeekRevealTimer final : public QuestSubElement<WeekElement> {
public:
    static const ObjectType<WeekRevealTimer> Type;

private:
    bool Initialize() override { return FindPart(_countdown, " requires a CountdownTimer to function."); }

    void Show(WeekElement& week) override {
        // The cast drops the fraction, so the timer already hides in the last second before the
        // start. A week that has begun gives 0 or less and hides as well.
        const int seconds = static_cast<int>((week.Start - Current<Clock>().UtcNow()).TotalSeconds());
        if (_selfManageVisibility) GetObject()->SetActive(seconds > 0);
        _countdown->Set(seconds);
    }

    Ref<CountdownTimer> _countdown;
    bool _selfManageVisibility = true;
};

const ObjectType<WeekRevealTimer> WeekRevealTimer::Type{"WeekRevealTimer", Field<&WeekRevealTimer::_countdown>(),
                                                        Field<&WeekRevealTimer::_selfManageVisibility>()};

class HideAfterFirstWeek final : public QuestSubElement<WeekElement> {
public:
    static const ObjectType<HideAfterFirstWeek> Type;

private:
    // Set both ways, as the same row may later hold another week.
    void Show(WeekElement& week) override { GetObject()->SetActive(week.Index == 0); }
};

const ObjectType<HideAfterFirstWeek> HideAfterFirstWeek::Type{"HideAfterFirstWeek"};

// Asks for the quests whenever it is shown and the model has none.
class QuestsSafetyNet final : public Component {
public:
    static const ObjectType<QuestsSafetyNet> Type;

private:
    void OnEnable() override {
        const auto pass = Storage::BattlePass->TryGetActiveBattlePass();
        // The request needs the id of the pass, so without an active one nothing is asked.
        if (pass && Storage::BattlePass->Quests.Count() == 0) _quests.Ask(GetBattlePassQuestsRequest{pass->Config.id});
    }

    Question _quests;
};

const ObjectType<QuestsSafetyNet> QuestsSafetyNet::Type{"QuestsSafetyNet"};

}  // namespace

const ObjectType<QuestsList> QuestsList::Type{
    "QuestsList",
    RecyclingList::Type,
    Required<&QuestsList::_week>(),
    Required<&QuestsList::_waiting>(),
};

std::vector<QuestsList::Days> QuestsList::GetQuestsByWeek(const Days& days) {
    std::vector<Days> weeks;
    for (const BattlePassState::QuestDay& day : days) {
        // Days 0 to 6 fall into week 0 and day 7 begins week 1. A negative day is counted as day
        // 0.
        const size_t week = std::max(day.Picker.day, 0) / DaysAWeek;
        // Grows as far as the day needs, so the days may come in any order. A week without days
        // keeps an empty place, and so the index in the result stays the number of the week.
        if (weeks.size() <= week) weeks.resize(week + 1);
        weeks[week].push_back(day);
    }
    return weeks;
}

void QuestsList::OnStart() {
    _changes = Storage::BattlePass->Quests.OnChangedEvent.Subscribe([this] { Populate(); });
    // Fills the list from what the model already holds; later changes come through the
    // subscription.
    Populate();
}

// They may also come while another tab is open.
void QuestsList::CountAsSeen() {
    BattlePassState& passes = *Storage::BattlePass;
    const auto pass = passes.TryGetActiveBattlePass();
    // With no quests there is nothing to have seen, so the stored count stays as it was.
    if (!pass || passes.Quests.Count() == 0) return;
    passes.SetLastSeenQuestCount(pass->Config.id, passes.QuestCount());
    pass->Progression.TriggerOnUpdate();  // for the badges that told of new quests
}

void QuestsList::Populate() {
    if (IsWorking()) CountAsSeen();
    const BattlePassState& passes = *Storage::BattlePass;
    const auto pass = passes.TryGetActiveBattlePass();
    // Leaving here keeps the waiting object and any weeks shown before as they are.
    if (!pass || passes.Quests.Count() == 0) return;
    const DateTime start = pass->Config.startTime;
    // Whole days since the start, counted from 0: after 36 hours it is 1. It is stored before the
    // weeks are reset, since rows filled from then on read it.
    _season = {start, static_cast<int>((Current<Clock>().UtcNow() - start).TotalDays())};
    _waiting->SetActive(false);
    _weeks.Reset(GetQuestsByWeek(passes.Quests.GetItems()));
}

void QuestsList::UpdateViewsHolder(RowView& view) {
    // The item's index is also the number of its week, which holds because GetQuestsByWeek leaves
    // no week out.
    view.Root->GetComponent<WeekElement>()->Initialize(_weeks[view.ItemIndex], view.ItemIndex, _season);
}

}  // namespace Vantrell::Game
