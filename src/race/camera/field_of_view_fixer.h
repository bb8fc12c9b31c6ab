// Works out the field of view with which its camera sees a fixed angle from left to right, on any shape of screen.
#pragma once

#include "platform/drawing/camera.h"

namespace Vantrell::Game {

class FieldOfViewFixer final : public Component {
public:
    static const ObjectType<FieldOfViewFixer> Type;

    static float FixedFieldOfView();  // degrees from top to bottom, as the last of them has found it
    void UpdateFov();

    float FixedHorizontalFov = 22;

private:
    void OnCreate() override { UpdateFov(); }
    void OnFrame() override { UpdateFov(); }  // the window may be resized at any time

    Ref<Camera> _camera;
};

}  // namespace Vantrell::Game
