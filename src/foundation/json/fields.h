// A record names its fields once, with their keys in JSON; reading, writing and comparing work on that list.
//   struct JumpConfig {
//       Fixed Force = 0;
//       Fixed SpeedPenalty = 0;
//       static constexpr auto Fields() {
//           return FieldList(Field<&JumpConfig::Force>(), Field("penalty", &JumpConfig::SpeedPenalty));
//       }
//   };
// A field without a key of its own goes by its member's name, so renaming that member changes the files.
// A derived record adds to the fields of its base: FieldList(Base::Fields(), Field(...)).
#pragma once

#include <string>
#include <string_view>

namespace Vantrell {

template <class Record, class Value>
struct KeyedField {
    constexpr KeyedField(std::string_view key, Value Record::*member) : key(key), member(member) {}
    constexpr void operator()(auto&& visit) const { visit(*this); }

    std::string_view key;
    Value Record::*member;
};

// Both compilers end the name of this function with "&Record::Member]".
template <auto member>
consteval auto NameOfMember() {
    const std::string_view function = __PRETTY_FUNCTION__;
    const size_t start = function.rfind("::") + 2;
    return function.substr(start, function.size() - 1 - start);
}

template <class Record, class Value>
constexpr auto Field(std::string_view key, Value Record::*member) {
    return KeyedField(key, member);
}
template <auto member>
constexpr auto Field() {
    return KeyedField(NameOfMember<member>(), member);
}

// A std::tuple would serve as well, but hundreds of records would take minutes to compile.
constexpr auto FieldList(auto... fields) {
    return [=](auto&& visit) { (fields(visit), ...); };
}

template <class T>
concept IsRecord = requires {
    T::Fields();
};

// Calls visit(field) for each field in order; its value is record.*field.member.
template <IsRecord Record>
constexpr void ForEachField(auto&& visit) {
    Record::Fields()(visit);
}

template <IsRecord Record>
inline constexpr size_t CountOfFields = [] {
    size_t count = 0;
    ForEachField<Record>([&](const auto&) { ++count; });
    return count;
}();

// A field whose shape is open: any JSON value, kept as its text. ReadJson makes something of it.
struct RawJson {
    std::string json = "null";

    bool operator==(const RawJson&) const = default;
    std::string ToString() const;  // a text without its quotes, nothing for null, else the JSON
};

}  // namespace Vantrell
