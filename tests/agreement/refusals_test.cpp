// Each deed among friends, in a party or in a clan, refused: because something has just changed of which the client
// hears only after the refusal. The player reads why, and the model then holds what a fresh login would bring.
#include "agreement/client_and_server.h"
#include "app/online/answers/social_outcomes.h"
#include "app/party/party_module.h"
#include "app/screens/scene_manager.h"
#include "avatars/players/social/invitations.h"
#include "model/messages/clans.h"
#include "model/messages/error_codes.h"
#include "model/messages/profiles.h"
#include "platform/text/languages.h"
#include "standin/backend/social/clan_life.h"
#include "standin/backend/social/friendships.h"
#include "ui/profile/profile_actions.h"

namespace Vantrell::Game {

namespace {

using Normal = RequestTypes::Normal;

// Happen builds one for each change and drops it when the change returns. It only refers to the
// world, so nothing passes through it from Before to Meanwhile: a later step finds the clan again
// by the ClanId of Me or Ben.
struct Company {
    Backend::World& World;
    Backend::Player &Me, &Ben;

    // The name is the founder's with an s behind it, and the row for MODAL_NAME_TAKEN leans on
    // that: a founder called Ben takes "Bens", the very name that the client then asks for.
    Backend::Clan& Found(Backend::Player& founder, bool isOpen = false) {
        Backend::Clan& clan = FoundClan(World, founder, founder.Name + "s", {});
        clan.Tags = {ClanTags::DUOS};
        clan.Open = isOpen;
        return clan;
    }
    void PutBothIntoAClan(ClanRank mine, ClanRank bens) {
        Backend::Clan& clan = Found(Someone());
        JoinClan(World, clan, Me);
        JoinClan(World, clan, Ben);
        ChangeRank(World, clan, Me, mine);
        ChangeRank(World, clan, Ben, bens);
    }
    Backend::Clan& MyClan() { return World.Clans.Edit(Me.ClanId); }
    // Someone is given the clan's own id and so passes over its members. Without it a member could
    // be taken out and put straight back, and the size would stay below the limit for ever.
    void Fill(Backend::Clan& clan) {
        while (std::ssize(clan.Members) < Clans::MaxClanMembers) JoinClan(World, clan, Someone(clan.State.Id));
    }
    // Meant for Me or Ben: Someone passes over the friends of these two, which is why each round
    // finds another resident.
    void FillFriendsOf(Backend::Player& player) {
        while (std::ssize(player.Friends) < World.Settings.Rules.MaxFriends) Befriend(World, player, Someone());
    }

private:
    // A resident whom nobody here knows yet.
    Backend::Player& Someone(const std::string& clanId = {}) {
        // Takes the first resident who has no clan, or who is in some other clan without leading
        // it and leaves that first. The search returns right after the edit, so the loop doesn't
        // go on over players that have just been changed.
        for (const auto& [id, player] : World.Players.All()) {
            if (!player.IsResident || player.Friends.contains(Me.Id) || player.Friends.contains(Ben.Id)) continue;
            if (player.ClanId.empty()) return World.Players.Edit(id);
            if (World.Clans.At(player.ClanId).LeaderId() == id || player.ClanId == clanId) continue;
            LeaveClan(World, World.Players.Edit(id));
            return World.Players.Edit(id);
        }
        throw std::runtime_error("There is nobody left");
    }
};

// What both sides know, and what has just happened.
void Nothing(Company&) {}
void Befriended(Company& all) { Befriend(all.World, all.Me, all.Ben); }
void Parted(Company& all) { EndFriendship(all.World, all.Me, all.Ben); }
void BenAsked(Company& all) { AskForFriendship(all.World, all.Ben, all.Me); }
void BenHasNoRoom(Company& all) { all.FillFriendsOf(all.Ben); }
void BenWentAway(Company& all) {
    all.World.Sessions.erase(all.Ben.Id);
    AnnouncePresence(all.World, all.Ben);
}
// Open, so that JoinBen needs no invite. As a Meanwhile it serves twice more: it takes the name
// "Bens", and it makes Ben a guest who already has a clan.
void BenFounded(Company& all) { all.Found(all.Ben, true); }
void BenInvited(Company& all) { all.Me.ClanInvites.push_back({all.Found(all.Ben).State.Id, all.Ben.Id}); }
void BenLeftTheClan(Company& all) { LeaveClan(all.World, all.Ben); }
void BensClanFilled(Company& all) { all.Fill(all.World.Clans.Edit(all.Ben.ClanId)); }
void IJoinedAnother(Company& all) { all.Found(all.Me); }
// The ranks are template arguments because the table holds plain function pointers, which can't
// carry values along.
template <ClanRank mine, ClanRank bens = ClanRank::Member>
void BothInAClan(Company& all) {
    all.PutBothIntoAClan(mine, bens);
}
void ILead(Company& all) { all.Found(all.Me); }
void MyClanFilled(Company& all) { all.Fill(all.MyClan()); }
void IWasDemoted(Company& all) { ChangeRank(all.World, all.MyClan(), all.Me, ClanRank::Member); }
// It is Ben who removes Me, so the rows with this change make him co-leader over an officer.
void IWasRemoved(Company& all) { KickFromClan(all.World, all.MyClan(), all.Me, all.Ben); }
// The old leader steps down first. LeaderId() is thus read while it can only mean that one, and
// the clan at no time has two members of the highest rank.
void IWasMadeLeader(Company& all) {
    ChangeRank(all.World, all.MyClan(), all.World.Players.At(all.MyClan().LeaderId()), ClanRank::Member);
    ChangeRank(all.World, all.MyClan(), all.Me, ClanRank::Leader);
}
// The count belongs to a day, so both are set: the whole allowance is used up, and used up today.
void NoReportsLeft(Company& all) {
    all.Me.ReportsDay = Economy::Today();
    all.Me.Reports = all.World.Settings.Rules.ReportsADay;
}

// What the player does, with all that the screens do at once.
template <class Record>
void Name(const Backend::Player& ben) {
    SocialServer::Instance().SendRequest(Record{ben.Id});
}
void AcceptBen(const Backend::Player& ben) { AcceptFriendRequest(Storage::Friends->GetFriendById(ben.Id)); }
void MarkBen(const Backend::Player& ben) {
    ProfileActions::ToggleFavoriteFriend(ProfileData(GetPlayerProfileResponse(), ben.Id));
}
void InviteBenToParty(const Backend::Player& ben) { PartyModule::Instance().InviteFriendToParty(ben.Id); }
void PromoteBen(const Backend::Player& ben) {
    SocialServer::Instance().SendRequest(ChangeClanRankRequest{ben.Id, ClanRank::Recruiter});
}
void JoinBen(const Backend::Player& ben) { SocialServer::Instance().SendRequest(JoinOpenClanRequest{ben.ClanId}); }
void AcceptBensClan(const Backend::Player&) {
    // Needs an invite in the client's model, so a row with this deed has BenInvited as its Before,
    // and the login brings it.
    SocialServer::Instance().SendRequest(AcceptClanRequest{ClanInvite::For(Storage::Clan->ClanInvites[0])});
}
void ReportBen(const Backend::Player& ben) {
    SocialServer::Instance().SendRequest(ReportRequest::CreatePlayerReport(ben.Id, {ReportReasons::Scamming}));
}
// Takes a function instead of a finished request, which couldn't be a template argument; the
// request is made when the deed is done.
template <auto request>
void Send(const Backend::Player&) {
    SocialServer::Instance().SendRequest(request());
}
Request Found() { return CreateClanRequest{"Bens", {}, true, 0, {ClanTags::DUOS}}; }
Request Edit() { return EditClanRequest{true, 0, {ClanTags::ELITES}}; }
Request SetMotd() { return SetClanMotdRequest{"Run"}; }
Request Chat() { return SendClanChatRequest{"Hello"}; }
Request Leave() { return Request(Normal::LeaveClan); }

// One case. Before happens ahead of the login, so the client knows of it; Meanwhile happens after
// the login, so the client doesn't. Deed is then refused with an answer of this Type, and the
// translation of Term must be on the screen.
struct Refused {
    Normal Type;
    const char* Term;
    void (*Before)(Company&);
    void (*Meanwhile)(Company&);
    void (*Deed)(const Backend::Player&);
};

constexpr ClanRank coLeader = ClanRank::CoLeader, officer = ClanRank::Officer;

// The last row, for example: Me is an officer when the client logs in, is made leader behind its
// back, and asks to leave. The client still believes that an officer may go; the server refuses
// with LeaveClan, and the player reads MODAL_CLAN_CANT_LEAVE.
const Refused refused[] = {
    {Normal::FriendRequest, "SOCIAL/TOO_MANY_FRIENDS", Nothing, BenHasNoRoom, Name<FriendRequest>},
    {Normal::FriendRequest, "SOCIAL/ALREADY_FRIENDS", Nothing, Befriended, Name<FriendRequest>},
    {Normal::AcceptFriendRequest, "SOCIAL/TOO_MANY_FRIENDS", BenAsked, BenHasNoRoom, AcceptBen},
    {Normal::AcceptFriendRequest, "SOCIAL/REQUEST_IS_GONE", BenAsked, Parted, AcceptBen},
    {Normal::AcceptFriendRequest, "SOCIAL/ALREADY_FRIENDS", BenAsked, Befriended, AcceptBen},
    {Normal::FavoriteFriend, "SOCIAL/NOT_FRIENDS", Befriended, Parted, MarkBen},
    {Normal::InviteFriendToParty, "SOCIAL/FRIEND_IS_OFFLINE", Befriended, BenWentAway, InviteBenToParty},
    {Normal::Report, "SOCIAL/REFUSED", Nothing, NoReportsLeft, ReportBen},

    {Normal::CreateClan, "CLANS/MODAL_NAME_TAKEN", Nothing, BenFounded, Send<Found>},
    {Normal::CreateClan, "CLANS/FLOATING_ALREADY_IN_CLAN", Nothing, IJoinedAnother, Send<Found>},
    {Normal::JoinOpenClan, "CLANS/FLOATING_CLAN_FULL", BenFounded, BensClanFilled, JoinBen},
    {Normal::JoinOpenClan, "CLANS/FLOATING_ALREADY_IN_CLAN", BenFounded, IJoinedAnother, JoinBen},
    {Normal::AcceptClan, "CLANS/FLOATING_CLAN_FULL", BenInvited, BensClanFilled, AcceptBensClan},
    {Normal::AcceptClan, "CLANS/FLOATING_INVITE_GONE", BenInvited, BenLeftTheClan, AcceptBensClan},

    {Normal::InviteToClan, "CLANS/FLOATING_GUEST_IN_CLAN", ILead, BenFounded, Name<InviteToClanRequest>},
    {Normal::InviteToClan, "CLAN/FLOATING_CLAN_FULL", ILead, MyClanFilled, Name<InviteToClanRequest>},
    {Normal::ChangeClanRank, "CLANS/FLOATING_RANK_TOO_LOW", BothInAClan<officer>, IWasDemoted, PromoteBen},
    {Normal::ChangeClanRank, "CLANS/FLOATING_NOT_A_MEMBER", BothInAClan<officer>, BenLeftTheClan, PromoteBen},
    {Normal::KickPlayerFromClan, "CLANS/FLOATING_RANK_TOO_LOW", BothInAClan<officer>, IWasDemoted,
     Name<KickPlayerFromClanRequest>},
    {Normal::KickPlayerFromClan, "CLANS/FLOATING_NOT_A_MEMBER", BothInAClan<officer>, BenLeftTheClan,
     Name<KickPlayerFromClanRequest>},
    {Normal::EditClan, "CLANS/FLOATING_RANK_TOO_LOW", BothInAClan<coLeader>, IWasDemoted, Send<Edit>},
    {Normal::SetClanMotd, "CLANS/FLOATING_RANK_TOO_LOW", BothInAClan<coLeader>, IWasDemoted, Send<SetMotd>},
    {Normal::SendClanChat, "CLANS/FLOATING_NOT_IN_CLAN", BothInAClan<officer, coLeader>, IWasRemoved, Send<Chat>},
    {Normal::LeaveClan, "CLANS/FLOATING_NOT_IN_CLAN", BothInAClan<officer, coLeader>, IWasRemoved, Send<Leave>},
    {Normal::LeaveClan, "CLANS/MODAL_CLAN_CANT_LEAVE", BothInAClan<officer>, IWasMadeLeader, Send<Leave>},
};

class FailedDeeds : public ClientAndServer {
protected:
    FailedDeeds() : ClientAndServer(WithShortLists()) {}
    // Each login has begun to measure the network, and what is measured keeps itself alive.
    void TearDown() override {
        // Twelve waits of 15 frames are 180 frames, in which the measuring can end while the game
        // and the server still exist.
        for (int halfSeconds = 0; halfSeconds < 12; ++halfSeconds) Wait();
    }

