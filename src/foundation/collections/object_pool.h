// Objects that are used again instead of built anew.
// A waiting object belongs to the pool, one handed out to whoever holds it; so none can be handed out twice.
// Once the pool holds as many as are needed at a time, taking and releasing allocate nothing. One thread only.
#pragma once

#include <concepts>
#include <memory>
#include <typeindex>
#include <unordered_map>
#include <utility>
#include <vector>

namespace Vantrell::Utils::Pooling {

class IPoolable {
public:
    virtual ~IPoolable() = default;
    virtual void OnRelease() {}  // goes into the pool: lets go of what must not be kept meanwhile
    virtual void OnReset() {}    // comes out of the pool: becomes as if freshly built
};

template <class T>
struct BuildNew {
    std::unique_ptr<T> operator()() const { return std::make_unique<T>(); }
};

class ObjectPoolCs {
public:
    // The object of exactly this type that was released last, or else a new one.
    template <std::derived_from<IPoolable> T, class Constructor = BuildNew<T>>
    static std::unique_ptr<T> Get(Constructor constructor = {}) {
        if (auto pooled = TryGet<T>()) return pooled;
        return constructor();
    }

    // Null when none is waiting.
    template <std::derived_from<IPoolable> T>
    static std::unique_ptr<T> TryGet() {
        Stack& stack = _pool[typeid(T)];
        if (stack.empty()) return nullptr;
        std::unique_ptr<T> object(static_cast<T*>(stack.back().release()));
        stack.pop_back();
        object->OnReset();
        return object;
    }

    // Adds new objects ahead of their use.
    template <std::derived_from<IPoolable> T, class Constructor = BuildNew<T>>
    static void Pool(int count, Constructor constructor = {}) {
        Stack& stack = _pool[typeid(T)];
        for (int i = 0; i < count; ++i) stack.push_back(std::unique_ptr<T>(constructor()));
    }

    // Files the object under its real type, whatever type the caller knows it by.
    static void Release(std::unique_ptr<IPoolable> object) {
        if (!object) return;
        object->OnRelease();
        const IPoolable& released = *object;
        _pool[typeid(released)].push_back(std::move(object));
    }

private:
    using Stack = std::vector<std::unique_ptr<IPoolable>>;

    static inline std::unordered_map<std::type_index, Stack> _pool;
};

}  // namespace Vantrell::Utils::Pooling
