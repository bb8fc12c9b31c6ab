// The first message of every connection, and its answer: the whole account. Only this answer carries totals; all later
// ones carry what has changed.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/time/time_window.h"
#include "model/account/experiments.h"
#include "model/account/progression.h"
#include "model/account/synced_settings.h"
#include "model/messages/message.h"
#include "model/season/battle_pass_state.h"
#include "model/season/game_mode_storage.h"
#include "model/season/live_events.h"
#include "model/season/map_pool_status.h"
#include "model/social/clan_records.h"
#include "model/social/direct_messages.h"
#include "model/store/store_offer.h"
#include "simulation/session/engine_version.h"

namespace Vantrell::Game {

struct PushToken {
    std::string Token;
    bool IsAndroid = false;
    // Keys count within their own record: p is the platform here, but the player's id in the
    // request around it.
    static constexpr auto Fields() {
        return FieldList(Field("t", &PushToken::Token), Field("p", &PushToken::IsAndroid));
    }
};

struct AuthenticationRequest {
    static constexpr auto RequestType = RequestTypes::Normal::Authentication;
    std::string PlayerId;
    std::string AuthToken;
    std::string Version;  // of the app
    // Game:: is needed because the member has the name of its type, and the bare name would change
    // its meaning within the struct. The same holds for the members of the answer that are named
    // after their types. Without a value there is no token to give.
    std::optional<Game::PushToken> PushToken;
    // Filled in from the simulation that this client is built with, so the sender needn't set it.
    // It goes under b, apart from the version of the app under v.
    std::string EngineVersion = Qelm::EngineVersion::Version;
    std::string DeviceId;
    std::string Platform;
    // Pairs with the list under the same key in the answer: numbers go out, and whole answers come
    // back.
    std::optional<std::vector<int>> MissedAnswers;  // the numbers of requests that were carried out, for all one knows
    static constexpr auto Fields() {
        return FieldList(Field("p", &AuthenticationRequest::PlayerId), Field("a", &AuthenticationRequest::AuthToken),
                         Field("v", &AuthenticationRequest::Version), Field("u", &AuthenticationRequest::PushToken),
                         Field("b", &AuthenticationRequest::EngineVersion),
                         Field("d", &AuthenticationRequest::DeviceId), Field("e", &AuthenticationRequest::Platform),
                         Field("ma", &AuthenticationRequest::MissedAnswers));
    }
};

// Its members are of two kinds. An optional one can say that nothing was sent, while a plain one
// has a default, so that a missing value looks like a real 0, an empty list or Member. A new
// member for which the difference matters has to be optional.
struct AuthenticationResponse {
    std::string ServerVersion;
    std::string ServerMinVersion;  // may be no version at all
    std::string ServerConfigHash;
    std::string Username;
    int UsernameCode = 0;
    ItemCounts Inventory;
    int PlayerIcon = 0;
    std::vector<int> PlayerIconsOwned;
    int Level = 0;
    int Experience = 0;
    std::vector<Qelm::AnimalState> Animals;
    int SelectedAnimal = 0;
    std::vector<Friend> Friends;
    // Open requests have the same type as friends and differ by key alone, q against f.
    std::vector<Friend> FriendRequests;
    int NumberOfGamesPlayed = 0;  // in quick play
    int NumberOfGamesPlayed2v2 = 0;
    std::optional<Game::DailyRewards> DailyRewards;
    int ClanUnseenMessage = 0;
    std::optional<Game::ClanState> ClanState;
    std::optional<std::vector<ClanInviteDetails>> ClanInvites;  // absent: as they were
    // Member is also the default, so this alone doesn't prove that there is a clan.
    Game::ClanRank ClanRank = Game::ClanRank::Member;
    // Absent is not the same as an empty list, which would say that the clan has nobody in it.
    std::optional<std::vector<ClanMember>> ClanMembers;
    std::optional<ClanInviteDetails> KickedMessage;  // the clan, and who removed the player from it
    int64_t FeatureFlags = 0;
    std::optional<std::vector<BattlePassProgressionContainer>> battlePassProgress;
    std::string ApplePlayerId;
    std::string GooglePlayerId;
    int Country = 0;
    // 64 bits wide, as in AddFacebookFriendRequest; the ids of the two other platforms are
    // strings.
    int64_t FacebookId = 0;
    std::vector<StoreOffer> StoreOffers;
    // A moment, where BanResponse and MaintenanceResponse give seconds that are left, so comparing
    // them needs a clock and a factor of 1000. An int wouldn't do: 2,147,483,647 milliseconds are
    // less than 25 days.
    int64_t pawTokenTimer = 0;  // the next refill, in Unix milliseconds
    int pawTokenBuffer = 0;
    // By kind of settings, the value being the same whole set of bits that UpdateSettingsRequest
    // sends.
    OrderedMap<SettingsType, int64_t> SyncedSettings;
    std::vector<std::string> ClaimedRunnersRoadSteps;
    std::vector<MapPool> CurrentMapPools;
    std::optional<Game::DailyGemBankState> DailyGemBankState;
    std::vector<ExperimentDTO> Experiments;
    Qelm::LiveEvents::EventList Events;
    std::vector<DirectMessage> DirectMessages;
    // Of these, what is absent stays as it was.
    std::optional<Game::ElitesPlayerCycleState> ElitesPlayerCycleState;
    std::optional<Utils::TimeWindow> ElitesPlayWindow;
    std::optional<ForeignName> ElitesReigningChampion;
    std::optional<Game::ElitesCycleTimeData> ElitesCycleTimeData;
    // Left as raw JSON, since each may answer a different type of request and no one type would
    // fit them.
    std::vector<RawJson> MissedAnswers;  // of those that the request has named; the account has what they brought
    // The keys follow neither the members' names nor one style, and some are a letter apart: epc
    // has the times of the cycle and epcd the player's state in it; i is the inventory, id the
    // icon and ic the icons owned. A new member needs a key that isn't in the list yet.
    static constexpr auto Fields() {
        return FieldList(
            Field("sv", &AuthenticationResponse::ServerVersion),
            Field("smv", &AuthenticationResponse::ServerMinVersion),
            Field("ch", &AuthenticationResponse::ServerConfigHash), Field("u", &AuthenticationResponse::Username),
            Field("t", &AuthenticationResponse::UsernameCode), Field("i", &AuthenticationResponse::Inventory),
            Field("id", &AuthenticationResponse::PlayerIcon), Field("ic", &AuthenticationResponse::PlayerIconsOwned),
            Field("fk", &AuthenticationResponse::Level), Field("fl", &AuthenticationResponse::Experience),
            Field("hj", &AuthenticationResponse::Animals), Field("hi", &AuthenticationResponse::SelectedAnimal),
            Field("f", &AuthenticationResponse::Friends), Field("q", &AuthenticationResponse::FriendRequests),
            Field("fc", &AuthenticationResponse::NumberOfGamesPlayed),
            Field("fd", &AuthenticationResponse::NumberOfGamesPlayed2v2),
            Field("fh", &AuthenticationResponse::DailyRewards), Field("ii", &AuthenticationResponse::ClanUnseenMessage),
            Field("ft", &AuthenticationResponse::ClanState), Field("fr", &AuthenticationResponse::ClanInvites),
            Field("fu", &AuthenticationResponse::ClanRank), Field("cm", &AuthenticationResponse::ClanMembers),
            Field("fv", &AuthenticationResponse::KickedMessage), Field("fy", &AuthenticationResponse::FeatureFlags),
            Field("fg", &AuthenticationResponse::battlePassProgress),
            Field("gb", &AuthenticationResponse::ApplePlayerId), Field("gc", &AuthenticationResponse::GooglePlayerId),
            Field("ib", &AuthenticationResponse::Country), Field("z", &AuthenticationResponse::FacebookId),
            Field("sto", &AuthenticationResponse::StoreOffers), Field("pwt", &AuthenticationResponse::pawTokenTimer),
            Field("pwb", &AuthenticationResponse::pawTokenBuffer), Field("hd", &AuthenticationResponse::SyncedSettings),
            Field("clrr", &AuthenticationResponse::ClaimedRunnersRoadSteps),
            Field("cmp", &AuthenticationResponse::CurrentMapPools),
            Field("jg", &AuthenticationResponse::DailyGemBankState), Field("jj", &AuthenticationResponse::Experiments),
            Field("ev", &AuthenticationResponse::Events), Field("ji", &AuthenticationResponse::DirectMessages),
            Field("epcd", &AuthenticationResponse::ElitesPlayerCycleState),
            Field("epw", &AuthenticationResponse::ElitesPlayWindow),
            Field("elitesReigningChampion", &AuthenticationResponse::ElitesReigningChampion),
            Field("epc", &AuthenticationResponse::ElitesCycleTimeData),
            Field("ma", &AuthenticationResponse::MissedAnswers));
    }
};

}  // namespace Vantrell::Game
