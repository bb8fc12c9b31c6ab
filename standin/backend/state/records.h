// What the server keeps for good. Each record is one row of JSON, so a new field needs no more than a default and its
// line in Fields(); without that line the next refused request loses it.
// Moments are Unix milliseconds. Tokens and codes stand here only as their hashes.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "economy/account.h"
#include "model/account/synced_settings.h"
#include "model/messages/leagues.h"
#include "model/messages/matchmaking.h"
#include "model/social/clan_records.h"
#include "model/social/direct_messages.h"

namespace Vantrell::Game::Backend {

// The newest few that were handed out; older ones lapse.
struct SecretHashes : std::vector<std::string> {
    void Add(std::string_view secret);
    void AddHash(const std::string& hash);
    bool Holds(std::string_view hash) const;
};

// The ways into an account.
struct Keys {
    SecretHashes Tokens, SupportCodes;
    SecretHashes PlayServices, GameCenter;  // ids at the platforms' game services
    std::string Device;                     // from which it has last signed in
    SecretHashes LinkedDevices;             // that get this account instead of a new one, once
    std::string LinkCode;
    int64_t LinkCodeEndsAt = 0;

    static constexpr auto Fields() {
        return FieldList(Field<&Keys::Tokens>(), Field<&Keys::SupportCodes>(), Field<&Keys::PlayServices>(),
                         Field<&Keys::GameCenter>(), Field<&Keys::Device>(), Field<&Keys::LinkedDevices>(),
                         Field<&Keys::LinkCode>(), Field<&Keys::LinkCodeEndsAt>());
    }
};

struct Referrals {
    std::string InvitedBy;
    std::vector<std::string> Invitees;
    int LastDay = 0, InviteesOfThatDay = 0;
    std::vector<int> PaidAsReferent, PaidAsInvitee;  // ids of steps

    static constexpr auto Fields() {
        return FieldList(Field<&Referrals::InvitedBy>(), Field<&Referrals::Invitees>(), Field<&Referrals::LastDay>(),
                         Field<&Referrals::InviteesOfThatDay>(), Field<&Referrals::PaidAsReferent>(),
                         Field<&Referrals::PaidAsInvitee>());
    }
};

struct KeptAnswer {
    int Number = 0;      // of its request
    std::string Device;  // that has numbered it, as in Keys
    RawJson Answer;

    static constexpr auto Fields() {
        return FieldList(Field<&KeptAnswer::Number>(), Field<&KeptAnswer::Device>(), Field<&KeptAnswer::Answer>());
    }
};

struct Player : Economy::Account {
    static constexpr size_t LongestLanguage = 32;

    std::string Name;
    int NameCode = 0;
    std::string Language;  // by its English name
    bool IsResident = false;
    Backend::Keys Keys;
    OrderedMap<SettingsType, int64_t> SyncedSettings;
    int64_t RenamedAt = 0, LastSeenAt = 0;
    int64_t EraseAt = 0;  // 0 unless its owner has asked for it
    int ReportsDay = 0, Reports = 0;
    OrderedMap<std::string, int> ForcedGroups;  // by experiment; a tester's choice

    std::vector<std::string> LastRivals;              // residents it has raced, the latest first
    std::vector<RaceOutcomeResponse> OutcomesToTell;  // of its last few races, until it knows them
    std::vector<KeptAnswer> KeptAnswers;              // the oldest first

    int LeagueCycle = 0;                                       // up to which its trophies are reset
    int LatestLeagueCycle = 0;                                 // that it had come to before the clock was set back
    std::vector<DuosResetCompensation> TeamsToTell;            // that have been reset since
    std::vector<ClampAnimalProgressionResponse> ResetsToTell;  // the oldest first, each until the player knows it

    OrderedMap<std::string, bool> Friends;  // whether each is a favourite
    std::vector<std::string> FriendRequests;
    Backend::Referrals Referrals;
    std::vector<DirectMessage> Inbox;  // the newest first

    std::string ClanId;
    std::vector<ClanInvite> ClanInvites;
    std::optional<ClanInviteDetails> KickedFrom;
    std::string LastChatRead;  // the id of a line

    bool WasAskedToParty = false, WasAskedToClan = false;  // by a resident
    bool AwaitsResidents = false;                          // two will ask for friendship, once the race is known

