/*
 * Pairs names such as "Clans/Hub" with functions that drive a TestGame into the screen state to be
 * shown. Each function first visits or inspects a clan, then changes storage or taps its way
 * further, as the taps act on what the visit has opened. Some entries build on the same helpers,
 * so a change to VisitWildClan shows in three of them. Tests can open an entry by its name with
 * ShowPreview.
 */
#include "clan_players.h"
#include "support/screens/previews.h"

namespace Vantrell::Game {

namespace {

// Whatever a server or a player could send, in every name and message.
void VisitWildClan(TestGame& game) {
    // The tags are left open, right-to-left scripts stand beside emoji, and the long run of W
    // offers no space at which a line could break.
    const std::string wild = "<size=300><color=red>مرحبا שלום 🦊🦊 " + std::string(10'000, 'W');
    std::vector<ClanMember> members = OwlMembers(FakeServers::PlayerId, "Tansy");
    // The added entries are copies of the last owl and share its id, so the list must also bear
    // duplicates.
    members.resize(Clans::MaxClanMembers, members.back());
    for (ClanMember& member : members) member.Username = wild;
    members[0].Rating = 9'999'999;
    ClanDetails clan = NightOwls(members);
    clan.ClanState.Name = clan.MessageOfTheDay.Text = clan.Languages[0] = wild;
    clan.Rating = 99'999'999;
    clan.Tags.push_back(static_cast<ClanTags>(77));
    VisitOwnClan(game, clan, members, [&] {
        return std::vector{ClanNewsOf(900'000, ClanEventType::Kick, {wild, "x", wild}),
                           ClanNewsOf(9, ClanEventType::Promote, {"x", wild, wild, wild}),
                           ClanNewsOf(8, ClanEventType::MessageOfTheDay, {wild})};
    });
}

void FillInClan(TestGame& game) {
    VisitClans(game, ClanContext::CreateNewClan);
    // The banner editor starts from RandomEmblem, so it is set before the tap; a fixed one keeps
    // the picture the same from run to run.
    Storage::Clan->RandomEmblem = Emblem({3, 10, 5, 0, 6, 1, 5, 1});
    game.TapAndSettle("EditBanner");
}

void InspectOwls(TestGame& game) {
    FakeServers& server = VisitClans(game, ClanContext::FindCreateBase);
    InspectClan(game, server, NightOwls());
}

const Previews clanPreviews{
    {"Clans/Hub", [](TestGame& game) { VisitClans(game, ClanContext::FindCreateBase); }},
    {"Clans/Finder",
     [](TestGame& game) {
         VisitClans(game, ClanContext::FindOpenClan).Answer<GetOpenClansRequest>(GetOpenClansResponse{SomeOpenClans()});
     }},
    {"Clans/Filters",
     [](TestGame& game) {
         VisitClans(game, ClanContext::FindOpenClan);
         game.Tap("Filter");
     }},
    {"Clans/Banner",
     [](TestGame& game) {
         FillInClan(game);
         game.Tap("Features/Icon");
     }},
    {"Clans/Create",
     [](TestGame& game) {
         FillInClan(game);
         game.TapAndSettle("BannerEditor/Apply");
         TypeInto(game, "Create/ClanName", "Fox Trotters");
         PickClanTags(game, {"COMPETITIVE", "FRIENDLY", "STYLISH"});
     }},
    {"Clans/Tags",
     [](TestGame& game) {
         VisitOwls(game);
         game.Tap("OptionsTab");
         game.Tap("Terms/Tags/Picker");
         game.Tap("STYLISH");
     }},
    {"Clans/Options",
     [](TestGame& game) {
         std::vector<ClanMember> members = OwlMembers(FakeServers::PlayerId, "Tansy");
         // Changed before the list is used, because the clan's details and the member list are
         // both made from it.
         members[1].Rank = ClanRank::Member;
         VisitOwnClan(game, NightOwls(members), members);
         game.Tap("OptionsTab");
     }},
    {"Clans/Members", VisitOwls},
    {"Clans/News",
     [](TestGame& game) {
         VisitOwls(game);
         game.Tap("NewsTab");
     }},
    {"Clans/Invite",
     [](TestGame& game) {
         VisitOwls(game);
         for (const char* name : {"Juniper", "Noodle", "Thistle"})
             Storage::Friends->Friends.Add(std::make_shared<Friend>(Friend{name, name, 2024, 11002}));
         game.Tap("InviteTab");
     }},
    {"Clans/NobodyToInvite",
     [](TestGame& game) {
         // No friend is added here, which is all that sets this entry apart from Clans/Invite.
         VisitOwls(game);
         game.Tap("InviteTab");
     }},
    {"Clans/JustFounded",
     [](TestGame& game) {
         const std::vector<ClanMember> alone{{FakeServers::PlayerId, "Tansy", 10001, 140, 11, ClanRank::Leader}};
         ClanDetails clan = NightOwls(alone);
         clan.MessageOfTheDay = {};
         VisitOwnClan(game, clan, alone);
         game.Tap("OptionsTab");
     }},
    {"Clans/Wild", VisitWildClan},
    {"Clans/WildNews",
     [](TestGame& game) {
         VisitWildClan(game);
         game.Tap("NewsTab");
     }},
    {"Clans/Page/About", InspectOwls},
    {"Clans/Page/Full",
     [](TestGame& game) {
         ClanDetails clan = NightOwls();
         // Only the count is raised, while the clan is otherwise the usual one; the page has to
         // take from this number that nobody else fits in.
         clan.NumberOfMembers = Clans::MaxClanMembers;
         InspectClan(game, VisitClans(game, ClanContext::FindCreateBase), clan);
     }},
    {"Clans/Page/LineUp",
     [](TestGame& game) {
         InspectOwls(game);
         game.Tap("ShowcaseTab");
     }},
    {"Clans/Page/Wild",
     [](TestGame& game) {
         VisitWildClan(game);
         game.Tap("Inspect");
     }},
};

}  // namespace

}  // namespace Vantrell::Game
