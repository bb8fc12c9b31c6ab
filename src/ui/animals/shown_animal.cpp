/*
 * Finds the animal that a widget should show by searching the scenes for the kind wanted. Editors
 * and the shown animal both rest on that search, and the latter falls back to the current animal
 * in storage. The animal in focus is found another way, from the arguments of the details screen.
 */
#include "ui/animals/shown_animal.h"

#include "app/online/social_server.h"
#include "app/party/party_module.h"
#include "foundation/log.h"
#include "model/items/animals.h"
#include "model/storage.h"
#include "widgets/screens/screen_arguments.h"

namespace Vantrell::Game {
namespace {

template <class Kind>
Kind* FindNewestScene() {
    // The last match wins, so this relies on Scenes() listing the oldest first.
    Kind* newest = nullptr;
    for (BaseScene* scene : BaseScene::Scenes()) {
        if (auto* fitting = dynamic_cast<Kind*>(scene)) newest = fitting;
    }
    return newest;
}

}  // namespace

AnimalEditor* AnimalEditor::Find() { return FindNewestScene<AnimalEditor>(); }

void AnimalEditor::SetOutfit(std::vector<int> outfit) {
    GetAnimalState().outfit = std::move(outfit);
    // Raised after the outfit is in place, so that listeners read the new one.
    OnOutfitChanged.Raise();
}

Qelm::AnimalState& GetShownAnimal() {
    AnimalScene* scene = FindNewestScene<AnimalScene>();
    return scene ? scene->GetAnimalState() : Storage::Animals->GetCurrent();
}

std::optional<int> TryGetAnimalInFocus() {
    if (SceneManager::TryGetScene(Scene::AnimalDetails)) return ArgumentsOf<AnimalDetailsArguments>().AnimalInFocus;
    Core::Log::Loggers::Scene.Error("Missing AnimalUpgrade Scene");
    return {};
}

void ReportBackInMenu() {
    SocialServer::Instance().SendPlayerStateUpdate(PartyModule::InParty() ? PlayerOnlineState::InParty
                                                                          : PlayerOnlineState::Online);
}

}  // namespace Vantrell::Game
