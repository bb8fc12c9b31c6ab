/*
 * Runs the chat screen with a signed-in player and checks party and clan chat in both directions:
 * what typing sends and what incoming lines show. A test joins a party or clan, opens the chat and
 * then acts through keys and taps, through lines put into the model or through pushes of the fake
 * server. Results are read from the widgets, from the messages the server got and from storage.
 */
#include <gmock/gmock.h>

#include "platform/device/application.h"
#include "platform/lists/recycling_list.h"
#include "support/screens/layout_check.h"
#include "ui/friends/social_players.h"
#include "ui/profile/report_scene.h"
#include "widgets/screens/network_warning.h"

namespace Vantrell::Game {
namespace {

class ChatScreen : public testing::Test {
protected:
    void OpenInParty() {
        JoinUsualParty(server);
        OpenChat(game);
    }
    void OpenInClan() {
        JoinUsualClan();
        OpenChat(game);
    }
    // Types without tapping the field first, which the party page allows.
    void Send(const std::string& text) {
        game.Type(text);
        game.Press(Key::Enter);
        game.RunFrames(2);
    }
    // Looked up anew at each call, so the party page has to exist by then.
    RecyclingList& PartyLines() { return *game.Find("PartyPage/Lines")->GetComponent<RecyclingList>(); }

    // The lines, and between them the changes of the speech bubble.
    std::vector<std::string> ToldToParty() {
        // Messages that are neither chat lines nor player states are passed over.
        std::vector<std::string> told;
        for (const PartyModule::Message& message : server.SentToParty) {
            if (message.has_chatmessage()) told.push_back(message.chatmessage().messagetext());
            if (message.has_playerstateupdate())
                told.push_back(PartyServer::PlayerState_Name(message.playerstateupdate().playerstate()));
        }
        return told;
    }

    TestGame game;
    FakeServers& server = SignInWithFriends(game);
};

TEST_F(ChatScreen, LinesAreCleanedAndNeedNoClick) {
    OpenInParty();
    Send("  <b>Good</b> race 🦊 ");
    Send("שלום");
    EXPECT_THAT(ToldToParty(),
                testing::ElementsAre("CHATTING", "Good race 🦊", "ONLINE", "CHATTING", "שלום", "ONLINE"));
    // Blanks alone leave nothing after trimming, and an empty line must not be sent.
    Send("  ");
    EXPECT_EQ(std::ranges::count(ToldToParty(), ""), 0);
    game.Press(Key::Escape);
    game.Settle();
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::Chat));
}

TEST_F(ChatScreen, ATouchScreenTypesWithTheSystemsKeyboard) {
    struct Tablet : Application {
        bool HasTouchScreen() override { return true; }
    } tablet;
    const Use<Application> use(tablet);
    OpenInParty();
    game.Tap("PartyPage/Catcher");
    game.Type("Hello");
    EXPECT_EQ(game.TextOf("PartyPage/Field"), "Hello");
    game.Tap("PartyPage/Send");
    EXPECT_THAT(ToldToParty(), testing::ElementsAre("CHATTING", "Hello", "ONLINE"));
    // The hint is back, which means that sending has emptied the field.
    EXPECT_EQ(game.TextOf("PartyPage/Field"), "Say something kind");
}

TEST_F(ChatScreen, EntriesThatMakeNoSenseAreLeftOut) {
    using enum PartyMessageType;
    OpenInParty();
    // A chat entry needs three parameters, a mute a number and a joining a name. The half tag is
    // no markup and stays as it is, so only the last entry gives a line.
    const std::pair<PartyMessageType, std::vector<std::string>> entries[] = {
        {Chat, {}},        {Chat, {"7", "no id"}}, {Chat, {"stranger", "hi", "1"}},
        {Joined, {}},      {MutedPlayer, {}},      {MutedPlayer, {"soon"}},
        {Left, {"<b>Dot"}}};
    for (const auto& [type, parameters] : entries) AddToPartyChat(type, parameters);
    game.Settle();
    EXPECT_EQ(game.TextOf("PartyPage/Lines"), "<b>Dot has left the party");
    EXPECT_EQ(Storage::Party->GetUnseenChatCount(), 0);
}

