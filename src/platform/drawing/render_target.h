// A texture that cameras and passes draw into. Whoever makes one owns it:
//   _portrait = std::make_unique<RenderTarget>(256, 256);
//   _camera->Target = _portrait.get();
//   _camera->Draw();
//   DrawPass(*_portrait, _outlined.get(), Material("Passes/Outline"));
// Without a window it stays empty.
#pragma once

#include "platform/drawing/texture.h"
#include "platform/window/picture.h"

namespace Vantrell {

class Material;

struct TargetOptions {
    bool hasDepth = true;
    int samples = 1;  // more of them smooth the edges of models
};

class RenderTarget final : public Texture {
public:
    RenderTarget(int width, int height, TargetOptions options = {});

    void Clear(Color color = Color::Clear);  // and the depth
    Picture ReadPicture() const;
};

// Covers the whole target, or else the screen, with the material, whose "_MainTex" is the source.
void DrawPass(const Texture& source, RenderTarget* target, const Material& material);

}  // namespace Vantrell
