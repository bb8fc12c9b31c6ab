// Models are never seen directly: they are drawn into a texture, which a canvas or a quad in the race then shows.
// This is the one place that draws them, for racers, portraits, icons and the animals of the menus.
#pragma once

#include <span>

#include "platform/drawing/render_target.h"
#include "platform/models/skinned_mesh_renderer.h"

namespace Vantrell::Game {

// An orthographic camera without an object.
struct Viewpoint {
    Vector3 Position;
    Quaternion Rotation;
    Vector2 Size{1, 1};  // of what it sees
    Vector3 Zoom{1, 1, 1};
    float Near = 0.1f, Far = 1000;

    Viewpoint& LookAlong(Vector3 direction);
    Matrix GetView() const;
    Matrix GetProjection() const;
    Matrix ToClipSpace() const { return GetProjection() * GetView(); }
};

using RendererList = std::span<Renderer* const>;

// Those that work, on the object and below it. From now on cameras leave them to whoever asked.
std::vector<Renderer*> TakeRenderersBelow(const SceneObject& root);

// The frame before this one wasn't drawn, as with a screenshot, so nothing may be put off until the next.
bool IsSingleFrame();

// Has their meshes made in the background, or else as fine as a picture of that height needs them. True once they can
// be drawn, and always in a single frame, where drawing waits for them.
bool PrepareMeshes(RendererList renderers, MeshDetail detail);
bool PrepareMeshes(RendererList renderers, const Matrix& toClipSpace, float height);

class ModelPicture {
public:
    static constexpr int SmoothSamples = 4;  // for a texture that is shown at its own size

    // The texture is another one afterwards, unless the size is the same. A size of 0 or less leaves none.
    void Resize(int width, int height, int samples = 1);
    void Release() { Resize(0, 0); }
    Vector2 GetSize() const;

    // By rising queue of all their materials. It waits for meshes that aren't made yet.
    void Draw(RendererList renderers, const Matrix& toClipSpace);

    RenderTarget* GetPlain() const { return _plain.get(); }
    RenderTarget* GetFinished() const { return _outlined ? _outlined.get() : _plain.get(); }
    std::unique_ptr<RenderTarget> TakePlain() { return std::move(_plain); }

    // A pass over the picture, to be set before its size. Animals need none: they bring their line of ink along.
    std::unique_ptr<Material> Outline;

private:
    void AddGlow(RendererList renderers, const Matrix& toClipSpace);

    std::unique_ptr<RenderTarget> _plain, _outlined, _glow, _blurredGlow;
};

// What draws a picture anew in each frame. It is asked once the layout is settled, and only where somebody looks.
class LivePicture {
public:
    virtual void DrawPicture() = 0;

protected:
    ~LivePicture() = default;
    static bool IsInSight(const SceneObject& look);  // on a canvas that works, and not faded out
    // Where frames come late, pictures take turns: each is to be drawn in every other frame. Ask once a frame.
    static bool IsItsTurn();
    void StartDrawing();
    void StopDrawing();
};

}  // namespace Vantrell::Game
