// For scene files: the party's page of the chat, its lines and its input.
#include <cmath>

#include "app/party/party_module.h"
#include "foundation/log.h"
#include "foundation/text/numbers.h"
#include "foundation/time/clock.h"
#include "model/account/player_account.h"
#include "model/display/player_names.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "ui/profile/report_scene.h"
#include "ui/social/category.h"
#include "ui/social/chat/chat_input.h"
#include "ui/social/chat/chat_message_element.h"
#include "widgets/labels/player_words.h"
#include "widgets/labels/time_labels.h"
#include "widgets/lists/mixed_list.h"

namespace Vantrell::Game {

namespace {

// What the party's members have said

struct SpokenLine : ModelBase {
    std::string PlayerId, Username, Text, MessageId;
    int UsernameCode = 0, Icon = 0;
    DateTime SentAt;
};

// Two kinds, so that a row keeps its side.
struct OwnLine : SpokenLine {};
struct OthersLine : SpokenLine {};

// One view serves both kinds of line, as they differ only in type; the list picks the template by
// that type.
template <class Line>
class SpokenLineView final : public ViewBase<Line> {
    void Update(const ModelBase& model) override {
        const SpokenLine& line = this->ModelToType(model);
        // Copies the whole line, so a report still names the right message after the rows have
        // been rebuilt.
        const auto report = [line] {
            ReportScene::LoadReportPartyChat(
                line.PlayerId, Utils::Extensions::FormatAsUsername(line.Username, line.UsernameCode), line.MessageId);
        };
        this->Root->template GetComponent<PartyChatMessageElement>()->Set(
            line.PlayerId, line.Username, line.UsernameCode, line.Icon, line.Text, line.SentAt, {}, report);
    }
};

// Expects the sender's id, the text and the message's id, in that order. Null tells
// CollectPartyLines to skip the entry.
std::shared_ptr<ModelBase> ToSpokenLine(const ChatMessageBacklog& entry) {
    const std::vector<std::string>& parameters = entry.Parameters;
    if (parameters.size() < 3) return nullptr;
    const PartyModule::Card* sender = PartyModule::Instance().TryGetPlayerLobbyStateFromHistory(parameters[0]);
    if (!sender) return nullptr;

    // The type made here decides the row's side, and also whether Append scrolls down for it.
    std::shared_ptr<SpokenLine> line = std::make_shared<OthersLine>();
    if (parameters[0] == Storage::Account->PlayerId()) line = std::make_shared<OwnLine>();
    line->PlayerId = parameters[0];
    line->Text = parameters[1];
    line->MessageId = parameters[2];
    line->Username = sender->username();
    line->UsernameCode = sender->usernamecode();
    line->Icon = sender->icon();
    line->SentAt = entry.Timestamp;
    return line;
}

// What the game has to say

struct Notice : ModelBase {
    std::string Term;
    TermParameters Parameters;
    // Set only for a muting; the other notices have no countdown.
    std::optional<DateTime> CountsDownTo;
};

class NoticeView final : public ViewBase<Notice> {
    void Update(const ModelBase& model) override {
        const Notice& notice = ModelToType(model);
        auto& label = *Root->GetComponentInChildren<LocalizedText>();
        auto& countdown = *label.GetComponent<LocalizationTimeManager>();
        label.SetTerm(notice.Term);
        label.SetParameters(notice.Parameters);
        // Set both ways, so a countdown left running by an earlier notice can't go on under a text
        // that has none.
        countdown.SetEnabled(notice.CountsDownTo.has_value());
        if (!notice.CountsDownTo) return;
        // Never below zero: with an end at 12:01:30, a row filled at 12:01:10 starts at 20
        // seconds, and one filled at 12:05:00 starts at 0.
        const TimeSpan left = std::max(*notice.CountsDownTo - Current<Clock>().UtcNow(), TimeSpan());
        countdown.SetSecondsRemaining(std::llround(left.TotalSeconds()));
    }
};

struct NoticeKind {
    PartyMessageType Type;
    const char* Term;
    const char* Parameter = nullptr;  // takes the entry's first one
};

// Chat itself is absent, since CollectPartyLines sends it to ToSpokenLine. A new type of message
// needs a row here, or ToNotice logs a warning and drops the entry.
constexpr NoticeKind noticeKinds[] = {
    {PartyMessageType::Joined, "CHAT/PLAYER_JOINED", "USERNAME"},
    {PartyMessageType::Left, "CHAT/PLAYER_LEFT", "USERNAME"},
    {PartyMessageType::NewGameMode, "CHAT/NEW_GAME_MODE", "GAME_MODE"},
    {PartyMessageType::YouAreTheLeader, "CHAT/YOU_ARE_THE_LEADER_NOW"},
    {PartyMessageType::NotInAGroup, "CHAT/NOT_IN_A_PARTY"},
    {PartyMessageType::ChatDisabled, "CHAT/CHAT_DISABLED"},
    {PartyMessageType::MutedPlayer, "CHAT/CHAT_MUTED", "TIME"},
};

std::shared_ptr<ModelBase> ToNotice(const ChatMessageBacklog& entry) {
    const auto* kind = std::ranges::find(noticeKinds, entry.MessageType, &NoticeKind::Type);
    if (kind == std::end(noticeKinds)) {
        Core::Log::Loggers::Scene.Warn("Unknown PartyMessageType! {0}", static_cast<int>(entry.MessageType));
        return nullptr;
    }
    const auto notice = std::make_shared<Notice>();
    notice->Term = kind->Term;
    if (!kind->Parameter) return notice;
    // Only reached by kinds that need a value, so an entry without one would leave a gap in the
    // text.
    if (entry.Parameters.empty()) return nullptr;

    const std::string& value = entry.Parameters[0];
    if (entry.MessageType == PartyMessageType::MutedPlayer) {
        const auto seconds = ParseNumber<int>(value);
        if (!seconds) return nullptr;
        // Counted from the entry's own time and not from now, so rebuilding the rows doesn't start
        // the muting afresh: an entry of 12:00:00 with "90" ends at 12:01:30 whenever it is read.
        notice->CountsDownTo = entry.Timestamp + TimeSpan::FromSeconds(*seconds);
    } else {
        // Of the kinds left here only the game mode isn't a player's name; its value goes in as it
        // came.
        const bool isName = entry.MessageType != PartyMessageType::NewGameMode;
        notice->Parameters = {{kind->Parameter, isName ? VerbatimName(value) : value}};
    }
    return notice;
}

// An entry that makes no sense, or whose sender never was a member, is left out.
std::vector<std::shared_ptr<ModelBase>> CollectPartyLines() {
    if (!PartyModule::InParty()) return {};
    // The opt-out replaces the whole backlog with a single notice, so the page is not shown as
    // empty.
    if (Storage::Account->GetAccountSetting(AccountSetting::ChatOptOut))
        return {ToNotice({PartyMessageType::ChatDisabled, Current<Clock>().UtcNow(), {}})};

    std::vector<std::shared_ptr<ModelBase>> rows;
    for (const ChatMessageBacklog& entry : Storage::Party->Chat) {
        auto row = entry.MessageType == PartyMessageType::Chat ? ToSpokenLine(entry) : ToNotice(entry);
        if (row) rows.push_back(std::move(row));
    }
    return rows;
}

}  // namespace

// Rebuilds its rows from the party's backlog whenever that changes or the player joins or leaves a
// party. Populate compares the new count with the rows on show: more rows are appended with an
// entrance, otherwise the list is replaced as a whole.
class PartyChatList final : public MixedList {
public:
    static const ObjectType<PartyChatList> Type;

private:
    void OnCreate() override {
        // Ties each type of row to its template; a row type made by CollectPartyLines needs an
        // entry here.
        AddKind<SpokenLineView<OthersLine>>(_otherTemplate);
        AddKind<SpokenLineView<OwnLine>>(_ownTemplate);
        AddKind<NoticeView>(_systemTemplate);
    }
    void OnEnable() override {
        MixedList::OnEnable();
        const auto populate = [this](const auto&...) { Populate(); };
        _changes.push_back(Storage::Party->Chat.OnChangedEvent.Subscribe(populate));
        _changes.push_back(PartyModule::OnPartyJoinedEvent.Subscribe(populate));
        _changes.push_back(PartyModule::OnLeavePartyEvent.Subscribe(populate));
        // Filled before Populate so that old lines don't make an entrance. With five lines in the
        // backlog, Populate finds five rows already there and replaces them quietly; from an empty
        // list it would append all five and play "Show" on the visible ones.
        Rows.Reset(CollectPartyLines());
        Populate();
        ScrollToEnd();
    }
    void OnDisable() override {
        MixedList::OnDisable();
        _changes.clear();
    }
    void OnResize() override {
        MixedList::OnResize();
        // A new size shifts the rows, so the newest line is brought back into view.
        ScrollToEnd();
    }

