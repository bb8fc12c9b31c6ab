// A snapshot names its fields once, with their widths on the wire. Copying, comparing, both encodings, their sizes and
// the search for the first difference follow from that list, in snapshot.cpp.
//   struct LifeState {
//       int LifeEnd = 0;
//       bool Died = false;
//       bool DiedThisFrame = false;  // not in the list: belongs to its frame, is neither compared nor sent
//       static constexpr auto Fields() {
//           return FieldList(Frame("LifeEnd", &LifeState::LifeEnd), Flag("Died", &LifeState::Died));
//       }
//   };
// The server writes and reads the same bits, so order and widths never change.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/bit_stream.h"
#include "engine/vectors.h"
#include "foundation/json/fields.h"

namespace Vantrell::Qelm {

using NOX::Fixed;
using NOX::NOXBitStream;
using NOX::Vector2D;
using NOX::operator""_raw;

// A list inside a snapshot. It has room for the usual few from the start, so that a race allocates nothing for it.
struct IntList : std::vector<int> {
    IntList() { reserve(8); }
    IntList(std::initializer_list<int> values) : std::vector<int>(values) {}
};

enum class Wire { Unsigned, Signed, Flag, Vector, Window, List, Part };

template <Wire Form, class State, class Value>
struct WireField : KeyedField<State, Value> {
    static constexpr Wire form = Form;
    constexpr WireField(std::string_view key, Value State::*member, int bits = 0, int header = 0)
        : KeyedField<State, Value>(key, member), bits(bits), header(header) {}
    constexpr void operator()(auto&& visit) const { visit(*this); }

    int bits;
    int header;
};

template <class State>
constexpr auto Unsigned(std::string_view name, int State::*member, int bits) {
    return WireField<Wire::Unsigned, State, int>(name, member, bits);
}
template <class State>
constexpr auto Signed(std::string_view name, int State::*member, int bits) {
    return WireField<Wire::Signed, State, int>(name, member, bits);
}
// Frame numbers and entity ids take 13 bits: a race ends before frame 8191.
template <class State>
constexpr auto Frame(std::string_view name, int State::*member) {
    return Unsigned(name, member, 13);
}
template <class State>
constexpr auto Id(std::string_view name, int State::*member) {
    return Unsigned(name, member, 13);
}
template <class State>
constexpr auto Flag(std::string_view name, bool State::*member) {
    return WireField<Wire::Flag, State, bool>(name, member);
}
// The low 32 bits of each coordinate.
template <class State>
constexpr auto Vector(std::string_view name, Vector2D State::*member, int bits) {
    return WireField<Wire::Vector, State, Vector2D>(name, member, bits);
}
// Two plain frame numbers, of which only the low 12 bits travel; see LiftWindow.
template <class State>
constexpr auto Window(std::string_view name, Vector2D State::*member) {
    return WireField<Wire::Window, State, Vector2D>(name, member, 12);
}
template <class State>
constexpr auto List(std::string_view name, IntList State::*member, int header, int bits) {
    return WireField<Wire::List, State, IntList>(name, member, bits, header);
}
template <class State, class Value>
constexpr auto Part(std::string_view name, Value State::*member) {
    return WireField<Wire::Part, State, Value>(name, member);
}

// Of two snapshots, or of two parts.
template <class State>
bool FieldsEqual(const State& a, const State& b) {
    bool equal = true;
    ForEachField<State>([&]<class F>(const F& field) {
        if (!equal) return;
        const auto& left = a.*field.member;
        const auto& right = b.*field.member;
        if constexpr (F::form == Wire::Part) {
            equal = FieldsEqual(left, right);
        } else {
            equal = left == right;
        }
    });
    return equal;
}

constexpr int WindowFrame(Fixed frame) { return static_cast<int>(frame.raw & 4095); }
// What a received window meant. The prediction holds when it agrees in the bits that travel; otherwise the window began
// at the latest frame up to currentFrame that does.
Vector2D LiftWindow(Vector2D received, Vector2D predicted, int currentFrame);

}  // namespace Vantrell::Qelm
