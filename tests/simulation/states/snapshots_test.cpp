/*
 * Checks how snapshots are encoded, compared, copied and pooled. Most of it rests on ForEachField,
 * which visits the fields of a state class in the order of the wire; one helper uses it to fill
 * states with random values and another to print their layout as text. Round trips then cover each
 * listed class, while exact bit strings and sizes pin the format. The last tests deal with the
 * repair of received states, a few rules of single states and the reuse of pooled ones.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/random.h"
#include "simulation/entities/entity_type.h"
#include "simulation/states/player_state.h"
#include "simulation/states/powerup_states.h"
#include "simulation/states/state_pools.h"
#include "support/bit_text.h"
#include "support/log_capture.h"

namespace Vantrell::Qelm {

using testing::ElementsAre;

namespace {

Vector2D Raw(int x, int y) { return {Fixed::FromRaw(x), Fixed::FromRaw(y)}; }

// Gives about half of the fields a value of which differences still fit.
template <class State>
void Scramble(State& state, NOX::NOXRandom& random) {
    ForEachField<State>([&]<class F>(const F& field) {
        auto& value = state.*field.member;
        // Stays below half of what the field can hold, such as 0 to 4095 for 13 bits. As each kind
        // of field draws with a fixed sign, two draws also differ by less than that. The largest
        // product is about 134 million and fits an int.
        const auto draw = [&] { return (random.NextInt(32749) * 4099 + 1) % (1 << (field.bits - 1)); };
        if (random.NextInt(5) < 2) return;
        if constexpr (F::form == Wire::Part) {
            Scramble(value, random);
        } else if constexpr (F::form == Wire::Flag) {
            value = !value;
        } else if constexpr (F::form == Wire::Vector || F::form == Wire::Window) {
            value = Raw(draw(), F::form == Wire::Vector ? -draw() : draw());
        } else if constexpr (F::form == Wire::List) {
            // The header of a list holds the width of its count, and the count follows. A two-bit
            // header allows a width of 3 at most, so 7 entries are the most that such a list can
            // carry.
            value.resize(random.NextInt(8));
            for (int& entry : value) entry = draw();
        } else {
            value = F::form == Wire::Signed ? -draw() : draw();
        }
    });
}

// Such as "13 1 (13 L3x8)": the widths in the order of the wire, a sign included, and parts in brackets.
template <class State>
std::string Layout() {
    std::string text;
    ForEachField<State>([&]<class F>(const F& field) {
        if (!text.empty()) text += ' ';
        if constexpr (F::form == Wire::Part) {
            text += "(" + Layout<std::remove_cvref_t<decltype(State().*field.member)>>() + ")";
        } else if constexpr (F::form == Wire::List) {
            text += Format("L{0}x{1}", field.header, field.bits);
        } else {
            const char* form = F::form == Wire::Signed   ? "s{0}"
                               : F::form == Wire::Vector ? "s{0} s{0}"
                               : F::form == Wire::Window ? "{0} {0}"
                                                         : "{0}";
            // A flag still takes one bit on the wire even if its declared width is smaller.
            text += Format(form, std::max(field.bits, 1));
        }
    });
    return text;
}

std::string DeltaBits(const BaseState& state, const BaseState& reference) {
    return BitsWrittenBy([&](NOXBitStream& stream) { state.EncodeDelta(stream, reference); });
}

template <class State>
class EverySnapshot : public testing::Test {};
using SnapshotClasses = testing::Types<SessionState, PlayerState, PowerupState, ShieldState, CheapShotState, LuckyState,
                                       PassiveState, PunchboxState, SawbladeState, PowerupBoxState, GameplayState>;
TYPED_TEST_SUITE(EverySnapshot, SnapshotClasses, );

}  // namespace

TYPED_TEST(EverySnapshot, ComesBackFromBothEncodingsAndKnowsTheirSizes) {
    NOX::NOXRandom random(5);
    for (int round = 0; round < 20; ++round) {
        TypeParam reference, fromFull, fromDelta;
        // The two targets start with values of their own, so a field that decoding forgets to
        // overwrite is noticed.
        for (TypeParam* state : {&reference, &fromFull, &fromDelta}) Scramble(*state, random);
        // Starting from the reference leaves some fields equal and others changed, so the delta
        // has to handle both.
        TypeParam state = reference;
        Scramble(state, random);

        NOXBitStream stream;
        state.Encode(stream);
        // Follows the full encoding in the same stream without a gap, so the full decoding must
        // stop at the exact bit where the delta begins.
        state.EncodeDelta(stream, reference);
        const int written = stream.GetBitIndex();
        EXPECT_EQ(written, state.EncodeBitRequired() + state.EncodeDeltaBitsRequired(reference));

        stream.Reset();
        fromFull.Decode(stream);
        fromDelta.DecodeDelta(stream, reference);
        EXPECT_EQ(stream.GetBitIndex(), written);
        EXPECT_EQ(fromFull.FirstDifference(state), "");
        EXPECT_EQ(fromDelta.FirstDifference(state), "");
    }
}

// Neither side sends names or widths, so a field that is moved, added or resized shifts what comes
// after it. These strings change only together with the format.
TEST(Snapshots, KeepTheLayoutThatTheServerKnows) {
    const std::string body = "(s27 s27 s27 s27 s18 s18 7 s27 13 13 s18 s18 13 7 s27 s27)";
    const std::string life = "(13 1 13 1 13)", defense = "(13 13 13 13 L2x8 L2x8)";
    EXPECT_EQ(Layout<SessionState>(), "14 L2x13 13 13");
    EXPECT_EQ(Layout<PlayerState>(),
              "13 1 " + body + " (13 13 1 13 13 13 13 13 1 13 13 13 13) (12 12 12 12 12 12 13 13 13 13) " + life +
                  " (13 1 13 13 13 13 13 13 2 3 3) 1 " + defense +
                  " (13 13 4) 3 (13 13 13) 13 s26 s26 13 13 L3x13 L3x13 (13) (13) (L3x13 18) (L3x8 L3x13 L3x13) (7) (7)"
                  " (1) (1 1 1 13 13 1 13 1) (1) (1) (1 13 13 1) (1) (1)");
    const std::string powerup =
        "13 1 " + body + " (13) (L3x13 L3x13 L3x13) " + life + " (13) " + defense + " (13 13 13) 1 5 13 13 (13)";
    EXPECT_EQ(Layout<PowerupState>(), powerup);
    EXPECT_EQ(Layout<SawbladeState>(), powerup + " 13");
    EXPECT_EQ(Layout<PunchboxState>(), powerup + " L2x12");
    EXPECT_EQ(Layout<PowerupBoxState>(), "13 1 L3x13 L3x13");
    EXPECT_EQ(Layout<GameplayState>(), "13 1 13 " + body + " L3x12 L3x12 4 4 1 13");

    EXPECT_EQ(PlayerState().EncodeBitRequired(), 1132);
    EXPECT_EQ(PowerupState().EncodeBitRequired(), 560);
    // The sum for empty lists: the body has 314 bits of values and 11 signs, so 325. An empty list
    // takes its header and one bit for the count 0, here 4. That makes 13 + 1 + 13 + 325 + 4 + 4 +
    // 4 + 4 + 1 + 13 = 382.
    EXPECT_EQ(GameplayState().EncodeBitRequired(), 382);
}

TEST(Snapshots, SendOnlyWhatDiffers) {
    const PlayerState fresh;
    // One bit for each of the 32 top-level fields says whether it changed; a part that did not
    // change costs no more than that.
    EXPECT_EQ(DeltaBits(fresh, fresh), std::string(32, '0'));

    PlayerState finished;
    finished.FinishedRace = true;
    // For a flag the change bit is enough, because the receiver just inverts the reference.
    EXPECT_EQ(DeltaBits(finished, fresh), "00000001" + std::string(24, '0'));

    PlayerState sinking;
    sinking.BodyState.Velocity.Y = -1_raw;
    // The third 1-bit field opens the body, and within it each component of a vector has its own
    // change bit. Velocity.Y is the fourth: changed, negative, and then 1 in 27 bits.
    EXPECT_EQ(DeltaBits(sinking, fresh),
              Bits("00 1 000 1 1" + std::string(26, '0') + "1" + std::string(12, '0') + std::string(29, '0')));

    PowerupState before, after;
    before.Counter = 3;
    after.Counter = 4;
    // What travels is the difference, not the value: from 3 to 4 gives changed, sign 0 and 1 in
    // five bits.
    EXPECT_EQ(DeltaBits(after, before), Bits("00 0000000 0 1 0 00001 0 0 0"));

    PowerupBoxState box;
    box.PlayerGivenCount = {0, 1};
    // A changed list is sent whole: the width 2 of its count, the count 2, and then both entries
    // in 13 bits each.
    EXPECT_EQ(DeltaBits(box, PowerupBoxState()), Bits("00 1 010 10 0000000000000 0000000000001 0"));
}

TEST(Snapshots, KnowWhenADifferenceIsWiderThanItsField) {
    PowerupState left, right;
    // A position difference has 27 bits besides its sign, so 134217727 is the limit. Against 0 the
    // difference is 134217726 and fits; against 2 it is 134217728 and does not.
    left.BodyState.Position.X = -134217726_raw;
    EXPECT_TRUE(right.DeltaFits(left));
    right.BodyState.Position.X = 2_raw;
    EXPECT_FALSE(right.DeltaFits(left));
}

TEST(Snapshots, AreNeitherCopiedToNorEqualToAnotherClass) {
    LogCapture log;
    ShieldState shield;
    PowerupState plain;
    EXPECT_FALSE(shield.StateEquals(plain));
    shield.Counter = 1;
    shield.CopyStateTo(plain);
    EXPECT_EQ(plain.Counter, 0);
    EXPECT_THAT(log.Lines(), ElementsAre("warning Engine:Cannot copy ShieldState to a PowerupState"));
}

TEST(Snapshots, NameTheFirstFieldThatDiffers) {
    PlayerState a, b;
    b.StatusEffectState.Ids = {4};
    b.JumpState.JumpFrame = 9;
    // Two fields differ, and the one that comes first in the order of the fields is named,
    // whichever was set first.
    EXPECT_EQ(a.FirstDifference(b), "JumpState.JumpFrame: 0 / 9");
}

TEST(Snapshots, LeaveValuesOfOneFrameOutOfCopyAndEquality) {
    PlayerState state, copy;
    state._ledgeHeight = 5_raw;
    state.LifeState.KilledByType = 7001;
    EXPECT_TRUE(state.StateEquals(copy));
    state.CopyStateTo(copy);
    EXPECT_EQ(copy._ledgeHeight, Fixed());
    EXPECT_EQ(copy.LifeState.KilledByType, 0);
}

// The ends of a window travel in 12 bits, so 5000 arrives as 904 and the missing multiple of 4096
// must be restored. The frame decides that, unless the prediction already agrees, as for the old
// window at frame 7000. The window 4090 to 4120 crosses the boundary and arrives with its end
// below its start. An empty window must remain zero.
TEST(Snapshots, RecoverTheWindowsOfALongRace) {
    const struct {
        Vector2D sent, predicted;
        int frame;
    } cases[] = {
        {Raw(100, 130), Raw(0, 0), 110},    {Raw(100, 130), Raw(100, 130), 7000},  // long ago, as predicted
        {Raw(5000, 5030), Raw(0, 0), 5001}, {Raw(4090, 4120), Raw(100, 130), 4092},
        {Raw(4090, 4120), Raw(0, 0), 4200}, {Raw(0, 0), Raw(5000, 5030), 5001},
    };
    for (const auto& [sent, predicted, frame] : cases) {
        PlayerState server, prediction, received;
        server.ControlState.BrakeUntilFrame = sent;
        prediction.ControlState.BrakeUntilFrame = predicted;
        NOXBitStream stream;
        server.Encode(stream);
        stream.Reset();
        received.Decode(stream);
        received.CompleteReceived(prediction, frame);
        EXPECT_EQ(received.FirstDifference(server), "");
    }
}

TEST(Snapshots, EvenOutReceivedListsThatGoInParallel) {
    PlayerState received;
    // The lists have lengths 2, 1 and 3; all are cut to the shortest, as an entry is only valid
    // with its id and both frames.
    received.StatusEffectState = {{1, 2}, {300}, {400, 410, 420}};
    received.CompleteReceived(PlayerState(), 350);
    EXPECT_THAT(received.StatusEffectState.Ids, ElementsAre(1));
    EXPECT_THAT(received.StatusEffectState.ExpiryFrames, ElementsAre(400));
}

TEST(StatusEffectState, CapsExpiriesUnlessTheRaceIsAlreadyBeyondTheCap) {
    StatusEffectState effects;
    // 8000 + 100 + 200 would be 8300 and is held at 8191, the largest value of 13 bits. The third
    // effect starts at 8191 itself, so its 8221 is kept.
    effects.Add(5, 8000, 100, 200);
    effects.Add(6, 100, 1, 10);
    effects.Add(5, 8191, 0, 30);
    EXPECT_THAT(effects.ExpiryFrames, ElementsAre(8191, 111, 8221));

    EXPECT_TRUE(effects.Remove(5));
    // Remove takes one effect, the latest with that id: the one created at 8191 is gone, the one
    // from 8000 stays.
    EXPECT_THAT(effects.CreationFrames, ElementsAre(8000, 100));
    effects.Add(5, 200, 0, 1);
    EXPECT_EQ(effects.RemoveAll(5), 2);
    EXPECT_THAT(effects.Ids, ElementsAre(6));
}

TEST(PlayerState, WeighsLaterContactsMoreAndPrefersThemAmongEquals) {
    PlayerState::ContactPoint side;
    side.Add(Raw(0, 5), Raw(0, 65536));
    side.Add(Raw(1, 9), Raw(65536, 0));
    side.Add(Raw(2, 9), Raw(0, 65536));
    // The numbers fit a running rule: add the new normal to the current one and divide by the
    // count so far. That goes from (0, 1) to (1/2, 1/2) to (1/6, 1/2), so the result is no unit
    // vector.
    EXPECT_EQ(side.Normal, Raw(10922, 32768));
    EXPECT_EQ(side.GetHighestContact(), Raw(2, 9));
    EXPECT_EQ(side.GetLowestContact(), Raw(0, 5));
}

TEST(StatePools, HandOutUsedSnapshotsAsIfNew) {
    PooledState used = StatePoolerManager::CreateEmptyState(EntityType::Player);
    auto* const player = static_cast<PlayerState*>(used.get());
    player->ActivePowerups = {9};
    player->LifeState.KilledByType = 7001;
    player->InventoryState.PowerupCastInput.Jump = true;
    used.reset();

    const PooledState again = StatePoolerManager::CreateEmptyState(EntityType::Player);
    // Must hold before the old pointer is looked at again, since the snapshot behind it was given
    // back in between.
    ASSERT_EQ(again.get(), player);
    EXPECT_EQ(player->FirstDifference(PlayerState()), "");
    // Equality leaves this field out, so the comparison above could not tell that it was stale.
    EXPECT_EQ(player->LifeState.KilledByType, 0);
    EXPECT_FALSE(player->InventoryState.PowerupCastInput.HasInput());
}

// An unknown type still yields a PowerupState, but with a log line. Type 7002 gets the same class
// silently, so the log is what tells the two cases apart.
TEST(StatePools, KnowTheClassOfEachEntityType) {
    LogCapture log;
    const std::pair<int, std::string_view> cases[] = {
        {1, "PlayerState"},     {3, "GameplayState"},     {4, "PowerupBoxState"},   {7001, "SawbladeState"},
        {7002, "PowerupState"}, {7102, "ShieldState"},    {7200, "BeartrapState"},  {7201, "PunchboxState"},
        {7300, "MagnetState"},  {7501, "LightningState"}, {7602, "BunnyLeapState"}, {2, "PowerupState"}};
    for (const auto& [type, name] : cases) EXPECT_EQ(StatePoolerManager::CreateEmptyState(type)->Name(), name);
    EXPECT_THAT(log.Lines(), ElementsAre("info Game:Missing type 2"));
}

}  // namespace Vantrell::Qelm
