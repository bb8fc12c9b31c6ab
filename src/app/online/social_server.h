// The one gateway to the entry point. Who has something to say hands it a record:
//   SocialServer::Instance().SendRequest(SelectAnimalRequest{1001});
// An answer first changes the model (answers/), then reaches every open screen's SuccessCallback or ErrorCallback, and
// at last the two events. Of a request that is dropped nobody hears; one that is never answered is lost.
// News that come while the account still waits to be applied are told after it.
// It also keeps the connection alive: it authenticates first, sends heartbeats, and reconnects with a growing wait.
// Main thread only, but for QueueRequest.
#pragma once

#include <atomic>
#include <chrono>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "foundation/event.h"
#include "foundation/services/http.h"
#include "model/messages/message.h"
#include "model/social/online_state.h"
#include "net/entrypoint/entry_point_socket.h"
#include "net/entrypoint/sequence_map.h"

namespace Vantrell::Game {

class SocialServer {
public:
    static SocialServer& Instance();  // lives as long as the world

    // Now, or never: it is dropped unless the client is connected and authenticated.
    void SendRequest(Request request);
    // As soon as the client is, the newest first. What waits outlasts a lost connection, but no change of account.
    void QueueRequest(Request request);
    // Needs no connection. onFailure hears that no answer came, or none that could be read.
    void PostSecureRequest(Request request, std::function<void()> onFailure = {}, std::chrono::seconds timeout = {});
    // Likewise, for who reads the reply by themselves: no screen hears of it.
    void PostSecureText(const std::string& text, std::function<void(const std::string&)> onReply,
                        std::function<void()> onFailure, std::chrono::seconds timeout = {});
    // What friends see the player do. It is told when it changes, and again on each new connection.
    void SendPlayerStateUpdate(PlayerOnlineState state);

    // Of those that were sent and aren't answered yet.
    template <class Record>
    bool HasPendingRequestWhere(std::predicate<const Record&> auto&& fits) const {
        return _sequenceMap.FindPendingRequest<Record>(fits) != nullptr;
    }

    bool IsOnItsWay(const Request& request);  // one that asks for the same is queued, or waits for its answer

    // Its connection ended or its time ran out. The server may have carried it out; the next login tells.
    static inline Event<const Request&> OnRequestLost;
    // The request is null where the server has spoken unasked.
    static inline Event<const Request*, const Response&> OnNetworkSuccessEvent, OnNetworkErrorEvent;

    // The connection; SocialServerModule drives it.
    void Connect();        // at once, whatever the wait
    void Update();         // once a frame
    void Disconnect();     // it connects again by itself, unless told not to
    void AskForAccount();  // signs in once more where the player is, after what no answer has told of
    void Close();          // until the next Connect
    void SetShouldReconnect(bool shouldReconnect) { _shouldReconnect = shouldReconnect; }
    bool IsConnected() const { return _socket && _socket->IsConnected(); }
    bool IsConnectedAndAuthenticated() const { return IsConnected() && Authenticated; }

    bool IsLetIn() const { return _isLetIn; }  // the login's answer has come; its account may wait for a download
    bool Authenticated = false;                // from when the account is in the model until the connection ends
    std::string TargetAddress;
    int TargetPort = EntryPointPort;
    std::string TargetPostAddress;  // of the secure channel

    // Other ways out than the machine's, for as long as the world lives. Parties and probes take them too.
    void UseRoutes(std::shared_ptr<Socket::Sockets> sockets, std::shared_ptr<Http> web);
    Socket::Sockets& GetSockets() const { return _sockets ? *_sockets : Current<Socket::Sockets>(); }

private:
    void Open();
    void SendAuthentication();
    bool TrySend(Request& request);
    void FlushBacklog();
    void FlushIncomingMessageQueue();
    void HandleNormalResponse(std::string_view text);
    void TellWaitingNews();
    void ClearExpiredRequests();
    void GiveUpPendingRequests();
    void AnnounceLostRequests();
    void ReportPlayerState();

    std::shared_ptr<Socket::Sockets> _sockets;
    std::shared_ptr<Http> _web;

    ReconnectWait _reconnectWait;
    std::atomic<bool> _sendAuthenticationMessageOnNextUpdate = false;
    std::unique_ptr<EntryPointSocket> _socket;
    bool _shouldReconnect = true;

    ResponseToRequestSequenceMap _sequenceMap;
    std::vector<Request> _lost;  // until the next Update
    bool _isLetIn = false;
    std::vector<Response> _waitingNews;  // until the account is in the model
    PlayerOnlineState _playerState = PlayerOnlineState::Online;
    PlayerOnlineState _lastReportedState = PlayerOnlineState::Online;  // as the server has it

    std::mutex _backlogLock;
    std::vector<Request> _backlog;
    std::string _backlogOwner;  // the player who authenticated last
};

}  // namespace Vantrell::Game
