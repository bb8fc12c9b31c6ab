/*
 * Builds tweens that write to a Transform. Plain moves and sizes give TweenValue a getter and a
 * setter, chosen by member pointer. Turns, punches and shakes instead note the resting value when
 * the timeline first calls their begin function, and from then on write that rest with an offset
 * on top. They can therefore be built early and still start from wherever the object is when their
 * turn comes.
 */
#include "platform/tweens/place_tweens.h"

#include <algorithm>
#include <vector>

#include "foundation/services/chance.h"
#include "foundation/services/service.h"

namespace Vantrell {

namespace {

Tween TweenVector(Transform& place, Vector3 (Transform::*get)() const, void (Transform::*set)(Vector3), Vector3 to,
                  float seconds) {
    return TweenValue(
        place, [&place, get] { return (place.*get)(); }, [&place, set](Vector3 value) { (place.*set)(value); }, to,
        seconds);
}

Tween TweenLayout(Transform& place, Vector2 RectangleLayout::*member, Vector2 to, float seconds) {
    // Reads the layout afresh for every write and changes one member, so tweens of the position
    // and of the size can run on one rectangle together.
    const auto set = [&place, member](Vector2 value) {
        RectangleLayout layout = place.GetLayout();
        layout.*member = value;
        place.SetLayout(layout);
    };
    return TweenValue(
        place, [&place, member] { return place.GetLayout().*member; }, set, to, seconds);
}

// Shows offsets from what the place is now.
std::function<void(Vector3)> OffsetFromNow(Transform& place, PunchDimension dimension) {
    if (dimension == PunchDimension::Rotation) {
        // The offset is applied to the rest and not to the last value shown, so errors do not add
        // up and offset 0 restores the rest.
        return [&place, rest = place.GetLocalRotation()](Vector3 degrees) {
            place.SetLocalRotation(rest * Quaternion::FromEuler(degrees));
        };
    }
    if (dimension == PunchDimension::Scale) {
        return [&place, rest = place.GetLocalScale()](Vector3 offset) { place.SetLocalScale(rest + offset); };
    }
    if (place.IsRectangle()) {
        return
            [&place, rest = place.GetAnchoredPosition()](Vector3 offset) { place.SetAnchoredPosition(rest + offset); };
    }
    return [&place, rest = place.GetLocalPosition()](Vector3 offset) { place.SetLocalPosition(rest + offset); };
}

// From rest through offsets that grow weaker, and back to rest.
Tween Swing(Transform& place, PunchDimension dimension, float seconds, int vibrato, const auto& offsetOfSwing) {
    // At least two, so that there is a way out and a way back. Ten a second for 0.35 seconds make
    // three.
    const int swings = std::max(2, static_cast<int>(static_cast<float>(vibrato) * seconds));
    std::vector<Vector3> offsets(swings + 1);
    // The first and the last offset stay zero. With five swings the others are weighted 1, 0.8,
    // 0.6 and 0.4.
    for (int i = 0; i < swings - 1; ++i) {
        offsets[i + 1] = offsetOfSwing(i) * (1 - static_cast<float>(i) / static_cast<float>(swings));
    }
    // The offsets are worked out here, while what offsetOfSwing refers to still exists, and are
    // copied into the lambda. Looping passes therefore repeat the same swings.
    return Tween(place, seconds, [&place, dimension, swings, offsets]() -> Tween::Show {
        return [swings, offsets, show = OffsetFromNow(place, dimension)](float fraction) {
            const float way = std::clamp(fraction, 0.0f, 1.0f) * static_cast<float>(swings);
            // With five swings, fraction 0.5 lies halfway between offsets 2 and 3. Fraction 1
            // would give swing 5 and read past the last offset, so it counts as the end of swing
            // 4.
            const int swing = std::min(static_cast<int>(way), swings - 1);
            show(Blend(offsets[swing], offsets[swing + 1], Eased(Ease::InOutSine, way - static_cast<float>(swing))));
        };
    });
}

float BetweenMinusOneAndOne() { return Current<Chance>().Between(-1.0f, 1.0f); }

}  // namespace

Tween TweenPosition(Transform& place, Vector3 to, float seconds) {
    return TweenVector(place, &Transform::GetPosition, &Transform::SetPosition, to, seconds);
}

Tween TweenLocalPosition(Transform& place, Vector3 to, float seconds) {
    return TweenVector(place, &Transform::GetLocalPosition, &Transform::SetLocalPosition, to, seconds);
}

Tween TweenScale(Transform& place, Vector3 to, float seconds) {
    return TweenVector(place, &Transform::GetLocalScale, &Transform::SetLocalScale, to, seconds);
}

Tween TweenAnchoredPosition(Transform& place, Vector2 to, float seconds) {
    return TweenLayout(place, &RectangleLayout::AnchoredPosition, to, seconds);
}

Tween TweenSizeDelta(Transform& place, Vector2 to, float seconds) {
    return TweenLayout(place, &RectangleLayout::SizeDelta, to, seconds);
}

Tween TweenTurn(Transform& place, Vector3 degrees, float seconds) {
    return Tween(place, seconds, [&place, degrees]() -> Tween::Show {
        // Scales the angles and not a rotation, so 720 degrees really go round twice.
        return [degrees, show = OffsetFromNow(place, PunchDimension::Rotation)](float fraction) {
            show(degrees * fraction);
        };
    });
}

Tween Punch(Transform& place, PunchDimension dimension, Vector3 strength, float seconds, int vibrato,
            float elasticity) {
    // With strength 10, elasticity 0.5 and five swings the offsets are 10, -4, 6 and -2, then
    // rest.
    return Swing(place, dimension, seconds, vibrato,
                 [&](int swing) { return swing % 2 == 0 ? strength : strength * -std::clamp(elasticity, 0.0f, 1.0f); });
}

Tween Shake(Transform& place, PunchDimension dimension, float strength, float seconds, int vibrato, float randomness) {
    float degrees = 180 * BetweenMinusOneAndOne();
    return Swing(place, dimension, seconds, vibrato, [&](int swing) {
        if (dimension == PunchDimension::Rotation) {
            // A rotation shakes around Z alone, and chance only weakens it: randomness 90 leaves
            // between half and all of the strength.
            const float weakening = std::abs(BetweenMinusOneAndOne()) * std::min(randomness / 180, 1.0f);
            return Vector3(0, 0, (swing % 2 == 0 ? strength : -strength) * (1 - weakening));
        }
        // The heading carries over from swing to swing. With randomness 90 the next one lies 90 to
        // 270 degrees on from the last.
        degrees += 180 + randomness * BetweenMinusOneAndOne();
        return Vector3(std::cos(degrees * DegreesToRadians), std::sin(degrees * DegreesToRadians)) * strength;
    });
}

}  // namespace Vantrell
