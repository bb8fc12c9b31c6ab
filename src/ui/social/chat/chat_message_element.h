// One line of a chat, be it the party's or the clan's: the templates Chat/Line and Chat/OwnLine.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "avatars/players/names/usernames.h"
#include "foundation/time/date_time.h"
#include "platform/text/text.h"

namespace Vantrell::Game {

class PartyChatMessageElement final : public Component {
public:
    static const ObjectType<PartyChatMessageElement> Type;
    static constexpr int NoCode = -1;

    // The local player's lines show the icon that is chosen now, whichever is given.
    void Set(std::string playerId, std::string_view username, int usernameCode, int iconId, std::string_view message,
             DateTime sentAt, std::function<void(bool)> onClick, std::function<void()> onClickReportButton);
    void SetIcon(int iconId);

    void OnClick();
    void OnClickReportButton();

private:
    void OnEnable() override;
    void OnDisable() override { _iconChanges.End(); }
    bool IsOwnLine() const;

    Ref<PlayerIcon> _playerIcon;
    Ref<Text> _messageText, _playerName, _timeStamp;
    Color _codeColor{0.5f, 0.5f, 0.5f, 1};

    std::string _playerId;
    std::function<void(bool)> _onClick;
    std::function<void()> _onReport;
    Subscription _iconChanges;
};

}  // namespace Vantrell::Game
