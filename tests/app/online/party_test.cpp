/*
 * Plays a party from one player's side, against a fake party server. The tests write the server's
 * messages as protobuf text and pass them in through Hear, then compare what the client sent,
 * which events it raised, and what chat, invitations and dialogues are left. The events are noted
 * by short names in one list, so their order is tested too. Join clears that list, which means a
 * test sees what happened after its latest Join.
 */
#include <google/protobuf/text_format.h>

#include "app/online/matchmaking_settings.h"
#include "app/online/online_test.h"
#include "model/account/app_state.h"
#include "model/account/game_settings.h"
#include "model/messages/error_codes.h"
#include "model/messages/friends.h"

namespace Vantrell::Game {

namespace {

using Qelm::GameMode;

// In its messages the player's own id reads "me".
class Parties : public OnlineTest {
protected:
    // The base class leaves the server null, so it has to be set here before a helper uses it.
    Parties() {
        server = &SignIn();
        Storage::Account->SetPlayerId("me");
    }

    void Hear(const std::string& text) {
        PartyModule::Message message;
        // A failed ASSERT leaves Hear but not the test, which goes on without the message.
        ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &message)) << text;
        server->SayInParty(message);
    }
    // The order matters: with "me" first the player leads the party, with another id first the
    // player is a guest. Each id serves as the user name too.
    void Join(std::initializer_list<const char*> ids) {
        std::vector<PartyModule::Card> cards;
        for (const char* id : ids) cards.push_back(server->CardOf(id, id));
        server->PutInParty(cards);
        told.clear();
    }
    // The last two values are the host and the party id, so a sent message that contains "theirs"
    // shows that the player went to the inviter's party.
    void Invited(const char* by) {
        server->Push(Normal::ReceivePartyInvite, ReceivePartyInviteResponse{{by, by, "there", "theirs"}});
    }
    std::string LastSent() const { return server->SentToParty.back().ShortDebugString(); }
    // Needs a joined party with this id among its players, since neither pointer is checked.
    static const PartyModule::Card& CardOf(const char* id) { return *PartyModule::TryGetParty()->GetPlayer(id); }
    static std::vector<std::string> Chat() {
        std::vector<std::string> lines;
        // A line reads as the number of its type and then its parameters, such as 1 ["Ben"].
        for (const ChatMessageBacklog& line : Storage::Party->Chat)
            lines.push_back(Format("{0} {1}", static_cast<int>(line.MessageType), WriteJson(line.Parameters)));
        return lines;
    }

    // The handler accepts whatever arguments an event passes, so one helper fits them all. It
    // keeps the pointer to the name, which therefore has to be a literal or live as long.
    Subscription Follow(auto& event, const char* name) {
        return event.Subscribe([=, this](auto&&...) { told.emplace_back(name); });
    }

    // Members are initialised in the order of their declaration, so this has to stand before the
    // subscriptions that use it.
    PartyModule& party = PartyModule::Instance();
    std::vector<std::string> told;
    Subscription following[9] = {
        Follow(party.OnPartyJoinedEvent, "party"),       Follow(party.OnPlayerJoinedEvent, "came"),
        Follow(party.OnPlayerLeftEvent, "went"),         Follow(party.OnPlayerLobbyStateChangedEvent, "card"),
        Follow(party.OnLeavePartyEvent, "left"),         Follow(party.OnRemovedFromPartyEvent, "removed"),
        Follow(party.OnDisconnectEvent, "disconnected"), Follow(party.OnLeaderMayStart, "may start"),
        Follow(party.OnLeaderStartedSearch, "search")};
};

