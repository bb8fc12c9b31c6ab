// The rows of a board: of a player, of a player in the Elites with what the place wins, and of a team. The same rows
// stand below the list for the player's own place, where they may also tell why there is none.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "model/messages/leaderboards.h"
#include "platform/text/localized_text.h"
#include "widgets/lists/highlight_element.h"

namespace Vantrell::Game {

class ElitesRewardIcons;
class PlayerIcon;

// Why the player isn't on that board; empty for a mode without one.
std::string GetMissingRowTerm(LeaderboardTime time, Qelm::GameMode gameMode);

class LeaderboardElement : public Component {
public:
    static const ObjectType<LeaderboardElement> Type;

    const std::string& Id() const { return _id; }  // of the player or the team
    void SetEmpty(LeaderboardTime timeContext, Qelm::GameMode gameMode);
    void OnClick();

    HighlightElement Highlight;

protected:
    void SetPlace(const LeaderboardRow& row, std::string id, int rating, std::function<void()> action);

private:
    Ref<Text> _number, _rating;
    Ref<Graphic> _placeDisc;
    std::vector<Color> _placeColors;  // of the first places; the last one holds for all others
    Ref<SceneObject> DataContainer, MissingDataContainer;
    Ref<LocalizedText> _missingData;

    std::string _id;
    std::function<void()> _action;
};

class PlayerLeaderboardElement : public LeaderboardElement {
public:
    static const ObjectType<PlayerLeaderboardElement> Type;
    virtual void Set(const LeaderboardPlayerRow& row, std::function<void()> action, LeaderboardContext context);

private:
    Ref<Text> _level, _username, _clanName;
    Ref<PlayerIcon> _icon;
    Ref<SceneObject> _ownMark;  // shown in the local player's row
};

class ElitesLeaderboardElement final : public PlayerLeaderboardElement {
public:
    static const ObjectType<ElitesLeaderboardElement> Type;
    void Set(const LeaderboardPlayerRow& row, std::function<void()> action, LeaderboardContext context) override;

private:
    Ref<ElitesRewardIcons> _rewards;
};

class DuosLeaderboardElement final : public LeaderboardElement {
public:
    static const ObjectType<DuosLeaderboardElement> Type;
    void Set(const LeaderboardDuosRow& row, std::function<void()> action, LeaderboardContext context);

private:
    Ref<Text> _teamName;
};

}  // namespace Vantrell::Game
