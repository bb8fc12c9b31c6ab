// The sheet on which the graphics below its object are drawn, parents before children and siblings in their order.
// The outermost canvas sizes its object to the screen, in units of the reference size. An inner canvas can hide its
// part by being disabled, and can lift it out of the order with a sorting order of its own.
#pragma once

#include <memory>
#include <optional>

#include "platform/drawing/camera.h"
#include "platform/objects/component.h"

namespace Vantrell {

class CanvasLayer;
class Graphic;

enum class CanvasMode : uint8_t {
    Overlay,  // over all cameras; the world of its objects is the screen in pixels
    Camera,   // fills the view of a camera, sorted among what else that one sees; like Overlay while there is none
    World,    // stands where its object stands
};
constexpr auto DeclaredNames(CanvasMode) {
    return std::array{std::pair{CanvasMode::Overlay, "Overlay"}, std::pair{CanvasMode::Camera, "Camera"},
                      std::pair{CanvasMode::World, "World"}};
}

// What of the reference size is kept on a screen of other proportions.
enum class CanvasScaling : uint8_t { Whole, Width, Height, Pixels };  // Pixels: nothing, a unit is a pixel
constexpr auto DeclaredNames(CanvasScaling) {
    using enum CanvasScaling;
    return std::array{std::pair{Whole, "Whole"}, std::pair{Width, "Width"}, std::pair{Height, "Height"},
                      std::pair{Pixels, "Pixels"}};
}

class Canvas final : public Component {
public:
    static const ObjectType<Canvas> Type;
    Canvas();
    ~Canvas() override;

    // The outermost one on or above the object; null when there is none.
    static Canvas* FindRoot(const SceneObject* object);
    const Canvas& GetRoot() const { return *FindRoot(GetObject()); }
    bool IsRoot() const { return &GetRoot() == this; }

    // An inner canvas that doesn't override the sorting tells that of the canvas around it.
    int GetSortingOrder() const { return GetSorter()._sortingOrder; }
    int GetSortingLayer() const { return GetSorter()._sortingLayer; }
    bool OverridesSorting() const { return _overridesSorting; }
    void SetSortingOrder(int order) { _sortingOrder = order; }
    void SetSortingLayer(int layer) { _sortingLayer = layer; }
    void SetOverridesSorting(bool overrides);

    // These are the outermost canvas's.
    CanvasMode GetMode() const { return GetRoot()._mode; }
    Camera* GetCamera() const;  // null over the screen; in the world the main one unless another was set
    Vector2 GetReferenceSize() const { return GetRoot()._referenceSize; }
    float GetScaleFactor() const;  // pixels for each unit
    void SetMode(CanvasMode mode);
    void SetCamera(Camera* camera);
    void SetScaling(CanvasScaling scaling, Vector2 referenceSize);

private:
    friend class Canvases;
    void OnCreate() override { FitToScreen(); }
    void OnEnable() override;
    void OnDisable() override;
    void FitToScreen();
    const Canvas& GetSorter() const;

    CanvasMode _mode = CanvasMode::Overlay;
    Ref<Camera> _camera;
    float _planeDistance = 100;  // in front of the camera
    CanvasScaling _scaling = CanvasScaling::Whole;
    Vector2 _referenceSize{1920, 1080};
    int _sortingLayer = 0;
    int _sortingOrder = 0;
    bool _overridesSorting = false;
    std::unique_ptr<CanvasLayer> _layer;  // while it works
    struct {
        int64_t version = 0;
        Matrix place;
    } _fitted;
};

// Between the screen's pixels and the coordinates of an object in a canvas. There is no local point where the object
// is seen edge-on or has no size.
std::optional<Vector2> ScreenToLocal(const Transform& transform, Vector2 screenPoint);
Vector2 LocalToScreen(const Transform& transform, Vector2 localPoint = {});
// Upright, around its rectangle or a part of it.
Rect GetScreenRect(const Transform& transform);
Rect GetScreenRect(const Transform& transform, Rect rect);

// The graphics that take a touch at this pixel, the topmost first.
std::vector<Graphic*> FindGraphicsAt(Vector2 screenPoint);
// All that are painted on the screen, however faint, the lowest first.
std::vector<Graphic*> GetGraphicsInOrder();

}  // namespace Vantrell
