/*
 * Parts that a scene file can put together: a screen described by its fields, an object that hides
 * while certain screens are on record, and a canvas that takes the main camera when it is created.
 */
#include "app/screens/screen_components.h"

#include <algorithm>

#include "app/screens/scene_manager.h"
#include "foundation/log.h"
#include "platform/frame/world.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<GenericScene> GenericScene::Type{
    "GenericScene",
    BaseScene::Type,
    Field<&GenericScene::_scene>(),
    Field<&GenericScene::_fullScreenBlocker>(),
    Field<&GenericScene::_overlay>(),
};

const ObjectType<DeactivateIfSceneActive> DeactivateIfSceneActive::Type{
    "DeactivateIfSceneActive",
    Field<&DeactivateIfSceneActive::_scenesDeactivating>(),
};

const ObjectType<ForceSetCanvasCamera> ForceSetCanvasCamera::Type{"ForceSetCanvasCamera"};

void DeactivateIfSceneActive::OnCreate() {
    SceneList& scenes = Current<World>().Scenes;
    _loaded = scenes.OnLoaded.Subscribe([this](LoadedScene&, LoadMode) { Apply(); });
    _unloaded = scenes.OnUnloaded.Subscribe([this](LoadedScene&) { Apply(); });
    // Screens opened earlier raise no more events for this object, so its first state is set here.
    Apply();
}

void DeactivateIfSceneActive::OnDestroy() {
    _loaded.End();
    _unloaded.End();
}

void DeactivateIfSceneActive::Apply() {
    // An empty list leaves the object active. The subscriptions last until OnDestroy and not just
    // until a deactivation, so the object can come back.
    GetObject()->SetActive(std::ranges::none_of(_scenesDeactivating, &SceneManager::IsSceneLoaded));
}

void ForceSetCanvasCamera::OnCreate() {
    if (Canvas* canvas = GetComponent<Canvas>()) return canvas->SetCamera(Camera::GetMain());
    SetEnabled(false);
    Core::Log::Loggers::Game.Error("{0} has no canvas to give the camera to", GetObject()->Name);
}

}  // namespace Vantrell::Game
