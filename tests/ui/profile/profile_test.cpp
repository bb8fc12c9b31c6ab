/*
 * Tests what the profile screen and the report screen offer, send and show, against a fake server.
 * Many of the tests compare the buttons that can be touched with those that friendship, party and
 * clan allow. Requests stay open until a test answers them, so the state before an answer can be
 * checked as well as the one after it. Changes made straight in Storage stand for news that
 * arrives while the screen is open.
 */
#include <gmock/gmock.h>

#include "app/screens/scene_manager.h"
#include "model/items/inventory.h"
#include "model/messages/account.h"
#include "model/messages/clans.h"
#include "model/messages/friends.h"
#include "model/store/store_configuration.h"
#include "platform/canvas/image.h"
#include "platform/canvas/shape.h"
#include "support/screens/previews.h"
#include "ui/profile/profile_players.h"
#include "ui/profile/report_scene.h"

namespace Vantrell::Game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Keeps a signed-in game, and sums up the screen as the list of buttons that can be touched.
class ProfileScreen : public testing::Test {
protected:
    std::string ShownDeeds() {
        std::string shown;
        // Names come out in this fixed order, joined by single spaces, whatever their place on the
        // screen. Expected texts have to follow it. Without any such button the result is empty.
        for (const char* deed :
             {"AddFriend", "RemoveFriend", "Favorite", "InviteToParty", "KickFromParty", "InviteToClan", "Promote",
              "Demote", "KickFromClan", "LeaveClan", "Corners/Report", "ChangeIcon"}) {
            if (game.CanTouch(deed)) shown += (shown.empty() ? "" : " ") + std::string(deed);
        }
        return shown;
    }

    TestGame game;
    // Initialised after the game, as members follow the order of their declaration. Sign-in needs
    // the game to exist.
    FakeServers& server = SignIn();
};

TEST_F(ProfileScreen, WhatMayBeDoneInAClanFollowsFromBothRanks) {
    using enum ClanRank;
    const ClanState other{"c2", "Dust Clouds", {}};
    // The player's own clan is puddleJumpers whenever a rank is given, while the second field is
    // the clan of the visited player. Members of another clan can be invited, and members of the
    // own clan can't. An officer may act on lower ranks but not on another officer.
    const struct {
        std::optional<ClanRank> own;
        std::optional<ClanState> clan;
        ClanRank rank;
        std::string allowed;
    } cases[] = {
        {{}, puddleJumpers, Member, ""},
        {Member, {}, Member, ""},
        {Recruiter, {}, Member, "invite "},
        {Leader, other, Member, "invite "},
        {Recruiter, puddleJumpers, Member, "party "},
        {Officer, puddleJumpers, Member, "promote kick party "},
        {Officer, puddleJumpers, Recruiter, "demote kick party "},
        {Officer, puddleJumpers, Officer, "party "},
        {Leader, puddleJumpers, CoLeader, "promote demote kick party "},
    };
    for (const auto& one : cases) {
        // Leaves the clan of the case before, so that a case without a rank really starts without
        // a clan.
        Storage::Clan->LeaveClan();
        if (one.own) Storage::Clan->JoinClan(puddleJumpers, *one.own);
        // Built straight from a response, so the rules are tested without opening a screen.
        const ProfileData data({.ClanState = one.clan, .ClanRank = one.rank}, "bramble");
        const auto word = [](bool isAllowed, std::string name) { return isAllowed ? name + " " : ""; };
        EXPECT_EQ(word(data.CanInviteToClan, "invite") + word(data.CanPromoteInClan, "promote") +
                      word(data.CanDemoteInClan, "demote") + word(data.CanKickFromClan, "kick") +
                      word(data.CanInviteToParty, "party"),
                  one.allowed)
            << "case " << &one - cases;
    }
}

TEST_F(ProfileScreen, ButtonsFollowFriendshipAndParty) {
    OpenProfile(game, server, "bramble", BramblesProfile());
    EXPECT_EQ(ShownDeeds(), "AddFriend Corners/Report");
    game.Tap("AddFriend");
    // The request has gone out, but the text changes only with the answer.
    EXPECT_EQ(game.TextOf("AddFriend"), "Add friend") << "nobody knows yet what comes of it";
    server.Answer<FriendRequest>(0);
    EXPECT_EQ(game.TextOf("AddFriend"), "Sent!");
    BefriendBramble();
    // The screen follows the friend list by itself, within one frame.
    game.RunFrames(1);
    EXPECT_EQ(ShownDeeds(), "RemoveFriend Favorite InviteToParty Corners/Report");

    game.TapAndSettle("Favorite", "Favorite");
    const auto marks = server.Sent<FavoriteFriendRequest>();
    // The second tap has to take the mark back, not set it again.
    EXPECT_TRUE(marks.size() == 2 && marks[0].IsFavoriteFriend && !marks[1].IsFavoriteFriend);

    // Both players must be in the party for the kick to be offered in place of the invitation.
    server.PutInParty({FakeServers::CardOf(FakeServers::PlayerId, "Tansy"), FakeServers::CardOf("bramble", "Bramble")});
    game.RunFrames(1);
    EXPECT_EQ(ShownDeeds(), "RemoveFriend Favorite KickFromParty Corners/Report");
    game.TapAndSettle("KickFromParty");
    EXPECT_EQ(server.SentToParty.back().playerleftmessage().playerid(), "bramble");

    game.TapAndSettle("RemoveFriend", "AcceptButton");
    EXPECT_EQ(server.Last<RemoveFriendRequest>().PlayerId, "bramble");
    // The party itself hasn't changed, as the fake server was merely told of the kick. That is why
    // the button is still there, while the friendship is already over.
    EXPECT_EQ(ShownDeeds(), "AddFriend KickFromParty Corners/Report");
}

