/*
 * Opens the chat on a category and switches between the party's page and the clan's. Load passes
 * the category along as screen arguments, which OnCreate picks up; later switches go through
 * SetCategory too, which records the choice, raises the authored event and updates the tabs.
 */
#include "ui/social/chat/chat.h"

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
    _joins = Clans::OnJoinedClan.Subscribe([this] { AskForClanChat(); });
    _leaves = Clans::OnLeaveClan.Subscribe([this] { _clanChat = {}; });
    // The arguments are swapped for empty ones as they are read, so a requested category counts
    // for one opening only.
    SetCategory(std::exchange(InWorld<ChatArguments>(), {}).Category.value_or(GetStartingCategory()));
}

void Chat::AskForClanChat() {
    // Joining a clan while the party's page is open asks for nothing; SetCategory asks once the
    // clan's page is chosen.
    if (Storage::Clan->IsInClan() && _lastSetCategory == Category::Clan) _clanChat.Ask(GetClanChatRequest());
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
    // Must come before AskForClanChat, which reads it and would otherwise still see the former
    // page.
    _lastSetCategory = category;
    if (category == Category::Clan) {
        AskForClanChat();
        Storage::Clan->OnSeenChat();
    }
    (category == Category::Clan ? OnClanSelected : OnPartySelected).Raise();
    for (int index = 0; QelmButton * tab : _tabButtons) {
        index++ == static_cast<int>(category) ? tab->ToggleSelect() : tab->ToggleDeselect();
    }
}

}  // namespace Vantrell::Game
