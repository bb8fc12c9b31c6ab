// Tokens and codes. They come from the system's source of randomness, and are kept only as their hashes.
#pragma once

#include <string>
#include <string_view>

namespace Vantrell::StandIn {

// The alphabet's size is a power of two, so that all its letters are equally likely.
std::string RandomText(size_t length, std::string_view alphabet = "0123456789abcdef");

// SHA-256. What is hashed is random and long, so it needs neither salt nor a slow hash.
std::string HashSecret(std::string_view secret);
// How long it takes says nothing about how much of a guess was right.
bool IsSameHash(std::string_view a, std::string_view b);

}  // namespace Vantrell::StandIn
