// Made-up clans, and players in front of the clans screen.
#pragma once

#include <cstdio>

#include "../menu/menu_players.h"
#include "foundation/time/clock.h"
#include "model/messages/clans.h"
#include "model/social/clans.h"
#include "model/social/friends_state.h"
#include "ui/social/clans/clan_inspect.h"
#include "ui/social/clans/clans_screen.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

// Bramble leads, and the second of them is whoever is named.
inline std::vector<ClanMember> OwlMembers(std::string secondId = "fern", std::string secondName = "Fern") {
    using enum ClanRank;
    // Sorted by rank from the leader down. NightOwls gives its places to the first five, so this
    // order decides who stands where, and the sixth is only in the list.
    return {{"bramble", "Bramble", 11001, 2840, 21, Leader}, {secondId, secondName, 10001, 1730, 11, CoLeader},
            {"dot", "Dot", 11003, 1215, 14, Officer},        {"pip", "Pumpernickel", 11004, 960, 12, Recruiter},
            {"moss", "Moss", 11002, 410, 9, Member},         {"wren", "Wren", 11005, 85, 6, Member}};
}

inline ClanDetails NightOwls(const std::vector<ClanMember>& members = OwlMembers()) {
    ClanDetails clan{.ClanState = {"owls", "Night Owls", Emblem({3, 10, 0, 6, 10, 2, 5, 7})},
                     .Rating = 7240,
                     .Open = true,
                     .MessageOfTheDay = {"Duos at eight tonight. Bring your own snacks!"},
                     .Languages = {"English"},
                     .CreationTime = 1614945600,
                     .NumberOfMembers = static_cast<int>(members.size()),
                     .Tags = {ClanTags::FRIENDLY, ClanTags::DUOS}};
    // From the middle outwards: the first member stands in the centre with the next two beside.
    const std::array places{&clan.Center, &clan.Left, &clan.Right, &clan.Leftmost, &clan.Rightmost};
    // A clan of fewer than five leaves the outer places at their defaults. The animals go 1001,
    // 1002, 1003, 1004 and then 1000, as 5 % 5 is 0.
    for (size_t i = 0; i < std::min(places.size(), members.size()); ++i) {
        *places[i] = {members[i].PlayerId, members[i].Username, members[i].Picture, members[i].Rank};
        (*places[i])->Outfit.id = 1000 + static_cast<int>(i + 1) % 5;
    }
    return clan;
}

// Its id tells its date.
inline ClanEvent ClanNewsOf(int minutesAgo, ClanEventType type, std::vector<ForeignName> arguments) {
    char id[32];
    // UnixNow counts milliseconds; four minutes ago is 240 seconds less.
    const auto second = static_cast<unsigned>(UnixNow() / 1000 - minutesAgo * 60);
    // Eight hex digits of date and sixteen of type make 24 characters, which fit the buffer with
    // their end. The zeros in front keep the length equal, so ids sort by date. Two events of one
    // type in one second would share an id.
    std::snprintf(id, sizeof id, "%08x%016x", second, static_cast<unsigned>(type));
    return {id, type, std::move(arguments)};
}

// Oldest first. The dates are worked out during the call, and VisitOwnClan makes it only when it
// answers, so the minutes count from then.
inline std::vector<ClanEvent> OwlNews() {
    using enum ClanEventType;
    return {ClanNewsOf(9000, Create, {"bramble", "Night Owls"}),
            ClanNewsOf(4000, Join, {"dot", "Dot"}),
            ClanNewsOf(3000, Promote, {"dot", "Dot", "2", "Dot"}),
            ClanNewsOf(300, Kick, {"Grumble", "grumble", "Bramble"}),
            ClanNewsOf(200, ChangeState, {"bramble", "0", "True"}),
            ClanNewsOf(90, MessageOfTheDay, {"Duos at eight tonight. Bring your own snacks!"}),
            ClanNewsOf(4, Join, {"wren", "Wren"})};
}

