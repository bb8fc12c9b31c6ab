/*
 * Plays through the clan screens with a TestGame against FakeServers, and checks the texts, the
 * controls that can be touched, the stored clan and the requests that went out. A test usually
 * visits a screen, taps, lets the server answer, refuse or push something, and looks again.
 * Request counts run on from the start of a test, so the expected numbers include what the visit
 * itself has asked. Storage outlives a closed screen, which is what the tests that reopen one rely
 * on.
 */
#include <gmock/gmock.h>

#include "avatars/presenter/ui_animal.h"
#include "clan_players.h"
#include "model/messages/error_codes.h"
#include "model/messages/friends.h"
#include "model/messages/profiles.h"
#include "model/messages/purchases.h"
#include "platform/canvas/image.h"
#include "platform/lists/recycling_list.h"
#include "support/screens/previews.h"
#include "ui/buying/currency_top_off.h"
#include "ui/social/clans/clan_words.h"
#include "widgets/popups/float_message.h"

namespace Vantrell::Game {

namespace {

using testing::HasSubstr;
using testing::Not;
using Asked = RequestTypes::Normal;

// The event comes as a pushed GetClanEvents response that nobody has asked for, so it leaves the
// count of news requests as it was. Time moves on first, so that events told one after another
// don't share a moment.
void TellNews(TestGame& game, FakeServers& server, ClanEventType type, std::vector<ForeignName> arguments) {
    game.RunFor(1);
    server.Push(Asked::GetClanEvents, GetClanEventsResponse{std::vector{ClanNewsOf(0, type, std::move(arguments))}});
    game.Settle();
}

// The connection ends, and stands again a moment later.
void Hiccup(TestGame& game, FakeServers& server) {
    server.HangUp(EntryPointPort);
    game.RunFor(3);
    // Checked here, so that a failed login shows as such and not as a missing request further on.
    EXPECT_TRUE(SocialServer::Instance().IsConnectedAndAuthenticated());
    Storage::Account->HasUnlockedClans = true;  // the login has taken it back
}

// Keeps the storage and replaces only the screen. The frame in between keeps unload and load from
// falling into the same one.
void ReopenClans(TestGame& game, ClanContext context) {
    SceneManager::Unload(Scene::Clans);
    game.RunFrames(1);
    ClansScreen::Load(context);
    game.Settle();
}

}  // namespace

TEST(ClansScreen, AsksForDetailsOnceAMinuteAndForNewsOnceInTen) {
    TestGame game;
    FakeServers& server = VisitOwls(game);
    // Running totals, starting from the one request of each kind that the visit made. After 0.9
    // minutes nothing is asked; after 1 only the details are due, making 2 and 1; after 10 both
    // are, making 3 and 2.
    const struct {
        double minutesLater;
        int details, news;
    } visits[] = {{0.9, 1, 1}, {1, 2, 1}, {10, 3, 2}};
    for (const auto& visit : visits) {
        const TimeSpan then = Current<Clock>().Steady() - TimeSpan::FromMinutes(visit.minutesLater);
        // Setting the times back makes the answers old without playing through ten minutes.
        Storage::Clan->DetailsAskedAt = Storage::Clan->EventsAskedAt = then;
        ReopenClans(game, ClanContext::FindCreateBase);  // as a link opens it
        // The context asks for the hub, but a player who has a clan lands in that clan.
        EXPECT_EQ(game.TextOf("ClanName"), "Night Owls");
        EXPECT_EQ(server.Count(Asked::GetClanDetails), visit.details);
        EXPECT_EQ(server.Count(Asked::GetClanMembers), visit.details);
        EXPECT_EQ(server.Count(Asked::GetClanEvents), visit.news);
    }
}

TEST(ClansScreen, AsksAnewAfterNewsAndALogin) {
    TestGame game;
    FakeServers& server = VisitOwls(game);
    // Runs the given step while the screen is closed, then opens it and returns the totals of
    // details and news requests so far.
    const auto visit = [&](const std::function<void()>& meanwhile) {
        SceneManager::Unload(Scene::Clans);
        game.RunFrames(1);
        meanwhile();
        ClansScreen::Load(ClanContext::MyClan);
        game.Settle();
        return std::pair(server.Count(Asked::GetClanDetails), server.Count(Asked::GetClanEvents));
    };
    EXPECT_EQ(visit([] {}), std::pair(1, 1));
    // The news makes the stored details stale, so they are asked for again, but it brings its own
    // event and spares a second news request.
    EXPECT_EQ(visit([&] { TellNews(game, server, ClanEventType::Promote, {"moss", "Moss", "1"}); }), std::pair(2, 1));
    // Whatever happened during the break went unheard, so a new login makes both stale: 2 and 1
    // become 3 and 2.
    EXPECT_EQ(visit([&] { Hiccup(game, server); }), std::pair(3, 2));
    Hiccup(game, server);
    EXPECT_EQ(server.Count(Asked::GetClanDetails), 4) << "also while it is open";
}

TEST(ClansScreen, FollowsWhatTheMembersDo) {
    TestGame game;
    FakeServers& server = VisitOwls(game);
    // The third argument is the new rank as a number in text; "1" reads as Recruiter on the
    // members page.
    TellNews(game, server, ClanEventType::Promote, {"moss", "Moss", "1", "Moss"});
    EXPECT_THAT(game.TextOf("MembersPage"), HasSubstr("Moss\nRecruiter"));

    // Kick gives the name first and then the id, the other way round from Promote. Six owls become
    // five before any new details arrive.
    TellNews(game, server, ClanEventType::Kick, {"Dot", "dot", "Bramble"});
    EXPECT_THAT(game.TextOf("MembersPage"), testing::AllOf(HasSubstr("5/50"), Not(HasSubstr("Dot"))));
    std::vector<ClanMember> members = OwlMembers();
    // The third owl is Dot, so the answer agrees with the news; the full list would bring Dot
    // back.
    members.erase(members.begin() + 2);
    server.Answer<GetClanDetailsRequest>(GetClanDetailsResponse{NightOwls(members)});
    EXPECT_THAT(game.TextOf("Animals"), Not(HasSubstr("Dot")));

    game.TapAndSettle("OptionsTab");
    EXPECT_TRUE(game.CanTouch("Save"));
    TellNews(game, server, ClanEventType::Demote, {FakeServers::PlayerId, "Tansy", "2", "Tansy"});
    EXPECT_FALSE(game.CanTouch("Save"));
    // The demotion takes away the right to save, but the tab stays open and can still be read.
    EXPECT_THAT(game.TextOf("About"), HasSubstr("5/3/2021"));
}

TEST(ClansScreen, TellsOnceWhoRemovedThePlayer) {
    TestGame game;
    FakeServers& server = VisitOwls(game);
    // The id is the player's own, so this news ends the membership instead of only shortening the
    // list.
    TellNews(game, server, ClanEventType::Kick, {"Tansy", FakeServers::PlayerId, "Bramble"});
    EXPECT_THAT(game.TextOf("ModalDialogue"), HasSubstr("Bramble has removed you"));
    game.Press(Key::Escape);
    game.Settle();
    ReopenClans(game, ClanContext::MyClan);
    EXPECT_TRUE(game.CanTouch("Hub/Find"));
    // Reopening neither clears the kick a second time nor asks about the lost clan; the one
    // details request below is from the first visit.
    EXPECT_EQ(server.Count(Asked::ClearClanKickState), 1);
    EXPECT_EQ(server.Count(Asked::GetClanDetails), 1);
}

TEST(ClansScreen, IsLeftOnlyWithAYesAndNotByItsLeader) {
    TestGame game;
    FakeServers& server = VisitOwls(game);
    game.TapAndSettle("OptionsTab", "Edit/Leave", "ModalDialogue/CancelButton");
    EXPECT_EQ(server.Count(Asked::LeaveClan), 0);

    game.TapAndSettle("Edit/Leave", "ModalDialogue/AcceptButton");
    // LeaveClan is answered with a bare number. An error code keeps the player in the clan, and 0,
    // as further down, lets the player go.
    server.Answer(Asked::LeaveClan, int{SocialServerErrorCodes::ClanLeaveLeader});
    game.Settle();
    EXPECT_THAT(game.TextOf("ModalDialogue"), HasSubstr("Make another member the leader first"));
    game.TapAndSettle("ModalDialogue/AcceptButton");
    EXPECT_TRUE(Storage::Clan->IsInClan());

    game.TapAndSettle("Edit/Leave", "ModalDialogue/AcceptButton");
    server.Answer(Asked::LeaveClan, 0);
    game.Settle();
    EXPECT_FALSE(Storage::Clan->IsInClan());
    EXPECT_TRUE(game.CanTouch("Hub/Find"));
}

TEST(ClansScreen, AMemberStepsOutOfTheShade) {
    TestGame game;
    FakeServers& server = VisitClans(game, ClanContext::FindCreateBase);
    const auto isSilhouette = [&](const char* path) {
        return game.Find(path)->GetComponent<AnimalSilhouette>()->IsEnabled();
    };
    EXPECT_TRUE(isSilhouette("Animals/Left"));
    // Sent directly, past any clan page, so that the server has a request to answer.
    SocialServer::Instance().SendRequest(JoinOpenClanRequest{"owls"});
    server.Answer<JoinOpenClanRequest>(JoinOpenClanResponse{"owls", {NightOwls().ClanState}});
    std::vector<ClanMember> members = OwlMembers();
    // Two members leave one of the places at the fire empty: Left must step out of the shade while
    // Right stays in it.
    members.resize(2);
    server.Answer<GetClanDetailsRequest>(GetClanDetailsResponse{NightOwls(members)});
    EXPECT_FALSE(isSilhouette("Animals/Left"));
    EXPECT_TRUE(isSilhouette("Animals/Right"));
    EXPECT_EQ(game.TextOf("Animals"), "Fern\nCo-leader\nBramble\nLeader");
}

TEST(ClansScreen, SearchesForRunnersToInviteAlsoWithoutChat) {
    TestGame game;
    FakeServers& server = VisitOwls(game);
    Storage::Account->SetAccountSetting(AccountSetting::ChatOptOut, true);
    for (const char* id : {"dot", "juniper"})
        Storage::Friends->Friends.Add(std::make_shared<Friend>(Friend{id, id, 7}));
    game.TapAndSettle("InviteTab");
    // Both friends are stored, but Dot is in the clan already and so isn't offered.
    EXPECT_EQ(game.TextOf("Runners/List"), "juniper#7\nOffline");

    TypeInto(game, "Runners/Field", "Noodle#12");
    game.Tap("Runners/Go");
    // The text is split at the "#": "Noodle#12" is sent as the name "Noodle" and the code 12.
    EXPECT_EQ(server.Last<PlayerSearchRequest>().Username, "Noodle");
    EXPECT_EQ(server.Last<PlayerSearchRequest>().UsernameCode, 12);
    server.Answer<PlayerSearchRequest>(PlayerSearchResponse{{{"noodle", "Noodle", 12}}});
    game.RunFrames(1);
    EXPECT_THAT(game.TextOf("Runners/List"), testing::StartsWith("Noodle#12"));

    TypeInto(game, "Runners/Field", "Nodle");
    game.Tap("Runners/Go");
    server.Answer<PlayerSearchRequest>(PlayerSearchResponse());
    game.Settle();
    // A search without a hit only raises a message; the list keeps the last runners it found.
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::FloatMessage));
    EXPECT_THAT(game.TextOf("Runners/List"), testing::StartsWith("Noodle#12"));
}

