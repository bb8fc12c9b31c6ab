/*
 * Cuts a link into pairs of key and value, and gives them out as text, as numbers or as JSON.
 * Parsing drops a malformed pair and goes on with the next, so it yields contents for every link,
 * perhaps empty ones.
 */
#include "model/account/link_contents.h"

#include <algorithm>

#include "foundation/json/write_json.h"
#include "foundation/log.h"
#include "foundation/text/numbers.h"

namespace Vantrell::Game {

namespace {

bool IsKeyOfLink(std::string_view key) {
    const auto fits = [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' || c == '.';
    };
    return !key.empty() && key[0] != '.' && std::ranges::all_of(key, fits);
}

}  // namespace

LinkContents LinkContents::ParseQueryString(std::string_view link) {
    // Without a '#' find gives npos, and substr then keeps the whole link.
    link = link.substr(0, link.find('#'));
    LinkContents contents;
    // Each round runs from one separator to the next, and text before the first is skipped. From
    // "x?a=1&b=&a=2" only a=1 remains: b has no value, and emplace leaves the first a in place.
    for (size_t start = link.find_first_of("?&"), end; start != link.npos; start = end) {
        end = link.find_first_of("?&", start + 1);
        const std::string_view pair = link.substr(0, end).substr(start + 1);
        const size_t sign = pair.find('=');
        // Only the first '=' divides, so "a=b=c" gives a the value "b=c".
        if (sign == pair.npos || sign + 1 == pair.size() || !IsKeyOfLink(pair.substr(0, sign))) continue;
        contents._parameters.emplace(std::string(pair.substr(0, sign)), std::string(pair.substr(sign + 1)));
    }
    return contents;
}

std::optional<std::string> LinkContents::GetText(std::string_view key) const {
    const auto found = _parameters.find(key);
    return found == _parameters.end() ? std::nullopt : std::optional(found->second);
}

std::optional<int> LinkContents::GetNumber(std::string_view key) const {
    const std::optional<std::string> text = GetText(key);
    if (!text) return {};
    const auto number = ParseNumber<int>(*text);
    // The message names the key but not its value, which may be private.
    if (!number) Core::Log::Loggers::System.Warn("The {0} of a link is no number", key);
    return number;
}

std::string LinkContents::ToString() const {
    // Erasing from a copy keeps the code available to GetText.
    auto harmless = _parameters;
    harmless.erase(RecoveryCode);
    return WriteJson(harmless);
}

}  // namespace Vantrell::Game
