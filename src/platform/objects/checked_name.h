// A text that names something outside of its file, such as a term. In code it is a string like any other; as a field or
// as the argument of an operation, the check of all files looks up what it names. An empty one names nothing.
//   void CheckHatName(const std::string& name);  // throws what is wrong
//   using HatName = CheckedName<CheckHatName>;
#pragma once

#include <string>

#include "foundation/json/forms.h"

namespace Vantrell {

using NameCheck = void (*)(const std::string& name);

template <NameCheck check>
struct CheckedName : std::string {
    using std::string::string;
    CheckedName() = default;
    CheckedName(std::string name) : std::string(std::move(name)) {}
};

template <class Value>
inline constexpr NameCheck NameCheckOf = nullptr;
template <NameCheck check>
inline constexpr NameCheck NameCheckOf<CheckedName<check>> = check;

// Does nothing while the game runs.
void RunNameCheck(NameCheck check, const std::string& name);

template <NameCheck check>
struct JsonForm<CheckedName<check>> {
    static std::string To(const CheckedName<check>& name) { return name; }
    static CheckedName<check> From(std::string name) {
        RunNameCheck(check, name);
        return name;
    }
};

}  // namespace Vantrell
