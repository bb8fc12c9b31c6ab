// The quests of a season pass, week by week. Days that the server hasn't opened are listed too, as locked or still to
// come.
#pragma once

#include <vector>

#include "model/season/battle_pass_state.h"
#include "platform/lists/row_models.h"

namespace Vantrell::Game {

class QuestsList final : public RecyclingList {
public:
    static const ObjectType<QuestsList> Type;

    using Days = std::vector<BattlePassState::QuestDay>;
    static std::vector<Days> GetQuestsByWeek(const Days& days);  // a week without quests stays, empty

    struct Data {
        DateTime StartTime;
        int CurrentDayIndex = 0;
    };

private:
    void OnEnable() override { CountAsSeen(); }
    void OnStart() override;
    void CountAsSeen();
    void Populate();

    std::unique_ptr<RowView> CreateViewsHolder(int) override { return MakeView(*_week); }
    void UpdateViewsHolder(RowView& view) override;

    Ref<SceneObject> _week;     // a template
    Ref<SceneObject> _waiting;  // stands in until there are quests

    Data _season;
    RowModels<Days> _weeks{*this};
    Subscription _changes;
};

}  // namespace Vantrell::Game
