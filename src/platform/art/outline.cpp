/*
 * Holds shapes as cubic curves and answers questions about them. The drawing methods all end in
 * the three-point CurveTo, which starts at the pen and marks the first curve after a lift as the
 * beginning of a contour. Flatten turns the curves into straight lines, and bounds, winding and
 * distances are worked out from those. Distances are laid on a grid whose texels are one unit
 * wide, so an outline must be scaled to the grid beforehand.
 */
#include "platform/art/outline.h"

#include <algorithm>

namespace Vantrell {

namespace {

constexpr float pi = std::numbers::pi_v<float>;
// The farthest a flattened curve may stray, in texels.
constexpr float texelTolerance = 0.03f;

Vector2 Mix(Vector2 a, Vector2 b, float share) { return a + (b - a) * share; }

Vector2 Turned(Vector2 point, float radians) {
    const float cosine = std::cos(radians), sine = std::sin(radians);
    return {point.X * cosine - point.Y * sine, point.X * sine + point.Y * cosine};
}

// The texels between two places, within the grid.
std::pair<int, int> TexelsBetween(float a, float b, float reach, int count) {
    const auto within = [&](float place) { return static_cast<int>(std::clamp(place, 0.0f, float(count))); };
    // The end is exclusive, hence the added 1: from 3 to 5 with a reach of 2 gives 1 to 8.
    return {within(std::min(a, b) - reach), within(std::max(a, b) + reach + 1)};
}

}  // namespace

Outline Outline::FromEllipse(Vector2 center, Vector2 radii) {
    Outline outline;
    // Takes two halves, because ArcTo draws nothing when it ends where it starts.
    outline.MoveTo(center + Vector2(radii.X, 0));
    outline.ArcTo(radii, 0, false, true, center - Vector2(radii.X, 0));
    outline.ArcTo(radii, 0, false, true, center + Vector2(radii.X, 0));
    return outline;
}

Outline Outline::FromBox(Rect box, float radius) {
    // Opposite corners may at most meet: a radius of 30 in a box of 40 by 20 becomes 10.
    radius = std::min({radius, box.Size.X / 2, box.Size.Y / 2});
    const Vector2 low = box.Min, high = box.Max();
    Outline outline;
    const auto corner = [&](Vector2 from, Vector2 to) {
        outline.LineTo(from);
        outline.ArcTo({radius, radius}, 0, false, true, to);
    };
    outline.MoveTo({low.X + radius, low.Y});
    corner({high.X - radius, low.Y}, {high.X, low.Y + radius});
    corner({high.X, high.Y - radius}, {high.X - radius, high.Y});
    corner({low.X + radius, high.Y}, {low.X, high.Y - radius});
    corner({low.X, low.Y + radius}, {low.X + radius, low.Y});
    return outline;
}

void Outline::MoveTo(Vector2 point) {
    // Nothing is stored yet; the mark goes to the next curve, so moving twice leaves no empty
    // contour.
    _start = _pen = point;
    _isLifted = true;
}

// Controls at the thirds make a cubic that runs evenly, which Flatten keeps as a single piece.
void Outline::LineTo(Vector2 point) { CurveTo(Mix(_pen, point, 1 / 3.0f), Mix(_pen, point, 2 / 3.0f), point); }

void Outline::CurveTo(Vector2 control, Vector2 point) {
    // Raises a curve with one control to a cubic of exactly the same shape.
    CurveTo(Mix(_pen, control, 2 / 3.0f), Mix(point, control, 2 / 3.0f), point);
}

void Outline::CurveTo(Vector2 firstControl, Vector2 secondControl, Vector2 point) {
    _curves.push_back({{_pen, firstControl, secondControl, point}, _isLifted});
    _pen = point;
    _isLifted = false;
}

void Outline::ArcTo(Vector2 radii, float tiltInDegrees, bool isLarge, bool hasRisingAngle, Vector2 point) {
    if (point == _pen) return;
    if (radii.X <= 0 || radii.Y <= 0) return LineTo(point);
    // Worked out where the ellipse is the unit circle, and the middle of the chord the origin.
    const float tilt = tiltInDegrees * DegreesToRadians;
    const Vector2 middle = Mix(_pen, point, 0.5f);
    // Here the arc's end is simply the opposite point, -from.
    Vector2 from = Turned(_pen - middle, -tilt) * Vector2(1 / radii.X, 1 / radii.Y);
    // Radii too small to span the chord grow until they just do: if half the chord comes out as 2,
    // both radii double and the centre falls on the chord's middle.
    if (const float tooLong = from.Length(); tooLong > 1) {
        radii = radii * tooLong;
        from = from * (1 / tooLong);
    }
    const float squared = Vector2::Dot(from, from);
    if (squared < 1e-12f) return LineTo(point);
    // The centre's distance from the chord as a multiple of from's length, by Pythagoras. Rounding
    // could bring it slightly below 0, hence the bound.
    const float aside = std::sqrt(std::max(1 / squared - 1, 0.0f));
    // Two circles pass through both ends; the two flags together choose the side on which the
    // centre lies.
    const Vector2 center = Vector2(from.Y, -from.X) * (isLarge == hasRisingAngle ? -aside : aside);
    const float start = std::atan2(from.Y - center.Y, from.X - center.X);
    float sweep = std::atan2(-from.Y - center.Y, -from.X - center.X) - start;
    // Both angles come from atan2, so the difference may go the wrong way round: a quarter turn
    // down becomes three quarters up when angles must rise.
    if (hasRisingAngle != (sweep > 0)) sweep += hasRisingAngle ? 2 * pi : -2 * pi;

    const int pieces = static_cast<int>(std::abs(sweep) / (pi / 4)) + 1;
    // Each piece stays below 45 degrees, where this handle length keeps a cubic very close to the
    // circle. A falling sweep makes it negative, which turns the handles round as well.
    const float step = sweep / static_cast<float>(pieces), handle = 4 / 3.0f * std::tan(step / 4);
    const auto at = [&](float angle, float along) {
        // Takes a point on the unit circle, moved along its tangent, back to the real ellipse.
        return middle + Turned((center + Turned({1, along}, angle)) * radii, tilt);
    };
    for (int i = 0; i < pieces; ++i) {
        const float angle = start + step * static_cast<float>(i);
        // The last piece ends on the given point itself, so rounding leaves no gap for the next
        // curve or for Close.
        CurveTo(at(angle, handle), at(angle + step, -handle), i + 1 == pieces ? point : at(angle + step, 0));
    }
}

void Outline::Close() {
    if (_pen != _start) LineTo(_start);
    // Whatever is drawn next without a MoveTo begins a new contour at the same start.
    _isLifted = true;
}

void Outline::Add(const Outline& other) { _curves.insert(_curves.end(), other._curves.begin(), other._curves.end()); }

Rect Outline::GetBounds() const {
    if (_curves.empty()) return {};
    float longest = 0;
    for (const Curve& curve : _curves) longest = std::max(longest, (curve.points[3] - curve.points[0]).Length());
    Vector2 low = _curves[0].points[0], high = low;
    // Looking at line ends is enough: joined contours come back to their start, so each start is
    // also an end. Control points aren't used, as they can lie outside the shape.
    for (const Line& line : Flatten(Ends::Joined, std::max(longest / 1000, 1e-6f))) {
        low = {std::min(low.X, line.to.X), std::min(low.Y, line.to.Y)};
        high = {std::max(high.X, line.to.X), std::max(high.Y, line.to.Y)};
    }
    return {low, high - low};
}

Outline Outline::Moved(const Matrix& matrix) const {
    Outline moved = *this;
    for (Curve& curve : moved._curves) {
        // Moving the control points moves the whole curve as long as the matrix keeps straight
        // lines evenly divided.
        for (Vector2& point : curve.points) point = matrix.Apply(point).XY();
    }
    return moved;
}

Outline Outline::Moved(Vector2 scale, Vector2 offset) const { return Moved(Matrix::FromPlace(offset, {}, {scale, 1})); }

bool Outline::Contains(Vector2 point) const {
    // Open contours count as closed, and any winding but 0 is inside.
    return GetWinding(Flatten(Ends::Joined, std::max(GetBounds().Size.Length() / 1000, 1e-6f)), point) != 0;
}

std::vector<Outline::Line> Outline::Flatten(Ends ends, float tolerance) const {
    std::vector<Line> lines;
    Vector2 start;
    for (size_t i = 0; i < _curves.size(); ++i) {
        const auto [a, b, c, d] = _curves[i].points;
        if (_curves[i].beginsContour) start = a;
        // Measures how far the controls depart from an even straight run; it is 0 for a line.
        const float bend = std::max((a - b * 2 + c).Length(), (b - c * 2 + d).Length());
        // The error falls with the square of the number of pieces, hence the root. A bend of 5 at
        // a tolerance of 0.03 gives a root of 11.2 and so 12 pieces.
        const int pieces = static_cast<int>(std::min(200.0f, std::sqrt(0.75f * bend / tolerance))) + 1;
        Vector2 from = a;
        for (int piece = 1; piece <= pieces; ++piece) {
            const float t = static_cast<float>(piece) / static_cast<float>(pieces), s = 1 - t;
            const Vector2 to = a * (s * s * s) + b * (3 * s * s * t) + c * (3 * s * t * t) + d * (t * t * t);
            lines.push_back({from, to});
            from = to;
        }
        const bool endsContour = i + 1 == _curves.size() || _curves[i + 1].beginsContour;
        if (ends == Ends::Joined && endsContour && d != start) lines.push_back({d, start});
    }
    return lines;
}

int Outline::GetWinding(const std::vector<Line>& lines, Vector2 point) {
    int winding = 0;
    for (const auto& [from, to] : lines) {
        // An end exactly at the point's height counts as below, so a corner shared by two lines
        // isn't counted twice. Level lines are skipped too, which keeps the division below from
        // meeting 0.
        if ((from.Y <= point.Y) == (to.Y <= point.Y)) continue;
        const float crossing = from.X + (to.X - from.X) * (point.Y - from.Y) / (to.Y - from.Y);
        if (crossing < point.X) winding += to.Y > from.Y ? 1 : -1;
    }
    return winding;
}

std::vector<float> Outline::Measure(const std::vector<Line>& lines, int width, int height, float reach) {
    // Squares are compared and the root is taken once at the end. Starting at the reach makes it
    // the largest distance returned.
    std::vector<float> distances(static_cast<size_t>(width) * height, reach * reach);
    for (const auto& [from, to] : lines) {
        const float alongX = to.X - from.X, alongY = to.Y - from.Y;
        // The bound lets a line without length act as a point.
        const float perLength = 1 / std::max(alongX * alongX + alongY * alongY, 1e-12f);
        const auto [firstRow, endRow] = TexelsBetween(from.Y, to.Y, reach, height);
        const auto [firstColumn, endColumn] = TexelsBetween(from.X, to.X, reach, width);
        for (int row = firstRow; row < endRow; ++row) {
            float* const nearest = distances.data() + static_cast<size_t>(row) * width;
            const float y = static_cast<float>(row) + 0.5f - from.Y;
            for (int column = firstColumn; column < endColumn; ++column) {
                const float x = static_cast<float>(column) + 0.5f - from.X;
                float share = (x * alongX + y * alongY) * perLength;
                // Keeps the nearest place between the line's two ends.
                share = share < 0 ? 0 : share > 1 ? 1 : share;
                const float awayX = x - alongX * share, awayY = y - alongY * share;
                const float squared = awayX * awayX + awayY * awayY;
                nearest[column] = squared < nearest[column] ? squared : nearest[column];
            }
        }
    }
    for (float& distance : distances) distance = std::sqrt(distance);
    return distances;
}

std::vector<float> Outline::GetDistancesToLines(int width, int height, float reach) const {
    return Measure(Flatten(Ends::AsGiven, texelTolerance), width, height, reach);
}

std::vector<float> Outline::GetDistancesToArea(int width, int height, float reach) const {
    const std::vector<Line> lines = Flatten(Ends::Joined, texelTolerance);

    // Where contours overlap, some lines lie within the area; they would show as seams.
    std::vector<Line> edges;
    // A single contour skips the search, which compares every line with every other.
    const bool mayOverlap = std::count_if(_curves.begin(), _curves.end(), [](auto& c) { return c.beginsContour; }) > 1;
    for (const Line& line : lines) {
        const Vector2 along = line.to - line.from;
        const float length = along.Length();
        if (length == 0) continue;
        std::vector<float> crossings{0, 1};
        for (size_t i = 0; mayOverlap && i < lines.size(); ++i) {
            const Vector2 other = lines[i].to - lines[i].from, apart = lines[i].from - line.from;
            const float turn = along.X * other.Y - along.Y * other.X;
            if (turn == 0) continue;
            const float here = (apart.X * other.Y - apart.Y * other.X) / turn;
            const float there = (apart.X * along.Y - apart.Y * along.X) / turn;
            // Crossings at the line's own ends are left out, since neighbouring lines always touch
            // there.
            if (here > 0.001f && here < 0.999f && there >= 0 && there <= 1) crossings.push_back(here);
        }
        std::sort(crossings.begin(), crossings.end());
        const Vector2 aside = Vector2(-along.Y, along.X) * (0.02f / length);
        for (size_t i = 1; i < crossings.size(); ++i) {
            const Line piece{line.from + along * crossings[i - 1], line.from + along * crossings[i]};
            const Vector2 middle = Mix(piece.from, piece.to, 0.5f);
            // A piece with the area on both sides is no edge. The places tried lie 0.02 texels off
            // its middle.
            const bool isWithin = mayOverlap && GetWinding(lines, middle + aside) && GetWinding(lines, middle - aside);
            if (!isWithin) edges.push_back(piece);
        }
    }
    std::vector<float> distances = Measure(edges, width, height, reach);

    // One slot more than the columns, to take crossings at or past the right side; it is never
    // read.
    std::vector<int> turns(width + 1);
    for (int row = 0; row < height; ++row) {
        const float y = static_cast<float>(row) + 0.5f;
        std::fill(turns.begin(), turns.end(), 0);
        for (const auto& [from, to] : lines) {
            if ((from.Y <= y) == (to.Y <= y)) continue;
            const float crossing = from.X + (to.X - from.X) * (y - from.Y) / (to.Y - from.Y);
            // Notes the change at the first texel whose centre lies past the crossing: 3.2 goes to
            // column 3, with its centre at 3.5, and 3.6 to column 4.
            turns[static_cast<int>(std::clamp(crossing + 0.5f, 0.0f, float(width)))] += to.Y > from.Y ? 1 : -1;
        }
        for (int column = 0, winding = 0; column < width; ++column) {
            // The running sum gives each texel's winding without going through the lines again.
            // Within the area the distance becomes negative.
            winding += turns[column];
            if (winding != 0) distances[static_cast<size_t>(row) * width + column] *= -1;
        }
    }
    return distances;
}

}  // namespace Vantrell
