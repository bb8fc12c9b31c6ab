// Looking for players: what the typed text means, and the list of those whom the server has found.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "model/social/friend.h"
#include "widgets/lists/mixed_list.h"

namespace Vantrell::Game {

// "ann" or "ann#12".
struct PlayerQuery {
    static std::string SanitizeInput(std::string text);  // only what names and codes are made of stays
    static PlayerQuery Split(std::string_view text);     // what is no number after the "#" is no code

    // For the own list: a part of the name in any letter case, and the first digits of the code.
    bool Fits(const Friend& player) const;

    bool operator==(const PlayerQuery&) const = default;

    std::string Name;
    std::optional<int> Code;
};

// Rows of players, or else a single message.
class PlayerList : public MixedList {
public:
    static const ObjectType<PlayerList> Type;

protected:
    virtual void OnClicked(const Friend& player) = 0;
    virtual bool IsSelected(const Friend&) const { return false; }

    void OnCreate() override;
    void ShowPlayers(const FriendList& players);
    void ShowMessage(std::string term);

private:
    class PlayerView;

    Ref<SceneObject> _playerTemplate, _messageTemplate;
};

class FriendSearchList final : public PlayerList {
public:
    static const ObjectType<FriendSearchList> Type;

    void SetLoading();
    void OnResultsReceived(std::vector<Friend> results);
    void ClearResults();

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnClicked(const Friend& player) override;
    void ShowResults();

    Ref<SceneObject> _loading;

    std::vector<Friend> _rawResults;
    Subscription _changes;
};

}  // namespace Vantrell::Game
