// The card of one quest day, in the list of the season pass and after a race. Its root holds the day, each row picks
// one objective, and small leaves (quest_leaves.cpp) show one thing each; they find what they need among their parents.
#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "model/season/battle_pass_state.h"
#include "platform/objects/component.h"
#include "platform/objects/sub_element.h"

namespace Vantrell::Game {

using QuestGains = std::vector<int>;  // what a race has added, by objective; may be shorter than the day

float GetQuestShare(int progression, int goal);  // not capped at 1, and 0 without a goal

class QuestElement final : public Component,
                           public Utils::IContextProvider<const Qelm::BpQuestEntry*>,
                           public Utils::IContextProvider<const Qelm::BpQuestPickerDefinition*> {
public:
    static const ObjectType<QuestElement> Type;

    // A copy of the template as the last child, filled.
    static void Make(const SceneObject& card, SceneObject& parent, const BattlePassState::QuestDay& day,
                     QuestGains gains = {});

    void Initialize(const BattlePassState::QuestDay& day, QuestGains gains);
    int GetGain(int objective) const { return objective < std::ssize(_gains) ? _gains[objective] : 0; }

private:
    void GetContext(const Qelm::BpQuestEntry*& entry) const override { entry = _day.Entry.get(); }
    void GetContext(const Qelm::BpQuestPickerDefinition*& picker) const override { picker = &_day.Picker; }

    BattlePassState::QuestDay _day;
    QuestGains _gains;
};

void WarnOfQuestElement(const Component& element, std::string_view complaint);  // follows the object's name

// One that lacks something says so, and stays as it was.
template <class T>
class QuestSubElement : public Component, public Utils::ISubElement<T> {
public:
    void Refresh(T& parent) final {
        if (!Initialize()) return WarnOfQuestElement(*this, " failed to initialize.");
        Show(parent);
    }

protected:
    virtual bool Initialize() { return true; }
    virtual void Show(T& parent) = 0;

    // These fill their first argument, or warn and give false.
    template <class Context>
    bool FindContext(const Context*& context, std::string_view complaint) const {
        const auto* provider =
            GetObject()->template GetComponentInParent<Utils::IContextProvider<const Context*>>(Inactive::Include);
        context = provider ? provider->Context() : nullptr;
        if (!context) WarnOfQuestElement(*this, complaint);
        return context != nullptr;
    }

    template <class Part>
    bool FindPart(Ref<Part>& part, std::string_view complaint) const {
        if (!part) part = GetComponent<Part>();
        if (!part) WarnOfQuestElement(*this, complaint);
        return part.Get() != nullptr;
    }
};

// The row of one objective.
class QuestView final : public QuestSubElement<QuestElement>, public Utils::IContextProvider<const Qelm::QuestEntry*> {
public:
    static const ObjectType<QuestView> Type;

    enum class TargetQuest : int { First, Second };
    friend constexpr auto DeclaredNames(TargetQuest) {
        return std::array{std::pair{TargetQuest::First, "First"}, std::pair{TargetQuest::Second, "Second"}};
    }

    int GetGain() const { return _gain; }

private:
    bool Initialize() override { return FindContext(_day, " needs a quest context to function."); }
    void Show(QuestElement& card) override;
    void GetContext(const Qelm::QuestEntry*& objective) const override { objective = _targetQuest; }

    TargetQuest _questIndex = TargetQuest::First;
    bool _selfManageVisibility = true;

    const Qelm::BpQuestEntry* _day = nullptr;
    const Qelm::QuestEntry* _targetQuest = nullptr;
    int _gain = 0;
};

}  // namespace Vantrell::Game
