/*
 * Keeps aim angles within arcs. An AngleConstraint derives its edges from centre and width and
 * moves an outside angle to the nearer edge; an AimConfig applies none, one or two such arcs
 * according to its mode. The functions in SimulationExtensions turn the older-style single aim
 * type into the same arcs, or constrain a compressed aim directly.
 */
#include "simulation/config/powerups/aim_config.h"

#include <algorithm>
#include <cassert>
#include <stdexcept>

#include "foundation/format.h"
#include "simulation/input/aim.h"

namespace Vantrell::Qelm {

using SimulationExtensions::NormalizeAngle;

namespace {

constexpr int wholeCircle = 360;

// In degrees; 0 for a type that is unknown.
int WidthOf(PowerupAimType aimType) {
    using enum PowerupAimType;
    // The names from FWD60 to FWD160 carry their width as their value, but FWD180 is 2 and needs
    // its own case.
    switch (aimType) {
        case NONE:
        case FULL360:
            return wholeCircle;
        case FWD180:
            return 180;
        case FWD60:
        case FWD90:
        case FWD100:
        case FWD120:
        case FWD140:
        case FWD160:
            return static_cast<int>(aimType);
    }
    return 0;
}

}  // namespace

// With Arc 90 and Rotation 0 the edges are 315 and 45. An odd Arc is rounded up on both sides: 91
// reaches 46 degrees each way.
int AngleConstraint::MinDegrees() const { return NormalizeAngle(NormalizeAngle(Rotation) - HalfArc()); }

int AngleConstraint::MaxDegrees() const { return NormalizeAngle(NormalizeAngle(Rotation) + HalfArc()); }

bool AngleConstraint::IsAngleWithin(int degrees) const {
    const int min = MinDegrees(), max = MaxDegrees();
    // When the arc holds 0, max lies below min and an angle need pass only one edge: from 315 to
    // 45, 350 and 20 are inside and 180 is not.
    return max >= min ? degrees >= min && degrees <= max : degrees >= min || degrees <= max;
}

int AngleConstraint::Constrain(int degrees) const {
    if (IsAngleWithin(degrees)) return degrees;
    const int min = MinDegrees(), max = MaxDegrees();
    // From 315 to 45, an aim of 100 is 55 from max and 145 from min, so it becomes 45. 180 is 135
    // from both and becomes 315.
    return CalculateAngleDistance(degrees, max) < CalculateAngleDistance(degrees, min) ? max : min;
}

std::string AngleConstraint::ToString() const { return Format("Arc: {0} - Rotation: {1}", Arc, Rotation); }

int AngleConstraint::CalculateAngleDistance(int a, int b) {
    // The shorter way round: for 350 and 10 one way is 340, so the distance is 20.
    const int oneWay = NormalizeAngle(NormalizeAngle(a) - NormalizeAngle(b));
    return std::min(oneWay, wholeCircle - oneWay);
}

std::vector<AngleConstraint> AimConfig::Constraints() const {
    // The comparisons here and below rely on the order of ConstraintMode: DefaultDirection and
    // Unconstrained lie before Single, Inverted and Mirror after Double.
    if (Mode < ConstraintMode::Single) return {};
    if (Mode == ConstraintMode::Single) return {A};
    return {A, B};
}

bool AimConfig::IsWithinAnArc(int degrees) const {
    return (Mode >= ConstraintMode::Single && A.IsAngleWithin(degrees)) ||
           (Mode >= ConstraintMode::Double && B.IsAngleWithin(degrees));
}

int AimConfig::Constrain(int uncompressedAimDegrees) const {
    if (Mode < ConstraintMode::Single) return uncompressedAimDegrees;
    if (Mode == ConstraintMode::Single) return A.Constrain(uncompressedAimDegrees);
    const AngleConstraint arcs[] = {A, B};
    return SimulationExtensions::SelectMostAligned(arcs, uncompressedAimDegrees).Constrain(uncompressedAimDegrees);
}

AngleConstraint SimulationExtensions::SelectMostAligned(std::span<const AngleConstraint> arcs, int degrees) {
    // For an empty span size() - 1 would wrap round to a huge index.
    assert(!arcs.empty());
    const auto distance = [&](size_t i) { return AngleConstraint::CalculateAngleDistance(arcs[i].Rotation, degrees); };
    size_t best = 0;
    // Going down with a strict comparison settles ties: distances 20, 10, 10 choose the last arc,
    // and 10, 10, 10 the first.
    for (size_t i = arcs.size() - 1; i > 0; --i) {
        if (distance(i) < distance(best)) best = i;
    }
    return arcs[best];
}

int SimulationExtensions::ConstrainAim(int compressedAim, PowerupAimType aimType) {
    const int width = WidthOf(aimType);
    // The width is converted from degrees to steps of the compressed aim. An unknown type leaves
    // the aim as it is.
    return width == 0 ? compressedAim : Constrain_Fwd(compressedAim, width / QelmInput::AimInterval);
}

AngleConstraint SimulationExtensions::ToAngleConstraint(PowerupAimType aimType) {
    const int width = WidthOf(aimType);
    if (width == 0) throw std::out_of_range("aimType");
    return {.Arc = width};
}

AimConfig SimulationExtensions::ToAimConfig(PowerupAimType aimType) {
    AimConfig config;
    // A full circle stays Unconstrained, since an Arc of 360 would allow a single angle. An
    // unknown type has width 0, goes on, and throws in ToAngleConstraint.
    if (WidthOf(aimType) == wholeCircle) return config;
    config.Mode = AimConfig::ConstraintMode::Single;
    config.A = ToAngleConstraint(aimType);
    return config;
}

}  // namespace Vantrell::Qelm
