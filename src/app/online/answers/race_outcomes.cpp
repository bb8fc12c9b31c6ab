/*
 * Takes in what the server says of a finished race and tells the player in a dialogue, unless the
 * results or that same dialogue already do. Hear sorts the answers: one may refresh tickets or the
 * party, ask for the account, or leave a dialogue for the main menu. The id of the last race the
 * player knows is kept in a preference, which the dialogue's button writes through
 * CountRaceOutcomeAsSeen and which Hear reads when an outcome comes again.
 */
#include "app/online/answers/race_outcomes.h"

#include <algorithm>

#include "app/online/answer_table.h"
#include "app/online/menu_news.h"
#include "app/online/social_server.h"
#include "app/party/party_module.h"
#include "app/screens/modal_dialogue.h"
#include "model/account/player_account.h"
#include "model/items/item_kinds.h"
#include "model/match/game_session_data.h"
#include "model/messages/profiles.h"
#include "model/messages/purchases.h"
#include "model/preference.h"
#include "model/storage.h"
#include "platform/frame/world_state.h"

namespace Vantrell::Game {

namespace {

constexpr std::string_view lastKnownKey = "lastKnownRaceOutcome";

// The match whose dialogue was put up last. The id stays after the dialogue has closed, so Hear
// asks ModalDialogue::IsShowing as well.
struct ShownOutcome {
    std::string matchId;
};

// The results tell more than a sentence can.
bool IsLeftToResults(const std::string& matchId) {
    const Match* match = Storage::GameSessionData->GetMatch();
    return match && match->matchId == matchId;
}

// Format writes the minus itself: 5 becomes "+5", while -3 stays "-3" and 0 stays "0".
std::string Signed(int amount) { return Format(amount > 0 ? "+{0}" : "{0}", amount); }

std::string TermOfOutcome(const RaceOutcomeResponse& outcome) {
    constexpr std::string_view places[] = {"IN_GAME/OUTCOME_FIRST", "IN_GAME/OUTCOME_SECOND", "IN_GAME/OUTCOME_THIRD",
                                           "IN_GAME/OUTCOME_LAST"};
    if (outcome.Mode == Qelm::GameMode::TwoVsTwo)
        return outcome.HasWon ? "IN_GAME/OUTCOME_TEAM_WON" : "IN_GAME/OUTCOME_TEAM_LOST";
    // Places count from 1 and the array from 0, so place 2 reads entry 1. The clamp keeps the
    // index within the four terms: place 6 reads the last one.
    return std::string(places[std::clamp<size_t>(outcome.Place, 1, std::size(places)) - 1]);
}

bool IsKnown(const RaceOutcomeResponse& outcome) {
    return ReadPreference<std::string>(lastKnownKey) == outcome.MatchId;
}

void Tell(const RaceOutcomeResponse& outcome) {
    const auto show = [&](std::string body, TermParameters parameters) {
        const ModalDialogue::Option accept("MISC/OK", std::bind_front(CountRaceOutcomeAsSeen, outcome.MatchId));
        ModalDialogue::Show("IN_GAME/OUTCOME_HEADER", std::move(body), accept, {}, {}, {}, std::move(parameters));
    };
    const std::string told = TermOfOutcome(outcome);
    if (outcome.Mode == Qelm::GameMode::Elites)
        return show("IN_GAME/OUTCOME_ELITES", {{"OUTCOME", told}, {"POINTS", Signed(outcome.ElitesPoints)}});
    // Medals are looked at before trophies, so a race that changed medals names both, even where
    // the trophies read "0".
    if (outcome.Medals != 0) {
        return show("IN_GAME/OUTCOME_MEDALS",
                    {{"OUTCOME", told}, {"TROPHIES", Signed(outcome.Trophies)}, {"MEDALS", Signed(outcome.Medals)}});
    }
    if (outcome.Trophies == 0) return show(told, {});
    show("IN_GAME/OUTCOME_TROPHIES", {{"OUTCOME", told}, {"TROPHIES", Signed(outcome.Trophies)}});
}

// The party and the record of two who race together have heard of no results, either.
void RefreshParty(Qelm::GameMode mode) {
    const Party* party = PartyModule::TryGetParty();
    if (!party) return;
    PartyModule::Instance().ShowOwnTrophies();
    if (mode != Qelm::GameMode::TwoVsTwo) return;
    for (const std::string& id : party->GetPlayerIds()) {
        if (id != Storage::Account->PlayerId()) SocialServer::Instance().SendRequest(GetTeamInfoForPopupRequest{id});
    }
}

// The model has counted one less since the search, unless a login came in between. The account does so from now on.
void RefreshTickets(Qelm::GameMode mode) {
    if (mode != Qelm::GameMode::Elites) return;
    SocialServer::Instance().SendRequest(GetCurrencyAmountRequest{Items::ElitesTickets});
}

void Hear(Answer<RaceOutcomeResponse> news) {
    const RaceOutcomeResponse& outcome = *news;
    // An outcome that isn't in the account yet doesn't count as known, whatever the preference
    // says, so that it gets as far as AskForAccount below.
    const bool isKnown = outcome.IsInAccount && IsKnown(outcome);
    if (isKnown) CountRaceOutcomeAsSeen(outcome.MatchId);  // of which the server hasn't heard
    if (IsLeftToResults(outcome.MatchId)) return RefreshTickets(outcome.Mode);
    RefreshParty(outcome.Mode);
    if (!outcome.IsInAccount) return SocialServer::Instance().AskForAccount();
    if (isKnown) return;
    if (ModalDialogue::IsShowing() && InWorld<ShownOutcome>().matchId == outcome.MatchId) return;
    TellAtMenu(outcome.MatchId, [outcome] {
        InWorld<ShownOutcome>().matchId = outcome.MatchId;
        Tell(outcome);
    });
}

}  // namespace

void AddRaceAnswers(AnswerTable& table) { table.On<RaceOutcomeResponse>({Hear}); }

void CountRaceOutcomeAsSeen(const std::string& matchId) {
    // Written before the connection is looked at: offline, the preference alone remembers, and
    // Hear sends the request once the outcome comes again.
    WritePreference(lastKnownKey, matchId);
    SocialServer& server = SocialServer::Instance();
    if (server.IsConnectedAndAuthenticated()) server.SendRequest(KnowsRaceOutcomeRequest{matchId});
}

void AskForLostRace() {
    GameSessionData& race = *Storage::GameSessionData;
    if (!std::exchange(race.IsLost, false)) return;
    // Hear leaves an outcome to the results as long as its match is stored, so the match has to go
    // before the account is asked for.
    race.SetMatch({});
    SocialServer::Instance().AskForAccount();
}

}  // namespace Vantrell::Game
