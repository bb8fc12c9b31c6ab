// How a rule says no: with the code that the answer to the request will carry.
#pragma once

#include <exception>

#include "model/messages/error_codes.h"

namespace Vantrell::Game::Economy {

using Codes = SocialServerErrorCodes;

struct Refusal : std::exception {
    explicit Refusal(int code) : Code(code) {}
    const char* what() const noexcept override { return "a rule of the economy refuses this"; }
    int Code;
};

inline void Require(bool holds, int codeOtherwise) {
    if (!holds) throw Refusal(codeOtherwise);
}

}  // namespace Vantrell::Game::Economy
