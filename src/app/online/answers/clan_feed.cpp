// The clan's chat and its events. The answer to a request replaces all that is known. What comes unasked is news: it is
// sorted in unless it is there already, and an event then also changes the members and the details.
#include "app/online/answer_events.h"
#include "app/online/answer_table.h"
#include "app/online/answers/granting.h"
#include "app/online/social_server.h"
#include "foundation/text/numbers.h"
#include "foundation/time/clock.h"
#include "foundation/within_int.h"
#include "model/account/player_account.h"
#include "model/messages/clans.h"
#include "model/social/clans.h"
#include "model/storage.h"

namespace Vantrell::Game {

namespace {

// An entry's id begins with the second in which the server made it.
template <class Entry>
void ReadDates(std::vector<Entry>& entries) {
    for (Entry& entry : entries) {
        try {
            entry.SentAt = PlayerAccount::ObjectIdToDateTime(entry.ObjectId());
        } catch (const std::invalid_argument&) {
            entry.SentAt = Current<Clock>().UtcNow();
        }
    }
}

// All that the server knows. Where that only continues what was known, the lines that the player reads stay in place.
template <class Entry>
void TakeWhole(Utils::ObjectIdSortedList<Entry>& known, std::vector<Entry> entries) {
    std::ranges::stable_sort(entries, {}, &Entry::SentAt);
    const auto isThere = [&](const Entry& one) {
        return std::ranges::any_of(entries, [&](const Entry& other) { return other.ObjectId() == one.ObjectId(); });
    };
    if (known.IsSet && std::ranges::all_of(known, isThere)) {
        for (const Entry& entry : entries) known.TryInsert(entry);
        return;
    }
    known.clear();
    known.Set(std::move(entries));
}

void StoreChat(Answer<GetClanChatResponse> answer) {
    Clans& clan = *Storage::Clan;
    std::vector<ClanChat>& lines = answer->Chat;
    if (!clan.IsInClan() || lines.empty()) return;
    ReadDates(lines);
    for (ClanChat& line : lines) line.IsLocalPlayer = line.PlayerId == Storage::Account->PlayerId();

    const bool isWholeChat = answer.To<GetClanChatRequest>();
    if (isWholeChat) TakeWhole(clan.Chat, lines);
    for (const ClanChat& line : lines) {
        const bool isUnseen = isWholeChat ? line.SentAt > clan.LastSetUnseenChat : clan.Chat.TryInsert(line);
        if (isUnseen) clan.IncrementUnseenMessages();
    }
}

// Carries out one event after the other, and tells the screens once in the end.
class ClanNews {
public:
    void Apply(const ClanEvent& event) {
        switch (event.Type) {
            case ClanEventType::MessageOfTheDay:
                return SetMotd(event.TryGetArgument(0));
            case ClanEventType::Join:
                SocialServer::Instance().QueueRequest(GetClanMembersRequest());
                return CountMembers(+1);
            case ClanEventType::Leave:
                return RemoveMember(event.TryGetArgument(0));
            case ClanEventType::Kick:
                return Kick(event.TryGetArgument(1), event.TryGetArgument(2));
            case ClanEventType::Promote:
            case ClanEventType::Demote:
                return SetRank(event.TryGetArgument(0), event.TryGetArgument(2));
            default:
                return;
        }
    }

    void TellScreens() const {
        if (_detailsChanged) AnswerEvents::OnClanDetailsChanged.Raise();
        if (_membersChanged) AnswerEvents::OnClanMembersChanged.Raise();
    }

private:
    using Argument = const std::string*;

    void SetMotd(Argument text) {
        if (!text || !_clan.MyClanDetails) return;
        _clan.MyClanDetails->MessageOfTheDay.Text = *text;
        _detailsChanged = true;
    }

    void CountMembers(int change) {
        if (!_clan.MyClanDetails) return;
        int& count = _clan.MyClanDetails->NumberOfMembers;
        count = SumWithinInt(count, change);
        _detailsChanged = true;
    }

    void RemoveMember(Argument playerId) {
        if (playerId)
            _membersChanged |=
                _clan.ClanMembers.Remove([&](const auto& member) { return member->PlayerId == *playerId; });
        CountMembers(-1);
    }

    void Kick(Argument playerId, Argument byName) {
        if (!playerId) return;
        _detailsChanged = true;
        if (*playerId != Storage::Account->PlayerId()) return RemoveMember(playerId);
        if (byName) _clan.KickedMessage = {*_clan.State, Friend{.Username = *byName}};
        _clan.LeaveClan();
    }

    void SetRank(Argument playerId, Argument number) {
        if (!playerId || !number) return;
        const std::optional<int> value = ParseNumber<int>(*number);
        if (!value) return;
        const auto rank = static_cast<ClanRank>(*value);
        if (*playerId == Storage::Account->PlayerId()) _clan.ClanRank = rank;
        if (const auto member = _clan.GetClanMember(*playerId)) member->Rank = rank;
        Clans::RankChanged(*playerId, rank);
        _membersChanged = true;
    }

    Clans& _clan = *Storage::Clan;
    bool _detailsChanged = false;
    bool _membersChanged = false;
};

void StoreEvents(Answer<GetClanEventsResponse> answer) {
    Clans& clan = *Storage::Clan;
    if (!clan.IsInClan() || !answer->Events) return;
    std::vector<ClanEvent>& events = *answer->Events;
    ReadDates(events);
    if (answer.To<GetClanEventsRequest>()) return TakeWhole(clan.Events, events);
    std::ranges::stable_sort(events, {}, &ClanEvent::SentAt);
    ClanNews news;
    for (const ClanEvent& event : events) {
        // What follows the player's own kick is no longer the player's business.
        if (clan.IsInClan() && clan.Events.TryInsert(event)) news.Apply(event);
    }
    news.TellScreens();
    clan.Outdate();
}

}  // namespace

void AddClanFeedAnswers(AnswerTable& table) {
    table.On<GetClanChatResponse>({StoreChat});
    table.On<GetClanEventsResponse>({StoreEvents});
}

}  // namespace Vantrell::Game
