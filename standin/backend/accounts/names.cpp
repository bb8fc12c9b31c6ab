/*
 * Checks and gives names, and cleans the text that others will read. GiveName applies a name
 * without asking IsValidUsername or HasForbiddenWord, so a caller has to do that first. Name and
 * code together tell players apart, with names compared in any case.
 */
#include "standin/backend/accounts/names.h"

#include <cmath>

#include "foundation/services/chance.h"
#include "foundation/text/input_checker.h"
#include "foundation/text/unicode.h"

namespace Vantrell::Game::Backend {

// Too many W wouldn't fit a label, and too many digits may be a telephone number.
bool IsValidUsername(const std::string& name) {
    // About a third may be digits, rounded: 1 of 3 letters, 2 of 5, 4 of 12.
    const auto digits = std::ranges::count_if(name, [](char letter) { return letter >= '0' && letter <= '9'; });
    return name.size() >= 3 && name.size() <= 12 && Utils::InputChecker::SanitizeUsername(name) == name &&
           std::ranges::count(ToLowerAscii(name), 'w') <= 8 &&
           digits <= std::lround(static_cast<float>(name.size()) * 0.34f);
}

bool HasForbiddenWord(const World& world, const std::string& name) {
    const std::string small = ToLowerAscii(name);
    // Only the name is put in lower case, so the words in the settings must be in lower case
    // already. They are found inside longer words too, and an empty one would forbid every name.
    return std::ranges::any_of(world.Settings.Rules.ForbiddenWords,
                               [&](const std::string& word) { return small.find(word) != small.npos; });
}

void GiveName(const World& world, Player& player, const std::string& name) {
    std::set<int> taken;
    for (const auto& [id, other] : world.Players.All()) {
        if (id != player.Id && Json::EqualInAnyCase(other.Name, name)) taken.insert(other.NameCode);
    }
    player.Name = name;
    // 0 stands for no code yet. If the code is 4711 and namesakes have 4711 and 4712, the loop
    // ends at 4713.
    if (player.NameCode == 0) player.NameCode = Current<Chance>().Between(1000, 10'000);
    while (taken.contains(player.NameCode)) ++player.NameCode;
}

std::string CleanLine(std::string_view text, size_t longest) {
    // A letter takes at most 4 bytes in UTF-8, so the first cut loses none of the units that the
    // second one keeps, and a huge text isn't converted whole.
    std::u16string units = ToUtf16(text.substr(0, 4 * longest)).substr(0, longest);
    // Line breaks become spaces before the control characters go, or the words around them would
    // run together.
    std::ranges::replace_if(
        units, [](char16_t unit) { return unit == u'\n' || unit == 0x2028 || unit == 0x2029; }, u' ');
    // Those above U+2000 turn the direction of the reader's whole line.
    std::erase_if(units, [](char16_t unit) {
        return unit < u' ' || (unit >= 0x7F && unit < 0xA0) || (unit >= 0x202A && unit <= 0x202E) ||
               (unit >= 0x2066 && unit <= 0x2069);
    });
    // Tags go last, since a control character inside one could have hidden it until now.
    return WithoutTags(ToUtf8(units));
}

}  // namespace Vantrell::Game::Backend
