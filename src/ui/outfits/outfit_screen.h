// The screen that dresses one animal. It works on a copy, so that anything can be tried on; when it closes, what the
// player owns of that is saved and sent.
#pragma once

#include "app/screens/open_screen.h"
#include "ui/animals/shown_animal.h"

namespace Vantrell {
class LocalizedText;
}

namespace Vantrell::Game {

struct OutfitArguments {
    static constexpr Scene Screen = Scene::AnimalDetails_Outfit;
    int AnimalId = 0;  // none: the selected one
};

class AnimalUpgradeOutfit final : public AnimalEditor {
public:
    static const ObjectType<AnimalUpgradeOutfit> Type;

    static bool Load(int animalId) { return OpenScreen(OutfitArguments{animalId}); }

    Scene GetScene() const override { return Scene::AnimalDetails_Outfit; }
    Qelm::AnimalState& GetAnimalState() override { return _newOutfit; }

private:
    void OnCreate() override;
    void OnDisable() override { SendOutfit(); }
    void OnStart() override;
    void OpenSpecialPowerups();
    void TakeLoadout();  // after it was changed on its own screen
    bool CanDress() const;
    void RememberOutfit();
    void SendOutfit();

    Ref<LocalizedText> _titleParams;
    Ref<SceneObject> _specialPowerup;  // the button; an animal on loan brings what it has

    Qelm::AnimalState _newOutfit;
    bool _isRemembered = false;
    Subscription _changes;
};

}  // namespace Vantrell::Game
