/*
 * Plays the account screens as a player would, with the test itself acting as the server. A test
 * loads a scene, taps and types, and then answers, refuses or loses the request that this has
 * sent. Frames have to run between an input or an answer and the check of what it did, so most
 * steps end in Settle, RunFrames or RunFor. The checks look at the shown text, the loaded scenes,
 * the stored state and the requests and phone calls that were recorded. The services, the
 * signed-in account and the fake server come from one shared fixture; the username rules are
 * tested without it.
 */
#include <gmock/gmock.h>

#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "app/services/videos/ad_interface.h"
#include "model/account/app_state.h"
#include "model/account/device_settings.h"
#include "model/items/inventory.h"
#include "model/messages/account.h"
#include "model/messages/sign_in.h"
#include "support/fake_servers.h"
#include "support/log_capture.h"
#include "support/screens/previews.h"
#include "support/screens/started_services.h"
#include "ui/account/house_video.h"
#include "ui/account/username_rules.h"

namespace Vantrell::Game {

namespace {

using namespace testing;

TEST(Usernames, AreShortPlainAndMostlyLetters) {
    using enum UsernameVerdict;
    // The names sit on both sides of each limit. Lengths 3 and 12 pass, 2 and 13 fail. Digits fit
    // a limit of a third of the length, rounded to the nearest number: 5 characters give 1.67, so
    // the two digits of Abc12 pass, while 4 give 1.33 and Al12 fails. Eight W pass and nine fail,
    // with small and capital ones counted together.
    const std::pair<const char*, UsernameVerdict> cases[] = {
        {"Al", TooShort},           {"Al1", Valid},          {"Al12", TooManyNumbers},   {"Abc12", Valid},
        {"Abc123", TooManyNumbers}, {"Abcde123", Valid},     {"Abcdefg1234", Valid},     {"WWWWwwwwa", Valid},
        {"WWWWwwwwWa", TooManyW},   {"Abcdefghijkl", Valid}, {"Abcdefghijklm", TooLong},
    };
    for (const auto& [name, verdict] : cases) EXPECT_EQ(JudgeUsername(name), verdict) << name;
    // The ë goes the way of the underscore, the space and the exclamation mark, so a letter
    // outside plain a to z does not count as one.
    EXPECT_EQ(KeepLettersAndDigits("Ab_c d!ë7"), "Abcd7");
}

class AccountScreens : public Test {
protected:
    // The body runs after all fields are built, so the player is signed in already when the
    // services start.
    AccountScreens() { StartServices(phone, game); }
    void Open(Scene scene) {
        SceneManager::Load(scene);
        game.Settle();
    }
    // The scene asks for the cooldown when it opens, so the answer has to come after Open. The
    // extra frame lets the card show it. With 0 seconds the player may rename at once.
    void OpenRenaming(int cooldownSeconds) {
        Open(Scene::SetUsername);
        server.Answer<GetRenameCooldownTimeLeftRequest>(GetRenameCooldownTimeLeftResponse{cooldownSeconds});
        game.RunFrames(1);
    }
    void TypeInto(std::string_view field, std::string text) {
        game.Tap(field);
        game.Type(std::move(text));
    }