TEST_F(ProfileScreen, ALeaderPromotesAndThenRemovesAMember) {
    Storage::Clan->JoinClan(puddleJumpers, ClanRank::Leader);
    OpenProfile(game, server, "bramble", BramblesProfile(ClanRank::Recruiter));
    game.TapAndSettle("Promote");
    EXPECT_THAT(game.TextOf("ModalDialogue"), HasSubstr("Bramble will rise to Officer"));
    game.TapAndSettle("AcceptButton");
    // The rank after Recruiter is Officer, and the request carries the new rank, not the step.
    EXPECT_EQ(server.Last<ChangeClanRankRequest>().TargetRank, ClanRank::Officer);
    server.Answer(ChangeClanRankRequest::RequestType, 0);
    EXPECT_EQ(game.TextOf("Clan/Rank"), "Officer");

    game.TapAndSettle("KickFromClan", "AcceptButton");
    server.Answer(KickPlayerFromClanRequest::RequestType, 0);
    game.RunFrames(1);
    // Once the kick is answered, the player counts as having no clan and can be invited again.
    EXPECT_EQ(ShownDeeds(), "AddFriend InviteToClan Corners/Report");
}

TEST_F(ProfileScreen, WhoJoinsTheClanMeanwhileIsntInvitedToIt) {
    Storage::Clan->JoinClan(puddleJumpers, ClanRank::Leader);
    GetPlayerProfileResponse profile = BramblesProfile();
    // At first the visited player has no clan, so the invitation is on offer.
    profile.ClanState.reset();
    OpenProfile(game, server, "bramble", profile);
    EXPECT_TRUE(game.CanTouch("InviteToClan"));
    Storage::Clan->ClanMembers.Add(std::make_shared<ClanMember>(ClanMember{"bramble"}));
    // Announces the changed member list, on which the screen asks for the profile again. The
    // answer below is for that second request.
    Storage::Clan->OnGotMyClanMembers();
    server.Answer<GetPlayerProfileRequest>(BramblesProfile());
    game.RunFrames(1);
    EXPECT_FALSE(game.CanTouch("InviteToClan"));
    EXPECT_TRUE(game.CanTouch("KickFromClan"));
}

TEST_F(ProfileScreen, ALeaderLeavesOnlyAClanOfOne) {
    Storage::Clan->JoinClan(puddleJumpers, ClanRank::Leader);
    // Two members, so the leader isn't alone yet.
    for (int i = 0; i < 2; ++i) Storage::Clan->ClanMembers.Add(std::make_shared<ClanMember>());
    OpenProfile(game, server, "", BramblesProfile(ClanRank::Leader));
    EXPECT_EQ(ShownDeeds(), "LeaveClan ChangeIcon");
    // Returns the number of requests so far, not just those of this attempt.
    const auto tryToLeave = [&] {
        game.TapAndSettle("LeaveClan", "AcceptButton");
        return server.Count(RequestTypes::Normal::LeaveClan);
    };
    // The button can be touched, but while another member is left nothing is sent.
    EXPECT_EQ(tryToLeave(), 0);
    Storage::Clan->ClanMembers.RemoveAt(1);
    EXPECT_EQ(tryToLeave(), 1);
    server.Answer(RequestTypes::Normal::LeaveClan, 0);
    EXPECT_EQ(ShownDeeds(), "ChangeIcon");
}

