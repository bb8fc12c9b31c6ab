// The account of a player who is signed in: name, icon, teams, experiments, and its deletion.
#include "model/messages/account.h"

#include "app/online/answer_table.h"
#include "app/online/social_server.h"
#include "app/party/party_module.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/open_screen.h"
#include "app/services/analytic_call.h"
#include "app/services/singularity.h"
#include "foundation/time/whole_seconds.h"
#include "foundation/within_int.h"
#include "model/account/player_account.h"
#include "model/account/statistics.h"
#include "model/items/inventory.h"
#include "model/match/teams_state.h"
#include "model/messages/profiles.h"
#include "model/social/clans.h"
#include "model/storage.h"
#include "model/store/reward_map.h"

namespace Vantrell::Game {

namespace {

// Takes the price that the answer names, if it is in name changes or gems. With currency 0 and
// cost 0 one name change is used up; another currency, or 0 with a cost, takes nothing.
void PayForName(int currencyId, int cost) {
    if (currencyId == Items::NameChange || currencyId == Items::Gems) Storage::Inventory->RemoveItem(currencyId, cost);
    if (currencyId == 0 && cost == 0) Storage::Inventory->RemoveItem(Items::NameChange, 1);
}

// Runs when the server has agreed, so nothing has to be undone. The name is held in several
// places, which must change together: the account, the player's card in the party and the entry
// among the clan's members.
void Rename(Answer<ChangeUsernameResponse> name) {
    PlayerAccount& account = *Storage::Account;
    account.SetUsername(name->Username);
    account.SetUsernameCode(name->UsernameCode);
    PayForName(name->CurrencyUsed, name->Cost);
    PartyModule::Instance().ChangeOwnCard([&](PartyModule::Card& card) {
        card.set_username(name->Username);
        card.set_usernamecode(name->UsernameCode);
    });
    BaseAnalyticCall::LogEvent("set_username");
    if (!account.IsOnboardingStepCompleted(OnboardingSetting::SetUsername)) {
        account.SetIsOnboardingStepCompleted(OnboardingSetting::SetUsername, true);
    }
    // Null if the player isn't among the known members.
    if (const auto member = Storage::Clan->GetClanMember(account.PlayerId())) member->Username = name->Username;
}

// Shown for each refusal, also for the codes that the row lists as expected: those merely keep the
// warning out of the log.
void ExplainRefusedName(Answer<ChangeUsernameResponse> refusal) {
    const bool isRude = refusal.ErrorCode() == ChangeUsernameResponse::ProfanityErrorCode;
    ModalDialogue::Show("CHANGE_USERNAME/CHANGE_ERROR_HEADER",
                        isRude ? "SETTINGS/PROFANITY_BODY" : "CHANGE_USERNAME/CHANGE_ERROR_BODY");
}

// The refusal doesn't say which icon was active before, so the default one takes its place.
void UndoIcon(Answer<ChangePlayerIconResponse>) {
    ModalDialogue::Show("SHARED/ERROR", "PLAYER_PROFILE/INFO_ERROR_PLAYERICON");
    Storage::Inventory->Icons.SetActiveIcon(Items::DefaultPlayerIcon);
}

void TellOfDeletion(Answer<ScheduledForDeletionResponse> notice) {
    // Stands in for a negative number of seconds: -1 gives 30 days, or 2,592,000 seconds. 0 is
    // kept as it is.
    constexpr int64_t usualWait = Core::Utils::TimeUtils::DaysToSeconds(30);
    OpenScreen(ScheduledDeletionArguments{notice->SecondsRemaining < 0 ? usualWait : notice->SecondsRemaining},
               LoadMode::Single);
}

void StoreRemainingReports(Answer<RequestRemainingReportsResponse> answer) {
    // Without a status the old number stays; a status without a number counts as none remaining.
    if (const auto& status = answer->CurrentReportStatus)
        Storage::Account->RemainingReports = status->RemainingReports.value_or(0);
}

// Teams

void RememberOwnMedals(Answer<GetPlayerProfileFor2v2TeamsResponse> answer) {
    const auto* request = answer.To<GetPlayerProfileFor2v2TeamsRequest>();
    // The same answer also comes for other players' profiles, whose medals must not end up in the
    // own statistics. An empty list leaves the cached figures alone.
    if (!request || request->PlayerId != Storage::Account->PlayerId() || answer->Teams.empty()) return;
    // The best starts from the cached one and can't fall; the sum is counted anew. With 50 cached
    // and teams of 30 and 40, the best stays 50 and the sum becomes 70.
    int best = Storage::Statistics->BestMedalsCached, sum = 0;
    for (const Team2v2LeaderBoardEntry& team : answer->Teams) {
        best = std::max(best, team.Medals);
        sum = SumWithinInt(sum, team.Medals);
    }
    Storage::Statistics->BestMedalsCached.Set(best);
    Storage::Statistics->SumMedalsCached.Set(sum);
}

void StoreTeam(Answer<GetTeamInfoForPopupResponse> answer) {
    const auto* request = answer.To<GetTeamInfoForPopupRequest>();
    // The teammate is taken from the request, so without it there is no pair to store under.
    if (!request) return;
    const TeamsState::PlayerIds pair{Storage::Account->PlayerId(), request->TeammateId};
    const auto& known = answer->Team;
    // The server knows no such team: it is entered with zeros.
    if (!known) return void(Storage::Teams->AddNewTeam(pair, 0, 0, 0, 0, 0));
    Team& team = Storage::Teams->GetOrCreateTeam(pair);
    // The whole team is overwritten, so its PlayerIds are handed back in. The event comes after
    // that, and its followers see the new figures.
    team = {team.PlayerIds, known->Medals, known->Rank, known->BestMedals, known->Wins, known->Losses};
    Storage::Teams->OnTeamChangeEvent.Raise(team);
}

}  // namespace

void AddAccountAnswers(AnswerTable& table) {
    using Name = ChangeUsernameResponse;
    // In the order of Row: Execute, ExecuteFailed, ExpectedCodes.
    table.On<Name>({Rename,
                    ExplainRefusedName,
                    {Name::NoNameChangeCode, Name::InsufficientCurrencyCode, Name::ProfanityErrorCode,
                     Name::CooldownNotDoneCode}});
    table.On<ChangePlayerIconResponse>({.ExecuteFailed = UndoIcon});
    // Once the server has accepted the deletion, the game starts anew. A refusal is just logged.
    table.On<ScheduleDeletionResponse>({[](auto) { Singularity::ShutdownRestart(); }});
    table.On<ScheduledForDeletionResponse>({TellOfDeletion});
    table.On<GetExperimentAssignmentsResponse>(
        {[](auto answer) { Storage::Abba->SetExperiments(answer->Experiments); }});
    table.On<RequestRemainingReportsResponse>({StoreRemainingReports});
    table.On<GetPlayerProfileFor2v2TeamsResponse>({RememberOwnMedals});
    table.On<GetTeamInfoForPopupResponse>({StoreTeam});
}

}  // namespace Vantrell::Game
