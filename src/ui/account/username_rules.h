// What a player may be called: 3 to 12 letters and digits of ASCII, no more than a third of them digits, and few enough
// of the widest letter to fit a nameplate.
#pragma once

#include <string>
#include <string_view>

namespace Vantrell::Game {

enum class UsernameVerdict { Valid, TooShort, TooLong, TooManyW, TooManyNumbers };

std::string KeepLettersAndDigits(std::string typed);
UsernameVerdict JudgeUsername(std::string_view name);  // one that has nothing else

}  // namespace Vantrell::Game
