/*
 * Checks that whatever the server gives the player is also shown to them, and that nothing is
 * shown that never came. Watch reads the server's kept answers and adds their rewards to what
 * came; Count adds what a reward screen has unpacked to what was shown. Both write to one Tally
 * that is kept in the world. CompareWithWhatCame lets late answers arrive, presses the reward
 * screen away, holds the two counts against each other and empties them for the next stretch.
 */
#include "journeys/reveal_check.h"

#include <gtest/gtest.h>

#include "app/screens/scene_manager.h"
#include "model/account/player_account.h"
#include "model/items/item_kinds.h"
#include "model/messages/animals.h"
#include "model/messages/friends.h"
#include "model/messages/request_maps.h"
#include "model/messages/rewards.h"
#include "platform/frame/world_state.h"
#include "ui/rewards/item_reward.h"
#include "ui/rewards/unlocks.h"

namespace Vantrell::Game {

namespace {

// The bounds for what the reward screen may show of an item: at least ForTheScreen, at most All.
struct Gain {
    int All = 0;
    int ForTheScreen = 0;  // that no other screen tells of
};

// Belongs to one player. LastAnswer is the highest number counted so far and outlives a
// comparison, so that old answers aren't counted again.
struct Tally {
    std::string PlayerId;
    int LastAnswer = 0;
    std::map<int, Gain> Came;  // by item
    std::map<int, int> Shown;
};

struct Haul {
    ItemCounts Rewards;
    bool HadBaskets = false;
};

// An answer of a kind that isn't listed gives an empty haul. A new message with rewards needs a
// line here, or what it brings looks as if it was shown without having come.
Haul ReadHaul(const Response& answer) {
    const auto haul = [](const auto& one) { return Haul{one.RewardMap, !one.UnpackOperations.empty()}; };
    if (const auto* one = answer.As<PurchaseItemResponse>()) return haul(*one);
    if (const auto* one = answer.As<ApplyProductResponse>()) return haul(*one);
    if (const auto* one = answer.As<ClaimBattlePassRewardResponse>()) return haul(*one);
    if (const auto* one = answer.As<ClaimAllBattlePassRewardsResponse>()) return haul(*one);
    if (const auto* one = answer.As<ClaimRunnersRoadRewardResponse>()) return {one->Reward};
    if (const auto* one = answer.As<LevelUpAnimalResponse>()) return {one->Rewards};
    if (const auto* one = answer.As<ClaimDirectMessageResponse>()) return {one->Reward};
    if (const auto* one = answer.As<ClaimDailyRewardResponse>()) return {one->RewardMap};
    return {};
}

bool IsShownElsewhere(int id, const Haul& haul) {
    const bool isMoney = ItemKinds::IsCurrency(id) || ItemKinds::IsPawTokenDoubler(id);
    // Money that comes alone and without baskets may stay off the reward screen: 50 coins give All
    // 50 and ForTheScreen 0, so anything from 0 to 50 shown will pass. With a second item in the
    // same haul, all 50 must be shown.
    return (isMoney && haul.Rewards.size() == 1 && !haul.HadBaskets) || ItemKinds::IsPowerup(id) ||
           SceneManager::IsSceneLoaded(Scene::ElitesEndOfSeason);
}

bool IsThing(int id) {
    return !ItemKinds::IsAnimalUpgrade(id) && !ItemKinds::IsBattlePassTier(id) && !ItemKinds::IsBattlePassUpgrade(id) &&
           !FindUnlock(id);
}

}  // namespace

// Has to run often enough to see each answer while the server still keeps it; one that is dropped
// between two calls is missed.
void RevealCheck::Watch() const {
    Tally& tally = InWorld<Tally>();
    const std::string& playerId = Storage::Account->PlayerId();
    if (playerId.empty()) return;  // until the login of a device that was cleared, which may bring the same player back
    // Another player starts from nothing, with LastAnswer at 0 as well.
    if (tally.PlayerId != playerId) tally = {playerId};
    // The server's view: its last answers may reach the player when it is gone.
    const Backend::World* world = _game.Server ? &_game.Server->GetWorld() : nullptr;
    const Backend::Player* player =
        world && world->Sessions.contains(playerId) ? world->Players.Find(playerId) : nullptr;
    for (const Backend::KeptAnswer& kept : player ? player->KeptAnswers : std::vector<Backend::KeptAnswer>()) {
        // Answers stay on the server for a while and are met again at each call. With LastAnswer
        // at 7, of the answers 6, 7 and 8 only the last is read. This relies on rising numbers.
        if (kept.Number <= tally.LastAnswer) continue;
        tally.LastAnswer = kept.Number;
        const Haul haul = ReadHaul(RequestMaps::Normal.Parse(kept.Answer.json));
        for (const auto& [id, count] : haul.Rewards) {
            tally.Came[id].All += count;
            if (!IsShownElsewhere(id, haul)) tally.Came[id].ForTheScreen += count;
        }
    }
}

void RevealCheck::Count(const UnpackOperation& seen) const {
    for (const auto& [id, count] : seen.Rewards) InWorld<Tally>().Shown[id] += count;
}

int RevealCheck::CompareWithWhatCame() const {
    _game.WaitForConnection();
    _game->RunFor(5);  // an answer may still be on a slow way
    for (int presses = 0; SceneManager::IsSceneLoaded(Scene::ItemReward); ++presses) {
        // Gives up after 301 presses, so that a screen which never closes fails the test and
        // doesn't hang it.
        if (presses > 300) throw std::runtime_error("The reward screen doesn't end");
        _game->Press(Key::Escape);
        _game->RunFrames(10);
    }
    _game->RunFrames(2);
    Tally& tally = InWorld<Tally>();
    // The bare index makes an empty entry for items that were shown but never came. The loop below
    // goes over Came, and would pass them by otherwise.
    for (const auto& [id, count] : tally.Shown) tally.Came[id];
    for (const auto& [id, came] : tally.Came) {
        const int shown = tally.Shown[id];
        if (!IsThing(id)) continue;
        EXPECT_GE(shown, came.ForTheScreen) << "Of item " << id << " some came without a word";
        EXPECT_LE(shown, came.All) << "Of item " << id << " more was shown than came";
    }
    tally.Shown.clear();
    // Returns how many different items were met, including those that aren't compared, so that a
    // caller can tell a check of something from a check of nothing.
    return static_cast<int>(std::exchange(tally.Came, {}).size());
}

}  // namespace Vantrell::Game
