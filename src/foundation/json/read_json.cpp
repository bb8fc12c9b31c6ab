/*
 * Checks the nodes of a parsed JSON text and hands them to type-erased read functions that fill
 * the caller's values. ReadDocument starts at the root; ReadMembers, ReadElements and ReadEntries
 * go one level down and run each child through ReadWithin. By default the first failure ends the
 * reading, and the path to it is put together while the exception travels outwards. Two
 * thread-local settings change that: a JsonMistakes object takes over the steps, and
 * SkipUnknownNames lets unknown names pass.
 */
#include "foundation/json/read_json.h"

#include <algorithm>
#include <cmath>

#include "foundation/format.h"
#include "foundation/json/document.h"
#include "foundation/json/skip_unknown_names.h"
#include "foundation/text/misspelling.h"

namespace Vantrell {

namespace {

using Json::Node;

// A value that can't be read, with the way that leads to it.
struct Misfit {
    // Grows at the front, such as ".items[3].force"; ReadDocument drops the leading point.
    std::string path;
    std::string problem;
};

std::string StepTo(std::string_view key) { return Format(".{0}", key); }
std::string StepTo(size_t index) { return Format("[{0}]", index); }

// A type of its own, so that ReadWithin can tell it from failures that must not be skipped.
class UnknownName : public std::runtime_error {
    using runtime_error::runtime_error;
};

// Null unless a JsonMistakes lives on this thread.
thread_local JsonMistakes* collecting = nullptr;
thread_local bool skipsUnknownNames = false;

std::string_view NameOf(std::string_view key) { return key; }
std::string NameOf(size_t index) { return Format("[{0}]", index); }

// Calls read(arguments...); a failure in there names the step.
void ReadWithin(const auto& step, auto read, const auto&... arguments) {
    // The collector handles failures then; the clauses below, and with them skipsUnknownNames,
    // play no part.
    if (collecting) return collecting->ReadWithin(NameOf(step), [&] { read(arguments...); });
    try {
        read(arguments...);
    } catch (const UnknownName& name) {
        // When skipped, just this step ends early and its siblings are still read. Otherwise it
        // becomes a Misfit, so the steps further out can't swallow it. The clause must stand
        // before the one for std::exception, which would catch it too.
        if (!skipsUnknownNames) throw Misfit{StepTo(step), name.what()};
    } catch (Misfit& misfit) {
        // The inner step is there already: "[3]" becomes ".items[3]".
        misfit.path.insert(0, StepTo(step));
        throw;
    } catch (const std::exception& exception) {
        throw Misfit{StepTo(step), exception.what()};
    }
}

// The text is made before the call even if all is well, so costly ones are built behind a check of
// their own.
void Expect(bool isThere, std::string_view what) {
    if (!isThere) throw std::runtime_error(Format("{0} was expected", what));
}

}  // namespace

// Keeps the former setting for the destructor, so these objects can be nested as long as they end
// in reverse order on the same thread.
SkipUnknownNames::SkipUnknownNames() : _before(std::exchange(skipsUnknownNames, true)) {}
SkipUnknownNames::~SkipUnknownNames() { skipsUnknownNames = _before; }

JsonMistakes::JsonMistakes() : _before(std::exchange(collecting, this)) {}
JsonMistakes::~JsonMistakes() { collecting = _before; }
JsonMistakes* JsonMistakes::OfThisThread() { return collecting; }

void JsonMistakes::Add(std::string_view step, const std::string& problem) {
    // Runs inside the step, so that _path is read while ReadWithin has it open.
    ReadWithin(step, [&] { Found.push_back({_path, problem}); });
}

std::string RawJson::ToString() const {
    const Node node = Json::ParseDocument(json, "a raw value");
    // The text is parsed just to learn its kind; anything but a text or null is returned exactly
    // as it was stored.
    return node.is_string() || node.is_null() ? Json::ReadText(node) : json;
}

DateTime JsonForm<DateTime>::From(const std::string& text) {
    const auto time = DateTime::Parse(text);
    Expect(time.has_value(), "a date");
    return *time;
}

namespace Json {

bool IsNull(const Node& node) { return node.is_null(); }

bool IsText(const Node& node) { return node.is_string(); }

bool HasKey(const Node& node, std::string_view key) {
    // A kind without a key fits every value, even one that isn't an object.
    if (key.empty()) return true;
    if (!node.is_object()) return false;
    return std::ranges::any_of(node.get_ref<const Node::object_t&>(),
                               [&](const auto& member) { return EqualInAnyCase(member.first, key); });
}

bool EqualInAnyCase(std::string_view a, std::string_view b) {
    // Folds ASCII letters alone; the bytes of other letters must be the same.
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? c + ('a' - 'A') : c; };
    return std::ranges::equal(a, b, {}, lower, lower);
}

bool ReadBool(const Node& node) {
    Expect(node.is_boolean(), "true or false");
    return node.get<bool>();
}

uint64_t ReadInteger(const Node& node, IntegerRange range) {
    Expect(node.is_number(), "a number");
    // The parser stores whole numbers from zero up as unsigned and negative ones as signed, so one
    // bound is enough for each. With -128 to 127, 200 fails at the highest and -200 at the lowest,
    // while 5.0 is no whole number and fails as well.
    const bool fits = node.is_number_unsigned() ? node.get<uint64_t>() <= range.highest
                                                : node.is_number_integer() && node.get<int64_t>() >= range.lowest;
    if (!fits) Expect(false, Format("a whole number from {0} to {1}", range.lowest, range.highest));
    // A negative number wraps round here: -1 comes out as the highest uint64_t, and a cast to the
    // signed type brings it back.
    return node.get<uint64_t>();
}

uint64_t ReadInteger(std::string_view text, IntegerRange range) {
    // With exceptions off, a text that isn't JSON gives a discarded node, which then fails as not
    // being a number.
    return ReadInteger(Node::parse(text, nullptr, false), range);
}

double ReadNumber(const Node& node, double highest) {
    Expect(node.is_number(), "a number");
    const double number = node.get<double>();
    // Bounds both signs, so a number too large for a narrower type is refused before it is
    // converted.
    Expect(std::abs(number) <= highest, "a smaller number");
    return number;
}

std::string ReadText(const Node& node) {
    if (node.is_null()) return {};
    Expect(node.is_string(), "a text");
    return node.get<std::string>();
}

std::string ReadRaw(const Node& node) { return ToJson(node); }

void RejectUnknownName(std::string_view text, std::span<const std::string> names) {
    constexpr size_t mostListed = 12;
    // A number is let through, as enumerations may stand as numbers too.
    if (Node::parse(text, nullptr, false).is_number()) return;
    std::string some;
    for (const std::string& name : names.first(std::min(names.size(), mostListed))) {
        some += (some.empty() ? "" : ", ") + name;
    }
    if (names.size() > mostListed) some += Format(" and {0} more", names.size() - mostListed);
    // The type decides what follows: this one can be skipped by ReadWithin. While mistakes are
    // collected, an ordinary error is thrown, with the nearest name if there is one and else the
    // list.
    if (!collecting) throw UnknownName(Format("one of the names {0} was expected", some));
    const std::string nearest = DidYouMean(text, names);
    throw std::runtime_error(
        Format("the name \"{0}\" is unknown{1}", text, nearest.empty() ? "; there are " + some : nearest));
}

void ReadMembers(const Node& node, std::span<const Member> members) {
    Expect(node.is_object(), "an object");
    // Goes by the keys in the text, so a member whose key is missing keeps the value it had.
    for (const auto& [key, value] : node.get_ref<const Node::object_t&>()) {
        // The exact key goes first, so that members differing only in case stay apart.
        auto member = std::ranges::find(members, key, &Member::key);
        if (member == members.end()) {
            const auto isNamed = [&key = key](const Member& member) { return EqualInAnyCase(member.key, key); };
            member = std::ranges::find_if(members, isNamed);
        }
        if (member != members.end()) {
            ReadWithin(key, member->read, value, member->value);
        } else if (collecting) {
            std::vector<std::string> keys;
            for (const Member& known : members) keys.emplace_back(known.key);
            // Without a collector an unknown field is passed over silently.
            collecting->Add(key, "this field is unknown" + DidYouMean(key, keys));
        }
    }
}

void ReadElements(const Node& node, void* list, void (*read)(const Node& element, size_t index, void* list)) {
    // Null leaves the list as it is, without an error.
    if (node.is_null()) return;
    Expect(node.is_array(), "a list");
    for (size_t i = 0; i < node.size(); ++i) ReadWithin(i, read, node[i], i, list);
}

void ReadEntries(const Node& node, void* map, void (*read)(const Node& value, std::string_view key, void* map)) {
    if (node.is_null()) return;
    Expect(node.is_object(), "an object");
    for (const auto& [key, value] : node.get_ref<const Node::object_t&>()) ReadWithin(key, read, value, key, map);
}

void ReadDocument(std::string_view json, std::string_view source, void* value, void (*read)(const Node&, void* value)) {
    // Outside the try, since its errors name the source already and would name it twice.
    const Node node = ParseDocument(json, source);
    try {
        read(node, value);
    } catch (const Misfit& misfit) {
        const std::string_view path = misfit.path;
        // The bool counts as 0 or 1 characters: ".a[2]" becomes "a[2]", while "[0].b" stays whole.
        throw JsonError(Format("{0}: {1}: {2}", source, path.substr(path.starts_with('.')), misfit.problem));
    } catch (const std::exception& exception) {
        // Reached when the root itself doesn't fit, so there is no path to show.
        throw JsonError(Format("{0}: {1}", source, exception));
    }
}

}  // namespace Json

}  // namespace Vantrell
