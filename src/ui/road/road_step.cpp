/*
 * Draws one item of the road and claims its reward. Set binds a recycled row to an index and
 * redraws it; the first call also subscribes the row to friend updates and to the server's
 * successes. A tap on a claimable step sends a request, and the answer comes back through
 * NetworkSuccessCallback, which updates the marks and may let the reward fly. Handlers look the
 * step up from _index when they run, so they act on what the row shows by then.
 * RunnersRoadFriendElement draws a single marker and is cloned from a template for each one.
 */
#include "ui/road/road_step.h"

#include "app/online/reveals.h"
#include "app/online/social_server.h"
#include "avatars/players/names/usernames.h"
#include "foundation/log.h"
#include "model/account/player_account.h"
#include "model/config/award_configuration.h"
#include "model/messages/rewards.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/objects/object_fields.h"
#include "simulation/player_data/item_terms.h"
#include "ui/menu/onboarding/forced_prompter.h"
#include "ui/rewards/unlocks.h"
#include "ui/road/info_popup.h"
#include "ui/road/road_list.h"
#include "widgets/currency/flying_reward.h"
#include "widgets/screens/network_warning.h"

namespace Vantrell::Game {

namespace {

// Empty for what needs no words.
std::string GetDescriptionTerm(int productId) {
    // An empty term has an effect of its own: TurnOver then keeps the details button hidden.
    if (ItemKinds::IsCurrency(productId) || ItemKinds::IsAnimalExperienceDoubler(productId))
        return DescriptionTermOf(productId);
    if (ItemKinds::IsAccessory(productId)) return "SHARED/DESC_ACC";
    if (ItemKinds::IsSkin(productId)) return "SHARED/DESC_SKIN";
    if (ItemKinds::IsPodiumEffect(productId)) return "SHARED/DESC_WINVFX";
    if (ItemKinds::IsAnimal(productId)) return "SHARED/DESC_ANIMAL";
    return ItemKinds::IsPowerup(productId) ? "SHARED/DESC_POWERUP" : "";
}

void PlaceAlongParent(Transform& marker, float share) {
    RectangleLayout layout = marker.GetLayout();
    // Both anchors get the same share, so the marker moves along its parent without being
    // stretched: 0.25 puts it a quarter of the way along. The vertical anchors stay as they are.
    layout.AnchorMin.X = layout.AnchorMax.X = share;
    marker.SetLayout(layout);
}

}  // namespace

// A marker on the stretch before a step. UpdateFriendStatus makes new ones for each redraw, so
// none is carried over to another step.
class RunnersRoadFriendElement final : public Component {
public:
    static const ObjectType<RunnersRoadFriendElement> Type;

