// For scene files: the page of the inbox. Each time it is shown, one section with entries is unfolded: that which the
// player came for or unfolded last, or else the most urgent. While none has any, a picture takes the place of all.
#include <algorithm>
#include <array>

#include "app/screens/open_screen.h"
#include "model/account/app_state.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/social/category.h"
#include "ui/social/inbox/inbox_container.h"
#include "ui/social/inbox/message_viewer.h"

namespace Vantrell::Game {

struct ClanInvitesWish {
    bool isOpen = false;
};

// Leads to the inbox and unfolds the invitations of clans there.
class OpenClanInvitesOnClick final : public Component {
public:
    static const ObjectType<OpenClanInvitesOnClick> Type;

    void OnClick() {
        InWorld<ClanInvitesWish>().isOpen = true;
        OpenScreen(SocialArguments{SocialCategory::Inbox});
    }
};

const ObjectType<OpenClanInvitesOnClick> OpenClanInvitesOnClick::Type{"OpenClanInvitesOnClick",
                                                                      Operation<&OpenClanInvitesOnClick::OnClick>()};

class Inbox final : public Category {
public:
    static const ObjectType<Inbox> Type;

private:
    void OnShow() override {
        if (std::exchange(InWorld<ClanInvitesWish>().isOpen, false))
            Storage::AppState->LastExpandedInboxContainer.Set(_clanInvites->InboxIndex());
        ExpandSingleCategory();
        _messageViewer->Hide();
    }

    void OnFrame() override {
        const bool isEmpty =
            std::ranges::all_of(GetSections(), [](const auto& section) { return section->Count() == 0; });
        _sections->SetActive(!isEmpty);
        _nothing->SetActive(isEmpty);
    }

    std::array<InboxContainer*, 4> GetSections() const {
        return {_partyInvites, _friendRequests, _messages, _clanInvites};
    }

    void ExpandSingleCategory() {
        InboxContainer* chosen = nullptr;
        for (InboxContainer* section : GetSections()) {
            if (section->Count() == 0) continue;
            if (!chosen || section->InboxIndex() == Storage::AppState->LastExpandedInboxContainer) chosen = section;
        }
        if (chosen) chosen->SetExpanded(true);
    }

    Ref<InboxContainer> _partyInvites, _friendRequests, _messages, _clanInvites;
    Ref<SceneObject> _sections, _nothing;
    Ref<MessageViewer> _messageViewer;
};

const ObjectType<Inbox> Inbox::Type{
    "Inbox",
    Category::Type,
    Required<&Inbox::_partyInvites>(),
    Required<&Inbox::_friendRequests>(),
    Required<&Inbox::_messages>(),
    Required<&Inbox::_clanInvites>(),
    Required<&Inbox::_sections>(),
    Required<&Inbox::_nothing>(),
    Required<&Inbox::_messageViewer>(),
};

}  // namespace Vantrell::Game
