// Bit streams as text, in the order in which the bits were written: "0 1 0110". Blanks are only for the reader.
#pragma once

#include <string>
#include <string_view>

#include "engine/bit_stream.h"

namespace Vantrell {

// The bits before the stream's position.
inline std::string BitsOf(const NOX::NOXBitStream& stream) {
    std::string bits;
    for (int i = 0; i < stream.GetBitIndex(); ++i) bits += stream.GetBitAtBitIndex(i) ? '1' : '0';
    return bits;
}

inline std::string Bits(std::string bits) {
    std::erase(bits, ' ');
    return bits;
}

// What the writer writes into a new stream.
inline std::string BitsWrittenBy(auto write) {
    NOX::NOXBitStream stream;
    write(stream);
    return BitsOf(stream);
}

}  // namespace Vantrell
