// The texts of numbers, lists and maps, as labels and logs show them. Every value has its text from ToText (format.h).
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "foundation/collections/given.h"
#include "foundation/format.h"

namespace Vantrell::Utils::Extensions {

struct OwnText {
    template <class T>
    std::string operator()(const T& value) const {
        return ToText(value);
    }
};

// The elements' texts with the separator between them. An absent list is an empty one.
template <class List, class FormatFunction = OwnText>
std::string ToSv(const List& list, std::string_view separator, FormatFunction formatFunction = {}) {
    const auto* given = Given(list);
    if (!given) return {};
    std::string text;
    bool isFirst = true;
    for (const auto& element : *given) {
        if (!isFirst) text += separator;
        text += std::invoke(formatFunction, element);
        isFirst = false;
    }
    return text;
}

template <class List, class FormatFunction = OwnText>
std::string ToCsv(const List& list, FormatFunction formatFunction = {}) {
    return ToSv(list, ",", formatFunction);
}

template <class List, class FormatFunction = OwnText>
std::string ToSpacedCsv(const List& list, FormatFunction formatFunction = {}) {
    return ToSv(list, ", ", formatFunction);
}

// Each entry of a map reads "{ key: value } ", with a blank behind it.
template <class Map>
std::string AsString(const Map& dictionary) {
    return ToSv(dictionary, "",
                [](const auto& entry) { return Vantrell::Format("{{ {0}: {1} }} ", entry.first, entry.second); });
}

// The text is the value here, not the format.
inline std::string Format(std::string_view str, std::string_view formatString) {
    return Vantrell::Format(formatString, str);
}

inline std::string FormatToDecimalPlaces(float value, int decimalPlaces) {
    return FormatNumber(value, Vantrell::Format("F{0}", decimalPlaces));
}

}  // namespace Vantrell::Utils::Extensions

namespace Vantrell::Utils::StringUtils {

// At most one decimal, and always a point: 2.0, .5
inline std::string FloatStringWith1Decimal(float number) {
    const std::string text = FormatNumber(number, "#.#");
    return text.find('.') == text.npos ? text + ".0" : text;
}

}  // namespace Vantrell::Utils::StringUtils
