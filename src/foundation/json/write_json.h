// Writes records as JSON, in the order of their fields. What it writes, read_json.h reads.
// Letters that are no UTF-8 are replaced; a float that is no number becomes null.
#pragma once

#include <array>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

#include "foundation/json/forms.h"

namespace Vantrell {

// What needn't stand in the JSON of a record.
enum class Omit {
    Nothing,
    Absent,    // optionals and pointers that hold nothing
    Defaults,  // what a reader has anyway. Lists and maps are written even so.
};

template <class T>
std::string WriteJson(const T& value, Omit omit = Omit::Nothing);

// The same JSON with a line for each value. Throws JsonError.
std::string IndentJson(std::string_view json);

// The first field in which two records differ, with both values, such as "JumpConfig.Force: 3, 4"; empty when there is
// none.
template <class T>
std::string FirstDifference(const T& a, const T& b);

// What needs no template is in write_json.cpp, so that the many files that write records compile quickly.
namespace Json {

// "constructed" is what a reader has before it reads; the two together tell what can be left out.
struct WrittenMember {
    std::string_view key;
    const void* value;
    const void* constructed;
    void (*write)(std::string& out, const void* value, const void* constructed, Omit omit);
    bool isCollection;
};

void WriteMembers(std::string& out, std::span<const WrittenMember> members, Omit omit);
void WriteKey(std::string& out, std::string_view key);
void WriteText(std::string& out, std::string_view text);
void WriteNumber(std::string& out, double number);
void WriteNumber(std::string& out, float number);
std::string FirstDifference(std::string_view a, std::string_view b);

template <class T>
void WriteValue(std::string& out, const T& value, const T& constructed, Omit omit);

template <class T>
void WriteAny(std::string& out, const void* value, const void* constructed, Omit omit) {
    WriteValue(out, *static_cast<const T*>(value), *static_cast<const T*>(constructed), omit);
}

// A value that a reader constructs itself. A type that can't be constructed so is never read, and has no defaults.
template <class T>
void WriteNew(std::string& out, const T& value, Omit omit) {
    if constexpr (std::is_default_constructible_v<T>) {
        static const T constructed{};
        WriteValue(out, value, constructed, omit);
    } else {
        WriteValue(out, value, value, omit == Omit::Defaults ? Omit::Absent : omit);
    }
}

template <class Key>
std::string KeyText(const Key& key) {
    if constexpr (HasNames<Key>) {
        for (const auto& [value, name] : DeclaredNames(key)) {
            if (key == value) return name;
        }
    }
    if constexpr (std::is_enum_v<Key>) {
        return std::to_string(static_cast<std::underlying_type_t<Key>>(key));
    } else if constexpr (std::is_integral_v<Key>) {
        return std::to_string(key);
    } else {
        return key;
    }
}

template <class Base>
void WriteKind(std::string& out, const Base& object, Omit omit) {
    bool isWritten = false;
    JsonKinds<Base>([&]<class Record>(const JsonKind<Record>&) {
        const auto* record = isWritten ? nullptr : dynamic_cast<const Record*>(&object);
        if (record) WriteNew(out, *record, omit);
        isWritten |= record != nullptr;
    });
    if (!isWritten) throw std::logic_error("JsonKinds lacks the type of an object that is written");
}

template <class T>
void WriteValue(std::string& out, const T& value, const T& constructed, Omit omit) {
    if constexpr (HasForm<T>) {
        WriteValue(out, JsonForm<T>::To(value), JsonForm<T>::To(constructed), omit);
    } else if constexpr (std::is_same_v<T, RawJson>) {
        out += value.json;
    } else if constexpr (std::is_same_v<T, std::string>) {
        WriteText(out, value);
    } else if constexpr (std::is_same_v<T, bool>) {
        out += value ? "true" : "false";
    } else if constexpr (std::is_enum_v<T>) {
        out += std::to_string(static_cast<std::underlying_type_t<T>>(value));
    } else if constexpr (std::is_integral_v<T>) {
        out += std::to_string(value);
    } else if constexpr (std::is_floating_point_v<T>) {
        WriteNumber(out, value);
    } else if constexpr (IsRecord<T>) {
        std::array<WrittenMember, CountOfFields<T>> members;
        auto member = members.begin();
        ForEachField<T>([&]<class Owner, class Value>(const KeyedField<Owner, Value>& field) {
            *member++ = {field.key, &(value.*field.member), &(constructed.*field.member), WriteAny<Value>,
                         IsMap<Value> || IsList<Value>};
        });
        WriteMembers(out, members, omit);
    } else if constexpr (IsMap<T>) {
        out += '{';
        for (const auto& [key, entry] : value) {
            WriteKey(out, KeyText(key));
            WriteNew(out, entry, omit);
        }
        out += '}';
    } else if constexpr (IsList<T> || IsArray<T>) {
        out += '[';
        for (const typename T::value_type& element : value) {
            if (out.back() != '[') out += ',';
            WriteNew(out, element, omit);
        }
        out += ']';
    } else if (!value) {
        out += "null";
    } else if constexpr (IsPointer<T>) {
        WriteKind(out, *value, omit);
    } else {
        WriteNew(out, *value, omit);
    }
}

}  // namespace Json

template <class T>
std::string WriteJson(const T& value, Omit omit) {
    std::string json;
    Json::WriteNew(json, value, omit);
    return json;
}

template <class T>
std::string FirstDifference(const T& a, const T& b) {
    return Json::FirstDifference(WriteJson(a), WriteJson(b));
}

}  // namespace Vantrell
