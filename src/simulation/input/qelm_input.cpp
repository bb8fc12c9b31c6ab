/*
 * Holds one frame of a runner's input and packs it into a bit stream. The flags table drives
 * comparing, copying, resetting and both directions of the stream, so its order is part of the
 * format. EncodeInput and DecodeInput must be given the same previous input, or both none.
 */
#include "simulation/input/qelm_input.h"

#include <algorithm>

#include "foundation/format.h"

namespace Vantrell::Qelm {

namespace {

// In the order in which they travel.
constexpr bool QelmInput::*flags[] = {&QelmInput::Jump,          &QelmInput::Action,     &QelmInput::AbilityButton,
                                      &QelmInput::SpecialButton, &QelmInput::SlamButton, &QelmInput::HasAim};

}  // namespace

const QelmInput QelmInput::NoInput;

QelmInput QelmInput::CreateEmptyInputWithFrame(int16_t frame) { return {.Frame = frame}; }

QelmInput QelmInput::CreateRandomInput(int frameCounter, NOX::NOXRandom& random) {
    QelmInput input = CreateEmptyInputWithFrame(static_cast<int16_t>(frameCounter));
    if (random.NextInt(10) > 5) return input;
    for (bool* button : {&input.Action, &input.Jump, &input.AbilityButton, &input.SpecialButton, &input.SlamButton}) {
        *button = random.NextBool();
    }
    return input;
}

// An aim counts as input even when no button is pressed.
bool QelmInput::HasInput() const {
    return std::ranges::any_of(flags, [&](auto flag) { return this->*flag; });
}

void QelmInput::Reset(bool resetFrame) {
    for (auto flag : flags) this->*flag = false;
    Aim = 0;
    if (resetFrame) Frame = 0;
}

// Leaves out the frame and the server's marks, so a held button compares as equal from frame to
// frame.
bool QelmInput::IdenticalButtons(const QelmInput& prev) const {
    return Aim == prev.Aim && std::ranges::all_of(flags, [&](auto flag) { return this->*flag == prev.*flag; });
}

void QelmInput::CopyTo(QelmInput& target, bool copyFrame) const {
    for (auto flag : flags) target.*flag = this->*flag;
    target.Aim = Aim;
    target.ServerConfirmed = ServerConfirmed;
    if (copyFrame) target.Frame = Frame;
}

// With a previous input, 1 means unchanged, 01 empty, and 00 is followed by the six flags and, if
// HasAim is set, the aim. Without one, the first bit is left out.
void QelmInput::EncodeInput(NOX::NOXBitStream& stream, const QelmInput* prev) const {
    for (const QelmInput* known : {prev, &NoInput}) {
        if (!known) continue;
        const bool same = IdenticalButtons(*known);
        stream.WriteBit(same);
        if (same) return;
    }
    for (auto flag : flags) stream.WriteBit(this->*flag);
    if (HasAim) stream.WriteIntFixedBits(Aim, AimBits, false);
}

void QelmInput::DecodeInput(NOX::NOXBitStream& stream, const QelmInput* prev) {
    ServerMatchesClient = false;
    if (prev && stream.ReadBit()) {
        prev->CopyTo(*this, false);
        // A repeated input is taken to follow directly on the previous one; otherwise Frame keeps
        // the value it had before decoding.
        Frame = static_cast<int16_t>(prev->Frame + 1);
        return;
    }
    ServerConfirmed = true;
    // Clears the old buttons first, since an empty input ends at the next bit and an input without
    // aim brings no Aim.
    Reset(false);
    if (stream.ReadBit()) return;
    for (auto flag : flags) this->*flag = stream.ReadBit();
    if (HasAim) Aim = stream.ReadIntFixedBits(AimBits, false);
}

int QelmInput::BitsRequired(const QelmInput* prev) const { return prev && IdenticalButtons(*prev) ? 17 : 33; }

std::string QelmInput::ToString() const {
    const std::string match = ServerConfirmed ? Format(",serverMatch:{0}", ServerMatchesClient) : "";
    return Format("{{{0},j:{1}  a:{2},uP:{3},sB:{4},s:{5},aim:{6}|{7},server:{8}{9}}}", int{Frame}, Jump, Action,
                  AbilityButton, SpecialButton, SlamButton, HasAim, Aim, ServerConfirmed, match);
}

}  // namespace Vantrell::Qelm
