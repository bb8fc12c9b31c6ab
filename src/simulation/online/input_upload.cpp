/*
 * Packs a client's upload into two bit streams and unpacks them on the other side. A Write and its
 * Read go through the same fields with the same widths in the same order, so neither can change
 * alone. A Read that meets a BitStreamError gives nothing, so its caller never gets a half-filled
 * value.
 */
#include "simulation/online/input_upload.h"

namespace Vantrell::Qelm {

using NOX::NOXBitStream;

namespace {

constexpr int FrameHeaderBits = 6;
constexpr int CountHeaderBits = 5;
constexpr int FrameCountBits = 5;
constexpr int MaxAim = 360 / QelmInput::AimInterval;

}  // namespace

void ControlData::Write(NOXBitStream& stream) const {
    stream.WriteInt(targetFrame, FrameHeaderBits, false);
    stream.WriteInt(count, CountHeaderBits, false);
    for (int i = 0; i < count; ++i) inputs[i].EncodeInput(stream, i > 0 ? &inputs[i - 1] : nullptr);
}

std::optional<ControlData> ControlData::Read(std::span<const uint8_t> bytes) try {
    auto stream = NOXBitStream::FromByteArray(bytes);
    ControlData data;
    data.targetFrame = stream.ReadInt(FrameHeaderBits, false);
    data.count = stream.ReadInt(CountHeaderBits, false);
    // Checked before the loop, because count indexes an array of 4.
    if (data.targetFrame < 0 || data.count < 1 || data.count > std::ssize(data.inputs)) return std::nullopt;
    for (int i = 0; i < data.count; ++i) {
        QelmInput& input = data.inputs[i];
        input.DecodeInput(stream, i > 0 ? &data.inputs[i - 1] : nullptr);
        // The frame doesn't travel with an input: with targetFrame 102, inputs[1] belongs to frame
        // 101.
        input.Frame = static_cast<int16_t>(data.targetFrame - i);
        // An aim has 7 bits and could reach 127, but steps of 5 degrees end at 360 / 5 = 72.
        if (input.Aim > MaxAim) return std::nullopt;
    }
    return data;
} catch (const NOX::BitStreamError&) {
    return std::nullopt;
}

void ConfirmedStates::Write(NOXBitStream& stream) const {
    stream.WriteBit(requestsResync);
    stream.WriteBit(count > 0);
    if (count > 0) stream.WriteIntFixedBits(count, FrameCountBits, false);
    for (int i = 0; i < count; ++i) stream.WriteUInt16(static_cast<uint16_t>(frames[i]));
}

std::optional<ConfirmedStates> ConfirmedStates::Read(std::span<const uint8_t> bytes) try {
    auto stream = NOXBitStream::FromByteArray(bytes);
    ConfirmedStates states;
    states.requestsResync = stream.ReadBit();
    if (stream.ReadBit()) states.count = stream.ReadIntFixedBits(FrameCountBits, false);
    // 5 bits count to 31 at most, which is just the size of frames.
    for (int i = 0; i < states.count; ++i) states.frames[i] = stream.ReadUInt16();
    return states;
} catch (const NOX::BitStreamError&) {
    return std::nullopt;
}

}  // namespace Vantrell::Qelm
