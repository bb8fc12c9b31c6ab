// For the sources of components and data assets: how they name their members.
//   const ObjectType<Greeter> Greeter::Type{
//       "Greeter",
//       Required<&Greeter::_label>(),  // must be filled in wherever the component is used
//       Field<&Greeter::_seconds>(),
//       Operation<&Greeter::Greet>(),  // may be called by events in scene files
//       CheckedBy<&Greeter::Check>(),  // tells `viewer --check` what else is wrong with it
//   };
// A field may be whatever a record may have (json/forms.h), also records with Fields() of their own, and besides:
//   Ref<T>               "#id" of an object in the same file, "#id:Component" where the field alone doesn't tell which,
//                        "#id/inner" inside an included template; the name of a data asset or a template otherwise
//   AuthoredEvent<...>   a list of {"target", "operation", "argument"}
//   TermName, SoundTag   a text that has to name something (checked_name.h)
//   Vector2, Vector3     [x, y, z]
//   Quaternion           [x, y, z] in degrees
//   Color                "#RRGGBB" or "#RRGGBBAA"
// An operation takes nothing or one value: a flag, a number, an enumeration, a text, or a Ref or pointer to an object.
#pragma once

#include <bit>
#include <string>

#include "foundation/json/read_json.h"
#include "platform/objects/asset.h"
#include "platform/objects/authored_event.h"
#include "platform/objects/checked_name.h"
#include "platform/objects/scene_object.h"

