/*
 * Turns a recorded race into JSON text and back, and builds a session that runs it again.
 * CreateReplay gathers the seed, map, mode, runners and inputs, and ToJson packs the two lists
 * into base64. On the way back Deserialize restores the data, FindFault checks it and SetupSession
 * creates the runners in the recorded order. Runners and input logs belong together by index, so
 * neither list may be reordered alone. Encode and Decode must change in step, since the bits carry
 * no field names.
 */
#include "simulation/session/replay.h"

#include <algorithm>

#include "foundation/json/read_json.h"
#include "foundation/json/write_json.h"
#include "foundation/text/base64.h"
#include "foundation/text/unicode.h"
#include "simulation/config/qelm_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

// Five bits allow up to 31 items, well above MaxNumberOfPlayers.
constexpr int CountBits = 5;

// The JSON shape of a replay. ToJson fills it by position, so the order of the members counts;
// stored replays are read by the one-letter keys.
struct ReplayDocument {
    std::string engineVersion;
    int64_t randomSeed = 0;
    std::string playerInfo;    // base64
    std::string playerInputs;  // base64
    int numberOfHumanPlayers = 0;
    int mapId = 1;
    int gameMode = 0;

    static constexpr auto Fields() {
        using Self = ReplayDocument;
        return FieldList(Field("a", &Self::engineVersion), Field("b", &Self::randomSeed), Field("c", &Self::playerInfo),
                         Field("d", &Self::playerInputs), Field("g", &Self::numberOfHumanPlayers),
                         Field("h", &Self::mapId), Field("j", &Self::gameMode));
    }
};

template <class Item>
std::string EncodeAll(const std::vector<Item>& items) {
    NOXBitStream stream;
    stream.WriteIntFixedBits(static_cast<int>(items.size()), CountBits, false);
    for (const Item& item : items) item.Encode(stream);
    return ToBase64(stream.ToByteArray());
}

template <class Item>
std::vector<Item> DecodeAll(std::string_view base64, std::string_view key) {
    const auto bytes = FromBase64(base64);
    if (!bytes) throw JsonError(Format("replay: {0}: base64 was expected", key));
    std::vector<Item> items;
    // An empty text means an empty list; there is no count to read.
    if (bytes->empty()) return items;
    auto stream = NOXBitStream::FromByteArray(*bytes);
    for (int left = stream.ReadIntFixedBits(CountBits, false); left > 0; --left) items.push_back(Item::Decode(stream));
    return items;
}

}  // namespace

// Keeps Inputs[n] the input of frame n. With 10 inputs stored, frame 7 cuts the log to 7 entries
// and is appended as the eighth, so a frame entered again replaces itself and what followed. Frame
// 12 first fills 10 and 11 with default inputs. The frame must not be negative.
void QelmInputLog::AddInput(const QelmInput& input, int frame) {
    if (Inputs.empty()) Inputs.reserve(QelmSession::MaxFrameCount);
    Inputs.resize(frame);
    Inputs.push_back(input);
}

void QelmInputLog::Encode(NOXBitStream& stream) const {
    stream.WriteInt32(static_cast<int>(Inputs.size()));
    // Each input is coded against the one before it, so a log can only be read from its start.
    for (size_t i = 0; i < Inputs.size(); ++i) Inputs[i].EncodeInput(stream, i > 0 ? &Inputs[i - 1] : nullptr);
}

QelmInputLog QelmInputLog::Decode(NOXBitStream& stream) {
    QelmInputLog log;
    const int count = stream.ReadInt32();
    for (int frame = 0; frame < count; ++frame) {
        QelmInput input;
        // back() is the input of the frame before, as this one is appended only after decoding.
        input.DecodeInput(stream, frame > 0 ? &log.Inputs.back() : nullptr);
        input.Frame = static_cast<int16_t>(frame);
        log.Inputs.push_back(input);
    }
    return log;
}

std::string QelmInputLog::ToVerboseDebugString() const {
    std::string text;
    for (const QelmInput& input : Inputs) text.append(text.empty() ? "" : "\n").append(input.ToString());
    text = ToLowerAscii(text);
    return text;
}

// A bit before each optional part says whether it follows. UsernameCode travels only together with
// a name, while Outfit is written in any case.
void QelmReplayPlayerInfo::Encode(NOXBitStream& stream) const {
    stream.WriteBit(PlayerId.has_value());
    if (PlayerId) stream.WriteString(*PlayerId);
    stream.WriteBit(Username.has_value());
    if (Username) {
        stream.WriteString(*Username);
        stream.WriteInt32(UsernameCode);
    }
    stream.WriteBit(BotDifficultySetting.has_value());
    if (BotDifficultySetting) stream.WriteInt32(static_cast<int>(*BotDifficultySetting));
    Outfit.Encode(stream);
}

