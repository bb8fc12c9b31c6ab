/*
 * Keeps the canvases in the order of their instance ids and sorts the graphics below them into
 * layers. An addition, a removal or a noted change raises a flag, and the sorting waits until
 * UpdateLayers finds that flag or a new hierarchy version. It then empties the layers and walks
 * down from each root canvas with Gather. GetLayersInOrder brings the layers up to date first, so
 * FindAt, which asks it, tests touches against the present hierarchy.
 */
#include "platform/canvas/canvases.h"

#include <algorithm>

#include "platform/canvas/canvas.h"
#include "platform/canvas/canvas_group.h"
#include "platform/canvas/canvas_layer.h"
#include "platform/canvas/clip.h"
#include "platform/canvas/graphic.h"
#include "platform/frame/world.h"

namespace Vantrell {

// Before touches are tested, and before layouts read the sizes.
const FrameSystemType<Canvases> Canvases::Type({FrameStage::Input, FrameStage::Layout}, -100);

void Canvases::Add(Canvas& canvas) {
    // Of two with the same order the newer one lies on top, however often either was switched off.
    const auto newer = std::find_if(_canvases.begin(), _canvases.end(), [&](const Canvas* other) {
        return other->GetInstanceId() > canvas.GetInstanceId();
    });
    Drawing& drawing = Current<World>().Get<Drawing>();
    // The new layer and those behind it in the list are registered anew, so that Drawing gets them
    // in the order of the ids. With 3, 7 and 9 present, adding 5 registers 5, 7 and 9 after 3.
    for (auto moved = _canvases.insert(newer, &canvas); moved != _canvases.end(); ++moved) {
        drawing.Remove(*(*moved)->_layer);
        drawing.Add(*(*moved)->_layer);
    }
    _hasChanged = true;
}

void Canvases::Remove(Canvas& canvas) {
    std::erase(_canvases, &canvas);
    Current<World>().Get<Drawing>().Remove(*canvas._layer);
    _hasChanged = true;
}

void Canvases::NoteChange() { Current<World>().Get<Canvases>()._hasChanged = true; }

void Canvases::Run(FrameStage) {
    // Whoever hears of a new size may open or close canvases.
    for (Canvas* canvas : std::vector(_canvases)) {
        // An earlier canvas in the copied list may have led to this one being switched off.
        if (canvas->IsWorking()) canvas->FitToScreen();
    }
}

void Canvases::UpdateLayers() {
    if (!_hasChanged && _hierarchyVersion == SceneObject::GetHierarchyVersion()) return;
    _hasChanged = false;
    _hierarchyVersion = SceneObject::GetHierarchyVersion();
    // Empties all layers before the first walk, since the walk from a root also fills the layers
    // of canvases nested below it.
    for (Canvas* canvas : _canvases) canvas->_layer->Clear();
    for (Canvas* canvas : _canvases) {
        if (canvas->IsRoot()) Gather(*canvas->GetObject(), nullptr, -1, -1);
    }
}

// Goes depth first, an object before its children. Group and clip are what this layer's own Add
// returned, so they can't be carried into another layer; -1 stands for none.
void Canvases::Gather(const SceneObject& object, CanvasLayer* layer, int group, int clip) {
    if (const Canvas* canvas = object.GetComponent<Canvas>()) {
        if (!canvas->IsWorking()) return;
        if (!layer || canvas->_overridesSorting) {
            // What is lifted out of the order leaves the clips behind, but still fades with the groups around it.
            layer = canvas->_layer.get();
            group = layer->AddGroupsAround(object);
            clip = -1;
        }
    }
    // Comes before the graphic, so that a group also holds for the look of its own object.
    if (const auto* own = object.GetComponent<CanvasGroup>(); own && own->IsWorking()) group = layer->Add(*own, group);
    if (auto* graphic = object.GetComponent<Graphic>(); graphic && graphic->IsWorking())
        layer->Add(*graphic, group, clip);
    if (object.GetChildCount() == 0) return;
    // Comes after the object's own graphic, so that the clip holds for the children only.
    if (const auto* own = object.GetComponent<Clip>(); own && own->IsWorking()) clip = layer->Add(*own, clip);
    for (int i = 0; i < object.GetChildCount(); ++i) {
        if (object.GetChild(i)->IsActive()) Gather(*object.GetChild(i), layer, group, clip);
    }
}

std::vector<std::pair<CanvasLayer*, const Camera*>> Canvases::GetLayersInOrder() {
    UpdateLayers();
    const Drawing& drawing = Current<World>().Get<Drawing>();
    std::vector<const Camera*> cameras(drawing.GetCameras().begin(), drawing.GetCameras().end());
    std::stable_sort(cameras.begin(), cameras.end(), [](auto* a, auto* b) { return a->Depth < b->Depth; });
    // Null stands for canvases without a camera, which come last and so on top: depths 5 and 1
    // give 1, 5, null.
    cameras.push_back(nullptr);

    std::vector<std::pair<CanvasLayer*, const Camera*>> ordered;
    for (const Camera* camera : cameras) {
        if (camera && camera->Target) continue;
        std::vector<Drawable*> layers;
        for (const Canvas* canvas : _canvases) {
            if (canvas->GetCamera() == camera && canvas->_layer->IsSeenBy(camera))
                layers.push_back(canvas->_layer.get());
        }
        for (Drawable* layer : drawing.Sort(std::move(layers), camera)) {
            ordered.emplace_back(static_cast<CanvasLayer*>(layer), camera);
        }
    }
    return ordered;
}

std::vector<Graphic*> Canvases::FindAt(Vector2 screenPoint) {
    std::vector<Graphic*> found;
    for (const auto& [layer, camera] : GetLayersInOrder()) layer->FindHits(GetTouchRay(camera, screenPoint), found);
    // Hits were collected from the bottom layer up; now those of the topmost layer come first.
    std::reverse(found.begin(), found.end());
    return found;
}

}  // namespace Vantrell
