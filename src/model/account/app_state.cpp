/*
 * Keeps the set of things the player is busy with, and decides when a dialogue may ask for
 * something. The decisions weigh statistics, the account and the remote configuration against what
 * is stored on the device. They record nothing themselves: whoever shows the rating dialogue has
 * to call RateAppDone, whose version and date ShouldShowRateApp compares the next time.
 */
#include "model/account/app_state.h"

#include "foundation/services/device.h"
#include "foundation/time/clock.h"
#include "model/account/game_settings.h"
#include "model/account/player_account.h"
#include "model/account/statistics.h"
#include "model/match/game_session_data.h"
#include "model/remote_config.h"
#include "model/storage.h"

namespace Vantrell::Game {

namespace {

// Only a player who has done well is asked for a rating, and a new one only after a win with a team.
bool IsInTheMoodToRate() {
    const int total = Storage::Statistics->GetTotalGamesPlayed();
    const int place = Storage::GameSessionData->GetFinishPosition();
    const bool enoughForAWinner = total >= QelmRemoteConfig::RateAppGeneralMinTotalGamesFirst();
    if (Storage::GameSettings->IsTeamGameMode()) return place <= 1 && enoughForAWinner;
    // Second and third place need only the last minimum, but a win needs both. If the first were
    // 10 and the other 5, a player with 7 games would be asked after coming second, but not after
    // winning.
    if (place > 3 || (place == 1 && !enoughForAWinner)) return false;
    return total >= QelmRemoteConfig::RateAppGeneralMinTotalGamesOther();
}

}  // namespace

void AppState::AddUserState(UserState bits) {
    _currentUserState = _currentUserState | bits;
    OnUserStateChangedEvent.Raise(_currentUserState);
}

void AppState::RemoveUserState(UserState bits) {
    // Clears the given bits and leaves the rest: 34 (Recording and WatchingVideo) without 2 is 32.
    _currentUserState = static_cast<UserState>(static_cast<int>(_currentUserState) & ~static_cast<int>(bits));
    OnUserStateChangedEvent.Raise(_currentUserState);
}

bool AppState::UserTemporaryPaused() const {
    using enum UserState;
    return IsUser(Recording) || IsUser(SharingSocialMedia) || IsUser(ViewingAchievements) || IsUser(WatchingVideo);
}

bool AppState::ShouldShowRateApp() const {
    if (Storage::Account->Level() < QelmRemoteConfig::RateAppGeneralLevelRequirement()) return false;
    if (Storage::Statistics->GetTotalGamesPlayedThisSession() < QelmRemoteConfig::RateAppGeneralMinSessionGames())
        return false;
    if (!IsInTheMoodToRate() || RateAppVersion() == Current<Device>().AppVersion()) return false;
    const DateTime next = NextRateAppDate();  // before the clock is asked: without a date, it is this moment
    return Current<Clock>().UtcNow() >= next;
}

void AppState::RateAppDone(bool neverAgain) {
    const TimeSpan snooze = TimeSpan::FromDays(QelmRemoteConfig::RateAppLaterSnoozeInDays());
    _rateAppVersion.Set(Current<Device>().AppVersion());
    // The version is stored in either case, so when the snooze is over, the player still isn't
    // asked before the app's version has changed too.
    _nextRateAppDate.Set(neverAgain ? DateTime::MaxValue : Current<Clock>().UtcNow() + snooze);
}

DateTime AppState::NextRateAppDate() const { return _nextRateAppDate.ValueOr(Current<Clock>().UtcNow()); }

bool AppState::ShouldShowProtectAccount() const {
    if (Storage::Account->HasLinkedGoogleId || Storage::Account->HasLinkedAppleId) return false;
    // Reckoned in 64 bits, as the configured minimum may be so far below zero that the difference
    // doesn't fit an int.
    const int64_t beyondMinimum =
        int64_t{Storage::Statistics->GetTotalGamesPlayed()} - QelmRemoteConfig::ProtectAccountPopupMinGames();
    if (beyondMinimum < 0) return false;
    const int interval = QelmRemoteConfig::ProtectAccountPopupIntervalGames();
    // With a minimum of 10 and an interval of 5, the answer is yes at 10, 15 and 20 games. An
    // interval of 0 leaves only the 10, and must not reach the division.
    return interval == 0 ? beyondMinimum == 0 : beyondMinimum % interval == 0;
}

bool AppState::ShouldShowFlippedControlModalDialogue() const {
    if (HasSeenFlippedControlPopup) return false;
    const auto age = Storage::Account->TryGetAccountAge();
    // An unknown age counts as too old, while exactly five days still passes.
    if (!age || *age > TimeSpan::FromDays(5)) return false;
    // Where the limit is switched on, only players who have had the cross-promotion reward are
    // asked.
    return QelmRemoteConfig::ShowFlipControllerPopup() &&
           (!QelmRemoteConfig::ShowFlipControllerOXALimit() || HasGottenCrossPromoReward.Value());
}

}  // namespace Vantrell::Game
