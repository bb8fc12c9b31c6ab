// All canvases that work. Keeps the outermost ones fitted to the screen, and sorts the graphics below them into layers
// whenever objects came, went or moved within the hierarchy.
#pragma once

#include <utility>
#include <vector>

#include "platform/frame/frame_system.h"
#include "platform/objects/geometry.h"

namespace Vantrell {

class Camera;
class Canvas;
class CanvasLayer;
class Graphic;
class SceneObject;

class Canvases final : public FrameSystem {
public:
    static const FrameSystemType<Canvases> Type;

    void Add(Canvas& canvas);
    void Remove(Canvas& canvas);
    // A graphic, group, clip or canvas began or ceased to work.
    static void NoteChange();

    void UpdateLayers();
    // Those on the screen from bottom to top, each with the camera that shows it, if any.
    std::vector<std::pair<CanvasLayer*, const Camera*>> GetLayersInOrder();
    std::vector<Graphic*> FindAt(Vector2 screenPoint);
    void Run(FrameStage stage) override;

private:
    void Gather(const SceneObject& object, CanvasLayer* layer, int group, int clip);

    std::vector<Canvas*> _canvases;
    bool _hasChanged = true;
    int64_t _hierarchyVersion = 0;
};

}  // namespace Vantrell
