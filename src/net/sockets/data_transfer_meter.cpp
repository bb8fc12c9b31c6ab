/*
 * Adds each datagram to a running total and to an open window. Update closes the window about once
 * a second, and the getters for the last second read the closed one.
 */
#include "net/sockets/data_transfer_meter.h"

#include <cmath>

#include "foundation/format.h"

namespace Vantrell::Socket {

namespace {

std::string InKiloOrMega(int64_t count, std::string_view unit) {
    constexpr int kilo = 1024, mega = kilo * kilo;
    if (count >= mega) return Format("{0:0.00} m{1}", static_cast<float>(count) / mega, unit);
    return Format("{0:0.0} k{1}", static_cast<float>(count) / kilo, unit);
}

}  // namespace

void DataTransferMeter::AddBytes(int64_t bytes) {
    _totalBytesThrough += bytes;
    _bytesThrough += bytes;
    ++_totalMessagesThrough;
    ++_messagesThrough;
}

void DataTransferMeter::Update(float deltaTime) {
    // Whole seconds of a long frame are dropped, 2.25 adding 0.25, so the sum stays below 2 and
    // one call closes one window at most.
    _secondCounterFraction += deltaTime > 1 ? deltaTime - std::floor(deltaTime) : deltaTime;
    if (_secondCounterFraction < 1) return;
    _secondCounterFraction -= 1;
    // Read and cleared in one step, so bytes added meanwhile aren't lost between windows.
    _lastBytesThrough = _bytesThrough.exchange(0);
    _lastMessagesThrough = _messagesThrough.exchange(0);
}

std::string DataTransferMeter::CreateBytesString(int64_t bytes) { return InKiloOrMega(bytes, "b"); }
std::string DataTransferMeter::CreateBitsPerSecString(int64_t bits) { return InKiloOrMega(bits, "bit/s"); }

}  // namespace Vantrell::Socket
