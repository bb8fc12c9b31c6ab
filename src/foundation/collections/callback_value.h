// A value that announces when it is set, also when it is set to what it was.
// To change several values as one, set each without notifying and then announce all of them:
//   _entity.Set(entity, false);
//   _context.Set(context, false);
//   CallbackValue<>::NotifyChanged({&_entity, &_context});
#pragma once

#include <initializer_list>
#include <string>
#include <utility>

#include "foundation/event.h"
#include "foundation/format.h"

namespace Vantrell::Utils {

// CallbackValue<> is any observable value, whatever its type.
template <class T = void>
class CallbackValue;

template <>
class CallbackValue<void> {
public:
    virtual ~CallbackValue() = default;

    virtual void NotifyChanged() = 0;

    // Null pointers are skipped.
    static void NotifyChanged(std::initializer_list<CallbackValue*> values) {
        for (CallbackValue* value : values) {
            if (value) value->NotifyChanged();
        }
    }
};

template <class T>
class CallbackValue : public CallbackValue<> {
public:
    CallbackValue() = default;
    explicit CallbackValue(T value) : _value(std::move(value)) {}

    const T& Value() const { return _value; }
    operator const T&() const { return _value; }

    void Set(T value, bool notify = true) {
        _value = std::move(value);
        if (notify) NotifyChanged();
    }

    void NotifyChanged() override { OnValueChangedEvent.Raise(_value); }

    std::string ToString() const {
        if constexpr (requires {
                          *_value;
                          !_value;
                      }) {
            if (!_value) return "< NULL >";
        }
        return ToText(_value);
    }

    Event<T> OnValueChangedEvent;

private:
    T _value{};
};

}  // namespace Vantrell::Utils