    // The backlog only grows, until the party ends. Marking it as read announces a change once more.
    void Populate() {
        // MarkChatAsRead below raises the very event that calls this method. The nested call finds
        // true here and returns; without that the two would call each other again and again.
        if (std::exchange(_populating, true)) return;
        std::vector<std::shared_ptr<ModelBase>> rows = CollectPartyLines();
        // Ten rows on show and twelve collected means that two are appended. After leaving the
        // party none are collected, so the list is emptied. Appending relies on the first rows
        // being the same as those on show.
        std::ssize(rows) > Rows.GetCount() ? Append(rows) : Rows.Reset(std::move(rows));
        Utils::Extensions::SafeSetActive(_emptyInfo, Rows.GetCount() == 0);
        Storage::Party->MarkChatAsRead();
        _populating = false;
    }

    // A player who is reading older lines stays there, unless the new one is their own.
    void Append(const std::vector<std::shared_ptr<ModelBase>>& rows) {
        const int first = Rows.GetCount();
        // Asked before the rows are added, since afterwards the old end is no longer the end.
        // There is a last row to look at, because Populate calls this only with more rows than are
        // on show.
        const bool follows = IsAtEnd() || dynamic_cast<const OwnLine*>(rows.back().get());
        for (int index = first; index < std::ssize(rows); ++index) Rows.Add(rows[index]);
        if (follows) ScrollToEnd();
        // Runs after the scroll, so that new rows just brought into view are included. Rows
        // further off have no view and get no entrance; from ten rows, those with index 10 and up
        // count as new.
        for (const RowView* view : GetVisibleViews()) {
            auto* entrance = view->Root->GetComponent<Core::Sequencer>();
            if (entrance && view->ItemIndex >= first) entrance->PlaySequenceWithTag("Show");
        }
    }

