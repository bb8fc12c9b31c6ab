/*
 * Checks drawings as they are read and paints them in software, a range of rows at a time. A sheet
 * takes the shapes in their order: each is turned into an outline, moved to texels once for every
 * copy, measured for distances and blended by the coverage that these give. Drawings that are used
 * are painted by recursion with a placement of their own. The sheet also remembers the coverage of
 * the last fill, which clips what is painted inside it and later gives the fill its light and
 * shade, so the order of the steps matters. PaintRows keeps all of this in a local sheet, so bands
 * can be painted on several threads at once.
 */
#include "platform/art/vector_art.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "foundation/format.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

namespace {

constexpr float farthest = 1e5f;

// The factor on the right works first: the center goes to the origin, and the left one turns and
// puts it back.
Matrix TurnAround(Vector2 center, float degrees) {
    return Matrix::FromPlace(center, Quaternion::FromEuler({0, 0, degrees}), {1, 1, 1}) *
           Matrix::FromPlace(-center, {}, {1, 1, 1});
}

// Where a drawing lies on the sheet that is painted.
struct Placement {
    Matrix ToSheet;
    float Scale = 1;
};

// One for the shape itself, and one for each of its repetitions and mirror images.
std::vector<Placement> GetCopies(const ArtShape& shape, Vector2 size, const Placement& drawing) {
    const Matrix mirror = Matrix::FromPlace({size.X, 0, 0}, {}, {-1, 1, 1});
    std::vector<Placement> copies;
    for (int i = 0; i < shape.Repeats; ++i) {
        // Three repeats stand at 0, 120 and 240 degrees, the first of them unturned. A mirror
        // image is flipped after its turn, so that x becomes size.X - x, and three mirrored
        // repeats give six copies.
        const Matrix turn = TurnAround(size * 0.5f, 360.0f * float(i) / float(shape.Repeats));
        copies.push_back({drawing.ToSheet * turn, drawing.Scale});
        if (shape.IsMirrored) copies.push_back({drawing.ToSheet * mirror * turn, drawing.Scale});
    }
    return copies;
}

Placement PlaceUsed(const ArtShape& shape, Vector2 size, const Placement& copy) {
    // At holds the middle and the width; without it the drawing is centred and as wide as the one
    // around it. A negative width flips it sideways: 50 units shown at -25 have the factors -0.5
    // across and 0.5 upwards, and Scale takes the 0.5.
    const auto [x, y, width] = shape.At.value_or(std::array{size.X / 2, size.Y / 2, size.X});
    const float scale = width / shape.Used->Size.X;
    return {copy.ToSheet *
                Matrix::FromPlace({x, y, 0}, Quaternion::FromEuler({0, 0, shape.Turn}), {scale, std::abs(scale), 1}) *
                Matrix::FromPlace(shape.Used->Size * -0.5f, {}, {1, 1, 1}),
            copy.Scale * std::abs(scale)};
}

// The same shape in one colour, and wider by the border.
ArtShape GetSilhouette(ArtShape shape, const Border& border) {
    // A bare stroke widens on both sides, so a border of 2 makes a width of 6 into 10. A filled
    // shape grows past the outer half of its stroke instead, here by 2 + 3 = 5.
    if (shape.Fill.IsEmpty()) {
        shape.Stroke = border.Color;
        shape.Width += 2 * border.Width;
    } else {
        shape.Grow += border.Width + (shape.Stroke.IsEmpty() ? 0 : shape.Width / 2);
        shape.Fill = border.Color;
        shape.Stroke = {};
    }
    return shape;
}

// How deep the shades of a drawing are, and of all that it uses.
float GetDeepestShade(const VectorArt& art) {
    float deepest = 0;
    for (const ArtShape& shape : art.Shapes) {
        // An empty placement leaves just the scale of the used drawing within this one, so a depth
        // of 4 shown at half size counts as 2.
        const float ofUsed = shape.Used ? GetDeepestShade(*shape.Used) * PlaceUsed(shape, art.Size, {}).Scale : 0;
        deepest = std::max({deepest, shape.Plump, ofUsed});
    }
    return deepest;
}

// Some rows of the texels that a drawing is painted on. Rows begin at the bottom, and colours are multiplied by their
// alpha here.
class Sheet {
public:
    Sheet(Vector2 size, int width, int height, int firstRow, int endRow)
        : _size(size),
          _width(width),
          _height(height),
          _firstRow(firstRow),
          _endRow(endRow),
          _scale(float(width) / size.X),
          _colors(static_cast<size_t>(width) * (endRow - firstRow)),
          _lastFill(_colors.size()) {}

