// One frame of one runner's input: the buttons held and the aim. It is the only thing that a player adds to a race.
#pragma once

#include <cstdint>
#include <string>

#include "engine/bit_stream.h"
#include "engine/random.h"

namespace Vantrell::Qelm {

struct QelmInput {
    static constexpr int AimInterval = 5;  // degrees per step of Aim
    static constexpr int AimBits = 7;

    int16_t Frame = 0;  // the low 16 bits of the frame number; never sent
    bool Jump = false;
    bool Action = false;
    bool AbilityButton = false;
    bool SpecialButton = false;
    bool SlamButton = false;
    bool HasAim = false;
    int Aim = 0;                       // a compressed aim, 0 without HasAim: whoever clears the one clears the other
    bool ServerConfirmed = false;      // the server has sent this input for this frame
    bool ServerMatchesClient = false;  // what was simulated for this frame equals what the server sent

    static const QelmInput NoInput;

    static QelmInput CreateEmptyInputWithFrame(int16_t frame);
    static QelmInput CreateRandomInput(int frameCounter, NOX::NOXRandom& random);  // for tests

    bool HasInput() const;
    void Reset(bool resetFrame);  // the server's flags stay
    // Buttons and aim; an aim counts even without HasAim.
    bool IdenticalButtons(const QelmInput& prev) const;
    bool IdenticalInput(const QelmInput& prev) const { return IdenticalButtons(prev); }
    // All but ServerMatchesClient.
    void CopyTo(QelmInput& target, bool copyFrame) const;

    // A chain of inputs is written and read with the same prev at each place: none for the first, then the one before.
    void EncodeInput(NOX::NOXBitStream& stream, const QelmInput* prev) const;
    void DecodeInput(NOX::NOXBitStream& stream, const QelmInput* prev);
    int BitsRequired(const QelmInput* prev) const;  // an estimate: 17 for a repeated input, else 33

    std::string ToString() const;
};

}  // namespace Vantrell::Qelm
