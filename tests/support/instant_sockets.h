// A network on which framed streams take no time, and nothing else ever happens: no timer runs, no datagram arrives.
// Each port has one stream, the newest. What needs time or datagrams takes MemorySockets.
#pragma once

#include <algorithm>
#include <map>
#include <stdexcept>

#include "net/sockets/serialize.h"

namespace Vantrell::Socket {

class InstantSockets : public Sockets {
public:
    bool IsReachable = true;  // else every port refuses
    int Attempts = 0;         // to connect

    bool IsOpen(int port) const { return _streams.contains(port); }
    void SendBytes(int port, ByteView bytes) {
        if (!IsOpen(port)) throw std::runtime_error("The client isn't connected to port " + std::to_string(port));
        TcpStream::Receiver(_streams.at(port)->Hear)({}, bytes);  // a copy, since it may end its stream
    }
    void SendFrame(int port, std::string_view payload) {
        SendBytes(port, Serialize::StringToByteArrayWithLengthPrepend(payload));
    }
    void HangUp(int port) {
        if (IsOpen(port)) SendBytes(port, {});
    }

protected:
    virtual void OnFrame(int port, std::string payload) = 0;

private:
    struct Stream : TcpStream {
        Stream(InstantSockets& network, int port) : Network(network), Port(port) { network._streams[port] = this; }
        ~Stream() override {
            std::erase_if(Network._streams, [this](const auto& entry) { return entry.second == this; });
        }
        std::string PeerAddress() const override { return "127.0.0.1"; }
        void StartReceiving(Receiver receiver) override { Hear = std::move(receiver); }
        std::error_code Send(ByteView bytes) override {
            // The client sends one whole frame at a time. The answer to it may end this stream.
            Network.OnFrame(Port, Serialize::ParseString(bytes.subspan(std::min(sizeof(int32_t), bytes.size()))));
            return {};
        }

        InstantSockets& Network;
        int Port;
        Receiver Hear;
    };

    struct Mute : UdpSocket {
        int LocalPort() const override { return 0; }
        std::error_code Send(ByteView) override { return {}; }
        std::error_code SendTo(ByteView, const Endpoint&) override { return {}; }
    };

    std::unique_ptr<Operation> Resolve(const std::string& host, Resolved resolved) override {
        resolved({}, {host});
        return nullptr;
    }
    std::unique_ptr<Operation> ConnectTcp(const Endpoint& to, Connected connected) override {
        ++Attempts;
        if (IsReachable) {
            connected({}, std::make_unique<Stream>(*this, to.Port));
        } else {
            connected(std::make_error_code(std::errc::connection_refused), nullptr);
        }
        return nullptr;
    }
    std::unique_ptr<Operation> After(TimeSpan, std::function<void()>) override { return nullptr; }
    std::unique_ptr<UdpSocket> ConnectUdp(const Endpoint&, UdpSocket::Receiver) override {
        return std::make_unique<Mute>();
    }
    std::unique_ptr<UdpSocket> BindUdp(const Endpoint&, UdpSocket::Receiver) override { return nullptr; }
    std::unique_ptr<BoundSocket> ListenTcp(const Endpoint&, Accepted) override { return nullptr; }

    std::map<int, Stream*> _streams;
};

}  // namespace Vantrell::Socket
