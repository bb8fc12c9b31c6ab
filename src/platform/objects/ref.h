// References that are safe to keep. Objects of a scene, their components and data assets vanish while others still hold
// them; a Ref to what has vanished reads as empty.
//   Ref<TextLabel> _title;
//   if (_title) _title->SetTerm(term);
// A Ref works like a pointer and turns into one. Such a plain pointer is good until the end of the frame.
// Main thread only.
#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <stdexcept>
#include <type_traits>
#include <utility>

namespace Vantrell {

// What a Ref can hold: SceneObject, Transform, Component and Asset.
class Referable {
public:
    Referable();
    Referable(const Referable&) = delete;
    Referable& operator=(const Referable&) = delete;
    virtual ~Referable();

    // Never given twice, unlike the address.
    int64_t GetInstanceId() const { return _instanceId; }

protected:
    // From now on every Ref to this reads as empty.
    void Vanish();

private:
    friend class AnyRef;
    struct Marker {
        bool isOver = false;
        int holders = 1;  // the object itself and each Ref
    };
    int64_t _instanceId;
    mutable Marker* _marker = nullptr;  // made with the first Ref
    bool _hasVanished = false;
};

class EmptyRefError : public std::logic_error {
public:
    EmptyRefError() : std::logic_error("A reference was used that is empty or whose object has vanished.") {}
};

// What all Refs share.
class AnyRef {
public:
    AnyRef() = default;
    explicit AnyRef(const Referable* object);
    AnyRef(const AnyRef& other) : _marker(other._marker) {
        if (_marker) ++_marker->holders;
    }
    AnyRef(AnyRef&& other) noexcept : _marker(std::exchange(other._marker, nullptr)) {}
    AnyRef& operator=(AnyRef other) noexcept {
        std::swap(_marker, other._marker);
        return *this;
    }
    ~AnyRef() {
        if (_marker && --_marker->holders == 0) delete _marker;
    }

protected:
    bool IsAlive() const { return _marker && !_marker->isOver; }

private:
    Referable::Marker* _marker = nullptr;
};

// T may be an interface too. It needs to be a complete type only where the Ref is filled or followed.
template <class T>
class Ref : public AnyRef {
public:
    using Referred = T;

    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : AnyRef(Find(object)), _object(object) {}
    template <class Derived>
    requires(!std::same_as<Derived, T> && std::convertible_to<Derived*, T*>) Ref(const Ref<Derived>& other)
        : Ref(static_cast<T*>(other.Get())) {}

    T* Get() const { return IsAlive() ? _object : nullptr; }
    operator T*() const { return Get(); }
    T& operator*() const { return *operator->(); }
    T* operator->() const {
        if (!IsAlive()) throw EmptyRefError();
        return _object;
    }

private:
    static const Referable* Find(T* object) {
        if constexpr (std::is_convertible_v<T*, const Referable*>) {
            return object;
        } else {
            return dynamic_cast<const Referable*>(object);
        }
    }

    T* _object = nullptr;
};

}  // namespace Vantrell
