/*
 * Dresses a bare skeleton and can strip it again. Dress builds a short-lived Dresser, which looks
 * up the accessories, gives the shown parts their meshes, merges the bones of clothes into the
 * animal's and hangs hat and facewear on the head. Then the renderers may be merged into one, and
 * glow and outline come last. The steps share one map of bones by name, which grows as clothes
 * bring new ones. Undress finds much of what was added by its marker components.
 */
#include "avatars/builder/dresser.h"

#include <algorithm>

#include "avatars/builder/animal_builder.h"
#include "avatars/builder/mesh_tools.h"
#include "avatars/motion/animator_followers.h"
#include "avatars/motion/bone_scale.h"
#include "avatars/render/glow_pass.h"
#include "avatars/render/model_materials.h"
#include "foundation/log.h"
#include "model/account/device_settings.h"
#include "model/storage.h"

namespace Vantrell::Game {

namespace {

// Put on attached accessories with transparency, which Combine then leaves as renderers of their
// own.
constexpr std::string_view unmergedTag = "Ignore";

// The id comes by reference and turns to 0 when there is no accessory or it has no template. So
// the config that Dress later stores counts no use of a thing that isn't worn. An id of 0 means an
// empty slot and gives no warning.
template <class Accessory>
const Accessory* FindAccessory(int& id, Accessory* (*find)(int), const char* kind) {
    const Accessory* accessory = find(id);
    if (accessory && accessory->Template) return accessory;
    if (id != 0) Core::Log::Loggers::System.Warn("Failed to create {0} of id {1}.", kind, id);
    id = 0;
    return nullptr;
}

// Above its own origin, in units of the world.
float MeasureHeight(const ModelRecipe& recipe) {
    constexpr float wellAbove = 200;
    // Starting at 0 means that a hat wholly below its origin measures 0. With hits at 12 and 30
    // the result is 30 recipe units, turned into world units at the end.
    float top = 0;
    for (const Shell& shell : recipe.GetBlueprint().Shells) {
        for (const Solid& solid : shell.Body.Solids) {
            if (solid.Joins != Solid::Joining::Add) continue;
            // A ray straight down through the solid's centre, so a slanted top is measured there
            // and not at its highest corner. The start has to lie above the whole shell. A miss
            // adds nothing.
            const auto highest = shell.Body.Trace({solid.Center.X, wellAbove, solid.Center.Z}, {0, -1, 0});
            if (highest) top = std::max(top, highest->Y);
        }
    }
    return top * RecipeUnit;
}

class Dresser {
public:
    // Corrects the ids in `config` while it looks them up, so the config is fit to be stored only
    // afterwards. The bone map holds the animal's nodes as they are before clothes add theirs.
    Dresser(AnimalMesh& mesh, const ModelRecipe& recipe, const AnimalSkinObject& skin, AnimalRigConfig& config)
        : _mesh(mesh),
          _recipe(recipe),
          _skin(skin),
          _feet(FindAccessory(config.FeetId, AnimalMapper::GetFeetAccessory, "feet")),
          _body(FindAccessory(config.BodyId, AnimalMapper::GetBodyAccessory, "body")),
          _hat(FindAccessory(config.HeadId, AnimalMapper::GetHeadAccessory, "hat")),
          _face(FindAccessory(config.FacewearId, AnimalMapper::GetFaceAccessory, "facewear")),
          _bones(MeshTools::BoneNamesToTransforms(*mesh.GetObject())) {}

    void BlockParticles() const {
        for (const auto& [slot, name] : DeclaredNames(AnimalParticleSlot())) {
            const auto node = _bones.find(name);
            if (node == _bones.end()) continue;
            // The state is set both ways, so a slot that an earlier outfit blocked comes back when
            // nothing worn blocks it now.
            node->second->GetObject()->SetActive(std::ranges::none_of(GetWorn(), [slot = slot](const auto* worn) {
                return worn && std::ranges::count(worn->BlocksParticles, slot) > 0;
            }));
        }
    }

    void PutOn() {
        AnimalMesh::RenderingParameters& look = _mesh.RenderingParams;
        // The whole struct is replaced, which also resets HatHeight to 0 for an animal that wore a
        // hat before and has none now.
        look = {.OutlineColor = _skin.OutlineColor,
                .SkinColor = _skin.SkinColor,
                .ScalpHidden = _hat && _hat->Scalp,
                .FeetHidden = _feet && _feet->HideFeet,
                .TailHidden = _body && _body->HideTail,
                .Height = _recipe.GetBlueprint().GetPlace(_recipe.GetBlueprint().FindBone("RigBigHat")).Y * RecipeUnit};

        const AnimalMesh::BodyParts& parts = _mesh.AnimalRenderers;
        // Clothes for the body are fitted together with the body's own shape, so the bare part
        // would be drawn twice if it stayed.
        SetPart(*parts.Body, !_body);
        SetPart(*parts.Ears, !look.ScalpHidden);
        SetPart(*parts.Eyes, true);
        SetPart(*parts.Feet, !look.FeetHidden);
        SetPart(*parts.Head, true);
        SetPart(*parts.Tail, !look.TailHidden);
        // Shoes that hide the feet are made in the place of "Feet". Others use the shoes' own part
        // name and are worn along with the feet, which stay visible.
        Fit(_feet, *_mesh.AccessoryRenderers.Shoes, look.FeetHidden ? "Feet" : "6000Feet");
        Fit(_body, *_mesh.AccessoryRenderers.Chest, "Body");
        if (_hat) {
            _mesh.AttachmentRenderers.Hat = Attach(*_hat, _hat->AttachmentBone);
            look.HatHeight = MeasureHeight(*_hat->Template);
        }
        if (_face) _mesh.AttachmentRenderers.Facewear = Attach(*_face, _face->AttachmentBone);
        // Runs without a hat too: a lift of 0 puts the ears back where a former hat had raised
        // them.
        LiftEars(_hat ? _hat->EarLift : 0);
    }

