/*
 * Runs the connection to the entry point and carries requests and answers over it. Update reads
 * what has come, announces losses, sends the backlog and a due login, and replaces a line that has
 * ended. A sent request stays in _sequenceMap until its answer is delivered, or moves to _lost
 * when the connection is given up, and OnRequestLost tells of it in the next Update that gets
 * there. Secure requests go by HTTP instead, but their answers end in the same Deliver.
 */
#include "app/online/social_server.h"

#include <algorithm>

#include "app/online/answer_table.h"
#include "app/online/answers/social_outcomes.h"
#include "app/online/authentication.h"
#include "app/online/missed_answers.h"
#include "app/online/reveals.h"
#include "app/screens/base_scene.h"
#include "foundation/json/read_json.h"
#include "model/messages/account.h"
#include "model/messages/friends.h"
#include "model/messages/request_maps.h"
#include "net/entrypoint/vant_http_socket.h"
#include "net/sockets/serialize.h"
#include "platform/frame/world_state.h"

namespace Vantrell::Game {

namespace {

Core::Log::Logger& socialLog = Core::Log::Loggers::NetworkSocial;

// The error names the place of the mistake, but repeats nothing of a text that may hold a token.
std::optional<Response> TryParse(const RequestMapping& mapping, std::string_view text) {
    try {
        return mapping.Parse(text);
    } catch (const JsonError& error) {
        socialLog.Error("Parse error: {0}", error.what());
        return {};
    }
}

// Where the model refuses an answer, the screens still have to hear that it has come.
void Deliver(const Request* request, Response& response) {
    // The order matters: the model changes first, then reveals are decided, and only then do
    // scenes and subscribers hear, so that they find the new state. News without a request reveals
    // nothing.
    try {
        AnswerTable::Instance().Run(request, response);
    } catch (const std::exception& failure) {
        socialLog.Error("An answer couldn't be applied", failure);
    }
    if (request) TellOutcome(*request, response);
    if (response.Success()) {
        if (request) Reveal(*request, response);
        BaseScene::OnNetworkSuccess(request, response);
        SocialServer::OnNetworkSuccessEvent.Raise(request, response);
    } else {
        // A refused request brings nothing, so the next login needn't ask about it.
        if (request) EndReveal(request->SequenceNumber.value_or(0));
        BaseScene::OnNetworkError(request, response);
        SocialServer::OnNetworkErrorEvent.Raise(request, response);
    }
}

// Such as a ban, or a refusal because the player went on elsewhere.
bool EndsConnection(const Response& news) {
    return !news.Success() || news.As<BanResponse>() || news.As<MaintenanceResponse>();
}

}  // namespace

SocialServer& SocialServer::Instance() { return InWorld<SocialServer>(); }

void SocialServer::UseRoutes(std::shared_ptr<Socket::Sockets> sockets, std::shared_ptr<Http> web) {
    // The old socket goes before the routes that it was opened with are replaced.
    Close();
    _sockets = std::move(sockets);
    _web = std::move(web);
}

// Requests

void SocialServer::SendRequest(Request request) {
    // A request that can't go out now is only logged and dropped. Use QueueRequest for one that
    // has to wait for a login.
    if (!_socket) {
        socialLog.Warn("Trying to send message to entry point while social socket is null, msg: {0}",
                       request.Serialize());
    } else if (!TrySend(request)) {
        socialLog.Info(
            "Trying to send message to entry point while not connected & authenticated, msg: {0}, Conn: {1}, Auth:{2}",
            request.Serialize(), IsConnected(), Authenticated);
    }
}

bool SocialServer::TrySend(Request& request) {
    assert(!request.IsSecure);
    if (!IsConnectedAndAuthenticated()) return false;
    // Filed before it is sent, so that the answer finds its request.
    _sequenceMap.Add(request);
    _socket->SendData(request.Serialize());
    if (IsConnected()) {
        // Noted for the next login only once the line has held. A request that never went out has
        // no answer to miss.
        AwaitReveal(request);
        return true;
    }
    // Taken out again, or it would be announced as lost while a queued one also stays in the
    // backlog to be sent later.
    _sequenceMap.TryGetAndRemoveRequest(Response::To(request));  // the line broke under it
    return false;
}

void SocialServer::QueueRequest(Request request) {
    const std::lock_guard lock(_backlogLock);
    _backlog.push_back(std::move(request));
}

bool SocialServer::IsOnItsWay(const Request& request) {
    const std::lock_guard lock(_backlogLock);
    // Covers both stages, sent without an answer and still queued, so callers can use it to avoid
    // duplicates.
    return _sequenceMap.Contains(request) ||
           std::ranges::any_of(_backlog, [&](const Request& queued) { return AskForTheSame(queued, request); });
}

void SocialServer::FlushBacklog() {
    const std::lock_guard lock(_backlogLock);
    while (!_backlog.empty() && TrySend(_backlog.back())) _backlog.pop_back();
}

void SocialServer::PostSecureRequest(Request request, std::function<void()> onFailure, std::chrono::seconds timeout) {
    // The request is copied, as the answer comes after this method has returned. A text that can't
    // be parsed counts as a failure; a refusal that can be parsed goes to Deliver and doesn't call
    // onFailure.
    const auto onAnswer = [request, onFailure](const std::string& text) {
        if (std::optional<Response> response = TryParse(RequestMaps::Secure, text)) return Deliver(&request, *response);
        if (onFailure) onFailure();
    };
    PostSecureText(request.Serialize(), onAnswer, onFailure, timeout);
}

void SocialServer::PostSecureText(const std::string& text, std::function<void(const std::string&)> onReply,
                                  std::function<void()> onFailure, std::chrono::seconds timeout) {
    if (TargetPostAddress.empty()) {
        return socialLog.Warn("Trying to send secure message to entry point while socket is null");
    }
    VantHttpSocket::Post(_web ? *_web : Current<Http>(), TargetPostAddress, text, std::move(onReply),
                         std::move(onFailure), timeout);
}

void SocialServer::SendPlayerStateUpdate(PlayerOnlineState state) {
    _playerState = state;
    ReportPlayerState();
}

void SocialServer::ReportPlayerState() {
    // Without a login the state just stays in _playerState, and Update tries again. Only the
    // latest is told: a change and its reversal in between send nothing.
    if (_playerState == _lastReportedState || !IsConnectedAndAuthenticated()) return;
    SendRequest(SetPlayerStateRequest{_playerState});
    _lastReportedState = _playerState;
}

// Answers

void SocialServer::FlushIncomingMessageQueue() {
    // News held back from before the account was applied goes ahead of what the socket has queued
    // now.
    TellWaitingNews();
    while (_socket) {  // who hears of an answer may close it
        const std::optional<Socket::MessageReceived> frame = _socket->RemoveNextMessageInQueue();
        if (!frame) return;
        HandleNormalResponse(Socket::Serialize::ParseString(frame->Bytes));
    }
}

void SocialServer::HandleNormalResponse(std::string_view text) {
    std::optional<Response> response = TryParse(RequestMaps::Normal, text);
    if (!response) return;
    const std::optional<Request> request = _sequenceMap.TryGetAndRemoveRequest(*response);
    // Only logged: an answer whose request isn't found goes on as news does, with a null request.
    if (!request && response->SequenceNumber > 0) {
        socialLog.Warn("Didn't find request for normal response sequence ({0}). Response Type: {1}",
                       response->SequenceNumber, response->GetClassName());
    }
    // The account that is yet to be applied knows nothing of it, and would replace it.
    if (!request && _isLetIn && !Authenticated && !EndsConnection(*response))
        return _waitingNews.push_back(std::move(*response));
    // The server has accepted the login, but Authenticated is still false until the account is
    // applied. News that comes between the two is what _waitingNews holds.
    _isLetIn |= response->Success() && response->As<AuthenticationResponse>();
    Deliver(request ? &*request : nullptr, *response);
}

void SocialServer::TellWaitingNews() {
    if (!Authenticated) return;
    // The exchange gives the loop a list of its own, since a listener may call Close, which clears
    // the member.
    for (Response& news : std::exchange(_waitingNews, {})) Deliver(nullptr, news);
}

// The server may have carried them out. Only a new login tells, so nothing else is asked of this connection.
void SocialServer::ClearExpiredRequests() {
    std::vector<Request> expired = _sequenceMap.ClearExpiredMessages();
    if (expired.empty()) return;
    socialLog.Info("Never got an answer to {0}, disconnect", expired.front().GetClassName());
    std::ranges::move(expired, std::back_inserter(_lost));
    // Cleared at once, so that nothing more goes out. Disconnect keeps the socket object, by which
    // Update notices the end and reconnects.
    Authenticated = false;
    Disconnect();
}

// Answers only come over the connection that carried their requests.
void SocialServer::GiveUpPendingRequests() {
    // Only collected here. Listeners are told from Update and so never run in the middle of Close.
    for (Request& request : _sequenceMap.TakeAll()) _lost.push_back(std::move(request));
}

void SocialServer::AnnounceLostRequests() {
    for (const Request& request : std::exchange(_lost, {})) {
        TellLoss(request);
        OnRequestLost.Raise(request);
    }
}

// The connection

void SocialServer::Connect() {
    Close();
    // A connection asked for on purpose starts with a fresh wait, while the reconnects in Update
    // call Open directly and keep theirs.
    _reconnectWait.Reset();
    Open();
}

void SocialServer::Open() {
    Close();
    _lastReportedState = PlayerOnlineState::Online;  // with which the server begins
    _socket = std::make_unique<EntryPointSocket>(TargetAddress, TargetPort, _reconnectWait, GetSockets());
    // The callback only sets a flag; the login itself is sent by Update.
    _socket->Connect([this] { _sendAuthenticationMessageOnNextUpdate = true; });
}

void SocialServer::Disconnect() {
    // Unlike Close this leaves _socket in place, so Update may open a new one. After Close, Update
    // opens nothing by itself.
    if (_socket) _socket->Disconnect();
}

void SocialServer::AskForAccount() {
    if (IsConnectedAndAuthenticated()) SendAuthentication();
}

void SocialServer::Close() {
    _socket.reset();
    GiveUpPendingRequests();
    _sendAuthenticationMessageOnNextUpdate = false;
    Authenticated = false;
    _isLetIn = false;
    _waitingNews.clear();  // the next login knows of it
}

void SocialServer::Update() {
    // Asked first, so that the last words of a server that has hung up are read before the socket goes.
    const bool hadEnded = _socket && _socket->IsDisconnected();
    FlushIncomingMessageQueue();
    // Comes before the check for a socket, so that requests given up by Close are announced even
    // when no new connection follows.
    AnnounceLostRequests();
    if (!_socket) return;

    if (IsConnected()) {
        FlushBacklog();
        ReportPlayerState();
        if (_socket->ShouldSendKeepAlivePing()) SendRequest(HeartbeatRequest());
    }
    if (_sendAuthenticationMessageOnNextUpdate.exchange(false)) SendAuthentication();
    // Asked twice on purpose: a line that broke during this Update is left for the next one, which
    // reads its last frames first, and a listener may have replaced the socket with a new one in
    // the meantime.
    if (hadEnded && _socket->IsDisconnected()) {
        Authenticated = false;
        GiveUpPendingRequests();
        if (_shouldReconnect && _reconnectWait.HasPassed()) Open();
    }
    _socket->CheckInitialConnectionTimeout();
    ClearExpiredRequests();
}

void SocialServer::SendAuthentication() {
    Request request = BeginAuthentication();
    const auto& login = *request.As<AuthenticationRequest>();
    // The backlog survives reconnects of the same player, and also the first login, before which
    // there is no owner.
    if (!_backlogOwner.empty() && _backlogOwner != login.PlayerId) {
        const std::lock_guard lock(_backlogLock);
        _backlog.clear();  // or it would spend the new player's money
    }
    _backlogOwner = login.PlayerId;

    // Numbering goes on behind the last missed answer, so that new requests aren't confused with
    // remembered ones. The list mustn't be empty if it is there.
    if (login.MissedAnswers) _sequenceMap.ContinueAfter(login.MissedAnswers->back());
    // Filed by hand and not through TrySend, which refuses everything before Authenticated is set.
    _sequenceMap.Add(request);
    _socket->SendAuthPacket(request.Serialize());
}

}  // namespace Vantrell::Game