TEST(ClansScreen, IsLeftByEscapeAlsoWhereItSearches) {
    TestGame game;
    VisitOwls(game);
    game.TapAndSettle("InviteTab");
    // This tab has a search field, and Escape must still close the whole screen from here.
    game.Press(Key::Escape);
    game.Settle();
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::Clans));
}

TEST(ClansScreen, APlusInvitesAndARowShowsTheProfile) {
    TestGame game;
    FakeServers& server = VisitOwls(game);
    Storage::Friends->Friends.Add(std::make_shared<Friend>(Friend{"juniper", "Juniper", 7}));
    game.TapAndSettle("InviteTab", "Runners/List/Send", "ModalDialogue/AcceptButton");
    EXPECT_EQ(server.Last<InviteToClanRequest>().FriendId, "juniper");
    // The plus lies within the row, so a tap on it must not count as a tap on the row, which opens
    // the profile.
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::PlayerProfile));
    game.TapAndSettle("Runners/List/Friend");
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::PlayerProfile));
}

TEST(ClansScreen, ARunnerToInviteIsSeenComingAndAFullClanHasNoPlus) {
    TestGame game;
    FakeServers& server = VisitOwls(game);
    Storage::Friends->Friends.Add(std::make_shared<Friend>(Friend{"juniper", "Juniper", 7}));
    game.TapAndSettle("InviteTab");
    TypeInto(game, "Runners/Field", "Juniper");
    game.Tap("Runners/Go");
    server.Answer<PlayerSearchRequest>(PlayerSearchResponse{{{"juniper", "Juniper", 7}}});
    // The row comes from the search and the state from a push about the friend with the same id;
    // the list has to bring the two together.
    server.Push(Asked::SetPlayerState, SetPlayerStateResponse{FriendStateChange{"juniper", PlayerOnlineState::Online}});
    game.RunFrames(1);
    EXPECT_EQ(game.TextOf("Runners/List"), "Juniper#7\nOnline");

    EXPECT_TRUE(game.CanTouch("Runners/List/Send"));
    EXPECT_EQ(game.TextOf("Campfire"), "There is still a place by the fire.");
    while (!Storage::Clan->IsClanFull()) Storage::Clan->ClanMembers.Add(std::make_shared<ClanMember>());
    // The clan was filled straight in storage, without a message from the server. One frame must
    // be enough for the plus to go and the line by the fire to change.
    game.RunFrames(1);
    EXPECT_FALSE(game.CanTouch("Runners/List/Send"));
    EXPECT_EQ(game.TextOf("Campfire"), "Clan is full");
}

