// The look of an object outside the canvases. Every camera that sees the object's layer paints it; drawing.h tells in
// which order. Renderers with the same material and without overrides are drawn together.
#pragma once

#include "platform/drawing/drawing.h"
#include "platform/drawing/material.h"
#include "platform/objects/component.h"

namespace Vantrell {

class Renderer : public Component, public Drawable {
public:
    static const ObjectType<Renderer> Type;

    int SortingLayer = 0;
    int SortingOrder = 0;
    bool IsHiddenFromCameras = false;  // while somebody draws it into a picture of their own
    MaterialValues Overrides;          // hold over the material's values, for this renderer alone

    Vantrell::Masking Masking = Masking::None;  // sprite_mask.h

    Material* GetMaterial() const { return _material; }  // shared with all who use it; may be none
    void SetMaterial(Material* material) { _material = material; }
    // Changes over to a copy of its own, unless it has one. Without a material it begins with "Sprites/Default".
    Material& GetOwnMaterial();

    bool IsSeenBy(const Camera* camera) const override;
    DrawOrder GetDrawOrder() const override;
    Vector3 GetWorldPosition() const override { return GetTransform().GetPosition(); }

protected:
    DrawState GetDrawState() const {
        return {.Material = _material, .Overrides = Overrides.IsEmpty() ? nullptr : &Overrides, .Masking = Masking};
    }
    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<Material> _material;
    std::unique_ptr<Material> _ownMaterial;
};

}  // namespace Vantrell
