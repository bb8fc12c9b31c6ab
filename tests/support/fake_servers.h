// Entry point and party server of a test or a preview, without any socket. The real client talks to them, so answers
// change the model and reach the screens as they do in the game.
//   FakeServers& server = SignIn();  // after the TestGame is made; it lives as long as that
//   game.Tap("Deals/Buy");
//   EXPECT_EQ(server.Last<PurchaseItemRequest>().ProductId, 3001);
//   server.Answer<PurchaseItemRequest>(PurchaseItemResponse{{{3001, 1}}});
// An answer has taken effect when the call returns; a screen that it opens comes with the next frame.
#pragma once

#include <stdexcept>

#include "app/online/social_server.h"
#include "app/online/social_server_module.h"
#include "app/party/party_module.h"
#include "foundation/json/read_json.h"
#include "model/account/player_account.h"
#include "model/hooks.h"
#include "model/items/item_kinds.h"
#include "model/items/outfit.h"
#include "model/messages/authentication.h"
#include "model/storage.h"
#include "net/party/party_server_socket.h"
#include "support/instant_sockets.h"

namespace Vantrell::Game {

class FakeServers : public Socket::InstantSockets, public Http {
public:
    static constexpr const char* PlayerId = "66000000c0ffee0000000001";
    static constexpr const char* AuthToken = "secret-of-tansy";

    // For a client that is still to sign in by itself.
    static FakeServers& Install() {
        const auto servers = std::make_shared<FakeServers>();
        SocialServer::Instance().UseRoutes(servers, servers);
        ConnectOnlineToModel(Current<Hooks>());
        return *servers;
    }

    std::optional<AuthenticationResponse> Account;  // answers each authentication; without it the test does

    // What the client has sent on either channel, the oldest first, without the fields that stay on the device.
    template <class Asked>
    std::vector<Asked> Sent() {
        std::vector<Asked> records;
        for (const Exchange* exchange : Find(Asked::RequestType)) {
            records.emplace_back();
            if constexpr (IsRecord<Asked>) records.back() = ReadJson<Asked>(exchange->text, "a request");
        }
        return records;
    }
    template <class Asked>
    Asked Last() {
        const std::vector<Asked> records = Sent<Asked>();
        if (records.empty()) throw std::runtime_error(Format("No {0} was sent", Request(Asked()).GetClassName()));
        return records.back();
    }
    int Count(MessageType type) { return static_cast<int>(Find(type).size()); }

    // These end the oldest request of that type that is still open.
    template <class Asked, class Record>
    void Answer(Record record) {
        Answer(Asked::RequestType, std::move(record));
    }
    template <class Asked>
    void Refuse(int errorCode) {
        Answer(Asked::RequestType, errorCode);
    }
    // With a record, or with an error code alone, which may be 0.
    void Answer(MessageType type, auto recordOrErrorCode) {
        const Exchange exchange = TakeOpen(type);
        const std::string text = Response::To(exchange.envelope, std::move(recordOrErrorCode)).Serialize();
        type.IsSecure ? exchange.finish({{}, 200, text}) : Say(text);
    }
    template <class Asked>
    void LosePost() {
        TakeOpen(Asked::RequestType).finish({"the line is dead"});
    }

    // News that nobody asked for.
    void Push(RequestTypes::Normal type, auto record) { Say(Response::Unasked(type, std::move(record)).Serialize()); }
    void Say(std::string_view text) {
        SendFrame(EntryPointPort, text);
        SocialServer::Instance().Update();
    }

    // Until IsReachable is set again.
    void GoOffline() {
        IsReachable = false;
        HangUp(EntryPointPort);
        SocialServer::Instance().Update();
    }

    // The party server. The player's own card is among the members, of whom the first leads.
    void PutInParty(std::vector<PartyModule::Card> members) {
        PartyModule::Instance().JoinParty("party.test", "p1");
        PartyModule::Message message;
        message.mutable_partystate()->set_partyid("p1");
        message.mutable_partystate()->mutable_players()->Add(members.begin(), members.end());
        SayInParty(message);
    }
    static PartyModule::Card CardOf(const std::string& playerId, const std::string& username) {
        PartyModule::Card card;
        card.set_playerid(playerId);
        card.set_username(username);
        card.set_icon(Items::DefaultPlayerIcon);
        *card.mutable_animalstate() = Utils::Extensions::ToProtoState(Qelm::AnimalState());
        return card;
    }
    void SayInParty(const PartyModule::Message& message) {
        SendFrame(PartyServerPort, message.SerializeAsString());
        PartyModule::Instance().Update();
    }
    std::vector<PartyModule::Message> SentToParty;

private:
    struct Exchange {
        Request envelope;
        std::string text;
        Http::OnFinished finish;  // of a post
        bool isOpen = true;
    };

    void OnFrame(int port, std::string text) override {
        if (port == PartyServerPort) return void(SentToParty.emplace_back().ParseFromString(text));
        Exchange& exchange = _exchanges.emplace_back(Exchange{ReadJson<Request>(text, "a request"), text});
        if (!Account || !exchange.envelope.Is(RequestTypes::Normal::Authentication)) return;
        exchange.isOpen = false;
        SendFrame(EntryPointPort, Response::To(exchange.envelope, *Account).Serialize());
    }

    void Send(HttpRequest request, OnFinished onFinished, OnProgress) override {
        _exchanges.push_back({ReadJson<Request>(request.Body, "a post"), request.Body, std::move(onFinished)});
        _exchanges.back().envelope.IsSecure = true;
    }

    std::vector<Exchange*> Find(MessageType type) {
        SocialServer::Instance().Update();  // what is queued leaves now
        std::vector<Exchange*> found;
        for (Exchange& exchange : _exchanges) {
            if (exchange.envelope.Is(type)) found.push_back(&exchange);
        }
        return found;
    }

    Exchange TakeOpen(MessageType type) {
        for (Exchange* exchange : Find(type)) {
            if (std::exchange(exchange->isOpen, false)) return *exchange;
        }
        throw std::runtime_error(Format("No request of type {0} waits for an answer", type.Number));
    }

    std::vector<Exchange> _exchanges;
};

inline Qelm::AnimalState AnimalWith(int id, int level, int rank, int trophies) {
    Qelm::AnimalState animal;
    animal.id = id;
    animal.level = level;
    animal.rank = rank;
    animal.trophies = trophies;
    return animal;
}

// Tansy, who has the first animal and a little money.
inline AuthenticationResponse YoungAccount() {
    return {.Username = "Tansy",
            .UsernameCode = 4711,
            .Inventory = {{Items::Coins, 250}, {Items::Gems, 30}, {1000, 1}},
            .PlayerIcon = Items::DefaultPlayerIcon,
            .Level = 1,
            .Animals = {Qelm::AnimalState()},
            .SelectedAnimal = 1000};
}

// The login fills the whole model, so a test changes the account before it or the model after it.
inline FakeServers& SignIn(AuthenticationResponse account = YoungAccount()) {
    FakeServers& servers = FakeServers::Install();
    servers.Account = std::move(account);
    Storage::Account->SetPlayerId(FakeServers::PlayerId);
    Storage::Account->SetAuthToken(FakeServers::AuthToken);
    SocialServerModule::Instance().Initialize();
    SocialServer::Instance().Update();  // asks
    SocialServer::Instance().Update();  // and hears the answer
    return servers;
}

}  // namespace Vantrell::Game