TEST_F(Parties, BeginWithTheFirstInvitation) {
    Storage::GameSettings->SetGameMode(GameMode::TwoVsTwo);
    for (const char* id : {"ben", "cy"}) party.InviteFriendToParty(id);
    // Two answers arrive, but the first one decides: a single CONNECT goes out, and the
    // invitations below name "first" as their host.
    for (const char* host : {"first", "second"}) server->Answer<GetPartyServerRequest>(GetPartyServerResponse{host});
    ASSERT_EQ(server->SentToParty.size(), 1u);
    EXPECT_EQ(LastSent(), R"(type: CONNECT connectionRequest { playerId: "me" gameMode: TWO_VERSUS_TWO })");
    EXPECT_EQ(server->Count(Normal::InviteFriendToParty), 0);

    // The invitations have waited for the party's id, and both leave as soon as the party state
    // brings it.
    Hear(R"(partyState {partyId: "p" gameMode: TWO_VERSUS_TWO players {playerId: "me"}})");
    EXPECT_EQ(server->Count(Normal::InviteFriendToParty), 2);
    EXPECT_EQ(WriteJson(server->Last<InviteFriendToPartyRequest>()), R"({"a":"cy","b":"first","c":"p"})");
    EXPECT_EQ(server->Last<SetPlayerStateRequest>().NewState, PlayerOnlineState::InParty);

    // The markup in the name must not reach the chat, so "<b>Ben" is shown as "Ben".
    Hear(R"(playerJoinedMessage {state {playerId: "ben" username: "<b>Ben"}})");
    EXPECT_THAT(Chat(), ElementsAre(R"(1 ["Ben"])"));
    EXPECT_THAT(told, ElementsAre("party", "came"));
    EXPECT_EQ(WriteJson(MatchmakingSettings::CreateParty(GameMode::TwoVsTwo).ToTicketRequest(), Omit::Absent),
              R"({"playerIds":["me","ben"],"gameMode":2,"customGameMapId":0,"customGameBots":false})");

    // Ben has come, so Cy's invitation is the one still pending. It lapses within the 61 seconds,
    // during which the connection is kept up by heartbeats.
    EXPECT_EQ(Storage::Party->PendingSentInvites.Count(), 1);
    game.RunFor(61);
    EXPECT_EQ(Storage::Party->PendingSentInvites.Count(), 0);
    EXPECT_EQ(LastSent(), "type: HEARTBEAT");
}

// Goes through four ways to lose an invitation: the request for a server is refused, the
// connection drops before its answer, it drops inside a party, or there is no connection at all.
// The friend must be forgotten each time, and the player told.
TEST_F(Parties, ForgetWhomALostOrRefusedInvitationWasFor) {
    std::vector<std::string> said;
    game.Hooks.ShowFloatMessage = [&](std::string_view term) { said.emplace_back(term); };
    const auto reconnect = [&] {
        server->HangUp(EntryPointPort);
        // Gives the client time to connect and sign in again by itself, which the next line makes
        // sure of.
        game.RunFor(3);
        ASSERT_TRUE(Client().IsConnectedAndAuthenticated());
    };
    party.InviteFriendToParty("ben");
    server->Refuse<GetPartyServerRequest>(1);
    EXPECT_EQ(Storage::Party->PendingSentInvites.Count(), 0);
    party.InviteFriendToParty("cy");
    reconnect();
    EXPECT_EQ(Storage::Party->PendingSentInvites.Count(), 0);

    // Had Ben or Cy been remembered, this new party would now send them their invitations.
    Join({"me"});
    EXPECT_EQ(server->Count(Normal::InviteFriendToParty), 0);
    party.InviteFriendToParty("dan");
    reconnect();
    EXPECT_EQ(Storage::Party->PendingSentInvites.Count(), 0);
    server->GoOffline();
    party.InviteFriendToParty("eve");
    EXPECT_EQ(Storage::Party->PendingSentInvites.Count(), 0);
    // Ben's was turned down by the server, while those of Cy, Dan and Eve got no reply.
    EXPECT_THAT(said, ElementsAre("SOCIAL/REFUSED", "SOCIAL/NO_ANSWER", "SOCIAL/NO_ANSWER", "SOCIAL/NO_ANSWER"));
}

// A party made for certain guests ends with the last of their refusals. One that has outlived
// those first invitations stays when a later guest refuses.
TEST_F(Parties, EndWhenAllWhomTheyWereMadeForAreRefused) {
    const auto begin = [&](std::initializer_list<const char*> guests) {
        // The guests are invited before there is a party, which is what makes it a party for them.
        for (const char* id : guests) party.InviteFriendToParty(id);
        server->Answer<GetPartyServerRequest>(GetPartyServerResponse{"here"});
        Hear(R"(partyState {partyId: "p" players {playerId: "me"}})");
    };
    const auto isThereAfterRefusal = [&] {
        server->Refuse<InviteFriendToPartyRequest>(ErrorCodes::PlayerOffline);
        return PartyModule::InParty();
    };
    begin({"ben", "cy"});
    EXPECT_TRUE(isThereAfterRefusal()) << "Cy may still come";
    EXPECT_FALSE(isThereAfterRefusal());

    begin({"ben"});
    // Ben's invitation is delivered, and then lapses unanswered in the 61 seconds. Cy is thus
    // invited to a party that already stands on its own.
    server->Answer<InviteFriendToPartyRequest>(0);
    game.RunFor(61);
    party.InviteFriendToParty("cy");
    EXPECT_TRUE(isThereAfterRefusal()) << "it was there before her invitation";
}

