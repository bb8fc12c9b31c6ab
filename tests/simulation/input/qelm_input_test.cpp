/*
 * Pins the bits in which an input travels and the conversion between directions and compressed
 * aims. An input is written relative to its predecessor, so encoder and decoder must be given the
 * same one or they will read the bits differently.
 */
#include "simulation/input/qelm_input.h"

#include <gtest/gtest.h>

#include "simulation/input/aim.h"
#include "support/bit_text.h"

namespace Vantrell::Qelm {

using namespace NOX;
using namespace SimulationExtensions;

TEST(QelmInput, TravelsInAsFewBitsAsItsPredecessorAllows) {
    const QelmInput empty, jump{.Jump = true}, aimed{.Action = true, .SlamButton = true, .HasAim = true, .Aim = 71};
    const struct {
        QelmInput input;
        const QelmInput* previous;
        std::string bits;
    } cases[] = {
        {empty, nullptr, "1"},
        {empty, &empty, "1"},
        {empty, &jump, "0 1"},
        {jump, nullptr, "0 100000"},
        {jump, &jump, "1"},
        {aimed, &jump, "0 0 010011 1000111"},
        {{.AbilityButton = true}, nullptr, "0 001000"},
    };
    for (const auto& [input, previous, bits] : cases) {
        NOXBitStream stream;
        input.EncodeInput(stream, previous);
        EXPECT_EQ(BitsOf(stream), Bits(bits));

        // Starts with other values set, so that a field which decoding forgets to clear is
        // noticed.
        QelmInput read{.SpecialButton = true, .HasAim = true, .Aim = 3};
        stream.Reset();
        read.DecodeInput(stream, previous);
        EXPECT_TRUE(read.IdenticalButtons(input)) << read.ToString();
        EXPECT_EQ(BitsOf(stream), Bits(bits));
    }
}

TEST(QelmInput, TakesFrameAndConfirmationFromThePredecessorThatItRepeats) {
    const QelmInput previous{.Frame = 32767, .Jump = true};
    // Each of the two reads takes a single 1, the sign for a repeated input.
    auto stream = NOXBitStream::FromByteArray(std::array<uint8_t, 1>{0b11});
    QelmInput read{.ServerMatchesClient = true};
    read.DecodeInput(stream, &previous);
    // The frame is the predecessor's plus one in 16 bits, so 32767 wraps to -32768. Without a
    // predecessor, as below, the frame stays what it was.
    EXPECT_EQ(read.ToString(), "{-32768,j:True  a:False,uP:False,sB:False,s:False,aim:False|0,server:False}");
    read.DecodeInput(stream, nullptr);
    EXPECT_EQ(read.ToString(),
              "{-32768,j:False  a:False,uP:False,sB:False,s:False,aim:False|0,server:True,serverMatch:False}");
}

TEST(Aim, RoundsDirectionsUpToStepsOfFiveDegrees) {
    // Any excess counts as a full step: a hair above 0 degrees gives 1, and a hair below 360 gives
    // 72.
    const std::tuple<int, int, int> cases[] = {{65536, 0, 0},      {0, 65536, 18},  {-65536, 0, 36}, {0, -65536, 54},
                                               {65536, 65536, 10}, {65536, -1, 72}, {65536, 1, 1}};
    for (const auto& [x, y, aim] : cases) EXPECT_EQ(ToAimDirection({Fixed::FromRaw(x), Fixed::FromRaw(y)}), aim);
    EXPECT_EQ(ToUncompressedAimDirection({0, -65536_raw}), 271);
    for (const auto& [degrees, aim] : {std::pair{0, 0}, {1, 1}, {5, 1}, {6, 2}, {90, 18}, {359, 72}, {360, 72}}) {
        EXPECT_EQ(ToCompressedAimDirection(degrees), aim);
    }
    // The way back is not exact, as 90 degrees keeps a small x of 73 raw.
    EXPECT_EQ(ToAimDirection(18), Vector2D(73_raw, 65526_raw));
}

}  // namespace Vantrell::Qelm
