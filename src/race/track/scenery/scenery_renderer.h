// The base of what is far larger than the screen: ground, distant land, crowds. It keeps no mesh of the whole, but
// composes in each frame just what the camera sees, in the plane of the race. Its sprites are painted once, at the
// start and for the size of the screen, so that neither the race nor a zoom has to wait for them.
#pragma once

#include <functional>
#include <map>
#include <span>

#include "platform/art/sprite.h"
#include "platform/renderers/renderer.h"

namespace Vantrell::Game {

// Sprites strewn along a line. Places, sizes and choices follow from the number of each cell, so they are the same in
// every frame and on every device.
struct Scatter {
    struct Item {
        const Sprite* Look;
        float X, Lift, Scale;
        bool IsFlipped;
    };

    std::vector<Ref<Sprite>> Sprites;
    float Spacing = 5;    // the width of a cell, which holds one sprite at most
    float Jitter = 0.8f;  // the share of the cell over which its place varies
    float Share = 1;      // of the cells that aren't empty
    Vector2 Scale{1, 1};  // the least and the most
    Vector2 Lift;         // of its foot above the line, likewise
    Color Haze;           // it is mixed with this colour, by its alpha
    int Seed = 0;

    // Those that may reach in between two places.
    void ForEach(float left, float right, const std::function<void(const Item&)>& visit) const;

    static constexpr auto Fields() {
        return FieldList(Field("sprites", &Scatter::Sprites), Field("spacing", &Scatter::Spacing),
                         Field("jitter", &Scatter::Jitter), Field("share", &Scatter::Share),
                         Field("scale", &Scatter::Scale), Field("lift", &Scatter::Lift), Field("haze", &Scatter::Haze),
                         Field("seed", &Scatter::Seed));
    }
};

// From 0 to 1, and always the same for the same numbers.
float SteadyChance(int cell, int salt);

class SceneryRenderer : public Renderer {
public:
    static const ObjectType<SceneryRenderer> Type;
    static constexpr float UnitsPerSpriteUnit = 0.01f;

    void Paint(Painter& painter) final;

protected:
    struct Corner {
        Vector2 Place;
        Color Tint = Color::White;
    };

    void OnStart() override;

    // Calls the Keep functions for all that Compose may ever use.
    virtual void KeepSprites() = 0;
    void Keep(const Sprite* sprite, float largestScale);
    void Keep(const Scatter& scatter);
    void KeepPattern(const Sprite* pattern);

    // Calls the Add functions, from back to front.
    virtual void Compose(Rect seen) = 0;
    float GetPixelSize() const { return _pixelSize; }
    void AddSolid(const std::array<Corner, 4>& quad);
    void AddPatterned(const std::array<Corner, 4>& quad);  // with the pattern that is kept
    void AddTranslucent(const std::array<Corner, 4>& quad);
    // The foot is the middle of its lower edge; the lean moves its top aside, as a share of its height.
    void AddSprite(const Scatter::Item& item, Vector2 foot, Color haze = {}, float lean = 0);
    // A sliced sprite along a line: its ends stand out a little, its middle is repeated, and the line runs below its
    // top slice. Up is where one unit of its height points.
    void AddRibbon(const Sprite& sprite, std::span<const Vector2> line, Vector2 up);

private:
    void OnCreate() final;
    void PaintSprites();
    void Add(std::span<const Vertex> quad, Material* material, Brush brush, const std::shared_ptr<Surface>& surface);
    void AddColored(const std::array<Corner, 4>& quad, Material* material);
    void AddPicture(const Sprite& sprite, const std::array<Vector2, 4>& quad, float fromU, float toU, Color haze);
    void Flush();

    Ref<Material> _opaque;  // for what needs no blending, which costs less
    std::map<const Sprite*, SurfaceRegion> _regions;
    std::shared_ptr<Surface> _pattern;
    Vector2 _patternSize;
    int _paintedForWidth = 0;

    // While composing.
    Painter* _painter = nullptr;
    Rect _seen;
    float _pixelSize = 0;
    Mesh _mesh;
    DrawState _state;
};

}  // namespace Vantrell::Game