    void Paint(const VectorArt& art, const Placement& place) {
        if (art.Rim.Width > 0) PaintRim(art, art.Rim, place);
        float plump = 0;  // of the last fill, whose light waits for all that is painted inside it
        for (const ArtShape& shape : art.Shapes) {
            const std::vector<Placement> copies = GetCopies(shape, art.Size, place);
            // The fill before gets its light now, since painting this shape wipes _lastFill. The
            // depth of the new one is put by until the next such shape or the end.
            if (shape.Mode == PaintMode::Over) Light(std::exchange(plump, shape.Plump * place.Scale));
            if (shape.Used) {
                for (const Placement& copy : copies) Paint(*shape.Used, PlaceUsed(shape, art.Size, copy));
                continue;
            }
            // The edge goes beneath the shape. It also has to come first because a filled
            // silhouette writes _lastFill, which must end up with the coverage of the shape
            // itself.
            if (shape.Edge > 0) Paint(GetSilhouette(shape, {shape.Edge, art.Rim.Color}), copies);
            Paint(shape, copies);
        }
        Light(plump);
    }

    Texels GetRows(int first, int count) const {
        Texels texels{_width, count, std::vector<Rgba>(static_cast<size_t>(_width) * count)};
        std::transform(&_colors[GetIndex(0, first)], &_colors[GetIndex(0, first)] + texels.Colors.size(),
                       texels.Colors.begin(), ToRgba);
        return texels;
    }

private:
    struct Patch {
        int left, bottom, width, height;
        Rect bounds;  // of the shape
        std::vector<float> distances;
    };

    // The rim is as wide around a drawing that is used as around the other shapes, however small that one is.
    void PaintRim(const VectorArt& art, const Border& rim, const Placement& place) {
        for (const ArtShape& shape : art.Shapes) {
            // Shapes that cut, erase or blur have no firm border of their own to be rimmed.
            if (shape.Mode != PaintMode::Over || shape.Blur > 0) continue;
            const std::vector<Placement> copies = GetCopies(shape, art.Size, place);
            if (!shape.Used) {
                Paint(GetSilhouette(shape, rim), copies);
                continue;
            }
            for (const Placement& copy : copies) {
                const Placement inner = PlaceUsed(shape, art.Size, copy);
                // Undoes the scale of the used drawing: a rim of 3 around one at half size is 6 of
                // its own units.
                PaintRim(*shape.Used, {rim.Width * place.Scale / inner.Scale, rim.Color}, inner);
            }
        }
    }

    // Shades what the last fill doesn't cover when it is moved towards the light, and brightens the opposite side.
    void Light(float depth) {
        if (depth <= 0) return;
        constexpr Color shade{0.42f, 0.1f, 0.3f, 1}, light{1, 0.98f, 0.9f, 1};
        // The direction has length 1 and points right and down, as rows count upwards. A depth of
        // 10 units at 2 texels each looks for shade at (12, -16) and for light at (-5.4, 7.2) from
        // the texel.
        const Vector2 away = Vector2(0.6f, -0.8f) * std::min(depth * _scale, float(_width + _height));
        for (int y = _firstRow; y < _endRow; ++y) {
            for (int x = 0; x < _width; ++x) {
                const size_t index = GetIndex(x, y);
                if (_lastFill[index] == 0) continue;
                const Vector2 here{float(x), float(y)};
                const float inShade = 1 - GetLastFill(here + away), inLight = 1 - GetLastFill(here - away * 0.45f);
                _colors[index] = Color::Mix(_colors[index], light, 0.4f * inLight * _lastFill[index]);
                _colors[index] = Color::Mix(_colors[index], shade, 0.22f * inShade * _lastFill[index]);
            }
        }
    }

