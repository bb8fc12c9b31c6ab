// The page that tells what it brings to invite friends to the game. Its other side explains how that works.
#include "app/screens/base_scene.h"
#include "app/services/analytic_call.h"
#include "model/account/friend_referral_manager.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

// The page keeps no flag of its own for the side that is showing; the active state of the default
// container is the only record of it.
class FriendReferralReward final : public BaseScene {
public:
    static const ObjectType<FriendReferralReward> Type;

    void ToggleView() {
        // Must be taken before the containers change, because the info side is set from the old
        // state. If the default side was active, it goes off and the info side comes on; the next
        // call reverses that.
        const bool wasDefault = _defaultViewContainer->IsActiveSelf();
        _defaultViewContainer->SetActive(!wasDefault);
        _infoViewContainer->SetActive(wasDefault);
    }

    int DrawOrderPriority() const override { return DrawPriority::Overlay + 1; }
    bool FullScreenBlocker() const override { return false; }

private:
    // Runs when the scene starts and not at each toggle, so turning the page over neither loads
    // the referrals again nor logs another visit.
    void OnStart() override {
        Storage::FriendReferralManager->Load();
        BaseAnalyticCall::LogEvent("referral_enter_referral_page");
    }

    Ref<SceneObject> _defaultViewContainer, _infoViewContainer;
};

const ObjectType<FriendReferralReward> FriendReferralReward::Type{
    "FriendReferralReward",
    BaseScene::Type,
    Required<&FriendReferralReward::_defaultViewContainer>(),
    Required<&FriendReferralReward::_infoViewContainer>(),
    Operation<&FriendReferralReward::ToggleView>(),
};

}  // namespace Vantrell::Game
