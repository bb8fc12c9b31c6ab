// Reads records from JSON. fields.h says how a record names its fields, forms.h what other types look like.
// Keys match in any letter case; an absent key leaves what the record's constructor gave; unknown keys are passed over.
// Null stands for an absent optional or pointer, an empty text, list or map, and a record as constructed.
// A number that doesn't fit its field is an error.
#pragma once

#include <array>
#include <limits>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <span>
#include <stdexcept>
#include <utility>
#include <vector>

#include "foundation/json/forms.h"

namespace Vantrell {

// Names the source and the field, or the line of a broken text:
//   avatars.json: 1000.JumpConfig.Force: a number was expected
class JsonError : public std::runtime_error {
    using runtime_error::runtime_error;
};

// While it lives, this thread's reading goes on after each mistake and lists it here; unknown keys are mistakes as
// well. It is for the files that we write ourselves: only these problems may quote a value that was read.
class JsonMistakes {
public:
    struct Mistake {
        std::string path;  // such as "Target.Steps[2].Delay"
        std::string problem;
    };

    JsonMistakes();
    ~JsonMistakes();
    JsonMistakes(const JsonMistakes&) = delete;
    JsonMistakes& operator=(const JsonMistakes&) = delete;

    // Reads one value; its mistakes are listed with this step in their path.
    void ReadWithin(std::string_view step, auto read) {
        const size_t length = _path.size();
        if (length > 0 && !step.empty() && !step.starts_with('[')) _path += '.';
        _path += step;
        try {
            read();
        } catch (const std::exception& exception) {
            Found.push_back({_path, exception.what()});
        }
        _path.resize(length);
    }

    void Add(std::string_view step, const std::string& problem);  // the step may be empty

    static JsonMistakes* OfThisThread();  // null when nobody collects them