    float GetLastFill(Vector2 place) const {
        const auto at = [&](int x, int y) {
            // Places off the sheet count as uncovered, and so do rows beyond this band, which is
            // why PaintRows adds a margin.
            return x < 0 || y < _firstRow || x >= _width || y >= _endRow ? 0 : _lastFill[GetIndex(x, y)];
        };
        const int x = int(std::floor(place.X)), y = int(std::floor(place.Y));
        const auto row = [&](int atY) { return std::lerp(at(x, atY), at(x + 1, atY), place.X - float(x)); };
        return std::lerp(row(y), row(y + 1), place.Y - float(y));
    }

    void Paint(const ArtShape& shape, const std::vector<Placement>& copies) {
        // Wiped once for all copies, so that together they count as one fill. A shape without a
        // fill, or one that isn't painted over, leaves the last fill in place.
        if (shape.Mode == PaintMode::Over && !shape.Fill.IsEmpty()) std::fill(_lastFill.begin(), _lastFill.end(), 0.0f);
        const Outline drawn = shape.GetOutline();
        for (const Placement& copy : copies) {
            const Outline onSheet = drawn.Moved(copy.ToSheet);
            const float scale = _scale * copy.Scale;
            const float stroke = shape.Stroke.IsEmpty() ? 0 : shape.Width * scale / 2;
            // An edge is at least one texel soft, which smooths it. The reach below has to include
            // this, as distances stop there and the coverage must have dropped to 0 by then.
            const float grow = shape.Grow * scale, softness = std::max(shape.Blur * scale * 2, 1.0f);
            const float reach = stroke + std::abs(grow) + softness;

            // Only the texels near the shape are looked at.
            const Outline outline = onSheet.Moved({_scale, -float(_height) / _size.Y}, {0, float(_height)});
            // The bounds are in texels with Y turned upwards: in a drawing 100 high on 200 rows, a
            // Y of 10 became 180.
            const Rect bounds = outline.GetBounds();
            const auto column = [&](float place) { return int(std::clamp(place, 0.0f, float(_width))); };
            // Limiting to the rows of this band leaves a shape outside it with a height of 0, and
            // it is skipped. Clamping comes before the conversion, as a float too large for an int
            // has no defined result.
            const auto row = [&](float place) { return int(std::clamp(place, float(_firstRow), float(_endRow))); };
            Patch patch{column(bounds.Min.X - reach), row(bounds.Min.Y - reach), 0, 0, bounds, {}};
            patch.width = column(bounds.Max().X + reach + 1) - patch.left;
            patch.height = row(bounds.Max().Y + reach + 1) - patch.bottom;
            if (patch.width == 0 || patch.height == 0) continue;
            const Outline inPatch = outline.Moved({1, 1}, {-float(patch.left), -float(patch.bottom)});
            patch.distances = shape.Fill.IsEmpty() ? inPatch.GetDistancesToLines(patch.width, patch.height, reach)
                                                   : inPatch.GetDistancesToArea(patch.width, patch.height, reach);

            // Half covered on the edge itself, and for a sharp shape full or empty half a texel to
            // either side. A blurred one eases in and out: with a softness of 4, a texel 1 outside
            // has a share of 0.25 and a coverage of about 0.16.
            const auto cover = [&](float outside) {
                const float share = std::clamp(0.5f - outside / softness, 0.0f, 1.0f);
                return softness > 1 ? share * share * (3 - 2 * share) : share;
            };
            Blend(patch, shape.Fill, shape.Mode, shape.Mode == PaintMode::Over,
                  [&](float distance) { return cover(distance - grow); });
            // The stroke is centred on the grown edge and comes after the fill, so its inner half
            // covers it.
            Blend(patch, shape.Stroke, shape.Mode, false,
                  [&](float distance) { return cover(std::abs(distance - grow) - stroke); });
        }
    }

