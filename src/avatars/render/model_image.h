// A look that shows the models below its object as if they stood in the canvas, at their own places and sizes. It is
// sorted, clipped and faded like any other look, and reaches as far beyond its rectangle as they do.
#pragma once

#include "avatars/render/model_picture.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/mirroring.h"

namespace Vantrell::Game {

class ModelImage final : public Graphic, private LivePicture {
public:
    static const ObjectType<ModelImage> Type;
    ModelImage() { SetTakesTouches(false); }

    // For models that were replaced. The old picture stays until theirs can be drawn.
    void FitAnew() { _fitsAnew = true; }

private:
    void OnEnable() override;
    void OnDisable() override;
    void Build(MeshBuilder& builder) override;
    void DrawPicture() override;

    void Cover(Rect needed, float texelsPerUnit);
    void SnapToPixels();
    void Clear();

    ModelPicture _picture;
    Rect _area{};  // that the picture shows
    float _texelsPerUnit = 0;
    bool _fitsAnew = true;
    bool _isMirrored = false;
};

}  // namespace Vantrell::Game
