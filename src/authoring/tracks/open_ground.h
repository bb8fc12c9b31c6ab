// Where nothing asks for a jump. Each jump costs speed, so bots keep their feet on this ground, as people do who look.
#pragma once

#include <span>
#include <vector>

namespace Vantrell::Authoring {

struct Point {
    double x, y;
};
struct Box {
    double left, bottom, width, height;
};

// Areas as high as a runner's head. The ground runs from left to right; what stands in its way are boxes.
std::vector<Box> FindOpenGround(std::span<const Point> ground, std::span<const Box> obstacles);

}  // namespace Vantrell::Authoring
