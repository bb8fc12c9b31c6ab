// The list of a board. It asks the screen that it lies in who is selected, and tells it of a tap on a row.
#pragma once

#include "model/messages/leaderboards.h"
#include "widgets/lists/mixed_list.h"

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
    bool IsOwnRowInSight() const;
    template <class View, class Row, class Own>
    void PopulateWith(const std::vector<Row>& rows, const Own& own, std::string Row::*id);

    Templates _templates;
    Ref<SceneObject> _ownPlace;  // below the list, while the player's own row is out of sight
    float _roomOfOwnPlace = 0;   // by which the list is longer without it
    int64_t _ownIndex = 0;       // behind the last when it isn't among them
    bool _hasBoard = false;
};

}  // namespace Vantrell::Game
