/*
 * Enters a renderer in the world's Drawing while it is enabled, and tells which cameras see it and
 * where it comes in the order.
 */
#include "platform/renderers/renderer.h"

#include "platform/drawing/camera.h"
#include "platform/frame/world.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

const ObjectType<Renderer> Renderer::Type{
    "Renderer",
    Field<&Renderer::_material>(),
    Field("_sortingLayer", &Renderer::SortingLayer),
    Field("_sortingOrder", &Renderer::SortingOrder),
    Field("_masking", &Renderer::Masking),
    Operation<&Renderer::SetMaterial>(),
};

void Renderer::OnEnable() { Current<World>().Get<Drawing>().Add(*this); }
void Renderer::OnDisable() { Current<World>().Get<Drawing>().Remove(*this); }

Material& Renderer::GetOwnMaterial() {
    // The copy counts only while _material points to it. Once SetMaterial has put in another, the
    // next call copies that one and destroys the earlier copy, so references to it must not be
    // kept.
    if (!_material || _material != _ownMaterial.get()) {
        _ownMaterial = _material ? _material->Copy() : std::make_unique<Material>("Sprites/Default");
        _material = _ownMaterial.get();
    }
    return *_material;
}

bool Renderer::IsSeenBy(const Camera* camera) const {
    return camera && !IsHiddenFromCameras && camera->SeesLayer(GetObject()->Layer);
}

DrawOrder Renderer::GetDrawOrder() const {
    return {SortingLayer, SortingOrder, _material ? _material->GetQueue() : RenderQueue::Transparent};
}

}  // namespace Vantrell