    static constexpr auto Fields() {
        return FieldList(
            Economy::Account::Fields(), Field<&Player::Name>(), Field<&Player::NameCode>(), Field<&Player::Language>(),
            Field<&Player::IsResident>(), Field<&Player::Keys>(), Field<&Player::SyncedSettings>(),
            Field<&Player::RenamedAt>(), Field<&Player::LastSeenAt>(), Field<&Player::EraseAt>(),
            Field<&Player::ReportsDay>(), Field<&Player::Reports>(), Field<&Player::LeagueCycle>(),
            Field<&Player::LatestLeagueCycle>(), Field<&Player::TeamsToTell>(), Field<&Player::Friends>(),
            Field<&Player::FriendRequests>(), Field<&Player::Referrals>(), Field<&Player::Inbox>(),
            Field<&Player::ClanId>(), Field<&Player::ClanInvites>(), Field<&Player::KickedFrom>(),
            Field<&Player::LastChatRead>(), Field<&Player::WasAskedToParty>(), Field<&Player::WasAskedToClan>(),
            Field<&Player::ForcedGroups>(), Field<&Player::LastRivals>(), Field<&Player::OutcomesToTell>(),
            Field<&Player::KeptAnswers>(), Field<&Player::ResetsToTell>(), Field<&Player::AwaitsResidents>());
    }
};

struct Clan {
    const std::string& LeaderId() const;

    ClanState State;
    bool Open = false;
    int TrophiesRequired = 0;
    std::vector<ClanTags> Tags;
    std::vector<std::string> Languages;
    std::string Motd, CreatorName;
    int64_t CreatedAt = 0;
    OrderedMap<std::string, ClanRank> Members;  // never empty, and one of them leads
    std::vector<ClanChat> Chat;                 // the oldest first, as the events
    std::vector<ClanEvent> Events;

    static constexpr auto Fields() {
        return FieldList(Field<&Clan::State>(), Field<&Clan::Open>(), Field<&Clan::TrophiesRequired>(),
                         Field<&Clan::Tags>(), Field<&Clan::Languages>(), Field<&Clan::Motd>(),
                         Field<&Clan::CreatorName>(), Field<&Clan::CreatedAt>(), Field<&Clan::Members>(),
                         Field<&Clan::Chat>(), Field<&Clan::Events>());
    }
};

struct Duo : Economy::TeamStanding {
    static std::string IdOf(const std::string& a, const std::string& b) {
        return std::min(a, b) + '-' + std::max(a, b);
    }
    bool Has(const std::string& playerId) const { return A == playerId || B == playerId; }

    std::string A, B;

    static constexpr auto Fields() {
        return FieldList(Economy::TeamStanding::Fields(), Field<&Duo::A>(), Field<&Duo::B>());
    }
};

// A race as it went, and where its players' fingers were.
struct KeptReplay {
    struct Touches {
        std::string Data, ReplayId, PlayerId;

        static constexpr auto Fields() {
            return FieldList(Field("a", &Touches::Data), Field("b", &Touches::ReplayId),
                             Field("c", &Touches::PlayerId));
        }
    };

    RawJson Replay;
    std::vector<std::string> Players;  // who may add theirs
    std::vector<Touches> Inputs;

    static constexpr auto Fields() {
        return FieldList(Field<&KeptReplay::Replay>(), Field<&KeptReplay::Players>(),
                         Field("inputs", &KeptReplay::Inputs));
    }
};

// Ratings by the id of a player or a duo, the best first.
using Board = OrderedMap<std::string, int>;
enum class BoardKind { Trophies, ElitesPoints, Medals };

// How far the world has followed the calendar.
struct Chronicle {
    static inline const std::string Id = "chronicle";

    int Day = 0, LeagueCycle = 0, ElitesCycle = 0;
    int LatestDay = 0;  // that it had come to before the clock was set back
    std::string ElitesChampion;
    std::map<BoardKind, Board> PreviousBoards;

    static constexpr auto Fields() {
        return FieldList(Field<&Chronicle::Day>(), Field<&Chronicle::LeagueCycle>(), Field<&Chronicle::ElitesCycle>(),
                         Field<&Chronicle::LatestDay>(), Field<&Chronicle::ElitesChampion>(),
                         Field<&Chronicle::PreviousBoards>());
    }
};

// What goes by the calendar follows the clock, also back. Where that was only wrong for a while, nothing ends twice:
// one goes on from the latest day or cycle that one had come to. Tells from where.
int GoOnFrom(int current, int& latest, int now);

// It begins with the second of its making, which clients read. They order a feed by that alone, so an id is later than
// the one before it even within one second. It is no secret.
std::string NewObjectId(std::string_view before = {});

}  // namespace Vantrell::Game::Backend
