// The picture of a frame. Each camera, by rising depth, paints what it sees; what lies over the screen comes last.
// Whatever can be seen is a Drawable. Without a window nothing is painted, and all else works the same.
#pragma once

#include <functional>
#include <span>

#include "platform/drawing/lines_in_time.h"
#include "platform/frame/frame_system.h"
#include "platform/gpu/gpu.h"

namespace Vantrell {

class Camera;
class SceneObject;

// Of two things the one with the lower values is painted first; among equals the farther one, then the older one.
struct DrawOrder {
    int SortingLayer = 0;
    int SortingOrder = 0;
    int Queue = 0;
};

// Takes the triangles of one view.
class Painter {
public:
    const View& GetView() const { return _view; }
    Vector3 GetForward() const { return _forward; }  // where the view looks
    // How large a unit of the object is on the target, in steps that are coarse enough to keep meshes by them.
    float GetPixelsPerUnit(const Matrix& toWorld) const;
    bool MaySee(Rect rect, const Matrix& toWorld) const;  // false when it lies wholly beside the view

    // For small meshes: copied, so that neighbours can share a draw call.
    void Add(const Mesh& mesh, const Matrix& toWorld, const DrawState& state);
    // For batches that are kept.
    void Draw(Batch& batch, const Matrix& toWorld = {});

private:
    friend class Drawing;
    void Flush();

    Gpu* _gpu = nullptr;
    View _view;
    Vector3 _forward{0, 0, 1};
    const Material* _standard = nullptr;
    const Material* _replacement = nullptr;
    Batch _loose;
    int _drawCalls = 0;
};

class Drawable {
public:
    // Asked with no camera for what lies over the screen.
    virtual bool IsSeenBy(const Camera* camera) const = 0;
    virtual DrawOrder GetDrawOrder() const = 0;
    virtual Vector3 GetWorldPosition() const = 0;
    virtual void Paint(Painter& painter) = 0;

protected:
    ~Drawable() = default;
};

class Drawing final : public FrameSystem {
public:
    static const FrameSystemType<Drawing> Type;
    Drawing();
    ~Drawing() override;

    void Add(Drawable& drawable) { _drawables.push_back(&drawable); }
    void Remove(Drawable& drawable) { std::erase(_drawables, &drawable); }
    void Add(Camera& camera) { _cameras.push_back(&camera); }
    void Remove(Camera& camera) { std::erase(_cameras, &camera); }
    const std::vector<Camera*>& GetCameras() const { return _cameras; }

    // In the order in which the camera paints them.
    std::vector<Drawable*> Sort(std::vector<Drawable*> drawables, const Camera* camera) const;
    std::vector<Drawable*> FindSeenBy(const Camera* camera) const;

    // Null while there is no window.
    Gpu* GetGpu();
    // Opens a view for whoever paints by themselves.
    void Paint(const View& view, const std::function<void(Painter&)>& paint);
    // Clears as the camera says, and paints these in the order given.
    void Paint(const Camera& camera, std::span<Drawable* const> drawables, const Material* replacement = nullptr);

    // A window with more lines than these gets a smaller picture, stretched. For the low quality.
    int MostLines = INT32_MAX;
    // Likewise, as few as it takes to keep the frame rate where the processor paints. For races.
    bool KeepsPace = false;
    bool IsPaintedByProcessor = false;
    LinesInTime Pace;
    // In the last frame. Only what changed is painted; with none, there is no new picture to present.
    int GetPaintedPixels() const { return _paintedPixels; }
    void PaintAnew();  // all of the next frame

    // Goes through all the work of a picture, even without a window, and tells the number of its draw calls.
    int Rehearse();
    void Run(FrameStage stage) override;

private:
    void PaintFrame();

    std::vector<Drawable*> _drawables;
    std::vector<Camera*> _cameras;
    std::unique_ptr<Gpu> _gpu;
    std::unique_ptr<Material> _standard;
    Painter _painter;
    bool _isRehearsing = false;
    int _paintedPixels = 0;
    Vector2 _windowSize;
};

}  // namespace Vantrell
