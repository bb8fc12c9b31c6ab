// The bit streams of the race: inputs, snapshots, the server's state messages, replays.
#include "foundation/json/read_json.h"
#include "fuzz/target.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/online/input_upload.h"
#include "simulation/online/rollback_driver.h"
#include "simulation/session/full_state.h"
#include "support/test_race.h"

namespace Vantrell::Fuzz {

namespace {

using namespace Qelm;

// Flat, with one level object, so that its snapshots take part.
TestRaceSetup SmallRace(bool isClient) {
    // A client's race has runner 0 as its local one; any other race gets the index -1, so neither
    // of its two runners is local.
    TestRaceSetup setup{.runners = 2, .localRunner = isClient ? 0 : -1, .isClient = isClient};
    TerrainChunk& platform = setup.map.GameplayObjects.emplace_back();
    platform.center = Units(4, 3);
    platform.points = {Units(3, 3), Units(5, 3), Units(5, 4), Units(3, 4)};
    platform.MovementPoints = {{.Point = Units(4, 3), .Duration = 30}, {.Point = Units(6, 5), .Duration = 30}};
    platform.MovementLoopHandling = MovementLoop::Loop;
    platform.trigger = true;
    platform.triggerType = ETriggerType::ON_START;
    return setup;
}

// Short races that have all powerups between them; each is handed over just after they have appeared.
void EachRaceWithPowerups(const std::function<void(TestRace&, int number)>& use) {
    // The types come from the shipped config, so a powerup that is added there joins the samples
    // by itself.
    std::vector<int> types;
    for (const auto& [type, config] : ShippedRaceConfig().GetPowerups()) types.push_back(type);
    // Seven types would make three races, numbered 0 to 2, with three, three and one of them; the
    // std::min below keeps the last race from reading past the end.
    constexpr size_t atOnce = 3;
    for (size_t first = 0; first < types.size(); first += atOnce) {
        TestRace race(SmallRace(false));
        race.SkipCountdown();
        race.Hold(1, {.Jump = true, .HasAim = true, .Aim = 9});
        // Types go to the two runners in turn, each at the runner's own place: in the race that
        // begins with type 3, the types 3, 4 and 5 go to runners 1, 0 and 1.
        for (size_t i = first; i < std::min(first + atOnce, types.size()); ++i)
            race.Spawn(i % 2, types[i], race.Position(i % 2));
        // The race is gone when this returns, so the callback must not keep references into it.
        use(race, static_cast<int>(first / atOnce));
    }
}

template <class Record>
Bytes Written(const Record& record) {
    // Needs no more than a Write method. The samples are made with this, and ReadTwice uses it to
    // bring two records into a form that can be compared.
    NOXBitStream stream;
    record.Write(stream);
    return stream.ToByteArray();
}

std::vector<Bytes> InputSamples() {
    // Two equal inputs in a row, then a different one and an empty one, so that the sample holds
    // both repetition and change.
    const QelmInput jump{.Jump = true}, cast{.Action = true, .HasAim = true, .Aim = 72};
    return {Written(ControlData{300, 4, {jump, jump, cast, {}}}), Written(ConfirmedStates{true, 2, {330, 512}})};
}

// What was accepted must be accepted again, and mean the same.
template <class Record>
void ReadTwice(ByteView input) {
    // Input that is refused ends here. The comparison is between two written forms and not with
    // the input itself, which may say the same in other bytes. If the second reading refuses,
    // value() throws and nothing here catches it, so that counts as a failure too.
    const auto record = Record::Read(input);
    if (record && Written(Record::Read(Written(*record)).value()) != Written(*record)) std::abort();
}

// Both classes get the same bytes, so a sample of one is also a wrong input for the other.
void ReadInputs(ByteView input) {
    ReadTwice<ControlData>(input);
    ReadTwice<ConfirmedStates>(input);
}

// A byte for the class, the snapshot in full, then the next frame's as a difference; or a whole race's full state.
constexpr int StateKinds = static_cast<int>(StateKind::Shield) + 1;

std::vector<Bytes> SnapshotSamples() {
    std::vector<Bytes> samples;
    EachRaceWithPowerups([&](TestRace& race, int) {
        race.Step(3);
        for (const Entity* entity : race.Session().GetAllEntities()) {
            NOXBitStream stream;
            // The kind goes first because the bytes behind it don't tell which class wrote them;
            // ReadSnapshots creates its empty states by it.
            stream.WriteByte(static_cast<uint8_t>(StatePoolerManager::GetStateKind(entity->GetEntityType())));
            entity->GetState(1).Encode(stream);
            // State 1 is the base of the difference, so it has to be written before this one and
            // decoded before it as well.
            entity->GetState(0).EncodeDelta(stream, entity->GetState(1));
            samples.push_back(stream.ToByteArray());
        }
        NOXBitStream stream;
        // One past the last kind, so it can't be taken for an entity's snapshot.
        stream.WriteByte(StateKinds);
        race.Session().WriteFullState(stream);
        samples.push_back(stream.ToByteArray());
    });
    return samples;
}

// Streams that end early or hold nonsense are expected to throw BitStreamError, which is
// swallowed. Anything else gets out to the caller and is a finding.
void ReadSnapshots(ByteView input) try {
    auto stream = NOXBitStream::FromByteArray(input);
    const int kind = stream.ReadByte();
    // Every value from StateKinds upwards means a full state, not just the one that the samples
    // use. This also keeps the casts below within the enum.
    if (kind >= StateKinds) return static_cast<void>(FullState::Read(stream));
    const PooledState first = StatePoolerManager::CreateEmptyState(static_cast<StateKind>(kind));
    const PooledState second = StatePoolerManager::CreateEmptyState(static_cast<StateKind>(kind));
    first->Decode(stream);
    second->DecodeDelta(stream, *first);
    // The calls from here on are made for what they do with received values; their results aren't
    // looked at.
    second->CompleteReceived(*first, 400);
    second->Encode(stream);
    second->FirstDifference(*first);
} catch (const NOX::BitStreamError&) {
}

// With and without snapshots; the second message has a full state.
std::vector<Bytes> ServerStateSamples() {
    std::vector<Bytes> samples;
    EachRaceWithPowerups([&](TestRace& race, int number) {
        for (const auto detail : {RemotePlayer::Detail::Inputs, RemotePlayer::Detail::InputsAndSnapshots}) {
            // Inputs are sampled in each race, snapshots just in races 0, 3, 6 and so on. The
            // second detail goes on in the same race, from the frame where the first one stopped.
            if (detail != RemotePlayer::Detail::Inputs && number % 3 != 0) continue;
            RemotePlayer client(race.Session(), race.Runner(0), detail);
            Bytes& sample = samples.emplace_back();
            for (const bool full : {false, true, false}) {
                race.Step();
                // The flag in ConfirmedStates varies over the three rounds. The upload comes after
                // the step, so that it names the frame the race has now reached, and before the
                // message that answers it.
                client.ReceiveUpload(Written(ControlData{race.Frame(), 1, {}}), Written(ConfirmedStates{full}));
                // The three messages become one sample; their lengths let ApplyServerStates cut
                // them apart again.
                AddPiece(sample, client.WriteStateMessage());
            }
        }
    });
    return samples;
}

// Its buttons depend on the frame number alone, so the same bytes give the same run. Four frames
// down and four up make new presses again and again; the slam comes in frame 6 of 16, while the
// other buttons are up.
struct Jumper final : RollbackDriver::Client {
    QelmInput GatherInput(int frame) override {
        const bool down = frame % 8 < 4;
        return {
            .Jump = down, .Action = down, .AbilityButton = down, .SpecialButton = down, .SlamButton = frame % 16 == 6};
    }
    void SendUpload(ByteView, ByteView) override {}
};

// The client races on with whatever it has been told, for long enough that dead powerups are removed.
void ApplyServerStates(ByteView input) {
    TestRace race(SmallRace(true));
    while (race.Frame() < QelmConfig::CountdownFrames + 8) race.Session().FixedUpdate();
    Jumper player;
    RollbackDriver driver(race.Session(), player, 5);
    // Time is worked out from the frame, not taken from a clock: frame 90 gives 3000, frame 91
    // gives 3033.
    const auto runFrame = [&] { driver.RunFixedUpdate({.stopwatch = race.Frame() * 100 / 3, .halfRtt = 0}); };
    for (const Bytes& message : Pieces(input)) {
        // The same bytes serve as both arguments. A frame runs after each message, so the next one
        // meets a race that has moved on.
        driver.ReceiveState(message, message);
        runFrame();
    }
    for (int frame = 0; frame < 40; ++frame) runFrame();
}

// As JSON, and as the bit streams inside it: changes to their base64 would seldom get far.
std::vector<Bytes> ReplaySamples() {
    std::vector<Bytes> samples;
    for (const GameMode mode : {GameMode::QuickPlay, GameMode::TwoVsTwo}) {
        TestRace race({.runners = 1, .bots = 1, .mapId = 100, .mode = mode});
        race.Runner(0).PlayerId = race.Runner(0).Name = "ann";
        race.SkipCountdown();
        race.Press(0, {.Jump = true, .SpecialButton = true, .HasAim = true, .Aim = 3}, 5);
        race.Step(20);
        const QelmReplay replay = race.Session().CreateReplay();
        samples.push_back(BytesOf(replay.ToJson()));

        // ReadReplay takes the parts in this order: mode, one player's info, one input log. The
        // map isn't among them; it is set to 100 there, as in this race.
        NOXBitStream stream;
        stream.WriteByte(static_cast<uint8_t>(mode));
        replay.PlayerInfo[1].Encode(stream);
        replay.PlayerInputs[0].Encode(stream);
        samples.push_back(stream.ToByteArray());
    }
    return samples;
}

QelmReplay ReadReplay(ByteView input) {
    // An opening brace means JSON, anything else the bit streams. Empty input must be ruled out
    // before its first byte is looked at; it then goes to the stream.
    if (!input.empty() && input[0] == '{') return QelmReplay::Deserialize(TextOf(input));
    auto stream = NOXBitStream::FromByteArray(input);
    QelmReplay replay;
    replay.MapId = 100;
    replay.GameMode = stream.ReadByte();
    // The second player gets an empty info, and there is a log for the first one only.
    replay.PlayerInfo = {QelmReplayPlayerInfo::Decode(stream), {}};
    replay.PlayerInputs = {QelmInputLog::Decode(stream)};
    return replay;
}

void RunReplay(ByteView input) try {
    const auto session =
        QelmSession::CreateSessionFromReplay(ReadReplay(input), ShippedRaceConfig(), true, false, true);
    while (session && session->GetFrameCounter() < QelmConfig::CountdownFrames + 40) session->FixedUpdate();
} catch (const NOX::BitStreamError&) {
} catch (const JsonError&) {
}

// The constants exist to have the registration run as the program starts. A name that is already
// taken would give false and leave the earlier target in place.
const bool inputs = Register("inputs", {InputSamples, ReadInputs});
const bool snapshots = Register("snapshots", {SnapshotSamples, ReadSnapshots});
const bool serverState = Register("server_state", {ServerStateSamples, ApplyServerStates});
const bool replays = Register("replays", {ReplaySamples, RunReplay});

}  // namespace

}  // namespace Vantrell::Fuzz
