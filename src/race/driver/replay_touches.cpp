/*
 * Records where the fingers touch during an online race, packs the samples into a compact bit
 * stream and sends them as Base64 when the server's result arrives. ReplayInputController gathers
 * through two events of the GameController, and Encode writes what Decode reads back.
 * ExtractTouchInputFromReplay goes the other way, from a replay's JSON to one player's samples.
 * Encode and Decode must stay in step field by field, since the stream carries no names or
 * markers.
 */
#include "race/driver/replay_touches.h"

#include "app/online/social_server.h"
#include "foundation/json/read_json.h"
#include "foundation/text/base64.h"
#include "model/match/game_session_data.h"
#include "model/messages/matchmaking.h"
#include "model/storage.h"
#include "platform/frame/world.h"
#include "platform/objects/object_fields.h"
#include "platform/touch/touch_input.h"
#include "race/driver/game_controller.h"

namespace Vantrell::Game {

namespace {

// Shared by the screen's size and the positions. Changing it makes records that were stored
// earlier unreadable.
constexpr int ScreenBits = 15;

struct ReplayScreenInputsStored {
    std::string Base64EncodedData, ReplayId, PlayerId;
    static constexpr auto Fields() {
        using Self = ReplayScreenInputsStored;
        // The short keys are the names in the stored JSON, so they must stay even if the members
        // are renamed.
        return FieldList(Field("a", &Self::Base64EncodedData), Field("b", &Self::ReplayId),
                         Field("c", &Self::PlayerId));
    }
};

struct ReplayWithInputs {
    std::vector<ReplayScreenInputsStored> inputs;
    static constexpr auto Fields() { return FieldList(Field<&ReplayWithInputs::inputs>()); }
};

}  // namespace

void ReplayScreenInputs::Encode(NOX::NOXBitStream& stream) const {
    stream.WriteInt32(static_cast<int>(Samples.size()));
    stream.WriteIntFixedBits(Width, ScreenBits, false);
    stream.WriteIntFixedBits(Height, ScreenBits, false);
    for (size_t i = 0; i < Samples.size(); ++i) {
        const ReplayScreenInput& sample = Samples[i];
        // The first sample has none before it, and -1 makes it write its frame in full. Frames 10,
        // 10, 11, 20 become: 10 in full, "same", "next", 20 in full. The two bits are written for
        // each sample, and the 16 bits of a frame only when both are off.
        const int framesLater = i > 0 ? sample.Frame - Samples[i - 1].Frame : -1;
        stream.WriteBit(framesLater == 0);
        stream.WriteBit(framesLater == 1);
        if (framesLater != 0 && framesLater != 1) stream.WriteUInt16(sample.Frame);
        stream.WriteIntFixedBits(sample.X, ScreenBits, true);
        stream.WriteIntFixedBits(sample.Y, ScreenBits, true);
    }
}

ReplayScreenInputs ReplayScreenInputs::Decode(NOX::NOXBitStream& stream) {
    const int count = stream.ReadInt32();
    // Braces evaluate their entries from left to right, so the width is read before the height, as
    // Encode wrote them. Arguments in ordinary parentheses would have no such order. The samples
    // below rely on this too.
    ReplayScreenInputs record{stream.ReadIntFixedBits(ScreenBits, false), stream.ReadIntFixedBits(ScreenBits, false)};
    // The frame is carried from one sample to the next, because "same" and "next" are relative to
    // it. A count of 0 gives an empty record.
    for (int frame = 0; std::ssize(record.Samples) < count;) {
        const bool isSameFrame = stream.ReadBit(), isNextFrame = stream.ReadBit();
        if (!isSameFrame) frame = isNextFrame ? frame + 1 : stream.ReadUInt16();
        record.Samples.push_back(
            {frame, stream.ReadIntFixedBits(ScreenBits, true), stream.ReadIntFixedBits(ScreenBits, true)});
    }
    return record;
}

std::string ReplayScreenInputs::ToBase64() const {
    NOX::NOXBitStream stream;
    Encode(stream);
    return Vantrell::ToBase64(stream.ToByteArray());
}

std::optional<ReplayScreenInputs> ReplayScreenInputs::ExtractTouchInputFromReplay(std::string_view replayJson,
                                                                                  std::string_view playerId) try {
    const auto replay = ReadJson<ReplayWithInputs>(replayJson, "a replay");
    const auto entry = std::ranges::find(replay.inputs, playerId, &ReplayScreenInputsStored::PlayerId);
    // An unknown player and undecodable text both end as nothing, and where a player has several
    // entries the first is used.
    const auto bytes = entry == replay.inputs.end() ? std::nullopt : FromBase64(entry->Base64EncodedData);
    if (!bytes) return {};
    auto stream = NOX::NOXBitStream::FromByteArray(*bytes);
    return Decode(stream);
} catch (const JsonError&) {
    return {};
} catch (const NOX::BitStreamError&) {
    return {};
}

// Records in a race that has a replay id, and uploads when the server's result comes.
class ReplayInputController final : public Component {
public:
    static const ObjectType<ReplayInputController> Type;

private:
    void OnStart() override {
        GameController* race = GameController::Instance();
        const auto& lobby = Storage::GameSessionData->LobbyState;
        // If any of this is missing, the component never subscribes and so neither records nor
        // sends.
        if (!race || race->IsLocalGame() || !lobby || lobby->replayid().empty()) return;
        _replayId = lobby->replayid();
        _replayInput = {Current<World>().Screen.Width, Current<World>().Screen.Height};
        // Reserved after the assignment above, which replaces the whole record, its vector
        // included.
        _replayInput.Samples.reserve(2048);
        _inputs = race->OnInputGathered.Subscribe<&ReplayInputController::RecordInput>(this);
        _result = race->OnServerResult.Subscribe<&ReplayInputController::SendInputs>(this);
    }

    void RecordInput(int frame) {
        for (const Touch& touch : TouchInput::Get().GetTouches()) {
            // Several fingers give several samples with the same frame, which is what the "same"
            // bit in Encode is for. Fractions of a pixel are cut off.
            _replayInput.Samples.push_back(
                {frame, static_cast<int>(touch.Position.X), static_cast<int>(touch.Position.Y)});
        }
    }

    void SendInputs() const {
        if (_replayInput.Samples.empty()) return;
        SocialServer::Instance().SendRequest(AddPlayerReplayInput{_replayId, _replayInput.ToBase64()});
    }

    std::string _replayId;
    ReplayScreenInputs _replayInput;
    // Declared last and therefore destroyed first, before the record that their handlers use.
    Subscription _inputs, _result;
};

const ObjectType<ReplayInputController> ReplayInputController::Type{"ReplayInputController"};

}  // namespace Vantrell::Game
