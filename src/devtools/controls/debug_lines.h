// Thin lines in the world, with which tools show what otherwise has no look.
#pragma once

#include <string>
#include <vector>

#include "platform/renderers/line_renderer.h"

namespace Vantrell::NOX {
class NOXBody;
}

namespace Vantrell::Game {

// A child of the parent, drawn over all else; lines of a greater depth lie behind others.
LineRenderer& CreateLineRenderer(SceneObject& parent, float depth, std::string name, Color color, bool isLoop);

// From the top, counter-clockwise.
std::vector<Vector3> GetCirclePoints(Vector2 middle, float radius);

// The colliders of bodies, at their places in the world.
class BodyOutlines {
public:
    void Show(SceneObject& parent, const std::vector<NOX::NOXBody*>& bodies);

private:
    std::vector<Ref<LineRenderer>> _lines;
};

}  // namespace Vantrell::Game
