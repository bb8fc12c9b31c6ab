/*
 * Regroups bits through a buffer, bytes into six-bit letters and back; count says how many of its
 * low bits still wait to be written.
 */
#include "foundation/text/base64.h"

namespace Vantrell {

namespace {

constexpr std::string_view alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

}  // namespace

std::string ToBase64(std::span<const uint8_t> bytes) {
    std::string text;
    unsigned bits = 0;
    int count = 0;
    for (const uint8_t byte : bytes) {
        bits = bits << 8 | byte;
        for (count += 8; count >= 6; count -= 6) text += alphabet[bits >> (count - 6) & 63];
    }
    // Zeros fill up the last letter: the byte 0x4D gives 010011 and 010000, so "TQ==".
    if (count > 0) text += alphabet[bits << (6 - count) & 63];
    while (text.size() % 4 != 0) text += '=';
    return text;
}

std::optional<std::vector<uint8_t>> FromBase64(std::string_view text) {
    if (text.size() % 4 != 0) return std::nullopt;
    // At most two signs go; a third = fails the alphabet lookup below.
    for (int padding = 0; padding < 2 && text.ends_with('='); ++padding) text.remove_suffix(1);
    std::vector<uint8_t> bytes;
    unsigned bits = 0;
    int count = 0;
    for (const char letter : text) {
        const size_t value = alphabet.find(letter);
        if (value == alphabet.npos) return std::nullopt;
        bits = bits << 6 | static_cast<unsigned>(value);
        count += 6;
        if (count < 8) continue;
        count -= 8;
        // The cast cuts off the bits that earlier bytes have used.
        bytes.push_back(static_cast<uint8_t>(bits >> count));
    }
    return bytes;
}

}  // namespace Vantrell
