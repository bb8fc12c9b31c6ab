// A row of spectators who hop and sway, around the place of its object. The higher the best rank in the match, the more
// of them have come.
#pragma once

#include "race/track/scenery/scenery_renderer.h"

namespace Vantrell::Game {

class WavyDudes final : public SceneryRenderer {
public:
    static const ObjectType<WavyDudes> Type;

    enum class CrowdType { BackGroundBig, BackGroundSmall, ForeGround1, ForeGround2 };
    friend constexpr auto DeclaredNames(CrowdType) {
        using enum CrowdType;
        return std::array{std::pair{BackGroundBig, "BackGroundBig"}, std::pair{BackGroundSmall, "BackGroundSmall"},
                          std::pair{ForeGround1, "ForeGround1"}, std::pair{ForeGround2, "ForeGround2"}};
    }

    int GetCount() const { return _count; }

private:
    void OnStart() override;
    void KeepSprites() override;
    void Compose(Rect seen) override;

    CrowdType _crowdType = CrowdType::BackGroundBig;
    int _count = 8;  // unless the match says otherwise
    std::vector<Ref<Sprite>> _sprites;
    float _width = 10;
    float _scale = 1;
    Color _haze;
};

}  // namespace Vantrell::Game
