// How a device comes by an account. There is no platform here to ask whether the id of a game service is genuine, so
// such an id counts as a secret like any other.
#include "foundation/text/unicode.h"
#include "foundation/time/clock.h"
#include "standin/backend/accounts/names.h"
#include "standin/backend/life/loose_ends.h"
#include "standin/backend/life/population.h"
#include "standin/backend/routes.h"
#include "standin/common/secrets.h"

namespace Vantrell::Game::Backend {

namespace {

using KeyKind = SecretHashes Keys::*;

constexpr size_t maxAccounts = 10'000, tokenLength = 48;
constexpr int linkSeconds = 600;

// For people to copy, so without the letters that look like digits.
std::string NewCode(size_t length) { return StandIn::RandomText(length, "ABCDEFGHJKLMNPQRSTUVWXYZ23456789"); }

// The plain token leaves only in these credentials. Add takes the secret itself, while AddHash is
// for one that is hashed already.
Credentials IssueToken(Player& player) {
    const std::string token = StandIn::RandomText(tokenLength);
    player.Keys.Tokens.Add(token);
    return {player.Id, token};
}

// Goes through all accounts, with the kind of key as a pointer to a member, so that one search
// serves every list of secrets. The player comes from Edit and may be changed.
Player* HolderOf(World& world, KeyKind kind, std::string_view secret) {
    const std::string hash = StandIn::HashSecret(secret);
    for (const auto& [id, player] : world.Players.All()) {
        // An empty secret must match nobody, since ServiceOf gives an empty id for a request that
        // names no service.
        if (!secret.empty() && (player.Keys.*kind).Holds(hash)) return &world.Players.Edit(id);
    }
    return nullptr;
}

Credentials SignInWith(Call& call, KeyKind kind, std::string_view secret) {
    Player* player = HolderOf(call.World, kind, secret);
    Require(player, ErrorCodes::LoginNoPlayerFound);
    return IssueToken(*player);
}

// Of a request that may name either service; the id is empty where it names none.
std::pair<KeyKind, std::string> ServiceOf(const std::optional<std::string>& playServices,
                                          const std::optional<std::string>& gameCenter) {
    // Where a request names both services, Game Center wins.
    if (!gameCenter.value_or("").empty()) return {&Keys::GameCenter, *gameCenter};
    return {&Keys::PlayServices, playServices.value_or("")};
}

// Who has never raced makes way for newcomers, after days without signing in; who has never signed in, after moments.
void MakeRoom(World& world) {
    if (world.Players.All().size() < maxAccounts) return;
    constexpr size_t mostAtOnce = 100;
    // In milliseconds: 20 seconds and three days. An account without a device that was last seen
    // 25 seconds ago may go, while one with a device stays until the three days are over.
    constexpr int64_t moments = 20'000, patience = 3 * Economy::MillisecondsADay;
    std::vector<std::string> idle;
    for (const auto& [id, player] : world.Players.All()) {
        const bool hasRaced = std::ranges::any_of(player.GamesPlayed, [](const auto& mode) { return mode.second > 0; });
        // Residents, players who have raced and those with a session stay in any case. At most 100
        // go in one call.
        if (player.IsResident || hasRaced || world.Sessions.contains(id) || idle.size() == mostAtOnce) continue;
        if (UnixNow() - player.LastSeenAt >= (player.Keys.Device.empty() ? moments : patience)) idle.push_back(id);
    }
    // The ids are collected first, because erasing within the loop would change the map it walks
    // through.
    EraseAccounts(world, idle);
    // If nobody was idle, the registration fails here, before an account is opened.
    Require(world.Players.All().size() < maxAccounts, Codes::InvalidMessage);
}

// A device that CompleteLink has entered in an account gets that account. Any other gets a new
// one, and both leave with a fresh token.
RegisterResponse Register(Call& call, const RegisterRequest& request) {
    World& world = call.World;
    Player* player = HolderOf(world, &Keys::LinkedDevices, request.DeviceId);
    if (player) {
        // A link serves one registration. The next one by the same device opens a new account.
        std::erase(player->Keys.LinkedDevices, StandIn::HashSecret(request.DeviceId));
    } else {
        MakeRoom(world);
        const std::string wish = request.Username.value_or("");
        // An unsuitable wish doesn't fail the registration. The player starts as Runner and learns
        // the name from the answer.
        player = &OpenAccount(world, IsValidUsername(wish) && !HasForbiddenWord(world, wish) ? wish : "Runner");
        const auto [service, id] = ServiceOf(request.GooglePlayServerAuthToken, request.ApplePlayerId);
        // An id that another account holds stays there, and the new account opens without it, so
        // that a service leads to one account.
        if (!id.empty() && !HolderOf(world, service, id)) (player->Keys.*service).Add(id);
        Welcome(world, *player);
    }
    player->Language = CleanLine(request.Language, Player::LongestLanguage);
    return {IssueToken(*player), player->Name, player->NameCode};
}

RegisterGameServiceResponse RegisterGameService(Call& call, const RegisterGameServiceRequest& request) {
    const auto [service, id] = ServiceOf(request.GooglePlayServicesId, request.AppleGameCenterId);
    Require(!id.empty(), Codes::InvalidMessage);
    // If someone else holds the id, nothing moves. The answer is false, with the holder's name, id
    // and a new token, so that the client can change to that account. An id the caller holds
    // already passes on to the success below.
    if (Player* holder = HolderOf(call.World, service, id); holder && holder->Id != call.PlayerId) {
        return {false, Format("{0}#{1}", holder->Name, holder->NameCode), holder->Id, IssueToken(*holder).AuthToken};
    }
    (call.Me().Keys.*service).Add(id);
    return {true};
}

StartLinkDeviceResponse StartLink(Call& call, const StartLinkDeviceRequest&) {
    const std::string code = NewCode(12);
    // Only the hash is kept, and there is room for one, so a new code ends the one before it. It
    // lasts 600 seconds, stored as an end in milliseconds.
    call.Me().Keys.LinkCode = StandIn::HashSecret(code);
    call.Me().Keys.LinkCodeEndsAt = UnixNow() + linkSeconds * 1000;
    return {code, linkSeconds};
}

// The caller then forgets its account, and comes back by its game service or by registering.
void CompleteLink(Call& call, const CompleteLinkDeviceRequest& request) {
    constexpr int wrongCode = 2, ownCode = 3;
    // NewCode uses capitals and digits only, so a code typed in small letters still matches.
    const std::string hash = StandIn::HashSecret(ToUpperAscii(request.Token));
    const auto& players = call.World.Players.All();
    const auto owner = std::ranges::find_if(players, [&](const auto& entry) {
        const Keys& keys = entry.second.Keys;
        return StandIn::IsSameHash(keys.LinkCode, hash) && UnixNow() <= keys.LinkCodeEndsAt;
    });
    // A code that has run out gives the same error as a wrong one.
    Require(owner != players.end(), wrongCode);
    Require(owner->first != call.PlayerId, ownCode);

    Keys& keys = call.World.Players.Edit(owner->first).Keys;
    // A code links one device, so it is cleared as soon as it has been accepted.
    keys.LinkCode.clear();
    // LogIn has stored the device as a hash already, hence AddHash. Register hashes the id it gets
    // in the same way and finds the account by it.
    if (!call.Me().Keys.Device.empty()) keys.LinkedDevices.AddHash(call.Me().Keys.Device);
    const auto [service, id] = ServiceOf(request.GoogleRefreshToken, request.AppleGameCenterPlayerId);
    // The service moves along: it is taken from whoever holds it before the owner of the code gets
    // it, so it never leads to two accounts.
    if (Player* holder = HolderOf(call.World, service, id)) std::erase(holder->Keys.*service, StandIn::HashSecret(id));
    if (!id.empty()) (keys.*service).Add(id);
}

GetSupportCodeResponse IssueSupportCode(Call& call, const GetSupportCodeRequest&) {
    const std::string code = NewCode(16);
    call.Me().Keys.SupportCodes.Add(code);
    return {code};
}

}  // namespace

void AddSignInRoutes(Routes& routes) {
    routes.Add(Register);
    routes.Add(RegisterGameService);
    routes.Add(StartLink);
    routes.Add(CompleteLink);
    routes.Add(IssueSupportCode);
    // The plus turns a lambda into a plain function pointer, as the named functions above are.
    routes.Add(+[](Call& call, const LoginWithGoogleGamesRequest& request) {
        return SignInWith(call, &Keys::PlayServices, request.AuthCode);
    });
    routes.Add(+[](Call& call, const LoginWithGameCenterRequest& request) {
        return SignInWith(call, &Keys::GameCenter, request.GameCenterId);
    });
    routes.Add(+[](Call& call, const AccountRecoveryRequest& request) {
        return SignInWith(call, &Keys::SupportCodes, ToUpperAscii(request.RecoveryCode));
    });
    // Clears every id of the service, so signing in with one of them no longer finds this account.
    routes.Add(+[](Call& call, const RemovePlayServicesRequest&) { call.Me().Keys.PlayServices.clear(); });
    routes.Add(+[](Call& call, const RemoveGameCenterRequest&) { call.Me().Keys.GameCenter.clear(); });
    routes.Add(+[](Call& call, const CancelScheduledDeletionRequest&) { call.Me().EraseAt = 0; });
}

}  // namespace Vantrell::Game::Backend
