// An event whose listeners are set in scene files as well as by code. In a file it is a list of calls:
//   "OnPointerUpCallback": [{"target": "#dialogue", "operation": "Accept"},
//                           {"target": "#hint", "operation": "SetActive", "argument": false}]
// The target is an object, one of its components or a data asset; an object stands for its first component that has the
// operation. A call without an argument passes on what the event itself gives.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "foundation/event.h"
#include "platform/objects/ref.h"

namespace Vantrell {

enum class ArgumentKind : uint8_t { None, Flag, Integer, Number, Text, Object };
// Holds the value of the kind with the same place in the list.
using EventArgument = std::variant<std::monostate, bool, int64_t, double, std::string, Ref<Referable>>;

struct OperationEntry;

struct AuthoredCall {
    Ref<Referable> Target;
    const OperationEntry* Operation = nullptr;
    EventArgument Argument;  // nothing: what the event gives

    void Run(const EventArgument& given) const;
};

template <class Value>
constexpr ArgumentKind KindOfArgument() {
    if constexpr (std::is_same_v<Value, bool>)
        return ArgumentKind::Flag;
    else if constexpr (std::is_integral_v<Value> || std::is_enum_v<Value>)
        return ArgumentKind::Integer;
    else if constexpr (std::is_floating_point_v<Value>)
        return ArgumentKind::Number;
    else if constexpr (std::is_constructible_v<Value, std::string>)
        return ArgumentKind::Text;
    else
        return ArgumentKind::Object;
}

template <class Value>
EventArgument ToArgument(const Value& value) {
    constexpr ArgumentKind kind = KindOfArgument<Value>();
    if constexpr (kind == ArgumentKind::Flag)
        return value;
    else if constexpr (kind == ArgumentKind::Integer)
        return static_cast<int64_t>(value);
    else if constexpr (kind == ArgumentKind::Number)
        return static_cast<double>(value);
    else if constexpr (kind == ArgumentKind::Text)
        return std::string(value);
    else if constexpr (std::is_convertible_v<Value, Referable*>)
        return Ref<Referable>(value);
    else
        return {};
}

// A neutral value when the argument is of another kind.
template <class Value>
Value FromArgument(const EventArgument& argument) {
    constexpr ArgumentKind kind = KindOfArgument<Value>();
    const auto* held = std::get_if<static_cast<size_t>(kind)>(&argument);
    if (!held) return Value();
    if constexpr (kind == ArgumentKind::Object) {
        return dynamic_cast<std::remove_pointer_t<decltype(ReferredBy(std::declval<Value>()))>*>(held->Get());
    } else {
        return static_cast<Value>(*held);
    }
}
template <class T>
T* ReferredBy(T* object);
template <class T>
T* ReferredBy(const Ref<T>& object);

template <class... Args>
class AuthoredEvent {
public:
    using Handler = Vantrell::Handler<Args...>;

    AuthoredEvent() = default;
    explicit AuthoredEvent(std::vector<AuthoredCall> calls) : _authored(std::move(calls)) {}
    // A copy has the authored calls only.
    AuthoredEvent(const AuthoredEvent& other) : _authored(other._authored) {}
    AuthoredEvent& operator=(const AuthoredEvent& other) {
        _authored = other._authored;
        return *this;
    }

    void Add(Handler handler) { Added().Add(std::move(handler)); }
    template <auto Method, class Object>
    void Add(Object* object) {
        Added().template Add<Method>(object);
    }
    void Remove(const Handler& handler) { Added().Remove(handler); }
    template <auto Method, class Object>
    void Remove(Object* object) {
        Added().template Remove<Method>(object);
    }
    // The handler runs for as long as the subscription is kept.
    [[nodiscard]] Subscription Subscribe(Handler handler) { return Added().Subscribe(std::move(handler)); }
    // Authored ones as well.
    void RemoveAll() {
        _authored.clear();
        _added.reset();
    }

    // The authored calls first, in their order. The event may be changed or destroyed meanwhile.
    void Raise(Args... args) const {
        const auto added = _added;
        if (!_authored.empty()) {
            EventArgument given;
            if constexpr (sizeof...(Args) > 0) given = FirstArgument(args...);
            for (const auto calls = _authored; const AuthoredCall& call : calls) call.Run(given);
        }
        if (added) added->Raise(args...);
    }

    const std::vector<AuthoredCall>& GetAuthored() const { return _authored; }
    std::vector<AuthoredCall>& GetAuthored() { return _authored; }

private:
    static EventArgument FirstArgument(const auto& first, const auto&...) { return ToArgument(first); }
    Event<Args...>& Added() {
        if (!_added) _added = std::make_shared<Event<Args...>>();
        return *_added;
    }

    std::vector<AuthoredCall> _authored;
    std::shared_ptr<Event<Args...>> _added;
};

}  // namespace Vantrell