    void Blend(const Patch& patch, const Gradient& paint, PaintMode mode, bool isKept, auto coverageAt) {
        if (paint.IsEmpty()) return;
        const Vector2 perSize{1 / std::max(patch.bounds.Size.X, 1.0f), 1 / std::max(patch.bounds.Size.Y, 1.0f)};
        const bool isPlain = paint.Colors.size() == 1;
        const float* distance = patch.distances.data();
        for (int y = patch.bottom; y < patch.bottom + patch.height; ++y) {
            for (int x = patch.left; x < patch.left + patch.width; ++x) {
                float coverage = coverageAt(*distance++);
                if (coverage == 0) continue;
                const size_t index = GetIndex(x, y);
                // The maximum keeps overlapping copies from adding up to more than full coverage.
                if (isKept) _lastFill[index] = std::max(_lastFill[index], coverage);
                if (mode == PaintMode::Inside) coverage *= _lastFill[index];
                // Gradients run from 0 to 1 over the bounds of the shape, without its stroke or
                // growth. The limit of one texel keeps a level or upright line from dividing by 0.
                const Vector2 place = (Vector2(float(x) + 0.5f, float(y) + 0.5f) - patch.bounds.Min) * perSize;
                const Color color = isPlain ? paint.Colors[0] : paint.At(paint.GetProgress(place));
                // Mixing towards the opaque colour by its alpha yields multiplied colours: white
                // with alpha 0.5 on a clear texel gives 0.5 in all four channels. When erasing,
                // the alpha of the paint is its strength.
                const Color goal = mode == PaintMode::Erase ? Color::Clear : color.WithAlpha(1);
                _colors[index] = Color::Mix(_colors[index], goal, color.A * coverage);
            }
        }
    }

    size_t GetIndex(int x, int y) const { return static_cast<size_t>(y - _firstRow) * _width + x; }

    Vector2 _size;
    int _width, _height;  // of the whole picture
    int _firstRow, _endRow;
    float _scale;
    std::vector<Color> _colors;
    std::vector<float> _lastFill;
};

}  // namespace

Outline ArtShape::GetOutline() const {
    // Whatever is given adds up to one outline, and the turn goes around the middle of all of it.
    Outline outline = Outline::FromPath(Path);
    if (const auto& c = Circle) outline.Add(Outline::FromEllipse({(*c)[0], (*c)[1]}, {(*c)[2], (*c)[2]}));
    if (const auto& e = Ellipse) outline.Add(Outline::FromEllipse({(*e)[0], (*e)[1]}, {(*e)[2], (*e)[3]}));
    if (const auto& b = Box) outline.Add(Outline::FromBox({{(*b)[0], (*b)[1]}, {(*b)[2], (*b)[3]}}, (*b)[4]));
    return Turn == 0 ? outline : outline.Moved(TurnAround(outline.GetBounds().Center(), Turn));
}

VectorArt VectorArt::Read(std::string_view json, std::string_view source, const Finder& find) {
    JsonMistakes mistakes;
    auto art = ReadJson<VectorArt>(json, source);
    if (art.Size.X <= 0 || art.Size.Y <= 0) mistakes.Found.push_back({"size", "it must be above 0"});
    for (size_t i = 0; i < art.Shapes.size(); ++i) {
        mistakes.ReadWithin(Format("shapes[{0}]", i), [&, &shape = art.Shapes[i]] {
            if (!shape.Use.empty()) {
                shape.Used = find ? find(shape.Use) : nullptr;
                if (!shape.Used) throw std::runtime_error("there is no drawing " + shape.Use);
                if (shape.At && (*shape.At)[2] == 0) throw std::runtime_error("its width must not be 0");
                return;
            }
            // Building the outline here brings mistakes in the path data to light on reading, not
            // on painting.
            const Outline outline = shape.GetOutline();
            if (outline.IsEmpty()) throw std::runtime_error("a path, circle, ellipse or box is needed");
            const Rect bounds = outline.GetBounds();
            // Written as a negation so that a NaN, which fails every comparison, is turned away
            // too.
            if (!(bounds.Min.Length() + bounds.Size.Length() < farthest))
                throw std::runtime_error("it reaches too far");
            if (shape.Fill.IsEmpty() && shape.Stroke.IsEmpty()) throw std::runtime_error("a fill or stroke is needed");
        });
    }
    if (mistakes.Found.empty()) return art;
    throw JsonError(Format("{0}: {1}: {2}", source, mistakes.Found[0].path, mistakes.Found[0].problem));
}

Texels VectorArt::Paint(int width, int height) const { return PaintRows(width, height, 0, height); }

Texels VectorArt::PaintRows(int width, int height, int first, int count) const {
    // Shades and lights depend on what lies a little above and below.
    const int margin = int(std::ceil(GetDeepestShade(*this) * float(width) / Size.X)) + 1;
    Sheet sheet(Size, width, height, std::max(first - margin, 0), std::min(first + count + margin, height));
    sheet.Paint(*this, {});
    return sheet.GetRows(first, count);
}

}  // namespace Vantrell
