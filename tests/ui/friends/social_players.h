// A player with friends, mail and company, for the tests, previews and benchmarks of the social screens.
#pragma once

#include <cstdio>

#include "model/messages/clans.h"
#include "model/messages/friends.h"
#include "model/messages/profiles.h"
#include "model/social/clans.h"
#include "ui/menu/menu_players.h"
#include "ui/social/social.h"

namespace Vantrell::Game {

// The id is the code.
inline Friend SomePlayer(std::string name, int code, PlayerOnlineState state = PlayerOnlineState::Offline) {
    // The picture follows from the code, so a player looks the same in each test: code 7 gives
    // 11007, and code 42 gives 11009, as 42 % 11 is 9.
    return {.PlayerId = std::to_string(code),
            .Username = std::move(name),
            .UsernameCode = code,
            .Picture = 11000 + code % 11,
            .State = state};
}

inline ClanState AppleThieves() { return {"c1", "Apple Thieves", Emblem({1, 2, 1, 4, 2, 0, 1, 5})}; }

// Callers pick friends by index, so the order must stay: 0 is Bramble, who is offline, and 1 is
// Clover, who is online, a favorite and in a clan.
inline std::vector<Friend> UsualFriends() {
    using enum PlayerOnlineState;
    std::vector friends{SomePlayer("Bramble", 42),        SomePlayer("Clover", 7, Online),
                        SomePlayer("Dot", 1290, Playing), SomePlayer("Joanna", 1234, Customize),
                        SomePlayer("Wilhelmina", 88),     SomePlayer("Ann", 2012)};
    friends[1].Favorite = true;
    friends[1].ClanState = AppleThieves();
    return friends;
}

// What a peer may send to break a screen.
inline std::vector<std::string> HostileWords() {
    // In turn: markup that is unclosed or closed wrongly, right-to-left scripts, emoji, a word of
    // 10,000 letters with no place to wrap, and 10,000 line breaks.
    return {"<color=red><style=Title>Boo</b> <char=<", "שלום לכולם مرحبا", "🦊🍎🏁 go go go",
            std::string(10'000, 'W'), std::string(10'000, '\n')};
}

inline FakeServers& SignInWithFriends(TestGame& game, const std::vector<Friend>& friends = UsualFriends()) {
    FakeServers& server = SignInRegular(game);
    ConnectSocialToModel(game.Hooks);
    // Each friend is copied into an object of its own, so later changes in Storage don't reach the
    // caller's list.
    for (const Friend& player : friends) Storage::Friends->Friends.Add(std::make_shared<Friend>(player));
    return server;
}

inline void OpenSocial(TestGame& game, SocialCategory category) {
    Social::Load(category);
    game.Settle();
}

// The age is taken from the game's clock, so a Clock must be current when this is called. The
// topic WELCOME gives the subject DIRECT_MESSAGES/WELCOME_SUBJECT. Highlight has to be set before
// Reward, because it asks whether the reward is empty and Reward then moves it away.
inline DirectMessage LetterAbout(const std::string& topic, TimeSpan age, ItemCounts reward = {}) {
    return {.Id = topic,
            .TimeStamp = (Current<Clock>().UtcNow() - age).UnixMilliseconds(),
            .Subject = "DIRECT_MESSAGES/" + topic + "_SUBJECT",
            .Body = "DIRECT_MESSAGES/" + topic + "_BODY",
            .Highlight = reward.empty() ? "" : "DIRECT_MESSAGES/" + topic + "_HIGHLIGHT",
            .Reward = std::move(reward)};
}

inline void AskForFriendship(const Friend& sender) {
    Storage::Friends->FriendRequests.Add(std::make_shared<Friend>(sender));
}

inline void InviteToParty(const Friend& sender) {
    // Only the sender's id and name go along; code, picture and state do not reach the invitation.
    Storage::Party->AddInvite({sender.PlayerId, sender.Username, "party.test", "p2", {}});
}

// Tansy leads Bramble and Clover.
inline void JoinUsualParty(FakeServers& server) {
    std::vector<PartyModule::Card> cards;
    // The braces hold copies, so the temporary lists of friends may be gone by the time the loop
    // runs.
    for (const Friend& member : {Storage::Account->GetSelfAsFriend(), UsualFriends()[0], UsualFriends()[1]}) {
        cards.push_back(FakeServers::CardOf(member.PlayerId, member.Username));
        cards.back().set_usernamecode(member.UsernameCode);
        cards.back().set_icon(member.Picture);
    }
    server.PutInParty(cards);
}

inline void AddToPartyChat(PartyMessageType type, std::vector<std::string> parameters) {
    Storage::Party->Chat.Add({type, Current<Clock>().UtcNow(), std::move(parameters)});
}

inline void SayInPartyChat(const std::string& playerId, const std::string& text) {
    AddToPartyChat(PartyMessageType::Chat, {playerId, text, "line"});
}

inline void JoinUsualClan() {
    Storage::Clan->JoinClan(AppleThieves(), ClanRank::Member);
    // The picture is the one that SomePlayer gives to code 7, so Clover looks the same as a member
    // and as a friend.
    Storage::Clan->ClanMembers.Add(std::make_shared<ClanMember>(ClanMember{"7", "Clover", 11007}));
}

// A line's id begins with its time.
inline ClanChat ClanLine(const std::string& playerId, const std::string& name, std::string text, int minutesAgo) {
    const DateTime sentAt = Current<Clock>().UtcNow() - TimeSpan::FromMinutes(minutesAgo);
    char id[25];
    // Eight hex digits of seconds and sixteen zeros make 24 characters, and the 25th is the
    // terminator. 1,700,000,000 seconds become 6553f100. Lines sent in the same second get the
    // same id.
    std::snprintf(id, sizeof id, "%08x%016x", static_cast<unsigned>(sentAt.UnixMilliseconds() / 1000), 0);
    return {id, playerId, name, std::move(text)};
}

inline void OpenChat(TestGame& game) {
    SceneManager::Load(Scene::Chat);
    game.Settle();
}

}  // namespace Vantrell::Game
