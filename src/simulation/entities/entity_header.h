// How an entity's record begins in a message from the authority.
//   full:   0, id, type, creation frame
//   delta:  1, id, the number of frames back to the state that it differs from
#pragma once

#include "engine/bit_stream.h"

namespace Vantrell::Qelm {

// What names an entity in a full record.
struct EntityHeader {
    static constexpr int IdHeaderBits = 4;
    static constexpr int TypeBits = 13;
    static constexpr int FrameCreatedBits = 13;

    int id = 0;
    int type = 0;
    int frameCreated = 0;

    void Write(NOX::NOXBitStream& stream) const;
    int Bits() const;
    static void WriteDelta(NOX::NOXBitStream& stream, int id, int framesBack);
    static int DeltaBits(int id, int framesBack);

    // After the first bit comes the id, and then one of the other two.
    static int ReadId(NOX::NOXBitStream& stream) { return stream.ReadInt(IdHeaderBits, false); }
    static EntityHeader ReadAfterId(NOX::NOXBitStream& stream, int id);
    static int ReadFramesBack(NOX::NOXBitStream& stream);

    static constexpr bool IsSmallDistance(int framesBack) { return framesBack < 128; }
};

}  // namespace Vantrell::Qelm
