// For scene files: the sections of the inbox in which somebody asks, for friendship, to a party or into a clan, and
// their rows.
#include "app/online/social_server.h"
#include "app/screens/scene_manager.h"
#include "avatars/players/names/clan_banner.h"
#include "avatars/players/social/invitations.h"
#include "model/display/player_names.h"
#include "model/items/item_kinds.h"
#include "model/messages/clans.h"
#include "model/social/clans.h"
#include "model/social/friends_state.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/social/clans/clan_inspect.h"
#include "ui/social/friends/friend_element.h"
#include "ui/social/inbox/inbox_container.h"
#include "widgets/labels/player_words.h"
#include "widgets/screens/network_warning.h"

namespace Vantrell::Game {

// What all rows with a question have.
class InvitationElement : public Component {
public:
    static const ObjectType<InvitationElement> Type;

    // What an answer does differs by row: friend and party rows pass it on directly, while a clan
    // row's Accept only opens the clan's page.
    virtual void Accept() = 0;
    virtual void Reject() = 0;

protected:
    // Joins the player's name and code into one string, with _codeColor for the code, ready to be
    // a text parameter.
    std::string NameWithCode(const Friend& player) const {
        return Utils::Extensions::FormatAsUsername(VerbatimName(player.Username), player.UsernameCode, _codeColor);
    }

    Ref<LocalizedText> _text;  // has the name of who asks as a parameter
    Color _codeColor{0.5f, 0.5f, 0.5f, 1};
};

// Lists Accept and Reject once for all rows with a question: the types below name this one as
// their base and add only their own fields.
const ObjectType<InvitationElement> InvitationElement::Type{
    "InvitationElement",
    Required<&InvitationElement::_text>(),
    Field<&InvitationElement::_codeColor>(),
    Operation<&InvitationElement::Accept>(),
    Operation<&InvitationElement::Reject>(),
};

// Friendship

class FriendRequestElement final : public InvitationElement {
public:
    static const ObjectType<FriendRequestElement> Type;

    // Runs again when the list changes, since rows are reused, so it must overwrite all that an
    // earlier sender left in the row.
    void Set(std::shared_ptr<Friend> sender) {
        _text->SetParameter("PLAYER", NameWithCode(*sender));
        _playerIcon->SetPlayerIcon(sender->Picture);
        // Moved last, because the lines above still read from sender.
        _sender = std::move(sender);
    }
    void Accept() override { AcceptFriendRequest(_sender); }
    void Reject() override { RejectFriendRequest(_sender); }

private:
    Ref<PlayerIcon> _playerIcon;
    std::shared_ptr<Friend> _sender;
};

const ObjectType<FriendRequestElement> FriendRequestElement::Type{"FriendRequestElement", InvitationElement::Type,
                                                                  Required<&FriendRequestElement::_playerIcon>()};

class FriendRequests final : public InboxContainer {
public:
    static const ObjectType<FriendRequests> Type;

private:
    // The return type is narrower than the base's: InitializeElement gets typed entries by index,
    // while InboxContainer works with a plain CallbackList<>.
    FriendsState::List& GetEntries() const override { return Storage::Friends->FriendRequests; }
    void InitializeElement(int index, SceneObject& row) override {
        // The row template must carry a FriendRequestElement, as the result is used without a
        // check. Populate passes only an index below Count, so the entry exists.
        row.GetComponent<FriendRequestElement>()->Set(GetEntries()[index]);
    }
};

const ObjectType<FriendRequests> FriendRequests::Type{"FriendRequests", InboxContainer::Type};

// Parties

class PartyInviteElement final : public InvitationElement {
public:
    static const ObjectType<PartyInviteElement> Type;

