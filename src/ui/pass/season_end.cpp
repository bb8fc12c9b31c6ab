// The season has ended, while the game ran or since the last visit. The player claims what is left, and a restart
// brings the next season; there is no other way out. What can't be claimed today is offered again tomorrow.
#include "app/screens/base_scene.h"
#include "model/messages/message.h"
#include "model/messages/rewards.h"
#include "model/season/battle_pass_state.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/account/start/soft_restart.h"
#include "ui/pass/reward_cell.h"
#include "ui/results/pacing.h"

namespace Vantrell::Game {

// Shows one step at a time: claim, wait or restart. The answer to a claim and its timeout both
// lead to OfferNextStep, which counts the claimable rewards afresh, so the buttons follow the pass
// and not an earlier result.
class NewRPSeasonSoftRestartPopup final : public BaseScene {
public:
    static const ObjectType<NewRPSeasonSoftRestartPopup> Type;

    Scene GetScene() const override { return Scene::SoftRestartRequest; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }
    bool FullScreenBlocker() const override { return false; }

    void OnSoftRestartClick() {
        // Leaving with rewards unclaimed is noted under the id of the pass before the restart
        // begins.
        if (_pass && _pass->CountClaimable() > 0) Storage::BattlePass->SetHasLeftBattlePass(_pass->Config->id, true);
        SoftRestart::Load();
    }

    void OnClaimLeftoverRewardsClick() {
        // The rewards may be gone since the button was offered; then no request is sent.
        if (_pass->CountClaimable() == 0) return OfferNextStep();
        if (ClaimAllPassRewards(*_pass)) StartRoutine(WaitForLeftovers());
    }

private:
    static constexpr float LongestWait = 15;  // seconds

    void OnStart() override {
        _pass = ShownPass::Active();
        if (!_pass) return SoftRestart::Load();
        OfferNextStep();
    }

    void OfferNextStep() { Offer(_pass->CountClaimable() > 0 ? _claimButton : _restartButton); }

    void Offer(const SceneObject* step) {
        // _laterButton isn't among these, so once shown it stays beside whichever step comes next.
        for (SceneObject* each : {_claimButton, _spinningSawblade, _restartButton}) each->SetActive(each == step);
    }

    Routine WaitForLeftovers() {
        // Without this the answer to an earlier claim would end the new wait at once.
        _gotResponse = false;
        Offer(_spinningSawblade);
        co_await WaitAtMost(LongestWait, [this] { return _gotResponse; });
        _laterButton->SetActive(true);  // beside another try
        // An error ends the wait just as a success does, so the count decides: with nothing left
        // the restart button comes, otherwise the claim button again.
        OfferNextStep();
    }

    void SuccessCallback(const Request* request, const Response&) override { NoteAnswerTo(request); }
    void ErrorCallback(const Request* request, const Response&) override { NoteAnswerTo(request); }
    void NoteAnswerTo(const Request* request) {
        // Answers to other requests arrive here too and must not end the wait.
        if (!request || !request->As<ClaimAllBattlePassRewardsRequest>()) return;
        _gotResponse = true;
        if (_claimButton->IsActiveSelf()) OfferNextStep();  // it came after all
    }

    Ref<SceneObject> _claimButton, _spinningSawblade, _restartButton, _laterButton;

    std::optional<ShownPass> _pass;
    bool _gotResponse = false;
};

const ObjectType<NewRPSeasonSoftRestartPopup> NewRPSeasonSoftRestartPopup::Type{
    "NewRPSeasonSoftRestartPopup",
    BaseScene::Type,
    Required<&NewRPSeasonSoftRestartPopup::_claimButton>(),
    Required<&NewRPSeasonSoftRestartPopup::_spinningSawblade>(),
    Required<&NewRPSeasonSoftRestartPopup::_restartButton>(),
    Required<&NewRPSeasonSoftRestartPopup::_laterButton>(),
    Operation<&NewRPSeasonSoftRestartPopup::OnSoftRestartClick>(),
    Operation<&NewRPSeasonSoftRestartPopup::OnClaimLeftoverRewardsClick>(),
};

}  // namespace Vantrell::Game
