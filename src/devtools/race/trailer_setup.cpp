/*
 * Turns a stored setup into a session that runs offline, with chosen runners, places and inputs.
 * Check reports faults in the data, FindMapId and GetActiveFollowModes tell what can be loaded and
 * followed, and CreateSession builds the race from it. Inputs are kept as Base64 text, which
 * SetInputs writes and GetInputs reads back.
 */
#include "devtools/race/trailer_setup.h"

#include <algorithm>

#include "foundation/text/base64.h"
#include "model/config/config.h"
#include "platform/objects/object_fields.h"
#include "simulation/config/qelm_config.h"
#include "simulation/session/replay.h"

namespace Vantrell::Game {

namespace {

void PutInPlace(Qelm::PlayerEntity& runner, const TrailerPlayerSetup& setup) {
    Qelm::PlayerState& state = runner.GetPlayerState(0);
    // Without a position the runner stays where it is. The velocity below has no such choice and
    // always replaces the present one.
    if (setup.Position) runner.ForceSetPosition(0, {setup.Position->X, setup.Position->Y});
    state.BodyState.Velocity = {setup.Velocity.X, setup.Velocity.Y};
    if (setup.PowerupId != 0) runner.AddInventory(0, 0, setup.PowerupId);
    if (setup.AnimalAbilityStartsReady) state.ChargeState.Charge = NOX::FixedMath::One.raw;
    if (setup.SpecialStartsReady) state.SpecialState.EndCooldownFrame = 0;
    // Comes last, so that it applies all that was written into the state above.
    runner.ApplyStates(0);
}

}  // namespace

std::string TrailerPlayerSetup::ToString() const {
    return Format("{0}{1}has input: {2}", Name, Name.empty() ? "" : ", ", HasInput() ? "✓" : "X");
}

// No input, bad Base64 and a broken stream all give an empty list. Check tells them apart by
// asking HasInput as well.
std::vector<Qelm::QelmInput> TrailerPlayerSetup::GetInputs() const try {
    const auto bytes = FromBase64(RawInput);
    if (!HasInput() || !bytes) return {};
    auto stream = NOX::NOXBitStream::FromByteArray(*bytes);
    return Qelm::QelmInputLog::Decode(stream).Inputs;
} catch (const NOX::BitStreamError&) {
    return {};
}

void TrailerPlayerSetup::SetInputs(std::vector<Qelm::QelmInput> inputs) {
    NOX::NOXBitStream stream;
    Qelm::QelmInputLog{std::move(inputs)}.Encode(stream);
    RawInput = ToBase64(stream.ToByteArray());
}

const ObjectType<TrailerSetup> TrailerSetup::Type{
    "TrailerSetup",
    Field<&TrailerSetup::EngineVersion>(),
    Field<&TrailerSetup::SessionSeed>(),
    Field<&TrailerSetup::GameMode>(),
    Required<&TrailerSetup::Level>(),
    Field<&TrailerSetup::SkipCountdown>(),
    Field<&TrailerSetup::Notes>(),
    Field<&TrailerSetup::SimulateNetworkLatency>(),
    Field<&TrailerSetup::OneWayLatency>(),
    Field<&TrailerSetup::Players>(),
    Field<&TrailerSetup::Follow>(),
    CheckedBy<&TrailerSetup::Check>(),
};

void TrailerSetup::Check(JsonMistakes& mistakes) const {
    const std::vector<int> modes = GetActiveFollowModes();
    // The standing camera is always among the modes, so a single mode means that no player is
    // enabled. The upper limit counts disabled players too.
    if (modes.size() == 1 || Players.size() > Qelm::QelmSession::MaxNumberOfPlayers)
        mistakes.Add("Players", "one to four must run");
    if (std::ranges::count(modes, Follow) == 0) mistakes.Add("Follow", "there is no such player");
    for (const TrailerPlayerSetup& player : Players) {
        if (player.HasInput() && player.GetInputs().empty()) mistakes.Add("Players", "an input is unreadable");
    }
}

// Empty when no track has this file name. CreateSession uses the result untested, so its caller
// must make sure that there is one.
std::optional<int> TrailerSetup::FindMapId() const {
    const auto& tracks = Config::QelmConfig().GetMapSceneIndices();
    const auto track = std::ranges::find(tracks, Level, &Qelm::MapSceneIndex::Filename);
    return track == tracks.end() ? std::nullopt : std::optional(track->MapId);
}

// The numbers are places in Players, not a count of those who run: with the second of three
// disabled, the list is 0, 2 and the standing camera.
std::vector<int> TrailerSetup::GetActiveFollowModes() const {
    std::vector<int> modes;
    for (int i = 0; i < std::ssize(Players); ++i) {
        if (Players[i].Enabled) modes.push_back(i);
    }
    modes.push_back(CameraStandingStill);
    return modes;
}

bool TrailerSetup::MismatchingEngineVersion() const { return EngineVersion != Qelm::EngineVersion::Version; }

// The local player is given by the place in Players. If that place is disabled or does not exist,
// the session has no local runner, and nothing is recorded.
std::unique_ptr<Qelm::QelmSession> TrailerSetup::CreateSession(int localPlayer, bool isRecorded) const {
    using namespace Qelm;
    auto session = std::make_unique<QelmSession>(
        QelmSession::Setup{.randomSeed = SessionSeed, .mapId = *FindMapId(), .gameMode = GameMode, .isServer = true},
        Config::QelmConfig());
    session->LocalGameOffline = true;

    std::vector<std::pair<PlayerEntity*, const TrailerPlayerSetup*>> cast;
    for (int place = 0; place < std::ssize(Players); ++place) {
        const TrailerPlayerSetup& setup = Players[place];
        if (!setup.Enabled) continue;
        const bool isLocal = place == localPlayer;
        // The spawn goes by the place in Players, so disabling one player does not move the others
        // to another start.
        PlayerEntity& runner = session->CreatePlayer(session->GetPlayerSpawnPos(place), setup.Outfit, isLocal);
        runner.Name = setup.Name;
        // Remembered for the end, because the runners can be put in place only once all are
        // created and the countdown is dealt with.
        cast.emplace_back(&runner, &setup);
        if (isLocal) session->LocalPlayerId = runner.GetId();
        // A runner who is being recorded gets no stored inputs, which would otherwise mix with the
        // live ones.
        if (isLocal && isRecorded) {
            runner.RecordInput();
            continue;
        }
        for (const QelmInput& input : setup.GetInputs()) runner.AddInput(input, false, -1);
    }
    session->TriggerOnSessionReady();

    while (SkipCountdown && session->GetFrameCounter() < session->GetCountdownFrames()) session->FixedUpdate();
    // Done after any skipped countdown, since simulating those frames could change the positions,
    // velocities and charges set here. If the countdown is kept, this happens before it runs.
    for (const auto& [runner, setup] : cast) PutInPlace(*runner, *setup);
    return session;
}

}  // namespace Vantrell::Game
