// The arguments of a program: options such as "--speed 10" and "--hashes", in any order, and plain words.
// Ask for all options first; what is left are the words. Mistakes throw std::invalid_argument.
#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/format.h"
#include "foundation/text/numbers.h"

namespace Vantrell {

template <class Number>
Number ParseNumber(std::string_view name, std::string_view text, Number lowest, Number highest) {
    const auto number = ParseNumber<Number>(text);
    if (number && *number >= lowest && *number <= highest) return *number;
    throw std::invalid_argument(Format("{0}: a number from {1} to {2} was expected", name, lowest, highest));
}

class CommandLine {
public:
    CommandLine(int count, char** arguments) : _arguments(arguments + 1, arguments + count) {}
    explicit CommandLine(std::vector<std::string> arguments) : _arguments(std::move(arguments)) {}

    bool Flag(std::string_view name) { return std::erase(_arguments, name) > 0; }

    // Of an option that may come several times, the next one that wasn't asked for yet.
    std::optional<std::string> Find(std::string_view name);

    std::string Text(std::string_view name, std::string_view otherwise = "") {
        return Find(name).value_or(std::string(otherwise));
    }

    template <class Value>
    Value Number(std::string_view name, Value otherwise, Value lowest, Value highest) {
        const auto text = Find(name);
        return text ? ParseNumber(name, *text, lowest, highest) : otherwise;
    }

    // The usage is told when there are more or fewer, or an option that nobody has asked for.
    const std::vector<std::string>& Words(size_t expected, std::string_view usage) const;

private:
    std::vector<std::string> _arguments;
};

}  // namespace Vantrell