TEST(ClanFinder, EachVisitBeginsWithTheFirstAnswer) {
    TestGame game;
    FakeServers& server = VisitClans(game, ClanContext::FindOpenClan);
    EXPECT_EQ(server.Last<GetOpenClansRequest>().Language, "Any");
    server.Answer<GetOpenClansRequest>(GetOpenClansResponse{SomeOpenClans()});
    game.TapAndSettle("Filter");
    PickClanTags(game, {"DASH"});
    // Each tap moves the picker on by one language; nine of them lead from "Any" to "Spanish".
    for (int i = 0; i < 9; ++i) game.Tap("Terms/Language/Picker");
    game.TapAndSettle("Filters/Search");
    EXPECT_EQ(server.Last<GetOpenClansRequest>().Language, "Spanish");
    EXPECT_EQ(server.Last<GetOpenClansRequest>().Tags, std::vector{ClanTags::DASH});
    server.Answer<GetOpenClansRequest>(GetOpenClansResponse());
    EXPECT_THAT(game.TextOf("Results"), HasSubstr("No open clan"));

    ReopenClans(game, ClanContext::FindOpenClan);
    EXPECT_THAT(game.TextOf("Results"), HasSubstr("Night Owls\n#Friendly #Duos\n7240\n6 / 50"));
    // One request from the first opening and one from the filtered search. The new visit shows the
    // first answer again, neither asking a third time nor keeping the empty result.
    EXPECT_EQ(server.Count(Asked::GetOpenClans), 2);
}

