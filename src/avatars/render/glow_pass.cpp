/*
 * Keeps a renderer together with its glow material, and hands that out only while the renderer
 * works, the quality setting allows it and the requirement agrees.
 */
#include "avatars/render/glow_pass.h"

#include "model/account/device_settings.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<GlowPass> GlowPass::Type{"GlowPass"};

void GlowPass::Setup(SkinnedMeshRenderer& renderer, std::shared_ptr<Material> glowMaterial) {
    _renderer = &renderer;
    _material = std::move(glowMaterial);
}

const Material* GlowPass::GetActiveMaterial() const {
    // An empty requirement counts as met, and before Setup the answer is null.
    const bool glows = _renderer && _renderer->IsWorking() && Storage::DeviceSettings->PerformanceQuality() &&
                       (!EnabledRequirement || EnabledRequirement());
    return glows ? _material.get() : nullptr;
}

}  // namespace Vantrell::Game
