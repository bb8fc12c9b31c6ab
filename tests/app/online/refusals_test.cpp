/*
 * Answers requests with error codes and checks what the player is told, what is logged and what is
 * taken back in storage. Two tests run tables whose rows share one signed-in game, so every row
 * hides its dialogue and runs a frame before the next begins. The other two check that a refused
 * claim leaves its count as it was, and that answers can be handled with no request behind them.
 */
#include "app/online/online_test.h"
#include "model/items/animals.h"
#include "model/messages/account.h"
#include "model/messages/animals.h"
#include "model/messages/clans.h"
#include "model/messages/friends.h"
#include "model/messages/matchmaking.h"
#include "model/messages/request_maps.h"
#include "model/messages/rewards.h"
#include "model/messages/sign_in.h"

namespace Vantrell::Game {

namespace {

using Refusals = SignedInTest;

TEST_F(Refusals, AreExplainedToThePlayerOrLoggedOrNeither) {
    // What a code leads to depends on the request, so a row names both. Code 1 is logged for a
    // username change but not for a referral, and 70 and 134 are both quiet yet open different
    // dialogues. A row without a dialogue expects that none is open.
    const struct {
        Request request;
        int code;
        bool isLogged;
        const char* dialogue = "";
    } cases[] = {
        {ChangeUsernameRequest(), 70, false, "SETTINGS/PROFANITY_BODY"},
        {ChangeUsernameRequest(), 134, false, "CHANGE_USERNAME/CHANGE_ERROR_BODY"},
        {ChangeUsernameRequest(), 1, true, "CHANGE_USERNAME/CHANGE_ERROR_BODY"},
        {ChangePlayerIconRequest(), 1, true, "PLAYER_PROFILE/INFO_ERROR_PLAYERICON"},
        {LoginWithGoogleGamesRequest(), 18, false},
        {LoginWithGameCenterRequest(), 17, true},
        {RegisterGameServiceRequest(), 1, true, "SETTINGS/COULD_NOT_CONNECT_GAME_SERVICE_ERROR_BODY"},
        {StartLinkDeviceRequest(), 1, true, "SETTINGS/RESTART_TRY_AGAIN_BODY"},
        {CompleteLinkDeviceRequest(), 2, true, "SETTINGS/LINK_FAIL_INCORRECT_CODE_BODY"},
        {CompleteLinkDeviceRequest(), 7, true, "SETTINGS/LINK_FAIL_CANNOT_LINK_TWICE_BODY"},
        {CompleteLinkDeviceRequest(), 8, true},
        {AccountRecoveryRequest(), 1, true, "SETTINGS/ACCOUNT_RECOVERY_CODE_INVALID"},
        {PurchaseItemRequest{3001}, 61, true},
        {PurchaseItemRequest{3001}, 405, true},
        {FriendRequest(), 36, false},
        {FriendRequest(), 35, true},
        {AcceptFriendInviteRequest(), 71, false},
        {AddFacebookFriendRequest(), 127, false},
        {AddReferralFriendRequest(), 1, false},
        {Request(Normal::LeaveClan), 90, true, "CLANS/MODAL_CLAN_CANT_LEAVE"},
        {InviteToClanRequest(), 93, false, "CLAN/FLOATING_CLAN_FULL"},
        {InviteToClanRequest(), 96, true},
        {ClaimCrossPromotionRequest(), 4, false},
        {SendClanChatRequest(), 100, true},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(Format("{0} {1}", one.request.GetClassName(), one.code));
        const size_t before = Warnings().size();
        Exchange(one.request, one.code);
        // The warnings pile up from row to row, so only the growth is compared. The bool counts as
        // 0 or 1, which also rules out a second warning for the same refusal.
        EXPECT_EQ(Warnings().size() - before, one.isLogged);
        EXPECT_EQ(Dialogue(), one.dialogue);
        ModalDialogue::ForceHide();
        game.RunFrames(1);
    }
    EXPECT_THAT(Warnings(), Contains(HasSubstr("ErrorCode: 405 Player can not receive product: 3001 x 1 ")));
    // The two refused purchases are among the rows, and neither may touch the 250 coins the player
    // starts with.
    EXPECT_EQ(CountOf(Items::Coins), 250);
}

TEST_F(Refusals, TakeBackWhatThePlayerDoesNotOwn) {
    Storage::Animals->AddAnimal(1001);
    Qelm::AnimalState& hare = Storage::Animals->Get(1001);
    // Code 131 falls back to animal 1000. Codes 132 and 133 remove the hat or do nothing,
    // depending on the request: 133 does it for SetOutfitRequest, 132 for SetAnimalOutfitRequest.
    // The correction goes to the animal named in the request, so the row for 1000 opens the
    // dialogue but leaves the hare's hat on.
    const struct {
        Request request;
        int code;
        int selected;
        int hat;
        const char* dialogue = "";
    } cases[] = {
        {SelectAnimalRequest{1001}, 131, 1000, 3001, "ANIMALS/DONT_OWN_ANIMAL_BODY"},
        {SelectAnimalRequest{1001}, 132, 1001, 3001},
        {SetOutfitRequest::For(hare), 131, 1000, 3001, "ANIMALS/DONT_OWN_ANIMAL_BODY"},
        {SetOutfitRequest::For(hare), 133, 1001, 0, "ANIMALS/DONT_OWN_OUTFIT_BODY"},
        {SetAnimalOutfitRequest::For(hare), 132, 1001, 0, "ANIMALS/DONT_OWN_OUTFIT_BODY"},
        {SetAnimalOutfitRequest::For(hare), 133, 1001, 3001},
        {SetAnimalOutfitRequest{1000}, 132, 1001, 3001, "ANIMALS/DONT_OWN_OUTFIT_BODY"},
        {SetAnimalPowerupsRequest::For(hare), 132, 1001, 3001},
        {SetAnimalPowerupsRequest::For(hare), 133, 1001, 0, "ANIMALS/DONT_OWN_POWERUP_BODY"},
        {CreateMatchTicketRequest(), 131, 1000, 3001},
    };
    // Away from the main menu the same corrections are made silently, so dialogues are expected in
    // the second pass only.
    for (const bool isOnMainMenu : {false, true}) {
        if (isOnMainMenu) Open(Scene::MainMenu);
        for (const auto& one : cases) {
            SCOPED_TRACE(Format("{0} {1}", one.request.GetClassName(), one.code));
            // The row before may have taken away the selection or the hat, so both are put back
            // first.
            Storage::Animals->SetAnimal(1001);
            Utils::Extensions::SetAccessory(hare, 3001);
            Exchange(one.request, one.code);
            EXPECT_EQ(Storage::Animals->AnimalId(), one.selected);
            EXPECT_EQ(Utils::Extensions::GetAccessory(hare, AccessoryIndex::Head), one.hat);
            EXPECT_EQ(Dialogue(), isOnMainMenu ? one.dialogue : "");
            ModalDialogue::ForceHide();
            game.RunFrames(1);
        }
        // The last row falls back to 1000, and the server must hear of that selection too.
        EXPECT_EQ(server->Last<SelectAnimalRequest>().AnimalId, 1000);
        server->Answer<SelectAnimalRequest>(0);
    }
}

TEST_F(Refusals, OfADailyRewardLeaveTheCountAlone) {
    Storage::Progression->DailyRewards = {2};
    Exchange(ClaimDailyRewardRequest::CreateClaimGemVideo(), 1);
    EXPECT_EQ(Storage::Progression->DailyRewards->RemainingDailyGemVideos, 2);
}

TEST_F(Refusals, AndEmptyAnswersOfEveryTypeNeedNoRequest) {
    log.Allow({"BANNED!", "empty id"});
    for (const RequestMapping::Row& row : RequestMaps::Normal.GetRows()) {
        for (const int code : {0, 1, 131, 132, 133, 405}) {
            // Connecting before each answer lets it arrive whatever the previous one did to the
            // connection. No expectation follows, as the loop only has to get through all six
            // codes for every row.
            Client().Connect();
            game.RunFrames(2);
            server->Say(Response::To(Request(row.Type), code).Serialize());
        }
    }
}

}  // namespace

}  // namespace Vantrell::Game