namespace Vantrell {

// A field that must be in every file that uses the class, and not empty.
template <class Record, class Value>
struct RequiredField : KeyedField<Record, Value> {
    void operator()(auto&&) const = delete;  // in a record's FieldList it would have no effect: use CheckedBy
};

template <class Record, class Value>
constexpr RequiredField<Record, Value> Required(std::string_view key, Value Record::*member) {
    return {{key, member}};
}
template <auto member>
constexpr auto Required() {
    return Required(NameOfMember<member>(), member);
}

template <>
struct JsonForm<Vector2> {
    static std::array<float, 2> To(Vector2 value) { return {value.X, value.Y}; }
    static Vector2 From(std::array<float, 2> form) { return {form[0], form[1]}; }
};
template <>
struct JsonForm<Vector3> {
    static std::array<float, 3> To(Vector3 value) { return {value.X, value.Y, value.Z}; }
    static Vector3 From(std::array<float, 3> form) { return {form[0], form[1], form[2]}; }
};
template <>
struct JsonForm<Quaternion> {
    static Vector3 To(Quaternion value) { return value.ToEuler(); }
    static Quaternion From(Vector3 form) { return Quaternion::FromEuler(form); }
};

// The objects that a reference in a file may mean. While a file is read, the reader answers with those of the file.
struct ReferenceWish {
    bool takesAssets;
    bool takesObjects;
    const AnyObjectType* assetType;  // when the field knows it
    bool (*fits)(Referable& object);
};
Referable* FindReferred(std::string_view text, const ReferenceWish& wish);  // throws what is wrong

// Null unless T is a class of assets that has a type, or a Ref or pointer to one.
template <class T>
const AnyObjectType* AssetTypeOf() {
    if constexpr (requires(T & object) { ReferredBy(object); }) {
        return AssetTypeOf<std::remove_pointer_t<decltype(ReferredBy(std::declval<T>()))>>();
    } else if constexpr (std::is_base_of_v<Asset, T> && requires { T::Type.GetName(); }) {
        return &T::Type;
    } else {
        return nullptr;
    }
}

template <class T>
struct JsonForm<Ref<T>> {
    static std::string To(const Ref<T>&) { return {}; }  // fields are only read
    static Ref<T> From(const std::string& text) {
        if (text.empty()) return {};
        constexpr bool isAsset = std::is_base_of_v<Asset, T>;
        constexpr bool isObject =
            std::is_base_of_v<Component, T> || std::is_same_v<SceneObject, T> || std::is_same_v<Transform, T>;
        return As(FindReferred(
            text, {!isObject, !isAsset, AssetTypeOf<T>(), [](Referable& object) { return As(&object) != nullptr; }}));
    }

private:
    static T* As(Referable* object) { return dynamic_cast<T*>(object); }
};

template <>
struct JsonForm<AuthoredCall> {
    struct Form {
        std::string target, operation;
        RawJson argument;
        static constexpr auto Fields() {
            return FieldList(Field<&Form::target>(), Field<&Form::operation>(), Field<&Form::argument>());
        }
    };
    static Form To(const AuthoredCall&) { return {}; }
    static AuthoredCall From(const Form& form);
};

// The calls of an event, and the kind of value that the event passes on to those without an argument.
struct AuthoredCalls {
    std::vector<AuthoredCall> calls;
    ArgumentKind given;
};
template <>
struct JsonForm<AuthoredCalls> {
    static const std::vector<AuthoredCall>& To(const AuthoredCalls& form) { return form.calls; }
};
template <>
void Json::Read(const Node& node, AuthoredCalls& form);

template <class... Args>
struct JsonForm<AuthoredEvent<Args...>> {
    static AuthoredCalls To(const AuthoredEvent<Args...>& event) {
        constexpr ArgumentKind kinds[] = {KindOfArgument<std::remove_cvref_t<Args>>()..., ArgumentKind::None};
        return {event.GetAuthored(), kinds[0]};
    }
    static AuthoredEvent<Args...> From(AuthoredCalls form) { return AuthoredEvent<Args...>(std::move(form.calls)); }
};

// Which object stands for which in a copy.
class CopiedObjects {
public:
    virtual ~CopiedObjects() = default;
    virtual Referable* FindCopy(const Referable* original) const = 0;  // null for what was not copied
};

// Lets the references in a copied value lead to the copies.
template <class T>
void FollowCopies(T& value, const CopiedObjects& copies) {
    if constexpr (requires { typename T::Referred; }) {
        if (!value) return;
        if (Referable* copy = copies.FindCopy(dynamic_cast<const Referable*>(value.Get()))) {
            value = dynamic_cast<typename T::Referred*>(copy);
        }
    } else if constexpr (std::is_same_v<T, AuthoredCall>) {
        FollowCopies(value.Target, copies);
        if (auto* object = std::get_if<Ref<Referable>>(&value.Argument)) FollowCopies(*object, copies);
    } else if constexpr (requires { value.GetAuthored(); }) {
        for (AuthoredCall& call : value.GetAuthored()) FollowCopies(call, copies);
    } else if constexpr (IsRecord<T>) {
        ForEachField<T>([&](const auto& field) { FollowCopies(value.*field.member, copies); });
    } else if constexpr (Json::IsMap<T>) {
        for (auto&& [key, entry] : value) FollowCopies(entry, copies);
    } else if constexpr (Json::IsList<T> || Json::IsArray<T>) {
        if constexpr (!std::is_arithmetic_v<typename T::value_type>) {
            for (auto& element : value) FollowCopies(element, copies);
        }
    } else if constexpr (requires { value.has_value(); }) {
        if (value) FollowCopies(*value, copies);
    }
}

// What can be done with the fields of one type of value, whatever class they are in.
struct ValueOperations {
    using Place = char Referable::*;  // stands for a member of the field's own type
    void (*read)(const Json::Node& node, Referable& object, Place place);
    void (*copy)(const Referable& from, Referable& to, Place place, const CopiedObjects& copies);

    template <class Value>
    static const ValueOperations Of;
};

struct FieldEntry {
    std::string_view name;
    const ValueOperations* operations;
    ValueOperations::Place place;
    bool isRequired;

