// What the entry point tells about clans: members, invitations, the page of a clan, its chat and its news.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "model/social/friend.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell::Game {

// Numbered from 0 in this order, so a new tag belongs at the end if the existing numbers are to
// stay.
enum class ClanTags : int { COMPETITIVE, CASUAL, HELPFUL, DUOS, DASH, ELITES, SOCIAL, STYLISH, FRIENDLY };

// Also decides which tags are valid: AreValidClanTags accepts a tag only if it has a pair here, so
// one left out would be refused.
constexpr auto DeclaredNames(ClanTags) {
    using enum ClanTags;
    return std::array{std::pair{COMPETITIVE, "COMPETITIVE"},
                      std::pair{CASUAL, "CASUAL"},
                      std::pair{HELPFUL, "HELPFUL"},
                      std::pair{DUOS, "DUOS"},
                      std::pair{DASH, "DASH"},
                      std::pair{ELITES, "ELITES"},
                      std::pair{SOCIAL, "SOCIAL"},
                      std::pair{STYLISH, "STYLISH"},
                      std::pair{FRIENDLY, "FRIENDLY"}};
}

// A clan that anybody may join.
struct OpenClanState : ClanState {
    // Wider than the int that ClanDetails and ClanMember use for a rating, so copying it there
    // narrows it.
    int64_t Rating = 0;
    int Members = 0;
    std::vector<ClanTags> Tags;

    static constexpr auto Fields() {
        // The fields of the base come first, so id, name and emblem are handled along with the
        // three added here.
        return FieldList(ClanState::Fields(), Field("rating", &OpenClanState::Rating),
                         Field("members", &OpenClanState::Members), Field("tags", &OpenClanState::Tags));
    }
};

// The clan and the rank that go together when a player joins.
struct JoinClanSync {
    // The member has the name of its type, so the type needs Game:: in front; the same holds in
    // the other records that do this.
    Game::ClanState ClanState;
    Game::ClanRank ClanRank = ClanRank::Member;

    static constexpr auto Fields() {
        // The strings are the JSON keys and part of the format. Renaming a member is harmless, but
        // changing its key isn't.
        return FieldList(Field("a", &JoinClanSync::ClanState), Field("c", &JoinClanSync::ClanRank));
    }
};

struct ClanInviteDetails {
    Game::ClanState ClanState;
    Friend Player;  // who invites

    // The clan is compared by id alone, so a new name or emblem doesn't make it another
    // invitation. The same clan offered by two different players gives two.
    bool operator==(const ClanInviteDetails& other) const {
        return ClanState.Id == other.ClanState.Id && Player == other.Player;
    }
    static constexpr auto Fields() {
        return FieldList(Field("c", &ClanInviteDetails::ClanState), Field("p", &ClanInviteDetails::Player));
    }
};

// Names an invitation that is accepted or refused.
struct ClanInvite {
    // Reduces an invitation to its two ids. Both are strings and are filled by position, so
    // swapping them here or in the members below would still compile.
    static ClanInvite For(const ClanInviteDetails& details) { return {details.ClanState.Id, details.Player.PlayerId}; }

    std::string ClanId;
    std::string PlayerId;

    static constexpr auto Fields() {
        return FieldList(Field("c", &ClanInvite::ClanId), Field("p", &ClanInvite::PlayerId));
    }
};

// A row in the list of members.
struct ClanMember {
    std::string PlayerId;
    ForeignName Username;
    int Picture = 0;
    int Rating = 0;
    int Level = 0;
    ClanRank Rank = ClanRank::Member;
    // Not among the fields below, so a member read from JSON is Offline until somebody sets the
    // state.
    PlayerOnlineState State = PlayerOnlineState::Offline;

    static constexpr auto Fields() {
        // Here "r" is the rating and "cr" the rank, while in ClanMemberHighlight "r" is the rank.
        return FieldList(Field("p", &ClanMember::PlayerId), Field("n", &ClanMember::Username),
                         Field("i", &ClanMember::Picture), Field("r", &ClanMember::Rating),
                         Field("l", &ClanMember::Level), Field("cr", &ClanMember::Rank));
    }
};

// The text sits in an object of its own under "a", so it isn't a bare string where ClanDetails
// carries it.
struct ClanMotd {
    std::string Text;
    static constexpr auto Fields() { return FieldList(Field("a", &ClanMotd::Text)); }
};

// One of the five members who stand on the clan's page.
struct ClanMemberHighlight {
    std::string PlayerId;
    ForeignName Username;
    int Icon = 0;
    ClanRank Rank = ClanRank::Member;
    // Holds what the member's animal looks like on the page, which is why this record is separate
    // from ClanMember.
    Qelm::AnimalState Outfit;