    static Backend::Settings WithShortLists() {
        Backend::Settings settings = TestServer::ForTesters();
        // With room for only five friends, FillFriendsOf needs no more than five residents.
        settings.Rules.MaxFriends = 5;
        return settings;
    }
    void Happen(void (*change)(Company&)) {
        server.World().Transact([&] {
            auto& players = server.World().Players;
            Company all{server.World(), players.Edit(me), players.Edit(ben.PlayerId)};
            change(all);
        });
    }
    // Also over the party server, which takes a few frames.
    void Wait() {
        // The game goes first in each round, so what it sends in a frame can be handled by the
        // server before the next.
        for (int frame = 0; frame < 15; ++frame) {
            game.RunFrames(1);
            server.Update();
        }
    }
    // Joins the text of both places where a refusal can appear, so that a row needn't say which it
    // is. With neither open the result is empty, and a search for the term fails.
    std::string Read() {
        std::string words;
        if (SceneManager::IsSceneLoaded(Scene::FloatMessage)) words += game.TextOf("FloatMessage");
        if (SceneManager::IsSceneLoaded(Scene::ModalDialogue)) words += game.TextOf("ModalDialogue");
        return words;
    }
};

class Refusals : public FailedDeeds, public testing::WithParamInterface<int> {};

TEST_P(Refusals, AreReadAndLeaveTheModelTrue) {
    const Refused& row = refused[GetParam()];
    // The road step and the coins keep a clan deed from being refused for some other reason than
    // the one in its row.
    server.Edit(me, [](Backend::Player& account) {
        account.ClaimedRoadSteps.push_back("clans");
        account.Grant({{Items::Coins, 2000}});
    });
    Happen(row.Before);
    LogInAfresh();
    // No frame runs between this change and the deed. A single one could let the client hear the
    // news, and it might then not send the request at all.
    Happen(row.Meanwhile);
    std::vector<int> refusals;
    const auto following = SocialServer::OnNetworkErrorEvent.Subscribe(
        [&](const Request*, const Response& answer) { refusals.push_back(answer.RequestType); });
    row.Deed(server.Account(ben.PlayerId));
    Wait();
    EXPECT_THAT(refusals, testing::Contains(static_cast<int>(row.Type)));
    EXPECT_THAT(Read(), testing::HasSubstr(Languages::Get().Translate(row.Term).value()));

    // Taken before the second login, so it holds what the client made of the refusal by itself.
    // Whatever a screen showed too early and nobody took back turns up as a difference.
    const Snapshot held = TakeSnapshot();
    LogInAfresh();
    EXPECT_THAT(DifferencesOf(held, TakeSnapshot()), testing::IsEmpty());
}

// Only a server that fails refuses these.
TEST_F(FailedDeeds, AreTakenBack) {
    Happen(Befriended);
    LogInAfresh();
    Storage::Friends->RemoveFriendFromAllLists(ben.PlayerId);  // as a screen does at once
    const Request removal = RemoveFriendRequest{ben.PlayerId};
    // The removal is never sent. Its outcome is handed to the client directly, and the server
    // still has the friendship, so Ben must be back in the list.
    TellOutcome(removal, Response::To(removal, ErrorCodes::NotSaved));
    Wait();
    EXPECT_TRUE(Storage::Friends->IsFriend(ben.PlayerId));
    EXPECT_THAT(Read(), testing::HasSubstr("isn't possible right now"));
}

TEST(SocialDeeds, HaveARowForEachDeed) {
    std::set<Normal> tried{Normal::RemoveFriend, Normal::RemoveFriendRequest, Normal::RemoveClanInvite,
                           Normal::RequestPartyServer};
    for (const Refused& row : refused) tried.insert(row.Type);
    // Tries each number below 400, whether or not the enumeration names it. A new social deed
    // without a row is thus reported by its number; the bound has to grow if the types ever reach
    // it.
    for (int type = 0; type < 400; ++type) {
        const auto named = static_cast<Normal>(type);
        EXPECT_TRUE(tried.contains(named) || !IsSocialDeed(Request(named))) << type;
    }
}

// The range leaves out its end, so the indices run from 0 to the last row, and a new row is tried
// without a change here.
INSTANTIATE_TEST_SUITE_P(All, Refusals, testing::Range(0, static_cast<int>(std::size(refused))));

}  // namespace

}  // namespace Vantrell::Game
