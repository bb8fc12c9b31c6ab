/*
 * Keeps the player's progressions, picks the active pass among them, and reports newly reached
 * tiers to analytics. SetBattlePassProgressions merges what has been received, and
 * SetActiveBattlePass then searches that list for an ended pass with rewards left, so the merge
 * has to come first. The id and progression chosen there serve TryGetActiveBattlePass and
 * NewQuestCount until the next choice. What the device remembers is stored in preferences, one key
 * per pass. Analytics compares the progress stored there with the present one, so that later
 * updates don't report the same tiers again.
 */
#include "model/season/battle_pass_state.h"

#include <algorithm>

#include "foundation/time/clock.h"
#include "foundation/time/whole_seconds.h"
#include "model/config/config.h"
#include "model/hooks.h"
#include "model/season/battle_pass_configuration.h"

namespace Vantrell::Game {

namespace {

// The pass's id follows each of these keys.
constexpr std::string_view premiumNoticeShown = "PremiumClaimableNotificationSeason";
constexpr std::string_view introSeen = "SeenBattlePassIntro";
constexpr std::string_view passSeen = "SeenBattlePass";
constexpr std::string_view passLeft = "LeftBattlePass";
constexpr std::string_view questsSeen = "LastSeenQuestCount";
constexpr std::string_view progressReported = "LastBattlePassProgression";

// For pass 12 and introSeen this gives "SeenBattlePassIntro12". Changing a prefix makes devices
// forget what they stored under the old one.
std::string Key(std::string_view prefix, int id) { return Format("{0}{1}", prefix, id); }
bool IsSet(std::string_view prefix, int id) { return ReadPreference<bool, OneOrZero>(Key(prefix, id)); }

// Whole days since the Unix epoch, so the number changes at midnight UTC and not at the player's
// own midnight.
int Today() { return static_cast<int>(UnixNow() / Core::Utils::TimeUtils::DaysToSeconds(1) / 1000); }

const BattlePass* PassActiveNow() { return Config::BattlePassConfig().GetActiveBattlePass(UnixNow()); }

AnalyticsParameters DescribeReward(int passId, int stepId, int productId, int amount, bool premium) {
    return {{"passId", int64_t{passId}},
            {"tier", int64_t{stepId}},
            {"type", std::string(premium ? "premium" : "free")},
            {"productId", int64_t{productId}},
            {"amount", int64_t{amount}}};
}

void AnalyticsSendUnlockedNewTierRewards(int passId, const BattlePassSlot& slot, bool premium) {
    for (const auto& [id, amount] : slot.GetRewards(premium)) {
        Current<Hooks>().LogEvent("reached_battle_pass_reward",
                                  DescribeReward(passId, slot.StepId, id, amount, premium));
    }
}

void AnalyticsSendUnlockedNewTier(int passId, int64_t stepId) {
    Current<Hooks>().LogEvent("battle_pass_tier_up", {{"passId", int64_t{passId}}, {"tier", stepId}});
}

}  // namespace

void BattlePassState::SetBattlePassProgressions(
    std::optional<std::vector<BattlePassProgressionContainer>> battlePassProgress) {
    // The active progression has its own shared pointer, so it outlives this clearing until
    // SetActiveBattlePass runs again.
    if (!battlePassProgress) return _battlePassProgressions.clear();
    for (BattlePassProgressionContainer& received : *battlePassProgress) {
        // Skipping these keeps a rule that the rest relies on: every container in the list has a
        // progression, and FindPassWithLeftovers dereferences it unchecked.
        if (!received.progression) continue;
        if (const auto known = GetBattlePassProgression(received.id, false)) {
            // Copying into the known object keeps pointers held elsewhere valid. CopyFrom is
            // silent, so the update has to be triggered by hand.
            known->CopyFrom(*received.progression);
            known->TriggerOnUpdate();
            Analytics(*known);
        } else {
            Add(std::move(received));
        }
    }
}

void BattlePassState::Add(BattlePassProgressionContainer container) {
    BattlePassProgression& progression = *container.progression;
    // Has to be set before the Analytics call below, which finds the pass and the stored progress
    // by this id.
    progression.BattlePassId = container.id;
    progression.OnUpdateProgression.Add(&Analytics);
    progression.OnClaimReward.Add(
        [](const BattlePassProgression& claimed, int slot, int productId, int amount, bool premium) {
            AnalyticsSendClaimedNewTierReward(claimed.BattlePassId, slot, productId, amount, premium, 0);
        });
    _battlePassProgressions.push_back(std::move(container));
    // The reference is still good after the move, because only the shared pointer moved and not
    // the progression it owns.
    Analytics(progression);
}

const BattlePass* BattlePassState::FindPassWithLeftovers() const {
    const BattlePass* last = nullptr;
    for (const auto& [id, sinceStart, sinceEnd, progression] : _battlePassProgressions) {
        const BattlePass* pass = progression->HasProgression() ? Config::BattlePassConfig().GetBattlePass(id) : nullptr;
        // The highest id wins whatever the order of the list: with leftovers in 7, 9 and 8, pass 9
        // replaces 7 and then 8 is skipped. A pass that the player left today is passed over, and
        // comes up again tomorrow if its rewards are still there.
        if (!pass || !pass->HasEnded() || (last && last->id > id) || HasLeftBattlePass(id)) continue;
        if (progression->HasAnyClaimableRewards(*pass)) last = pass;
    }
    return last;
}

void BattlePassState::SetActiveBattlePass() {
    const BattlePass* leftovers = FindPassWithLeftovers();
    // Leftovers go before the pass that is running now, which gets its turn at a later call, once
    // they are claimed or left for the day.
    const BattlePass* pass = leftovers ? leftovers : PassActiveNow();
    if (!pass) {
        Core::Log::Loggers::System.Info(
            "The Client does not know about any Runner Passes active at this time, setting no active Battle Pass");
    }
    _activeBattlePassId = pass ? pass->id : -1;
    // Adding a missing progression means that a chosen pass has one even if the server sent none
    // for it.
    _activeProgression = pass ? GetBattlePassProgression(pass->id, true) : nullptr;
    OnActiveBattlePassChanged.Raise();
}

std::optional<BattlePassState::ActivePass> BattlePassState::TryGetActiveBattlePass() const {
    // The pass is looked up by id each time, and no pointer into the configuration is kept between
    // calls.
    const BattlePass* pass = Config::BattlePassConfig().GetBattlePass(_activeBattlePassId);
    if (!pass || !_activeProgression) return {};
    return ActivePass{*pass, *_activeProgression};
}

// Also true before SetActiveBattlePass has chosen, as long as the clock falls within some pass.
bool BattlePassState::HasConfigForActiveRunnerPass() const { return _activeBattlePassId >= 0 || PassActiveNow(); }

std::shared_ptr<BattlePassProgression> BattlePassState::GetBattlePassProgression(int battlePassId, bool addIfMissing) {
    if (const auto* known = GetContainer(battlePassId)) return known->progression;
    if (!addIfMissing) return nullptr;
    const auto progression = std::make_shared<BattlePassProgression>();
    progression->BattlePassId = battlePassId;
    _battlePassProgressions.push_back({battlePassId, 0, 0, progression});
    return progression;
}

// The pointer leads into the vector, so adding or clearing progressions can leave it dangling. Use
// it at once and don't store it.
const BattlePassProgressionContainer* BattlePassState::GetContainer(int battlePassId) const {
    for (const BattlePassProgressionContainer& container : _battlePassProgressions) {
        if (container.id == battlePassId) return &container;
    }
    return nullptr;
}

int BattlePassState::QuestCount() const {
    return Quests.CountAll([](const QuestDay& day) { return day.Entry != nullptr; });
}

int BattlePassState::NewQuestCount() const {
    // Fewer days may be open than were seen before: 3 open and 5 seen give 0, not -2. For a pass
    // whose list was never looked at the seen count is 0, so all open days are new.
    return std::max(QuestCount() - LastSeenQuestCount(_activeBattlePassId), 0);
}

bool BattlePassState::HasPremiumClaimableNotification(int id) const { return IsSet(premiumNoticeShown, id); }
void BattlePassState::SetPremiumClaimableNotification(int id, bool value) {
    WritePreference(Key(premiumNoticeShown, id), value);
}
bool BattlePassState::HasSeenBattlePassIntro(int id) const { return IsSet(introSeen, id); }
void BattlePassState::SetHasSeenBattlePassIntro(int id, bool value) { WritePreference(Key(introSeen, id), value); }
bool BattlePassState::HasSeenBattlePass(int id) const { return IsSet(passSeen, id); }
void BattlePassState::SetHasSeenBattlePass(int id, bool value) { WritePreference(Key(passSeen, id), value); }
// The day is stored instead of a flag, so the mark lapses by itself when the UTC day changes.
// Writing 0 takes it back at once.
bool BattlePassState::HasLeftBattlePass(int id) const { return ReadPreference(Key(passLeft, id), 0) == Today(); }
void BattlePassState::SetHasLeftBattlePass(int id, bool value) {
    WritePreference(Key(passLeft, id), value ? Today() : 0);
}
int BattlePassState::LastSeenQuestCount(int id) const { return ReadPreference(Key(questsSeen, id), 0); }
void BattlePassState::SetLastSeenQuestCount(int id, int count) { WritePreference(Key(questsSeen, id), count); }

std::optional<int> BattlePassState::TryGetLastStoredProgression(int id) {
    const Preference<int> progress(Key(progressReported, id));
    // Tells a pass that was never reported from one that was reported with a progress of 0.
    return progress.IsStored() ? std::optional(progress.Value()) : std::nullopt;
}

void BattlePassState::SetLastStoredProgression(int id, int progress) {
    WritePreference(Key(progressReported, id), progress);
}

void BattlePassState::Analytics(const BattlePassProgression& progression) {
    const int id = progression.BattlePassId;
    const BattlePass* pass = id < 0 ? nullptr : Config::BattlePassConfig().GetBattlePass(id);
    if (!pass) return;
    // With nothing stored, -1 stands for a progress below any that starts at 0.
    const int before = TryGetLastStoredProgression(id).value_or(-1), now = progression.GetTotalProgress();
    for (const BattlePassSlot* slot : pass->GetAllUncompletedTiers(before)) {
        if (!slot->HasRequiredProgress(now)) continue;
        AnalyticsSendUnlockedNewTierRewards(id, *slot, false);
        if (progression.HasPremium()) AnalyticsSendUnlockedNewTierRewards(id, *slot, true);
    }
    // Before the first report the active tier is the highest, so that one counts no tiers.
    for (const auto& [step, slot] : pass->track) {
        // Excludes the old active tier and includes the new one: going from tier 3 to tier 5
        // reports 4 and 5.
        const bool isPassed = step > pass->GetActiveSlot(before)->StepId && step <= pass->GetActiveSlot(now)->StepId;
        if (isPassed) AnalyticsSendUnlockedNewTier(id, step);
    }
    // Without this, each later update would report the same tiers and rewards again.
    SetLastStoredProgression(id, now);
}

void BattlePassState::AnalyticsSendClaimedNewTierReward(int passId, int stepId, int productId, int amount, bool premium,
                                                        int repeatedStepClaimCount) {
    AnalyticsParameters parameters = DescribeReward(passId, stepId, productId, amount, premium);
    // The count is sent only when it is above 0. Claims that come through the handler in Add pass
    // 0 and so go without it.
    if (repeatedStepClaimCount > 0) parameters.emplace_back("repeatedClaimCount", int64_t{repeatedStepClaimCount});
    Current<Hooks>().LogEvent("claim_battle_pass_reward", std::move(parameters));
}

}  // namespace Vantrell::Game