    void Combine(int animalId) const {
        const AnimalMesh::BodyParts& parts = _mesh.AnimalRenderers;
        // In these cases the head keeps its own renderer beside the merged one. Otherwise it joins
        // the sources.
        const bool keepsHead = Storage::DeviceSettings->PerformanceQuality() || AnimalBuilder::IsInMenu();
        std::vector<SkinnedMeshRenderer*> sources{_mesh.AccessoryRenderers.Chest,
                                                  parts.Body,
                                                  _mesh.AccessoryRenderers.Shoes,
                                                  parts.Eyes,
                                                  _mesh.AttachmentRenderers.Facewear,
                                                  _mesh.AttachmentRenderers.Hat,
                                                  keepsHead ? nullptr : parts.Head.Get(),
                                                  parts.Ears,
                                                  parts.Feet,
                                                  parts.Tail};
        // Hidden parts were given no mesh by SetPart, so they drop out here.
        std::erase_if(sources, [](const SkinnedMeshRenderer* source) {
            return !source || !source->GetMesh() || source->GetObject()->Tag == unmergedTag;
        });

        _mesh.Combined = _mesh.GetObject()->AddComponent<SkinnedMeshRenderer>();
        MeshTools::Combine(sources, *_mesh.Combined, Format("Combined Animal Mesh: {0}", animalId));
        std::vector<TextureSlot> slots;
        // The order must be that of `sources`: MeshTools::Combine numbers the sources by position,
        // and the third one's vertices look up the third entry of this list.
        for (const SkinnedMeshRenderer* source : sources) slots.push_back(GetTextures(*source->GetMaterial()));
        _mesh.Combined->SetMaterials({MakeArrayMaterial(ModelShaders::Array, slots)});
        AddGlow(*_mesh.Combined, slots);
        // Last, because the meshes and materials were read from these renderers. Only the
        // components go; the objects stay, since the merged mesh still hangs on the bones below an
        // attached hat.
        for (SkinnedMeshRenderer* source : sources) source->DestroyNow();
    }

    void Finish() const {
        const std::vector<SkinnedMeshRenderer*> renderers = _mesh.GetAllActiveRenderers();
        for (SkinnedMeshRenderer* renderer : renderers) {
            renderer->GetMaterial()->SetColor("_ReplacementColor", _skin.SkinColor);
            // Combine has already given the merged renderer its glow, with all of its slots. A
            // separate renderer has just one.
            if (renderer != _mesh.Combined) AddGlow(*renderer, {GetTextures(*renderer->GetMaterial())});
        }
        OutlineFactory::AddOutline(renderers, _skin.OutlineColor, _mesh.GetMaterialSwappers());
    }

private:
    std::array<const AccessoryObject*, 4> GetWorn() const { return {_hat, _face, _feet, _body}; }

    void SetPart(SkinnedMeshRenderer& renderer, bool isShown) const {
        renderer.GetObject()->SetActive(isShown);
        if (!isShown) return;
        // The node's name chooses the part of the blueprint, so it must stay as
        // MapBonesAndRenderers looked it up.
        const MeshChoice choice{renderer.GetObject()->Name, _hat != nullptr};
        MeshTools::Retarget(SkinnedMesh::Of(_recipe.GetBlueprint(), choice), renderer, _bones);
        renderer.SetMaterials({MakePartMaterial(_skin.GetTexture())});
    }

    // Clothes are made to measure, together with the part of the animal that they take the place of.
    void Fit(const AccessoryObject* clothes, SkinnedMeshRenderer& renderer, std::string_view replacedPart) {
        renderer.GetObject()->SetActive(clothes != nullptr);
        if (!clothes) return;
        const Blueprint& fitted = clothes->Template->FitTo(_recipe);
        SceneObject& skeleton = *SceneObject::Create(clothes->Template->GetName());
        // A temporary skeleton. With OfWorn it gets the springs and templates of worn bones alone,
        // or the animal's own would be merged in a second time.
        MeshTools::CreateSkeleton(fitted, skeleton, MeshTools::Extras::OfWorn);
        // Has to come before Retarget, which finds bones in `_bones`: those that only the clothes
        // have are entered here. What is needed has been copied by then, so the skeleton can go.
        RigMerge::Merge(*_mesh.Bones.Root->GetObject(), skeleton, _bones);
        skeleton.DestroyNow();
        MeshTools::Retarget(SkinnedMesh::Of(fitted, {replacedPart, _hat != nullptr}), renderer, _bones);
        renderer.SetMaterials({MakeClothesMaterial(_skin.GetTexture(), clothes->GetTexture())});
    }

