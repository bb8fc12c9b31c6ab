/*
 * Receives the links that open the game and makes the ones a player sends out. A received link is
 * parsed and then leads to account recovery, or to a requested scene and the referral data in the
 * friends state. If that data calls for it, a routine tells the server of the referral once there
 * is a connection. In the other direction a long link is built from the player's id and the
 * settings, shortened by the service and kept for the next request.
 */
#include "app/services/outside/dynamic_link.h"

#include "app/online/social_server.h"
#include "app/services/kv_analytics.h"
#include "app/services/mobile_start.h"
#include "app/services/outside/account_recovery.h"
#include "app/services/outside/scene_requests.h"
#include "app/services/service_settings.h"
#include "app/services/singularity.h"
#include "foundation/log.h"
#include "model/account/link_contents.h"
#include "model/account/player_account.h"
#include "model/messages/friends.h"
#include "model/social/friends_state.h"
#include "model/storage.h"
#include "platform/frame/world_state.h"

namespace Vantrell::Game {

namespace {

using Core::Log::Loggers;

// True if an inviter is known who is not the player, the referral marker is exactly 1, and no
// referrer is recorded yet. The last condition keeps a player who already has a referrer from
// being reported again.
bool ShouldNotifyBackEndAboutReferral() {
    const FriendsState& friends = *Storage::Friends;
    if (friends.InvitedToDownloadGameBy.Value().empty()) return false;
    if (friends.InvitedToDownloadGameBy.Value() == Storage::Account->PlayerId()) {
        Loggers::System.Info("Trying to refer yourself.");
        return false;
    }
    Loggers::System.Info("Referred To Game: {0}", friends.ReferredToGame.Value());
    if (friends.ReferredToGame != 1) return false;
    Loggers::System.Info("Referred To Game By: {0}", friends.ReferredToGameBy.Value());
    if (!friends.ReferredToGameBy.Value().empty()) return false;
    Loggers::System.Info("ShouldNotifyBackEndAboutReferral");
    return true;
}

// Looks for a connection every quarter of a second. The inviter is read after the wait, so if
// another invitation link comes in meanwhile, the request carries the later one.
Routine RegisterReferral() {
    while (!SocialServer::Instance().IsConnectedAndAuthenticated()) co_await RealSeconds(0.25f);
    SocialServer::Instance().SendRequest(AddReferralFriendRequest{Storage::Friends->InvitedToDownloadGameBy});
}

Links::Request CreateDynamicLinkComponents(const std::string& campaign, int referralRequest, int shareTextVersion) {
    const ServiceSettings& settings = ServiceSettings::Get();
    return {.DeepLink = Format("{0}?{1}={2}&{3}={4}&{5}={6}", settings.InviteAddress, LinkContents::Referral,
                               referralRequest, LinkContents::Inviter, Storage::Account->PlayerId(),
                               LinkContents::ShareTextVersion, shareTextVersion),
            .Domain = settings.LinkDomain,
            .Source = "App",
            .Medium = "dynamiclink",
            .Campaign = campaign,
            .BundleId = settings.BundleId,
            .StoreId = settings.StoreId};
}

// Result() throws if the shortening failed; here that becomes an empty optional, so that the
// caller can complete its own task in either case.
std::optional<std::string> AddressOf(const Task<Links::ShortLink>& shortening) {
    try {
        const Links::ShortLink& link = shortening.Result();
        if (!link.Warnings.empty()) Loggers::System.Info("Warnings:");
        for (const std::string& warning : link.Warnings) Loggers::System.Info("  {0}", warning);
        return link.Address;
    } catch (const std::exception& failure) {
        Loggers::System.Warn("Failed to create dynamic link {0}", failure.what());
        return {};
    }
}

}  // namespace

DynamicLink& DynamicLink::Instance() { return InWorld<DynamicLink>(); }

// The flag is set only if listening has begun, so after a failure, or while the services are
// unavailable, a later call tries again.
void DynamicLink::Init() {
    if (_configStarted || BaseMobileServices::IsMobileServicesUnavailable()) return;
    _configStarted = Listen();
}

// Without a successful Init there is nothing to take up again. If listening fails here the flag
// stays set, and the next return tries once more.
void DynamicLink::OnResume() {
    if (_configStarted) Listen();
}

bool DynamicLink::Listen() {
    // Subscribed before the start, so that a link handed over during Start() finds its listener.
    // The catch block takes the subscription back.
    _listening = Current<Links>().OnReceived.Subscribe<&DynamicLink::OnDynamicLinkReceived>(this);
    try {
        Current<Links>().Start();
        return true;
    } catch (const std::exception& failure) {
        _listening.End();
        Loggers::System.Error("KVA Dynamic Links: Could not start {0}", failure);
        return false;
    }
}

void DynamicLink::OnDynamicLinkReceived(const std::string& link) {
    const LinkContents contents = LinkContents::ParseQueryString(link);
    // A recovery code outranks the rest: the scene and the referral in the same link are ignored.
    // A scene, by contrast, does not end the handling, and the referral data below is still read.
    if (const auto code = contents.GetText(LinkContents::RecoveryCode)) return AccountRecovery::Load(*code);
    if (const auto scene = contents.GetText(LinkContents::OpenScene)) {
        KVAnalytics::OpenAppSceneFromDynamicLink(*scene);
        ExternalOpenSceneResolver::OpenSceneFromDynamicLink(contents.ToString(), *scene);
    }
    Loggers::System.Info("OnDynamicLinkReceived {0}", contents);

    FriendsState& friends = *Storage::Friends;
    // Both values must be stored before ShouldNotifyBackEndAboutReferral is asked, as it reads
    // them from the friends state. A part that the link lacks leaves the stored value as it was.
    if (const auto inviter = contents.GetText(LinkContents::Inviter)) friends.InvitedToDownloadGameBy.Set(*inviter);
    if (const auto marker = contents.GetNumber(LinkContents::Referral)) friends.ReferredToGame.Set(*marker);
    BaseAnalyticCall::LogEvent("referral_open_by_link", "shareTextVersion",
                               contents.GetNumber(LinkContents::ShareTextVersion).value_or(-1));
    // While a routine still waits for the connection no second one is started; the waiting one
    // picks up the new inviter by itself.
    if (ShouldNotifyBackEndAboutReferral() && !_referral.IsRunning())
        _referral = Singularity::Instance().StartRoutine(RegisterReferral());
}

Task<std::optional<std::string>> DynamicLink::GetDownloadLink(const std::string& campaign, int referralRequest,
                                                              int shareTextVersion) {
    const TaskSource<std::optional<std::string>> result;
    const Links::Request request = CreateDynamicLinkComponents(campaign, referralRequest, shareTextVersion);
    // The deep link holds the player's id, the referral number and the text version, so a change
    // in one of these asks for a new short link even within the same campaign.
    if (const auto known = _shortUriLinks.find(request.DeepLink + campaign); known != _shortUriLinks.end()) {
        result.Complete(known->second);
    } else if (BaseMobileServices::IsMobileServicesUnavailable()) {
        result.Complete({});
    } else {
        Current<Links>().Shorten(request).Then([this, request, result](const Task<Links::ShortLink>& shortening) {
            const std::optional<std::string> address = AddressOf(shortening);
            // Failures are not kept, so the next call asks the service again.
            if (address) _shortUriLinks[request.DeepLink + request.Campaign] = *address;
            result.Complete(address);
        });
    }
    return result.GetTask();
}

}  // namespace Vantrell::Game
