// How types stand in JSON.
// Records are objects, vectors and arrays lists, OrderedMaps objects whose keys are texts, integers or enumerations.
// Enumerations are numbers, or names where they declare some beside their definition:
//   constexpr auto DeclaredNames(Category) { return std::array{std::pair{Category::Trap, "Trap"}}; }
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>

#include "foundation/json/fields.h"
#include "foundation/time/date_time.h"

namespace Vantrell {

// A type of another kind stands as a value of a type that JSON knows. From may throw what is wrong.
//   template <>
//   struct JsonForm<Fixed> {
//       static int64_t To(Fixed value) { return value.raw; }
//       static Fixed From(int64_t raw) { return Fixed::FromRaw(raw); }
//   };
template <class T>
struct JsonForm;

template <>
struct JsonForm<DateTime> {
    static std::string To(DateTime time) { return time.ToIso(); }
    static DateTime From(const std::string& text);
};

// The records that a pointer to a base may hold. An object is read as the first of them whose key it has.
//   template <>
//   inline constexpr auto JsonKinds<Event> = KindList(JsonKind<AnimalEvent>("animals"), JsonKind<Event>());
template <class Record>
struct JsonKind {
    constexpr explicit JsonKind(std::string_view key = {}) : key(key) {}
    constexpr void operator()(auto&& visit) const { visit(*this); }

    std::string_view key;  // none: every object
};
constexpr auto KindList(auto... kinds) {
    return [=](auto&& visit) { (kinds(visit), ...); };
}
template <class Base>
inline constexpr auto JsonKinds = JsonKind<Base>();

namespace Json {

template <class T>
concept HasForm = requires(const T& value) {
    JsonForm<T>::To(value);
};
template <class T>
concept IsMap = requires {
    typename T::mapped_type;
};
template <class T>
concept IsList = !std::is_same_v<T, std::string> && requires(T list) {
    list.push_back(*list.begin());
};
template <class T>
concept IsArray = requires {
    std::tuple_size<T>::value;
};
template <class T>
concept IsPointer = requires {
    typename T::element_type;
};
template <class T>
concept HasNames = requires(T value) {
    DeclaredNames(value);
};

}  // namespace Json

}  // namespace Vantrell
