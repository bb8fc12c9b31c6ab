// A player without a game, who speaks to the local server in its own bytes, over whatever sockets are current.
//   WirePlayer ann(ports, [&] { server.Update(); });   // registers and logs in
//   EXPECT_EQ(ann.Code(PurchaseItemRequest{3001}), 61);
//   ann.Ask<GetStoreOffersResponse>(GetStoreOffersRequest()).Offers
#pragma once

#include <deque>

#include "foundation/time/clock.h"
#include "model/messages/authentication.h"
#include "model/messages/request_maps.h"
#include "model/messages/sign_in.h"
#include "model/messages/test_commands.h"
#include "net/sockets/frame_cutter.h"
#include "net/sockets/serialize.h"
#include "standin/backend/settings.h"

namespace Vantrell::Game::Backend {

// Lets the server and the sockets take a turn.
using Pump = std::function<void()>;

// One TCP connection. The receive callback appends to Unread while the pump runs, so bytes appear
// during a wait and not between two lines of a test. The callback holds a pointer to this object,
// so a line must stay at one address once it is connected.
class WireLine {
public:
    WireLine(int port, Pump pump) : _pump(std::move(pump)) {
        const auto connecting = Current<Socket::Sockets>().ConnectTcp({"127.0.0.1", port}, [&](auto, auto stream) {
            _stream = std::move(stream);
            IsClosed = !_stream;
        });
        // A failed connection doesn't throw. It leaves a closed line without a stream, on which
        // Send does nothing and Await returns false unless its condition already holds.
        if (!Await([&] { return _stream != nullptr; })) return;
        _stream->StartReceiving([this](std::error_code, Socket::ByteView bytes) {
            // An empty chunk means that the other side has finished. What came before it stays in
            // Unread and can still be taken.
            IsClosed |= bytes.empty();
            Unread.append(bytes.begin(), bytes.end());
        });
    }

    void Send(std::string_view bytes) {
        if (_stream) _stream->Send(Socket::Serialize::StringToByteArray(bytes));
    }
    void SendFrame(std::string_view content) {
        Send(Socket::Serialize::ParseString(Socket::Serialize::StringToByteArrayWithLengthPrepend(content)));
    }

    // Of those that have arrived.
    std::optional<std::string> TakeFrame() {
        // The header tells its own size and the length of the content. Were it 2 bytes long with a
        // length of 5, six unread bytes would give nothing and stay, and seven would give a frame
        // and be erased.
        const auto header =
            Socket::ReadBigEndianHeader({reinterpret_cast<const uint8_t*>(Unread.data()), Unread.size()});
        if (!header || Unread.size() < header->Size + header->Length) return {};
        std::string frame = Unread.substr(header->Size, header->Length);
        Unread.erase(0, header->Size + header->Length);
        return frame;
    }

    // False when the line has closed instead. A server that does neither is at fault.
    bool Await(const std::function<bool()>& hasCome) {
        const TimeSpan giveUpAt = Clock::Default().Steady() + TimeSpan::FromSeconds(60);
        // The condition is tested before IsClosed, so an answer that arrives together with the end
        // of the connection still counts.
        while (!hasCome()) {
            if (IsClosed) return false;
            if (Clock::Default().Steady() > giveUpAt) throw std::runtime_error("The server doesn't answer");
            _pump();
        }
        return true;
    }

    std::string Unread;
    bool IsClosed = false;

private:
    Pump _pump;
    std::unique_ptr<Socket::TcpStream> _stream;
};

class WirePlayer : public Credentials {
public:
    // The error code when the line closes before the answer, or when the HTTP status isn't 200.
    static constexpr int NoAnswer = -1;

    WirePlayer(Backend::Ports ports, Pump pump, std::string name = "Runner") : Ports(ports), _pump(std::move(pump)) {
        // Line is still null here, so registering relies on RegisterRequest being secure, which
        // sends it through Post.
        SignIn(Ask<RegisterResponse>(RegisterRequest{name, name + "'s device"}));
    }
    WirePlayer(Backend::Ports ports, Pump pump, const Credentials& known) : Ports(ports), _pump(std::move(pump)) {
        SignIn(known);
    }

