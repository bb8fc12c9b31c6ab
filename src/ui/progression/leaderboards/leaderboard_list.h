// The list of a board. It asks the screen that it lies in who is selected, and tells it of a tap on a row.
#pragma once

#include "model/messages/leaderboards.h"
#include "ui/common/lists/mixed_list.h"

namespace Vantrell::Game {

class LeaderboardScrollList final : public MixedList {
public:
    static const ObjectType<LeaderboardScrollList> Type;

    // Each begins at the top.
    void Populate(const LeaderboardPlayerResponse& board, Qelm::GameMode mode);
    void Populate(const GetDuosLeaderboardResponse& board);
    void PopulateEmpty();  // until there is a board

    void ShowSelection(const std::string& id);

private:
    struct Templates {
        Ref<SceneObject> RankingElement, DuosElement, ElitesElement;
        static constexpr auto Fields();
    };

    void OnCreate() override;
    void OnLateFrame() override;
    template <class View, class Row, class Own>
    void PopulateWith(const std::vector<Row>& rows, const Own& own, std::string Row::*id);

    Templates _templates;
    Ref<SceneObject> _ownPlace;  // lies over the list while the player's own row is out of sight
    int64_t _ownIndex = 0;       // behind the last when it isn't among them
    bool _hasBoard = false;
};

}  // namespace Vantrell::Game