TEST_F(ChatScreen, AMuteCountsDownWhateverElseIsSaid) {
    OpenInParty();
    AddToPartyChat(PartyMessageType::MutedPlayer, {"90"});
    game.RunFor(20);
    SayInPartyChat("7", "Oh dear");
    // 90 - 20 = 70 seconds are left, and the line said meanwhile must not take the notice's place.
    EXPECT_THAT(game.TextOf("Notice"), testing::HasSubstr("1m 10s"));
}

TEST_F(ChatScreen, NewLinesAreFollowedUnlessThePlayerReadsOldOnes) {
    OpenInParty();
    for (int i = 0; i < 500; ++i) SayInPartyChat(i % 3 ? "7" : FakeServers::PlayerId, std::to_string(i));
    game.Settle();
    EXPECT_TRUE(PartyLines().FindView(499));

    game.TurnWheel("PartyPage/Lines", 20);
    game.Settle();
    for (const RowView* view : PartyLines().GetVisibleViews())
        EXPECT_EQ(view->Root->Name.starts_with("OwnLine"), view->ItemIndex % 3 == 0);
    // Index 500 comes from another player while old lines are being read and must not move the
    // list. The player's own 501 brings it to the end.
    SayInPartyChat("7", "Still there?");
    EXPECT_FALSE(PartyLines().FindView(500));
    SayInPartyChat(FakeServers::PlayerId, "Yes");
    EXPECT_TRUE(PartyLines().FindView(501));
}

TEST_F(ChatScreen, NoLineHarmsIt) {
    OpenInClan();
    // The number falls with every push, so each line is newer than those before and should be the
    // last view.
    for (int minutesAgo = 9; const std::string& words : HostileWords()) {
        server.Push(RequestTypes::Normal::GetClanChat,
                    GetClanChatResponse{{ClanLine("1", words, words, --minutesAgo)}});
        game.Settle();
        EXPECT_THAT(FindLayoutMistakes(), testing::IsEmpty());
        const auto& list = *game.Find("ClanPage/Lines")->GetComponent<RecyclingList>();
        SceneObject& line = *list.GetVisibleViews().back()->Root;
        EXPECT_TRUE(line.FindByName("Words")->GetComponent<Text>()->GetPlainText().starts_with(words.substr(0, 7)));
        EXPECT_LT(line.GetTransform().GetSize().Y, list.GetViewportSize());
    }
    EXPECT_EQ(Storage::Clan->GetUnseenChatCount(), 0);
}

TEST_F(ChatScreen, ALineOfAnotherPlayerCanBeReported) {
    OpenInParty();
    SayInPartyChat("7", "Slowcoach!");
    game.Settle();
    game.Tap("Line/Report");
    EXPECT_EQ(ArgumentsOf<ReportArguments>().PlayerName, "Clover#7");
    EXPECT_EQ(ArgumentsOf<ReportArguments>().MessageId, "line");
}

TEST_F(ChatScreen, AClanLineThatIsWrittenOfflineStaysInTheField) {
    OpenInClan();
    game.Tap("ClanPage/Field");
    Send("First");
    EXPECT_EQ(server.Last<SendClanChatRequest>().Message, "First");

    // Starts from a value other than 0, so that the reset by the failed sending can be seen.
    NetworkWarning::DontStartBefore() = 1000;
    server.GoOffline();
    Send("Second");
    EXPECT_EQ(game.TextOf("ClanPage/Field"), "Second");
    EXPECT_EQ(NetworkWarning::DontStartBefore(), 0);
}

TEST_F(ChatScreen, TheInputComesAndGoesWithTheParty) {
    JoinUsualClan();
    OpenInParty();
    EXPECT_TRUE(game.CanTouch("PartyPage/Send"));
    SayInPartyChat("7", "Bye");
    PartyModule::Instance().LeaveParty();
    game.Settle();
    EXPECT_TRUE(game.CanTouch("ToFriends"));
    EXPECT_EQ(PartyLines().GetItemCount(), 0);

    // Set before the party is joined again, so the page has to show the notice from the start.
    Storage::Account->SetAccountSetting(AccountSetting::ChatOptOut, true);
    JoinUsualParty(server);
    game.Settle();
    EXPECT_EQ(game.TextOf("PartyPage"), "Chat is switched off in your settings.");
}

}  // namespace
}  // namespace Vantrell::Game
