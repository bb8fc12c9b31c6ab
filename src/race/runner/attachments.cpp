/*
 * Creates the items that runners hold for their powerups, and hangs them on or takes them off a
 * target. While an item is attached, its renderers are listed in the outline's snapshot, if one is
 * given; Remove must get that same snapshot to strike them out again.
 */
#include "race/runner/attachments.h"

#include "avatars/builder/animal_mesh.h"
#include "avatars/render/mesh_snapshot.h"
#include "foundation/log.h"
#include "platform/objects/asset.h"
#include "platform/objects/object_fields.h"
#include "platform/particles/particle_system.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

SceneObject* Attachments::GetAttachment(int powerupId) {
    constexpr int fallback = -1;
    // The powerup's own template comes first, then the shared one, whose picture still shows the
    // powerup asked for. With neither, the result is null.
    for (const int id : {powerupId, fallback}) {
        const SceneObject* pattern = FindTemplate(Format("Race/Attachments/{0}", id));
        if (!pattern) continue;
        SceneObject* item = pattern->Clone();
        if (auto* picture = item->GetComponent<HeldPicture>()) picture->Show(powerupId);
        return item;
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
        // Erased before it is added, so attaching an item twice doesn't list a renderer twice.
        std::erase(outline->ToOutline, renderer);
        outline->ToOutline.emplace_back(renderer);
    }
}

void Attachments::Remove(SceneObject& item, SceneObject* target, MeshSnapshot* outline) {
    for (Renderer* renderer : item.GetComponentsInChildren<Renderer>(Inactive::Include)) {
        // Just renderers that were listed are made visible again; one hidden for another reason
        // stays hidden.
        if (outline && std::erase(outline->ToOutline, renderer) > 0) renderer->IsHiddenFromCameras = false;
    }
    item.SetParent(target, KeepPlace::InParent);
}

const ObjectType<HeldPicture> HeldPicture::Type{"HeldPicture", Required<&HeldPicture::_picture>()};

void HeldPicture::Show(int powerupId) {
    // Without an icon the template's own picture stays.
    if (Sprite* icon = QelmSpriteMapper::Instance().GetPowerupIcon(powerupId)) _picture->Sprite = icon;
}

}  // namespace Vantrell::Game
