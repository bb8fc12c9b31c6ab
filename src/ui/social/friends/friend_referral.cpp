// The page on which the player invites friends to the game with a link, and sees what those who come will bring. Its
// other side explains how that works.
#include "app/online/social_server.h"
#include "app/screens/base_scene.h"
#include "app/screens/modal_dialogue.h"
#include "app/services/analytic_call.h"
#include "app/services/outside/dynamic_link.h"
#include "foundation/log.h"
#include "foundation/program_folder.h"
#include "foundation/services/profiles.h"
#include "foundation/text/terms.h"
#include "model/account/friend_referral_manager.h"
#include "model/config/config.h"
#include "model/items/item_kinds.h"
#include "model/messages/friends.h"
#include "model/remote_config.h"
#include "model/storage.h"
#include "platform/canvas/image.h"
#include "platform/device/application.h"
#include "platform/lists/recycling_list.h"
#include "platform/objects/object_fields.h"
#include "simulation/player_data/item_terms.h"
#include "widgets/popups/float_message.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

// Both sides belong to one page, and only the default side is ever asked for its state. The info
// side simply gets the opposite, so after each toggle exactly one of the two is active, however
// the scene has left them before.
class FriendReferralReward final : public BaseScene {
public:
    static const ObjectType<FriendReferralReward> Type;

    void ToggleView() {
        // Read before either side is changed, since the next line overwrites the very state that
        // both lines depend on.
        const bool wasDefault = _defaultViewContainer->IsActiveSelf();
        _defaultViewContainer->SetActive(!wasDefault);
        _infoViewContainer->SetActive(wasDefault);
    }

    int DrawOrderPriority() const override { return DrawPriority::Overlay + 1; }
    bool FullScreenBlocker() const override { return false; }

private:
    // The manager that is loaded here is the one whose InvitedCompleted decides which steps the
    // rows below show as unlocked.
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

// What the button that invites a friend calls: it makes a link and shares it.
class FriendReferral final : public Component {
public:
    static const ObjectType<FriendReferral> Type;

    // Further presses are dropped while a routine still waits for its link, so impatient tapping
    // leads to one link and one share sheet. Once the routine has ended, by success or by failure,
    // the next press starts a new one.
    void InviteAFriend() {
        if (!_inviting.IsRunning()) _inviting = StartRoutine(Invite());
    }

private:
    Routine Invite() {
        // Read once, ahead of the wait, so that the link and the text sent along with it belong to
        // the same version even if the remote value changes in between.
        const int version = QelmRemoteConfig::FriendReferralShareTextVersion();
        const auto making = DynamicLink::Instance().GetDownloadLink("friendsShare", 1, version);
        if (_loadingIndication) _loadingIndication->SetActive(true);
        const std::optional<std::string> link = co_await Result(making);
        // Switched off before the result is looked at, so the indicator goes away on failure as
        // well. It is an optional field, hence the test for null on both occasions.
        if (_loadingIndication) _loadingIndication->SetActive(false);
        Core::Log::Loggers::System.Info("Got Link! Opening Native Share UI:{0}", link);
        // Without a link the routine ends at the dialogue: nothing is shared, nothing is copied
        // and no sharing is logged.
        if (!link) co_return ModalDialogue::Show("MISC/ERROR_HEADER", "MISC/NATIVE_SHARE_LINK_FAILED_TEXT");

        // Version 0 takes the default text and version 1 the one about referrals. A new version
        // needs its own case here, because any other number yields an empty term.
        const char* term = version == 0   ? "MISC/NATIVE_SHARE_DEFAULT_TEXT"
                           : version == 1 ? "MISC/NATIVE_SHARE_REFERRAL_TEXT"
                                          : "";
        Application& application = Current<Application>();
        // With a share sheet the message is the translated text, a space and the link. Without
        // one, a whole command line is copied instead, and the translated text isn't used. The
        // path of the program stands in quotes as well, so a folder with spaces in its name
        // remains one word for the shell.
        if (application.HasShareSheet()) {
            application.Share(Utils::Extensions::TryApplyTranslation(term) + " " + *link);
        } else {
            // For a terminal, whose shell would cut a bare address at its first "&". The friend is a new player there.
            application.CopyToClipboard(Format("\"{0}\" --profile {1} --link \"{2}\"",
                                               (GetProgramFolder() / "vantrell").string(), ReserveProfile(), *link));
            FloatMessageScene::Load("FRIEND_REFERRAL/LINK_COPIED");
        }
        // Both ways of sharing arrive here. The event therefore counts links that were handed to
        // the sheet or the clipboard, not messages that were really sent.
        BaseAnalyticCall::LogEvent("referral_share_link");
    }

