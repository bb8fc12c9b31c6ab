// How far the player is in each season pass, which pass is active, and its quests. The active pass is chosen at each
// login, not when one ends; one that ended while the player was away is active once more if it has rewards to claim.
// Each tier and reward that is reached is counted once on this device.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "foundation/collections/callback_list.h"
#include "model/preference.h"
#include "model/season/battle_pass_progression.h"
#include "model/season/quests.h"

namespace Vantrell::Game {

struct BattlePassProgressionContainer {
    int id = 0;
    int64_t timeSinceStart = 0;
    int64_t timeSinceEnd = 0;
    std::shared_ptr<BattlePassProgression> progression;

    static constexpr auto Fields() {
        return FieldList(Field("i", &BattlePassProgressionContainer::id),
                         Field("s", &BattlePassProgressionContainer::timeSinceStart),
                         Field("e", &BattlePassProgressionContainer::timeSinceEnd),
                         Field("p", &BattlePassProgressionContainer::progression));
    }
};

class BattlePassState {
public:
    struct QuestDay {
        std::shared_ptr<Qelm::BpQuestEntry> Entry;  // null while it isn't open
        Qelm::BpQuestPickerDefinition Picker;
    };
    struct ActivePass {
        const Game::BattlePass& Config;
        BattlePassProgression& Progression;
    };

    static inline Event<> OnActiveBattlePassChanged;  // is chosen again, also when it is the same

    // Progressions that are known keep their objects and handlers. An absent list drops all.
    void SetBattlePassProgressions(std::optional<std::vector<BattlePassProgressionContainer>> battlePassProgress);
    void SetActiveBattlePass();

    std::optional<ActivePass> TryGetActiveBattlePass() const;
    bool HasConfigForActiveRunnerPass() const;
    std::shared_ptr<BattlePassProgression> GetBattlePassProgression(int battlePassId, bool addIfMissing);
    const BattlePassProgressionContainer* GetContainer(int battlePassId) const;

    int QuestCount() const;     // of open days
    int NewQuestCount() const;  // of the active pass, since its list was last looked at

    // What the device remembers of each pass.
    bool HasPremiumClaimableNotification(int id) const;
    void SetPremiumClaimableNotification(int id, bool value);
    bool HasSeenBattlePassIntro(int id) const;
    void SetHasSeenBattlePassIntro(int id, bool value);
    bool HasSeenBattlePass(int id) const;
    void SetHasSeenBattlePass(int id, bool value);
    bool HasLeftBattlePass(int id) const;  // today, after its end and without its last rewards
    void SetHasLeftBattlePass(int id, bool value);
    int LastSeenQuestCount(int id) const;
    void SetLastSeenQuestCount(int id, int count);
    static std::optional<int> TryGetLastStoredProgression(int id);
    static void SetLastStoredProgression(int id, int progress);

    static void Analytics(const BattlePassProgression& progression);  // of what is reached since the last time
    static void AnalyticsSendClaimedNewTierReward(int passId, int stepId, int productId, int amount, bool premium,
                                                  int repeatedStepClaimCount);

    Utils::CallbackList<QuestDay> Quests;

private:
    void Add(BattlePassProgressionContainer container);
    const BattlePass* FindPassWithLeftovers() const;  // the last one of those that have ended

    std::vector<BattlePassProgressionContainer> _battlePassProgressions;
    int _activeBattlePassId = -1;
    std::shared_ptr<BattlePassProgression> _activeProgression;
};

}  // namespace Vantrell::Game