    void Read(const Json::Node& node, Referable& object) const { operations->read(node, object, place); }
};

template <class Value>
const ValueOperations ValueOperations::Of = {
    [](const Json::Node& node, Referable& object, Place place) {
        Json::Read(node, object.*reinterpret_cast<Value Referable::*>(place));
    },
    [](const Referable& from, Referable& to, Place place, const CopiedObjects& copies) {
        const auto member = reinterpret_cast<Value Referable::*>(place);
        to.*member = from.*member;
        FollowCopies(to.*member, copies);
    },
};

struct OperationEntry {
    using Method = std::array<uintptr_t, 2>;  // the bits of a pointer to a method of the operation's own type
    std::string_view name;
    Method method;
    ArgumentKind argument;
    void (*call)(Referable& object, Method method, const EventArgument& argument);
    bool (*fits)(Referable& argument) = nullptr;  // whether it takes this object
    NameCheck checkName = nullptr;                // where its argument is a CheckedName
    const AnyObjectType* assetType = nullptr;     // where it is an asset
};

// A rule of a class that no single field can hold. It runs only in the check of all files, when the whole file is read,
// and before any hook: the objects are there, but none is active.
//   void Greeter::Check(JsonMistakes& mistakes) const {
//       if (_seconds <= 0) mistakes.Add("_seconds", "it must be above 0");
//   }
struct CheckEntry {
    void (*run)(const Referable& object, JsonMistakes& mistakes);
};
template <auto method>
CheckEntry CheckedBy() {
    return []<class T>(void (T::*)(JsonMistakes&) const) {
        return CheckEntry{
            [](const Referable& object, JsonMistakes& mistakes) { (static_cast<const T&>(object).*method)(mistakes); }};
    }(method);
}

// For assets that aren't files of fields, such as pictures: makes the one of that name, or nothing.
struct LoadedBy {
    std::unique_ptr<Asset> (*load)(const std::string& name);
};

// What stands in the list of a type's members.
struct TypeMember {
    TypeMember(const char* name) : name(name) {}
    TypeMember(const AnyObjectType& base) : base(&base) {}
    template <class Record, class Value>
    TypeMember(const KeyedField<Record, Value>& field, bool isRequired)
        : field{field.key, &ValueOperations::Of<Value>,
                reinterpret_cast<ValueOperations::Place>(static_cast<Value Referable::*>(field.member)), isRequired} {}
    TypeMember(const OperationEntry& operation) : operation(operation) {}
    TypeMember(CheckEntry check) : check(check) {}
    TypeMember(LoadedBy loader) : loader(loader) {}

    const char* name = nullptr;
    const AnyObjectType* base = nullptr;
    FieldEntry field{};
    OperationEntry operation{};
    CheckEntry check{};
    LoadedBy loader{};
};

// Lets the compiler refuse what was copied from the list of another class.
template <class T>
struct MemberOf : TypeMember {
    using TypeMember::TypeMember;

    template <class Base>
    MemberOf(const ObjectType<Base>& base) : TypeMember(base) {
        static_assert(std::is_base_of_v<Base, T> && !std::is_same_v<Base, T>, "the class doesn't derive from this one");
    }
    template <class Record, class Value>
    MemberOf(const KeyedField<Record, Value>& field, bool isRequired = false) : TypeMember(field, isRequired) {
        static_assert(std::is_base_of_v<Record, T>, "this field belongs to another class");
    }
    template <class Record, class Value>
    MemberOf(const RequiredField<Record, Value>& field) : MemberOf(field, true) {}
};

template <class T, class Result>
OperationEntry Operation(std::string_view name, Result (T::*method)()) {
    using Own = Result (Referable::*)();
    return {name, std::bit_cast<OperationEntry::Method>(static_cast<Own>(method)), ArgumentKind::None,
            [](Referable& object, OperationEntry::Method method, const EventArgument&) {
                (object.*std::bit_cast<Own>(method))();
            }};
}
template <class T, class Result, class Argument>
OperationEntry Operation(std::string_view name, Result (T::*method)(Argument)) {
    using Own = Result (Referable::*)(Argument);
    using Value = std::remove_cvref_t<Argument>;
    return {name,
            std::bit_cast<OperationEntry::Method>(static_cast<Own>(method)),
            KindOfArgument<Value>(),
            [](Referable& object, OperationEntry::Method method, const EventArgument& argument) {
                (object.*std::bit_cast<Own>(method))(FromArgument<Value>(argument));
            },
            [](Referable& argument) {
                return KindOfArgument<Value>() == ArgumentKind::Object &&
                       FromArgument<Value>(Ref<Referable>(&argument)) != Value();
            },
            NameCheckOf<Value>,
            AssetTypeOf<Value>()};
}

template <auto method>
OperationEntry Operation() {
    return Operation(NameOfMember<method>(), method);
}

// The most frequent ones are compiled once.
extern template const ValueOperations ValueOperations::Of<bool>;
extern template const ValueOperations ValueOperations::Of<int>;
extern template const ValueOperations ValueOperations::Of<float>;
extern template const ValueOperations ValueOperations::Of<std::string>;
extern template const ValueOperations ValueOperations::Of<Vector2>;
extern template const ValueOperations ValueOperations::Of<Vector3>;
extern template const ValueOperations ValueOperations::Of<Color>;
extern template const ValueOperations ValueOperations::Of<Ref<SceneObject>>;
extern template const ValueOperations ValueOperations::Of<AuthoredEvent<>>;

}  // namespace Vantrell
