// Which contacts count as ground, wall or ceiling, for runners and for powerups. The race reads the cosines only; the
// tolerances are what an author means by them, and each cosine must be that of its tolerance.
#pragma once

#include "engine/fixed_math.h"
#include "foundation/json/fields.h"

namespace Vantrell::Qelm {

struct DetectTerrainConfig {
    NOX::Fixed CeilingAngleTolerance = NOX::FixedMathTrig::PiDivFour;  // radians
    NOX::Fixed GroundAngleTolerance = NOX::FixedMathTrig::PiDivFour;
    NOX::Fixed WallAngleTolerance = NOX::FixedMathTrig::PiDivFour;
    NOX::Fixed CeilingCosine;
    NOX::Fixed GroundCosine;
    NOX::Fixed WallCosine;

    void OnAnglesChanged() {
        CeilingCosine = NOX::FixedMathTrig::Cos(CeilingAngleTolerance);
        GroundCosine = NOX::FixedMathTrig::Cos(GroundAngleTolerance);
        WallCosine = NOX::FixedMathTrig::Cos(WallAngleTolerance);
    }
    // For a record from a file that carries only the tolerances.
    void DeriveMissingCosines() {
        if (CeilingCosine == 0) CeilingCosine = NOX::FixedMathTrig::Cos(CeilingAngleTolerance);
        if (GroundCosine == 0) GroundCosine = NOX::FixedMathTrig::Cos(GroundAngleTolerance);
        if (WallCosine == 0) WallCosine = NOX::FixedMathTrig::Cos(WallAngleTolerance);
    }

    bool operator==(const DetectTerrainConfig&) const = default;
    static constexpr auto Fields() {
        using T = DetectTerrainConfig;
        return FieldList(Field<&T::CeilingAngleTolerance>(), Field<&T::GroundAngleTolerance>(),
                         Field<&T::WallAngleTolerance>(), Field<&T::CeilingCosine>(), Field<&T::GroundCosine>(),
                         Field<&T::WallCosine>());
    }
};

}  // namespace Vantrell::Qelm
