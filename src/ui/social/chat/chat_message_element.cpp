/*
 * Fills one chat bubble with a player's icon, name, text and time, and passes its taps on to the
 * callbacks given in Set. While enabled, it also listens for a new icon of the local player, so
 * lines already on show change with it.
 */
#include "ui/social/chat/chat_message_element.h"

#include "foundation/time/clock.h"
#include "model/account/player_account.h"
#include "model/display/labels.h"
#include "model/display/player_names.h"
#include "model/items/inventory.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "widgets/labels/player_words.h"

namespace Vantrell::Game {

namespace {

// More than the game's own input lets anybody write.
constexpr int mostCharactersInABubble = 300, mostLinesInABubble = 8;

}  // namespace

const ObjectType<PartyChatMessageElement> PartyChatMessageElement::Type{
    "PartyChatMessageElement",
    Required<&PartyChatMessageElement::_playerIcon>(),
    Required<&PartyChatMessageElement::_messageText>(),
    Required<&PartyChatMessageElement::_playerName>(),
    Required<&PartyChatMessageElement::_timeStamp>(),
    Field<&PartyChatMessageElement::_codeColor>(),
    Operation<&PartyChatMessageElement::OnClick>(),
    Operation<&PartyChatMessageElement::OnClickReportButton>(),
};

void PartyChatMessageElement::OnEnable() {
    _iconChanges = Storage::Inventory->Icons.OnActiveIconChangedEvent.Subscribe([this](int iconId) {
        if (IsOwnLine()) SetIcon(iconId);
    });
}

void PartyChatMessageElement::Set(std::string playerId, std::string_view username, int usernameCode, int iconId,
                                  std::string_view message, DateTime sentAt, std::function<void(bool)> onClick,
                                  std::function<void()> onClickReportButton) {
    using namespace Utils::Extensions;
    // Comes first because IsOwnLine compares this id below; with the id of the line shown before,
    // the wrong icon could be chosen.
    _playerId = std::move(playerId);
    _messageText->SetRich(false);
    _messageText->SetText(Shortened(message, mostCharactersInABubble, mostLinesInABubble));
    // The age is worked out here and cut to whole seconds, so 59.9 counts as 59. It stays as it is
    // until Set runs again.
    _timeStamp->SetText(ToFormattedChatTime(static_cast<int64_t>((Current<Clock>().UtcNow() - sentAt).TotalSeconds())));
    const std::string name = VerbatimName(username);
    // Zero is a valid code and is shown; a negative one such as NoCode leaves the bare name.
    _playerName->SetText(usernameCode >= 0 ? FormatAsUsername(name, usernameCode, _codeColor) : name);
    SetIcon(IsOwnLine() ? Storage::Inventory->Icons.ActiveIcon() : iconId);
    _onClick = std::move(onClick);
    _onReport = std::move(onClickReportButton);
}

void PartyChatMessageElement::SetIcon(int iconId) { _playerIcon->SetPlayerIcon(iconId); }

void PartyChatMessageElement::OnClick() {
    // Either callback may be empty, as the chat lists leave this one; the tap then does nothing.
    if (_onClick) _onClick(true);
}

void PartyChatMessageElement::OnClickReportButton() {
    if (_onReport) _onReport();
}

bool PartyChatMessageElement::IsOwnLine() const { return _playerId == Storage::Account->PlayerId(); }

}  // namespace Vantrell::Game
