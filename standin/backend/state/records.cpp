/*
 * Small rules for the kept records: which hashes lapse, who leads, where the calendar resumes, and
 * ids that rise with time.
 */
#include "standin/backend/state/records.h"

#include <charconv>

#include "foundation/services/chance.h"
#include "foundation/text/unicode.h"
#include "foundation/time/clock.h"
#include "standin/common/secrets.h"

namespace Vantrell::Game::Backend {

void SecretHashes::Add(std::string_view secret) { AddHash(StandIn::HashSecret(secret)); }

void SecretHashes::AddHash(const std::string& hash) {
    constexpr size_t kept = 8;
    // A hash added again moves to the end and counts as the newest.
    std::erase(*this, hash);
    if (size() >= kept) erase(begin());
    push_back(hash);
}

bool SecretHashes::Holds(std::string_view hash) const {
    return std::ranges::any_of(*this, [&](const std::string& held) { return StandIn::IsSameHash(held, hash); });
}

// Needs a member, since on an empty map this would dereference the end.
const std::string& Clan::LeaderId() const {
    return std::ranges::max_element(Members, {}, [](const auto& member) { return member.second; })->first;
}

int GoOnFrom(int current, int& latest, int now) {
    // From 10 with now 7, latest becomes 10. A caller that then stands at 7 gets 7 for now 8, but
    // 10 for now 10.
    if (now < current) latest = std::max(latest, current);
    return now < latest ? current : std::max(current, latest);
}

std::string NewObjectId(std::string_view before) {
    constexpr size_t timeDigits = 8;
    const std::string_view digits = before.substr(0, timeDigits);
    int64_t secondBefore = 0;
    std::from_chars(digits.data(), digits.data() + digits.size(), secondBefore, 16);
    // After an id of second 100, a clock at 98 gives 101.
    const int64_t second = std::max(UnixNow() / 1000, secondBefore + 1);
    const int high = Current<Chance>().Next(INT32_MAX), low = Current<Chance>().Next(INT32_MAX);
    return ToLowerAscii(Format("{0:X8}{1:X8}{2:X8}", second, high, low));
}

}  // namespace Vantrell::Game::Backend