    static constexpr auto Fields() {
        return FieldList(Field("id", &ClanMemberHighlight::PlayerId), Field("n", &ClanMemberHighlight::Username),
                         Field("i", &ClanMemberHighlight::Icon), Field("r", &ClanMemberHighlight::Rank),
                         Field("o", &ClanMemberHighlight::Outfit));
    }
};

// Everything the page of a clan shows, apart from the full list of members, the chat and the news.
struct ClanDetails {
    Game::ClanState ClanState;
    int Rating = 0;
    bool Open = false;
    ClanMotd MessageOfTheDay;
    // Matters for an open clan only: FindJoinRefusal doesn't compare trophies when a closed clan
    // invites.
    int TrophiesRequiredToJoin = 0;
    int Country = 0;
    std::vector<std::string> Languages;
    ForeignName CreatorName;
    int64_t CreationTime = 0;
    std::string LeaderPlayerId;
    ForeignName LeaderName;
    int NumberOfMembers = 0;
    std::vector<ClanTags> Tags;
    // Places from left to right, with the keys o1 to o5. Each is optional, so a place without a
    // member stays empty and has to be checked before use.
    std::optional<ClanMemberHighlight> Leftmost, Left, Center, Right, Rightmost;

    static constexpr auto Fields() {
        // The keys don't follow the alphabet or the member names: "l" is the creation time but
        // "lg" the languages, and "m" is the leader's id but "mn" the name.
        return FieldList(Field("cs", &ClanDetails::ClanState), Field("a", &ClanDetails::Rating),
                         Field("b", &ClanDetails::Open), Field("c", &ClanDetails::MessageOfTheDay),
                         Field("d", &ClanDetails::TrophiesRequiredToJoin), Field("j", &ClanDetails::Country),
                         Field("lg", &ClanDetails::Languages), Field("k", &ClanDetails::CreatorName),
                         Field("l", &ClanDetails::CreationTime), Field("m", &ClanDetails::LeaderPlayerId),
                         Field("mn", &ClanDetails::LeaderName), Field("nm", &ClanDetails::NumberOfMembers),
                         Field("t", &ClanDetails::Tags), Field("o1", &ClanDetails::Leftmost),
                         Field("o2", &ClanDetails::Left), Field("o3", &ClanDetails::Center),
                         Field("o4", &ClanDetails::Right), Field("o5", &ClanDetails::Rightmost));
    }
};

// Beside each, the arguments that the client reads.
enum class ClanEventType : int {
    // Starts at 1, so the 0 that a fresh ClanEvent has as its type matches no event.
    Create = 1,
    Join,
    Leave,    // 0: the player's id
    Kick,     // 1: the id of who had to go, 2: the name of who said so
    Promote,  // 0: the player's id, 2: the new rank
    Demote,   // likewise
    LevelUp,
    MessageOfTheDay,  // 0: the text
    ChangeState,      // 1: 0 for open or closed, which 2 tells; 1 for the trophies, 2 the tags, 3 the language
    PlayerLevelUp,
    PlayerGotNewItem,
    PlayerLeagueUp
};

// One piece of clan news. ObjectId and Date have the same form in ClanChat, so code can handle
// both kinds alike.
struct ClanEvent {
    const std::string& ObjectId() const { return MessageId; }
    DateTime Date() const { return SentAt; }
    const std::string* TryGetArgument(int index) const {
        // With three arguments, index 2 gives the last, and 3 or -1 gives null. The pointer leads
        // into Arguments and holds only while that list is unchanged.
        return index >= 0 && index < std::ssize(Arguments) ? &Arguments[index] : nullptr;
    }

    std::string MessageId;
    ClanEventType Type{};
    // Their number and meaning depend on Type, as listed at ClanEventType.
    std::vector<ForeignName> Arguments;
    DateTime SentAt;  // who receives it reads this from its id

    static constexpr auto Fields() {
        return FieldList(Field("i", &ClanEvent::MessageId), Field("e", &ClanEvent::Type),
                         Field("a", &ClanEvent::Arguments));
    }
};

// One message in the clan's chat.
struct ClanChat {
    const std::string& ObjectId() const { return Id; }
    DateTime Date() const { return SentAt; }

    std::string Id;
    std::string PlayerId;
    ForeignName PlayerName;
    std::string Text;
    // Set by who receives it.
    bool IsLocalPlayer = false;
    DateTime SentAt;

    static constexpr auto Fields() {
        // IsLocalPlayer and SentAt are left out on purpose of the format: after reading they have
        // their defaults until the receiver fills them in.
        return FieldList(Field("id", &ClanChat::Id), Field("pid", &ClanChat::PlayerId),
                         Field("p", &ClanChat::PlayerName), Field("m", &ClanChat::Text));
    }
};

}  // namespace Vantrell::Game
