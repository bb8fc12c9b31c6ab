// A race that is staged for filming: who runs, from where, with what in hand, and each runner's recorded input.
// Being deterministic, it goes the same way in every take.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/objects/asset.h"
#include "platform/objects/geometry.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Game {

struct TrailerPlayerSetup {
    bool HasInput() const { return !RawInput.empty(); }
    std::string ToString() const;

    std::vector<Qelm::QelmInput> GetInputs() const;  // from the race's first frame on; none when they are unreadable
    void SetInputs(std::vector<Qelm::QelmInput> inputs);

    bool Enabled = true;
    std::string Name;
    Qelm::AnimalState Outfit;
    int PowerupId = 0;
    bool AnimalAbilityStartsReady = false, SpecialStartsReady = false;
    std::optional<Vector2> Position;  // none: on the marks
    Vector2 Velocity;
    std::string RawInput;  // in base64

    static constexpr auto Fields() {
        using Self = TrailerPlayerSetup;
        return FieldList(Field<&Self::Enabled>(), Field<&Self::Name>(), Field<&Self::Outfit>(),
                         Field<&Self::PowerupId>(), Field<&Self::AnimalAbilityStartsReady>(),
                         Field<&Self::SpecialStartsReady>(), Field<&Self::Position>(), Field<&Self::Velocity>(),
                         Field<&Self::RawInput>());
    }
};

class TrailerSetup final : public Asset {
public:
    static const ObjectType<TrailerSetup> Type;
    static constexpr int CameraStandingStill = 99;

    std::optional<int> FindMapId() const;
    std::vector<int> GetActiveFollowModes() const;  // the places of the enabled players, then CameraStandingStill
    bool MismatchingEngineVersion() const;
    int64_t GetHalfRTT() const { return SimulateNetworkLatency ? static_cast<int64_t>(OneWayLatency) : 0; }

    // That player becomes the local one. While it is recorded it gets none of its old input.
    std::unique_ptr<Qelm::QelmSession> CreateSession(int localPlayer, bool isRecorded) const;

    std::string EngineVersion = "2.4.2";
    int SessionSeed = 0;
    Qelm::GameMode GameMode = Qelm::GameMode::QuickPlay;
    std::string Level;  // the track's scene
    bool SkipCountdown = true;
    std::string Notes;
    bool SimulateNetworkLatency = false;
    float OneWayLatency = 0;  // ms
    std::vector<TrailerPlayerSetup> Players;
    int Follow = 0;  // one of GetActiveFollowModes

private:
    void Check(JsonMistakes& mistakes) const;
};

}  // namespace Vantrell::Game
