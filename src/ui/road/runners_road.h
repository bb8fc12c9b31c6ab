// The reward road: a step for each of the account's levels that brings something. It opens at the next one to claim.
#pragma once

#include <optional>

#include "app/online/question.h"
#include "app/screens/base_scene.h"

namespace Vantrell::Game {

class RunnersRoadList;

struct RunnersRoadArguments {
    static constexpr Scene Screen = Scene::RunnersRoad;
    std::optional<int> TargetIndex;  // the step to scroll to instead; it holds for one opening
};

class RunnersRoad final : public BaseScene {
public:
    static const ObjectType<RunnersRoad> Type;

    Scene GetScene() const override { return Scene::RunnersRoad; }

private:
    void OnStart() override;
    void SuccessCallback(const Request* request, const Response& response) override;

    Ref<RunnersRoadList> _runnersRoadScroller;

    Question _status;
};

}  // namespace Vantrell::Game
