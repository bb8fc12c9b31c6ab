/*
 * Checks how the lobby's row of animals, the play button and the duos record follow the party and
 * the match. Party changes arrive as messages through Join and Leave, matches through the session
 * data or a reported ticket, and Row reads the result back as player ids from left to right. While
 * a party gathers the row shows its members; once a match is found it shows the match's players,
 * whatever the party does afterwards. Searching comes in a fixed order: open the lobby, begin the
 * search, then report the ticket.
 */
#include <gmock/gmock.h>

#include "match_players.h"
#include "model/match/game_session_data.h"
#include "model/match/teams_state.h"
#include "model/messages/profiles.h"
#include "ui/match/lobby/party_renderer.h"

namespace Vantrell::Game {

namespace {

using testing::ElementsAre;

const std::string self = FakeServers::PlayerId;

// Looks the manager up at each call, so no test keeps one from an earlier game.
PartyCharacterRendererManager& Lobby() { return *FindComponent<PartyCharacterRendererManager>(); }
std::vector<PartyMemberSlot*> Slots() { return Lobby().GetObject()->GetComponentsInChildren<PartyMemberSlot>(); }

// Free places give an empty id, so a row of four always tells where the gaps are.
std::vector<std::string> Row() {
    std::vector<std::string> ids;
    for (const PartyMemberSlot* slot : Slots()) ids.emplace_back(slot->PlayerId());
    return ids;
}

void Join(FakeServers& server, const PartyModule::Card& card) {
    PartyModule::Message message;
    *message.mutable_playerjoinedmessage()->mutable_state() = card;
    server.SayInParty(message);
}

// The same message serves for a member who goes and for one who is sent away.
void Leave(FakeServers& server, const std::string& playerId) {
    PartyModule::Message message;
    message.mutable_playerleftmessage()->set_playerid(playerId);
    server.SayInParty(message);
}

TEST(Lobby, OffersOneInvitationWhileThePartyHasRoom) {
    using enum Qelm::GameMode;
    const struct {
        int friends;
        Qelm::GameMode mode;
        // Counts places from zero, while the objects are named from one: the 1 in the first case
        // is Slot2. With one friend the third place is offered in quick play and none in duos,
        // where two are enough.
        std::vector<int> inviting;
    } cases[] = {{0, QuickPlay, {1}}, {0, TwoVsTwo, {1}}, {1, QuickPlay, {2}}, {1, TwoVsTwo, {}}, {2, QuickPlay, {}}};
    for (const auto& [friends, mode, expected] : cases) {
        TestGame game;
        std::vector party{OwnCard()};
        for (int index = 0; index < friends; ++index) party.push_back(CardOfRival(index));
        OpenLobby(game, party, mode);
        std::vector<int> inviting;
        for (int index = 0; index < 4; ++index) {
            if (game.Find(Format("Slot{0}/Invite", index + 1))->IsActive()) inviting.push_back(index);
        }
        EXPECT_EQ(inviting, expected) << friends;
    }
}

TEST(Lobby, FollowsThePartyAndKeepsAnimalsThatLookTheSame) {
    TestGame game;
    FakeServers& server = OpenLobby(game, {CardOfRival(0), OwnCard()});
    Join(server, CardOfRival(1));
    // The own animal stands first although the rival leads the party and came first in it.
    EXPECT_THAT(Row(), ElementsAre(self, "Bramble", "dot", ""));

    // Taken before the update. The reference still holds afterwards only if the avatar was kept
    // and not built again for a card that differs just in being ready.
    const Ref<SceneObject> animal = Slots()[1]->GetAnimal().GetAvatarRenderHelper().GetAvatar();
    PartyModule::Instance().NotifyPlayerLobbyStateUpdate(CardOfRival(0, true));
    game.RunFrames(2);
    EXPECT_TRUE(animal && game.Find("Slot2/Ready")->IsActive() && game.Find("Slot2/Crown")->IsActive());

    Leave(server, "Bramble");
    // The others close the gap, and the crown passes to the player.
    EXPECT_THAT(Row(), ElementsAre(self, "dot", "", ""));
    EXPECT_TRUE(game.Find("Slot1/Crown")->IsActive());

    game.Tap("LeaveParty");
    EXPECT_THAT(Row(), ElementsAre(self, "", "", ""));
}

TEST(Lobby, TheOwnNameplateFollowsTheAnimal) {
    TestGame game;
    OpenLobby(game);
    Storage::Animals->GetCurrent().trophies = 1234;
    // The trophies are written straight into the store, so the change has to be announced for the
    // nameplate to hear of it.
    Storage::Animals->OnAnimalChanged.Raise(Storage::Animals->AnimalId());
    EXPECT_THAT(game.TextOf("Slot1/Nameplate"), testing::HasSubstr("1234"));
}

TEST(Lobby, TheLeaderSendsAMemberAway) {
    TestGame game;
    FakeServers& server = OpenLobby(game, {OwnCard(), CardOfRival(0), CardOfRival(1)});
    game.TapAndSettle("Slot3/AnimalButton", "Slot3/Kick");
    // Sending someone away says that this member has left, with the member's id and not the
    // leader's.
    EXPECT_EQ(server.SentToParty.back().playerleftmessage().playerid(), "dot");
}

TEST(Lobby, RivalsPopInOneByOneAndLeaveWithTheMatch) {
    TestGame game;
    OpenLobby(game);
    Storage::GameSessionData->SetMatch(TicketWith(TicketStatus::MatchFound).match);
    // The rivals arrive over time: nobody yet at 0.2 seconds, not everyone at 1.4, all three at
    // 1.7.
    game.RunFor(0.2);
    EXPECT_THAT(Row(), ElementsAre(self, "", "", ""));
    game.RunFor(1.2);
    EXPECT_FALSE(Lobby().AllAnimalsPoppedIn());
    game.RunFor(0.3);
    EXPECT_TRUE(Lobby().AllAnimalsPoppedIn());
    EXPECT_THAT(Row(), ElementsAre(self, "Bramble", "dot", "Clementine"));

    // Who was still to pop in stays away too.
    Storage::GameSessionData->SetMatch({});
    Storage::GameSessionData->SetMatch(TicketWith(TicketStatus::MatchFound).match);
    Storage::GameSessionData->SetMatch({});
    // The second match was taken back before anyone had popped in. Two seconds are more than all
    // three needed above, so a pop-in still waiting would show by now.
    game.RunFor(2);
    EXPECT_THAT(Row(), ElementsAre(self, "", "", ""));
}

TEST(Lobby, APartyThatChangesAfterTheMatchWasFoundDoesNotHoldUpTheRace) {
    // Bramble is both in the party and in the match, so leaving must not take the animal out of
    // the row. The latecomer is in the party alone and must not get in.
    const std::function<void(FakeServers&)> changes[] = {
        [](FakeServers& server) { Leave(server, "Bramble"); },
        [](FakeServers& server) { Join(server, FakeServers::CardOf("late", "Late")); },
        [](FakeServers&) { PartyModule::Instance().LeaveParty(); },
    };
    for (const auto& change : changes) {
        TestGame game;
        FakeServers& server = OpenLobby(game, {OwnCard(), CardOfRival(0, true)});
        BeginSearch(game, server);
        ReportTicket(game, server, TicketWith(TicketStatus::MatchFound));
        change(server);
        game.RunFor(1.6);
        EXPECT_THAT(Row(), ElementsAre(self, "Bramble", "dot", "Clementine"));
        EXPECT_TRUE(Lobby().AllAnimalsPoppedIn());
    }
}

TEST(Lobby, NameplatesComeBackAfterAFailedSearchForDuos) {
    TestGame game;
    FakeServers& server = OpenLobby(game, {OwnCard(), CardOfRival(0, true)}, Qelm::GameMode::TwoVsTwo);
    BeginSearch(game, server);
    // Nameplates are faded out while the search runs, not switched off.
    EXPECT_EQ(GetGroupAlpha(*game.Find("Slot2/Nameplate")), 0);
    ReportTicket(game, server, TicketWith(TicketStatus::Failure));
    game.RunFor(0.5);
    game.Press(Key::Escape);
    game.RunFor(0.5);
    EXPECT_EQ(game.TextOf("Slot2/Username"), "Bramble\nMighty Acorns");
    // The card came with the member ready, but a failed search ends that.
    EXPECT_FALSE(game.Find("Slot2/Ready")->IsActive());
}

TEST(PlayButton, TellsWhoIsReadyAndKeepsThreeOutOfDuos) {
    TestGame game;
    FakeServers& server = OpenLobby(game, {OwnCard(), CardOfRival(0)}, Qelm::GameMode::TwoVsTwo);
    const QelmButton& button = *game.Find("PlayButton")->GetComponent<QelmButton>();
    game.Tap("PlayButton");
    EXPECT_EQ(game.TextOf("PlayButton"), "Not yet");

    Join(server, CardOfRival(1));
    EXPECT_EQ(game.TextOf("PlayButton"), "Ready!");
    // A party of three is too large for duos, so the button is locked even though its text says
    // ready.
    EXPECT_FALSE(button.IsInteractable());
    Leave(server, "dot");
    EXPECT_TRUE(button.IsInteractable());
}

TEST(DuosTeamInfo, ShowsTheRecordOfThisPairAndOfNoOther) {
    TestGame game;
    FakeServers& server = OpenLobby(game, {OwnCard(), CardOfRival(0)}, Qelm::GameMode::TwoVsTwo);
    // Raising the event is enough to make the lobby ask for this pair's record.
    PartyModule::OnFriendInviteSentEvent.Raise("Bramble");
    server.Answer<GetTeamInfoForPopupRequest>(GetTeamInfoForPopupResponse{{{self, "Bramble", 140, 3, 188, 27, 19}}});
    // Adds a team with someone who is not in the party. Its change must not replace the record
    // shown, so the 27 wins from the answer remain.
    Storage::Teams->OnTeamChangeEvent.Raise(*Storage::Teams->AddNewTeam({self, "Clementine"}, 9, 1, 9, 2, 2));
    EXPECT_EQ(game.TextOf("Team/Names"), "Bramble & Tansy");
    EXPECT_EQ(game.TextOf("Team/Wins"), "27");
    game.Tap("Team/Wins");
    EXPECT_TRUE(game.Find("AboutWins")->IsActive());

    // With three in the party there is no pair, so the record is hidden.
    Join(server, CardOfRival(1));
    game.RunFor(0.5);
    EXPECT_FALSE(game.Find("DuosTeamInfo/Team")->IsActive());
    Leave(server, "Bramble");
    game.RunFor(0.5);
    EXPECT_EQ(game.TextOf("Team/Names"), "dot & Tansy");
    // The pair that remains has no stored team and starts from zero, without keeping the 27 of the
    // pair before.
    EXPECT_EQ(game.TextOf("Team/Wins"), "0");
}

}  // namespace

}  // namespace Vantrell::Game
