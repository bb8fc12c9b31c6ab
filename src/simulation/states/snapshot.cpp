// Each operation reads like the encoding that the server knows.
#include "simulation/states/snapshot.h"

#include <algorithm>
#include <cstdlib>

#include "foundation/log.h"
#include "simulation/states/player_state.h"
#include "simulation/states/powerup_states.h"

namespace Vantrell::Qelm {

namespace {

// Drops what lies above the lowest 32 bits of the raw value. A raw -1 becomes 0xFFFFFFFF and then
// the int -1, so the sign survives as long as the value fits an int.
constexpr int Low32(Fixed value) { return static_cast<int>(static_cast<uint32_t>(value.raw)); }
// The way back from Low32. It starts from an int, so negative numbers stay negative.
constexpr Fixed FromLow32(int value) { return Fixed::FromRaw(value); }

// Widens to 64 bits before subtracting: 2000000000 minus -2000000000 is 4000000000, which would
// overflow an int.
bool DifferenceFits(int value, int reference, int bits) {
    return std::abs(int64_t{value} - reference) <= NOXBitStream::MaxNumberForBits(bits);
}

// Has to agree with what WriteIntList puts out: the number of entries with its header, then a
// fixed width for each. Three ids of 13 bits add 39 bits to the count; an empty list costs only
// the count.
int CountBits(const IntList& list, const auto& field) {
    return NOXBitStream::GetBitsRequiredForIntWithHeader(static_cast<int>(list.size()), field.header, false) +
           static_cast<int>(list.size()) * field.bits;
}

// Copies just the members named in Fields() and goes into parts one by one, so members that are
// not sent keep their values in the target, also inside parts. Become is the one that takes
// everything.
template <class State>
void CopyFields(const State& from, State& to) {
    // The field comes in with its own type F, so its form is known while compiling. The if
    // constexpr is needed because a branch for one form would not compile for the members of
    // another.
    ForEachField<State>([&]<class F>(const F& field) {
        if constexpr (F::form == Wire::Part) {
            CopyFields(from.*field.member, to.*field.member);
        } else {
            to.*field.member = from.*field.member;
        }
    });
}

// Writes the values one after the other without names or markers. DecodeFields has to read the
// same forms and widths in the same order; one wrong width shifts everything behind it.
template <class State>
void EncodeFields(const State& state, NOXBitStream& stream) {
    ForEachField<State>([&]<class F>(const F& field) {
        const auto& value = state.*field.member;
        if constexpr (F::form == Wire::Unsigned || F::form == Wire::Signed) {
            stream.WriteIntFixedBits(value, field.bits, F::form == Wire::Signed);
        } else if constexpr (F::form == Wire::Flag) {
            stream.WriteBit(value);
        } else if constexpr (F::form == Wire::Vector) {
            // Components can be negative, so they are written with a sign, unlike the window
            // frames below.
            stream.WriteIntFixedBits(Low32(value.X), field.bits, true);
            stream.WriteIntFixedBits(Low32(value.Y), field.bits, true);
        } else if constexpr (F::form == Wire::Window) {
            stream.WriteIntFixedBits(WindowFrame(value.X), field.bits, false);
            stream.WriteIntFixedBits(WindowFrame(value.Y), field.bits, false);
        } else if constexpr (F::form == Wire::List) {
            stream.WriteIntList(value, field.header, field.bits, false);
        } else {
            // A part is written without a bit in front, since the full encoding has nothing to
            // compare it with.
            EncodeFields(value, stream);
        }
    });
}

// Counts what EncodeFields would write, without a stream. Both have to change together, or the
// number no longer matches the data.
template <class State>
int BitsOfFields(const State& state) {
    int bits = 0;
    ForEachField<State>([&]<class F>(const F& field) {
        if constexpr (F::form == Wire::Unsigned) {
            bits += field.bits;
        } else if constexpr (F::form == Wire::Signed) {
            bits += field.bits + 1;
        } else if constexpr (F::form == Wire::Flag) {
            bits += 1;
        } else if constexpr (F::form == Wire::Vector) {
            // The added bit is the sign of each component: a field of 26 bits takes 2 * 27 = 54.
            bits += 2 * (field.bits + 1);
        } else if constexpr (F::form == Wire::Window) {
            bits += 2 * field.bits;
        } else if constexpr (F::form == Wire::List) {
            bits += CountBits(state.*field.member, field);
        } else {
            bits += BitsOfFields(state.*field.member);
        }
    });
    return bits;
}

// Overwrites the listed fields in place and leaves the others alone. Control windows are not
// complete after this; CompleteReceived lifts them.
template <class State>
void DecodeFields(State& state, NOXBitStream& stream) {
    ForEachField<State>([&]<class F>(const F& field) {
        auto& value = state.*field.member;
        if constexpr (F::form == Wire::Unsigned || F::form == Wire::Signed) {
            value = stream.ReadIntFixedBits(field.bits, F::form == Wire::Signed);
        } else if constexpr (F::form == Wire::Flag) {
            value = stream.ReadBit();
        } else if constexpr (F::form == Wire::Vector || F::form == Wire::Window) {
            // Vectors and windows differ only in the sign. A window frame is taken as the plain
            // raw number, without scaling, which is what InWindow expects.
            value.X = FromLow32(stream.ReadIntFixedBits(field.bits, F::form == Wire::Vector));
            value.Y = FromLow32(stream.ReadIntFixedBits(field.bits, F::form == Wire::Vector));
        } else if constexpr (F::form == Wire::List) {
            stream.DecodeIntList(value, field.header, field.bits, false);
        } else {
            DecodeFields(value, stream);
        }
    });
}

// Writes the state as differences from a reference. The reader needs a reference with the same
// values, and DeltaFits should have agreed beforehand, because this function does not check
// widths.
template <class State>
void EncodeFieldsDelta(const State& state, const State& reference, NOXBitStream& stream) {
    ForEachField<State>([&]<class F>(const F& field) {
        const auto& value = state.*field.member;
        const auto& old = reference.*field.member;
        if constexpr (F::form == Wire::Unsigned || F::form == Wire::Signed) {
            stream.WriteEncodedDeltaFieldIntFixedBits(value, old, field.bits);
        } else if constexpr (F::form == Wire::Flag) {
            // A flag goes out as it is: a bit that says whether it changed would cost just as
            // much.
            stream.WriteBit(value);
        } else if constexpr (F::form == Wire::Vector) {
            stream.WriteEncodedDeltaFieldIntFixedBits(Low32(value.X), Low32(old.X), field.bits);
            stream.WriteEncodedDeltaFieldIntFixedBits(Low32(value.Y), Low32(old.Y), field.bits);
        } else if constexpr (F::form == Wire::Window) {
            // Both sides of the difference go through WindowFrame, because DecodeFieldsDelta can
            // only add to the trimmed form of its reference.
            stream.WriteEncodedDeltaFieldIntFixedBits(WindowFrame(value.X), WindowFrame(old.X), field.bits);
            stream.WriteEncodedDeltaFieldIntFixedBits(WindowFrame(value.Y), WindowFrame(old.Y), field.bits);
        } else if constexpr (F::form == Wire::List) {
            stream.WriteDeltaIntList(value, old, field.header, field.bits, false);
        } else {
            // A part that did not change costs this one bit. The reader learns from it whether
            // differences follow, and within a changed part the same rule holds for the parts
            // inside.
            const bool changed = !FieldsEqual(value, old);
            stream.WriteBit(changed);
            if (changed) EncodeFieldsDelta(value, old, stream);
        }
    });
}

// The counterpart of EncodeFieldsDelta that only counts. It has to take the same branches,
// including the bit in front of each part.
template <class State>
int BitsOfFieldsDelta(const State& state, const State& reference) {
    int bits = 0;
    const auto add = [&](int value, int old, int width) {
        bits += NOXBitStream::GetBitsRequiredEncodedIntFixed(value, old, width);
    };
    ForEachField<State>([&]<class F>(const F& field) {
        const auto& value = state.*field.member;
        const auto& old = reference.*field.member;
        if constexpr (F::form == Wire::Unsigned || F::form == Wire::Signed) {
            add(value, old, field.bits);
        } else if constexpr (F::form == Wire::Flag) {
            bits += 1;
        } else if constexpr (F::form == Wire::Vector) {
            add(Low32(value.X), Low32(old.X), field.bits);
            add(Low32(value.Y), Low32(old.Y), field.bits);
        } else if constexpr (F::form == Wire::Window) {
            add(WindowFrame(value.X), WindowFrame(old.X), field.bits);
            add(WindowFrame(value.Y), WindowFrame(old.Y), field.bits);
        } else if constexpr (F::form == Wire::List) {
            // An unchanged list takes one bit. A changed one is counted in full, so one new id
            // among three makes all three count again.
            bits += value == old ? 1 : 1 + CountBits(value, field);
        } else {
            bits += FieldsEqual(value, old) ? 1 : 1 + BitsOfFieldsDelta(value, old);
        }
    });
    return bits;
}

// Rebuilds the state from the reference and the differences. Each listed field is written, also
// the unchanged ones, so what the state held before in those fields does not matter.
template <class State>
void DecodeFieldsDelta(State& state, const State& reference, NOXBitStream& stream) {
    ForEachField<State>([&]<class F>(const F& field) {
        auto& value = state.*field.member;
        const auto& old = reference.*field.member;
        if constexpr (F::form == Wire::Unsigned || F::form == Wire::Signed) {
            value = stream.ReadEncodedDeltaFieldIntFixedBits(old, field.bits);
        } else if constexpr (F::form == Wire::Flag) {
            value = stream.ReadBit();
        } else if constexpr (F::form == Wire::Vector) {
            value.X = FromLow32(stream.ReadEncodedDeltaFieldIntFixedBits(Low32(old.X), field.bits));
            value.Y = FromLow32(stream.ReadEncodedDeltaFieldIntFixedBits(Low32(old.Y), field.bits));
        } else if constexpr (F::form == Wire::Window) {
            // The reference may already be lifted to full frame numbers, so it is trimmed again
            // here to match what the sender subtracted from. The result is trimmed too and waits
            // for LiftWindows.
            value.X = FromLow32(stream.ReadEncodedDeltaFieldIntFixedBits(WindowFrame(old.X), field.bits));
            value.Y = FromLow32(stream.ReadEncodedDeltaFieldIntFixedBits(WindowFrame(old.Y), field.bits));
        } else if constexpr (F::form == Wire::List) {
            stream.DecodeIntListDelta(value, old, field.header, field.bits, false);
        } else if (stream.ReadBit()) {
            DecodeFieldsDelta(value, old, stream);
        } else {
            // The bit said unchanged, so the values come from the reference; the state may still
            // hold others. Members that are not sent stay as they are.
            CopyFields(old, value);
        }
    });
}

// A difference can need more bits than its field has. Then only the full encoding tells the truth.
template <class State>
bool FieldsFitDelta(const State& state, const State& reference) {
    // Flags and lists do not take part, as they are sent as values and not as differences. Once
    // fits is false the && skips the remaining comparisons.
    bool fits = true;
    ForEachField<State>([&]<class F>(const F& field) {
        const auto& value = state.*field.member;
        const auto& old = reference.*field.member;
        if constexpr (F::form == Wire::Unsigned || F::form == Wire::Signed) {
            fits = fits && DifferenceFits(value, old, field.bits);
        } else if constexpr (F::form == Wire::Vector) {
            // Two components can each fit their field while their difference does not: with
            // opposite signs it is as large as both sizes added together.
            fits = fits && DifferenceFits(Low32(value.X), Low32(old.X), field.bits) &&
                   DifferenceFits(Low32(value.Y), Low32(old.Y), field.bits);
        } else if constexpr (F::form == Wire::Part) {
            fits = fits && FieldsFitDelta(value, old);
        }
    });
    return fits;
}

// The first differing field with both values, such as "BodyState.Velocity: (1, 2) / (1, 3)"; empty when all are equal.
template <class State>
std::string FirstDifferentField(const State& a, const State& b) {
    std::string difference;
    ForEachField<State>([&]<class F>(const F& field) {
        // ForEachField goes on to the end, so once a difference is found the remaining fields have
        // to be passed over here. Otherwise the last difference would win.
        if (!difference.empty()) return;
        const auto& left = a.*field.member;
        const auto& right = b.*field.member;
        if constexpr (F::form == Wire::Part) {
            const std::string inside = FirstDifferentField(left, right);
            // Each level puts its key in front, which builds the path from the inside out.
            if (!inside.empty()) difference = std::string(field.key) + "." + inside;
        } else if (left != right) {
            if constexpr (F::form == Wire::List) {
                // Lists need their own conversion to text before Format can take them.
                difference = Format("{0}: {1} / {2}", field.key, NOXBitStream::IntListToString(left),
                                    NOXBitStream::IntListToString(right));
            } else {
                difference = Format("{0}: {1} / {2}", field.key, left, right);
            }
        }
    });
    return difference;
}

}  // namespace

// A state of an unrelated type gives a null pointer and so false. The cast also accepts derived
// types: a plain PowerupState can equal a BombState with the same common fields, while asked from
// the BombState the answer is false.
template <class Self, class Base>
bool Snapshot<Self, Base>::StateEquals(const BaseState& other) const {
    const Self* same = dynamic_cast<const Self*>(&other);
    return same && FieldsEqual(This(), *same);
}

// Copies only the fields in the list. A target of another type is left unchanged and a warning is
// logged, so the caller gets no sign of it in the return value.
template <class Self, class Base>
void Snapshot<Self, Base>::CopyStateTo(BaseState& target) const {
    if (Self* same = dynamic_cast<Self*>(&target)) {
        CopyFields(This(), *same);
    } else {
        Core::Log::Loggers::Engine.Warn("Cannot copy {0} to a {1}", Self::name, target.Name());
    }
}

template <class Self, class Base>
void Snapshot<Self, Base>::Encode(NOXBitStream& stream) const {
    EncodeFields(This(), stream);
}

// Gives the length of what Encode would write for the present values; lists make it vary from one
// state to the next.
template <class Self, class Base>
int Snapshot<Self, Base>::EncodeBitRequired() const {
    return BitsOfFields(This());
}

// The reference has to be of the same type, and it must be the state that the receiver will hand
// to DecodeDelta.
template <class Self, class Base>
void Snapshot<Self, Base>::EncodeDelta(NOXBitStream& stream, const BaseState& reference) const {
    EncodeFieldsDelta(This(), Same(reference), stream);
}

template <class Self, class Base>
int Snapshot<Self, Base>::EncodeDeltaBitsRequired(const BaseState& reference) const {
    return BitsOfFieldsDelta(This(), Same(reference));
}

// Changes the listed fields only. For states that override CompleteReceived, that call belongs
// after this one and after DecodeDelta.
template <class Self, class Base>
void Snapshot<Self, Base>::Decode(NOXBitStream& stream) {
    DecodeFields(This(), stream);
}

template <class Self, class Base>
void Snapshot<Self, Base>::DecodeDelta(NOXBitStream& stream, const BaseState& reference) {
    DecodeFieldsDelta(This(), Same(reference), stream);
}

// To be asked before EncodeDelta with the same reference. On false the state has to go out through
// Encode.
template <class Self, class Base>
bool Snapshot<Self, Base>::DeltaFits(const BaseState& reference) const {
    return FieldsFitDelta(This(), Same(reference));
}

// Assigns the whole object, including the members that are neither compared nor sent, such as the
// contacts of a PlayerState. CopyStateTo leaves those alone.
template <class Self, class Base>
void Snapshot<Self, Base>::Become(const BaseState& other) {
    This() = Same(other);
}

template <class Self, class Base>
std::string_view Snapshot<Self, Base>::Name() const {
    return Self::name;
}

// For two types that do not match it returns both names, such as "BombState / MagnetState",
// instead of a field. Like StateEquals it compares listed fields only, so an empty result does not
// speak for the local members.
template <class Self, class Base>
std::string Snapshot<Self, Base>::FirstDifference(const BaseState& other) const {
    const Self* same = dynamic_cast<const Self*>(&other);
    return same ? FirstDifferentField(This(), *same) : Format("{0} / {1}", Name(), other.Name());
}

// The member templates above are defined in this source file, so other source files can only link
// against what is instantiated here. A new snapshot class needs its own line with its exact base,
// or its virtual functions stay undefined at link time.
template class Snapshot<SessionState>;
template class Snapshot<PlayerState, EntityState>;
template class Snapshot<GameplayState, EntityState>;
template class Snapshot<PowerupBoxState, EntityState>;
template class Snapshot<PowerupState, EntityState>;
template class Snapshot<BeartrapState, PowerupState>;
template class Snapshot<BombState, PowerupState>;
template class Snapshot<BunnyLeapState, PowerupState>;
template class Snapshot<CheapShotState, PowerupState>;
template class Snapshot<LightningState, PowerupState>;
template class Snapshot<LuckyState, PowerupState>;
template class Snapshot<MagnetState, PowerupState>;
template class Snapshot<PassiveState, PowerupState>;
template class Snapshot<PunchboxState, PowerupState>;
template class Snapshot<SawbladeState, PowerupState>;
template class Snapshot<ShieldState, PowerupState>;

}  // namespace Vantrell::Qelm
