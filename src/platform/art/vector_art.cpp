#include "platform/art/vector_art.h"

#include <algorithm>

#include "foundation/format.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

namespace {

Matrix TurnAround(Vector2 center, float degrees) {
    return Matrix::FromPlace(center, Quaternion::FromEuler({0, 0, degrees}), {1, 1, 1}) *
           Matrix::FromPlace(-center, {}, {1, 1, 1});
}

// The shape with its repetitions and mirror images, on the sheet.
std::vector<Outline> GetCopies(const ArtShape& shape, Vector2 sheet) {
    const Outline outline = shape.GetOutline();
    std::vector<Outline> copies;
    for (int i = 0; i < shape.Repeats; ++i) {
        copies.push_back(outline.Moved(TurnAround(sheet * 0.5f, 360.0f * float(i) / float(shape.Repeats))));
        if (shape.IsMirrored) copies.push_back(copies.back().Moved({-1, 1}, {sheet.X, 0}));
    }
    return copies;
}

// Colours are multiplied by their alpha here; rows begin at the bottom.
class Sheet {
public:
    Sheet(Vector2 size, int width, int height)
        : _size(size),
          _width(width),
          _height(height),
          _scale(float(width) / size.X),
          _colors(static_cast<size_t>(width) * height),
          _lastFill(_colors.size()) {}

    void Paint(const ArtShape& shape) {
        if (shape.Mode == PaintMode::Over && !shape.Fill.IsEmpty()) std::fill(_lastFill.begin(), _lastFill.end(), 0.0f);
        for (const Outline& onSheet : GetCopies(shape, _size)) {
            const float stroke = shape.Stroke.IsEmpty() ? 0 : shape.Width * _scale / 2;
            const float grow = shape.Grow * _scale, softness = std::max(shape.Blur * _scale * 2, 1.0f);
            const float reach = stroke + std::abs(grow) + softness;

            // Only the texels near the shape are looked at.
            const Outline outline = onSheet.Moved({_scale, -float(_height) / _size.Y}, {0, float(_height)});
            const Rect bounds = outline.GetBounds();
            const auto within = [](float place, int end) { return int(std::clamp(place, 0.0f, float(end))); };
            Patch patch{within(bounds.Min.X - reach, _width), within(bounds.Min.Y - reach, _height), 0, 0, bounds, {}};
            patch.width = within(bounds.Max().X + reach + 1, _width) - patch.left;
            patch.height = within(bounds.Max().Y + reach + 1, _height) - patch.bottom;
            const Outline inPatch = outline.Moved({1, 1}, {-float(patch.left), -float(patch.bottom)});
            patch.distances = shape.Fill.IsEmpty() ? inPatch.GetDistancesToLines(patch.width, patch.height, reach)
                                                   : inPatch.GetDistancesToArea(patch.width, patch.height, reach);

            const auto cover = [&](float outside) {
                const float share = std::clamp(0.5f - outside / softness, 0.0f, 1.0f);
                return softness > 1 ? share * share * (3 - 2 * share) : share;
            };
            Blend(patch, shape.Fill, shape.Mode, shape.Mode == PaintMode::Over,
                  [&](float distance) { return cover(distance - grow); });
            Blend(patch, shape.Stroke, shape.Mode, false,
                  [&](float distance) { return cover(std::abs(distance - grow) - stroke); });
        }
    }

    Texels GetTexels() const {
        Texels texels{_width, _height, std::vector<Rgba>(_colors.size())};
        std::transform(_colors.begin(), _colors.end(), texels.Colors.begin(), ToRgba);
        return texels;
    }

private:
    struct Patch {
        int left, bottom, width, height;
        Rect bounds;  // of the shape
        std::vector<float> distances;
    };

    void Blend(const Patch& patch, const Gradient& paint, PaintMode mode, bool isKept, auto coverageAt) {
        if (paint.IsEmpty()) return;
        const Vector2 perSize{1 / std::max(patch.bounds.Size.X, 1.0f), 1 / std::max(patch.bounds.Size.Y, 1.0f)};
        const bool isPlain = paint.Colors.size() == 1;
        const float* distance = patch.distances.data();
        for (int y = patch.bottom; y < patch.bottom + patch.height; ++y) {
            for (int x = patch.left; x < patch.left + patch.width; ++x) {
                float coverage = coverageAt(*distance++);
                if (coverage == 0) continue;
                const size_t index = static_cast<size_t>(y) * _width + x;
                if (isKept) _lastFill[index] = std::max(_lastFill[index], coverage);
                if (mode == PaintMode::Inside) coverage *= _lastFill[index];
                const Vector2 place = (Vector2(float(x) + 0.5f, float(y) + 0.5f) - patch.bounds.Min) * perSize;
                const Color color = isPlain ? paint.Colors[0] : paint.At(paint.GetProgress(place));
                const Color goal = mode == PaintMode::Erase ? Color::Clear : color.WithAlpha(1);
                _colors[index] = Color::Mix(_colors[index], goal, color.A * coverage);
            }
        }
    }

    Vector2 _size;
    int _width, _height;
    float _scale;
    std::vector<Color> _colors;
    std::vector<float> _lastFill;
};

}  // namespace

Outline ArtShape::GetOutline() const {
    Outline outline = Outline::FromPath(Path);
    if (const auto& c = Circle) outline.Add(Outline::FromEllipse({(*c)[0], (*c)[1]}, {(*c)[2], (*c)[2]}));
    if (const auto& e = Ellipse) outline.Add(Outline::FromEllipse({(*e)[0], (*e)[1]}, {(*e)[2], (*e)[3]}));
    if (const auto& b = Box) outline.Add(Outline::FromBox({{(*b)[0], (*b)[1]}, {(*b)[2], (*b)[3]}}, (*b)[4]));
    return Turn == 0 ? outline : outline.Moved(TurnAround(outline.GetBounds().Center(), Turn));
}

VectorArt VectorArt::Read(std::string_view json, std::string_view source) {
    JsonMistakes mistakes;
    const auto art = ReadJson<VectorArt>(json, source);
    if (art.Size.X <= 0 || art.Size.Y <= 0) mistakes.Found.push_back({"size", "it must be above 0"});
    for (size_t i = 0; i < art.Shapes.size(); ++i) {
        mistakes.ReadWithin(Format("shapes[{0}]", i), [&, &shape = art.Shapes[i]] {
            if (shape.GetOutline().IsEmpty()) throw std::runtime_error("a path, circle, ellipse or box is needed");
            if (shape.Fill.IsEmpty() && shape.Stroke.IsEmpty()) throw std::runtime_error("a fill or stroke is needed");
        });
    }
    if (mistakes.Found.empty()) return art;
    throw JsonError(Format("{0}: {1}: {2}", source, mistakes.Found[0].path, mistakes.Found[0].problem));
}

Texels VectorArt::Paint(int width, int height) const {
    Sheet sheet(Size, width, height);
    for (ArtShape behind : Shapes) {
        if (Rim.Width <= 0 || behind.Mode != PaintMode::Over || behind.Blur > 0) continue;
        if (behind.Fill.IsEmpty()) {
            behind.Stroke = Rim.Color;
            behind.Width += 2 * Rim.Width;
        } else {
            behind.Grow += Rim.Width + (behind.Stroke.IsEmpty() ? 0 : behind.Width / 2);
            behind.Fill = Rim.Color;
            behind.Stroke = {};
        }
        sheet.Paint(behind);
    }
    for (const ArtShape& shape : Shapes) sheet.Paint(shape);
    return sheet.GetTexels();
}

}  // namespace Vantrell