TEST(ClanPage, AClosedClanTellsWhyAndTakesAnInvitation) {
    TestGame game;
    FakeServers& server = SignInForClans(game);
    ClanDetails clan = NightOwls();
    clan.Open = false;
    InspectClan(game, server, clan);
    game.TapAndSettle("Join");
    EXPECT_EQ(game.TextOf("FloatMessage"), "This clan only takes runners it has invited.");

    EXPECT_EQ(game.TextOf("Join"), "By invitation");

    // The invitation arrives while the page is open, and the button must change without a reload.
    server.Push(Asked::GotInviteToClan, GotInviteToClanResponse{{{clan.ClanState, {"bramble", "Bramble"}}}});
    EXPECT_EQ(game.TextOf("Join"), "Join!");
    game.TapAndSettle("Join");
    const ClanInvite invitation = server.Last<AcceptClanRequest>().ClanInvite;
    // The invitation goes back with the id of the member who sent it, and the server's answer
    // repeats it.
    EXPECT_EQ(invitation.PlayerId, "bramble");
    server.Answer<AcceptClanRequest>(AcceptClanResponse{invitation, {clan.ClanState}});
    game.Settle();
    // Joining closes the page and leads into the clan itself, where the news can be opened.
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::Inspect_Clan));
    EXPECT_TRUE(game.CanTouch("NewsTab"));
}

