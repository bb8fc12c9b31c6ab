/*
 * Drives rewarded videos from the offer to the payment. Show hands a VideoOffer to the
 * AdInterface, the tests raise the events of the Advertisements service by hand, and the outcome
 * is read from what the offer was told, what the fake server was sent and what the phone recorded.
 * InitAds has to come first where a video is to run; without it Show pays at once. A payment must
 * reach the server even if the offer or the whole model is gone by then.
 */
#include <gmock/gmock.h>

#include "app/online/missed_answers.h"
#include "app/services/kv_analytics.h"
#include "app/services/videos/ad_interface.h"
#include "model/account/app_state.h"
#include "model/messages/account.h"
#include "model/messages/rewards.h"
#include "platform/objects/object_fields.h"
#include "support/fake_servers.h"
#include "support/screens/started_services.h"
#include "support/screens/test_game.h"

namespace Vantrell::Game {

namespace {

using namespace testing;

class VideoOffer final : public Component, public IAdCallbackObject {
public:
    static const ObjectType<VideoOffer> Type;
    std::optional<Request> CreateBackendRequest() override { return Claim; }
    void OnRewardedVideo(VideoType type) override { Told += Format("paid {0};", type); }
    void OnVideoClosed(VideoType) override { Told += "closed;"; }

    Request Claim = ChangePlayerIconRequest();
    std::string Told;
};
const ObjectType<VideoOffer> VideoOffer::Type{"VideoOffer"};

class Videos : public Test {
protected:
    // The members are complete before this body runs, so the player is signed in and the offer
    // exists when the services start.
    Videos() { StartServices(phone, game); }
    void Show() { AdInterface::Instance().ShowVideo(VideoType::DailyOffer, &offer, {.Placement = "shop", .Days = 2}); }