    Ref<SceneObject> _loadingIndication;
    // Kept only so that InviteAFriend can tell whether the last routine is still running.
    RoutineHandle _inviting;
};

const ObjectType<FriendReferral> FriendReferral::Type{
    "FriendReferral",
    Field<&FriendReferral::_loadingIndication>(),
    Operation<&FriendReferral::InviteAFriend>(),
};

// Half of the way from one step to its neighbour.
class FriendReferralBar final : public Component {
public:
    static const ObjectType<FriendReferralBar> Type;

    // The first flag governs the whole bar, the second only its filled part. The fill is set even
    // for a hidden bar, so it is never left over from an earlier call.
    void Show(bool show, bool filledBar) {
        GetObject()->SetActive(show);
        _fill->SetActive(filledBar);
    }

private:
    Ref<SceneObject> _fill;
};

const ObjectType<FriendReferralBar> FriendReferralBar::Type{"FriendReferralBar", Required<&FriendReferralBar::_fill>()};

// Each row draws its own half of the two links to its neighbours. The lower half of row 1 and the
// upper half of row 2 both ask whether step 2 is unlocked, so the two halves of a link always
// agree.
class FriendReferralListElement final : public Component {
public:
    static const ObjectType<FriendReferralListElement> Type;

    void Show(int step, int count, const AwardConfiguration::ReferentRewardConfig& stepConfig) {
        // The last row asks about the step after itself. Comparing with the count first keeps that
        // index, which is past the end, from reaching HasUnlockedStep.
        const auto isUnlocked = [&](int index) {
            return index < count && Config::Awards().Referral.Referent.HasUnlockedStep(
                                        index, Storage::FriendReferralManager->InvitedCompleted);
        };
        // With three steps of which the first two are unlocked, row 0 has no previous bar and a
        // filled next one, row 1 a filled previous and an empty next one, and row 2 an empty
        // previous bar and no next one.
        _previousBar->Show(step > 0, isUnlocked(step));
        _nextBar->Show(step < count - 1, isUnlocked(step + 1));
        _completed->SetActive(isUnlocked(step));
        _friends->SetTerm(stepConfig.Invited == 1 ? "FRIEND_REFERRAL/FRIEND_COUNT_ONE"
                                                  : "FRIEND_REFERRAL/FRIEND_COUNT_PLURAL");
        _friends->SetParameter("AMOUNT", stepConfig.Invited);

        // A step without rewards has its bars, mark and count of friends set by now. The rest must
        // be skipped, because begin() of an empty container can't be dereferenced.
        if (stepConfig.Rewards.empty()) return;
        // Only the first reward of a step is shown. CreateViewsHolder chooses the template by the
        // same entry, so the two must go on picking alike.
        const auto& [product, amount] = *stepConfig.Rewards.begin();
        // A currency shows its amount and hides its name; anything else shows its name and leaves
        // the amount blank. So 500 of a currency reads "500", while an animal shows what it is
        // called and no number.
        const bool isCurrency = ItemKinds::IsCurrency(product);
        _amount->SetText(isCurrency ? ToText(amount) : "");
        _name->GetObject()->SetActive(!isCurrency);
        _name->SetTerm(NameTermOf(product));
        _icon->SetSprite(QelmSpriteMapper::Instance().GetProductIcon(product));
        // A row template may do without a description, which is why this field alone isn't
        // required.
        if (_description) _description->SetTerm(DescriptionTermOf(product));
    }

private:
    Ref<FriendReferralBar> _previousBar, _nextBar;
    Ref<SceneObject> _completed;
    Ref<LocalizedText> _friends, _name, _description;
    Ref<Text> _amount;
    Ref<Image> _icon;
};

const ObjectType<FriendReferralListElement> FriendReferralListElement::Type{
    "FriendReferralListElement",
    Required<&FriendReferralListElement::_previousBar>(),
    Required<&FriendReferralListElement::_nextBar>(),
    Required<&FriendReferralListElement::_completed>(),
    Required<&FriendReferralListElement::_friends>(),
    Required<&FriendReferralListElement::_name>(),
    Field<&FriendReferralListElement::_description>(),
    Required<&FriendReferralListElement::_amount>(),
    Required<&FriendReferralListElement::_icon>(),
};

// One row for each step; an animal gets a larger one.
class FriendReferralRewardsList final : public RecyclingList {
public:
    static const ObjectType<FriendReferralRewardsList> Type;
    void Populate() { ResetItems(static_cast<int>(Steps().size())); }

private:
    // Looked up again at each call, whereas the number of rows is fixed by Populate. If the
    // configuration gets fewer steps, Populate has to run again, or at() throws for a row past the
    // new end.
    static const std::vector<AwardConfiguration::ReferentRewardConfig>& Steps() {
        return Config::Awards().Referral.Referent.Rewards;
    }

