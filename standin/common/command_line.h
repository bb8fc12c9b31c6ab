// The arguments of a program: options such as "--speed 10" and "--hashes", in any order, and plain words.
// Ask for all options first; what is left are the words. Mistakes throw std::invalid_argument.
#pragma once

#include <algorithm>
#include <stdexcept>
#include <string>
#include <vector>

#include "foundation/format.h"
#include "foundation/text/numbers.h"

namespace Vantrell::StandIn {

// Both bounds are allowed: from 1 to 10 takes 1 and 10, while 11 gets the same exception as text
// that is no number.
template <class Number>
Number ParseNumber(std::string_view name, std::string_view text, Number lowest, Number highest) {
    const auto number = Vantrell::ParseNumber<Number>(text);
    if (number && *number >= lowest && *number <= highest) return *number;
    throw std::invalid_argument(Format("{0}: a number from {1} to {2} was expected", name, lowest, highest));
}

class CommandLine {
public:
    CommandLine(int argc, char** argv) : _arguments(argv + 1, argv + argc) {}

    bool Flag(std::string_view name) { return std::erase(_arguments, name) > 0; }

    // Takes the option and its value out: "--speed 10 a" gives "10" and leaves "a". Only the first
    // occurrence goes; a second one stays among the words.
    std::string Text(std::string_view name, std::string_view otherwise) {
        const auto option = std::ranges::find(_arguments, name);
        if (option == _arguments.end()) return std::string(otherwise);
        if (option + 1 == _arguments.end()) throw std::invalid_argument(Format("{0} needs a value", name));
        std::string value = option[1];
        _arguments.erase(option, option + 2);
        return value;
    }

    template <class Value>
    Value Number(std::string_view name, Value otherwise, Value lowest, Value highest) {
        const std::string text = Text(name, "");
        // The text is empty when the option is absent or its value is empty. The default is
        // returned as it is, without a check of its range.
        return text.empty() ? otherwise : ParseNumber(name, text, lowest, highest);
    }

    // An option that nobody has asked for is still here and counts as a word. The reference shows
    // what is left, so later calls of Flag, Text or Number can change it.
    const std::vector<std::string>& Words(size_t expected, std::string_view usage) const {
        if (_arguments.size() != expected) throw std::invalid_argument(std::string(usage));
        return _arguments;
    }

private:
    std::vector<std::string> _arguments;
};

}  // namespace Vantrell::StandIn
