/*
 * Registers pictures of the social screens: friends, inbox, chat, referrals and the news on the
 * menu. Some helpers return the fake server with a request still open, so that an entry can choose
 * whether the answer comes. A request has to be out before it can be answered, which is why
 * screens open first and answers follow. Several entries fill the screens with HostileWords, the
 * same texts that the chat tests use.
 */
#include "platform/text/languages.h"
#include "support/screens/previews.h"
#include "ui/friends/social_players.h"

namespace Vantrell::Game {

namespace {

// Makes one online friend for each hostile text, with the text as name and as clan name. The codes
// run 9990, 9991 and so on, since the size is read before the new player is added. Marking the
// favourite needs at least four texts.
std::vector<Friend> HostilePlayers() {
    std::vector<Friend> players;
    for (const std::string& name : HostileWords()) {
        players.push_back(SomePlayer(name, 9990 + static_cast<int>(players.size()), PlayerOnlineState::Online));
        players.back().ClanState = {"c2", name, {}};
    }
    players[3].Favorite = true;
    return players;
}

// Needs at least one friend, or there is no row to tap. The request for the friend's details stays
// open.
FakeServers& ChooseFirstFriend(TestGame& game, const std::vector<Friend>& friends) {
    FakeServers& server = SignInWithFriends(game, friends);
    OpenSocial(game, SocialCategory::Friends);
    game.TapAt(game.PlaceOf("Own/Friend"));
    return server;
}

// Leaves the search unanswered, for the caller to fill in.
FakeServers& SearchFor(TestGame& game, const std::string& text) {
    FakeServers& server = SignInWithFriends(game);
    OpenSocial(game, SocialCategory::Friends);
    game.Tap("SearchBar/Field");
    game.Type(text);
    game.Press(Key::Enter);
    game.RunFrames(1);
    return server;
}

void ReceiveLetters(TestGame& game, FakeServers& server) {
    OpenSocial(game, SocialCategory::Inbox);
    std::vector letters{LetterAbout("REFERENT", TimeSpan::FromSeconds(90), {{101, 500}, {13001, 1}, {3003, 1}}),
                        LetterAbout("WELCOME", TimeSpan::FromHours(75))};
    // Only the second letter is marked as read here, so that it can differ from the first.
    letters[1].Read = true;
    server.Answer<GetDirectMessageInboxRequest>(GetDirectMessageInboxResponse{letters});
    game.RunFrames(2);
}

void OpenChatOverMenu(TestGame& game) {
    Storage::Friends->Friends.Clear();  // or the menu would announce who is online
    OpenMenu(game);
    OpenChat(game);
}

void OpenReferrals(TestGame& game) {
    FakeServers& server = SignInWithFriends(game);
    OpenSocial(game, SocialCategory::Friends);
    game.TapAndSettle("Bring");
    server.Answer<GetReferralStatusRequest>(GetReferralStatusResponse{.InvitedCompleted = 2, .InvitedTotal = 3});
}

const Previews friendsPreviews{
    {"Social/Friends/None",
     [](TestGame& game) {
         // The empty list has to be given, because without it SignInWithFriends brings friends of
         // its own.
         SignInWithFriends(game, {});
         OpenSocial(game, SocialCategory::Friends);
     }},
    {"Social/Friends/Chosen",
     [](TestGame& game) {
         Qelm::AnimalState outfit;
         outfit.id = 1001;
         // The details have to carry id 7, which belongs to the first of the usual friends.
         ChooseFirstFriend(game, UsualFriends()).Answer<GetPlayerDetailsRequest>(GetPlayerDetailsResponse{"7", outfit});
     }},
    {"Social/Friends/Offline", [](TestGame& game) { ChooseFirstFriend(game, {UsualFriends()[0]}); }},
    {"Social/Friends/Hostile", [](TestGame& game) { ChooseFirstFriend(game, HostilePlayers()); }},
    {"Social/Friends/Found",
     [](TestGame& game) {
         // Gives three kinds of result: one who was already asked, the friend Clover#7, and a
         // stranger of the same name.
         Storage::Friends->AskedPlayers.Add(SomePlayer("Cloudberry", 311).PlayerId);
         SearchFor(game, "Clo")
             .Answer<PlayerSearchRequest>(PlayerSearchResponse{
                 {SomePlayer("Cloudberry", 311), SomePlayer("Clover", 7), SomePlayer("Clover", 5120)}});
     }},
    {"Social/Inbox/Empty",
     [](TestGame& game) {
         SignInWithFriends(game);
         OpenSocial(game, SocialCategory::Inbox);
     }},
    {"Social/Inbox/Typical",
     [](TestGame& game) {
         FakeServers& server = SignInWithFriends(game);
         AskForFriendship(SomePlayer("Hazel", 311));
         ReceiveLetters(game, server);
     }},
    {"Social/Inbox/Invitations",
     [](TestGame& game) {
         SignInWithFriends(game, HostilePlayers());
         OpenSocial(game, SocialCategory::Inbox);
         InviteToParty(HostilePlayers()[3]);
         // Code 1 keeps this player apart from the friends, whose codes start at 9990, though the
         // first of them has the same name.
         AskForFriendship(SomePlayer(HostileWords()[0], 1));
         Storage::Clan->ClanInvites.Add({AppleThieves(), HostilePlayers()[1]});
     }},
    {"Social/Inbox/Letter",
     [](TestGame& game) {
         ReceiveLetters(game, SignInWithFriends(game));
         game.Tap("Message/Gift");
     }},
    {"Social/Chat/NoParty",
     [](TestGame& game) {
         SignInWithFriends(game);
         OpenChatOverMenu(game);
     }},
    {"Social/Chat/Party",
     [](TestGame& game) {
         JoinUsualParty(SignInWithFriends(game));
         AddToPartyChat(PartyMessageType::Joined, {"Clover"});
         SayInPartyChat("7", "Hi!");
         SayInPartyChat("42", "One more round? I have a new hat, and I am sure that it makes me faster on the ice.");
         SayInPartyChat(FakeServers::PlayerId, "Only if you leave the saws at home 🦊");
         OpenChatOverMenu(game);
     }},
    {"Social/Chat/Clan",
     [](TestGame& game) {
         FakeServers& server = SignInWithFriends(game);
         JoinUsualClan();
         OpenChatOverMenu(game);
         std::vector<ClanChat> lines;
         // The numbers are minutes into the past, as in chat_test.cpp: 3000 are 50 hours, and each
         // further line is a minute older.
         for (const std::string& words : HostileWords())
             lines.push_back(ClanLine("1", words, words, 3000 + static_cast<int>(lines.size())));
         server.Answer<GetClanChatRequest>(GetClanChatResponse{lines});
         game.Tap("ClanPage/Field");
         game.Type("A line that is too long for the field makes it grow, so that all of it can be read.");
     }},
    {"Social/Referrals/Rewards", OpenReferrals},
    {"Social/Referrals/Last",
     [](TestGame& game) {
         OpenReferrals(game);
         // In a right-to-left language the rewards end on the left, so the fling has to go the
         // other way.
         const float towardsEnd = Languages::Get().IsRightToLeft() ? 400 : -400;
         for (int i = 0; i < 2; ++i) game.Fling("Referral/Rewards", {towardsEnd, 0});
         // Gives the strip time to come to rest.
         game.RunFor(2);
     }},
    {"Social/Referrals/Explained",
     [](TestGame& game) {
         OpenReferrals(game);
         game.Tap("Explain");
     }},
    {"Social/News",
     [](TestGame& game) {
         SignInWithFriends(game, {});
         OpenMenu(game);
         AskForFriendship(SomePlayer("Hazel", 311));
     }},
};

}  // namespace

}  // namespace Vantrell::Game
