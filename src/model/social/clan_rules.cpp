/*
 * Judges what players type for a clan and whether they may join one, without keeping any state.
 * Cleaning and checking a name belong together: a name is valid only if CleanClanName would leave
 * it unchanged. Limits come from Clans and the store configuration, and a refusal is found by
 * tests in a fixed order.
 */
#include "model/social/clan_rules.h"

#include <algorithm>
#include <cmath>

#include "foundation/text/numbers.h"
#include "foundation/text/unicode.h"
#include "foundation/text/whitespace.h"
#include "model/social/clans.h"
#include "model/store/store_configuration.h"

namespace Vantrell::Game {

std::string CleanClanName(std::string_view typed) {
    std::string name;
    for (const char16_t unit : ToUtf16(typed)) {
        // Units from 128 up are dropped, so an accented letter vanishes rather than turning into a
        // plain one.
        if (unit < 128 && (IsLetter(unit) || IsDigit(unit))) name += static_cast<char>(unit);
        // Looks at the name built so far, not at the input: "a - b" becomes "a b", since the dash
        // leaves nothing between the spaces.
        if (IsWhitespace(unit) && !name.ends_with(' ')) name += ' ';
    }
    return name;
}

// Too many W wouldn't fit a label, and too many digits may be a telephone number.
bool IsValidClanName(std::string_view name) {
    constexpr int mostW = 8;
    // Spaces don't count towards the length.
    const auto signs = std::ssize(name) - std::ranges::count(name, ' ');
    const auto digits = std::ranges::count_if(name, [](char sign) { return sign >= '0' && sign <= '9'; });
    // Spaces do count here: 10 characters allow 3 digits (3.4 rounded), and 15 allow 5.
    const float mostDigits = std::nearbyint(static_cast<float>(name.size()) * 0.34f);  // a half goes to the even side
    return signs >= Clans::MIN_LENGTH_CLAN_NAME && signs <= Clans::MAX_LENGTH_CLAN_NAME &&
           CleanClanName(name) == name && static_cast<float>(digits) <= mostDigits &&
           std::ranges::count(name, 'W') + std::ranges::count(name, 'w') <= mostW;
}

bool AreValidClanTags(std::span<const ClanTags> tags) {
    const auto isTag = [](ClanTags tag) {
        // An enum can hold a number that has no enumerator, so each tag is looked up among the
        // declared ones.
        return std::ranges::any_of(DeclaredNames(tag), [&](const auto& named) { return named.first == tag; });
    };
    return std::ssize(tags) >= Clans::MIN_NUMBER_OF_TAGS && std::ssize(tags) <= Clans::MAX_NUMBER_OF_TAGS &&
           std::ranges::all_of(tags, isTag);
}

std::optional<int> ReadTrophyRequirement(std::string_view typed) {
    constexpr int mostForAnAnimal = 1000;
    const auto number = ParseNumber<int>(Utils::StringUtils::Trim(typed));
    if (!number) return {};
    // Out of range is corrected, not refused: -5 becomes 0, and with 20 animals 99999 becomes
    // 20000.
    return std::clamp(*number, 0, mostForAnAnimal * StoreConfiguration::GetNumberOfNonHiddenAnimals());
}

std::optional<JoinRefusal> FindJoinRefusal(const ClanDoor& clan, const ClanApplicant& player) {
    if (!player.HasUnlockedClans) return JoinRefusal::NotUnlocked;
    // Has to come before the next test, since a member of this clan may also be marked as being in
    // a clan.
    if (player.IsMember) return JoinRefusal::AlreadyMember;
    if (player.IsInAClan) return JoinRefusal::InAnotherClan;
    if (clan.IsOpen && player.Trophies < clan.TrophiesRequired) return JoinRefusal::TooFewTrophies;
    // Comes before the test for space, so without an invitation a closed clan that is full reports
    // Closed.
    if (!clan.IsOpen && !player.IsInvited) return JoinRefusal::Closed;
    if (clan.Members >= Clans::MaxClanMembers) return JoinRefusal::Full;
    return {};
}

}  // namespace Vantrell::Game
