#include "foundation/command_line.h"

#include <algorithm>

namespace Vantrell {

std::optional<std::string> CommandLine::Find(std::string_view name) {
    const auto option = std::ranges::find(_arguments, name);
    if (option == _arguments.end()) return {};
    if (option + 1 == _arguments.end() || option[1].starts_with("--")) {
        throw std::invalid_argument(Format("{0} needs a value", name));
    }
    std::string value = option[1];
    _arguments.erase(option, option + 2);
    return value;
}

const std::vector<std::string>& CommandLine::Words(size_t expected, std::string_view usage) const {
    const auto unknown =
        std::ranges::find_if(_arguments, [](const std::string& word) { return word.starts_with("--"); });
    if (unknown != _arguments.end()) {
        throw std::invalid_argument(Format("There is no option {0} here.\n{1}", *unknown, usage));
    }
    if (_arguments.size() != expected) throw std::invalid_argument(std::string(usage));
    return _arguments;
}

}  // namespace Vantrell
