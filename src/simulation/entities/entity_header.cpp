/*
 * Writes and reads the header that opens an entity's record, and counts its bits without writing
 * any. Each writer has a counting twin that must change with it, and the readers take the fields
 * in the order in which they were written. The first bit and the id are consumed beforehand, since
 * that bit decides which reader comes next.
 */
#include "simulation/entities/entity_header.h"

namespace Vantrell::Qelm {

using NOX::NOXBitStream;

namespace {

constexpr int DistanceHeaderBits = 3;

int IdBits(int id) { return NOXBitStream::GetBitsRequiredForIntWithHeader(id, EntityHeader::IdHeaderBits, false); }

}  // namespace

void EntityHeader::Write(NOXBitStream& stream) const {
    stream.WriteBit(false);
    stream.WriteInt(id, IdHeaderBits, false);
    stream.WriteIntFixedBits(type, TypeBits, false);
    stream.WriteIntFixedBits(frameCreated, FrameCreatedBits, false);
}

int EntityHeader::Bits() const { return 1 + IdBits(id) + TypeBits + FrameCreatedBits; }

void EntityHeader::WriteDelta(NOXBitStream& stream, int id, int framesBack) {
    stream.WriteBit(true);
    stream.WriteInt(id, IdHeaderBits, false);
    // Tells ReadFramesBack which form follows: 127 takes the short one, 128 the 16 bits.
    stream.WriteBit(IsSmallDistance(framesBack));
    if (IsSmallDistance(framesBack)) {
        stream.WriteInt(framesBack, DistanceHeaderBits, false);
    } else {
        stream.WriteUInt16(static_cast<uint16_t>(framesBack));
    }
}

int EntityHeader::DeltaBits(int id, int framesBack) {
    const int distanceBits = IsSmallDistance(framesBack)
                                 ? NOXBitStream::GetBitsRequiredForIntWithHeader(framesBack, DistanceHeaderBits, false)
                                 : 16;
    return 1 + IdBits(id) + 1 + distanceBits;
}

EntityHeader EntityHeader::ReadAfterId(NOXBitStream& stream, int id) {
    // A braced list is evaluated from left to right, so the type is read before the creation
    // frame, as Write put them.
    return {id, stream.ReadIntFixedBits(TypeBits, false), stream.ReadIntFixedBits(FrameCreatedBits, false)};
}

int EntityHeader::ReadFramesBack(NOXBitStream& stream) {
    return stream.ReadBit() ? stream.ReadInt(DistanceHeaderBits, false) : stream.ReadUInt16();
}

}  // namespace Vantrell::Qelm