    std::vector<Mistake> Found;

private:
    std::string _path;
    JsonMistakes* _before;
};

// The source is what errors name: a file or a peer. Throws JsonError.
template <class T>
T ReadJson(std::string_view json, std::string_view source);

// What needs no template is in read_json.cpp, so that the many files that read records compile quickly.
namespace Json {

using Node = nlohmann::ordered_json;

struct IntegerRange {
    int64_t lowest;
    uint64_t highest;
};
template <class T>
inline constexpr IntegerRange RangeOf{std::numeric_limits<T>::min(), std::numeric_limits<T>::max()};

struct Member {
    std::string_view key;
    void* value;
    void (*read)(const Node& node, void* value);
};

bool IsNull(const Node& node);
bool IsText(const Node& node);
bool HasKey(const Node& node, std::string_view key);
bool EqualInAnyCase(std::string_view a, std::string_view b);

bool ReadBool(const Node& node);
uint64_t ReadInteger(const Node& node, IntegerRange range);
uint64_t ReadInteger(std::string_view text, IntegerRange range);
double ReadNumber(const Node& node, double highest);
std::string ReadText(const Node& node);
std::string ReadRaw(const Node& node);
void ReadMembers(const Node& node, std::span<const Member> members);
void ReadElements(const Node& node, void* list, void (*read)(const Node& element, size_t index, void* list));
void ReadEntries(const Node& node, void* map, void (*read)(const Node& value, std::string_view key, void* map));
void ReadDocument(std::string_view json, std::string_view source, void* value, void (*read)(const Node&, void* value));

// Throws unless the text, which is none of an enumeration's names, is a number.
void RejectUnknownName(std::string_view text, std::span<const std::string> names);

template <class T>
void Read(const Node& node, T& value);

template <class T>
T ReadNew(const Node& node) {
    T value{};
    Read(node, value);
    return value;
}

template <class Enum>
Enum ReadEnum(std::string_view text) {
    if constexpr (HasNames<Enum>) {
        for (const auto& [value, name] : DeclaredNames(Enum())) {
            if (EqualInAnyCase(text, name)) return value;
        }
        std::vector<std::string> names;
        for (const auto& declared : DeclaredNames(Enum())) names.emplace_back(declared.second);
        RejectUnknownName(text, names);
    }
    return static_cast<Enum>(ReadInteger(text, RangeOf<std::underlying_type_t<Enum>>));
}

template <class Key>
Key ReadKey(std::string_view text) {
    if constexpr (std::is_enum_v<Key>) {
        return ReadEnum<Key>(text);
    } else if constexpr (std::is_integral_v<Key>) {
        return static_cast<Key>(ReadInteger(text, RangeOf<Key>));
    } else {
        return Key(text);
    }
}

template <class T>
void ReadMember(const Node& node, void* value) {
    if constexpr (IsRecord<T>) {
        if (IsNull(node)) return;
    }
    Read(node, *static_cast<T*>(value));
}

template <IsRecord T>
void ReadRecord(const Node& node, T& record) {
    std::array<Member, CountOfFields<T>> members;
    auto member = members.begin();
    ForEachField<T>([&]<class Owner, class Value>(const KeyedField<Owner, Value>& field) {
        *member++ = {field.key, &(record.*field.member), ReadMember<Value>};
    });
    ReadMembers(node, members);
}

template <class Base>
std::unique_ptr<Base> ReadKind(const Node& node) {
    std::unique_ptr<Base> result;
    JsonKinds<Base>([&]<class Record>(const JsonKind<Record>& kind) {
        if (result || !HasKey(node, kind.key)) return;
        auto record = std::make_unique<Record>();
        Read(node, *record);
        result = std::move(record);
    });
    if (!result) throw std::runtime_error("this kind of object is unknown");
    return result;
}

template <class T>
void Read(const Node& node, T& value) {
    if constexpr (HasForm<T>) {
        auto form = JsonForm<T>::To(value);
        Read(node, form);
        value = JsonForm<T>::From(std::move(form));
    } else if constexpr (std::is_same_v<T, RawJson>) {
        value.json = ReadRaw(node);
    } else if constexpr (std::is_same_v<T, std::string>) {
        value = ReadText(node);
    } else if constexpr (std::is_same_v<T, bool>) {
        value = ReadBool(node);
    } else if constexpr (std::is_enum_v<T>) {
        value = IsText(node) ? ReadEnum<T>(ReadText(node))
                             : static_cast<T>(ReadInteger(node, RangeOf<std::underlying_type_t<T>>));
    } else if constexpr (std::is_integral_v<T>) {
        value = static_cast<T>(ReadInteger(node, RangeOf<T>));
    } else if constexpr (std::is_floating_point_v<T>) {
        value = static_cast<T>(ReadNumber(node, std::numeric_limits<T>::max()));
    } else if constexpr (IsRecord<T>) {
        ReadRecord(node, value);
    } else if constexpr (IsMap<T>) {
        value.clear();
        ReadEntries(node, &value, [](const Node& entry, std::string_view key, void* map) {
            (*static_cast<T*>(map))[ReadKey<typename T::key_type>(key)] = ReadNew<typename T::mapped_type>(entry);
        });
    } else if constexpr (IsList<T>) {
        value.clear();
        ReadElements(node, &value, [](const Node& element, size_t, void* list) {
            static_cast<T*>(list)->push_back(ReadNew<typename T::value_type>(element));
        });
    } else if constexpr (IsArray<T>) {
        ReadElements(node, &value, [](const Node& element, size_t index, void* array) {
            if (index >= std::tuple_size_v<T>) throw std::runtime_error("the list is too long");
            (*static_cast<T*>(array))[index] = ReadNew<typename T::value_type>(element);
        });
    } else if (IsNull(node)) {
        value.reset();
    } else if constexpr (IsPointer<T>) {
        value = ReadKind<std::remove_const_t<typename T::element_type>>(node);
    } else {
        value = ReadNew<typename T::value_type>(node);
    }
}

}  // namespace Json

template <class T>
T ReadJson(std::string_view json, std::string_view source) {
    T value{};
    Json::ReadDocument(json, source, &value,
                       [](const Json::Node& node, void* value) { Json::Read(node, *static_cast<T*>(value)); });
    return value;
}

}  // namespace Vantrell
