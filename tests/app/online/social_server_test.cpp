#include <gmock/gmock.h>

#include "model/items/inventory.h"
#include "model/messages/purchases.h"
#include "model/messages/sign_in.h"
#include "support/fake_servers.h"
#include "support/screens/test_game.h"
namespace Vantrell::Game {
TEST(SocialServer, SignsIn) {
    TestGame game;
    FakeServers& server = SignIn();
    EXPECT_TRUE(SocialServer::Instance().IsConnectedAndAuthenticated());
    EXPECT_EQ(server.Last<GetLootChestLikelihoodsRequest>().LootChestProductId, 13001);
    server.Answer<GetLootChestLikelihoodsRequest>(GetLootChestLikelihoodsResponse());
    server.Push(RequestTypes::Normal::GetStoreOffersMessage, GetStoreOffersResponse());
    SocialServer::Instance().PostSecureRequest(RegisterRequest());
    server.Refuse<RegisterRequest>(3);
    game.RunFrames(3);
}
}  // namespace Vantrell::Game
