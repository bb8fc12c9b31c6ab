// What a class is called in its source, for messages to people.
#pragma once

#include <cstdlib>
#include <cxxabi.h>
#include <memory>
#include <string>
#include <typeinfo>

namespace Vantrell {

inline std::string NameOfClass(const std::type_info& type) {
    const std::unique_ptr<char, decltype(&std::free)> readable(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), &std::free);
    return readable ? readable.get() : type.name();
}

}  // namespace Vantrell