    SkinnedMeshRenderer* Attach(const AccessoryObject& accessory, HeadBone bone) const {
        const Transform* point = _mesh.Bones.Head.Get(bone);
        if (!point) return nullptr;
        SkinnedMeshRenderer& renderer = MeshTools::Instantiate(*accessory.Template, point->GetObject());
        // Marks the object for Undress, which destroys it with all that hangs below.
        renderer.GetObject()->AddComponent<DynamicallyMergedBone>();
        if (accessory.HasTransparency()) renderer.GetObject()->Tag = unmergedTag;
        return &renderer;
    }

    void LiftEars(float lift) const {
        const auto ears = _bones.find("RigEars");
        if (ears != _bones.end()) ears->second->SetLocalPosition({0, lift * RecipeUnit, 0});
    }

    // Takes the slots by value, because it replaces their textures by the glowing ones and the
    // caller's list must stay as it is.
    void AddGlow(SkinnedMeshRenderer& renderer, std::vector<TextureSlot> slots) const {
        bool glows = false;
        const auto toGlow = [&](const Texture*& texture, float& strength) {
            const GlowObject* source = _skin.IsGlowTextureFor(texture) ? &_skin : nullptr;
            for (const AccessoryObject* worn : GetWorn()) {
                // Something worn goes before the skin, and of several matches the last in the
                // order of GetWorn counts.
                if (worn && worn->IsGlowTextureFor(texture)) source = worn;
            }
            // A slot without glow stays in the list with no texture and strength 0, so the slot
            // numbers in the mesh still fit. If only the second of three glows, the pass still
            // gets three.
            texture = source ? source->GetGlowTexture() : nullptr;
            strength = source ? source->GetGlowBoost() : 0;
            glows |= source != nullptr;
        };
        for (TextureSlot& slot : slots) {
            toGlow(slot.Main, slot.MainStrength);
            toGlow(slot.Layer, slot.LayerStrength);
        }
        if (!glows) return;
        renderer.GetObject()->AddComponent<GlowPass>()->Setup(renderer,
                                                              MakeArrayMaterial(ModelShaders::GlowArray, slots));
    }

    AnimalMesh& _mesh;
    const ModelRecipe& _recipe;
    const AnimalSkinObject& _skin;
    const AccessoryFeetObject* _feet;
    const AccessoryBodyObject* _body;
    const AccessoryHeadObject* _hat;
    const AccessoryFaceObject* _face;
    BoneMap _bones;
};

// Refs instead of plain pointers, so that a caller can tell when an entry has gone along with an
// object destroyed before it.
template <class T>
std::vector<Ref<T>> FindAllBelow(const SceneObject& root) {
    const std::vector<T*> found = root.GetComponentsInChildren<T>(Inactive::Include);
    return {found.begin(), found.end()};
}

}  // namespace

void Dress(AnimalMesh& mesh, const ModelRecipe& recipe, AnimalMapper::AnimalWithSkin animal, AnimalRigConfig& config,
           bool combines) {
    // The Dresser uses the part renderers without testing them, so they must exist first.
    mesh.MapBonesAndRenderers();
    Dresser dresser(mesh, recipe, *animal.Skin, config);
    dresser.BlockParticles();
    dresser.PutOn();
    // Only now, as the Dresser has set the ids of what can't be worn to 0.
    mesh.GetObject()->AddComponent<ConstructedAnimal>()->Rig = config;
    if (combines) dresser.Combine(config.AnimalId);
    // After the merge, so that the outline is made for the renderers that remain.
    dresser.Finish();
    mesh.GetComponent<BoneScale>()->Setup(*animal.Animal, *mesh.Bones.Root, *mesh.Bones.Head.Root, *mesh.Bones.Hips);
    AnimatorFollower::BindAll(*mesh.GetComponent<Animator>());
}

void Undress(AnimalMesh& mesh) {
    const SceneObject& root = *mesh.GetObject();
    // Needs an animal that has been dressed. Removing this component also gives back the uses that
    // it registered.
    root.GetComponent<ConstructedAnimal>()->DestroyNow();
    mesh.GetMaterialSwappers().clear();
    for (const auto& glow : FindAllBelow<GlowPass>(root)) glow->DestroyNow();
    for (SkinnedMeshRenderer* renderer : mesh.GetAllActiveRenderers()) renderer->DestroyNow();
    for (const auto& added : FindAllBelow<DynamicallyMergedBone>(root)) {
        // A marked object may lie below another one and be gone already.
        if (added) added->GetObject()->DestroyNow();
    }
}

}  // namespace Vantrell::Game
