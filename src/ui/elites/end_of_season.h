// The ceremony after an Elites season. A message in the inbox has the main menu open it; it claims that message's
// reward, and then reveals place and prizes one after another. When the claim fails it closes, and the message stays
// for the next time.
#pragma once

#include <string>

#include "app/screens/base_scene.h"
#include "foundation/event.h"
#include "model/season/elites_reward.h"
#include "platform/frame/routine.h"

namespace Vantrell {
class LocalizedText;
}

namespace Vantrell::Game {

class ConfettiElitesRewards;
class ElitesRewardsPresenter;
struct DirectMessage;
struct Hooks;

struct ElitesEndOfSeasonArguments {
    static constexpr Scene Screen = Scene::ElitesEndOfSeason;
    ElitesRewardActionData Reward;
    std::string MessageId;
};

class ElitesEndOfSeason final : public BaseScene {
public:
    static const ObjectType<ElitesEndOfSeason> Type;

    static void Load(const ElitesRewardActionData& data, const DirectMessage& message);
    void UnLoad();

    Scene GetScene() const override { return Scene::ElitesEndOfSeason; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }

private:
    void OnStart() override;
    void SetTitleTexts();
    void ClaimRewards();
    bool IsOwnClaim(const Request* request) const;
    void SuccessCallback(const Request* request, const Response& response) override;
    void ErrorCallback(const Request* request, const Response& response) override;
    Routine Reveal(Ref<SceneObject> part, float delay);
    Routine RevealRewards(int claimNumber);
    Routine StartConfettiEffects(float delay);

    Ref<ElitesRewardsPresenter> _elitesRewardsPresenter;
    Ref<LocalizedText> _titleText, _subTitleText;
    Ref<ConfettiElitesRewards> _confetti;
    Ref<SceneObject> _waiting;
    Ref<SceneObject> _title, _subTitle, _rewards, _continueButton;  // inactive at first; each pops in by itself
    // Seconds after the answer.
    float _titleDelay = 1, _subTitleDelay = 2, _rewardsDelay = 3, _confettiDelay = 3, _continueButtonDelay = 4;

    ElitesEndOfSeasonArguments _arguments;
    Subscription _losses;
};

void ConnectElitesToModel(Hooks& hooks);

}  // namespace Vantrell::Game
