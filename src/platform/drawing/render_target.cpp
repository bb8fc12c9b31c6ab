/*
 * Gives a texture a surface to draw into, and runs passes that fill a whole target with a
 * material. All painting goes to the GPU of the current world's Drawing; without one, clearing
 * does nothing and reading gives blank pixels of the right size.
 */
#include "platform/drawing/render_target.h"

#include <cassert>

#include "platform/art/mesh_builder.h"
#include "platform/drawing/drawing.h"
#include "platform/drawing/material.h"
#include "platform/frame/world.h"

namespace Vantrell {

namespace {

View ViewOf(const RenderTarget* target) {
    if (target) return {target->GetSurface().get(), target->GetWidth(), target->GetHeight(), {}, true};
    return {nullptr, Current<World>().Screen.Width, Current<World>().Screen.Height, {}, true};
}

}  // namespace

// Fills the surface that the base class has already made, with each side at least 1, so a size of
// 0 by 0 gives one pixel.
RenderTarget::RenderTarget(int width, int height, TargetOptions options) {
    *GetSurface() = {.Width = std::max(width, 1),
                     .Height = std::max(height, 1),
                     .HasDepth = options.hasDepth,
                     .Samples = options.samples};
    Clear();
}

void RenderTarget::Clear(Color color) {
    Gpu* gpu = Current<World>().Get<Drawing>().GetGpu();
    if (!gpu) return;
    gpu->Begin(ViewOf(this));
    gpu->Clear(color);
}

Picture RenderTarget::ReadPicture() const {
    if (Gpu* gpu = Current<World>().Get<Drawing>().GetGpu()) return gpu->Read(*GetSurface()).ToPicture();
    return {GetWidth(), GetHeight(), std::vector<Picture::Pixel>(static_cast<size_t>(GetWidth()) * GetHeight())};
}

// The quad from -1 to 1 covers the view, whose matrix moves nothing. Paint flushes before it
// returns, so the mesh and a temporary material need not live longer. The source must not be the
// target.
void DrawPass(const Texture& source, RenderTarget* target, const Material& material) {
    assert(&source != target);
    const Rect everything{{-1, -1}, {2, 2}};
    Mesh mesh;
    MeshBuilder(mesh, everything, 1).AddQuad(everything, {source.GetSurface()}, {}, Color::White);
    Current<World>().Get<Drawing>().Paint(ViewOf(target),
                                          [&](Painter& painter) { painter.Add(mesh, {}, {&material}); });
}

}  // namespace Vantrell
