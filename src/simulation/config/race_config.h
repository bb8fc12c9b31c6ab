// How a race begins and ends, and how its camera zooms and shakes. Delays are in frames. The floats are the camera's
// and decide nothing.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/fixed.h"
#include "foundation/json/fields.h"

namespace Vantrell::Qelm {

struct RaceConfig {
    enum class EZoomState { INVALID = -1, DEFAULT, COUNTDOWN, RACEEND, SHRINK, DEFAULT_MIDRACE };

    struct CameraStateData {
        EZoomState State = EZoomState::DEFAULT;
        float Zoom = 5;  // the field of view in degrees
        int Duration = 30;
        int EasingFunction = 1;
        float OffsetX = 0;
        float OffsetY = 1.7f;

        static constexpr auto Fields() {
            using Self = CameraStateData;
            return FieldList(Field<&Self::State>(), Field<&Self::Zoom>(), Field<&Self::Duration>(),
                             Field<&Self::EasingFunction>(), Field<&Self::OffsetX>(), Field<&Self::OffsetY>());
        }
    };

    // Null when the state has none.
    const CameraStateData* GetData(EZoomState state) const {
        const auto found = std::ranges::find(ZoomData, state, &CameraStateData::State);
        return found == ZoomData.end() ? nullptr : &*found;
    }

    std::string name;
    int RaceStartSeparation = 0;  // between two start slots, in hundredths of a unit
    int RaceStartZoomDelay = 0;
    int RaceEndZoomDelay = 0;
    int RaceEndStartDelay = 0;
    int RaceEndAutoSpectateDelay = 0;
    int RaceEndConfettiDelay = 0;
    int TwoVsTwoForceFinishDelay = 0;  // from the winning team's second finish to everybody's
    EZoomState StartingZoomState = EZoomState::COUNTDOWN;
    std::vector<CameraStateData> ZoomData;

    static constexpr auto Fields() {
        using Self = RaceConfig;
        return FieldList(Field<&Self::name>(), Field<&Self::RaceStartSeparation>(), Field<&Self::RaceStartZoomDelay>(),
                         Field<&Self::RaceEndZoomDelay>(), Field<&Self::RaceEndStartDelay>(),
                         Field<&Self::RaceEndAutoSpectateDelay>(), Field<&Self::RaceEndConfettiDelay>(),
                         Field<&Self::TwoVsTwoForceFinishDelay>(), Field<&Self::StartingZoomState>(),
                         Field<&Self::ZoomData>());
    }
};

struct EffectsConfig {
    std::string name;
    NOX::Fixed CameraTraumaFalloff;
    NOX::Fixed CameraTraumaFalloffDelay;

    static constexpr auto Fields() {
        return FieldList(Field<&EffectsConfig::name>(), Field<&EffectsConfig::CameraTraumaFalloff>(),
                         Field<&EffectsConfig::CameraTraumaFalloffDelay>());
    }
};

}  // namespace Vantrell::Qelm
