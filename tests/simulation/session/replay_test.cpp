/*
 * Checks that a recorded race survives as a JSON document and can be run again from it with the
 * same result. A race of bots is recorded, serialized, read back and simulated to the same frame,
 * and then the two sessions are compared. The remaining tests pin the document's keys, the bits of
 * the player infos and of the input log, and the ways in which bad documents are turned down.
 */
#include "simulation/session/replay.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "foundation/json/read_json.h"
#include "support/bit_text.h"
#include "support/log_capture.h"
#include "support/test_race.h"

namespace Vantrell::Qelm {

TEST(QelmReplay, RunsARaceOfBotsAgainFromItsDocument) {
    const QelmConfig& config = ShippedRaceConfig();
    QelmSession race({.randomSeed = 12, .mapId = 1, .gameMode = GameMode::TwoVsTwo, .isServer = true}, config);
    race.SetIsReplay();
    race.RecordReplay();
    for (int i = 0; i < 4; ++i) {
        const BotSetup bot{.Difficulty = static_cast<BotDifficultySetting>(i)};
        race.CreatePlayer(race.GetPlayerSpawnPos(i), {}, false, &bot).PlayerId = Format("bot-{0}", i);
    }
    while (race.GetFrameCounter() < 900) race.FixedUpdate();
    // Guards against an empty success: two races in which nobody moved would also agree.
    ASSERT_GT(race.GetAllPlayers()[0]->GetPosition(0).X, Units(100));

    const std::string document = race.CreateReplay().ToJson();
    const QelmReplay replay = QelmReplay::Deserialize(document);
    EXPECT_EQ(replay.ToJson(), document);
    const auto again = QelmSession::CreateSessionFromReplay(replay, config, false, false, true);
    while (again->GetFrameCounter() < 900) again->FixedUpdate();
    EXPECT_EQ(FirstDifference(race, *again), "");
    EXPECT_EQ(again->GetAllPlayers()[3]->PlayerId, "bot-3");
}

TEST(QelmReplay, IsADocumentOfShortKeys) {
    QelmReplay replay;
    replay.RandomSeed = 77;
    replay.MapId = 3;
    replay.GameMode = 2;
    replay.PlayerInputs.emplace_back();
    EXPECT_EQ(replay.ToJson(), R"({"a":"2.4.2","b":77,"c":"AA==","d":"EAAAAAA=","g":0,"h":3,"j":2})");

    // The map and mode keys are absent and both blobs are null, so the defaults must stand in: map
    // 1, mode 0 and empty lists.
    const QelmReplay sparse = QelmReplay::Deserialize(R"({"a":"1.0.0","b":5,"c":null,"d":null})");
    EXPECT_EQ(sparse.MapId, 1);
    EXPECT_EQ(sparse.GameMode, 0);
    EXPECT_TRUE(sparse.PlayerInfo.empty() && sparse.PlayerInputs.empty());
}

TEST(QelmReplay, KeepsWhoRan) {
    QelmReplayPlayerInfo info = TestRace().Runner().CreateInfo();  // of an offline race: neither id nor name
    EXPECT_EQ(BitsWrittenBy([&](auto& stream) { info.Encode(stream); }),
              "000" + BitsWrittenBy([&](auto& stream) { info.Outfit.Encode(stream); }));

    info = {"id", "Ada", 42, {}, BotDifficultySetting::Hard};
    info.Outfit.level = 4;
    NOXBitStream stream;
    info.Encode(stream);
    stream.Reset();
    const auto read = QelmReplayPlayerInfo::Decode(stream);
    EXPECT_EQ(std::tie(read.PlayerId, read.Username, read.UsernameCode, read.Outfit, read.BotDifficultySetting),
              std::tie(info.PlayerId, info.Username, info.UsernameCode, info.Outfit, info.BotDifficultySetting));
}

// Frames 1 to 3 are added twice and the later input replaces the earlier, leaving Action for frame
// 0 and Jump for the rest. The bits are the count 4 with its lowest bit first, then seven bits for
// the first input. Frame 1 differs, so it costs a 0 and seven more bits; frames 2 and 3 repeat it
// for a single 1 each.
TEST(QelmInputLog, HoldsOneInputForEachFrameHoweverOftenItWasComputed) {
    QelmInputLog log;
    for (int frame = 0; frame < 4; ++frame) log.AddInput({.Action = true}, frame);
    for (int frame = 1; frame < 4; ++frame) log.AddInput({.Jump = true}, frame);
    EXPECT_EQ(BitsWrittenBy([&](auto& stream) { log.Encode(stream); }),
              Bits("001" + std::string(29, '0') + " 0 010000  0 0 100000  1 1"));
}

TEST(QelmReplay, RefusesWhatCannotBeRun) {
    EXPECT_THROW(QelmReplay::Deserialize(R"({"c":"not base64"})"), JsonError);
    EXPECT_THROW(QelmReplay::Deserialize(R"({"d":"8P///w8="})"), NOX::BitStreamError);  // announces more than it has

    QelmReplay lost, odd, crowded, headless;
    lost.MapId = 999;
    odd.GameMode = 9;
    crowded.PlayerInfo.resize(5);
    headless.PlayerInputs.resize(1);
    LogCapture log;
    // The order matters for the log check below, which looks at the first line and so expects the
    // unknown map to be tried first. The others fail on an unknown mode, on five players, and on
    // inputs without a player info.
    for (const QelmReplay& replay : {lost, odd, crowded, headless}) {
        EXPECT_EQ(QelmSession::CreateSessionFromReplay(replay, ShippedRaceConfig(), false, false, true), nullptr);
    }
    EXPECT_EQ(log.Lines().at(0), "error Game:The replay can't be run: there is no map 999");
}

}  // namespace Vantrell::Qelm
