/*
 * Records the player's consent and unloads its scene, or quits the game on a refusal.
 * Loading::Begin polls the stored consent, so storing it is what lets the loading go on.
 */
#include "ui/account/start/gdpr.h"

#include "app/screens/scene_manager.h"
#include "model/account/player_account.h"
#include "model/storage.h"
#include "platform/frame/world.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<Gdpr> Gdpr::Type{
    "Gdpr",
    BaseScene::Type,
    Operation<&Gdpr::Accept>(),
    Operation<&Gdpr::Reject>(),
};

void Gdpr::Load() { SceneManager::Load(Scene::Gdpr); }

void Gdpr::Accept() {
    Storage::Account->SetGdprConsent(true);
    SceneManager::Unload(Scene::Gdpr);
}

void Gdpr::Reject() { Current<World>().Quit(); }

}  // namespace Vantrell::Game