    // The inviter needn't be a friend. The row is filled from the friend's record if there is one,
    // and otherwise from a substitute made of the invite's username, the default picture and the
    // state InParty.
    void Set(const PartyInvite& invite) {
        _invite = invite;
        const Friend stranger{.Username = invite.InviterUsername,
                              .Picture = Items::DefaultPlayerIcon,
                              .State = PlayerOnlineState::InParty};
        const auto known = Storage::Friends->GetFriendById(invite.PlayerId);
        // Both known and stranger live until the end of Set, so the reference holds for the lines
        // below.
        const Friend& inviter = known ? *known : stranger;
        // The code is added only for a friend and with _showCode set. The substitute has no
        // UsernameCode filled in, so a stranger goes by the name alone.
        _text->SetParameter("PLAYER", known && _showCode ? NameWithCode(inviter) : VerbatimName(inviter.Username));
        ShowOnlineState(*_status, inviter.State);
        _playerIcon->SetPlayerIcon(inviter.Picture);
    }
    void Accept() override {
        AcceptPartyInvite(_invite);
        // Comes after the answer. Unless the inbox belongs to the main menu, this also unloads the
        // screen with this row, so nothing that uses the row should follow.
        SceneManager::UnloadAllExcept({Scene::MainMenu});  // where the party stands
    }
    void Reject() override { RejectPartyInvite(_invite); }

private:
    Ref<PlayerIcon> _playerIcon;
    Ref<LocalizedText> _status;
    // Off unless the object's data sets it, so by default a friend's name stands without the code.
    bool _showCode = false;
    // The row's own copy, so that an answer needs neither the index nor the list.
    PartyInvite _invite;
};

const ObjectType<PartyInviteElement> PartyInviteElement::Type{
    "PartyInviteElement",
    InvitationElement::Type,
    Required<&PartyInviteElement::_playerIcon>(),
    Required<&PartyInviteElement::_status>(),
    Field<&PartyInviteElement::_showCode>(),
};

class PartyInvites final : public InboxContainer {
public:
    static const ObjectType<PartyInvites> Type;

private:
    Utils::CallbackList<PartyInvite>& GetEntries() const override { return Storage::Party->Invites; }
    void InitializeElement(int index, SceneObject& row) override {
        row.GetComponent<PartyInviteElement>()->Set(GetEntries()[index]);
    }
};

const ObjectType<PartyInvites> PartyInvites::Type{"PartyInvites", InboxContainer::Type};

// Clans

class ClanInviteElement final : public InvitationElement {
public:
    static const ObjectType<ClanInviteElement> Type;

    void Set(const ClanInviteDetails& details) {
        // Accept and Reject work from this invite. The rest of details is only displayed and isn't
        // kept.
        _invite = ClanInvite::For(details);
        _clanBanner->SetBannerView(details.ClanState.Emblem);
        _clanName->SetText(VerbatimName(details.ClanState.Name));
        // The parameter is called NAME here but PLAYER in the other rows, so their texts can't be
        // exchanged.
        _text->SetParameter("NAME", VerbatimName(details.Player.Username));
    }
    // The clan's page has the button to join.
    void Accept() override {
        // This answers nothing yet: no request is sent from here, and without a connection the
        // page isn't opened either.
        if (NetworkWarning::RequireConnection()) ClanInspect::Load(_invite.ClanId);
    }
    // The row isn't removed here. It goes when the model's list shrinks and Populate runs again.
    void Reject() override {
        if (NetworkWarning::RequireConnection())
            SocialServer::Instance().QueueRequest(RemoveClanInviteRequest{_invite});
    }

private:
    Ref<ClanSetBannerView> _clanBanner;
    Ref<Text> _clanName;
    ClanInvite _invite;
};

const ObjectType<ClanInviteElement> ClanInviteElement::Type{
    "ClanInviteElement",
    InvitationElement::Type,
    Required<&ClanInviteElement::_clanBanner>(),
    Required<&ClanInviteElement::_clanName>(),
};

class ClanInvites final : public InboxContainer {
public:
    static const ObjectType<ClanInvites> Type;

private:
    Utils::CallbackList<ClanInviteDetails>& GetEntries() const override { return Storage::Clan->ClanInvites; }
    void InitializeElement(int index, SceneObject& row) override {
        row.GetComponent<ClanInviteElement>()->Set(GetEntries()[index]);
    }
};

const ObjectType<ClanInvites> ClanInvites::Type{"ClanInvites", InboxContainer::Type};

}  // namespace Vantrell::Game