    RecordedPhone phone;
    TestGame game;
    FakeServers& server = SignIn();
    VideoOffer& offer = *SceneObject::Create("Offer")->AddComponent<VideoOffer>();
};

TEST_F(Videos, PayOnceAfterTheCloseWhateverTheOrder) {
    // What the service does: rewards, closes or fails; a dot is 0.3 seconds, and a plus 16. A bar is 10
    // seconds in which the game shows no frame.
    const struct {
        std::string_view script;
        bool pays, isCancelled;
    } cases[] = {
        {"rc", true, false},  {"c.r", true, false}, {"c..r", true, true}, {"rrcrc", true, false},
        {"+cr", true, false}, {"f", true, false},   {"c", false, true},   {"|c.r", true, false},
    };
    AdInterface::Instance().InitAds();
    Advertisements& service = Current<Advertisements>();
    size_t payments = 0;
    // A close without a reward starts a short wait that outlasts 0.3 seconds but not 0.6: "c.r" is
    // paid without a cancel, while "c..r" is logged as cancelled and still paid. A failed show
    // pays too, and repeated events, as in "rrcrc", don't pay twice.
    for (const auto& [script, pays, isCancelled] : cases) {
        SCOPED_TRACE(script);
        offer.Told.clear();
        phone.Calls.clear();
        Show();
        EXPECT_TRUE(Storage::AppState->UserTemporaryPaused());
        for (const char deed : script) {
            if (deed == 'r') service.OnRewarded.Raise();
            if (deed == 'c') service.OnClosed.Raise();
            if (deed == 'f') service.OnShowFailed.Raise(509);
            if (deed == '|') game.Clock.Advance(TimeSpan::FromSeconds(10));
            if (deed == '.' || deed == '+') game.RunFor(deed == '.' ? 0.3 : 16);
        }
        game.RunFor(1);
        EXPECT_EQ(offer.Told, pays ? "closed;paid DailyOffer;" : "closed;");
        // The server's list isn't cleared between scripts, so the running total is compared; pays
        // adds 1 or 0 to it.
        EXPECT_EQ(server.Sent<ChangePlayerIconRequest>().size(), payments += pays);
        EXPECT_THAT(phone.Calls, Contains("event watched_video_cancel videoType=DailyOffer placement=shop days=2")
                                     .Times(isCancelled ? 1 : 0));
        EXPECT_FALSE(Storage::AppState->UserTemporaryPaused());
    }
    EXPECT_TRUE(KVAnalytics::TryGetLastWatchedVideoType(VideoType::DailyOffer));
}

// With the connection the screen goes that has offered it.
TEST_F(Videos, PayEvenIfTheConnectionBreaksMeanwhile) {
    AdInterface::Instance().InitAds();
    Advertisements& service = Current<Advertisements>();
    Show();
    // The offer is destroyed here and must not be used again, so the check asks the server alone.
    // The request has to be taken from the offer while it lives.
    offer.GetObject()->DestroyNow();
    service.OnRewarded.Raise();
    service.OnClosed.Raise();
    EXPECT_EQ(server.Sent<ChangePlayerIconRequest>().size(), 1u);
}

// The game restarts itself, with an empty model, before it hears the answer.
TEST_F(Videos, AClaimThatGotLostIsMadeAgainUnlessTheServerHasPaid) {
    const ClaimDailyRewardResponse payment{{{Items::Gems, 9}}, {0}};
    // Takes the account away from the server, so that the test can answer the authentication
    // itself and put the missed answers in.
    AuthenticationResponse account = *std::exchange(server.Account, {});
    offer.Claim = ClaimDailyRewardRequest::CreateClaimGemVideo();
    size_t claims = 0;
    for (const bool hasPaid : {true, false}) {
        Show();
        EXPECT_EQ(server.Sent<ClaimDailyRewardRequest>().size(), ++claims);
        server.GoOffline();
        game.Restart();
        server.IsReachable = true;
        SocialServer::Instance().Connect();
        game.RunFrames(3);
        Request claim = offer.Claim;
        // After the restart the game names the unanswered claim by its sequence number. If the
        // server answers that number, no claim follows; otherwise it is sent again, so claims goes
        // 1, 1, 2, 3.
        claim.SequenceNumber = server.Last<AuthenticationRequest>().MissedAnswers.value().front();
        account.MissedAnswers.clear();
        if (hasPaid) account.MissedAnswers.push_back({Response::To(claim, payment).Serialize()});
        server.Answer<AuthenticationRequest>(account);
        EXPECT_EQ(server.Sent<ClaimDailyRewardRequest>().size(), claims += !hasPaid);
        EndReveal(*claim.SequenceNumber);
    }
}

// Just one of the 21 events has the -1, and the event for twenty or more comes once although the
// 20th and the 21st both reach it. Being paid without a video doesn't set the last watched type.
TEST_F(Videos, WithoutOneThePlayerIsPaidAtOnceAndTheTwentiethIsCounted) {
    for (int i = 0; i < 21; ++i) Show();
    EXPECT_EQ(KVAnalytics::VideoWatchesThisDevice(), 21);
    EXPECT_THAT(phone.Calls, Contains(StartsWith("event watched_video_no_fill")).Times(21));
    EXPECT_THAT(phone.Calls, Contains(EndsWith("timeSinceLastVideoWatched=-1")).Times(1));
    EXPECT_THAT(phone.Calls, Contains(StartsWith("event watched_20_or_more_video")).Times(1));
    EXPECT_FALSE(KVAnalytics::TryGetLastWatchedVideoType(VideoType::DailyOffer));
}

TEST_F(Videos, OnlyAnImpressionWithRevenueIsCounted) {
    AdInterface::Instance().InitAds();
    phone.Calls.clear();
    Current<Advertisements>().OnImpression.Raise({.Unit = "video"});
    Current<Advertisements>().OnImpression.Raise({.Unit = "video", .Revenue = 0.5});
    EXPECT_THAT(phone.Calls,
                ElementsAre(StartsWith("event ad_impression "), StartsWith("event custom_ad_impression_video ")));
}

}  // namespace

}  // namespace Vantrell::Game
