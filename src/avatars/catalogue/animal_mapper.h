// Finds the catalogue object of an item by its id. What is missing is null. What is found is good until the end of the
// frame, and after that for as long as a rig that was made of it lives.
#pragma once

#include "avatars/catalogue/catalogue_objects.h"
#include "avatars/catalogue/resource_cache.h"
#include "foundation/format.h"

namespace Vantrell::Game {

class AnimalMapper {
public:
    static constexpr int DefaultAnimalId = 1000, MannequinId = 210, DefaultWinAnimationId = 37000;

    struct AnimalWithSkin {
        AnimalObject* Animal;
        AnimalSkinObject* Skin;
        explicit operator bool() const { return Animal && Skin; }
    };

    static AnimalObject* GetAnimalObject(int id) { return Get<AnimalObject>("Animals", id); }
    static AnimalSkinObject* GetSkinObject(int animalId, int skinId) {
        return Get<AnimalSkinObject>(Format("Skins/{0}", animalId), skinId);
    }
    static AnimalWithSkin TryGetAnimalWithSkin(int animalId, int skinId) {
        return {GetAnimalObject(animalId), GetSkinObject(animalId, skinId)};
    }
    static AnimalWithSkin TryGetAnimalWithDefaultSkin(int animalId) { return TryGetAnimalWithSkin(animalId, animalId); }
    static std::vector<int> GetAllSkinIdsForAnimal(int animalId) {
        const AnimalObject* animal = GetAnimalObject(animalId);
        return animal ? animal->SkinIds : std::vector<int>();
    }

    static AccessoryHeadObject* GetHeadAccessory(int id) { return Get<AccessoryHeadObject>("Accessories/Head", id); }
    static AccessoryFaceObject* GetFaceAccessory(int id) { return Get<AccessoryFaceObject>("Accessories/Face", id); }
    static AccessoryBodyObject* GetBodyAccessory(int id) { return Get<AccessoryBodyObject>("Accessories/Body", id); }
    static AccessoryFeetObject* GetFeetAccessory(int id) { return Get<AccessoryFeetObject>("Accessories/Feet", id); }
    static PodiumEffectObject* GetPodiumEffectAccessory(int id) { return Get<PodiumEffectObject>("PodiumEffects", id); }
    static WinAnimationObject* GetWinEffectAccessory(int id) { return Get<WinAnimationObject>("WinAnimations", id); }

private:
    template <class T>
    static T* Get(std::string_view folder, int id) {
        if (id == 0) return nullptr;
        return ResourceAllocationTracker::GetOrLoadAsset<T>(id, Format("Objects/{0}/{1}", folder, id));
    }
};

}  // namespace Vantrell::Game
