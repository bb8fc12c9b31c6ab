// Letters of every script: a list of font files, of which the first one that has a character draws it.
//   {"asset": "Font", "_faces": [{"file": "truetype/quicksand/Quicksand-Bold.ttf", "weight": 0.015}, ...]}
// The files lie in the system's folder of fonts and are opened when they are first needed. All lengths are fractions
// of the text's size. A glyph is kept as distances to its edge, which serve every size, outline and shadow.
#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "foundation/json/fields.h"
#include "platform/gpu/surface.h"
#include "platform/objects/asset.h"

namespace Vantrell {

enum class Direction : uint8_t { LeftToRight, RightToLeft };

struct Glyph {
    uint32_t Face, Index;
    uint32_t Character;  // the first of those that it stands for
    float Advance;
    Vector2 Offset;
};

struct GlyphField {
    static constexpr float TexelsPerSize = 56;
    static constexpr float Reach = 14 / TexelsPerSize;  // how far beyond the edge distances are known

    SurfaceRegion Region;  // no surface: there is nothing to see
    Rect Box;              // of the region, seen from the pen
    float Weight;          // by which the edge is to be moved outwards
};

class Font final : public Asset {
public:
    static const ObjectType<Font> Type;
    Font();
    ~Font() override;

    static Font* GetStandard() { return FindAsset<Font>("Text/Font"); }

    float GetLineHeight() const { return _lineHeight; }
    float GetCapitalHeight() const { return _capitalHeight; }

    // One line, from left to right as it is seen. Good until the next call.
    const std::vector<Glyph>& Shape(std::u32string_view line, Direction direction);
    GlyphField GetField(const Glyph& glyph);

private:
    struct FaceFile {
        std::string File;
        float Weight = 0;  // makes it bolder, so that the faces match
        static constexpr auto Fields() {
            return FieldList(Field("file", &FaceFile::File), Field("weight", &FaceFile::Weight));
        }
    };
    class Faces;
    Faces& GetFaces();

    std::vector<FaceFile> _files;
    float _lineHeight = 1.2f;
    float _capitalHeight = 0.7f;
    std::unique_ptr<Faces> _faces;
    std::unordered_map<std::u32string, std::vector<Glyph>> _shaped;
};

}  // namespace Vantrell