TEST_F(ProfileScreen, TabsWaitForTheRecordWhichKeepsEarlierTeamsAndTheTabWhenItComesAgain) {
    PlayerProfile::Load("bramble");
    game.RunFrames(15);
    PlayerProfile& screen = *BaseScene::TryGetScene<PlayerProfile>();
    // The record hasn't come yet, so the change of tab must have no effect.
    screen.SetTab(PlayerProfile::Tab::Animals);
    EXPECT_NE(screen.GetActiveTab(), PlayerProfile::Tab::Animals);

    // Teams may arrive before the record and must still be there once it comes. The two positions
    // lie on either side of a limit: 10000 is written out as "10,000", and 10001 becomes "10000+".
    screen.Show(GetPlayerProfileFor2v2TeamsResponse{{{.Position = 10000}, {.Position = 10001}}});
    server.Answer<GetPlayerProfileRequest>(BramblesProfile());
    game.RunFrames(1);
    game.TapAndSettle("TeamsTab");
    EXPECT_THAT(game.TextOf("TeamsPage"), testing::AllOf(HasSubstr("10,000\n"), HasSubstr("10000+")));
    game.TapAndSettle("AnimalsTab");
    EXPECT_THAT(game.TextOf("AnimalsPage"), testing::ContainsRegex("Fox.*Bear.*Penguin.*Rabbit"));

    // Asks for the record a second time, and its arrival must not throw the player back to the
    // first tab.
    screen.UpdatePlayerProfileData();
    server.Answer<GetPlayerProfileRequest>(BramblesProfile());
    EXPECT_EQ(screen.GetActiveTab(), PlayerProfile::Tab::Animals);
}

TEST_F(ProfileScreen, OnlyTheLastPictureIsToldAndOnlyIfItIsNew) {
    server.PutInParty({FakeServers::CardOf(FakeServers::PlayerId, "Tansy")});
    OpenProfile(game, server, "", TansysProfile());
    // Chooses the given pictures one after another, closes the picker with Escape and returns how
    // many changes have been sent in all.
    const auto pick = [&](std::vector<int> icons) {
        game.TapAndSettle("ChangeIcon");
        for (int icon : icons) Storage::Inventory->Icons.SetActiveIcon(icon);
        game.Press(Key::Escape);
        game.RunFrames(15);
        return server.Count(ChangePlayerIconRequest::RequestType);
    };
    // Ends on the picture the player had before, so there is nothing to tell the server.
    EXPECT_EQ(pick({10001, Items::DefaultPlayerIcon}), 0);
    // Two pictures are tried, but only the second, on which the picker is closed, is sent.
    EXPECT_EQ(pick({10001, 10003}), 1);
    EXPECT_EQ(server.Last<ChangePlayerIconRequest>().IconId, 10003);
    // The party shows the picture as well, so it has to learn of the change.
    EXPECT_EQ(PartyModule::TryGetParty()->GetPlayer(FakeServers::PlayerId)->icon(), 10003);

    game.TapAndSettle("ChangeIcon");
    Storage::Inventory->Icons.SetActiveIcon(10001);
    // Closing by the button has to send the choice just as Escape does.
    game.TapAndSettle("CloseButton");
    EXPECT_EQ(server.Last<ChangePlayerIconRequest>().IconId, 10001);
}

TEST_F(ProfileScreen, OneProfileMakesWayForTheNextAndALinkShowsTheOwn) {
    OpenProfile(game, server, "dot", BramblesProfile());
    // Opened while the first profile is still there, which it has to replace. A single tap on the
    // close button is then enough.
    OpenProfile(game, server, "bramble", BramblesProfile());
    EXPECT_EQ(server.Last<GetPlayerProfileRequest>().PlayerId, "bramble");
    game.TapAndSettle("CloseButton");
    // Loads the scene without naming a player. The id of the last visit must not linger, so the
    // player's own is requested.
    SceneManager::Load(Scene::PlayerProfile);
    game.RunFrames(2);
    EXPECT_EQ(server.Last<GetPlayerProfileRequest>().PlayerId, FakeServers::PlayerId);
}

TEST(Nameplates, LeadToTheProfileInAPartyAndOnThePodium) {
    // Each way pairs a preview to start from with the taps that lead to the profile. The podium
    // has two: directly, or through the card and its actions.
    const std::pair<const char*, std::vector<const char*>> ways[] = {
        {"Menu/Party", {"Slot2/Nameplate"}},
        {"Results/Won", {"Dash/Second/Touch"}},
        {"Results/Won", {"Dash/Second/Card/Plate", "Dash/Second/PlayerActions/Profile"}},
    };
    for (const auto& [preview, taps] : ways) {
        // A new game for each way, so that no scene of the last one is left open.
        TestGame game;
        ShowPreview(preview, game);
        for (const char* path : taps) {
            game.TapAndSettle(path);
        }
        const PlayerProfile* profile = BaseScene::TryGetScene<PlayerProfile>();
        // IsSelf has to be false, as a nameplate could also lead to the player's own profile by
        // mistake.
        EXPECT_TRUE(profile && !profile->IsSelf() && game.CanTouch("PlayerProfile/CloseButton")) << taps.back();
    }
}

