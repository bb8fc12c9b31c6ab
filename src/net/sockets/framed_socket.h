// A stream on which each message stands behind its length in four bytes, as entry point and party server speak it.
// The network thread cuts and queues the frames, and the main thread takes them. Whatever goes wrong ends the
// connection, and is no error of the game: lines drop all the time.
#pragma once

#include "foundation/task.h"
#include "net/sockets/frame_cutter.h"
#include "net/sockets/vant_socket.h"

namespace Vantrell::Socket {

class FramedSocket : public VantSocket {
public:
    static constexpr size_t MaxFrameSize = 16 << 20;
    static constexpr TimeSpan KeepAliveInterval = TimeSpan::FromSeconds(50);

    using VantSocket::VantSocket;

    // Whole frames, which leave in the order of the calls. They are dropped unless the socket is connected.
    void SendData(ByteView bytes) override;

    // True, at most once in an interval, when either direction has been idle for as long.
    bool ShouldSendKeepAlivePing();

    void Disconnect() override;

protected:
    // On the network thread, with the lock held.
    virtual void OnOpened() = 0;
    virtual void OnBytesArrived() {}

    void Write(ByteView bytes);  // as soon as the stream is open

private:
    void StartSocket() override;
    void OnConnected(std::error_code error, std::unique_ptr<TcpStream> stream);
    void OnReceived(std::error_code error, ByteView bytes);
    void Report(std::string_view problem, const std::exception& cause) override;
    void Fail(std::string_view problem, const std::exception& cause);

    std::unique_ptr<Operation> _connecting;
    std::unique_ptr<TcpStream> _stream;
    FrameCutter _frames{ReadBigEndianHeader, MaxFrameSize};
    TimeSpan _lastWriteActivity = Now();
    TimeSpan _lastPinged = Now();
    std::function<void(TaskContext::Work)> _onMainThread = TaskContext::OfThisThread();
};

}  // namespace Vantrell::Socket
