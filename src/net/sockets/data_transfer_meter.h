// Counts what passes one direction of one socket, in windows of a second.
// Any thread may add and read; the main thread moves the window on, once a frame.
#pragma once

#include <atomic>
#include <cstdint>
#include <string>

namespace Vantrell::Socket {

class DataTransferMeter {
public:
    void AddBytes(int64_t bytes);  // of one datagram, read or send, which counts as one message
    void Update(float deltaTime);  // seconds
    void ResetSecondCounter() { _secondCounterFraction = 0; }

    int64_t GetTotalBytes() const { return _totalBytesThrough; }
    int64_t GetBytesSoFarThisSecond() const { return _bytesThrough; }
    int64_t GetBytesThroughLastSecond() const { return _lastBytesThrough; }
    int GetTotalMessagesThrough() const { return _totalMessagesThrough; }
    int GetMessagesPerSecond() const { return _lastMessagesThrough; }

    std::string GetBytesFormatted() const { return CreateBytesString(_lastBytesThrough); }
    std::string GetTotalBytesFormatted() const { return CreateBytesString(_totalBytesThrough); }
    std::string GetBitsFormatted() const { return CreateBitsPerSecString(_lastBytesThrough * 8); }
    std::string GetTotalBitsFormatted() const { return CreateBitsPerSecString(_totalBytesThrough * 8); }

    // The units are binary: "1.5 kb" is 1536.
    static std::string CreateBytesString(int64_t bytes);
    static std::string CreateBitsPerSecString(int64_t bits);

private:
    float _secondCounterFraction = 0;
    std::atomic<int64_t> _totalBytesThrough = 0, _bytesThrough = 0, _lastBytesThrough = 0;
    std::atomic<int> _totalMessagesThrough = 0, _messagesThrough = 0, _lastMessagesThrough = 0;
};

}  // namespace Vantrell::Socket
