// One connection to the entry point. It counts as connected only once the server has said something, and the server
// says nothing before the authentication; so that one message may leave earlier than all others.
#pragma once

#include <mutex>
#include <string_view>

#include "model/config/server_ports.h"
#include "net/sockets/framed_socket.h"

namespace Vantrell::Game {

inline constexpr int EntryPointPort = ServerPorts().Entry;

// How long to wait before the next attempt: not at all after a stream that was open, and then 2, 4, ... 60 seconds.
// The sockets that replace each other share one. Any thread may use it.
class ReconnectWait {
public:
    void Reset();
    void Lengthen();  // an attempt has just ended
    bool HasPassed() const;

private:
    static constexpr int Step = 2, Longest = 60;

    mutable std::mutex _mutex;
    int _seconds = -Step;
    TimeSpan _since;
};

class EntryPointSocket final : public Socket::FramedSocket {
public:
    static constexpr int ReceiveFirstPacketWaitTime = 5;  // seconds

    // The action of Connect runs on the network thread, when the authentication can be sent.
    EntryPointSocket(std::string address, int port, ReconnectWait& wait,
                     Socket::Sockets& sockets = Current<Socket::Sockets>());
    ~EntryPointSocket() override { Disconnect(); }

    void SendAuthPacket(std::string_view text);
    void SendData(std::string_view text);
    using FramedSocket::SendData;

    void CheckInitialConnectionTimeout();  // once a frame

    void Disconnect() override;

private:
    void OnOpened() override { _wait.Reset(); }
    void OnBytesArrived() override { _state = Socket::VantUdpConnectionState::Connected; }

    ReconnectWait& _wait;
};

}  // namespace Vantrell::Game
