/*
 * Turns what happens in the game, and the state in Storage, into named events and user properties
 * for BaseAnalyticCall. Events about videos start from the parameters that AdInterface gives for
 * the video type. How often a scene was logged is counted in memory, while video watches and their
 * times are device preferences. The methods that read Storage use its parts without testing them,
 * so these must be loaded before the first call.
 */
#include "app/services/kv_analytics.h"

#include <map>

#include "app/services/videos/ad_interface.h"
#include "foundation/text/numbers.h"
#include "model/account/player_account.h"
#include "model/account/progression.h"
#include "model/account/statistics.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/items/item_kinds.h"
#include "model/remote_config.h"
#include "model/social/clans.h"
#include "model/social/friends_state.h"
#include "model/storage.h"
#include "model/store/store.h"
#include "model/store/store_configuration.h"
#include "platform/frame/world_state.h"

namespace Vantrell::Game {

namespace {

// The name under which the count is stored on the device; with another name the count would begin
// anew.
constexpr std::string_view videoWatchesKey = "videoWatchesThisDevice";

// How often LoadScene has logged each scene, by name.
struct EnteredScenes {
    std::map<std::string, int> counts;
};

// The step goes out twice, as text and as the number of the enumerator, so reordering
// OnboardingSetting changes the meaning of stepId.
void LogOnboardingSetting(std::string_view event, OnboardingSetting setting) {
    BaseAnalyticCall::LogEvent(event, {{"step", ToText(setting)}, {"stepId", static_cast<int>(setting)}});
}

void LogRankReached(std::string_view event, int rank, AnalyticsParameters parameters) {
    const std::vector<Rank>& ranks = Config::Game().Ranks;
    // Ranks count from 1 and the list from 0, so rank 1 takes ranks[0]. A rank of 0, or one beyond
    // the list, is still logged, but without a name.
    if (rank >= 1 && rank <= std::ssize(ranks)) parameters.emplace_back("name", ranks[rank - 1].Name);
    BaseAnalyticCall::LogEvent(event, parameters);
}

void LogVideo(std::string_view event, VideoType videoType) {
    BaseAnalyticCall::LogEvent(event, AdInterface::Instance().GetAnalyticsMeta(videoType));
}

// Each video type has its own preference. The setter and the getter both take the key from here,
// so that they agree.
std::string LastWatchedKey(VideoType videoType) { return "lastWatched" + ToText(videoType); }

}  // namespace

bool KVAnalytics::ShouldLogTechnicalEvent() {
    // With a limit of 10 this is true up to 9 games played and false from the 10th on.
    return Storage::Statistics->GetTotalGamesPlayed() < QelmRemoteConfig::LogConnectionEventsGameLimit();
}

void KVAnalytics::LogPlayerAccountData() {
    const Statistics& statistics = *Storage::Statistics;
    const Animals& animals = *Storage::Animals;
    const std::pair<std::string_view, int> numbers[] = {
        {"games_played", statistics.GetGamesPlayed(Qelm::GameMode::QuickPlay, false)},
        {"games_played_2v2", statistics.GetGamesPlayed(Qelm::GameMode::TwoVsTwo, false)},
        {"coins", Storage::Inventory->GetItemCount(Items::Coins)},
        {"gems", Storage::Inventory->GetItemCount(Items::Gems)},
        {"animalsOwned", animals.CountAnimalsOwned()},
        {"friends", Storage::Friends->Friends.Count()},
        {"sumTrophies", animals.GetSumTrophies()},
        {"sumMedals", statistics.SumMedalsCached},
        {"sumAdVideosWatched", VideoWatchesThisDevice()},
        {"accountLevel", Storage::Account->Level()},
        {"highestRankedAnimal", animals.GetHighestRanked()},
        {"highestAnimalRankReached", animals.GetHighestAnimalRankReached()},
        {"highestRankedTeam", statistics.BestMedalsCached},
        {"highestLevelAnimal", animals.GetHighestLevelAnimalId()},
        {"highestAnimalLevel", animals.GetHighestAnimalLevelReached()},
    };
    // User properties are text, so each number is converted. Each goes out in a call of its own,
    // so one that is refused doesn't hold back the rest.
    for (const auto& [name, number] : numbers) BaseAnalyticCall::SetServiceUserProperty(name, ToText(number));
    BaseAnalyticCall::SetServiceUserProperty("inClan", ToText(Storage::Clan->IsInClan()));
}

void KVAnalytics::LogPlayerSessionData(int secondsDuration) {
    const Statistics& statistics = *Storage::Statistics;
    // Two names here are also user properties in LogPlayerAccountData, but GetGamesPlayed gets
    // true here and false there, so the numbers needn't agree.
    BaseAnalyticCall::LogEvent("session_data",
                               {{"duration", secondsDuration},
                                {"games_played", statistics.GetGamesPlayed(Qelm::GameMode::QuickPlay, true)},
                                {"games_played_2v2", statistics.GetGamesPlayed(Qelm::GameMode::TwoVsTwo, true)},
                                {"ads_watched", statistics.GetVideoAdsWatchedThisSession()}});
}

void KVAnalytics::LoadScene(std::string_view sceneName) {
    // A scene that is new to the map starts at 0. With a limit of 3 its first three entries are
    // logged and the fourth returns before it is counted. The limit is read each time, so a raised
    // one lets more through in the same run.
    int& count = InWorld<EnteredScenes>().counts[std::string(sceneName)];
    if (count >= QelmRemoteConfig::SceneLoggerLimit()) return;
    ++count;
    BaseAnalyticCall::LogEvent("load_scene", "sceneName", std::string(sceneName));
}

void KVAnalytics::TryToSecureAccount(std::string_view scene) {
    // The scene becomes part of the event's name and isn't a parameter: "shop" gives
    // "try_to_secure_account_shop".
    BaseAnalyticCall::LogEvent(Format("try_to_secure_account_{0}", scene));
}

void KVAnalytics::OpenAppBcNotification(std::string analyticId) {
    BaseAnalyticCall::LogEvent("open_app_from_notification", "text", std::move(analyticId));
}

void KVAnalytics::OpenAppSceneFromDynamicLink(std::string sceneId) {
    BaseAnalyticCall::LogEvent("open_app_from_dynamic_link", "scene", std::move(sceneId));
}

void KVAnalytics::LogOnboardingStep(int step) { BaseAnalyticCall::LogEvent("onboarding_step", "step", step); }

void KVAnalytics::LogOnboardingShowStep(OnboardingSetting setting) {
    LogOnboardingSetting("onboarding_show_step", setting);
}

void KVAnalytics::LogOnboardingCompleteStep(OnboardingSetting setting) {
    LogOnboardingSetting("onboarding_complete_step", setting);
}

void KVAnalytics::LogAnimalRankUp(int newRank, int animalId) {
    LogRankReached("reach_animal_rank", newRank, {{"value", newRank}, {"id", animalId}});
}

void KVAnalytics::LogTeamRankUp(int newRank) { LogRankReached("reach_team_rank", newRank, {{"value", newRank}}); }

void KVAnalytics::LogAnimalLevelUp(int animalId, int targetLevel, int currencyIdUsed) {
    AnalyticsParameters parameters{{"animalId", ToText(animalId)}, {"level", targetLevel}};
    // A currency other than gems or coins leaves the parameter out.
    if (currencyIdUsed == Items::Gems) parameters.emplace_back("currency", "gems");
    if (currencyIdUsed == Items::Coins) parameters.emplace_back("currency", "coins");
    // These are the balances at the time of the call, so it matters whether the caller logs before
    // or after it takes the price.
    parameters.emplace_back("coinOwned", Storage::Inventory->GetItemCount(Items::Coins));
    parameters.emplace_back("gemOwned", Storage::Inventory->GetItemCount(Items::Gems));
    BaseAnalyticCall::LogEvent("animal_level_up", parameters);
}

void KVAnalytics::LogAnimalEnoughXPToLevelUp(int animalId, int animalExperience) {
    constexpr int lastLevelThatRises = 9;
    const int level = Storage::Animals->GetLevel(animalId);
    // The level is tested first, so no requirement is asked for beyond level 9. Experience that
    // exactly meets the requirement is enough.
    if (level > lastLevelThatRises || animalExperience < StoreConfiguration::GetAnimalExperienceRequiredToLevel(level))
        return;
    // The level sent is the one within reach: an animal at level 8 is logged with 9. LogOnce goes
    // by the event's name, so the first animal that qualifies is the only one logged in a run.
    BaseAnalyticCall::LogEvent("animal_enough_xp", {{"animalId", ToText(animalId)}, {"level", level + 1}},
                               LogOnce::Yes);
}

void KVAnalytics::LogGemVideoClaimed(int accumulatedReward, int dayIndex) {
    BaseAnalyticCall::LogEvent("gem_ad_claimed", {{"day", ToText(dayIndex)}, {"reward", accumulatedReward}});
}

void KVAnalytics::ViewCoins(int coinTier) { BaseAnalyticCall::LogEvent("view_coins", "item_name", ToText(coinTier)); }
void KVAnalytics::BuyCoins(int coinTier) { BaseAnalyticCall::LogEvent("buy_coins", "item_name", ToText(coinTier)); }

void KVAnalytics::ClickedPreviewableItem(std::string itemType, int rarity, int productId, int gemCost) {
    BaseAnalyticCall::LogEvent(
        "preview_item",
        {{"item_type", std::move(itemType)}, {"rarity", rarity}, {"productCost", gemCost}, {"productId", productId}});
}

void KVAnalytics::PressStartToWatchRewardedVideo(VideoType videoType, double secondsSinceLast) {
    // A copy that can be added to, so the time doesn't end up in what AdInterface holds.
    AnalyticsParameters parameters = AdInterface::Instance().GetAnalyticsMeta(videoType);
    parameters.emplace_back("timeSinceLastVideoWatched", secondsSinceLast);
    BaseAnalyticCall::LogEvent("pressed_watch_video", parameters);
}

void KVAnalytics::StartedRewardedVideoNoFill(VideoType videoType) { LogVideo("watched_video_no_fill", videoType); }
void KVAnalytics::CancelledRewardedVideo(VideoType videoType) { LogVideo("watched_video_cancel", videoType); }

void KVAnalytics::GotRewardedVideoReward(VideoType videoType) {
    // Written before it is compared, so the count includes this video. The step from 19 to 20 logs
    // the event, and the 21st video doesn't log it again.
    WritePreference(videoWatchesKey, VideoWatchesThisDevice() + 1);
    if (VideoWatchesThisDevice() == 20) LogVideo("watched_20_or_more_video", videoType);
}

void KVAnalytics::CheckThenLogIfWatchedAllVideosRemaining() {
    const auto last = AdInterface::Instance().GetLastMeta();
    const auto& daily = Storage::Progression->DailyRewards;
    // Nothing is logged if there is no last video to describe, or while a store offer or a daily
    // gem video is still to be had. Missing daily rewards count as none remaining.
    if (!last || Storage::Store->HasAnyAvailableAdOffers() || (daily && daily->RemainingDailyGemVideos > 0)) return;
    BaseAnalyticCall::LogEvent("watched_all_available_videos", *last);
}

int KVAnalytics::VideoWatchesThisDevice() { return ReadPreference<int>(videoWatchesKey); }

void KVAnalytics::SetLastWatchedVideoType(VideoType videoType, DateTime time) {
    // Ticks are stored as text, and TryGetLastWatchedVideoType reads them back as int64_t, so the
    // two must change together.
    WritePreference(LastWatchedKey(videoType), ToText(time.Ticks()));
}

std::optional<DateTime> KVAnalytics::TryGetLastWatchedVideoType(VideoType videoType) {
    const auto ticks = ParseNumber<int64_t>(ReadPreference<std::string>(LastWatchedKey(videoType)));
    // Text that can't be read as a number gives no time at all, so the caller can tell it from a
    // real one.
    return ticks ? std::optional(DateTime::FromTicks(*ticks)) : std::nullopt;
}

}  // namespace Vantrell::Game