TEST_F(Parties, LendTheirGameModeUntilTheConnectionIsLost) {
    Join({"ben", "me"});
    EXPECT_EQ(LastSent(), R"(type: CONNECT connectionRequest { playerId: "me" requestType: JOIN partyId: "p1" })");
    Hear("setGameMode {gameMode: CUSTOM}");
    // The size tag is taken out of the text, and the message's id is kept as the third parameter.
    Hear(R"(chatMessage {playerId: "ben" messageText: "<size=99>hi" messageDbId: "7"})");
    Hear("mutedPlayerMessage {secondsLeft: 30}");
    EXPECT_EQ(Storage::GameSettings->GameMode(), GameMode::CustomGame);
    EXPECT_THAT(Chat(), ElementsAre(R"(0 ["ben","hi","7"])", R"(7 ["30"])"));
    // Two lines are now read. That mark must not carry over to the next party, where it would hide
    // the first new line from the unseen count below.
    Storage::Party->MarkChatAsRead();

    server->HangUp(PartyServerPort);
    game.RunFrames(2);
    EXPECT_THAT(told, ElementsAre("left", "disconnected"));
    EXPECT_EQ(Dialogue(), "PARTY/PARTY_LOST_BODY");
    // The custom game was the party's choice, so the player is back at quick play once the party
    // is gone.
    EXPECT_EQ(Storage::GameSettings->GameMode(), GameMode::QuickPlay);
    EXPECT_EQ(server->Last<SetPlayerStateRequest>().NewState, PlayerOnlineState::Online);

    Join({"ben", "me"});
    Hear("chatMessage {}");
    EXPECT_EQ(Storage::Party->GetUnseenChatCount(), 1);
}

// Four departures: a guest leaves the leader, the leader leaves a guest, the same with an
// invitation still open, and the player is put out. Between them LeaveParty() clears away a party
// that has survived.
TEST_F(Parties, GoOnOrEndWhenSomebodyLeaves) {
    Join({"me", "ben"});
    Hear(R"(playerLeftMessage {playerId: "ben"})");
    EXPECT_THAT(told, ElementsAre("went")) << "a leader stays alone";
    // Ben is no longer a member, but his card can still be looked up by id.
    EXPECT_EQ(party.TryGetPlayerLobbyStateFromHistory("ben")->username(), "ben");
    party.LeaveParty();

    Join({"ben", "me"});
    Hear(R"(playerLeftMessage {playerId: "ben"})");
    EXPECT_THAT(told, ElementsAre("went", "left")) << "a guest doesn't";

    Join({"ben", "me"});
    // Cy's open invitation is the one difference from the case before, and it keeps the party
    // alive.
    party.InviteFriendToParty("cy");
    Hear(R"(playerLeftMessage {playerId: "ben"})");
    EXPECT_THAT(Chat(), ElementsAre(R"(2 ["ben"])", "4 []")) << "unless somebody is expected";
    party.LeaveParty();

    Join({"ben", "me"});
    // The player's own id in this message means removal, so "removed" follows "left" and a
    // dialogue explains it.
    Hear(R"(playerLeftMessage {playerId: "me"})");
    EXPECT_THAT(told, ElementsAre("left", "removed"));
    EXPECT_EQ(Dialogue(), "PARTY/KICKED_BODY");
}

// The events come at once, even in a race, but the dialogue is held back until the main menu is
// loaded.
TEST_F(Parties, TellOfARemovalOnlyAfterTheRace) {
    Join({"ben", "me"});
    Open(Scene::InGame);
    Hear(R"(playerLeftMessage {playerId: "me"})");
    EXPECT_THAT(told, ElementsAre("left", "removed"));
    EXPECT_EQ(Dialogue(), "");
    SceneManager::Load(Scene::MainMenu, LoadMode::Single);
    game.RunFrames(3);
    EXPECT_EQ(Dialogue(), "PARTY/KICKED_BODY");
}

