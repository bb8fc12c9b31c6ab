/*
 * Turns lines of text into placed glyphs, and glyphs into fields of distances. Shape chooses a
 * face for each character, has raqm lay out the line and remembers the result; GetField takes one
 * of those glyphs, reads its outline through FreeType and asks GetDistances for its region. Both
 * share Faces, which opens the font files in their order and keeps the outlines. A glyph's Face is
 * the number of its file in that order, so the list must not change once glyphs exist.
 */
#include "platform/text/font.h"

#include <freetype/freetype.h>
#include <freetype/ftoutln.h>
#include <raqm.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>

#include "foundation/log.h"
#include "platform/art/outline.h"
#include "platform/art/texel_atlas.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

namespace {

constexpr size_t mostShapedLines = 4096;
constexpr int pixelsPerSize = 256;  // at which faces are measured; fine enough for any size
// FreeType counts in 64ths of a pixel, so the text's size is 256 * 64 = 16384 units, and an
// advance of 8192 becomes 0.5.
constexpr float perUnit = 1.0f / (pixelsPerSize * 64);
// Hinting would bend the outlines to the grid of this one size, though they serve all. Shaping and
// drawing use the same flags, so that advances fit the outlines.
constexpr int loadFlags = FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP;

// Marks and joiners must be shaped together with the character before them.
bool BelongsToPrevious(char32_t character) { return U_GET_GC_MASK(character) & (U_GC_M_MASK | U_GC_CF_MASK); }

// Ligatures would defy spacing, colours and the caret, so a non-joiner stands between Latin letters. Switching the
// font's feature off would be plainer, but raqm 0.7 loses memory for each line on which that is done.
struct LineWithoutLigatures {
    static constexpr uint32_t added = UINT32_MAX;

    // "fi" becomes f, non-joiner, i, with the places 0, added, 1. A combining accent has no Latin
    // script of its own, so nothing comes between it and its letter.
    explicit LineWithoutLigatures(std::u32string_view line) {
        const auto isLatin = [&](size_t i) { return u_getIntPropertyValue(line[i], UCHAR_SCRIPT) == USCRIPT_LATIN; };
        for (uint32_t i = 0; i < line.size(); ++i) {
            if (i > 0 && isLatin(i - 1) && isLatin(i)) {
                characters.push_back(U'\u200c');
                places.push_back(added);
            }
            characters.push_back(line[i]);
            places.push_back(i);
        }
    }

    std::vector<uint32_t> characters;
    std::vector<uint32_t> places;  // of each in the line
};

// A glyph that can't be loaded, or is no outline, gives an empty one, which GetField answers with
// no surface.
Outline ReadOutline(FT_Face face, uint32_t index) {
    Outline outline;
    if (FT_Load_Glyph(face, index, loadFlags) != 0 || face->glyph->format != FT_GLYPH_FORMAT_OUTLINE) return outline;
    using Point = const FT_Vector*;
    static constexpr auto at = [](Point point) { return Vector2(float(point->x), float(point->y)) * perUnit; };
    static constexpr auto of = [](void* user) { return static_cast<Outline*>(user); };
    // Each step returns 0 after its comma, since FreeType takes any other value for an error and
    // stops.
    static constexpr FT_Outline_Funcs steps{
        [](Point to, void* user) { return of(user)->MoveTo(at(to)), 0; },
        [](Point to, void* user) { return of(user)->LineTo(at(to)), 0; },
        [](Point control, Point to, void* user) { return of(user)->CurveTo(at(control), at(to)), 0; },
        [](Point first, Point second, Point to, void* user) {
            return of(user)->CurveTo(at(first), at(second), at(to)), 0;
        },
        0,
        0,
    };
    FT_Outline_Decompose(&face->glyph->outline, &steps, &outline);
    return outline;
}

}  // namespace

class Font::Faces {
public:
    // A glyph's outline on its grid of texels.
    struct Drawn {
        Outline outline;
        Rect texels;
        std::string key;
    };

    explicit Faces(const std::vector<FaceFile>& files) : _files(files) { FT_Init_FreeType(&_library); }
    ~Faces() { FT_Done_FreeType(_library); }  // closes the faces too
    Faces(const Faces&) = delete;

    // Null when the file can't be read.
    FT_Face Open(size_t number) {
        // Faces are opened one after another up to the wanted one, so that a face has the same
        // number here as its file in _files.
        while (_opened.size() <= number) {
            const std::string path = Format("{0}/{1}", VANTRELL_FONT_FOLDER, _files[_opened.size()].File);
            FT_Face face = nullptr;
            if (FT_New_Face(_library, path.c_str(), 0, &face) != 0 || FT_Set_Pixel_Sizes(face, 0, pixelsPerSize) != 0) {
                Core::Log::Loggers::Engine.Error("The font {0} can't be read", path);
                face = nullptr;
            }
            // A file that failed is kept as null: the later ones keep their numbers, and it is
            // neither tried nor logged again.
            _opened.push_back(face);
        }
        return _opened[number];
    }

    // The face must come from Open; for an unknown one the result is a number past the end.
    uint32_t GetNumber(FT_Face face) const {
        return uint32_t(std::find(_opened.begin(), _opened.end(), face) - _opened.begin());
    }

    // When none has the character, the first face shows its sign for that.
    FT_Face FindFor(char32_t character) {
        FT_Face first = nullptr;
        for (size_t i = 0; i < _files.size(); ++i) {
            const FT_Face face = Open(i);
            if (face && FT_Get_Char_Index(face, character) != 0) return face;
            if (!first) first = face;
        }
        return first;
    }

