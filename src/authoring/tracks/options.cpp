/*
 * Reads the options of a word and keeps count of which were asked for. The constructor splits the
 * text into keys and values; each question takes its option out of _unread. What is left when the
 * object has been built was known to nobody, and RefuseUnknown throws for it, so it must be called
 * last.
 */
#include "authoring/tracks/options.h"

#include <cmath>
#include <sstream>
#include <stdexcept>

#include "foundation/format.h"
#include "foundation/text/numbers.h"

namespace Vantrell::Authoring {

namespace {

// Also keeps what Count turns into an int within its range.
constexpr double largestNumber = 100000;

// An empty text has no parts, and a comma at the very end adds none: "1," is one part, "1,,2" are
// three.
std::vector<std::string> SplitAtCommas(std::string_view text) {
    std::vector<std::string> parts;
    std::istringstream stream{std::string(text)};
    for (std::string part; std::getline(stream, part, ',');) parts.push_back(part);
    return parts;
}

double ReadNumber(std::string_view text) {
    const auto number = ParseNumber<double>(text);
    if (!number || std::abs(*number) > largestNumber) throw std::runtime_error(Format("'{0}' is no number", text));
    return *number;
}

}  // namespace

std::vector<double> ReadNumbers(std::string_view text) {
    std::vector<double> numbers;
    for (const std::string& part : SplitAtCommas(text)) numbers.push_back(ReadNumber(part));
    return numbers;
}

Options::Options(std::string_view text) {
    std::istringstream stream{std::string(text)};
    for (std::string option; stream >> option;) {
        const size_t equals = option.find('=');
        // Without an equals sign this is the whole word, and the value stays empty. With several,
        // the first one divides.
        const std::string key = option.substr(0, equals);
        if (!_unread.emplace(key, equals == option.npos ? "" : option.substr(equals + 1)).second) {
            throw std::runtime_error(Format("{0} is given twice", key));
        }
    }
}

bool Options::Flag(std::string_view key) {
    // Must be asked before Text, which takes the option out.
    const bool isGiven = _unread.contains(key);
    if (const std::string value = Text(key); !value.empty()) Refuse(key, value);
    return isGiven;
}

std::string Options::Text(std::string_view key, std::string_view otherwise) {
    const auto option = _unread.find(key);
    // An option can be read once. A second question for the same key gets the default.
    return option == _unread.end() ? std::string(otherwise) : std::move(_unread.extract(option).mapped());
}

std::vector<std::string> Options::Texts(std::string_view key) { return SplitAtCommas(Text(key)); }

double Options::Number(std::string_view key, double otherwise) {
    // The default isn't checked against largestNumber, only what was written.
    return _unread.contains(key) ? ReadNumber(Text(key)) : otherwise;
}

int Options::Count(std::string_view key, int otherwise) {
    const double count = Number(key, otherwise);
    // Refuses -1 and 2.5, but takes 3.0.
    if (count < 0 || count != std::floor(count)) Refuse(key, ToText(count));
    return static_cast<int>(count);
}

void Options::RefuseUnknown() const {
    // Names one unknown option only, the first in the order of the alphabet.
    if (!_unread.empty()) throw std::runtime_error(Format("there is no option {0}", _unread.begin()->first));
}

void Options::Refuse(std::string_view key, std::string_view value) {
    throw std::runtime_error(Format("{0} can't be '{1}'", key, value));
}

}  // namespace Vantrell::Authoring
