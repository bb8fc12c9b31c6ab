/*
 * Shows trophies or medals within the bounds of a rank, at rest or as a gain after a race.
 * PlayRanks plays a stage for each rank from RankFrom to RankTo: a rank that is passed fills the
 * bar and may open the rank-up screen, after which coins and gems fly to their tabs, and the last
 * one stops at the new total. The final rank has no end, so there only the number moves.
 * TeamMedalBar takes its emblems from the medal ranks instead.
 */
#include "avatars/players/bars/trophy_bar.h"

#include <climits>

#include "app/audio/ui_sounds.h"
#include "model/config/game_configuration.h"
#include "model/items/item_kinds.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "widgets/currency/flying_reward.h"
#include "widgets/screens/screen_arguments.h"

namespace Vantrell::Game {

namespace {

constexpr float secondsInsteadOfCelebration = 0.3f, secondsBeforeRewardsFly = 0.25f;

// Trophies and medals go through the same ranks.
int GetRankStart(int rank) { return GameConfiguration::GetLevelTrophyMin(rank); }
// The configured maximum counts from the start of the rank: a start of 200 and a maximum of 100
// end at 300.
int GetRankEnd(int rank) { return GetRankStart(rank) + GameConfiguration::GetLevelTrophyMax(rank); }

}  // namespace

const ObjectType<PlayerTrophyBar> PlayerTrophyBar::Type{
    "PlayerTrophyBar",
    PostRaceBar::Type,
    Field<&PlayerTrophyBar::_sceneOpenType>(),
    Field<&PlayerTrophyBar::_onTrophyBarFilled>(),
    Field<&PlayerTrophyBar::_rankIcon>(),
    Field<&PlayerTrophyBar::_clearStyleObjects>(),
    Field<&PlayerTrophyBar::_normalStyleObjects>(),
    Field<&PlayerTrophyBar::_juiceFrom>(),
    Field<&PlayerTrophyBar::_coinTab>(),
    Field<&PlayerTrophyBar::_gemTab>(),
};

const ObjectType<TeamMedalBar> TeamMedalBar::Type{"TeamMedalBar", PlayerTrophyBar::Type};

// At rest

void PlayerTrophyBar::Set(int rank, int trophies, int min, int max, PlayerId playerId) {
    const float share = ShareOfRange(trophies, min, max);
    Initialize(min, max, trophies, share, share);
    if (max < min) SetText(trophies);  // the final rank has no end to cap the number at
    UpdateIcon(rank, playerId);
}

// Set replaces the text only in a rank without an end; here the plain count is shown in any rank.
void PlayerTrophyBar::SetStanding(int rank, int trophies, PlayerId playerId) {
    Set(rank, trophies, GetRankStart(rank), GetRankEnd(rank), playerId);
    SetText(trophies);
}

void PlayerTrophyBar::UpdateIcon(int rankId, PlayerId playerId) {
    // If there is no emblem for the rank, the icon keeps its sprite.
    const RankEmblem* emblem = _rankIcon ? FindEmblem(rankId, playerId) : nullptr;
    if (emblem) _rankIcon->SetSprite(emblem->Emblem);
}

const RankEmblem* PlayerTrophyBar::FindEmblem(int rankId, PlayerId playerId) const {
    // Ranks below 1 borrow the emblem of rank 1.
    return QelmSpriteMapper::Instance().TryGetTrophyRankEmblem(std::max(rankId, 1), playerId);
}

const RankEmblem* TeamMedalBar::FindEmblem(int rankId, PlayerId) const {
    return QelmSpriteMapper::Instance().TryGetMedalRankEmblem(rankId);
}

void PlayerTrophyBar::SetText(const std::string& text) { Utils::Extensions::SetTextSafe(Text(), text); }

void PlayerTrophyBar::SetClearStyle(bool clear) {
    for (const auto& object : _clearStyleObjects) Utils::Extensions::SafeSetActive(object, clear);
    for (const auto& object : _normalStyleObjects) Utils::Extensions::SafeSetActive(object, !clear);
}

// After a race

void PlayerTrophyBar::PlayTickSound() const { PlayUiSound("TrophiesTickPostGame"); }

void PlayerTrophyBar::DoSequence(TrophyGain gain, Action onComplete) {
    // The icon is set before `gain` is moved away.
    UpdateIcon(gain.RankFrom);
    StartSequence(PlayRanks(std::move(gain), std::move(onComplete)));
}

// `gain` is taken by value, so that it lives in the coroutine across the waits between stages.
Routine PlayerTrophyBar::PlayRanks(TrophyGain gain, Action onComplete) {
    int trophies = gain.TrophiesFrom;
    // With ranks 3 to 5 starting at 200, 300 and 400, a gain from 280 to 430 plays 280 to 300, 300
    // to 400 and 400 to 430. If RankTo is below RankFrom, no stage is played and onComplete
    // follows at once.
    for (int rank = gain.RankFrom; rank <= gain.RankTo; ++rank) {
        rank < gain.RankTo ? QueueRankUp(rank, trophies, gain) : QueueLastRank(rank, trophies, gain.TrophiesTo);
        co_await PlayStage();
        trophies = GetRankEnd(rank);
    }
    if (onComplete) onComplete();
}

void PlayerTrophyBar::QueueRankUp(int rank, int trophiesFrom, const TrophyGain& gain) {
    const int end = GetRankEnd(rank);
    PrepareStage(_sequencing, GetRankStart(rank), end, trophiesFrom, end);
    QueueCount(_sequencing, 1, end);
    QueueFlashIn(_sequencing);
    // The icon goes straight to the rank that the whole gain reaches: on the way from 3 to 5 it
    // shows 5 once rank 3 is full.
    QueueAction([this, reached = gain.RankTo] {
        UpdateIcon(reached);
        if (GameConfiguration::IsFinalTrophyRank(reached)) SetTextFormat("{0}");
    });
    // Queued ahead of the new cap, so the bar stays full while the celebration is open.
    if (_sceneOpenType != SceneOpenType::Default) QueueCelebration(rank, gain);
    // Trophies count on across ranks, so the fill returns to 0 but the number stays at `end`,
    // unlike on PlayerLevelBar, where both start again.
    QueueSetCapValues(0, GetRankEnd(rank + 1)).QueueFillImmediate(0, end);
    QueueFlashOut(_sequencing);
}

void PlayerTrophyBar::QueueCelebration(int rank, const TrophyGain& gain) {
    const bool isTeam = _sceneOpenType == SceneOpenType::MedalRank;
    // A team's rank without rewards opens no screen, only a short pause.
    if (isTeam && gain.Rewards.empty()) {
        QueueWait(secondsInsteadOfCelebration);
        return;
    }
    // For a team the elite flag follows from the rank it reaches, for a player it comes with the
    // gain.
    const RankUpArguments rankUp{
        .OldRank = rank,
        .NewRank = rank + 1,
        .IsTeamRankUp = isTeam,
        .ReachedEliteForFirstTime =
            isTeam ? rank + 1 == GameConfiguration::GetMaxRank() : gain.FirstTimeReachedElitesWithAnAnimal,
        .AnimalName = isTeam ? "Duo Partner" : gain.AnimalName,
    };
    QueueAction([=, this] {
        if (!isTeam && _onTrophyBarFilled) _onTrophyBarFilled->Raise();
        OpenScreen(rankUp);
    });
    // The queue stands still while the rank-up screen is loaded, so the rewards and the next stage
    // come after it.
    QueueWaitUntil([] { return !SceneManager::IsSceneLoaded(Scene::RankUp); });
    QueueAction([this, rewards = gain.Rewards] { JuiceRewards(rewards); });
}

void PlayerTrophyBar::QueueLastRank(int rank, int trophiesFrom, int trophiesTo) {
    if (GameConfiguration::IsFinalTrophyRank(rank)) {
        SetTextFormat("{0}");
        // INT_MAX stands in for the end that this rank lacks. The fill stays at 0 and only the
        // text counts up, with the same delay and duration as in other ranks.
        Initialize(0, INT_MAX, trophiesFrom, 0, 0);
        QueueWait(_sequencing.Delay).QueueFillTextOnly(trophiesTo).SetDuration(_sequencing.FillDuration);
    } else {
        PrepareStage(_sequencing, GetRankStart(rank), GetRankEnd(rank), trophiesFrom, trophiesTo);
        QueueCount(_sequencing, ShareOfRange(trophiesTo, GetRankStart(rank), GetRankEnd(rank)), trophiesTo);
    }
    QueueWait(_sequencing.EndDelay);
}

void PlayerTrophyBar::JuiceRewards(const ItemCounts& rewards) {
    for (const auto& [itemId, amount] : rewards) {
        // Only coins and gems have a tab to fly to; other rewards are passed over here, as are
        // those whose tab isn't set.
        SceneObject* tab = itemId == Items::Coins ? _coinTab.Get() : itemId == Items::Gems ? _gemTab.Get() : nullptr;
        if (!tab) continue;
        // The tab is switched on first, as it is the target of the flight.
        tab->SetActive(true);
        FlyReward(
            _juiceFrom ? *_juiceFrom : GetTransform(),
            {.ProductId = itemId, .Amount = amount, .To = &tab->GetTransform(), .Delay = secondsBeforeRewardsFly});
    }
}

}  // namespace Vantrell::Game
