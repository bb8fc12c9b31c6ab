// Beside a renderer of which something glows. The picture that it is drawn into gets a halo there (model_picture.h).
#pragma once

#include <functional>

#include "platform/models/skinned_mesh_renderer.h"

namespace Vantrell::Game {

class GlowPass final : public Component {
public:
    static const ObjectType<GlowPass> Type;

    void Setup(SkinnedMeshRenderer& renderer, std::shared_ptr<Material> glowMaterial);
    // Null while it doesn't glow, as with low quality.
    const Material* GetActiveMaterial() const;

    std::function<bool()> EnabledRequirement;  // may be empty

private:
    Ref<SkinnedMeshRenderer> _renderer;
    std::shared_ptr<Material> _material;
};

}  // namespace Vantrell::Game
