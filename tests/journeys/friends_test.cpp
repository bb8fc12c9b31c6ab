// Two players find each other and spend an evening together. Each sees what the other does on the screen that is open.
#include <gmock/gmock.h>

#include "app/screens/scene_manager.h"
#include "journeys/journey.h"
#include "model/account/player_account.h"
#include "model/items/inventory.h"
#include "model/storage.h"

namespace Vantrell::Game {
namespace {

// And left alone by the residents.
void MakeSociable(Backend::Player& player, const std::string& name) {
    // Comes first, so that the name, coins and requests set below have the last word.
    Journey::MakeRegular(player, 12);
    player.Name = name;
    player.Inventory[Items::Coins] = 1500;
    player.FriendRequests.clear();
    player.WasAskedToParty = player.WasAskedToClan = true;
}

// The host is Tansy, the guest Quillon.
void BeginAsOneOfTwo(Journey& game) {
    game.BeginAsNewPlayer();
    // Just the game that has the server can change the world, so it prepares both accounts: its
    // own player becomes Tansy, the other one who is no resident becomes Quillon.
    if (game.Server) {
        Backend::World& world = game.Server->GetWorld();
        world.Transact([&] {
            for (const auto& [id, player] : world.Players.All()) {
                if (player.IsResident) continue;
                MakeSociable(world.Players.Edit(id), id == Storage::Account->PlayerId() ? "Tansy" : "Quillon");
            }
        });
    }
    // Both sides sign in again, because the names and coins were changed on the server behind the
    // games' backs.
    game->RunFor(1);
    game.SignInAgain();
}

void WaitToRead(Journey& game, std::string_view path, std::string_view words) {
    game->RunFrames(12);  // what has covered it leaves
    // The words are both what is looked for and the name under which the waiting is reported.
    game.WaitUntil(
        words, [&] { return game->TextOf(path).find(words) != std::string::npos; }, 30);
}

void WriteInto(Journey& game, std::string_view field, const std::string& words) {
    game.TapWhenThere(field);
    game->Type(words);
    game->Press(Key::Enter);
    game->RunFrames(2);
}

void OpenPartyChat(Journey& game) {
    game.TapWhenThere("Right/Chat");
    game.WaitFor("PartyPage/Field");
}

// Runs at the same time as QuillonIsFound. Each waits for words that the other's deeds bring to
// its screen, so a step that is moved here may need its counterpart moved there.
void TansyFindsAFriend(Journey& game) {
    game.TapWhenThere("Right/Friends");
    // In small letters, though the name has a capital.
    WriteInto(game, "SearchBar/Field", "quillon");
    game.TapWhenThere("Results/Friend");
    game.TapWhenThere("PlayerProfile/AddFriend");
    game.TapWhenThere("PlayerProfile/CloseButton");
    WaitToRead(game, "Results", "Talking to friends");

    game.TapWhenThere("Results/Friend");
    game.WaitFor("Details/Profile/Animal");
    game.TapWhenThere("Details/Profile/Invite");
    // Needs Quillon's PartyInvite/Accept on the other side.
    WaitToRead(game, "Details/Profile/Invite", "In your party");

    game.TapWhenThere("Social/BackButton");
    OpenPartyChat(game);
    // Sent with tags, but Quillon waits for "Hello there" without them.
    WriteInto(game, "PartyPage/Field", "Hello <b>there</b>");
    // The answer is in a script that runs from right to left and ends in an emoji, so both have to
    // get through the chat unharmed.
    WaitToRead(game, "PartyPage/Lines", "שלום 🦊");
    game.TapWhenThere("Chat/Popup/CloseButton");
}

void QuillonIsFound(Journey& game) {
    // Counted before the gift is claimed. How much it holds doesn't matter, as long as there are
    // more coins afterwards.
    const int coins = Storage::Inventory->GetItemCount(Items::Coins);
    game.TapWhenThere("Right/Inbox");
    game.TapWhenThere("Message/Gift");
    game.TapWhenThere("Letter/Claim");
    game.WaitUntil(
        "the end of the reveal", [] { return !SceneManager::IsSceneLoaded(Scene::ItemReward); }, 20);
    EXPECT_GT(Storage::Inventory->GetItemCount(Items::Coins), coins);
    game.TapWhenThere("Letter/Delete");

    WaitToRead(game, "FriendRequests", "Tansy#");
    game.TapWhenThere("FriendRequest/Accept");
    game.TapWhenThere("PartyInvite/Accept");

    OpenPartyChat(game);
    WaitToRead(game, "PartyPage/Lines", "Hello there");
    WriteInto(game, "PartyPage/Field", "שלום 🦊");
    game.TapWhenThere("Chat/Popup/CloseButton");
}

void PickTheElitesTag(Journey& game) {
    // Used by the founder for the clan and by the searcher for the filter; the same tag on both
    // sides is what lets the search find the clan.
    game.TapWhenThere("Terms/Tags/Picker");
    game.TapWhenThere("TagSelect/ELITES");
    game.TapWhenThere("TagSelect/Apply");
}

// Writes before it waits. Both players do so, each with the other's answer as its own words, so
// neither can block the other.
void TalkInTheClan(Journey& game, const std::string& words, std::string_view answer) {
    game.TapWhenThere("MembersPage/Chat");
    WriteInto(game, "Chat/ClanPage/Field", words);
    WaitToRead(game, "Chat/ClanPage/Lines", answer);
    game.TapWhenThere("Chat/Popup/CloseButton");
}

void DoToQuillon(Journey& game, std::string_view button) {
    game->RunFor(1);
    for (const Text* label : game->Find("MembersPage/List")->GetComponentsInChildren<Text>()) {
        // Goes by the name, since the place in the list isn't known beforehand. If no label
        // matches, the wait for the button below fails.
        if (label->GetPlainText() == "Quillon") game->TapAt(LocalToScreen(label->GetTransform()));
    }
    game.TapWhenThere(button);
    game.TapWhenThere("ModalDialogue/AcceptButton");
    game.TapWhenThere("PlayerProfile/CloseButton");
}

void TansyLeadsAClan(Journey& game) {
    game.TapWhenThere("Right/Clan");
    game.TapWhenThere("Hub/Create");
    WriteInto(game, "Create/ClanName", "Night Owls");
    PickTheElitesTag(game);
    game.TapWhenThere("Create/Found");
    // Two members means that Quillon has found the clan and joined, so nothing after this runs
    // ahead of him.
    WaitToRead(game, "Clans", "2/50 members");
    WaitToRead(game, "Clans/Animals", "Quillon");
    TalkInTheClan(game, "Welcome!", "Glad to be here");

    DoToQuillon(game, "PlayerProfile/Promote");
    WaitToRead(game, "MembersPage", "Quillon\nRecruiter");
    game.TapWhenThere("NewsTab");
    // Written before the removal, while Quillon is still a member and can read it.
    WriteInto(game, "NewMotd/Field", "Race at eight");
    WaitToRead(game, "Feed", "Quillon\nRose to Recruiter");
    game.TapWhenThere("Home/MembersTab");
    DoToQuillon(game, "PlayerProfile/KickFromClan");
    // Back to one member, on the screen that is already open.
    WaitToRead(game, "MembersPage", "1/50 members");

    game.TapWhenThere("Clans/BackButton");
    WaitToRead(game, "MainMenu", "Night Owls");
}

void QuillonJoinsIt(Journey& game) {
    game.TapWhenThere("Right/Clan");
    game->RunFor(5);  // for Tansy to found it
    game.TapWhenThere("Hub/Find");
    game.TapWhenThere("Results/Filter");
    PickTheElitesTag(game);
    game.TapWhenThere("Filters/Search");
    WaitToRead(game, "Finder", "Night Owls");
    game.TapWhenThere("Finder/Clan");
    game.TapWhenThere("ClanPage/Join");
    TalkInTheClan(game, "Glad to be here", "Welcome!");

    // From here on Quillon does nothing but watch: promotion, message and removal arrive in the
    // order in which TansyLeadsAClan causes them.
    WaitToRead(game, "Clans/Animals", "Quillon\nRecruiter");
    WaitToRead(game, "Showcase/Motd", "Race at eight");
    game.WaitFor("ModalDialogue/AcceptButton");
    WaitToRead(game, "ModalDialogue", "Tansy has removed you");
    game.TapWhenThere("ModalDialogue/AcceptButton");
    // The way to find a clan is offered again, so the membership has ended on this screen too.
    game.WaitFor("Hub/Find");
}

TEST(Journey, Friends) {
    const auto host = [](Journey& game) {
        BeginAsOneOfTwo(game);
        TansyFindsAFriend(game);
        TansyLeadsAClan(game);
    };
    const auto guest = [](Journey& game) {
        BeginAsOneOfTwo(game);
        QuillonIsFound(game);
        QuillonJoinsIt(game);
    };
    // Plays both parts side by side. They meet at the words they wait for: Tansy's invitation, the
    // chat, the clan's second member, the removal.
    Journey::Together(host, guest);
}

}  // namespace
}  // namespace Vantrell::Game