TEST_F(Parties, TakeOnlySomeFieldsOfAChangedCard) {
    Join({"ben", "me"});
    // The message carries two parts and a type that fits the second. The card is still changed and
    // the chat line dropped, so the type doesn't decide what is handled.
    Hear(R"(type: CHAT setPlayerLobbyState {lobbyState {playerId: "ben" username: "Bo" level: 4 readyToPlay: true
                                                       league: 3 clanName: "Den" version: "9"}}
            chatMessage {messageText: "only the first part counts"})");
    Hear(R"(playerStateUpdate {playerId: "ben" playerState: CHATTING})");
    // The name, level, clan and readiness are taken over, but league 3 and version "9" are left
    // out.
    EXPECT_EQ(CardOf("ben").ShortDebugString(),
              R"(playerId: "ben" username: "Bo" animalState { } level: 4 clanName: "Den" )"
              R"(state: CHATTING readyToPlay: true)");
    // Two messages changed Ben's card, but just one event was raised.
    EXPECT_THAT(told, ElementsAre("card"));
    EXPECT_THAT(Chat(), IsEmpty());
}

TEST_F(Parties, IgnoreWhatMakesNoSense) {
    // The lone byte 0xFF below can't be parsed: its top bit promises another byte that never
    // comes. The log would otherwise object to the resulting message.
    log.Allow({"Parse exception"});
    // Strangers' cards, a party without players, an unknown game mode and parts that are missing
    // or empty. It is heard twice, before the party state has come and inside a party, since a
    // message may be harmless in one and not in the other.
    const auto hearNonsense = [this] {
        Hear(R"(playerStateUpdate {playerId: "rex"})");
        Hear(R"(setPlayerLobbyState {lobbyState {playerId: "rex"}})");
        Hear("partyState {}");
        Hear("setGameMode {gameMode: 99}");
        Hear("type: START_MATCHMAKING");
        Hear("connectionRequest {errorCode: 5}");
        server->SendFrame(PartyServerPort, "\xFF");
        Hear("");
    };
    party.CreateParty("here");
    hearNonsense();
    // Members can't come or go before the party state has arrived, so these two raise no event
    // either.
    Hear(R"(playerJoinedMessage {state {playerId: "ben"}})");
    Hear(R"(playerLeftMessage {playerId: "me"})");
    EXPECT_THAT(told, IsEmpty());

    Join({"ben", "me"});
    hearNonsense();
    EXPECT_THAT(told, IsEmpty());
    EXPECT_EQ(Storage::GameSettings->GameMode(), GameMode::QuickPlay);
    EXPECT_FALSE(party.MatchmakingTicketId);
    EXPECT_EQ(Dialogue(), "");

    // The length is given because the constructor would otherwise stop at the zero byte and send
    // one byte. The frame is sent before the player leaves and must be dropped when it arrives
    // after.
    server->SendFrame(PartyServerPort, std::string("\x22\x00", 2));  // a line of chat, still on its way
    party.LeaveParty();
    game.RunFrames(1);
    EXPECT_THAT(Chat(), IsEmpty());
}

// After a refusal the client shows the reason but doesn't hang up. Until the server does,
// JoinParty() returns false, and after that it returns true again.
TEST_F(Parties, ThatRefuseThePlayerCloseTheConnectionThemselves) {
    party.JoinParty("here", "p");
    Hear("connectionRequest {errorCode: PARTY_FULL}");
    EXPECT_EQ(Dialogue(), "PARTY/PARTY_FULL_BODY");
    Choose("MISC/OK");
    EXPECT_FALSE(party.JoinParty("here", "p"));

    server->HangUp(PartyServerPort);
    EXPECT_TRUE(party.JoinParty("here", "p"));
    // Without an error code the refusal falls back to the text about a disbanded party.
    server->SendFrame(PartyServerPort, std::string("\x12\x00", 2));  // a refusal without any field
    server->HangUp(PartyServerPort);
    game.RunFrames(1);
    EXPECT_EQ(Dialogue(), "PARTY/PARTY_DISBANDED_BODY");
    // No party state ever came, so there is no "party" and no "left", and the server's two
    // hang-ups give a single "disconnected".
    EXPECT_THAT(told, ElementsAre("disconnected"));
}

