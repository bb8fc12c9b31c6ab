/*
 * Lets the player pick reasons and sends one report about a player, a clan or a line of chat. The
 * load functions pack the subject into ReportArguments, and which of its parts are filled decides
 * the context, from which both the opening event and the kind of request follow. OnStart has to
 * fetch the subject before anything else reads it. The switches feed GetReportReasons, which
 * controls the button and is read again on sending. The answers come back through the two
 * callbacks, and the answer to a report closes the screen.
 */
#include "ui/profile/report_scene.h"

#include "app/online/social_server.h"
#include "app/party/party_module.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/open_screen.h"
#include "model/account/player_account.h"
#include "model/messages/profiles.h"
#include "model/social/clans.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "widgets/button/qelm_button.h"
#include "widgets/labels/player_words.h"

namespace Vantrell::Game {

const ObjectType<ReportScene> ReportScene::Type{
    "ReportScene",
    BaseScene::Type,
    Required<&ReportScene::_nameTerm>(),
    Required<&ReportScene::_remainingText>(),
    Required<&ReportScene::_reportButton>(),
    Required<&ReportScene::_toggleButtonVerbalAbuse>(),
    Required<&ReportScene::_toggleButtonInappropriateUsername>(),
    Required<&ReportScene::_toggleButtonScamming>(),
    Required<&ReportScene::_toggleButtonInappropriateClanMotd>(),
    Field<&ReportScene::OnAwake_ReportClan>(),
    Field<&ReportScene::OnAwake_ReportMyClan>(),
    Field<&ReportScene::OnAwake_ReportClanChat>(),
    Field<&ReportScene::OnAwake_ReportPlayerChat>(),
    Field<&ReportScene::OnAwake_ReportPlayer>(),
    Operation<&ReportScene::UpdateReportButton>(),
    Operation<&ReportScene::Report>(),
};

namespace {

// Comparing the ids comes first, so for the player's own id nothing opens and the result is false.
// The subject is moved only after the comparison has read it.
bool OpenReport(ReportArguments subject) {
    return subject.PlayerId != Storage::Account->PlayerId() && OpenScreen(std::move(subject));
}

// Turns the subject into the request of its context. Clan is dereferenced only in the two contexts
// that GetContext gives when there is a clan. The default would also take None, but OnStart closes
// the screen for that.
ReportRequest ReportAbout(const ReportArguments& subject, const std::vector<ReportReasons>& reasons) {
    switch (subject.GetContext()) {
        case ReportContext::Clan:
            return ReportRequest::CreateClanReport(subject.Clan->Id, reasons);
        case ReportContext::ClanChat:
            return ReportRequest::CreateClanChatReport(subject.PlayerId, subject.Clan->Id, reasons, subject.MessageId);
        case ReportContext::PartyChat:
            return ReportRequest::CreatePartyChatReport(subject.PlayerId, reasons, subject.MessageId);
        default:
            return ReportRequest::CreatePlayerReport(subject.PlayerId, reasons);
    }
}

}  // namespace

// The player's id is looked at first, then the message, then the clan. A clan alone is Clan, and
// nothing at all is None. A player without a message is Player, even if a clan is given. A player
// with a message is ClanChat with a clan and PartyChat without one.
ReportContext ReportArguments::GetContext() const {
    if (PlayerId.empty()) return Clan ? ReportContext::Clan : ReportContext::None;
    if (MessageId.empty()) return ReportContext::Player;
    return Clan ? ReportContext::ClanChat : ReportContext::PartyChat;
}

bool ReportScene::LoadReportPlayer(std::string playerId, std::string playerName) {
    return OpenReport({{}, std::move(playerId), std::move(playerName), {}});
}

bool ReportScene::LoadReportPartyChat(std::string playerId, std::string playerName, std::string msgId) {
    return OpenReport({{}, std::move(playerId), std::move(playerName), std::move(msgId)});
}

// Skips the comparison of OpenReport, since a report on a clan names no player.
bool ReportScene::LoadReportClan(ClanState clan) { return OpenScreen(ReportArguments{std::move(clan), {}, {}, {}}); }

bool ReportScene::LoadReportClanChat(ClanState clan, std::string playerId, std::string playerName, std::string msgId) {
    return OpenReport({std::move(clan), std::move(playerId), std::move(playerName), std::move(msgId)});
}

bool ReportScene::LoadPreWarmed() { return SceneManager::Load(Scene::Report); }

void ReportScene::OnStart() {
    _subject = ArgumentsOf<ReportArguments>();
    // Without a subject there is nothing to report, so the screen closes before any label is set
    // or any question is sent.
    if (_subject.GetContext() == ReportContext::None) return void(SceneManager::Unload(Scene::Report));

    // A line of clan chat carries a clan too, but the report is about its writer. The message id
    // tells the two apart, so the label names the clan only when there is none.
    const bool namesClan = _subject.Clan && _subject.MessageId.empty();
    _nameTerm->SetTerm(namesClan ? "CLANS/LABEL" : "SHARED/RUNNER");
    _nameTerm->SetParameter("NAME", Verbatim(namesClan ? _subject.Clan->Name : _subject.PlayerName));
    // Hidden until SuccessCallback has a number to show.
    _remainingText->GetObject()->SetActive(false);
    UpdateReportButton();
    _remainingReports.Ask(Request(RequestTypes::Normal::GetRemainingReports));
    RaiseEventOfContext();
}

void ReportScene::RaiseEventOfContext() const {
    switch (_subject.GetContext()) {
        case ReportContext::Clan:
            // The own clan has an event of its own, so the authored screen can look different for
            // it.
            return (Storage::Clan->SameClan(_subject.Clan->Id) ? OnAwake_ReportMyClan : OnAwake_ReportClan).Raise();
        case ReportContext::ClanChat:
            return OnAwake_ReportClanChat.Raise();
        case ReportContext::PartyChat:
            return OnAwake_ReportPlayerChat.Raise();
        default:
            return OnAwake_ReportPlayer.Raise();
    }
}

std::vector<ReportReasons> ReportScene::GetReportReasons() const {
    // Pairs each switch with its reason; the order here is the order in the request. The pairs
    // refer to the members and don't copy them.
    const std::pair<const Ref<QelmButton>&, ReportReasons> switches[] = {
        {_toggleButtonVerbalAbuse, ReportReasons::VerbalAbuse},
        {_toggleButtonInappropriateUsername, ReportReasons::InappropriateUsername},
        {_toggleButtonScamming, ReportReasons::Scamming},
        {_toggleButtonInappropriateClanMotd, ReportReasons::InappropriateClanMotd},
    };
    std::vector<ReportReasons> reasons;
    for (const auto& [button, reason] : switches) {
        if (button->IsSwitchOn()) reasons.push_back(reason);
    }
    return reasons;
}

void ReportScene::UpdateReportButton() {
    // Needs at least one reason and at least one report left. It is also an operation, so that the
    // switches can call it when they are pressed.
    _reportButton->SetIsInteractable(!GetReportReasons().empty() && Storage::Account->RemainingReports > 0);
}

void ReportScene::Report() {
    const std::vector<ReportReasons> reasons = GetReportReasons();
    if (reasons.empty()) return Core::Log::Loggers::Game.Error("Trying to report with no reasons");
    // A second press would use up another of the player's reports.
    SocialServer& server = SocialServer::Instance();
    // Any report that is still under way blocks the next, whatever it is about.
    if (server.HasPendingRequestWhere<ReportRequest>([](const auto&) { return true; })) return;
    server.SendRequest(ReportAbout(_subject, reasons));
}

// Gets the answers to both the question and the report, so each part first tests for its own kind.
void ReportScene::SuccessCallback(const Request*, const Response& response) {
    if (const auto* answer = response.As<RequestRemainingReportsResponse>()) {
        // A missing status is replaced by a default one. If there is no number even then, the
        // amount is left blank and not shown as 0.
        const std::optional<int> remaining = answer->CurrentReportStatus.value_or(ReportStatus()).RemainingReports;
        _remainingText->GetObject()->SetActive(true);
        _remainingText->SetParameter("AMOUNT", remaining ? std::to_string(*remaining) : "");
        // The button depends on the number of reports left, so it is worked out again when an
        // answer about it arrives.
        UpdateReportButton();
    }
    if (!response.As<ReportResponse>()) return;
    // A report on a clan has no player id, so the party module hears only of reported players.
    if (!_subject.PlayerId.empty()) PartyModule::Instance().SendReportedPlayer(_subject.PlayerId);
    SceneManager::Unload(Scene::Report);
    ModalDialogue::Show("REPORT/PLAYER_REPORTED_HEADER", "REPORT/PLAYER_REPORTED_BODY",
                        ModalDialogue::DefaultAcceptButton(), {}, {}, {}, {}, ModalDialogue::Style::White);
}

void ReportScene::ErrorCallback(const Request*, const Response& response) {
    // A refused report closes the screen too, but without the dialogue. If the question about the
    // remaining reports fails, the screen stays open and the count stays hidden.
    if (response.As<ReportResponse>()) SceneManager::Unload(Scene::Report);
}

}  // namespace Vantrell::Game
