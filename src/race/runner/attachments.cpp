#include "race/runner/attachments.h"

#include "foundation/log.h"
#include "platform/objects/asset.h"
#include "platform/particles/particle_system.h"
#include "ui/avatars/builder/animal_mesh.h"
#include "ui/avatars/render/mesh_snapshot.h"

namespace Vantrell::Game {

SceneObject* Attachments::GetAttachment(int powerupId) {
    constexpr int fallback = -1;
    for (const int id : {powerupId, fallback}) {
        if (const SceneObject* pattern = FindTemplate(Format("Race/Attachments/{0}", id))) return pattern->Clone();
    }
    return nullptr;
}

void Attachments::Attach(SceneObject& item, SceneObject* target, MeshSnapshot* outline) {
    if (!target) return Core::Log::Loggers::Game.Error("Attachment invalid transform for attach");
    item.SetParent(target, KeepPlace::InParent);
    item.GetTransform().SetLocalPosition({});
    item.GetTransform().SetLocalRotation({});
    if (!outline) return;
    for (Renderer* renderer : item.GetComponentsInChildren<Renderer>(Inactive::Include)) {
        if (renderer->GetComponent<ExcludeFromOutline>() || renderer->GetComponent<ParticleSystem>()) continue;
        std::erase(outline->ToOutline, renderer);
        outline->ToOutline.emplace_back(renderer);
    }
}

void Attachments::Remove(SceneObject& item, SceneObject* target, MeshSnapshot* outline) {
    for (Renderer* renderer : item.GetComponentsInChildren<Renderer>(Inactive::Include)) {
        if (outline && std::erase(outline->ToOutline, renderer) > 0) renderer->IsHiddenFromCameras = false;
    }
    item.SetParent(target, KeepPlace::InParent);
}

}  // namespace Vantrell::Game
