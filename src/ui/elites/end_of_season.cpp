/*
 * Runs the scene that hands out a season's prize. Load opens it for an unclaimed message, OnStart
 * writes the titles and queues the claim, and the answer to that claim starts the reveal of the
 * parts, each after its own delay. If the claim is lost or refused, the scene unloads. The
 * message's id ties it all together: it is in the request, and it tells this claim's answers from
 * others.
 */
#include "ui/elites/end_of_season.h"

#include <algorithm>
#include <climits>

#include "app/online/missed_answers.h"
#include "app/online/social_server.h"
#include "app/screens/open_screen.h"
#include "foundation/log.h"
#include "foundation/text/ordinals.h"
#include "foundation/text/terms.h"
#include "model/hooks.h"
#include "model/messages/friends.h"
#include "model/season/game_mode_storage.h"
#include "model/social/direct_messages.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "ui/elites/play_window.h"
#include "ui/elites/season_prizes.h"

namespace Vantrell::Game {

const ObjectType<ElitesEndOfSeason> ElitesEndOfSeason::Type{
    "ElitesEndOfSeason",
    BaseScene::Type,
    Required<&ElitesEndOfSeason::_elitesRewardsPresenter>(),
    Required<&ElitesEndOfSeason::_titleText>(),
    Required<&ElitesEndOfSeason::_subTitleText>(),
    Required<&ElitesEndOfSeason::_confetti>(),
    Required<&ElitesEndOfSeason::_waiting>(),
    Required<&ElitesEndOfSeason::_title>(),
    Required<&ElitesEndOfSeason::_subTitle>(),
    Required<&ElitesEndOfSeason::_rewards>(),
    Required<&ElitesEndOfSeason::_continueButton>(),
    Field<&ElitesEndOfSeason::_titleDelay>(),
    Field<&ElitesEndOfSeason::_subTitleDelay>(),
    Field<&ElitesEndOfSeason::_rewardsDelay>(),
    Field<&ElitesEndOfSeason::_confettiDelay>(),
    Field<&ElitesEndOfSeason::_continueButtonDelay>(),
    Operation<&ElitesEndOfSeason::UnLoad>(),
};

// Each new copy of the inbox queues its unclaimed messages again, so one may be claimed by the time its turn comes.
void ElitesEndOfSeason::Load(const ElitesRewardActionData& data, const DirectMessage& message) {
    // The inbox is asked again by id, since the message handed in may be older than its present
    // state. One that is gone or claimed opens nothing.
    const DirectMessages::Message current = Storage::DirectMessages->TryFind(message.Id);
    if (current && !current->RewardClaimed) OpenScreen(ElitesEndOfSeasonArguments{data, message.Id});
}

void ElitesEndOfSeason::UnLoad() { SceneManager::Unload(GetScene()); }

void ElitesEndOfSeason::OnStart() {
    // Taking the arguments empties their place in the world, so a later start without new ones
    // finds no message id and unloads at once.
    _arguments = std::exchange(InWorld<ElitesEndOfSeasonArguments>(), {});
    if (_arguments.MessageId.empty()) return UnLoad();
    SetTitleTexts();
    ClaimRewards();
}

void ElitesEndOfSeason::SetTitleTexts() {
    const bool isGlobal = _arguments.Reward.LeagueType == ElitesLeagueType::Global;
    // For other leagues the texts stay as the scene has them, but the claim still goes out.
    if (!isGlobal && _arguments.Reward.LeagueType != ElitesLeagueType::Division) return;
    const int season = _arguments.Reward.Season;
    // Without a season number the prize is taken to be for the cycle before the present one: in
    // cycle 8 that is 7. The wider type keeps the subtraction from overflowing.
    const int64_t latest = int64_t{Storage::GameModeStorage->ElitesCycleTimeData.ElitesCycleNumber} - 1;
    _titleText->SetParameter("SEASON", season > 0 ? season : latest);
    _titleText->SetTerm("GAME_MODE/ELITES_GLOBAL_AWARD_SUBJECT");
    // Positions count from 0, so 0 becomes place 1. The largest int is lowered first, as adding 1
    // to it would overflow.
    const int place = std::min(_arguments.Reward.Position, INT_MAX - 1) + 1;
    const std::string suffix = Utils::Extensions::TryApplyTranslation(Utils::StringUtils::GetSuffixTerm(place));
    _subTitleText->SetParameter("POSITION", std::to_string(place) + suffix);
    _subTitleText->SetTerm(isGlobal ? "GAME_MODE/ELITES_GLOBAL_AWARD_BODY" : "GAME_MODE/ELITES_DIVISION_AWARD_BODY");
}

void ElitesEndOfSeason::ClaimRewards() {
    SocialServer& server = SocialServer::Instance();
    // This only leaves a note in the log; the claim is queued all the same.
    if (!server.IsConnected())
        Core::Log::Loggers::System.Error("Tried to send claim direct message reward request while not connected.");
    // Subscribed before the claim is queued, so that its loss can't go unheard.
    _losses = SocialServer::OnRequestLost.Subscribe([this](const Request& lost) {
        if (IsOwnClaim(&lost)) UnLoad();
    });
    server.QueueRequest(ClaimDirectMessageRewardRequest{_arguments.MessageId});
}

bool ElitesEndOfSeason::IsOwnClaim(const Request* request) const {
    const auto* claim = request ? request->As<ClaimDirectMessageRewardRequest>() : nullptr;
    // Other messages' claims pass through the same events, so the type alone isn't enough.
    return claim && claim->Id == _arguments.MessageId;
}

void ElitesEndOfSeason::SuccessCallback(const Request* request, const Response& response) {
    if (!IsOwnClaim(request)) return;
    const auto* claim = response.As<ClaimDirectMessageResponse>();
    // An answer of another type counts as an empty reward, and the reveal goes on, so the player
    // still gets the button to leave.
    _elitesRewardsPresenter->SetRewardsViews(claim ? claim->Reward : ItemCounts(), _arguments.Reward);
    _waiting->SetActive(false);
    // The routines run side by side and all delays count from this answer: with 1 and 2 seconds,
    // the second part comes after 2 seconds, not 3.
    StartRoutine(Reveal(_title, _titleDelay));
    StartRoutine(Reveal(_subTitle, _subTitleDelay));
    // The number is read now and passed by value, because the routine goes on after this callback
    // has returned.
    StartRoutine(RevealRewards(request->SequenceNumber.value_or(0)));
    StartRoutine(StartConfettiEffects(_confettiDelay));
    StartRoutine(Reveal(_continueButton, _continueButtonDelay));
}

void ElitesEndOfSeason::ErrorCallback(const Request* request, const Response& response) {
    if (!IsOwnClaim(request)) return;
    Core::Log::Loggers::System.Error("ClaimDirectMessageResponse error when claiming elites rewards. Error code: {0}.",
                                     response.ErrorCode);
    // Nothing has been revealed at this point, not even the continue button, so the scene has to
    // close itself.
    UnLoad();
}

// The part is taken by value, so that the routine keeps its own reference across the wait.
Routine ElitesEndOfSeason::Reveal(Ref<SceneObject> part, float delay) {
    co_await Seconds(delay);
    part->SetActive(true);
}

// Until then the prize counts as unseen, and comes again after the next login.
Routine ElitesEndOfSeason::RevealRewards(int claimNumber) {
    co_await Seconds(_rewardsDelay);
    _rewards->SetActive(true);
    EndReveal(claimNumber);
}

Routine ElitesEndOfSeason::StartConfettiEffects(float delay) {
    co_await Seconds(delay);
    // The confetti gets the position as it came, counted from 0, unlike the place in the subtitle.
    _confetti->StartConfettiEffects(_arguments.Reward.Position, _arguments.Reward.LeagueType);
}

// Has to run before the model uses these two hooks; through them it reaches the Elites' screens
// without knowing their classes.
void ConnectElitesToModel(Hooks& hooks) {
    hooks.RefreshElitesNotification = ElitesNotification::TriggerRefreshElitesNotification;
    hooks.ShowElitesEndOfSeason = ElitesEndOfSeason::Load;
}

}  // namespace Vantrell::Game
