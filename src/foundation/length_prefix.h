// One message of a byte stream: the size of its content as a signed 32-bit number, highest byte first, then the
// content.
#pragma once

#include <cstdint>
#include <limits>
#include <stdexcept>
#include <vector>

namespace Vantrell::Utils::Extensions {

// Takes any protocol-buffer message. Throws when it is too large for the prefix or can't be written.
template <class Message>
std::vector<uint8_t> ToByteArrayWithLengthPrefix(const Message& message) {
    constexpr size_t prefixSize = 4;
    const size_t size = message.ByteSizeLong();
    // Readers count the prefix in.
    if (size > std::numeric_limits<int32_t>::max() - prefixSize) throw std::length_error("The message is too large");

    std::vector<uint8_t> bytes(prefixSize + size);
    for (size_t i = 0; i < prefixSize; ++i) bytes[i] = static_cast<uint8_t>(size >> (8 * (prefixSize - 1 - i)));
    if (!message.SerializeToArray(bytes.data() + prefixSize, static_cast<int>(size))) {
        throw std::runtime_error("The message can't be written");
    }
    return bytes;
}

}  // namespace Vantrell::Utils::Extensions
