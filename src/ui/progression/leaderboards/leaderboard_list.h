// The list of a board. It asks the screen that it lies in who is selected, and tells it of a tap on a row.
#pragma once

#include "model/messages/leaderboards.h"
#include "ui/common/lists/mixed_list.h"

namespace Vantrell::Game {

class LeaderboardScrollList final : public MixedList {
public:
    static const ObjectType<LeaderboardScrollList> Type;

    // Each begins at the top.
    void Populate(const LeaderboardPlayerList& rows, Qelm::GameMode mode);
    void Populate(const LeaderboardDuosList& rows);
    void PopulateEmpty() { Rows.Reset({}); }

    void ShowSelection(const std::string& id);

private:
    struct Templates {
        Ref<SceneObject> RankingElement, DuosElement, ElitesElement;
        static constexpr auto Fields();
    };

    void OnCreate() override;
    template <class View, class Row>
    void PopulateWith(const std::vector<Row>& rows);

    Templates _templates;
};

}  // namespace Vantrell::Game
