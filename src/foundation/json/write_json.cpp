/*
 * Members are written first and taken back if their text turns out to be needless, so one function
 * for each type serves every Omit. Differences are sought in the parsed JSON of both records, by
 * descending into the first unequal pair until the two have no more parts to compare.
 */
#include "foundation/json/write_json.h"

#include <cmath>

#include "foundation/format.h"
#include "foundation/json/document.h"

namespace Vantrell {

std::string IndentJson(std::string_view json) {
    return Json::ToJson(Json::ParseDocument(json, "the text to indent"), 2);
}

namespace Json {

namespace {

std::string Difference(const Node& a, const Node& b, const std::string& path) {
    if (a.is_structured() && a.type() == b.type() && a.size() == b.size()) {
        for (auto x = a.begin(), y = b.begin(); x != a.end(); ++x, ++y) {
            // Objects of one size can still differ in their keys or the order of them. Then there
            // is no common field to descend into, and both are told whole.
            if (a.is_object() && x.key() != y.key()) break;
            if (*x == *y) continue;
            if (a.is_array()) return Difference(*x, *y, Format("{0}[{1}]", path, x - a.begin()));
            return Difference(*x, *y, path.empty() ? x.key() : Format("{0}.{1}", path, x.key()));
        }
    }
    return Format("{0}: {1}, {2}", path, ToJson(a), ToJson(b));
}

}  // namespace

void WriteMembers(std::string& out, std::span<const WrittenMember> members, Omit omit) {
    out += '{';
    for (const WrittenMember& member : members) {
        const size_t start = out.size();
        WriteKey(out, member.key);
        const size_t written = out.size();
        member.write(out, member.value, member.constructed, omit);

        std::string needless;
        if (omit == Omit::Absent) needless = "null";
        if (omit == Omit::Defaults && !member.isCollection) {
            member.write(needless, member.constructed, member.constructed, omit);
        }
        // With Defaults, a 3 whose constructed value is 3 gives "3" both times, and the cut at
        // start takes the comma and the key along. With Nothing, needless stays empty, so only a
        // member that wrote no text goes.
        if (out.compare(written, out.npos, needless) == 0) out.resize(start);
    }
    out += '}';
}

void WriteKey(std::string& out, std::string_view key) {
    // Needs an object already opened in out, since back() of an empty string is undefined.
    if (out.back() != '{') out += ',';
    WriteText(out, key);
    out += ':';
}

void WriteText(std::string& out, std::string_view text) { out += ToJson(text); }

void WriteNumber(std::string& out, double number) { out += std::isfinite(number) ? ToText(number) : "null"; }

void WriteNumber(std::string& out, float number) { out += std::isfinite(number) ? ToText(number) : "null"; }

std::string FirstDifference(std::string_view a, std::string_view b) {
    const Node first = ParseDocument(a, "the first record"), second = ParseDocument(b, "the second record");
    return first == second ? std::string() : Difference(first, second, {});
}

}  // namespace Json

}  // namespace Vantrell
