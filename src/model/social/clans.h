// The player's clan with its members, chat and news; invitations from others, and clans to discover.
// Outside a clan the player may do nothing in one, whatever the rank says.
#pragma once

#include <memory>
#include <optional>
#include <string_view>

#include "foundation/collections/callback_list.h"
#include "foundation/collections/object_id_sorted_list.h"
#include "model/preference.h"
#include "model/social/clan_records.h"

namespace Vantrell::Game {

class Clans {
public:
    static constexpr int MaxClanMembers = 50;
    static constexpr int MIN_NUMBER_OF_TAGS = 1;
    static constexpr int MAX_NUMBER_OF_TAGS = 3;
    static constexpr int MIN_LENGTH_CLAN_NAME = 3;
    static constexpr int MAX_LENGTH_CLAN_NAME = 15;
    static constexpr std::string_view LANGUAGE_LIST[] = {"Any",    "English", "Spanish", "German",
                                                         "Arabic", "Hebrew",  "Turkish"};

    static inline Event<> OnJoinedClan;
    static inline Event<> OnLeaveClan;
    static inline Event<std::string, Game::ClanRank> OnRankChanged;            // of the player with this id
    static inline Event<std::string, PlayerOnlineState> OnOnlineStateChanged;  // likewise
    static inline Event<> OnMembersChanged;
    static inline Event<> OnOutdated;
    static inline Event<> OnClanDiscoverChanged;

    void JoinClan(ClanState state, Game::ClanRank rank);
    void LeaveClan();
    void RemoveClanInvitesFromClan(std::string clanId);
    // A login, or news about the clan, makes all that is kept of it old. An open screen asks anew, and so does the
    // next.
    void Outdate();

    // Who has changed the lists says so.
    void OnGotMyClanMembers();
    void OnGotOpenClans() { OnClanDiscoverChanged.Raise(); }
    static void RankChanged(const std::string& playerId, Game::ClanRank rank) { OnRankChanged.Raise(playerId, rank); }
    static void OnlineStateChanged(const std::string& playerId, PlayerOnlineState state) {
        OnOnlineStateChanged.Raise(playerId, state);
    }

    bool IsInClan() const { return State.has_value(); }
    bool IsInClan(std::string_view playerId) const { return IsInClan() && GetClanMember(playerId); }
    std::shared_ptr<ClanMember> GetClanMember(std::string_view playerId) const;  // null when there is none
    bool IsClanFull() const { return IsInClan() && ClanMembers.Count() >= MaxClanMembers; }
    bool SameClan(std::string_view clanId) const { return IsInClan() && State->Id == clanId; }
    static bool IsNotMeOrFriend(std::string_view otherId);

    bool CanInviteToClan() const;
    bool CanPromote(Game::ClanRank otherRank) const;  // never to a third co-leader
    bool CanDemote(Game::ClanRank otherRank) const;
    bool CanKick(Game::ClanRank otherRank) const;

    int GetUnseenChatCount() const;    // 0 for a player who wants no chat
    void IncrementUnseenMessages();    // not while the player is reading the chat
    void SetUnseenChat(int newCount);  // never to fewer
    void OnSeenChat() { ChangeUnseenChat(0); }

    static Emblem GetRandomEmblem();

    std::optional<ClanState> State;
    Game::ClanRank ClanRank = ClanRank::Member;
    std::optional<ClanDetails> MyClanDetails;
    // On the steady clock. Nothing once what has come may be old; news are part of the events, but not those that came
    // while nobody listened.
    std::optional<TimeSpan> DetailsAskedAt, EventsAskedAt;
    Utils::CallbackList<std::shared_ptr<ClanMember>> ClanMembers;
    Utils::ObjectIdSortedList<ClanEvent> Events;
    Utils::ObjectIdSortedList<ClanChat> Chat;
    DateTime LastSetUnseenChat;
    Event<> OnUnseenChatChange;

    std::optional<ClanInviteDetails> KickedMessage;  // from which clan and by whom, until it is shown
    Utils::CallbackList<ClanInviteDetails> ClanInvites;
    Utils::CallbackList<OpenClanState> OpenClanStates;
    std::vector<OpenClanState> DefaultOpenClans;  // the first that came, for when a search is over
    Emblem RandomEmblem;                          // proposed for a new clan

private:
    void ChangeUnseenChat(int count);

    Preference<int> _unseenChat{"clan_unseenChatCount"};
};

}  // namespace Vantrell::Game
