// For scene files: the lines and the input of the clan's chat.
#include "app/online/social_server.h"
#include "app/services/analytic_call.h"
#include "model/account/player_account.h"
#include "model/messages/clans.h"
#include "model/social/clans.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "ui/profile/report_scene.h"
#include "ui/social/chat/chat_input.h"
#include "ui/social/chat/chat_message_element.h"
#include "widgets/lists/auto_scrolling_list.h"
#include "widgets/screens/network_warning.h"

namespace Vantrell::Game {

// Shows the clan's chat by following the stored lines, with a separate template for the player's
// own lines and for those of others. A change among the members refreshes the rows, because names
// and icons are looked up when a row is filled and not kept with the line.
class ClanChatList final : public AutoScrollingList<ClanChat> {
public:
    static const ObjectType<ClanChatList> Type;

private:
    // Remembers the template a row was built from, since the row itself may later be offered for
    // another line.
    struct ClanChatViewsHolder : RowView {
        explicit ClanChatViewsHolder(bool isLocalPlayer) : IsLocalPlayer(isLocalPlayer) {}
        bool IsLocalPlayer;  // which side it was made for
    };

    void OnStart() override {
        Follow(Storage::Clan->Chat);
        _members = Clans::OnMembersChanged.Subscribe([this] { Refresh(); });
        // Empties the list at once, so that no line of the former clan stays on show.
        _leaves = Clans::OnLeaveClan.Subscribe([this] { _data.Reset({}); });
    }

    void SetData() override {
        // With the opt-out set the base never gets to fill the list, so the rows stay as they are.
        if (!Storage::Account->GetAccountSetting(AccountSetting::ChatOptOut)) AutoScrollingList::SetData();
    }

    std::unique_ptr<RowView> CreateViewsHolder(int itemIndex) override {
        const bool isOwn = _data[itemIndex].IsLocalPlayer;
        return MakeView<ClanChatViewsHolder>(isOwn ? *_ownTemplate : *_otherTemplate, isOwn);
    }
    bool IsRecyclable(const RowView& view, int itemIndex) const override {
        // A row can't change its template: one made for the player's own line may only serve
        // another of their own, or the bubble would appear on the wrong side.
        return static_cast<const ClanChatViewsHolder&>(view).IsLocalPlayer == _data[itemIndex].IsLocalPlayer;
    }

    // A member goes by today's name; one who has left, by the name that the line came with.
    void UpdateViewsHolder(RowView& view) override {
        const ClanChat& line = _data[view.ItemIndex];
        // Null for a sender who is no longer in the clan; the icon then falls back to 0.
        const std::shared_ptr<ClanMember> member = Storage::Clan->GetClanMember(line.PlayerId);
        const std::string& name = member && !member->Username.empty() ? member->Username : line.PlayerName;
        // Captures copies, because the button may be pressed long after this call, when the line
        // has been replaced in the list. The clan is read only at the press, and without one
        // nothing opens.
        const auto report = [playerId = line.PlayerId, name, lineId = line.Id] {
            if (const auto& clan = Storage::Clan->State) ReportScene::LoadReportClanChat(*clan, playerId, name, lineId);
        };
        view.Root->GetComponent<PartyChatMessageElement>()->Set(line.PlayerId, name, PartyChatMessageElement::NoCode,
                                                                member ? member->Picture : 0, line.Text, line.SentAt,
                                                                {}, report);
    }

    Ref<SceneObject> _otherTemplate, _ownTemplate;
    Subscription _members, _leaves;
};

const ObjectType<ClanChatList> ClanChatList::Type{
    "ClanChatList",
    AnyAutoScrollingList::Type,
    Required<&ClanChatList::_otherTemplate>(),
    Required<&ClanChatList::_ownTemplate>(),
};

// Lets the player write to the clan while they are in one. The base sets up the page when it is
// enabled; joining or leaving a clan meanwhile runs SetContainerVisibility again, which also
// closes the keyboard if the player can no longer chat.
class ClanChatInputController final : public ChatInputController {
public:
    static const ObjectType<ClanChatInputController> Type;

private:
    void OnEnable() override {
        ChatInputController::OnEnable();
        _joins = Clans::OnJoinedClan.Subscribe([this] { SetContainerVisibility(); });
        _leaves = Clans::OnLeaveClan.Subscribe([this] { SetContainerVisibility(); });
    }
    void OnDisable() override {
        ChatInputController::OnDisable();
        _joins.End();
        _leaves.End();
    }

    bool CanChat() const override { return Storage::Clan->IsInClan(); }

    bool TrySend(const std::string& message) override {
        // Returning false makes the base put the text back into the field, so a line typed without
        // a connection is not lost.
        if (!NetworkWarning::RequireConnection()) return false;
        SocialServer::Instance().QueueRequest(SendClanChatRequest{message});
        BaseAnalyticCall::LogEvent("clan_chat_sent");
        // Means that the request is queued, not that the server has taken it.
        return true;
    }

    void ShowInfoContainers() override {
        using Utils::Extensions::SafeSetActive;
        // Being in a clan counts as unlocked, whatever the account says. So at most one of the
        // three notes shows: not unlocked, unlocked but without a clan, or in a clan with the chat
        // opted out. A member who has not opted out sees none.
        const bool isUnlocked = Storage::Account->HasUnlockedClans || CanChat();
        SafeSetActive(_clanNotYetUnlocked, !isUnlocked);
        SafeSetActive(_chatAvailableInfo, isUnlocked && !CanChat());
        SafeSetActive(_chatDisabledInfo, CanChat() && Storage::Account->GetAccountSetting(AccountSetting::ChatOptOut));
    }

    Ref<SceneObject> _clanNotYetUnlocked, _chatDisabledInfo;
    Subscription _joins, _leaves;
};

const ObjectType<ClanChatInputController> ClanChatInputController::Type{
    "ClanChatInputController",
    ChatInputController::Type,
    Field<&ClanChatInputController::_clanNotYetUnlocked>(),
    Field<&ClanChatInputController::_chatDisabledInfo>(),
};

}  // namespace Vantrell::Game
