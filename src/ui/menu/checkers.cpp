/*
 * Small checks for the menu: a reminder to link an account, a claim of a cross promotion's reward,
 * and an event for old servers. Each one tests its conditions first and does nothing when they
 * fail. The claim is spread over time: ClaimIfEligible subscribes and sends, the answer is handled
 * by a free function, and the subscription between them lies in world state, where OnDestroy can
 * end it too.
 */
#include "ui/menu/checkers.h"

#include <algorithm>

#include "app/online/social_server.h"
#include "app/screens/modal_dialogue.h"
#include "app/services/game_service_name.h"
#include "foundation/semantic_version_string.h"
#include "model/account/app_state.h"
#include "model/account/player_account.h"
#include "model/config/application_config.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/items/inventory.h"
#include "model/items/item_kinds.h"
#include "model/messages/friends.h"
#include "model/messages/rewards.h"
#include "model/remote_config.h"
#include "model/storage.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "ui/account/settings/connect_game_service.h"
#include "ui/menu/popup_queue.h"

namespace Vantrell::Game {

namespace {

struct CrossPromoClaim {
    Subscription answers;
};

void OnCrossPromoAnswer(const Request*, const Response& response) {
    // The event also brings the answers to other requests, which must not mark the reward as
    // received.
    if (!response.Is(ClaimCrossPromotionRequest::RequestType)) return;
    Storage::AppState->HasGottenCrossPromoReward.Set(true);
    // The inbox is asked for only after the claim has been answered, so that it can show what the
    // claim changed.
    SocialServer::Instance().SendRequest(GetDirectMessageInboxRequest{});
    InWorld<CrossPromoClaim>().answers.End();
}

}  // namespace

const ObjectType<ProtectAccountChecker> ProtectAccountChecker::Type{"ProtectAccountChecker"};

Routine ProtectAccountChecker::Remind() {
    using Option = ModalDialogue::Option;
    if (!Storage::AppState->ShouldShowProtectAccount()) co_return;
    // The dialogue waits until the menu has no other popup. Whether to remind was settled before
    // the wait and is not asked again.
    co_await Until(MainMenuPopupQueue::IsMenuAlone);
    ModalDialogue::Show("LINK_DEVICE/PROTECT_ACCOUNT_HEADER", "LINK_DEVICE/PROTECT_ACCOUNT_BODY",
                        Option("MISC/OK", ConnectGameService::Load), {}, Option("MISC/LATER"), {},
                        {{"SERVICE", LocalizationUtils::GetGameServiceName()}});
}

const ObjectType<CrossPromoChecker> CrossPromoChecker::Type{"CrossPromoChecker"};

bool CrossPromoChecker::ShouldCheck() {
    const bool isLinked = Storage::Account->HasLinkedAppleId || Storage::Account->HasLinkedGoogleId;
    if (!QelmRemoteConfig::CrossPromoEnabled() || !isLinked) return false;
    // One accessory already owned rules out the claim. Other kinds of reward do not count: with a
    // hat and coins on the list, only owning the hat matters. A list without accessories passes.
    return std::ranges::none_of(Config::Awards().CrossPromoRewards.GuaranteedRewards, [](const auto& reward) {
        return ItemKinds::IsAccessory(reward.first) && Storage::Inventory->HasItem(reward.first);
    });
}

void CrossPromoChecker::ClaimIfEligible() {
    if (!ShouldCheck()) return;
    // Subscribing comes before sending, so that the answer cannot be missed. The assignment
    // replaces any earlier subscription, which leaves one handler per claim.
    InWorld<CrossPromoClaim>().answers = SocialServer::OnNetworkSuccessEvent.Subscribe(OnCrossPromoAnswer);
    SocialServer::Instance().SendRequest(ClaimCrossPromotionRequest{});
}

void CrossPromoChecker::OnDestroy() { InWorld<CrossPromoClaim>().answers.End(); }

const ObjectType<OldServerHandler> OldServerHandler::Type{
    "OldServerHandler",
    Field<&OldServerHandler::_oldServerMinVersion>(),
    Field<&OldServerHandler::Note>(),
    Field<&OldServerHandler::_onOldServer>(),
};

void OldServerHandler::OnStart() {
    using Util::SemanticVersionString;
    // An empty field switches the check off.
    if (_oldServerMinVersion.empty()) return;
    const SemanticVersionString server(ApplicationConfig::Instance().ServerMinVersion);
    // The field names the newest version that still counts as old, so an equal one raises the
    // event as well. Versions are compared by their parts and not as text: with 2.10.0 in the
    // field, a server at 2.9.3 is old.
    if (server <= SemanticVersionString(_oldServerMinVersion)) _onOldServer.Raise();
}

}  // namespace Vantrell::Game
