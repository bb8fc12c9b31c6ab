/*
 * Loads sprites from drawings or PNG files and hands out their texels in the size that the screen
 * asks for. A drawing is read together with those that it uses and is painted anew for each step
 * of size, through the colour atlas, which does that work later; a PNG goes into the atlas as it
 * is. Alpha is looked up in texels kept by the sprite itself, apart from the atlas. The last
 * function reads the drawings just to collect what is wrong in them.
 */
#include "platform/art/sprite.h"

#include <algorithm>
#include <map>

#include "foundation/json/document.h"
#include "foundation/log.h"
#include "foundation/services/data_files.h"
#include "platform/art/texel_atlas.h"
#include "platform/art/vector_art.h"
#include "platform/objects/object_fields.h"
#include "platform/scenes/data_reader.h"
#include "platform/scenes/style_values.h"
#include "platform/window/picture.h"

namespace Vantrell {

namespace {

constexpr float mostTexels = 2048, fewestTexels = 16;

// Reads a drawing and those that it uses, each of them once.
class DrawingReader {
public:
    std::shared_ptr<const VectorArt> Read(const std::string& path) {
        if (const auto known = _drawings.find(path); known != _drawings.end()) {
            if (!known->second) throw std::runtime_error(path + " uses itself");
            return known->second;
        }
        const auto json = Current<DataFiles>().Read(path);
        if (!json) return nullptr;
        // The empty entry marks the drawing as being read, so that one which leads back to itself
        // ends in an exception and not in endless recursion. The reference outlasts the nested
        // reads, because a map doesn't move its entries when others are added.
        auto& drawing = _drawings[path];
        const auto find = [this](const std::string& name) { return Read(DataPath("sprites", name)); };
        return drawing = std::make_shared<VectorArt>(VectorArt::Read(FillInStyle(*json), path, find));
    }

private:
    std::map<std::string, std::shared_ptr<const VectorArt>> _drawings;  // null while it is being read
};

std::pair<int, int> CountTexels(Vector2 size, float perUnit) {
    // The sides are limited one by one, so a very thin picture still has one texel across.
    const auto count = [&](float units) { return int(std::clamp(std::round(units * perUnit), 1.0f, mostTexels)); };
    return {count(size.X), count(size.Y)};
}

std::unique_ptr<Asset> LoadAtlas(const std::string& name) {
    return Current<DataFiles>().List(DataPath("sprites", name, "")).empty() ? nullptr : std::make_unique<SpriteAtlas>();
}

}  // namespace

const ObjectType<Sprite> Sprite::Type{"Sprite", LoadedBy{&Sprite::Load}};
const ObjectType<SpriteAtlas> SpriteAtlas::Type{"SpriteAtlas", LoadedBy{&LoadAtlas}};

std::unique_ptr<Asset> Sprite::Load(const std::string& name) try {
    const std::string path = DataPath("sprites", name, "");
    auto sprite = std::make_unique<Sprite>();
    sprite->_art = DrawingReader().Read(path + ".json");
    if (sprite->_art) {
        sprite->_size = sprite->_art->Size;
        sprite->_slices = sprite->_art->Slices;
    } else if (const auto png = Current<DataFiles>().Read(path + ".png")) {
        sprite->_texels = Texels::FromPicture(Picture::FromPng(*png));
        sprite->_size = {float(sprite->_texels.Width), float(sprite->_texels.Height)};
    } else {
        return nullptr;
    }
    return sprite;
} catch (const std::runtime_error& error) {
    Core::Log::Loggers::Scene.Error("The sprite {0} can't be read: {1}", name, error.what());
    return nullptr;
}

float Sprite::GetAlphaAt(Vector2 place) const {
    if (!Rect{{0, 0}, {1, 1}}.Contains(place)) return 0;
    // A drawing is painted for this once, with 128 texels along its longer side: a size of 64 by
    // 32 gives 128 by 64. A PNG has its texels from Load.
    if (_texels.Colors.empty()) _texels = Paint(128 / std::max(_size.X, _size.Y));
    const int x = std::min(int(place.X * float(_texels.Width)), _texels.Width - 1);
    const int y = std::min(int(place.Y * float(_texels.Height)), _texels.Height - 1);
    return _texels.Colors[static_cast<size_t>(y) * _texels.Width + x][3] / 255.0f;
}

SurfaceRegion Sprite::GetRegion(float pixelsPerUnit) const {
    // Sizes go in steps of half an octave, so that a growing icon is painted a few times only. Small ones get more
    // texels than pixels, which keeps them crisp between two pixels as well.
    const float longest = std::max(_size.X, _size.Y);
    const float pixels = longest * pixelsPerUnit;
    const float wanted = std::clamp(pixels * (pixels < 256 ? 1.3f : 0.9f), fewestTexels, mostTexels);
    // Rounds up to the next step: 64 units at one pixel each want 83.2 texels, which is step 13,
    // or 2^6.5 = 90.5 texels, painted as 91. A PNG has one size and so stays at step 0.
    const int step = _art ? static_cast<int>(std::ceil(2 * std::log2(wanted))) : 0;
    const std::string key = std::to_string(GetInstanceId()) + ':' + std::to_string(step);
    if (!_art) return GetColorAtlas().Get(key, [&] { return _texels; });
    const std::pair<int, int> size = CountTexels(_size, std::exp2(float(step) / 2) / longest);
    // The order holds the drawing itself, as the sprite may be gone by the time the rows are
    // painted.
    return GetColorAtlas().GetLater(key, size.first, size.second, [size, art = _art](int first, int count) {
        return art->PaintRows(size.first, size.second, first, count);
    });
}

Texels Sprite::Paint(float texelsPerUnit) const {
    if (!_art) return _texels;
    const auto [width, height] = CountTexels(_size, texelsPerUnit);
    return _art->Paint(width, height);
}

Sprite* SpriteAtlas::GetSprite(std::string_view name) const {
    return FindAsset<Sprite>(Format("{0}/{1}", GetName(), name));
}

std::vector<std::string> FindSpriteMistakes() {
    std::vector<std::string> mistakes;
    for (const std::string& path : ListFilesBelow("sprites")) {
        if (!path.ends_with(".json")) continue;
        try {
            const std::string json = FillInStyle(Current<DataFiles>().Read(path).value_or(""));
            JsonMistakes unknown;
            // Each file gets a fresh reader, and is read as a drawing when its style values raise
            // no complaint.
            if (!FindUnknownStyleValues(Json::ParseDocument(json, path), unknown)) DrawingReader().Read(path);
            for (const auto& [field, problem] : unknown.Found)
                mistakes.push_back(Format("{0}: {1}: {2}", path, field, problem));
        } catch (const JsonError& error) {
            mistakes.push_back(error.what());
        }
    }
    return mistakes;
}

}  // namespace Vantrell
