/*
 * Completes a curve from its sparse keys, reads its value at a moment, and finds one clip inside a
 * controller by name. Complete has to run once, on keys sorted by time, before At is asked: it
 * adds keys at the edges and works out the slopes, which At then only reads.
 */
#include "platform/animation/animation_clip.h"

#include <algorithm>
#include <cmath>

#include "platform/animation/animation_controller.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

namespace {

float SlopeBetween(const CurveKey& from, const CurveKey& to) { return (to.Value - from.Value) / (to.Time - from.Time); }

// The harmonic mean is at most twice the gentler slope, which keeps the curve between its keys.
float SlopeThrough(float before, float after) { return before * after > 0 ? 2 * before * after / (before + after) : 0; }

}  // namespace

void MotionCurve::Complete(float length, bool loops) {
    const CurveKey first = Keys.front();
    // With no earlier round to come from, a place starts at its rest, and Active starts as the
    // opposite of its first key: a part that goes on at 0.5 is off before that.
    if (first.Time > 0 && (!loops || Keys.size() == 1)) {
        if (IsPlace(Channel)) Keys.insert(Keys.begin(), {0, RestOf(Channel), first.Way});
        if (Channel == Channel::Active) Keys.insert(Keys.begin(), {0, 1 - first.Value, first.Way});
    }
    if (Keys.size() == 1) return;

    if (loops) {  // the neighbours from the rounds before and after
        // Both are copied before anything is added, since adding changes which key is last. Keys
        // at 0.2 and 0.6 in a loop of 1 second become -0.4, 0.2, 0.6 and 1.2.
        CurveKey next = Keys.front(), previous = Keys.back();
        next.Time += length;
        previous.Time -= length;
        if (next.Time > Keys.back().Time) Keys.push_back(next);
        if (Keys.front().Time > 0) Keys.insert(Keys.begin(), previous);
    }
    const size_t last = Keys.size() - 1;
    for (size_t i = 1; i < last; ++i) {
        Keys[i].Slope = SlopeThrough(SlopeBetween(Keys[i - 1], Keys[i]), SlopeBetween(Keys[i], Keys[i + 1]));
    }
    if (!loops) return;
    // Both outer keys are copies here, so they take the slopes of the keys they repeat.
    if (Keys[0].Time < 0 && Keys[last].Time > length) {
        Keys[0].Slope = Keys[last - 1].Slope;
        Keys[last].Slope = Keys[1].Slope;
    } else {
        Keys[0].Slope = Keys[last].Slope =
            SlopeThrough(SlopeBetween(Keys[last - 1], Keys[last]), SlopeBetween(Keys[0], Keys[1]));
    }
}

float MotionCurve::At(float time) const {
    const auto next = std::ranges::find_if(Keys, [time](const CurveKey& key) { return key.Time > time; });
    if (next == Keys.begin()) return next->Value;
    const CurveKey& from = *(next - 1);
    if (next == Keys.end() || next->Way.Is == Approach::Kind::Step) return from.Value;

    const float span = next->Time - from.Time, t = (time - from.Time) / span;
    if (next->Way.Is == Approach::Kind::Eased) return Eased(next->Way.Curve, from.Value, next->Value, t);
    // Slopes count for each second, so the span brings them to the scale of t.
    return from.Value + (next->Value - from.Value) * t * t * (3 - 2 * t) +
           span * t * (1 - t) * (from.Slope * (1 - t) - next->Slope * t);
}

const ObjectType<AnimationClip> AnimationClip::Type{"AnimationClip", LoadedBy{&AnimationClip::Load}};

std::unique_ptr<Asset> AnimationClip::Load(const std::string& name) {
    const size_t slash = name.rfind('/');
    const auto* file = slash == name.npos ? nullptr : FindAsset<AnimationController>(name.substr(0, slash));
    const int index = file ? file->FindClip(name.substr(slash + 1)) : -1;
    if (index < 0) return nullptr;
    auto clip = std::make_unique<AnimationClip>();
    // The clip gets its own copy of the motion.
    clip->_motion = file->Clips[index];
    return clip;
}

}  // namespace Vantrell
