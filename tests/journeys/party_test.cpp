// Two players become friends, make a party and race, as a team and against each other.
#include <gmock/gmock.h>

#include "app/online/social_server.h"
#include "app/party/party_module.h"
#include "app/screens/scene_manager.h"
#include "journeys/journey.h"
#include "model/account/player_account.h"
#include "model/match/game_session_data.h"
#include "model/messages/friends.h"
#include "model/social/friends_state.h"
#include "model/social/party_state.h"
#include "model/social/quick_chat.h"
#include "race/driver/game_controller.h"

namespace Vantrell::Game {
namespace {

// Both are called Runner, unlike the residents who send invitations too.
void AcceptWhatTheFriendAsks(Journey& game, const std::function<bool()>& isDone) {
    // The condition does the work itself: at each look it answers an invitation if there is one,
    // then asks isDone. A resident's invitation is rejected rather than left, so that it doesn't
    // stand in the way of the friend's. The frames before and after the tap let the card come to
    // rest and leave.
    game.WaitUntil(
        "the friend's invitation",
        [&] {
            if (!game.Sees("SocialNews/Invitation/AcceptButton")) return isDone();
            game->RunFrames(15);
            const bool isTheFriend = game->TextOf("SocialNews/Invitation").find("Runner") != std::string::npos;
            game->Tap(isTheFriend ? "SocialNews/Invitation/AcceptButton" : "SocialNews/Invitation/RejectButton");
            game->RunFrames(15);
            return isDone();
        },
        30);
}

// False without a party too, so it can be polled before anyone has joined.
bool IsInAPartyOfTwo() {
    const Party* party = Current<Hooks>().CurrentParty();
    return party && party->Count() == 2;
}

// The reference is to the running race, so callers read from it only before they leave the
// results. A wrong mode is reported but doesn't stop the journey.
const GameController& StartRaceOf(Journey& game, Qelm::GameMode mode) {
    game.TapWhenThere("MainMenu/PlayButton");
    game.WaitUntil(
        "the race", [] { return GameController::Instance() != nullptr; }, 30);
    const GameController& race = *GameController::Instance();
    EXPECT_EQ(race.GetGameMode(), mode);
    return race;
}

// Host and guest both run this, and each waits for the face that the other sends. If only one of
// them called it, the other's wait for the mate's face would run out.
void RaceAsATeam(Journey& game) {
    const GameController& race = StartRaceOf(game, Qelm::GameMode::TwoVsTwo);
    // A copy of the id, which the chat handler below compares with each line's sender.
    const std::string mate = race.Session().GetTeamMate(*race.LocalPlayerEntity)->PlayerId;
    EXPECT_EQ(race.Session().GetTeamMate(*race.LocalPlayerEntity)->Name, "Runner");

    // Declared before the subscription, whose handler writes to it: locals are destroyed in
    // reverse order, so the handler goes first.
    bool hasHeard = false;
    const Subscription chat = PartyModule::OnReceivePartyServerMessageEvent.Subscribe([&](const auto& message) {
        const PartyServer::ChatMessage& line = message.chatmessage();
        // A line counts only if it comes from the mate and reads as face 2, the one tapped below.
        // The player's own line therefore can't end the wait.
        hasHeard |= line.playerid() == mate && QuickChat::Read(line.messagetext()) == 2;
    });
    game.WaitUntil(
        "the quick chat", [&] { return game.Sees("Chat/Open"); }, 20);
    game->Tap("Chat/Open");
    game->Tap("Faces/Face2");
    game.WaitUntil(
        "the mate's face", [&] { return hasHeard; }, 20);
    // A quick chat must not turn up in the party's written chat. The test for empty comes first
    // because back() needs an item.
    EXPECT_TRUE(Storage::Party->Chat.GetItems().empty() ||
                Storage::Party->Chat.GetItems().back().MessageType != PartyMessageType::Chat);

    game.RunRace();
    // Not one hash may differ between this player's simulation and what it was compared with.
    EXPECT_EQ(race.GetDriver()->GetMetrics().hashMismatches, 0);
    EXPECT_TRUE(Storage::GameSessionData->TeamResultProgression);
    game.LeaveResults();
    EXPECT_TRUE(IsInAPartyOfTwo());
}

void RaceEachOther(Journey& game) {
    const GameController& race = StartRaceOf(game, Qelm::GameMode::CustomGame);
    // Just the two friends: no resident fills up a custom race.
    EXPECT_EQ(race.Session().GetAllPlayers().size(), 2u);
    game.RunRace();
    EXPECT_TRUE(race.HasLocalPlayerFinished(true)) << "only the server knows who is home";
    game.LeaveResults();
    game->RunFor(30);  // for the friend, who may be slower to come back
}

// For the guest, who doesn't choose: the mode button shows what the leader has picked, and the
// race may only be started after that.
void WaitForMode(Journey& game, std::string_view name) {
    game.WaitUntil(
        "the leader's choice", [&] { return game->TextOf("ModeButton").find(name) != std::string::npos; }, 60);
}

// Both know duos.
void AskGuestForFriendship(Journey& game) {
    // Signs in first, because the loop below tells the guest from the host by the host's own id in
    // storage.
    game.BeginAsNewPlayer();
    std::string guestId;
    Backend::World& world = game.Server->GetWorld();
    // Straight in the server's world, for both players at once: residents are skipped, each of the
    // others gets level 9 and the duos step, and the one who isn't the host is kept as guestId.
    world.Transact([&] {
        for (const auto& [id, player] : world.Players.All()) {
            if (player.IsResident) continue;
            if (id != Storage::Account->PlayerId()) guestId = id;
            world.Players.Edit(id).Level = 9;
            world.Players.Edit(id).ClaimedRoadSteps = {"duos"};
        }
    });
    game->RunFor(1);
    // The edit was made on the server only, so the host signs in again to get the changed account.
    // The guest does the same on its side.
    game.SignInAgain();
    SocialServer::Instance().SendRequest(FriendRequest{guestId});
    // Time for the guest to see the request and accept it before the host goes on to invite.
    game->RunFor(12);
}

void InviteTheFriend(Journey& game) {
    game.TapWhenThere("Lobby/Invite");
    game.TapWhenThere("InviteFriends/Friend");
}

// The host invites, waits 61 seconds and invites again. The guest watches the first invitation
// come and end without touching it, and accepts only the second. The waits of the two sides have
// to fit each other: the guest gives the first one 70 seconds to end, more than the host's 61.
TEST(Journey, AFriendWhoIgnoredAnInvitationIsInvitedAgain) {
    const auto host = [](Journey& game) {
        AskGuestForFriendship(game);
        InviteTheFriend(game);
        game->RunFor(61);
        EXPECT_FALSE(IsInAPartyOfTwo());
        InviteTheFriend(game);
        game.WaitUntil("the friend", IsInAPartyOfTwo, 30);
        // Keeps the host running a little longer, so that the guest can see the party of two as
        // well before this side ends.
        game->RunFor(2);
    };
    const auto guest = [](Journey& game) {
        game.BeginAsNewPlayer();
        game->RunFor(1);
        game.SignInAgain();
        const auto isInvited = [] { return Storage::Party->Invites.Count() > 0; };
        // Only the friendship is accepted here. It must stop as soon as there is a friend, or it
        // would accept the first party invitation too.
        AcceptWhatTheFriendAsks(game, [] { return Storage::Friends->Friends.Count() > 0; });
        game.WaitUntil("the first invitation", isInvited, 30);
        // The same question turned round: done when no invitation is left.
        game.WaitUntil("its end", std::not_fn(isInvited), 70);
        AcceptWhatTheFriendAsks(game, IsInAPartyOfTwo);
        game->RunFor(1);
    };
    Journey::Together(host, guest);
}

// The host leads and the guest follows by the text on the mode button: "Duo" for the first race,
// "Fun" for the second. Both sides must go through the same races in the same order, as each
// helper waits for the other player.
TEST(Journey, TwoFriendsRaceADuoAndThenEachOther) {
    const auto host = [](Journey& game) {
        AskGuestForFriendship(game);
        InviteTheFriend(game);
        game.WaitUntil("the friend", IsInAPartyOfTwo, 30);
        game.WaitForMainMenu();
        game.TapWhenThere("ModeButton");
        game.TapWhenThere("Cards/Duos");
        game->RunFor(3);
        if (game.Sees("Cards/Duos")) game->Tap("Cards/Duos");  // the first press claimed the new maps
        RaceAsATeam(game);
        game.TapWhenThere("ModeButton");
        game.TapWhenThere("Cards/Custom");
        RaceEachOther(game);
    };
    const auto guest = [](Journey& game) {
        game.BeginAsNewPlayer();
        game->RunFor(1);
        game.SignInAgain();
        AcceptWhatTheFriendAsks(game, IsInAPartyOfTwo);
        WaitForMode(game, "Duo");
        RaceAsATeam(game);
        WaitForMode(game, "Fun");
        RaceEachOther(game);
    };
    Journey::Together(host, guest);
}

}  // namespace
}  // namespace Vantrell::Game
