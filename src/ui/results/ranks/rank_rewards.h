// The popups that list what a new rank has brought, an animal's or a team's. The inventory has it all already; closing
// one has the server open the chests among it.
// A new rank counts as told once a screen of it was closed. Until then the device remembers it, and where the results
// were left or the game was closed too early, the main menu tells it by these popups.
#pragma once

#include <optional>

#include "app/screens/base_scene.h"
#include "foundation/event.h"
#include "model/items/item_counts.h"
#include "model/match/results.h"
#include "model/messages/message.h"
#include "platform/frame/routine.h"
#include "ui/results/ranks/rank_emblem.h"

namespace Vantrell::Game {

void AwaitRankScreens(const Results& results);  // once the model has what the race has brought
bool IsRankUntold(RankKind kind);
void CountRankAsTold(RankKind kind);

class AnimalRankedUp : public BaseScene {
public:
    static const ObjectType<AnimalRankedUp> Type;

    static void Load(int oldRank, int newRank, ItemCounts reward);
    Scene GetScene() const override { return Scene::AnimalRankedUp; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }
    bool FullScreenBlocker() const override { return false; }

    void ClaimAndClose();

    static inline Event<> OnOpenedEvent, OnClosedEvent;

private:
    virtual RankKind GetKind() const { return RankKind::Animal; }
    virtual std::string AnalyticsCategory() const { return "Animal Rank Up"; }

    void OnCreate() override;
    void OnDestroy() override { OnClosedEvent.Raise(); }
    void RefreshItem();
    Routine OpenChestsAndClose();
    void SuccessCallback(const Request* request, const Response&) override { OnAnswered(request); }
    void ErrorCallback(const Request* request, const Response&) override { OnAnswered(request); }
    void OnAnswered(const Request* request);

    Ref<SceneObject> _rewardTemplate, _rewardContainer;
    Ref<Image> _from, _to;                            // the emblems of both ranks
    Ref<LocalizedText> _remainingRankUpRewardParams;  // a team's

    bool _isClosing = false;
    std::optional<Request> _claimProductRequest;  // the last one sent, until it is answered
};

class TeamRankedUp final : public AnimalRankedUp {
public:
    static const ObjectType<TeamRankedUp> Type;

    static void Load(int oldRank, int newRank, ItemCounts reward, int rewardsLeft);
    Scene GetScene() const override { return Scene::TeamRankedUp; }

private:
    RankKind GetKind() const override { return RankKind::Team; }
    std::string AnalyticsCategory() const override { return "Team Rank Up"; }
};

}  // namespace Vantrell::Game