TEST(ClanPage, AsksOnceToJoinAndStaysWithTheResultsOfARace) {
    TestGame game;
    ConnectWidgetsToModel(game.Hooks);
    FakeServers& server = SignInForClans(game);
    // The scene is only marked as loaded, which is enough for the page to believe it was opened
    // from the results of a race.
    SceneManager::MarkSceneAsLoaded(Scene::PostGame);
    InspectClan(game, server, NightOwls());
    game.Tap("Join");
    // The first request is still unanswered, so the second tap must send nothing. The refusal
    // below frees the button for another try.
    game.Tap("Join");
    EXPECT_EQ(server.Count(Asked::JoinOpenClan), 1);
    server.Refuse<JoinOpenClanRequest>(SocialServerErrorCodes::ClanJoinOpenFull);
    game.Settle();
    EXPECT_THAT(game.TextOf("FloatMessage"), HasSubstr("is full"));

    game.Tap("Join");
    server.Answer<JoinOpenClanRequest>(JoinOpenClanResponse{"owls", {NightOwls().ClanState}});
    game.Settle();
    // With the results behind it the page stays open and says so on its button, instead of leading
    // into the clan.
    EXPECT_EQ(game.TextOf("Join"), "Joined");
}

TEST(ClanPage, SaysBeforeTheTapThatItIsFull) {
    TestGame game;
    ShowPreview("Clans/Page/Full", game);
    EXPECT_EQ(game.TextOf("Join"), "Clan is full");
    // The button can be tapped although nobody fits in, and answers with a message.
    game.TapAndSettle("Join");
    EXPECT_EQ(game.TextOf("FloatMessage"), "This clan is full.");
}

TEST(ClanPage, CanBeReported) {
    TestGame game;
    FakeServers& server = SignInForClans(game);
    InspectClan(game, server, NightOwls());
    game.TapAndSettle("ClanPage/Report");
    server.Answer(Asked::GetRemainingReports, RequestRemainingReportsResponse{ReportStatus{1, {}}});
    for (const char* button : {"ClanMessage/Switch", "Report/Send"}) game.Tap(button);
    EXPECT_EQ(server.Last<ReportRequest>().TargetClanId, "owls");
    EXPECT_THAT(server.Last<ReportRequest>().Reasons, testing::ElementsAre(ReportReasons::InappropriateClanMotd));
    // A report about a clan has no player at all, which is not the same as one with an empty id.
    EXPECT_EQ(server.Last<ReportRequest>().TargetPlayerId, std::nullopt);
}

TEST(ClanPage, OutlastsAShortBreakInTheConnection) {
    TestGame game;
    FakeServers& server = SignInForClans(game);
    ClanInspect::Load("owls");
    game.RunFrames(2);
    ASSERT_EQ(server.Count(Asked::GetClanDetails), 1);
    Hiccup(game, server);
    // Details and members are each asked for twice, once before the break and once after it, which
    // makes 4.
    EXPECT_EQ(server.Count(Asked::GetClanDetails) + server.Count(Asked::GetClanMembers), 4);
    server.Answer<GetClanDetailsRequest>(GetClanDetailsResponse{NightOwls()});  // the first goes unheard
    server.Answer<GetClanDetailsRequest>(GetClanDetailsResponse{NightOwls()});
    game.Settle();
    game.Tap("Join");
    // The break swallows the first attempt to join. If the page went on waiting for its answer,
    // the next tap would send nothing and the count would stay at 1.
    Hiccup(game, server);
    game.Tap("Join");
    EXPECT_EQ(server.Count(Asked::JoinOpenClan), 2);
}