TEST_F(Parties, AreStartedByTheLeaderWhenAllAreReadyAndAlike) {
    Open(Scene::MainMenu);
    Join({"me", "ben"});
    Storage::GameSettings->SetGameMode(GameMode::TwoVsTwo);
    // The leader's choice in the settings is passed on to the party without a further call.
    EXPECT_THAT(LastSent(), HasSubstr("type: SET_GAME_MODE setGameMode { gameMode: TWO_VERSUS_TWO"));
    EXPECT_EQ(PartyModule::GetGameMode(), GameMode::TwoVsTwo);

    party.ChangeOwnCard([](auto& card) { card.set_readytoplay(true); });
    EXPECT_THAT(LastSent(), HasSubstr("type: UPDATE_STATE setPlayerLobbyState { lobbyState { playerId: \"me\""));
    // The player is ready but Ben isn't, so nothing starts. His readiness then raises "may start"
    // and the next attempt succeeds.
    EXPECT_FALSE(party.TryStartGame());
    Hear(R"(setPlayerLobbyState {lobbyState {playerId: "ben" readyToPlay: true}})");
    EXPECT_THAT(told, ElementsAre("card", "card", "may start"));
    EXPECT_TRUE(party.TryStartGame());
    EXPECT_EQ(LastSent(), "type: SET_PREGAME_STATE setPregameStateMessage { }");

    // Cy is ready, but her version differs from that of the others. The start is refused with a
    // dialogue, and the player's own readiness is taken back.
    Hear(R"(playerJoinedMessage {state {playerId: "cy" readyToPlay: true version: "1.0.0"}})");
    EXPECT_FALSE(party.TryStartGame());
    EXPECT_EQ(Dialogue(), "PARTY/PARTY_VERSION_MISMATCH_BODY");
    Choose("MISC/OK");
    EXPECT_FALSE(CardOf("me").readytoplay());

    const size_t sent = server->SentToParty.size();
    // Clears readiness in the local copies of the cards alone, so the count of sent messages stays
    // the same.
    PartyModule::ResetAllPartyMembersReady();
    EXPECT_FALSE(CardOf("ben").readytoplay());
    EXPECT_EQ(server->SentToParty.size(), sent);
}

// A guest keeps the ticket wherever the player is, but follows the leader's start only in the main
// menu. The first start comes before it is opened and the second after, hence one "search".
TEST_F(Parties, AreFollowedIntoTheSearchFromTheMainMenuAlone) {
    Join({"ben", "me"});
    Hear(R"(type: START_MATCHMAKING startMatchmakingMessage {ticketId: "t1"})");
    Hear("setPregameStateMessage {}");
    EXPECT_EQ(party.MatchmakingTicketId, "t1");
    Open(Scene::MainMenu);
    // Cancelling forgets the ticket, and the start that follows doesn't bring it back.
    Hear("setPregameStateMessage {pregameState: CANCEL}");
    Hear("setPregameStateMessage {}");
    EXPECT_THAT(told, ElementsAre("search"));
    EXPECT_FALSE(party.MatchmakingTicketId);

    party.ChangeOwnCard([](auto& card) { card.set_readytoplay(true); });
    // A player who goes off to watch a video can't start a race, so the readiness just given is
    // withdrawn.
    Storage::AppState->AddUserState(UserState::WatchingVideo);
    EXPECT_FALSE(CardOf("me").readytoplay());
}

// Inviting someone whose own invitation has just come counts as accepting it, and so does
// receiving one from somebody just invited.
TEST_F(Parties, OfTwoWhoInviteEachOtherNeedNoAccepting) {
    Invited("ben");
    // Just inside the time allowed. The 5.1 seconds in a later test are just outside, so the limit
    // lies between the two.
    game.RunFor(4.9);
    party.InviteFriendToParty("ben");
    EXPECT_THAT(LastSent(), HasSubstr("theirs"));
    // Neither count can be negative, so a sum of zero means that no invitation is left and no
    // server was asked for.
    EXPECT_EQ(Storage::Party->Invites.Count() + server->Count(Normal::RequestPartyServer), 0);
    server->HangUp(PartyServerPort);

    Join({"me"});
    party.InviteFriendToParty("cy");
    Invited("cy");
    EXPECT_THAT(LastSent(), HasSubstr("theirs"));
    EXPECT_EQ(Storage::Party->Invites.Count(), 0);
}