    // Fields are built in this order and destroyed in reverse, so the capture hears what the
    // phone, the game and the server log from their first line to their last.
    LogCapture log;
    RecordedPhone phone;
    TestGame game;
    // Signing in needs the game above it, so this field has to stay below.
    FakeServers& server = SignIn();
};

TEST_F(AccountScreens, ANameTagBuysANewNameThatTheServerAllows) {
    Storage::Inventory->SetItem(Items::NameChange, 1);
    OpenRenaming(0);
    // The underscore is dropped, which leaves Tansy, the name that the player has. The game says
    // so instead of asking for a purchase.
    TypeInto("Editing/Name", "Tan_sy");
    game.TapAndSettle("Free");
    EXPECT_THAT(game.TextOf("ModalDialogue"), HasSubstr("You are called Tansy already."));
    game.TapAndSettle("OptionButton");

    game.Type("Pie");  // without another tap
    game.RunFrames(1);
    game.TapAndSettle("Free", "AcceptButton");
    EXPECT_THAT(game.TextOf("Message"), HasSubstr("One moment"));
    // The refusal arrives while the waiting message is up and replaces it with the reason. The
    // card stays open, so the same name can be sent once more below.
    server.Refuse<ChangeUsernameRequest>(ChangeUsernameResponse::ProfanityErrorCode);
    game.Settle();
    game.TapAndSettle("AcceptButton");
    EXPECT_THAT(game.TextOf("Message"), HasSubstr("isn't allowed"));

    game.TapAndSettle("Free", "AcceptButton");
    // The server echoes the name that was really sent, so the test does not depend on what the
    // field held before Pie was typed.
    const std::string name = server.Last<ChangeUsernameRequest>().NewUsername;
    server.Answer<ChangeUsernameRequest>(ChangeUsernameResponse{name, 7, Items::NameChange, 1});
    game.Settle();
    EXPECT_THAT(Storage::Account->Username(), HasSubstr("Pie"));
    EXPECT_THAT(SceneManager::GetLoadedScenes(), IsEmpty());
}

TEST_F(AccountScreens, ARefusedNameIsToldItsRuleAndCanBeTypedOn) {
    Storage::Inventory->SetItem(Items::NameChange, 1);
    OpenRenaming(0);
    // The pieces add up in one field: x1 is too short, x1201 has four digits among five
    // characters, and x1201abcdefg has four among twelve, which is just a third and passes.
    for (const auto& [typed, rule] :
         {std::pair("x1", "too short"), {"201", "Too many digits"}, {"abcdefg", "up to a third"}}) {
        game.Type(typed);
        game.RunFrames(1);
        EXPECT_THAT(game.TextOf("Message"), HasSubstr(rule));
        // The last name is good, so Enter would open the dialogue that the rest of the loop
        // expects not to see. The typed text is a char pointer, and the std::string makes this
        // compare the letters and not the addresses.
        if (typed == std::string("abcdefg")) break;
        game.Press(Key::Enter);
        game.RunFrames(1);
        EXPECT_FALSE(ModalDialogue::IsShowing());
    }
    game.Press(Key::Enter);
    game.Settle();
    EXPECT_THAT(game.TextOf("ModalDialogue"), HasSubstr("x1201abcdefg"));
}

TEST_F(AccountScreens, AKeyAndAClickInOneFrameAskOnceForTheName) {
    Storage::Inventory->SetItem(Items::NameChange, 1);
    OpenRenaming(0);
    game.Type("Pie");
    game.RunFrames(1);
    // The finger goes down one frame early, so that its release and the Enter key fall into the
    // same frame. Both ask for the name; if both were heard, a second dialogue would be left after
    // the one Cancel.
    game.TouchDown(game.PlaceOf("Free"));
    game.RunFrames(1);
    game.Press(Key::Enter);
    game.TouchUp(game.PlaceOf("Free"));
    game.Settle();
    game.TapAndSettle("CancelButton");
    EXPECT_FALSE(ModalDialogue::IsShowing());
}

TEST_F(AccountScreens, EscapeWhileTypingANameLeavesIt) {
    OpenRenaming(0);
    TypeInto("Editing/Name", "Pie");
    game.Press(Key::Escape);
    game.Settle();
    EXPECT_THAT(SceneManager::GetLoadedScenes(), IsEmpty());
    // Leaving by Escape must not send the half-typed name.
    EXPECT_EQ(server.Count(ChangeUsernameRequest::RequestType), 0);
}

TEST_F(AccountScreens, ADialogueOverTheCardGetsTheKeys) {
    OpenRenaming(0);
    ModalDialogue::Show("TUTORIAL/SKIP_HEADER", "TUTORIAL/SKIP_BODY", {}, ModalDialogue::Option("MISC/NO"));
    game.Settle();
    // The dialogue lies on top, so the letters must not reach the name field, and Escape closes
    // the dialogue and not the card.
    game.Type("Pie");
    game.Press(Key::Escape);
    game.Settle();
    EXPECT_FALSE(ModalDialogue::IsShowing());
    EXPECT_THAT(game.TextOf("Editing/Name"), Not(HasSubstr("Pie")));
}

TEST_F(AccountScreens, APressBesideTheCardKeepsTheTypedName) {
    OpenRenaming(0);
    TypeInto("Editing/Name", "Pie");
    // This point lies outside the card. The tap must neither close the card nor take the focus
    // from the field, so rre still lands behind Pie.
    game.TapAt({5, 5});
    game.Settle();
    game.Type("rre");
    game.RunFrames(1);
    EXPECT_THAT(game.TextOf("Editing/Name"), HasSubstr("Pierre"));
}

TEST_F(AccountScreens, ARenamingThatGetsLostMayBeTriedAgain) {
    Storage::Inventory->SetItem(Items::NameChange, 1);
    OpenRenaming(0);
    TypeInto("Editing/Name", "Pie");
    game.TapAndSettle("Free", "AcceptButton");
    ASSERT_EQ(server.Count(ChangeUsernameRequest::RequestType), 1);
    // Until now the tag was only in the game's own inventory. The server must have it too, or the
    // login that follows would take it away and the second try would have nothing to pay with.
    server.Account->Inventory[Items::NameChange] = 1;
    game.RunFor(91);  // by then the answer is given up, and the next login tells what there is
    // The cooldown is asked for again after the new login, and renaming waits for the answer.
    server.Answer<GetRenameCooldownTimeLeftRequest>(GetRenameCooldownTimeLeftResponse{0});
    game.RunFrames(1);

    game.TapAndSettle("Free", "AcceptButton");
    EXPECT_EQ(server.Count(ChangeUsernameRequest::RequestType), 2);
}

TEST_F(AccountScreens, WithoutATagRenamingWaitsForItsCooldownAndNeedsGems) {
    std::string lacking;
    // The subscription lives as long as this variable. It is declared after the string that its
    // callback writes to, so it ends first.
    const Subscription funds = Inventory::OnInsufficientFunds.Subscribe(
        [&](int item, int price) { lacking = Format("{0} {1}", item, price); });
    OpenRenaming(3);
    EXPECT_THAT(game.TextOf("Message"), HasSubstr("in 3 seconds"));
    // A little more than the 3 seconds of the cooldown, so that the button is free.
    game.RunFor(3.1);
    TypeInto("Editing/Name", "Moss");
    game.TapAndSettle("ForGems");
    // Item 102 is lacking at a price of 50. The shortage is reported in place of the question
    // whether to buy.
    EXPECT_EQ(lacking, "102 50");
    EXPECT_FALSE(ModalDialogue::IsShowing());
}

TEST_F(AccountScreens, SwitchesChangeTheirSettingsAndEscapeNeverDeletesTheAccount) {
    Open(Scene::Settings);
    game.TapAndSettle("Music/Switch", "Reminders/Switch");
    EXPECT_FALSE(Storage::DeviceSettings->Music);
    // The reminders switch was tapped last, so its setting is the last update that the server got.
    EXPECT_EQ(server.Last<UpdateSettingsRequest>().Value, static_cast<int>(NotificationSetting::GeneralUpdatesOptOut));

    game.TapAndSettle("Delete");
    // Escape must count as a no here. The deletion is sent after the option button was tapped, and
    // once.
    game.Press(Key::Escape);
    game.Settle();
    EXPECT_FALSE(ModalDialogue::IsShowing());
    EXPECT_THAT(server.Sent<ScheduleDeletionRequest>(), IsEmpty());
    game.TapAndSettle("Delete", "OptionButton");
    EXPECT_THAT(server.Sent<ScheduleDeletionRequest>(), SizeIs(1));
}

TEST_F(AccountScreens, ConnectingTheGameServiceEndsAlsoWhenThePostIsLost) {
    // A lost post is logged as an error, which the capture has to be told to expect.
    log.Allow({"the line is dead"});
    Open(Scene::Settings);
    game.TapAndSettle("GameService/Switch");
    server.LosePost<RegisterGameServiceRequest>();
    game.Settle();
    EXPECT_THAT(SceneManager::GetLoadedScenes(), ElementsAre(Scene::Settings, Scene::ModalDialogue));
    game.TapAndSettle("OptionButton");

    // A second try is possible because the lost one has ended. The third tap, on a linked account,
    // unlinks it again.
    game.TapAndSettle("GameService/Switch");
    EXPECT_EQ(server.Last<RegisterGameServiceRequest>().GooglePlayServicesId, "auth-code");
    server.Answer<RegisterGameServiceRequest>(RegisterGameServiceResponse{true});
    game.Settle();
    EXPECT_TRUE(Storage::Account->HasLinkedGoogleId);
    game.TapAndSettle("GameService/Switch");
    EXPECT_THAT(server.Sent<RemovePlayServicesRequest>(), SizeIs(1));
}

TEST_F(AccountScreens, LinkingADeviceNeedsOneGameServiceAndSurvivesAWrongCode) {
    log.Allow({"CompleteLinkDevice"});
    Open(Scene::LinkDevice);
    // Without a linked game service the scene gives way to a dialogue that explains it, and
    // nothing else stays loaded.
    EXPECT_THAT(SceneManager::GetLoadedScenes(), ElementsAre(Scene::ModalDialogue));
    game.TapAndSettle("AcceptButton");

    Storage::Account->HasLinkedGoogleId = true;
    Open(Scene::LinkDevice);
    game.TapAndSettle("ShowCode");
    server.Answer<StartLinkDeviceRequest>(StartLinkDeviceResponse{"ABCDEFGHIJKL", 600});
    EXPECT_EQ(game.TextOf("CodeView/Code"), "ABCD EFGH IJKL");
    // A code that nobody asked for replaces the shown one. It lasts 5 seconds, so the 5.5 below
    // outlive it.
    SocialServer::OnNetworkSuccessEvent.Raise(
        nullptr, Response::Unasked(StartLinkDeviceRequest::RequestType, StartLinkDeviceResponse{"ABCDE", 5}));
    EXPECT_EQ(game.TextOf("CodeView/Code"), "ABCDE");
    game.RunFor(5.5);
    game.TapAndSettle("ShowCode");
    EXPECT_EQ(game.TextOf("CodeView/Code"), "") << "a code that has run out is no longer shown";

    TypeInto("CodeField", "MW4K 7HQD 92XB");
    // The second tap comes while the first request is still unanswered and sends nothing. With the
    // tap after the refusal that makes two requests from three taps, both with the code stripped
    // of its spaces.
    game.TapAndSettle("Submit", "Submit");
    server.Refuse<CompleteLinkDeviceRequest>(2);
    game.Settle();
    game.TapAndSettle("AcceptButton", "Submit");
    EXPECT_THAT(server.Sent<CompleteLinkDeviceRequest>(),
                AllOf(SizeIs(2), Each(testing::Field(&CompleteLinkDeviceRequest::Token, "MW4K7HQD92XB"))));
}

TEST_F(AccountScreens, TheSupportCodeIsFetchedOnceAndCopied) {
    Open(Scene::Support);
    server.Answer<GetSupportCodeRequest>(GetSupportCodeResponse{"K7HQ"});
    game.TapAndSettle("Copy", "Help");
    EXPECT_THAT(phone.Calls, Contains("copy K7HQ"));
    EXPECT_THAT(game.TextOf("Help/Sheet"), HasSubstr("The race stutters"));
    // The first Escape closes the help sheet and the second the support screen. Opening it again
    // must use the code that is already there.
    game.Press(Key::Escape);
    game.Settle();
    game.Press(Key::Escape);
    game.Settle();
    Open(Scene::Support);
    EXPECT_THAT(server.Sent<GetSupportCodeRequest>(), SizeIs(1));
}

TEST_F(AccountScreens, NobodyWaitsForASupportCodeThatDoesNotCome) {
    // Looks the spinner up at each call, because the scene is closed and loaded again in between.
    const auto isWaiting = [&] { return game.Find("Support/Spinner")->IsActive(); };
    Open(Scene::Support);
    EXPECT_TRUE(isWaiting());
    server.Refuse<GetSupportCodeRequest>(1);
    EXPECT_FALSE(isWaiting());

    game.Press(Key::Escape);
    game.Settle();
    // A refused code is not remembered as an answer, so the reopened screen asks again. No frame
    // runs before the checks: the spinner has to stop with the failure itself.
    Open(Scene::Support);
    EXPECT_TRUE(isWaiting());
    server.LosePost<GetSupportCodeRequest>();
    EXPECT_FALSE(isWaiting());
}

TEST_F(AccountScreens, ARatingThatFailsIsNoAnswer) {
    // Claims to be available but does not replace the launching of the review, which therefore
    // fails.
    struct : StoreReview {
        bool IsAvailable() const override { return true; }
    } broken;
    {
        log.Allow({"Error launching review flow"});
        // Stands in for the phone's store until the end of this block. The loop below talks to the
        // phone again.
        const Use<StoreReview> use(broken);
        Open(Scene::RateApp);
        game.TapAndSettle("Rate");
    }
    EXPECT_EQ(Storage::AppState->RateAppVersion(), "");
    for (const char* answer : {"Rate", "Later", "Never", "CloseButton"}) {
        // Checks at the start of a round that the answer of the round before has closed the scene.
        EXPECT_THAT(SceneManager::GetLoadedScenes(), IsEmpty());
        Open(Scene::RateApp);
        game.TapAndSettle(answer);
    }
    // The failed try went to the broken store, and of the four answers only Rate asks for a
    // review, so the phone has seen one.
    EXPECT_THAT(phone.Calls, AllOf(Contains("review").Times(1), Contains("event rate_app_shown").Times(4)));
}

TEST_F(AccountScreens, OurOwnVideoPaysOnlyWhoWatchesItToTheEnd) {
    HouseVideos videos;
    int payments = 0;
    AdInterface& ads = AdInterface::Instance();
    ads.OnRewardedVideo.Add([&](VideoType) { ++payments; });
    ads.InitAds();
    // Closing after 4.5 seconds is too early to be paid, and after 5.2 the reward can be
    // collected. The check at the start of the second round proves that the first paid nothing.
    for (const auto& [seconds, button] : {std::pair{4.5, "CloseButton"}, {5.2, "Collect"}}) {
        EXPECT_EQ(payments, 0);
        ads.ShowVideo(VideoType::GemVideo, nullptr, {});
        game.RunFor(seconds);
        game.TapAndSettle(button);
        EXPECT_FALSE(FindObject("HouseVideo"));
    }
    EXPECT_EQ(payments, 1);
}

TEST_F(AccountScreens, AnInvitationIsSharedWithItsText) {
    game.Open("FriendReferralReward");
    game.RunFor(0.5);
    game.TapAndSettle("Invite");
    EXPECT_THAT(phone.Calls, Contains("share Race me in Vantrell! https://link.vantrell.example/short"));

    // Without a share sheet the invitation becomes a command line on the clipboard that starts the
    // program as a guest. The number in the profile grows with each invitation, so two guests do
    // not share one profile.
    phone.HasShareSheet = false;
    for (const std::string guest : {"friend1", "friend2"}) {
        game.TapAndSettle("Invite");
        EXPECT_THAT(phone.Calls, Contains(AllOf(StartsWith("copy \"/"),
                                                EndsWith("/vantrell\" --profile " + guest +
                                                         " --link \"https://link.vantrell.example/short\""))));
    }
}

}  // namespace

}  // namespace Vantrell::Game
