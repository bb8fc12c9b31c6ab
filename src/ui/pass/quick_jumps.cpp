// The two buttons at the edges of the track. Each shows the most useful jump to its side, or hides.
#include "avatars/render/product_picture.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "platform/text/text.h"
#include "ui/pass/reward_track.h"

namespace Vantrell::Game {

struct QuickJumpButton {
    void Show(const QuickJump& jump) {
        using enum InstaScrollType;
        using Utils::Extensions::SafeSetActive;
        // Called every frame, so an unchanged jump must cost nothing: the new one is stored and
        // compared with the old in one step. The very first call is compared with a default-built
        // Offer, so the objects in the scene have to start out matching that.
        if (std::exchange(Offer, jump) == jump) return;
        SafeSetActive(Button, jump.Type != None);
        SafeSetActive(NumberBadge, jump.Type == TierBadge);
        SafeSetActive(SpecialBadge, jump.Type == Repeatable || jump.Type == ItemCheck);
        Reward->GetObject()->SetActive(jump.Type == IconReward);
        if (jump.Type == TierBadge) TierNumber->SetText(std::to_string(jump.Row));
        if (jump.Type == IconReward) Reward->Show(jump.ProductId);
    }

    Ref<SceneObject> Button;  // inactive at first
    Ref<SceneObject> NumberBadge;
    Ref<Text> TierNumber;
    Ref<ProductPicture> Reward;
    Ref<SceneObject> SpecialBadge;  // left: something can be claimed; right: the repeating tier

    QuickJump Offer;

    static constexpr auto Fields() {
        using Self = QuickJumpButton;
        return FieldList(Field<&Self::Button>(), Field<&Self::NumberBadge>(), Field<&Self::TierNumber>(),
                         Field<&Self::Reward>(), Field<&Self::SpecialBadge>());
    }
};

class RunnerPassInstaScroll final : public Component {
public:
    static const ObjectType<RunnerPassInstaScroll> Type;

    // Uses the jump that was last shown, not a freshly computed one, so a press does what the
    // button promised.
    void OnClickInstaButtonLeft() { Jump(_left.Offer); }
    void OnClickInstaButtonRight() { Jump(_right.Offer); }

private:
    void OnCreate() override {
        _pass = ShownPass::ActiveOrLog("Runner Pass Reward element could not find active Pass!");
    }

    void OnFrame() override {
        if (!_pass) return;
        // The margin turns rows into a share of the track, the unit of the positions: 2.5 rows of
        // 100 slots give 0.025, of 50 slots 0.05. The row positions come from the track's cache,
        // which is rebuilt only at its start and on a resize, so asking every frame stays cheap.
        const QuickJumps jumps =
            GetQuickJumps(*_pass, {.RowPositions = _track->GetCachedNormalizedPositions(),
                                   .Position = _track->GetNormalizedPosition(),
                                   .Margin = double{_lingerRoomAmount} / _pass->Config->GetTotalNumberOfSlots()});
        _left.Show(jumps.Left);
        _right.Show(jumps.Right);
    }

    void Jump(const QuickJump& jump) {
        using Showing = RunnerPassRewardListAdapter::Showing;
        if (jump.Type == InstaScrollType::None) return;
        // A jump to something claimable previews the reward that can be claimed. The other kinds
        // preview the best reward of the row they lead to.
        const bool isToClaim = jump.Type == InstaScrollType::ItemCheck;
        _track->ScrollToTier(jump.Row, isToClaim ? Showing::FirstClaimable : Showing::MostValuable);
    }

    Ref<RunnerPassRewardListAdapter> _track;
    QuickJumpButton _left, _right;
    float _lingerRoomAmount = 2.5f;  // about so many rows to either side count as in view

    std::optional<ShownPass> _pass;
};

const ObjectType<RunnerPassInstaScroll> RunnerPassInstaScroll::Type{
    "RunnerPassInstaScroll",
    Required<&RunnerPassInstaScroll::_track>(),
    Field<&RunnerPassInstaScroll::_left>(),
    Field<&RunnerPassInstaScroll::_right>(),
    Field<&RunnerPassInstaScroll::_lingerRoomAmount>(),
    Operation<&RunnerPassInstaScroll::OnClickInstaButtonLeft>(),
    Operation<&RunnerPassInstaScroll::OnClickInstaButtonRight>(),
};

}  // namespace Vantrell::Game