    // Position 0 is the end of the list, where the newest line stands.
    void ScrollToEnd() { SetNormalizedPosition(0); }

    Ref<SceneObject> _otherTemplate, _ownTemplate, _systemTemplate;
    Ref<SceneObject> _emptyInfo;

    // True while Populate runs, to stop it from entering itself.
    bool _populating = false;
    std::vector<Subscription> _changes;
};

const ObjectType<PartyChatList> PartyChatList::Type{
    "PartyChatList",
    MixedList::Type,
    Required<&PartyChatList::_otherTemplate>(),
    Required<&PartyChatList::_ownTemplate>(),
    Required<&PartyChatList::_systemTemplate>(),
    Field<&PartyChatList::_emptyInfo>(),
};

// The others see a speech bubble over the animal of a player who is writing.
class PartyChatInputController final : public ChatInputController {
public:
    static const ObjectType<PartyChatInputController> Type;

private:
    void OnEnable() override {
        ChatInputController::OnEnable();
        _joins = PartyModule::OnPartyJoinedEvent.Subscribe([this](const Party&) { SetContainerVisibility(); });
        _leaves = PartyModule::OnLeavePartyEvent.Subscribe([this] { SetContainerVisibility(); });
    }
    void OnDisable() override {
        // Closing the page in the middle of a line ends the typing through the base, so OnEndInput
        // still takes the bubble away for the others.
        ChatInputController::OnDisable();
        _joins.End();
        _leaves.End();
    }

    bool CanChat() const override { return PartyModule::InParty(); }
    // SetTyping calls this and OnEndInput in turns, so a CHATTING state is followed by ONLINE and
    // not by a second CHATTING.
    void OnBeginInput() override { PartyModule::PlayerChangedBubbleState(PartyServer::CHATTING); }
    void OnEndInput() override { PartyModule::PlayerChangedBubbleState(PartyServer::ONLINE); }
    bool TrySend(const std::string& message) override {
        PartyModule::Instance().SendChatMessage(message);
        // Nothing is held back here, so the base empties the field after each line.
        return true;
    }

    Subscription _joins, _leaves;
};

const ObjectType<PartyChatInputController> PartyChatInputController::Type{"PartyChatInputController",
                                                                          ChatInputController::Type};

class PartyChatPanel final : public Category {
public:
    static const ObjectType<PartyChatPanel> Type;
    void Show() { SetActive(true); }

private:
    // Covers what came in before the page was opened; lines that arrive while the list is enabled
    // are marked by its Populate.
    void OnShow() override { Storage::Party->MarkChatAsRead(); }
};

const ObjectType<PartyChatPanel> PartyChatPanel::Type{"PartyChatPanel", Category::Type,
                                                      Operation<&PartyChatPanel::Show>()};

}  // namespace Vantrell::Game
