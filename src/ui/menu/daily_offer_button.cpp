// For scene files: a small reward of the day for watching a video. The server sends it as an offer of the store, which
// the button finds by its category and slot.
#include "app/online/answer_events.h"
#include "app/online/social_server.h"
#include "app/services/videos/ad_interface.h"
#include "model/messages/authentication.h"
#include "model/messages/purchases.h"
#include "model/storage.h"
#include "model/store/store.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "ui/buying/video_offers.h"
#include "widgets/button/qelm_button.h"
#include "widgets/currency/floating_text.h"
#include "widgets/currency/flying_reward.h"
#include "widgets/labels/time_labels.h"

namespace Vantrell::Game {

// The pair, set in the scene file, that tells FindOffer which offer belongs to this button. Both
// have to match.
struct DailyOfferTags {
    std::string Category, Slot;
    static constexpr auto Fields() {
        return FieldList(Field<&DailyOfferTags::Category>(), Field<&DailyOfferTags::Slot>());
    }
};

// Holds the offer that it found last and looks it up again on each update, since a login can
// replace them all. A click shows a video, CreateBackendRequest says what to buy for it, and
// OnAnswer shows the reward once the server has answered that purchase.
class DailyOfferButton final : public Component, public IAdCallbackObject {
public:
    static const ObjectType<DailyOfferButton> Type;

    void OnClick() {
        // Looked up afresh, since the offer held here may be gone or used up since the last
        // update.
        FindOffer();
        if (!_offer || IsDepleted(*_offer) || !AdInterface::Instance().IsVideoReady()) return;
        // Without a first content the pair is 0 and 0, so that begin() of an empty collection
        // isn't read.
        const auto [rewardId, amount] =
            _offer->FirstContentId() ? *_offer->Product->Contents.begin() : std::pair<const int, int>();
        ShowVideoFor(*this, GetVideoTypeOfOffer(_offer->Category, _offer->Slot), rewardId, amount);
    }

    std::optional<Request> CreateBackendRequest() override {
        if (!_offer) return {};
        // Category "a" with slot "b" is sent as "a_b". The same offer id lets IsForOffer know the
        // answer again.
        return PurchaseStoreOfferRequest{_offer->Id, _offer->Category + "_" + _offer->Slot};
    }
    void OnRewardedVideo(VideoType) override {}
    void OnVideoClosed(VideoType) override {}

private:
    // An offer that doesn't tell its charges counts as having 0, and so as depleted.
    static bool IsDepleted(const StoreOffer& offer) { return offer.ChargesLeft.value_or(0) < 1; }
    static bool HasExpired(const StoreOffer& offer) { return offer.GetSecondsRemaining() < 1; }
    // Leaves the video out, so that UpdateButton can keep _adStatus on while the button itself
    // waits for a video.
    bool IsOnOffer() const { return _offer && !IsDepleted(*_offer) && !HasExpired(*_offer); }
    bool IsAvailable() const { return IsOnOffer() && AdInterface::Instance().IsVideoReady(); }

    void OnCreate() override {
        _purchases = SocialServer::OnNetworkSuccessEvent.Subscribe(
            [this](const Request* request, const Response& response) { OnAnswer(request, response); });
        _updates = Store::OnOfferUpdate.Subscribe([this](const Store::Offer& offer) {
            // Compares the offers and not the pointers to them. Updates of other offers are
            // ignored.
            if (_offer && *offer == *_offer) UpdateButton();
        });
        _newOffers = AnswerEvents::OnOffersReplaced.Subscribe<&DailyOfferButton::UpdateButton>(this);
        UpdateButton();
    }

    // Videos come and go, and the menu switches all its buttons on when it slides back in.
    void OnFrame() override {
        // Just the comparison runs in every frame. The full update follows when the two differ,
        // also when someone else has switched the button on.
        if (_button->IsInteractable() != IsAvailable()) UpdateButton();
    }

    void FindOffer() {
        _offer = Storage::Store->TryGetOffer([this](const StoreOffer& offer) {
            return offer.BehindAd && offer.Slot == _offerTags.Slot && offer.Category == _offerTags.Category;
        });
    }

    void UpdateButton() {
        FindOffer();  // a login replaces all offers too
        // Without an offer the whole object is switched off. A later answer that brings one
        // switches it on again.
        GetObject()->SetActive(_offer != nullptr);
        _button->SetIsInteractable(IsAvailable());
        Utils::Extensions::SafeSetActive(_shine, IsAvailable());
        Utils::Extensions::SafeSetActive(_adStatus, IsOnOffer());
        // The countdown is for an offer that is used up. With charges left it stays hidden.
        if (_timeManager) _timeManager->GetObject()->SetActive(_offer && IsDepleted(*_offer));
        if (!_offer) return;

        // One charge left of three reads "1/3". If either number is missing, the label keeps its
        // old text.
        if (_chargesLabel && _offer->ChargesLeft && _offer->ChargesMax)
            _chargesLabel->SetText(Format("{0}/{1}", *_offer->ChargesLeft, *_offer->ChargesMax));
        if (_rewardAmount && _offer->FirstContentId())
            _rewardAmount->SetParameter("AMOUNT", _offer->Product->Contents.begin()->second);
        if (_timeManager) _timeManager->SetSecondsRemaining(_offer->GetSecondsRemaining());
    }

    bool IsForOffer(const Request* request) const {
        const auto* asked = request ? request->As<PurchaseStoreOfferRequest>() : nullptr;
        return _offer && asked && asked->OfferId == _offer->Id;
    }

    void OnAnswer(const Request* request, const Response& response) {
        if (response.As<AuthenticationResponse>()) return UpdateButton();  // it brings new offers
        const auto* purchase = response.As<PurchaseItemResponse>();
        // The event tells of other requests too. Without the check of the offer's id, a purchase
        // made elsewhere would fly its reward from this button.
        if (!IsForOffer(request) || !purchase) return;
        // Comes before UpdateButton, which may switch off the object that the rewards start from.
        for (const auto& [productId, amount] : purchase->RewardMap) {
            FlyReward(GetTransform(), {.ProductId = productId, .Amount = amount});
            FloatingText::TrySpawn(_floatingTextParent ? *_floatingTextParent : *GetObject(), productId, amount);
        }
        UpdateButton();
    }

    DailyOfferTags _offerTags;
    Ref<QelmButton> _button;
    Ref<Text> _chargesLabel;
    Ref<LocalizedText> _rewardAmount;
    Ref<LocalizationTimeManager> _timeManager;  // until the next offer
    Ref<SceneObject> _shine, _adStatus;
    Ref<SceneObject> _floatingTextParent;  // none: its own object

    Store::Offer _offer;
    Subscription _purchases, _updates, _newOffers;
};

// Only _button is required, as it is used unchecked. The code does without each of the others if a
// scene leaves it out.
const ObjectType<DailyOfferButton> DailyOfferButton::Type{
    "DailyOfferButton",
    Field<&DailyOfferButton::_offerTags>(),
    Required<&DailyOfferButton::_button>(),
    Field<&DailyOfferButton::_chargesLabel>(),
    Field<&DailyOfferButton::_rewardAmount>(),
    Field<&DailyOfferButton::_timeManager>(),
    Field<&DailyOfferButton::_shine>(),
    Field<&DailyOfferButton::_adStatus>(),
    Field<&DailyOfferButton::_floatingTextParent>(),
    Operation<&DailyOfferButton::OnClick>(),
};

}  // namespace Vantrell::Game
