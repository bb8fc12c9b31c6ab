// A number that stands for all that was added to it, in that order. Pictures with the same one count as the same.
#pragma once

#include <cstdint>
#include <cstring>
#include <type_traits>

namespace Vantrell {

struct Fingerprint {
    uint64_t Bits = 0;

    // Its bytes count, so it must have no padding among them.
    template <class Value, size_t size = sizeof(Value)>
    Fingerprint& Add(const Value& value) {
        static_assert(std::is_trivially_copyable_v<Value>);
        uint64_t words[(size + 7) / 8] = {};
        std::memcpy(words, &value, size);
        for (const uint64_t word : words) {
            Bits = (Bits + word + 0x9E3779B97F4A7C15) * 0xD6E8FEB86659FD93;
            Bits ^= Bits >> 32;
        }
        return *this;
    }

    bool operator==(const Fingerprint&) const = default;
};

}  // namespace Vantrell
