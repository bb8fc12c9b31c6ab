#include "model/social/foreign_name.h"

#include "foundation/text/input_checker.h"

namespace Vantrell::Game {

std::string WithoutTags(std::string_view name) {
    return Utils::InputChecker::CheckInputString(name, /*onlyAllowLettersAndDigits=*/false, /*checkArabic=*/false,
                                                 /*allowHashTag=*/true, /*allowRichText=*/false, /*allowEmoji=*/true,
                                                 nullptr);
}

}  // namespace Vantrell::Game