TEST_F(ProfileScreen, AnotherPlayersPictureIgnoresTheOwn) {
    OpenProfile(game, server, "bramble", BramblesProfile());
    const Image& portrait = *game.Find("Stage/Portrait")->GetComponent<Image>();
    // Sprites are compared by address, so even a switch to an equal-looking one would be noticed.
    const Sprite* before = portrait.GetSprite();
    Storage::Inventory->Icons.SetActiveIcon(10001);
    EXPECT_EQ(portrait.GetSprite(), before);
}

TEST_F(ProfileScreen, RenamingWithoutANameTagTellsThePriceFirst) {
    OpenProfile(game, server, "", TansysProfile());
    game.TapAndSettle("ChangeName", "Rename");
    EXPECT_THAT(game.TextOf("ModalDialogue"), HasSubstr("costs 50 Gems"));
    game.TapAndSettle("AcceptButton");
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::SetUsername));
    SceneManager::Unload(Scene::SetUsername);
    game.RunFrames(15);
    // Grants a name tag. With it, the next tap on "Rename" leads to the name entry directly,
    // without the question about the price.
    StoreConfiguration::GetProduct(Items::NameChange)->Apply(1);
    game.TapAndSettle("Rename");
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::SetUsername));
}

TEST_F(ProfileScreen, OfflineItShowsTheOwnNameAndEmptyBars) {
    // Comes before the load, so that the profile's request can't be answered. The name is then
    // taken from the player's own account.
    server.GoOffline();
    PlayerProfile::Load("");
    game.RunFrames(15);
    EXPECT_EQ(game.TextOf("Stage/Username"), "Tansy");
    EXPECT_EQ(game.Find("Experience/Filled")->GetComponent<Shape>()->GetFillAmount(), 0);
}

TEST_F(ProfileScreen, AReportNamesWhatItWasOpenedForAndIsSentOnce) {
    // Each case pairs a way of opening the report with the name shown and the exact JSON sent. The
    // keys depend on the way: a player alone, a message too, a clan, or all of them.
    const struct {
        std::function<bool()> load;
        std::string name, sent;
    } cases[] = {
        {[] { return ReportScene::LoadReportPlayer("b", "Bramble"); }, "Bramble", R"({"t":"b","re":[1001,1002]})"},
        {[] { return ReportScene::LoadReportPartyChat("b", "Bramble", "m"); }, "Bramble",
         R"({"t":"b","mi":"m","re":[1001,1002]})"},
        {[] { return ReportScene::LoadReportClan(puddleJumpers); }, "Puddle", R"({"c":"c1","re":[1001,1002]})"},
        {[] { return ReportScene::LoadReportClanChat(puddleJumpers, "b", "Bramble", "m"); }, "Bramble",
         R"({"t":"b","c":"c1","mi":"m","re":[1001,1002]})"},
    };
    for (int count = 0; const auto& one : cases) {
        ASSERT_TRUE(one.load());
        game.RunFrames(15);
        server.Answer(RequestTypes::Normal::GetRemainingReports, RequestRemainingReportsResponse{ReportStatus{1, {}}});
        EXPECT_THAT(game.TextOf("Content/Name"), HasSubstr(one.name));
        // The first "Send" comes before a reason is chosen and must do nothing. The third must not
        // repeat the second, which is still unanswered.
        for (const char* button : {"Send", "Scamming/Switch", "BadName/Switch", "Send", "Send"}) game.Tap(button);
        // The server counts over all cases, so the expected number grows by one with each.
        EXPECT_EQ(server.Count(ReportRequest::RequestType), ++count);
        EXPECT_EQ(WriteJson(server.Last<ReportRequest>(), Omit::Absent), one.sent);
        server.Answer<ReportRequest>(ReportResponse());
        game.RunFrames(15);
        // The report has closed and left just its message, which is accepted below so that the
        // next case starts without it.
        EXPECT_THAT(SceneManager::GetLoadedScenes(), ElementsAre(Scene::ModalDialogue));
        game.TapAndSettle("AcceptButton");
    }
}

TEST_F(ProfileScreen, NobodyReportsThemselvesOrNothingOrMoreThanIsAllowed) {
    EXPECT_FALSE(ReportScene::LoadReportPlayer(FakeServers::PlayerId, "Tansy"));
    // No player or clan is named here, so the screen must not stay.
    ReportScene::LoadPreWarmed();
    game.RunFrames(3);
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::Report));

    ReportScene::LoadReportPlayer("b", "Bramble");
    game.RunFrames(15);
    // No reports are left, so "Send" stays without effect even though a reason is chosen.
    server.Answer(RequestTypes::Normal::GetRemainingReports, RequestRemainingReportsResponse{ReportStatus{0, {}}});
    game.Tap("Scamming/Switch");
    game.Tap("Send");
    EXPECT_EQ(server.Count(ReportRequest::RequestType), 0);
}

}  // namespace
}  // namespace Vantrell::Game