QelmReplayPlayerInfo QelmReplayPlayerInfo::Decode(NOXBitStream& stream) {
    QelmReplayPlayerInfo info;
    if (stream.ReadBit()) info.PlayerId = stream.ReadString();
    if (stream.ReadBit()) {
        info.Username = stream.ReadString();
        info.UsernameCode = stream.ReadInt32();
    }
    // The member of the same name hides the type here, hence the qualification.
    if (stream.ReadBit()) info.BotDifficultySetting = static_cast<Qelm::BotDifficultySetting>(stream.ReadInt32());
    info.Outfit = AnimalState::Decode(stream);
    return info;
}

std::string QelmReplay::ToJson() const {
    return WriteJson(
        ReplayDocument{EngineVersion, RandomSeed, EncodeAll(PlayerInfo), EncodeAll(PlayerInputs), 0, MapId, GameMode});
}

QelmReplay QelmReplay::Deserialize(std::string_view json) {
    const auto document = ReadJson<ReplayDocument>(json, "replay");
    return {.EngineVersion = document.engineVersion,
            .GameMode = document.gameMode,
            .RandomSeed = document.randomSeed,
            .MapId = document.mapId,
            .PlayerInfo = DecodeAll<QelmReplayPlayerInfo>(document.playerInfo, "c"),
            .PlayerInputs = DecodeAll<QelmInputLog>(document.playerInputs, "d")};
}

// Gives the reason why the replay can't be run, or an empty text when none was found.
std::string QelmReplay::FindFault(const QelmConfig& config) const {
    if (!config.MapExists(MapId)) return Format("there is no map {0}", MapId);
    // Checked while it is still an int, because CreateSessionFromReplay casts it to the enum.
    if (GameMode < 0 || GameMode > static_cast<int>(GameMode::CustomGame)) {
        return Format("there is no game mode {0}", GameMode);
    }
    if (PlayerInfo.size() > QelmSession::MaxNumberOfPlayers) return Format("it has {0} runners", PlayerInfo.size());
    // Fewer logs than runners are accepted; the runners left over get no inputs in SetupSession.
    if (PlayerInputs.size() > PlayerInfo.size()) return "it has inputs of a runner that it lacks";
    return {};
}

void QelmReplay::SetupSession(QelmSession& session, bool addAllInput) const {
    session.SetIsReplay();
    session.LocalGameOffline = true;
    for (size_t index = 0; index < PlayerInfo.size(); ++index) {
        const QelmReplayPlayerInfo& info = PlayerInfo[index];
        // Easy is only a filler: without a recorded difficulty the runner gets a null bot setup.
        const BotSetup bot{false, info.BotDifficultySetting.value_or(BotDifficultySetting::Easy)};
        PlayerEntity& runner = session.CreatePlayer(session.GetPlayerSpawnPos(static_cast<int>(index)), info.Outfit,
                                                    false, info.BotDifficultySetting ? &bot : nullptr);
        runner.PlayerId = info.PlayerId.value_or("");
        runner.Name = info.Username.value_or("");
        if (!addAllInput || index >= PlayerInputs.size()) continue;
        // By value, because the replay is const and the copy has to be marked as confirmed.
        for (QelmInput input : PlayerInputs[index].Inputs) {
            input.ServerConfirmed = true;
            runner.AddInput(input, false, -1);
        }
    }
}

QelmReplay QelmSession::CreateReplay() const {
    QelmReplay replay;
    replay.GameMode = static_cast<int>(_setup.gameMode);
    replay.RandomSeed = _setup.randomSeed;
    replay.MapId = _setup.mapId;
    for (const PlayerEntity* player : _players) {
        replay.PlayerInfo.push_back(player->CreateInfo());
        // A runner without a log adds an empty one, so that the indices of both lists still match.
        replay.PlayerInputs.push_back(player->GetInputLog() ? *player->GetInputLog() : QelmInputLog());
    }
    return replay;
}

std::unique_ptr<QelmSession> QelmSession::CreateSessionFromReplay(const QelmReplay& replay, const QelmConfig& config,
                                                                  bool isServer, bool forceRingBuffer,
                                                                  bool addAllInput) {
    // Checked before the constructor runs, which loads the map at once and needs it to exist.
    if (const std::string fault = replay.FindFault(config); !fault.empty()) {
        Core::Log::Loggers::Game.Error("The replay can't be run: {0}", fault);
        return nullptr;
    }
    auto session = std::make_unique<QelmSession>(
        Setup{replay.RandomSeed, replay.MapId, static_cast<GameMode>(replay.GameMode), isServer, forceRingBuffer},
        config);
    replay.SetupSession(*session, addAllInput);
    return session;
}

}  // namespace Vantrell::Qelm
