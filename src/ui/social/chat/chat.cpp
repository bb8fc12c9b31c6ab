#include "ui/social/chat/chat.h"

#include "app/online/social_server.h"
#include "app/party/party_module.h"
#include "app/screens/open_screen.h"
#include "model/messages/clans.h"
#include "model/social/clans.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

namespace {

struct ChatArguments {
    static constexpr Scene Screen = Scene::Chat;
    std::optional<Chat::Category> Category;
};

}  // namespace

const ObjectType<Chat> Chat::Type{
    "Chat",
    BaseScene::Type,
    Field<&Chat::_tabButtons>(),
    Field<&Chat::OnPartySelected>(),
    Field<&Chat::OnClanSelected>(),
    Operation<&Chat::SetPartyCategory>(),
    Operation<&Chat::SetClanCategory>(),
};

void Chat::Load(Category category) { OpenScreen(ChatArguments{category}); }

void Chat::OnCreate() {
    SetCategory(std::exchange(InWorld<ChatArguments>(), {}).Category.value_or(GetStartingCategory()));
}

Chat::Category Chat::GetStartingCategory() {
    const Party* party = PartyModule::TryGetParty();
    const bool hasCompany = party && party->Count() > 1;
    return Storage::Clan->IsInClan() && !hasCompany ? Category::Clan : Category::Party;
}

bool Chat::InClanChat() {
    const Chat* chat = TryGetScene<Chat>();
    return chat && chat->GetCategory() == Category::Clan;
}

void Chat::SetCategory(Category category) {
    _lastSetCategory = category;
    if (category == Category::Clan) {
        SocialServer& server = SocialServer::Instance();
        if (Storage::Clan->IsInClan() && server.IsConnectedAndAuthenticated())
            server.QueueRequest(GetClanChatRequest());
        Storage::Clan->OnSeenChat();
    }
    (category == Category::Clan ? OnClanSelected : OnPartySelected).Raise();
    for (int index = 0; QelmButton * tab : _tabButtons) {
        index++ == static_cast<int>(category) ? tab->ToggleSelect() : tab->ToggleDeselect();
    }
}

}  // namespace Vantrell::Game