TEST(ClanPage, AnotherClanLeavesTheOwnOneAsItIs) {
    TestGame game;
    FakeServers& server = VisitOwls(game);
    // The whole text of the player's own clan screen, to be compared at the end, so a leak into
    // any visible part of it is noticed.
    const std::string home = game.TextOf("Clans");
    ClanDetails other = NightOwls();
    other.ClanState = {"larks", "Larks"};
    InspectClan(game, server, other);
    game.TapAndSettle("ClanPage/MembersTab");
    EXPECT_THAT(game.TextOf("ClanPage"), testing::AllOf(HasSubstr("Larks"), HasSubstr("Fern")));

    ClanInspect::Load("gone");
    game.Settle();
    // The code speaks of not being in a clan, but here it concerns the inspected one; it must not
    // cost the player the clan in storage.
    server.Refuse<GetClanDetailsRequest>(SocialServerErrorCodes::ClanDetailsNotInClan);
    EXPECT_THAT(game.TextOf("ClanPage"), HasSubstr("can't be found"));
    game.Press(Key::Escape);
    game.Settle();
    EXPECT_EQ(game.TextOf("Clans"), home);
}

TEST(ClanCreate, SendsWhatWasChosenOnceAndShowsTheCurrencyThatIsCharged) {
    TestGame game;
    FakeServers& server = VisitClans(game, ClanContext::CreateNewClan);
    EXPECT_EQ(game.Find("Found/Currency")->GetComponent<Image>()->GetSprite(), FindAsset<Sprite>("Icons/Items/101"));
    // Brackets and the exclamation mark are dropped and the two spaces become one, so "Fox Trot"
    // is sent.
    TypeInto(game, "Create/ClanName", "Fox  <Trot>!");
    game.TapAndSettle("Found");
    EXPECT_THAT(game.TextOf("ModalDialogue"), HasSubstr("at least one tag"));
    game.Press(Key::Escape);
    game.Settle();

    // Three tags are the limit. DUOS, DASH and SOCIAL fill it, CASUAL is turned away, the second
    // DASH takes that tag out again, and ELITES gets the free place.
    PickClanTags(game, {"DUOS", "DASH", "SOCIAL", "CASUAL", "DASH", "ELITES"});
    TypeInto(game, "Terms/Trophies/Field", "0250");
    game.Tap("Terms/Type/Picker");
    game.Tap("Found");
    game.Tap("Found");
    // Two taps, one request. The test stops here if there is none, since the lines below read its
    // contents.
    ASSERT_EQ(server.Count(Asked::CreateClan), 1);
    const auto sent = server.Last<CreateClanRequest>();
    EXPECT_EQ(sent.Name, "Fox Trot");
    EXPECT_EQ(sent.Tags, (std::vector{ClanTags::DUOS, ClanTags::SOCIAL, ClanTags::ELITES}));
    EXPECT_EQ(sent.SumTrophyRequiredToJoin, 250);
    EXPECT_FALSE(sent.Open);

    server.Refuse<CreateClanRequest>(SocialServerErrorCodes::ClanCreateUniqueName);
    game.Settle();
    EXPECT_THAT(game.TextOf("ModalDialogue"), HasSubstr("that name already"));
}

TEST(ClanCreate, WhoIsShortOfCoinsBuysThemOnTheSpot) {
    TestGame game;
    FakeServers& server = VisitClans(game, ClanContext::CreateNewClan);
    // Held in a variable so that the connection lasts for the whole test.
    const Subscription topOffs = ConnectTopOffToModel();
    // Too few to found a clan. The 250 bought below make 1150, which is enough, as the last tap
    // shows.
    Storage::Inventory->SetItem(Items::Coins, 900);
    TypeInto(game, "Create/ClanName", "Fox Trot");
    PickClanTags(game, {"DUOS"});
    game.TapAndSettle("Found", "TopOff/Buy");
    server.Answer<PurchaseItemRequest>(PurchaseItemResponse{{{Items::Coins, 250}}});
    game.RunFrames(2);
    SceneManager::Unload(Scene::ItemReward);
    game.Settle();
    game.Settle();
    // Buying coins doesn't found the clan by itself; the player has to tap once more.
    EXPECT_EQ(server.Count(Asked::CreateClan), 0);
    game.TapAndSettle("Found");
    EXPECT_EQ(server.Count(Asked::CreateClan), 1);
}