    const Drawn& GetDrawn(const Glyph& glyph, int64_t fontId) {
        // The face fills the upper 32 bits and the index the lower, so no two glyphs share an
        // entry.
        const auto [place, isNew] = _drawn.try_emplace(uint64_t{glyph.Face} << 32 | glyph.Index);
        if (!isNew) return place->second;
        const Outline outline = ReadOutline(Open(glyph.Face), glyph.Index);
        const Rect box = outline.GetBounds().Grown(GlyphField::Reach);
        constexpr float scale = GlyphField::TexelsPerSize;
        // Rounded up to whole texels so that nothing is cut off: a box 0.51 wide makes 28.56 and
        // gets 29. Min may stay a fraction, as the outline is moved by it.
        const Rect texels{box.Min * scale, {std::ceil(box.Size.X * scale), std::ceil(box.Size.Y * scale)}};
        // The font's id keeps apart glyphs of two fonts that have the same face number and index.
        return place->second = {outline.Moved({scale, scale}, -texels.Min), texels,
                                Format("{0}:{1}:{2}", fontId, glyph.Face, glyph.Index)};
    }

private:
    // Belongs to the Font, which declares it before its Faces and so destroys it after them.
    const std::vector<FaceFile>& _files;
    FT_Library _library = nullptr;
    std::vector<FT_Face> _opened;
    std::unordered_map<uint64_t, Drawn> _drawn;
};

const ObjectType<Font> Font::Type{
    "Font",
    Required("_faces", &Font::_files),
    Field<&Font::_lineHeight>(),
    Field<&Font::_capitalHeight>(),
};

Font::Font() = default;
Font::~Font() = default;

Font::Faces& Font::GetFaces() {
    if (!_faces) _faces = std::make_unique<Faces>(_files);
    return *_faces;
}

const std::vector<Glyph>& Font::Shape(std::u32string_view line, Direction direction) {
    // All lines are dropped at once, also the one returned last, so a caller must not hold on to a
    // result over another call.
    if (_shaped.size() >= mostShapedLines) _shaped.clear();
    // The direction is added to the key as one more character, since the same line is laid out
    // differently each way.
    const auto [known, isNew] = _shaped.try_emplace(std::u32string(line) + static_cast<char32_t>(direction));
    std::vector<Glyph>& glyphs = known->second;
    // The entry exists before the work is done, so a line that fails below stays empty and isn't
    // tried again until the list is cleared.
    if (!isNew || line.empty()) return glyphs;

    const std::unique_ptr<raqm_t, void (*)(raqm_t*)> shaper(raqm_create(), raqm_destroy);
    const auto [characters, places] = LineWithoutLigatures(line);
    raqm_set_text(shaper.get(), characters.data(), characters.size());
    raqm_set_par_direction(shaper.get(), direction == Direction::RightToLeft ? RAQM_DIRECTION_RTL : RAQM_DIRECTION_LTR);
    FT_Face face = nullptr;
    for (size_t i = 0; i < characters.size(); ++i) {
        const bool isInvisible = u_hasBinaryProperty(characters[i], UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
        // A mark stays with its letter's face if that face has it; otherwise a face is sought for
        // it alone. The added non-joiners need no glyph and stay too, so they don't break up a
        // word.
        const bool stays =
            face && BelongsToPrevious(characters[i]) && (isInvisible || FT_Get_Char_Index(face, characters[i]) != 0);
        if (!stays) face = GetFaces().FindFor(isInvisible ? U' ' : characters[i]);
        if (!face) return glyphs;
        raqm_set_freetype_face_range(shaper.get(), face, i, 1);
    }
    raqm_set_freetype_load_flags(shaper.get(), loadFlags);
    if (!raqm_layout(shaper.get())) return glyphs;
    size_t count = 0;
    const raqm_glyph_t* shaped = raqm_get_glyphs(shaper.get(), &count);
    for (const raqm_glyph_t& glyph : std::span(shaped, count)) {
        // The cluster counts in the lengthened text, and places leads back to the line: the i of
        // "fi" has cluster 2 and place 1. Glyphs of added non-joiners are left out.
        const uint32_t place = places[glyph.cluster];
        if (place == LineWithoutLigatures::added) continue;
        const uint32_t number = GetFaces().GetNumber(glyph.ftface);
        // What was made bolder needs more room, except in scripts whose letters join.
        const bool joins = u_getIntPropertyValue(line[place], UCHAR_JOINING_TYPE) != U_JT_NON_JOINING;
        // An advance of 0.5 in a face of weight 0.015 becomes 0.515. A mark without an advance
        // gets none, or it would push the next letter away.
        const float room = joins || glyph.x_advance == 0 ? 0 : _files[number].Weight;
        glyphs.push_back({number, glyph.index, place, float(glyph.x_advance) * perUnit + room,
                          Vector2(float(glyph.x_offset), float(glyph.y_offset)) * perUnit});
    }
    return glyphs;
}

GlyphField Font::GetField(const Glyph& glyph) {
    const Faces::Drawn& drawn = GetFaces().GetDrawn(glyph, GetInstanceId());
    if (drawn.outline.IsEmpty()) return {};
    // The reach in texels: 0.25 of the size times 56 is 14.
    constexpr float reach = GlyphField::Reach * GlyphField::TexelsPerSize;
    const int width = int(drawn.texels.Size.X), height = int(drawn.texels.Size.Y);
    const SurfaceRegion region = GetDistances(drawn.key, drawn.outline, width, height, reach);
    constexpr float perTexel = 1 / GlyphField::TexelsPerSize;
    // The weight isn't part of the distances; whoever draws the glyph has to apply it.
    return {region, {drawn.texels.Min * perTexel, drawn.texels.Size * perTexel}, _files[glyph.Face].Weight};
}

}  // namespace Vantrell
