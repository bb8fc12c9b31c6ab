// How the helpers take what may be absent: a list or map comes as itself or by pointer, and a null pointer stands for
// none; a function is absent when it is an empty std::function.
#pragma once

#include <functional>
#include <type_traits>

namespace Vantrell::Utils::Extensions {

template <class T>
T* Given(T& receiver) {
    return &receiver;
}

template <class T>
T* Given(T* receiver) {
    return receiver;
}

template <class Function>
bool IsGiven(const Function& function) {
    if constexpr (std::is_pointer_v<Function> || requires { function.operator bool(); }) {
        return static_cast<bool>(function);
    } else {
        return true;
    }
}

}  // namespace Vantrell::Utils::Extensions