    // On a new connection.
    Response LogIn() {
        // The new connection is made before the old one is destroyed. Frames unread on the old
        // line are lost with it, while _news and the numbering carry on.
        Line = std::make_unique<WireLine>(Ports.Entry, _pump);
        const Response answer = Exchange(AuthenticationRequest{
            .PlayerId = PlayerId, .AuthToken = AuthToken, .Version = "2.4.2", .DeviceId = PlayerId});
        if (const auto* account = answer.As<AuthenticationResponse>()) Login = *account;
        return answer;
    }

    Response Exchange(Request request) {
        if (request.IsSecure) return Post(request);
        request.SequenceNumber = ++_lastNumber;
        Line->SendFrame(request.Serialize());
        Response answer = Response::To(request, NoAnswer);
        Line->Await([&] {
            while (const auto frame = Line->TakeFrame()) {
                const Response response = RequestMaps::Normal.Parse(*frame);
                // The number ties an answer to its request. Frames with another number are kept
                // for News in order of arrival, and those behind the answer stay in Unread.
                if (response.SequenceNumber == _lastNumber) return answer = response, true;
                _news.push_back(response);
            }
            return false;
        });
        return answer;
    }
    int Code(const Request& request) { return Exchange(request).ErrorCode; }
    template <class Record>
    Record Ask(const Request& request) {
        const Response answer = Exchange(request);
        if (!answer.Success())
            throw std::runtime_error(Format("{0} got {1}", request.GetClassName(), answer.ErrorCode));
        if (!answer.As<Record>())
            throw std::runtime_error(Format("request_maps.cpp lacks the record for type {0}", request.RequestType));
        return *answer.As<Record>();
    }

    // What has come unasked since the last call for this record.
    template <class Record>
    std::vector<Record> News() {
        // One turn of the pump, with no waiting: what takes longer is found by a later call.
        _pump();
        while (const auto frame = Line->TakeFrame()) _news.push_back(RequestMaps::Normal.Parse(*frame));
        std::vector<Record> records;
        for (const Response& news : _news) {
            // Messages of other kinds stay queued, so a test can ask for the kinds in whatever
            // order it likes.
            if (news.As<Record>()) records.push_back(*news.As<Record>());
        }
        std::erase_if(_news, [](const Response& news) { return news.As<Record>() != nullptr; });
        return records;
    }

    CheatingRequest AsTester() const { return {PlayerId, AuthToken}; }

    const Backend::Ports Ports;
    AuthenticationResponse Login;
    std::unique_ptr<WireLine> Line;

private:
    void SignIn(const Credentials& credentials) {
        Credentials::operator=(credentials);
        LogIn();
    }

    Response Post(const Request& request) {
        const std::string body = request.Serialize();
        WireLine line(Ports.Http, _pump);
        line.Send(Format("POST / HTTP/1.1\r\nContent-Length: {0}\r\n\r\n{1}", body.size(), body));
        // The condition is never met, so this reads until the server closes the connection. If it
        // stays open, the time limit throws.
        line.Await([] { return false; });
        if (!line.Unread.starts_with("HTTP/1.1 200")) return Response::To(request, NoAnswer);
        // The text still begins with the blank line, which JSON permits as white space. If there
        // is none, find returns npos and substr throws.
        const std::string json = line.Unread.substr(line.Unread.find("\r\n\r\n"));
        const auto rows = RequestMaps::Secure.GetRows();
        // A type without a row in the secure map is read as a bare Response, which still has its
        // error code.
        const bool hasRecord = std::ranges::any_of(rows, [&](const auto& row) { return request.Is(row.Type); });
        return hasRecord ? RequestMaps::Secure.Parse(json) : ReadJson<Response>(json, "an answer");
    }

    Pump _pump;
    int _lastNumber = 0;
    std::deque<Response> _news;
};

}  // namespace Vantrell::Game::Backend
