// What the catalogue's animals, skins and things to wear look like: one asset for each item, below data/assets/objects.
// Their models are recipes (data/animals/README.md), and their textures the palettes of those.
#pragma once

#include "platform/animation/animation_clip.h"
#include "platform/models/recipe.h"

namespace Vantrell::Game {

class IdObject : public Asset {
public:
    static const ObjectType<IdObject> Type;
    virtual std::string ToString() const;

    int Id = 0;

protected:
    virtual const char* GetKindName() const = 0;
    std::optional<std::string> FindTitle() const;
};

struct AnimalBuilderGlowSettings {
    float GlowBoost = 1;
    static constexpr auto Fields() { return FieldList(Field<&AnimalBuilderGlowSettings::GlowBoost>()); }
};

// An item with colours, some of which may glow.
class GlowObject : public IdObject {
public:
    static const ObjectType<GlowObject> Type;

    virtual ModelRecipe* GetColors() const = 0;
    Texture* GetTexture() const { return GetColors() ? GetColors()->GetPalette() : nullptr; }
    Texture* GetGlowTexture() const { return GetColors() ? GetColors()->GetGlowPalette() : nullptr; }
    bool HasGlow() const { return GetGlowTexture() != nullptr; }
    bool IsGlowTextureFor(const Texture* texture) const { return HasGlow() && texture == GetTexture(); }
    float GetGlowBoost() const { return GlowSettings.GlowBoost; }

    AnimalBuilderGlowSettings GlowSettings;
};

struct BoneScaleData {
    Ref<AnimationClip> ScaleClip;
    float ScaleSize = 0;  // the place in that clip; 0 switches the layer off
    float HeadScale = 1, RootScale = 1, HipsScale = 1;

    static constexpr auto Fields() {
        return FieldList(Field<&BoneScaleData::ScaleClip>(), Field<&BoneScaleData::ScaleSize>(),
                         Field<&BoneScaleData::HeadScale>(), Field<&BoneScaleData::RootScale>(),
                         Field<&BoneScaleData::HipsScale>());
    }
};

class AnimalObject final : public IdObject {
public:
    static const ObjectType<AnimalObject> Type;

    Ref<ModelRecipe> Template;
    BoneScaleData BoneScale;
    Ref<AnimationClip> IngameEyeLidClip;
    std::vector<int> SkinIds;

private:
    const char* GetKindName() const override { return "Animal"; }
};

// The skin with its animal's own id is the default one.
class AnimalSkinObject final : public GlowObject {
public:
    static const ObjectType<AnimalSkinObject> Type;
    ModelRecipe* GetColors() const override { return Template ? Template : Colors; }
    std::string ToString() const override;

    Ref<ModelRecipe> Template;  // none: the animal's
    Ref<ModelRecipe> Colors;    // for one without a template
    Color SkinColor = Color::White;
    Color OutlineColor = Color::Black;

private:
    const char* GetKindName() const override { return "Skin"; }
    void Check(JsonMistakes& mistakes) const;
};

// Where a skin may have particles. The names begin those of the rig's nodes.
enum class AnimalParticleSlot : int {
    None = 0,
    ParSysHair = 1 << 0,
    ParSysLEar = 1 << 1,
    ParSysREar = 1 << 2,
    ParSysScalp = 1 << 3,
    ParSysEyes = 1 << 4,
    ParSysRArmUpper = 1 << 5,
    ParSysLArmUpper = 1 << 6,
    ParSysRArmLower = 1 << 7,
    ParSysLArmLower = 1 << 8,
    ParSysRArmPalm = 1 << 9,
    ParSysLArmPalm = 1 << 10,
    ParSysTorso = 1 << 11,
    ParSysPelvis = 1 << 12,
    ParSysRLegAnkle = 1 << 13,
    ParSysLLegAnkle = 1 << 14,
    ParSysRLegFoot = 1 << 15,
    ParSysLLegFoot = 1 << 16,
};
std::span<const std::pair<AnimalParticleSlot, const char*>> DeclaredNames(AnimalParticleSlot);

enum class HeadBone : int { None = 0, Facewear = 1, HatBig = 4, HatSmall = 5, Root = 6 };
constexpr auto DeclaredNames(HeadBone) {
    using enum HeadBone;
    return std::array{std::pair{None, "None"}, std::pair{Facewear, "Facewear"}, std::pair{HatBig, "HatBig"},
                      std::pair{HatSmall, "HatSmall"}, std::pair{Root, "Root"}};
}

class AccessoryObject : public GlowObject {
public:
    static const ObjectType<AccessoryObject> Type;
    ModelRecipe* GetColors() const override { return Template; }
    bool HasTransparency() const;

    Ref<ModelRecipe> Template;
    std::vector<AnimalParticleSlot> BlocksParticles;
};

class AccessoryHeadObject final : public AccessoryObject {
public:
    static const ObjectType<AccessoryHeadObject> Type;
    AccessoryHeadObject();

    HeadBone AttachmentBone = HeadBone::HatBig;
    bool Scalp = true;  // it takes the place of hair and ears
    float EarLift = 0;  // or else they come through it, so many units of a recipe higher

private:
    const char* GetKindName() const override { return "Head"; }
};

class AccessoryFaceObject final : public AccessoryObject {
public:
    static const ObjectType<AccessoryFaceObject> Type;
    AccessoryFaceObject();

    HeadBone AttachmentBone = HeadBone::Facewear;

private:
    const char* GetKindName() const override { return "Face"; }
};

class AccessoryBodyObject final : public AccessoryObject {
public:
    static const ObjectType<AccessoryBodyObject> Type;
    AccessoryBodyObject();

    bool HideTail = false;
    bool IsOnBack = false;  // its icon shows it from there

private:
    const char* GetKindName() const override { return "Body"; }
};

class AccessoryFeetObject final : public AccessoryObject {
public:
    static const ObjectType<AccessoryFeetObject> Type;
    AccessoryFeetObject();

    bool HideFeet = false;  // it brings the legs along, as it has changed them

private:
    const char* GetKindName() const override { return "Feet"; }
};

class PodiumEffectObject final : public IdObject {
public:
    static const ObjectType<PodiumEffectObject> Type;

    Ref<SceneObject> Template;

private:
    const char* GetKindName() const override { return "Podium Effect"; }
};

class WinAnimationObject final : public IdObject {
public:
    static const ObjectType<WinAnimationObject> Type;

    Ref<AnimationClip> Pre, Loop;
    Ref<ModelRecipe> Props;  // may be none; the clips switch them on and move their bones

private:
    const char* GetKindName() const override { return "Win Animation"; }
};

}  // namespace Vantrell::Game
