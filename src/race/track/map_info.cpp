/*
 * Prepares a track's scene when it starts: sorts its renderers by depth and makes sure that there
 * is a race. After that it offers the sky colours in each frame until the camera accepts them, and
 * then disables itself.
 */
#include "race/track/map_info.h"

#include "platform/objects/object_fields.h"
#include "platform/renderers/sprite_renderer.h"
#include "race/camera/gameplay_camera.h"
#include "race/driver/game_controller.h"
#include "race/hud/in_game.h"
#include "race/track/path_terrain.h"
#include "race/track/track_marks.h"

namespace Vantrell::Game {

const ObjectType<MapInfo> MapInfo::Type{
    "MapInfo",
    Field<&MapInfo::MapId>(),
    Field<&MapInfo::MapName>(),
    Field<&MapInfo::MapTheme>(),
    Field<&MapInfo::MapCategory>(),
    Field<&MapInfo::MapPool>(),
    Field<&MapInfo::Look>(),
    Field<&MapInfo::MinVersion>(),
    Field<&MapInfo::MaxVersion>(),
    Field<&MapInfo::ApplySpriteOrdering>(),
    Field<&MapInfo::ApplyMeshOrdering>(),
    Field<&MapInfo::_spriteOrderingFidelity>(),
    Field<&MapInfo::SkyTop>(),
    Field<&MapInfo::SkyMid>(),
    Field<&MapInfo::SkyBottom>(),
    Field<&MapInfo::SkyMiddlePerc>(),
};

void MapInfo::OnStart() {
    SpriteOrdering();
    // A track that is opened by itself gets a race.
    if (!FindComponent<GameController>()) InGame::Create();
}

void MapInfo::OnFrame() {
    if (GameplayCamera::SetSkyColors(SkyTop, SkyMid, SkyBottom, SkyMiddlePerc)) SetEnabled(false);
}

void MapInfo::SpriteOrdering() const {
    // Inactive objects are included, so those that are switched on later already have their layer
    // and order.
    for (Renderer* renderer : GetObject()->GetComponentsInChildren<Renderer>(Inactive::Include)) {
        const bool isSprite = dynamic_cast<SpriteRenderer*>(renderer) != nullptr;
        if (!(isSprite ? ApplySpriteOrdering : ApplyMeshOrdering) || renderer->GetComponent<ExcludeFromSpriteSorting>())
            continue;
        const PathTerrain* terrain = isSprite ? nullptr : renderer->GetComponent<PathTerrain>();
        // Nearness grows as Z falls. At Z 2.5 without slant it is -2.5, which means
        // LevelBackground and, at a fidelity of 100, order -250; at Z -1.5 it is 1.5, which means
        // LevelForeground and order 150. Exactly 1 or -1 still counts as Default, where the
        // renderer keeps the order it had.
        const float nearness = -renderer->GetWorldPosition().Z - (terrain ? terrain->Slant : 0);
        renderer->SortingLayer = nearness < -1  ? SortingLayers::LevelBackground
                                 : nearness > 1 ? SortingLayers::LevelForeground
                                                : SortingLayers::Default;
        if (renderer->SortingLayer != SortingLayers::Default)
            renderer->SortingOrder = static_cast<int>(nearness * _spriteOrderingFidelity);
    }
}

}  // namespace Vantrell::Game
