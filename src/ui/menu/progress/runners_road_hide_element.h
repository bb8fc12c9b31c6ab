// Its object is inactive until the reward road has opened the parts of the game that it names.
//   {"component": "RunnersRoadHideElement", "_hideIf": ["ClansNotUnlockedYet"]}
#pragma once

#include <array>
#include <utility>
#include <vector>

#include "foundation/event.h"
#include "platform/objects/component.h"

namespace Vantrell::Game {

enum class RunnersRoadHideIf : int { RunnerPassNotUnlockedYet, GameModesNotUnlockedYet, ClansNotUnlockedYet };
constexpr auto DeclaredNames(RunnersRoadHideIf) {
    using enum RunnersRoadHideIf;
    return std::array{std::pair{RunnerPassNotUnlockedYet, "RunnerPassNotUnlockedYet"},
                      std::pair{GameModesNotUnlockedYet, "GameModesNotUnlockedYet"},
                      std::pair{ClansNotUnlockedYet, "ClansNotUnlockedYet"}};
}

class RunnersRoadHideElement final : public Component {
public:
    static const ObjectType<RunnersRoadHideElement> Type;

    static bool ShouldHide(RunnersRoadHideIf reason);
    bool ShouldHide() const;

private:
    void OnCreate() override;
    void Refresh() { GetObject()->SetActive(!ShouldHide()); }

    std::vector<RunnersRoadHideIf> _hideIf;
    Subscription _stepChanges, _completion;
};

}  // namespace Vantrell::Game