inline FakeServers& SignInForClans(TestGame& game, AuthenticationResponse account = YoungAccount()) {
    // Changes the function's own copy of the account and replaces the coins it held.
    account.Inventory[Items::Coins] = 1840;
    ConnectSpritesToModel(game.Hooks);
    FakeServers& server = SignInRegular(game, std::move(account));
    Storage::Account->HasUnlockedClans = true;
    return server;
}

// Answers none of the screen's requests; that is left to the test.
inline FakeServers& VisitClans(TestGame& game, ClanContext context) {
    FakeServers& server = SignInForClans(game);
    ClansScreen::Load(context);
    game.Settle();
    return server;
}

inline FakeServers& VisitOwnClan(TestGame& game, const ClanDetails& clan, const std::vector<ClanMember>& members,
                                 const std::function<std::vector<ClanEvent>()>& news = OwlNews) {
    AuthenticationResponse account = YoungAccount();
    account.ClanState = clan.ClanState;
    // The player must be among the members. The rank comes from that entry, so account and list
    // agree.
    account.ClanRank = std::ranges::find(members, FakeServers::PlayerId, &ClanMember::PlayerId)->Rank;
    account.ClanMembers = members;
    FakeServers& server = SignInForClans(game, account);
    Storage::Clan->ClanMembers[0]->State = PlayerOnlineState::Playing;
    ClansScreen::Load(ClanContext::MyClan);
    // The two frames let the screen send its requests, to which the answers below belong.
    game.RunFrames(2);
    server.Answer<GetClanDetailsRequest>(GetClanDetailsResponse{clan});
    // Built from the game's own list, as members was filled before the first of them was set to
    // Playing.
    server.Answer<GetClanMembersRequest>(GetClanMembersResponse{CopyOwnClanMembers()});
    server.Answer<GetClanEventsRequest>(GetClanEventsResponse{news()});
    game.Settle();
    return server;
}

// As a co-leader.
inline FakeServers& VisitOwls(TestGame& game) {
    // The second entry has the rank of co-leader, so the player's id goes there.
    const std::vector<ClanMember> members = OwlMembers(FakeServers::PlayerId, "Tansy");
    return VisitOwnClan(game, NightOwls(members), members);
}

// The members are the default owls for whatever clan is given. A player must be signed in already.
inline void InspectClan(TestGame& game, FakeServers& server, const ClanDetails& clan) {
    ClanInspect::Load(clan.ClanState.Id);
    game.RunFrames(2);
    server.Answer<GetClanDetailsRequest>(GetClanDetailsResponse{clan});
    server.Answer<GetClanMembersRequest>(GetClanMembersResponse{OwlMembers()});
    game.Settle();
}

inline std::vector<OpenClanState> SomeOpenClans() {
    using enum ClanTags;
    // The first entry repeats the rating, size and tags of NightOwls by hand, so both have to
    // change together.
    return {{NightOwls().ClanState, 7240, 6, {FRIENDLY, DUOS}},
            {{"dust", "Dust Clouds", Emblem({1, 11, 0, 0, 2, 2, 4, 1})}, 61250, 50, {COMPETITIVE, FRIENDLY, STYLISH}},
            {{"nuts", "The Nut Cases", Emblem({3, 2, 2, 9, 11, 9, 2, 11})}, 3980, 23, {SOCIAL, HELPFUL}},
            {{"carrots", "Carrot Club", Emblem({4, 10, 5, 3, 8, 1, 6, 4})}, 820, 12, {CASUAL}},
            {{"puddles", "Puddle Jumpers", Emblem({0, 10, 3, 5, 9, 1, 7, 6})}, 310, 2, {CASUAL, FRIENDLY}}};
}

// The tap comes first, as it puts the field in focus for the typing.
inline void TypeInto(TestGame& game, std::string_view field, std::string text) {
    game.Tap(field);
    game.Type(std::move(text));
    game.RunFrames(1);
}

inline void PickClanTags(TestGame& game, std::initializer_list<const char*> tags) {
    game.TapAndSettle("Terms/Tags/Picker");
    for (const char* tag : tags) game.Tap(tag);
    game.TapAndSettle("TagSelect/Apply");
}

}  // namespace Vantrell::Game
