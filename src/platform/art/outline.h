// The edges of a vector shape, made of straight lines fine enough to pass for curves, and how far each texel of a
// grid is from them. Letters, sprites and path shapes are all drawn from such distances.
#pragma once

#include <stdexcept>
#include <string_view>
#include <vector>

#include "platform/objects/geometry.h"

namespace Vantrell {

class Outline {
public:
    // Path data as in SVG: M L H V C S Q T A Z, in lower case relative. Throws std::runtime_error with what is wrong.
    static Outline FromPath(std::string_view path);
    static Outline FromEllipse(Vector2 center, Vector2 radii);
    static Outline FromBox(Rect box, float radius);

    void MoveTo(Vector2 point);
    void LineTo(Vector2 point);
    void CurveTo(Vector2 control, Vector2 point);
    void CurveTo(Vector2 firstControl, Vector2 secondControl, Vector2 point);
    void ArcTo(Vector2 radii, float tiltInDegrees, bool isLarge, bool hasRisingAngle, Vector2 point);
    void Close();
    void Add(const Outline& other);

    bool IsEmpty() const { return _curves.empty(); }
    Rect GetBounds() const;
    Outline Moved(const Matrix& matrix) const;
    Outline Moved(Vector2 scale, Vector2 offset) const;
    bool Contains(Vector2 point) const;  // where edges wind around it

    // For each texel of a grid with the size of one unit, row by row from Y = 0: the distance of its middle, up to the
    // reach. The first is negative inside and takes overlapping parts as one; the second measures to every line.
    std::vector<float> GetDistancesToArea(int width, int height, float reach) const;
    std::vector<float> GetDistancesToLines(int width, int height, float reach) const;

private:
    struct Curve {
        std::array<Vector2, 4> points;  // of a cubic
        bool beginsContour;
    };
    struct Line {
        Vector2 from, to;
    };
    enum class Ends { AsGiven, Joined };
    std::vector<Line> Flatten(Ends ends, float tolerance) const;
    static int GetWinding(const std::vector<Line>& lines, Vector2 point);
    static std::vector<float> Measure(const std::vector<Line>& lines, int width, int height, float reach);

    std::vector<Curve> _curves;
    Vector2 _start, _pen;
    bool _isLifted = true;
};

}  // namespace Vantrell