TEST(ClanCreate, TheBannerEditorChangesOnePartAtATimeAndOnlyWhenItIsDone) {
    TestGame game;
    VisitClans(game, ClanContext::CreateNewClan);
    // A copy, since the stored emblem is what the editor changes.
    const Emblem proposed = Storage::Clan->RandomEmblem;
    game.TapAndSettle("EditBanner");
    game.Tap("Shuffle");
    game.Press(Key::Escape);
    game.Settle();
    // Escape throws the shuffled emblem away; only Apply writes to storage.
    EXPECT_EQ(Storage::Clan->RandomEmblem, proposed);

    game.TapAndSettle("EditBanner");
    // Naming a part decides what the next colour is for: Color9 goes to the symbol, the first
    // Color3 to the shape and the second to the pattern.
    for (const char* choice :
         {"IconCutout", "Symbol4", "Color9", "BannerShape", "Color3", "BackgroundPattern", "Color3"})
        game.Tap(choice);
    game.TapAndSettle("BannerEditor/Apply");
    Emblem edited = proposed;
    edited.BannerSymbol = 4;
    edited.BannerColor = 9;
    edited.ShapeColor = edited.PatternColor = 3;
    EXPECT_EQ(Storage::Clan->RandomEmblem, edited);
    // Shape and pattern now share colour 3, so the pattern could not be told from its ground, and
    // the standard has it switched off.
    EXPECT_FALSE(game.Find("LeftStandard/Pattern")->IsActiveSelf());
}

TEST(ClanEdit, SavesRealChangesOnlyAndKeepsThemWhileOffline) {
    TestGame game;
    FakeServers& server = VisitOwls(game);
    game.TapAndSettle("OptionsTab");
    // The second tap takes back the first, so the form again equals the stored clan and there is
    // nothing to send.
    PickClanTags(game, {"FRIENDLY", "FRIENDLY"});
    game.TapAndSettle("Save");
    EXPECT_THAT(game.TextOf("ModalDialogue"), HasSubstr("Nothing to save"));
    game.Press(Key::Escape);
    game.Settle();

    game.Tap("Terms/Language/Picker");
    game.TapAndSettle("Save");
    EXPECT_EQ(server.Last<EditClanRequest>().Languages, std::vector<std::string>{"Spanish"});
    EXPECT_TRUE(game.CanTouch("Inspect"));

    game.TapAndSettle("OptionsTab");
    game.Tap("Terms/Type/Picker");
    server.GoOffline();
    game.TapAndSettle("Save");
    // The choice can't be sent without a connection, so the form must keep it instead of falling
    // back to the stored clan.
    EXPECT_EQ(game.TextOf("Terms/Type/Picker"), "By invitation");
}

TEST(ClanEdit, UndoesNothingThatOthersHaveChangedMeanwhile) {
    TestGame game;
    FakeServers& server = VisitOwls(game);
    game.TapAndSettle("OptionsTab");
    // One request from the visit and one from opening the options. The second is left unanswered
    // until the player has changed something.
    EXPECT_EQ(server.Count(Asked::GetClanDetails), 2);
    game.Tap("Terms/Language/Picker");
    ClanDetails closed = NightOwls();
    closed.Open = false;
    closed.TrophiesRequiredToJoin = 250;
    // The answer overtakes an edit in progress. Fields the player hasn't touched follow the
    // server, here the type and the 250 trophies, while the chosen language stays. Sending the
    // form's old values would reopen the clan.
    server.Answer<GetClanDetailsRequest>(GetClanDetailsResponse{closed});
    EXPECT_EQ(game.TextOf("Terms/Type/Picker"), "By invitation");
    game.TapAndSettle("Save");
    const auto sent = server.Last<EditClanRequest>();
    EXPECT_EQ(sent.Languages, std::vector<std::string>{"Spanish"});
    EXPECT_EQ(std::pair(sent.Open, sent.SumTrophyRequiredToJoin), std::pair(false, 250));
}