    // The rows appear at once with what the manager knows so far. A status answer changes how many
    // friends have come but not the number of steps, so a refresh is enough and the items needn't
    // be reset. The event brings answers of other kinds too, hence the test of the type.
    void OnStart() override {
        Populate();
        _answers = SocialServer::OnNetworkSuccessEvent.Subscribe([this](const Request*, const Response& response) {
            if (response.As<GetReferralStatusResponse>()) Refresh();
        });
    }
    // A view serves only the item it was made for. The two templates differ, so a view taken over
    // by another index could show an animal in the small row.
    bool IsRecyclable(const RowView& view, int itemIndex) const override { return view.ItemIndex == itemIndex; }

    // Everything but an animal gets the item row. A product that is neither currency nor loot
    // chest is logged as an error, yet its row is still made, so the list keeps one row for each
    // step.
    std::unique_ptr<RowView> CreateViewsHolder(int itemIndex) override {
        const ItemCounts& rewards = Steps().at(itemIndex).Rewards;
        const int product = rewards.empty() ? 0 : rewards.begin()->first;
        if (ItemKinds::IsAnimal(product)) return MakeView(*_animalRow);
        if (!ItemKinds::IsCurrency(product) && !ItemKinds::IsLootChest(product))
            Core::Log::Loggers::System.Error("A referral reward has no row for the product {0}", product);
        return MakeView(*_itemRow);
    }

    // Both templates must carry a FriendReferralListElement, as the component is used without a
    // test. The count goes along so that the last row can leave out its next bar.
    void UpdateViewsHolder(RowView& view) override {
        view.Root->GetComponent<FriendReferralListElement>()->Show(view.ItemIndex, GetItemCount(),
                                                                   Steps().at(view.ItemIndex));
    }

    Ref<SceneObject> _itemRow, _animalRow;  // templates
    Subscription _answers;
};

const ObjectType<FriendReferralRewardsList> FriendReferralRewardsList::Type{
    "FriendReferralRewardsList",
    RecyclingList::Type,
    Required<&FriendReferralRewardsList::_itemRow>(),
    Required<&FriendReferralRewardsList::_animalRow>(),
    Operation<&FriendReferralRewardsList::Populate>(),
};

}  // namespace Vantrell::Game
