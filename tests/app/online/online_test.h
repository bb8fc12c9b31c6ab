// A player in the small economy, on a phone that records its analytics. This room has no widgets, so its dialogue is
// made of bare labels and buttons, and its screens are empty.
#pragma once

#include <gmock/gmock.h>

#include "app/online/answer_events.h"
#include "app/online/reveals.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "app/services/mobile_start.h"
#include "app/services/services_for_model.h"
#include "model/items/inventory.h"
#include "support/fake_servers.h"
#include "support/recorded_phone.h"
#include "support/screens/test_game.h"
#include "support/small_economy.h"

namespace Vantrell::Game {

using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using Normal = RequestTypes::Normal;

class OnlineTest : public testing::Test {
protected:
    OnlineTest();

    static SocialServer& Client() { return SocialServer::Instance(); }
    static int CountOf(int itemId) { return Storage::Inventory->GetItemCount(itemId); }

    // Sends the request, and has it answered with a record or an error code.
    void Exchange(const Request& request, auto answer) {
        if (request.IsSecure) {
            Client().PostSecureRequest(request);
            server->Answer(static_cast<RequestTypes::Secure>(request.RequestType), std::move(answer));
        } else {
            Client().SendRequest(request);
            server->Answer(static_cast<Normal>(request.RequestType), std::move(answer));
        }
    }

    void Open(Scene scene);
    std::string Dialogue();  // the term of its description; empty when there is none
    void Choose(std::string_view term);
    std::vector<std::string> Events();  // of the analytics, since the last time
    std::vector<std::string> Warnings() const;

    LogCapture log;
    RecordedPhone phone;
    TestGame game;
    ServicesForModel services{game.Hooks};
    FakeServers* server = nullptr;

    std::vector<std::string> shown;  // by the reward screen: "13001 {"101":5}", and "summary" after them
    Subscription rewards = AnswerEvents::OnRewards.Subscribe([this](const auto& unpacked, bool showSummary) {
        for (const UnpackOperation& one : unpacked) {
            shown.push_back(Format("{0} {1}", one.UnpackedProductId, WriteJson(one.Rewards)));
            if (one.StatusCode == UnpackOperation::OwnsEverythingInPool) shown.back() += " nothing new";
            CountAsSeen();
        }
        if (showSummary) shown.emplace_back("summary");
    });
};

class SignedInTest : public OnlineTest {
protected:
    SignedInTest() {
        server = &SignIn();
        Events();
    }
};

}  // namespace Vantrell::Game
