// The real client and the real local server, in one process and without any screen.
#include <gmock/gmock.h>

#include "app/online/matchmaking_settings.h"
#include "app/online/social_server.h"
#include "app/online/social_server_module.h"
#include "app/party/party_module.h"
#include "model/account/player_account.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/messages/account.h"
#include "model/messages/friends.h"
#include "model/messages/purchases.h"
#include "model/messages/sign_in.h"
#include "model/social/direct_messages.h"
#include "model/store/store.h"
#include "support/screens/test_game.h"
#include "support/test_server.h"

namespace Vantrell::Game {

namespace {

// Signs a fresh player in before each test and moves client and server along together in Run. Any
// refusal by the server fails the test, even during setup and farewell, because the subscription
// is made before the constructor's body and ends after the destructor's.
class WithLocalServer : public testing::Test {
protected:
    WithLocalServer() {
        game.Device.Version = Device::Default().AppVersion();
        game.Clock.Set(DateTime(2026, 5, 17, 12));  // the shipped season is open
        ConnectOnlineToModel(game.Hooks);
        SocialServerModule::Instance();
        // The registration gets its answer before Initialize runs; the second after that is for
        // the sign-in.
        Client().PostSecureRequest(RegisterRequest{.DeviceId = "this device"});
        Run(0.1);
        SocialServerModule::Instance().Initialize();
        Run(1);
    }
    // The connections must end while their network is still there.
    ~WithLocalServer() override {
        SocialServerModule::Restart();
        Run(6);
    }

    static SocialServer& Client() { return SocialServer::Instance(); }
    void Run(double seconds) {
        // The client's frame comes before the server's turn. A started frame counts as a whole
        // one, so 2.5 frames' worth of seconds runs 3.
        for (int frame = 0; frame < seconds * TestGame::FramesPerSecond; ++frame) {
            game.RunFrames(1);
            server.Update();
        }
    }

    TestGame game;
    // Declared after the game, whose clock it uses, and so destroyed before it.
    TestServer server{game.Clock};
    Subscription refusals = SocialServer::OnNetworkErrorEvent.Subscribe(
        [](const Request*, const Response& response) { ADD_FAILURE() << response.Serialize(); });
};

// The client first adds the rewards from the answers to its requests, then signs in anew and must
// own the same. A difference means that the two sides count a reward differently.
TEST_F(WithLocalServer, ANewPlayerSignsInAndAgreesWithItOnWhatRewardsBring) {
    ASSERT_TRUE(Client().IsConnectedAndAuthenticated());
    EXPECT_TRUE(Storage::Animals->HasAnimalState(Storage::Animals->AnimalId()));
    const ItemCounts atFirst = Storage::Inventory->GetCopy();

    // Both wait for the connection to come back.
    Client().Disconnect();
    // Relies on the server giving a new player at least one letter and one free offer.
    Client().QueueRequest(ClaimDirectMessageRewardRequest{Storage::DirectMessages->Messages[0]->Id});
    Client().QueueRequest(PurchaseStoreOfferRequest{Storage::Store->GetClaimableFreeOffers()[0]});
    Run(1);
    // Copied into a sorted map, so that the order in which the inventory lists its items doesn't
    // matter.
    const auto owned = [] {
        return std::map(Storage::Inventory->GetItems().begin(), Storage::Inventory->GetItems().end());
    };
    const auto byTheAnswers = owned();
    // If the rewards had brought nothing, the comparison at the end would prove nothing.
    EXPECT_NE(byTheAnswers, std::map(atFirst.begin(), atFirst.end()));

    Client().Connect();
    Run(1);
    EXPECT_EQ(owned(), byTheAnswers);
}

// Each step needs the one before: the heartbeat brings a friend request, accepting it allows the
// invitation, and the friend must have joined before the party can start.
TEST_F(WithLocalServer, AFriendFollowsAnInvitationAndThePartyGetsATicket) {
    // Residents ask who knows the race.
    server.Edit(Storage::Account->PlayerId(),
                [](auto& account) { account.GamesPlayed[Qelm::GameMode::QuickPlay] = 2; });
    Client().SendRequest(HeartbeatRequest());
    Run(3);
    const std::string friendId = Storage::Friends->FriendRequests[0]->PlayerId;
    Client().SendRequest(AcceptFriendInviteRequest{friendId});
    Run(1);
    PartyModule::Instance().InviteFriendToParty(friendId);
    Run(8);
    ASSERT_TRUE(PartyModule::IsPlayerInParty(friendId) && PartyModule::IsPartyLeader());

    // The leader's own card is marked ready, with a second for it to get round, before the start
    // is tried.
    PartyModule::Instance().ChangeOwnCard([](PartyModule::Card& card) { card.set_readytoplay(true); });
    Run(1);
    ASSERT_TRUE(PartyModule::Instance().TryStartGame());
    std::string ticketId;
    // Has to live until the last Run, as the ticket arrives there; ticketId is declared earlier
    // and so outlives it.
    const Subscription answers =
        SocialServer::OnNetworkSuccessEvent.Subscribe([&](const Request*, const Response& response) {
            if (const auto* ticket = response.As<CreateMatchTicketResponse>()) ticketId = ticket->TicketId();
        });
    Client().SendRequest(
        CreateMatchTicketRequest{MatchmakingSettings::CreateParty(Qelm::GameMode::QuickPlay).ToTicketRequest()});
    Run(1);
    EXPECT_NE(ticketId, "");
}

}  // namespace

}  // namespace Vantrell::Game
