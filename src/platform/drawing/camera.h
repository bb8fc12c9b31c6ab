// Looks along its object's Z and paints what it sees to the screen or to a render target. Points of the viewport reach
// from (0, 0) below left to (1, 1), those of the screen are pixels; in both Z is the distance in front of the camera.
#pragma once

#include <span>

#include "foundation/event.h"
#include "platform/objects/component.h"

namespace Vantrell {

class Drawable;
class Material;
class RenderTarget;
struct View;

enum class ClearMode : uint8_t { Color, Depth, Nothing };  // Color clears the depth as well
constexpr auto DeclaredNames(ClearMode) {
    return std::array{std::pair{ClearMode::Color, "Color"}, std::pair{ClearMode::Depth, "Depth"},
                      std::pair{ClearMode::Nothing, "Nothing"}};
}

struct Ray {
    Vector3 Origin, Direction;

    Vector3 At(float distance) const { return Origin + Direction * distance; }
};

class Camera final : public Component {
public:
    static const ObjectType<Camera> Type;

    // The working one whose object has the tag "MainCamera"; null when there is none.
    static Camera* GetMain();

    bool IsOrthographic = true;
    float OrthographicSize = 5;  // half the height that it sees
    float FieldOfView = 60;      // degrees from top to bottom, in perspective
    float Near = 0.3f, Far = 1000;
    float Depth = 0;  // a higher one paints later
    ClearMode Clears = ClearMode::Color;
    Color Background = Color::Black;
    int LayerMask = -1;        // a bit for each layer that it sees
    Ref<RenderTarget> Target;  // none: the screen

    Event<> BeforeDraw, AfterDraw;

    Vector2 GetPixelSize() const;
    float GetAspect() const;
    Vector3 GetForward() const;
    float GetHeightAt(float distance) const;  // of what it sees there
    bool SeesLayer(int layer) const { return static_cast<uint32_t>(LayerMask) >> (layer & 31) & 1; }

    Vector3 WorldToViewport(Vector3 point) const;
    Vector3 ViewportToWorld(Vector3 point) const;
    Vector3 WorldToScreen(Vector3 point) const;
    Vector3 ScreenToWorld(Vector3 point) const;
    Ray ViewportToRay(Vector2 point) const;  // from the near plane
    Ray ScreenToRay(Vector2 point) const;

    // At once, also when the camera is disabled: all that it sees, or just these in this order.
    void Draw();
    void Draw(std::span<Drawable* const> drawables, const Material* replacement = nullptr) const;
    View GetView() const;

private:
    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace Vantrell
