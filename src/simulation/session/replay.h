// A race as its seed, map, mode, runners and their inputs: enough to run it again, bit for bit.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/bit_stream.h"
#include "simulation/entities/player_entity.h"
#include "simulation/session/engine_version.h"

namespace Vantrell::Qelm {

// One runner's inputs, one for each frame from frame 0 on.
class QelmInputLog {
public:
    // Logs the input of a frame; a frame that is computed again replaces what was logged for it and after it.
    void AddInput(const QelmInput& input, int frame);

    void Encode(NOX::NOXBitStream& stream) const;
    static QelmInputLog Decode(NOX::NOXBitStream& stream);
    std::string ToVerboseDebugString() const;  // an input a line

    std::vector<QelmInput> Inputs;
};

struct QelmReplayPlayerInfo {
    std::optional<std::string> PlayerId;
    std::optional<std::string> Username;
    int UsernameCode = 0;
    AnimalState Outfit;
    std::optional<Qelm::BotDifficultySetting> BotDifficultySetting;  // of bots only

    void Encode(NOX::NOXBitStream& stream) const;
    static QelmReplayPlayerInfo Decode(NOX::NOXBitStream& stream);
};

struct QelmReplay {
    std::string EngineVersion = Qelm::EngineVersion::Version;
    int GameMode = 0;
    int64_t Timestamp = 0;  // ticks of 100 ns since the year 1, for whoever has a clock; not stored
    int64_t RandomSeed = 0;
    int MapId = 1;
    std::vector<QelmReplayPlayerInfo> PlayerInfo;  // in the order in which the runners were created
    std::vector<QelmInputLog> PlayerInputs;        // in the same order

    std::string ToJson() const;
    static QelmReplay Deserialize(std::string_view json);  // throws JsonError or BitStreamError

    // Why this configuration can't run the replay; empty when it can.
    std::string FindFault(const QelmConfig& config) const;

    // Creates the runners, and queues their inputs when asked to.
    void SetupSession(QelmSession& session, bool addAllInput) const;
};

}  // namespace Vantrell::Qelm
