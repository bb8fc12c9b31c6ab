/*
 * Fills a quest card from the top down. Make clones the template and hands the day to Initialize,
 * which refreshes the card's sub-elements; each QuestView then picks its objective and refreshes
 * the elements beneath it.
 */
#include "ui/quests/quest_card.h"

#include "foundation/log.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

float GetQuestShare(int progression, int goal) {
    return goal > 0 ? static_cast<float>(progression) / static_cast<float>(goal) : 0;
}

void WarnOfQuestElement(const Component& element, std::string_view complaint) {
    Core::Log::Loggers::Scene.Warn("{0}{1}", element.GetObject()->Name, complaint);
}

const ObjectType<QuestElement> QuestElement::Type{"QuestElement"};

void QuestElement::Make(const SceneObject& card, SceneObject& parent, const BattlePassState::QuestDay& day,
                        QuestGains gains) {
    if (auto* element = card.Clone(&parent)->GetComponent<QuestElement>()) element->Initialize(day, std::move(gains));
}

void QuestElement::Initialize(const BattlePassState::QuestDay& day, QuestGains gains) {
    _day = day;
    _gains = std::move(gains);
    // Day and gains must be stored by now, since the rows read both during this call.
    Utils::ISubElement<QuestElement>::RefreshChildComponents(*this);
}

const ObjectType<QuestView> QuestView::Type{
    "QuestView",
    Field<&QuestView::_questIndex>(),
    Field<&QuestView::_selfManageVisibility>(),
};

void QuestView::Show(QuestElement& card) {
    const int index = static_cast<int>(_questIndex);
    _targetQuest = index < std::ssize(_day->quests) ? &_day->quests[index] : nullptr;
    _gain = card.GetGain(index);
    // The row is switched on before the refresh, which passes over inactive children. In a day
    // with one objective, Second gets no target and its children aren't refreshed.
    if (_selfManageVisibility) GetObject()->SetActive(_targetQuest != nullptr);
    if (_targetQuest) Utils::ISubElement<QuestView>::RefreshChildComponents(*this, Inactive::Skip);
}

}  // namespace Vantrell::Game
