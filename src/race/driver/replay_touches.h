// Where the fingers were during a race. The server keeps this beside its replay of the race.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/bit_stream.h"

namespace Vantrell::Game {

struct ReplayScreenInput {
    int Frame = 0;
    int X = 0, Y = 0;  // pixels

    bool operator==(const ReplayScreenInput&) const = default;
};

struct ReplayScreenInputs {
    void Encode(NOX::NOXBitStream& stream) const;
    static ReplayScreenInputs Decode(NOX::NOXBitStream& stream);  // throws where the stream ends too early
    std::string ToBase64() const;

    // Nothing when the document has no readable record of that player.
    static std::optional<ReplayScreenInputs> ExtractTouchInputFromReplay(std::string_view replayJson,
                                                                         std::string_view playerId);

    bool operator==(const ReplayScreenInputs&) const = default;

    int Width = 0, Height = 0;  // of the screen
    std::vector<ReplayScreenInput> Samples;
};

}  // namespace Vantrell::Game
