/*
 * Chooses the quest days to show after a race and makes their cards. SummarizeQuests turns the
 * server's patches into one card for each advanced day, sorts them and fills up with other open
 * days to a minimum. The view calls it once in OnStart, keeps the result beside the days, and
 * makes the cards in OnFrame when the container is active.
 */
#include "ui/quests/quest_summary.h"

#include <algorithm>
#include <map>

#include "model/match/game_session_data.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/results/pacing.h"
#include "ui/results/post_game.h"

namespace Vantrell::Game {

namespace {

using QuestDays = std::vector<BattlePassState::QuestDay>;

// Checks indices that may come from the server. The sort relies on it too, as it reads Entry
// without asking.
bool HasObjectives(const QuestDays& days, int day) {
    return day >= 0 && day < std::ssize(days) && days[day].Entry && !days[day].Entry->quests.empty();
}

void SortByProgress(std::vector<QuestSummaryCard>& cards, const QuestDays& days) {
    std::ranges::stable_sort(cards, std::greater(), [&](const QuestSummaryCard& card) {
        const Qelm::BpQuestEntry& day = *days[card.Day].Entry;
        float best = 0;
        for (const auto& each : day.quests) best = std::max(best, GetQuestShare(each.progression, each.quest.goal));
        // Pairs compare from the left: a completed day at a share of 0.4 goes before an open one
        // at 0.9. Equal days keep their order, as the sort is stable.
        return std::pair(day.IsComplete(), best);
    });
}

// The first patch of a quest tells its day; of two for one objective the later one holds.
std::vector<QuestSummaryCard> FindAdvancedDays(const QuestDays& days,
                                               const Qelm::Network::GameServer::PostGamePlayerStatsMessage& race) {
    std::vector<QuestSummaryCard> cards;
    std::map<std::string, int> dayOfQuest;
    for (const auto& patch : race.questprogressionpatches()) {
        // emplace keeps the first entry, so patches of one quest with indices 3 and then 4 both go
        // to day 3.
        const int day = dayOfQuest.emplace(patch.questid(), patch.activequestindex()).first->second;
        if (!HasObjectives(days, day)) continue;
        auto card = std::ranges::find(cards, day, &QuestSummaryCard::Day);
        // Inserting may move the storage, so the iterator that it returns is taken. The gains
        // begin at 0 for each objective.
        if (card == cards.end()) card = cards.insert(card, {day, QuestGains(days[day].Entry->quests.size())});
        const int objective = patch.objectiveindex();
        if (objective >= 0 && objective < std::ssize(card->Gains)) card->Gains[objective] = patch.progressiondelta();
    }
    return cards;
}

}  // namespace

std::vector<QuestSummaryCard> SummarizeQuests(const QuestDays& days,
                                              const Qelm::Network::GameServer::PostGamePlayerStatsMessage& race,
                                              int minimum) {
    std::vector<QuestSummaryCard> cards = FindAdvancedDays(days, race), others;
    for (int day = 0; day < std::ssize(days); ++day) {
        const bool isOpen = HasObjectives(days, day) && !days[day].Entry->IsComplete();
        // Days that already have a card are left out, so none appears twice.
        if (isOpen && std::ranges::count(cards, day, &QuestSummaryCard::Day) == 0) others.push_back({day, {}});
    }
    SortByProgress(cards, days);
    SortByProgress(others, days);
    for (const QuestSummaryCard& other : others) {
        // The minimum fills up but never cuts: with 3, two advanced days are joined by one other,
        // and four stay four.
        if (std::ssize(cards) < minimum) cards.push_back(other);
    }
    return cards;
}

// Like the other panels of the results it lies on a slot, which hides where there is nothing to tell. Its cards are
// made once the summary has revealed their container, and fill their bars while that goes on.
class QuestProgressionSummaryView final : public Component, public ISequenceable {
public:
    static const ObjectType<QuestProgressionSummaryView> Type;

    bool SequenceFinished() const override { return _cards.empty(); }

private:
    void OnStart() override {
        const auto& race = Storage::GameSessionData->PlayerResultProgression;
        // The cards hold indices into this list, so it is kept until they are made.
        _days = Storage::BattlePass->Quests.ToArray();
        if (race && PostGame::GetProgression()) _cards = SummarizeQuests(_days, *race, _minimumQuestsToShow);
        if (_cards.empty()) GetObject()->SetActive(false);
    }

    void OnFrame() override {
        if (_cards.empty() || !_container->IsActive()) return;
        // Emptied before the first card is made, so later frames do nothing and SequenceFinished
        // turns true.
        for (const QuestSummaryCard& card : std::exchange(_cards, {}))
            QuestElement::Make(*_card, *_container, _days[card.Day], card.Gains);
        _onRevealed.Raise();
    }

    Ref<SceneObject> _card;  // a template
    Ref<SceneObject> _container;
    int _minimumQuestsToShow = 3;
    AuthoredEvent<> _onRevealed;

    QuestDays _days;
    std::vector<QuestSummaryCard> _cards;  // that are still to be made
};

const ObjectType<QuestProgressionSummaryView> QuestProgressionSummaryView::Type{
    "QuestProgressionSummaryView",
    Required<&QuestProgressionSummaryView::_card>(),
    Required<&QuestProgressionSummaryView::_container>(),
    Field<&QuestProgressionSummaryView::_minimumQuestsToShow>(),
    Field<&QuestProgressionSummaryView::_onRevealed>(),
};

}  // namespace Vantrell::Game