    void Set(const RunnersRoadFriendStatusCombined& group) {
        const auto record = Storage::Friends->GetFriendById(group.ToShow.PlayerId);
        // The status holds just an id, and the name comes from the friends list; for somebody who
        // is not found there it stays blank.
        _name->SetText(record ? record->Username : "");
        _level->SetText(std::to_string(group.ToShow.TotalTrophies));
        _icon->SetPlayerIcon(group.ToShow.Icon);
        // A friend alone has a count of 0 and shows no stack; with two others it shows "+2".
        _stack->SetActive(group.PlusCount > 0);
        _plus->SetText(Format("+{0}", group.PlusCount));
        PlaceAlongParent(GetTransform(), group.NormalizedPosition);
    }

private:
    Ref<PlayerIcon> _icon;
    Ref<Text> _name, _level, _plus;
    Ref<SceneObject> _stack;  // stands for the others, and holds their number
};

const ObjectType<RunnersRoadFriendElement> RunnersRoadFriendElement::Type{
    "RunnersRoadFriendElement",
    Required<&RunnersRoadFriendElement::_icon>(),
    Required<&RunnersRoadFriendElement::_name>(),
    Required<&RunnersRoadFriendElement::_level>(),
    Required<&RunnersRoadFriendElement::_plus>(),
    Required<&RunnersRoadFriendElement::_stack>(),
};

const ObjectType<RunnersRoadRewardElement> RunnersRoadRewardElement::Type{
    "RunnersRoadRewardElement",
    Required<&RunnersRoadRewardElement::_stepContainer>(),
    Required<&RunnersRoadRewardElement::_comingSoon>(),
    Required<&RunnersRoadRewardElement::_bar>(),
    Required<&RunnersRoadRewardElement::_levelLabel>(),
    Required<&RunnersRoadRewardElement::_requiredAmount>(),
    Required<&RunnersRoadRewardElement::_firstLevelLabel>(),
    Required<&RunnersRoadRewardElement::_reached>(),
    Required<&RunnersRoadRewardElement::_experienceBubble>(),
    Required<&RunnersRoadRewardElement::_experience>(),
    Required<&RunnersRoadRewardElement::_smallContainer>(),
    Required<&RunnersRoadRewardElement::_front>(),
    Required<&RunnersRoadRewardElement::_tile>(),
    Required<&RunnersRoadRewardElement::_iconBackground>(),
    Required<&RunnersRoadRewardElement::_backgroundClaimable>(),
    Required<&RunnersRoadRewardElement::_unlockSign>(),
    Required<&RunnersRoadRewardElement::_claimable>(),
    Required<&RunnersRoadRewardElement::_claimed>(),
    Required<&RunnersRoadRewardElement::_detailsButton>(),
    Required<&RunnersRoadRewardElement::_detailsContainer>(),
    Required<&RunnersRoadRewardElement::_details>(),
    Required<&RunnersRoadRewardElement::_friendContainer>(),
    Required<&RunnersRoadRewardElement::_friendTemplate>(),
    Required<&RunnersRoadRewardElement::_onboardingFinger>(),
    Operation<&RunnersRoadRewardElement::OnClick>(),
    Operation<&RunnersRoadRewardElement::TurnOver>(),
};

// Showing

void RunnersRoadRewardElement::Set(RunnersRoadList& list, int itemIndex) {
    _index = itemIndex;
    // The exchange gives the former list, which is null on the first call alone. Rows are bound
    // again and again while the list scrolls, and without this check each binding would add
    // another pair of subscriptions.
    if (!std::exchange(_scrollView, &list)) {
        _subscriptions.push_back(list.OnChangedStatus.Subscribe([this] {
            // By the time of the event the row may stand for the road's end, which has no bar to
            // fill. The two calls below cope with that themselves.
            if (const RunnersRoadStep* step = GetStep()) SetBarFill(*step);
            UpdateClaimStatus();
            UpdateFriendStatus();
        }));
        _subscriptions.push_back(
            SocialServer::OnNetworkSuccessEvent.Subscribe<&RunnersRoadRewardElement::NetworkSuccessCallback>(this));
    }

    const RunnersRoadStep* step = GetStep();
    GetObject()->Name = step ? step->Id : "End";
    _stepContainer->SetActive(step);
    _comingSoon->SetActive(!step);
    if (!step) return;
    _levelLabel->SetText(std::to_string(step->AccountLevelRequired));
    _requiredAmount->SetText(std::to_string(Config::Awards().GetTotalXpRequiredForLevel(step->AccountLevelRequired)));
    _firstLevelLabel->SetActive(itemIndex == 0);
    SetBarFill(*step);
    ShowReward(*step);
    UpdateClaimStatus();
    UpdateFriendStatus();
}

// Null for the index just past the last step. The pointer leads into the configuration, and the
// row keeps the index instead of it.
const RunnersRoadStep* RunnersRoadRewardElement::GetStep() const {
    const std::vector<RunnersRoadStep>& steps = Config::Awards().RunnersRoad.Steps;
    return _index < std::ssize(steps) ? &steps[_index] : nullptr;
}

// The bar has three cases. At level 4, a step at 4 is full, one at 5 is filled by the experience
// gained towards it, and one at 8 is empty. The player's bubble appears in the second case alone.
void RunnersRoadRewardElement::SetBarFill(const RunnersRoadStep& step) {
    const PlayerAccount& account = *Storage::Account;
    const bool isReached = account.Level() >= step.AccountLevelRequired;
    const std::optional<float> share = GetShareOfNextStep(step);
    _reached->SetActive(isReached);
    _bar->SetFillAmount(share.value_or(isReached ? 1 : 0));
    _experienceBubble->GetObject()->SetActive(share.has_value());
    if (!share) return;
    PlaceAlongParent(*_experienceBubble, *share);
    // The account counts experience from the start of its level, while the milestones show totals.
    // With 500 needed for the level and 30 gained since, this shows 530. The sum is made in 64
    // bits so that it can't overflow an int.
    _experience->SetText(
        std::to_string(int64_t{account.Experience()} + Config::Awards().GetTotalXpRequiredForLevel(account.Level())));
}

// Shows a single product, even if the step gives several items. The id is 0 for a step with
// nothing to show.
void RunnersRoadRewardElement::ShowReward(const RunnersRoadStep& step) {
    const int productId = GetShownProduct(step);
    const Product* product = StoreConfiguration::GetProduct(productId);
    const bool isUnlock = FindUnlock(productId);
    _unlockSign->SetActive(isUnlock);
    _details->SetTerm(GetDescriptionTerm(productId));
    // Comes after the term is set, because TurnOver reads it to decide about the button. It also
    // turns back a recycled card that was left on its details.
    TurnOver(false);
    _tile->GetObject()->SetActive(product);
    if (product) {
        // An unlock need not be among the step's items, and then counts as one. An item takes its
        // amount from there.
        const int amount = step.Reward && step.Reward->contains(productId) ? step.Reward->at(productId) : 1;
        _tile->Set(*product, amount, /*summary=*/true, /*muteSound=*/true);
    } else if (productId != 0) {
        // An id of 0 is a step without a product and no error; another id means that the store's
        // configuration lacks it.
        Core::Log::Loggers::Game.Error("Missing product for id {0}", productId);
    }
}

// What is on the front reaches beyond the card's edge, so it can't just be covered.
void RunnersRoadRewardElement::TurnOver(bool showsDetails) {
    _detailsContainer->SetActive(showsDetails);
    _front->SetActive(!showsDetails);
    _detailsButton->SetActive(!showsDetails && !_details->GetTerm().empty());
}

void RunnersRoadRewardElement::UpdateClaimStatus() {
    const RunnersRoadStep* step = GetStep();
    if (!step) return;
    const RoadStepState state = GetRoadStepState(*step);
    _claimable->SetActive(state == RoadStepState::Claimable);
    _claimed->SetActive(state == RoadStepState::Claimed);
    // Being claimable outweighs the kind of reward here; otherwise the shown product decides the
    // background.
    _iconBackground->SetSprite(state == RoadStepState::Claimable ? _backgroundClaimable.Get()
                                                                 : GetRewardBackground(GetShownProduct(*step)));
}

void RunnersRoadRewardElement::UpdateFriendStatus() {
    // Clears what the row showed for its former step or status, so that a step without markers
    // ends up with none.
    for (SceneObject* marker : _friendContainer->GetChildren()) marker->DestroyNow();
    const FriendMarkers* markers = _scrollView->GetFriendStatusesForStep(_index);
    if (!markers) return;
    for (const RunnersRoadFriendStatusCombined& marker : *markers)
        _friendTemplate->Clone(_friendContainer)->GetComponent<RunnersRoadFriendElement>()->Set(marker);
}

// Runs at the start and again on a claim. The finger's own state tells whether the prompt is
// already up, so a second call with the same outcome changes nothing and doesn't play the prompt
// twice.
void RunnersRoadRewardElement::UpdateOnboardingClaimFirst() {
    const bool isPrompted =
        _index == 0 && OnboardingPrompter::QualifiesForPrompt(OnboardingSetting::ClaimFirstRunnersRoadReward);
    if (isPrompted == _onboardingFinger->IsActiveSelf()) return;
    _onboardingFinger->SetActive(isPrompted);
    if (!isPrompted) {
        // The prompter forgets to put back what was lifted before it showed.
        if (auto* lifted = _smallContainer->GetComponent<Canvas>()) lifted->SetOverridesSorting(false);
    } else if (OnboardingPrompterForced* prompter = OnboardingPrompterForced::GetLatest()) {
        // The card is handed over before the prompt plays, so that it is highlighted from the
        // beginning.
        prompter->AddHighlightedObject(*_smallContainer, 0);
        prompter->ManualPlay();
    }
}

// Claiming

void RunnersRoadRewardElement::OnClick() {
    const RunnersRoadStep* step = GetStep();
    if (!step) return;
    // Claiming comes first, so an unlock is explained while it is still ahead and again once it is
    // claimed. A step with items does nothing in those states.
    if (GetRoadStepState(*step) == RoadStepState::Claimable) return Claim(*step);
    if (const int unlock = GetExplainedUnlock(*step)) _scrollView->GetInfoPopup().InitInfoPopup(unlock);
}

void RunnersRoadRewardElement::Claim(const RunnersRoadStep& step) {
    SocialServer& server = SocialServer::Instance();
    // Compares ids, so repeated taps send one request while it is pending, and a pending claim of
    // another step doesn't stand in the way.
    const auto isThisClaim = [&](const ClaimRunnersRoadRewardRequest& claim) { return claim.Id == step.Id; };
    if (!NetworkWarning::RequireConnection() ||
        server.HasPendingRequestWhere<ClaimRunnersRoadRewardRequest>(isThisClaim)) {
        return;
    }
    // The prompter has to know of the claim before the next line asks it again whether to prompt.
    // This way the finger needn't wait for the server's answer.
    OnboardingPrompter::OnClaimRunnersRoadReward();
    UpdateOnboardingClaimFirst();
    const Request request = ClaimRunnersRoadRewardRequest{step.Id};
    server.SendRequest(request);
    // Gets the very request that was sent, not a second one.
    ItemReward::Prewarm(request);
}

void RunnersRoadRewardElement::NetworkSuccessCallback(const Request* request, const Response&) {
    const auto* claim = request ? request->As<ClaimRunnersRoadRewardRequest>() : nullptr;
    const RunnersRoadStep* step = GetStep();
    // Each bound row hears of every success, whatever the request was, so it has to pick out the
    // claim of its own step. If the row has moved on to another step since, it ignores the answer;
    // Set reads the state anew when the step is shown again.
    if (!claim || !step || claim->Id != step->Id || !GetObject()->IsActive()) return;
    UpdateClaimStatus();
    // A step that just unlocks something has no item to fly, and what is to be revealed isn't
    // flown from here as well.
    if (!step->Reward || step->Reward->empty() || IsToBeRevealed(*request)) return;
    // Of several items, the first one flies, which is also the one ShowReward picks for a step
    // without an unlock.
    const auto [productId, amount] = *step->Reward->begin();
    FlyReward(_smallContainer->GetTransform(), {.ProductId = productId, .Amount = amount});
}

}  // namespace Vantrell::Game