// When both have a party, the ids decide which of them moves. "me" sorts before "zoe", so the
// player stays in p1, whereas "cy" sorts before "me" and the player went to Cy above.
TEST_F(Parties, OfTwoWhoInviteEachOtherAtOnceMeetInThatOfTheFirstInOrder) {
    Join({"me"});
    party.InviteFriendToParty("zoe");
    Invited("zoe");
    EXPECT_EQ(PartyModule::TryGetParty()->PartyId, "p1");
    EXPECT_TRUE(Storage::Party->HasInviteFrom("zoe"));  // who may have company, and then doesn't come
    Hear(R"(playerJoinedMessage {state {playerId: "zoe"}})");
    EXPECT_FALSE(Storage::Party->HasInviteFrom("zoe"));
}

// Three invitations are open, and joining a party with Ben and Cy in it settles theirs, leaving
// Dan's.
TEST_F(Parties, EndTheInvitationsOfTheirMembers) {
    for (const char* id : {"ben", "cy", "dan"}) Invited(id);
    Join({"ben", "cy", "me"});
    EXPECT_EQ(Storage::Party->Invites.Count(), 1);
    EXPECT_TRUE(Storage::Party->HasInviteFrom("dan"));
}

// A second invitation from the same friend replaces the first but is still announced, so the
// player hears of both and keeps one.
TEST_F(Parties, AreOverWhenTheirFriendInvitesToANewOne) {
    std::vector<std::string> asked;
    const Subscription news = Storage::Party->Invites.OnItemAdded.Subscribe(
        [&](const PartyInvite& invite) { asked.push_back(invite.PartyId); });
    for (const char* id : {"old", "new"}) {
        server->Push(Normal::ReceivePartyInvite, ReceivePartyInviteResponse{{"ben", "Ben", "there", id}});
        game.RunFor(20);
    }
    EXPECT_THAT(asked, ElementsAre("old", "new"));
    ASSERT_EQ(Storage::Party->Invites.Count(), 1);
    EXPECT_EQ(Storage::Party->GetInvite(0).PartyId, "new");
    // The new invitation is already 20 seconds old, and 41 more take it past its minute.
    game.RunFor(41);
    EXPECT_EQ(Storage::Party->Invites.Count(), 0);
}

// Ben, Cy and Eve all sort before "me", so it isn't the order of ids that keeps the player here,
// but the reason given at each step. Ben's repeated invitation counts once.
TEST_F(Parties, KeepAnInvitationThatIsNotFollowedAtOnce) {
    party.InviteFriendToParty("ben");
    server->Answer<GetPartyServerRequest>(GetPartyServerResponse{"here"});
    Invited("ben");  // while the own party is still being made
    Invited("ben");
    EXPECT_EQ(Storage::Party->Invites.Count(), 1);

    Join({"me"});
    party.InviteFriendToParty("cy");
    game.RunFor(5.1);
    Invited("cy");  // too late
    Hear(R"(playerJoinedMessage {state {playerId: "dan"}})");
    Invited("dan");  // is here already
    party.InviteFriendToParty("eve");
    Invited("eve");  // would part the player from Dan
    // Those of Ben, Cy and Eve; Dan, being a member, adds none.
    EXPECT_EQ(Storage::Party->Invites.Count(), 3);
    EXPECT_EQ(PartyModule::TryGetParty()->PartyId, "p1");
}

// Accepting Ben's invitation drops the party under construction, but not the wish to have Cy
// along. Her invitation waits for the new party state and then names Ben's host and party.
TEST_F(Parties, GiveWayToAnAcceptedInvitationWhileTheyAreBeingMade) {
    for (const char* id : {"ben", "cy"}) party.InviteFriendToParty(id);
    server->Answer<GetPartyServerRequest>(GetPartyServerResponse{"here"});
    party.AcceptInvite({"ben", "Ben", "there", "theirs"});
    EXPECT_THAT(LastSent(), HasSubstr("theirs"));

    Hear(R"(partyState {partyId: "theirs" players {playerId: "ben"} players {playerId: "me"}})");
    EXPECT_THAT(told, ElementsAre("party"));
    EXPECT_EQ(server->Count(Normal::InviteFriendToParty), 1) << "Ben is here already";
    EXPECT_EQ(WriteJson(server->Last<InviteFriendToPartyRequest>()), R"({"a":"cy","b":"there","c":"theirs"})");
}

TEST_F(Parties, EndWithASoftRestart) {
    Join({"ben", "me"});
    SocialServerModule::Restart();
    // Being in a party and having its connection open are separate things, and both have to be
    // over.
    EXPECT_FALSE(PartyModule::InParty() || server->IsOpen(PartyServerPort));
}

}  // namespace

}  // namespace Vantrell::Game
