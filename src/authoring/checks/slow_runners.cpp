// Beginners tap slowly. On each track runs somebody, alone, who jumps every two seconds: who gets no farther than a
// wall would stand there for ever.
#include <algorithm>

#include "authoring/checks/data_check.h"
#include "foundation/format.h"
#include "simulation/config/config_paths.h"
#include "simulation/config/qelm_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Authoring {

using namespace Qelm;

namespace {

constexpr int framesBetweenJumps = 2 * QelmConfig::FramesPerSecond;
constexpr int framesOfAPress = 4;
constexpr int framesOfARace = 120 * QelmConfig::FramesPerSecond;

// How far somebody gets who first jumps so many frames after the start, or nothing for who gets home.
std::optional<Fixed> FindEndOfTheWay(const QelmConfig& config, int map, int firstJump) {
    QelmSession session({.randomSeed = 1, .mapId = map, .isServer = true}, config);
    PlayerEntity& runner = session.CreatePlayer(session.GetPlayerSpawnPos(0), AnimalState(), false, nullptr);
    Fixed farthest = runner.GetPosition(0).X;
    while (!runner.HasFinishedRace(0)) {
        const int frame = session.GetFrameCounter() - session.GetCountdownFrames();
        if (frame >= framesOfARace) return farthest;
        QelmInput input;
        input.Frame = static_cast<int16_t>(session.GetFrameCounter());
        input.Jump = frame >= firstJump && (frame - firstJump) % framesBetweenJumps < framesOfAPress;
        runner.AddInput(input, false, session.GetFrameCounter());
        session.FixedUpdate();
        session.FlushAllEvents();
        session.ClearAllFrameEvents();
        farthest = std::max(farthest, runner.GetPosition(0).X);
    }
    return std::nullopt;
}

}  // namespace

void CheckSlowRunners(AuthoredData& data) {
    if (!data.Problems.empty()) return;  // some would end the race early, or never
    const QelmConfig config = QelmConfig::QelmConfigFactory::CreateConfig();
    for (const MapHeader& map : config.Maps) {
        for (const int firstJump : {1, framesBetweenJumps / 3, framesBetweenJumps * 2 / 3}) {
            const std::optional<Fixed> end = FindEndOfTheWay(config, map.mapId, firstJump);
            if (!end) continue;
            data.Report(
                ConfigPaths::Map(map.mapId), "Terrains",
                Format("who jumps only every 2 s never gets beyond X = {0:F0}", NOX::FixedMath::ToDouble(*end)));
            break;
        }
    }
}

}  // namespace Vantrell::Authoring
