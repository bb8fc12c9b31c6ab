// Draws the path terrain of its object. An open path is the skyline of land that reaches down out of sight: a patterned
// body, walls, a top, and plants on that. Of a closed one only the top is drawn, as thick as the island is; with a body
// it is a hill over a tunnel, whose walls go all the way round.
#pragma once

#include "race/track/scenery/scenery_renderer.h"

namespace Vantrell::Game {

class GroundRenderer final : public SceneryRenderer {
public:
    static const ObjectType<GroundRenderer> Type;

private:
    using Line = std::vector<Vector2>;

    void OnStart() override;
    void FindClearings();
    void FindGroundOfCave();
    void LayTops();
    void KeepSprites() override;
    void Compose(Rect seen) override;
    void AddScatter(const Scatter& things, const Line& floor, Rect seen);
    void AddBody(const Line& floor, Rect seen);

    Ref<Sprite> _top, _wall;          // ribbons
    Ref<Sprite> _bareTop;             // where a cave lies above, and nothing grows
    Ref<Sprite> _body;                // a pattern
    Color _depthTint = Color::White;  // of the body at the lower edge of the screen
    std::vector<Scatter> _plants;     // from back to front
    Scatter _buried;
    Scatter _furniture;  // of a cave: stands before its back wall, on the ground that leads through it

    std::vector<Line> _floors;           // each from left to right
    std::vector<Line> _tops, _bareTops;  // the same, cut at the mouths of caves
    std::vector<Line> _groundOfCave;
    std::vector<std::array<Vector2, 2>> _walls;  // with the open side on their left, or below
    std::vector<Rect> _clearings;                // where nothing grows, so that level objects and roads stand out
    std::vector<Rect> _caves;
    float _thickness = 1;
    std::optional<float> _bodyHeight;  // none: it reaches down out of sight
};

}  // namespace Vantrell::Game
