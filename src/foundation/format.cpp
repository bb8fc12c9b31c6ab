#include "foundation/format.h"

#include <charconv>

namespace Vantrell {

namespace {

template <class Number, class... Options>
std::string Written(Number number, Options... options) {
    char text[512];
    auto [end, error] = std::to_chars(std::begin(text), std::end(text), number, options...);
    return error == std::errc() ? std::string(text, end) : std::string();
}

// Reads a decimal number from the front of the text and takes it off.
int TakeNumber(std::string_view& text) {
    int number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc()) throw FormatError("a placeholder lacks a number");
    text.remove_prefix(end - text.data());
    return number;
}

// The text of the placeholder whose inside this is, such as "0,5:F2".
std::string Filled(std::string_view inside, std::span<const FormatArgument> arguments) {
    const int index = TakeNumber(inside);
    if (index < 0 || index >= std::ssize(arguments)) throw FormatError("a placeholder has no value");

    int width = 0;
    if (inside.starts_with(',')) {
        inside.remove_prefix(1);
        width = TakeNumber(inside);
    }
    if (!inside.empty() && inside.front() != ':') throw FormatError("a placeholder can't be read");
    if (!inside.empty()) inside.remove_prefix(1);

    std::string text = arguments[index].Text(inside);
    const size_t wanted = std::abs(width);
    if (text.size() < wanted) text.insert(width > 0 ? 0 : text.size(), wanted - text.size(), ' ');
    return text;
}

}  // namespace

std::string FormatNumber(int64_t number, std::string_view) { return Written(number); }
std::string FormatNumber(uint64_t number, std::string_view) { return Written(number); }
std::string FormatNumber(double number, std::string_view) { return Written(number); }
std::string FormatNumber(float number, std::string_view) { return Written(number); }

std::string FormatWith(std::string_view format, std::span<const FormatArgument> arguments) {
    std::string result;
    while (!format.empty()) {
        const char c = format.front();
        if (c != '{' && c != '}') {
            const size_t length = std::min(format.find_first_of("{}"), format.size());
            result += format.substr(0, length);
            format.remove_prefix(length);
        } else if (format.size() > 1 && format[1] == c) {
            result += c;
            format.remove_prefix(2);
        } else {
            const size_t close = format.find('}');
            if (c == '}' || close == format.npos) throw FormatError("a brace stands alone");
            result += Filled(format.substr(1, close - 1), arguments);
            format.remove_prefix(close + 1);
        }
    }
    return result;
}

}  // namespace Vantrell