TEST(ClanFeed, PutsEventsIntoWords) {
    using enum ClanEventType;
    TestGame game;
    VisitOwls(game);
    // A member's id wins over the name in the event, so "dot" reads Dot and not OldName. Without a
    // member by that id the event's own name is used, exactly as written, and failing that
    // "Somebody". A rank that is no number, such as "chief", is shown as it came. For ChangeState
    // the second argument tells what has changed; one without words, such as "7", gives an empty
    // sentence and no error.
    const std::pair<ClanEvent, const char*> cases[] = {
        {{"", Join, {FakeServers::PlayerId, "OldName"}}, "Tansy: Joined the clan. Welcome!"},
        {{"", Join, {"dot", "OldName"}}, "Dot: Joined the clan. Welcome!"},
        {{"", Leave, {"gone", "<b>CLANS/TITLE"}}, "<b>CLANS/TITLE: Left the clan."},
        {{"", Leave, {}}, "Somebody: Left the clan."},
        {{"", Kick, {}}, ": ? was removed by ?."},
        {{"", Promote, {"gone", "", "3", "Fern"}}, "Fern: Rose to Co-leader."},
        {{"", Demote, {"dot", "", "chief"}}, "Dot: Stepped down to chief."},
        {{"", ChangeState, {"", "0", "False"}}, ": Joining takes an invitation now."},
        {{"", ChangeState, {"", "2"}}, ": The clan has new tags."},
        {{"", ChangeState, {"", "7"}}, ": "},
        {{"", PlayerLeagueUp}, ": A member moved up a league."},
        {{"", static_cast<ClanEventType>(0)}, ": "},
    };
    auto* name = SceneObject::Create("Name")->AddComponent<LocalizedText>();
    auto* label = SceneObject::Create("Label")->AddComponent<LocalizedText>();
    for (const auto& [event, sentence] : cases) {
        const ClanEventWords words = DescribeClanEvent(event);
        name->SetTerm(words.Name);
        // The labels are used again for each case, so the parameters are set even where there are
        // none, or those of the case before would remain.
        label->SetParameters(words.Parameters);
        label->SetTerm(words.Term);
        EXPECT_EQ(name->GetPlainText() + ": " + label->GetPlainText(), sentence);
    }
}

TEST(ClanFeed, FollowsTheNewestEventUnlessThePlayerReadsOlderOnes) {
    TestGame game;
    FakeServers& server = VisitOwls(game);
    game.TapAndSettle("NewsTab");
    const auto& feed = *game.Find("Feed")->GetComponent<RecyclingList>();
    TellNews(game, server, ClanEventType::LevelUp, {});
    EXPECT_TRUE(feed.IsAtEnd());

    game.TurnWheel("Feed", 2);
    const double offset = feed.GetOffset();
    TellNews(game, server, ClanEventType::LevelUp, {});
    // Compared exactly: a reader of older events must not be moved at all by a new one.
    EXPECT_EQ(feed.GetOffset(), offset);

    // Dragging back to the end makes the feed follow again.
    game.Drag("Feed", {0, 300});
    TellNews(game, server, ClanEventType::LevelUp, {});
    EXPECT_TRUE(feed.IsAtEnd());
}

TEST(ClanFeed, OnlyANewMessageOfTheDayIsSent) {
    TestGame game;
    FakeServers& server = VisitOwls(game);
    game.TapAndSettle("NewsTab");
    // The field still holds the present message, so there is nothing new to send.
    game.Tap("Post");
    EXPECT_EQ(server.Count(Asked::SetClanMotd), 0);
    TypeInto(game, "NewMotd/Field", "!");
    game.Tap("Post");
    EXPECT_EQ(server.Count(Asked::SetClanMotd), 1);
    // What the clan shows comes from the event's argument, not from the text that was posted.
    TellNews(game, server, ClanEventType::MessageOfTheDay, {"Race at nine"});
    EXPECT_EQ(game.TextOf("Showcase/Motd/Text"), "Race at nine");
}

TEST(ClanButton, CountsTheMembersOnlineOnceThePlayerIsNotAlone) {
    TestGame game;
    VisitOwls(game);
    OpenMenu(game);
    EXPECT_EQ(game.TextOf("Column/Clan"), "Clan\n2");
    // Two were online, one of them the player. With the player left alone the number goes away
    // instead of showing 1.
    Storage::Clan->ClanMembers[0]->State = PlayerOnlineState::Offline;
    game.RunFrames(1);
    EXPECT_EQ(game.TextOf("Column/Clan"), "Clan");
}

}  // namespace Vantrell::Game
