// The root of a built animal: its renderers and bones by what they are, and the ids that it was built from.
// An animal stands on its origin, looks along +Z and is some 2.6 units tall without ears and hat.
#pragma once

#include "avatars/catalogue/catalogue_objects.h"
#include "avatars/render/outline_factory.h"
#include "platform/models/skinned_mesh_renderer.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell::Game {

// 0 stands for nothing, and for the default skin.
struct AnimalRigConfig {
    static AnimalRigConfig Of(int animalId) { return {.AnimalId = animalId, .SkinId = animalId}; }
    static AnimalRigConfig Of(const Qelm::AnimalState& state);

    void RegisterResources() const { CountUses(1); }
    void UnregisterResources() const { CountUses(-1); }
    void CountUses(int change) const;
    auto operator<=>(const AnimalRigConfig&) const = default;
    std::string ToString() const;

    int AnimalId = 0;
    int BodyId = 0;
    int FacewearId = 0;
    int FeetId = 0;
    int HeadId = 0;
    int SkinId = 0;
    int PodiumEffectId = 0;

    static constexpr auto Fields() {
        using Self = AnimalRigConfig;
        return FieldList(Field<&Self::AnimalId>(), Field<&Self::BodyId>(), Field<&Self::FacewearId>(),
                         Field<&Self::FeetId>(), Field<&Self::HeadId>(), Field<&Self::SkinId>(),
                         Field<&Self::PodiumEffectId>());
    }
};

// What a rig really wears. It keeps those catalogue objects loaded.
class ConstructedAnimal final : public Component {
public:
    static const ObjectType<ConstructedAnimal> Type;

    AnimalRigConfig Rig;

private:
    void OnStart() override;
    void OnDestroy() override;

    std::optional<AnimalRigConfig> _registered;
};

// The renderer beside it stays out of its animal's picture.
class ExcludeFromOutline final : public Component {
public:
    static const ObjectType<ExcludeFromOutline> Type;
};

class AnimalMesh final : public Component {
public:
    static const ObjectType<AnimalMesh> Type;
    using PartRenderer = Ref<SkinnedMeshRenderer>;  // empty once it is merged

    struct Accessories {
        PartRenderer Chest, Shoes;
    };
    struct BodyParts {
        PartRenderer Body, Ears, Eyes, Feet, Head, Tail;
    };
    struct AttachedAccessoryRenderers {
        PartRenderer Hat, Facewear;
    };
    struct BoneLocators {
        struct HeadBones {
            Ref<Transform> Root, Facewear, HatBig, HatSmall;
            Transform* Get(HeadBone bone) const;
        };
        struct PowerUpBones {
            Ref<Transform> Pelvis, PowerUpBone, LeftHand, RightHand;
        };
        Ref<Transform> Root, Hips;
        HeadBones Head;
        PowerUpBones PowerUps;
    };
    struct RenderingParameters {
        Color OutlineColor, SkinColor;
        bool ScalpHidden = false, FeetHidden = false, TailHidden = false;
        float Height = 0;     // of the point for big hats
        float HatHeight = 0;  // above that
        float GetTop() const { return Height + HatHeight; }
    };

    // Fills what is empty from the nodes below, by their names. A part's node that lacks its renderer gets a new one.
    void MapBonesAndRenderers();

    const AnimalRigConfig& GetRigConfig() const { return GetComponent<ConstructedAnimal>()->Rig; }
    std::vector<MaterialSwapper>& GetMaterialSwappers() { return _materialSwappers; }
    std::vector<SkinnedMeshRenderer*> GetAllActiveRenderers() const;

    Accessories AccessoryRenderers;
    BodyParts AnimalRenderers;
    BoneLocators Bones;
    AttachedAccessoryRenderers AttachmentRenderers;
    RenderingParameters RenderingParams;
    PartRenderer Combined;

private:
    std::vector<MaterialSwapper> _materialSwappers;
};

}  // namespace Vantrell::Game
