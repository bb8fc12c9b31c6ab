// What a client sends to the server in every frame: its newest inputs, and what it has to say about full states.
// Both parts are bit streams. A reader ignores what follows the fields, since other clients leave old bits there.
#pragma once

#include <array>
#include <optional>
#include <span>

#include "simulation/input/qelm_input.h"

namespace Vantrell::Qelm {

// Each upload repeats the inputs before it, so a lost one is covered by any of the next three.
struct ControlData {
    static constexpr int MaxExtraInputPackets = 3;

    void Write(NOX::NOXBitStream& stream) const;
    // Nothing when it is cut off, or holds a count or an aim that no client sends.
    static std::optional<ControlData> Read(std::span<const uint8_t> bytes);

    int targetFrame = 0;
    int count = 0;
    std::array<QelmInput, 1 + MaxExtraInputPackets> inputs;  // of targetFrame, then of the frames before it
};

struct ConfirmedStates {
    static constexpr int MaxFrames = 31;

    void Write(NOX::NOXBitStream& stream) const;
    static std::optional<ConfirmedStates> Read(std::span<const uint8_t> bytes);  // nothing when it is cut off

    bool requestsResync = false;
    int count = 0;
    std::array<int, MaxFrames> frames{};  // of the full states that have arrived, oldest first
};

}  // namespace Vantrell::Qelm
