// Numbers and dates as the player's language writes them: the texts NUMBERS/... say how. Labels write
// texts that are nothing but a number this way by themselves, and so do the parameters of translated texts.
#pragma once

#include <concepts>
#include <string>
#include <string_view>

#include "foundation/format.h"
#include "foundation/time/date_time.h"

namespace Vantrell {

// "-12345.5" becomes "-12,345.5", and smaller numbers keep their thousands together. Other texts stay as they are, also
// what this gave.
std::string LocalNumber(std::string_view plain);
std::string LocalNumber(std::integral auto number) { return LocalNumber(ToText(number)); }

std::string LocalPercent(std::string_view plain);
std::string LocalPercent(std::integral auto number) { return LocalPercent(ToText(number)); }

enum class MomentForm { Date, Time, TimeAndDay, TimeAndDate };
std::string LocalMoment(const DateTime& moment, MomentForm form);

}  // namespace Vantrell
