// Texts with numbered placeholders: Format("{0} of {1,5:F2}", name, value).
// {index[,width][:specifier]}; the width counts UTF-16 units, a negative one fills on the right; {{ and }} stand for
// single braces. The language of the machine never plays a part: numbers always look as in en-US.
#pragma once

#include <concepts>
#include <cstdint>
#include <exception>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>

namespace Vantrell {

// A placeholder without a value, or braces that don't pair.
class FormatError : public std::runtime_error {
    using runtime_error::runtime_error;
};

// Specifiers: none (the shortest text that reads back as the same number); D and X (whole numbers only), F, N and P
// with a number of digits; or a pattern such as "#,0.0#", where 0 is always a digit, # only where the number needs one,
// and a comma parts the thousands. Rounds the number's exact value, halves away from zero. Throws FormatError.
std::string FormatNumber(int64_t number, std::string_view specifier = {});
std::string FormatNumber(uint64_t number, std::string_view specifier = {});
std::string FormatNumber(double number, std::string_view specifier = {});
std::string FormatNumber(float number, std::string_view specifier = {});

// The text form of a value. A type of our own gives its text with a member ToString(), or ToString(specifier) where it
// has several forms. An enumeration that declares names (json/forms.h) shows them, without a specifier. Something
// absent (a null pointer, an empty optional) has the empty text.
template <class T>
std::string ToText(const T& value, std::string_view specifier = {}) {
    if constexpr (std::same_as<T, bool>) {
        return value ? "True" : "False";
    } else if constexpr (std::same_as<T, char>) {
        return std::string(1, value);
    } else if constexpr (std::signed_integral<T>) {
        // Hexadecimal digits show the bits of the type's own width.
        if (specifier.starts_with('X')) return FormatNumber(uint64_t{std::make_unsigned_t<T>(value)}, specifier);
        return FormatNumber(static_cast<int64_t>(value), specifier);
    } else if constexpr (std::unsigned_integral<T>) {
        return FormatNumber(static_cast<uint64_t>(value), specifier);
    } else if constexpr (std::floating_point<T>) {
        return FormatNumber(value, specifier);
    } else if constexpr (requires { value.ToString(specifier); }) {
        return value.ToString(specifier);
    } else if constexpr (requires { value.ToString(); }) {
        return value.ToString();
    } else if constexpr (std::is_enum_v<T>) {
        if constexpr (requires { DeclaredNames(value); }) {
            for (const auto& [member, name] : DeclaredNames(value)) {
                if (member == value && specifier.empty()) return std::string(name);
            }
        }
        return ToText(static_cast<std::underlying_type_t<T>>(value), specifier);
    } else if constexpr (std::convertible_to<const T&, std::string_view>) {
        if constexpr (std::is_pointer_v<T>) {
            if (value == nullptr) return {};
        }
        return std::string(std::string_view(value));
    } else if constexpr (std::derived_from<T, std::exception>) {
        return value.what();
    } else {
        static_assert(
            requires { value ? ToText(*value, specifier) : std::string(); }, "this type has no text form");
        return value ? ToText(*value, specifier) : std::string();
    }
}

// One value on its way into a text. Refers to the value, so it must not outlive the call.
class FormatArgument {
public:
    template <class T>
    explicit FormatArgument(const T& value)
        : _value(&value), _toText([](const void* value, std::string_view specifier) {
              return ToText(*static_cast<const T*>(value), specifier);
          }) {}

    std::string Text(std::string_view specifier) const { return _toText(_value, specifier); }

private:
    const void* _value;
    std::string (*_toText)(const void*, std::string_view);
};

std::string FormatWith(std::string_view format, std::span<const FormatArgument> arguments);

// Throws FormatError.
template <class... Args>
std::string Format(std::string_view format, const Args&... args) {
    if constexpr (sizeof...(args) == 0) {
        return FormatWith(format, {});
    } else {
        const FormatArgument arguments[] = {FormatArgument(args)...};
        return FormatWith(format, arguments);
    }
}

}  // namespace Vantrell
