/*
 * Keeps the ids of an animal's outfit and makes a rig from them, or dresses an existing rig anew.
 * The setters only store ids and can be chained; the catalogue is first asked in Build and Update.
 * Both replace missing ids, pick the template and leave the meshes to Dress. The ids that were
 * really used stay in the builder afterwards.
 */
#include "avatars/builder/animal_builder.h"

#include "app/screens/scene_manager.h"
#include "avatars/builder/dresser.h"
#include "avatars/builder/mesh_tools.h"
#include "avatars/motion/animal_face.h"
#include "avatars/motion/bone_scale.h"
#include "foundation/log.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

// Changes the ids to what there is: the default skin for a missing one, the default animal for a missing one.
AnimalMapper::AnimalWithSkin FindOrFallBack(AnimalRigConfig& config) {
    // An animal's default skin has the animal's own id, so a lower skin id means none was chosen:
    // animal 5 with skin 0 gets skin 5, while skin 9 stays.
    config.SkinId = std::max(config.SkinId, config.AnimalId);
    const auto found = AnimalMapper::TryGetAnimalWithSkin(config.AnimalId, config.SkinId);
    if (found) return found;
    Core::Log::Loggers::System.Warn("Failed to get animal ({0}) with skin ({1})", config.AnimalId, config.SkinId);
    // If only the skin can be at fault, the animal is kept and tried with its default skin.
    // Otherwise the default animal takes over, and if that was already the one asked for, the
    // result is empty. With nothing in the catalogue, animal 5 with skin 9 is tried as 5 and 9, as
    // 5 and 5, then as the default animal with its own skin, so the recursion ends.
    if (config.SkinId == config.AnimalId || found.Skin) {
        if (config.AnimalId == AnimalMapper::DefaultAnimalId) return {};
        config.AnimalId = AnimalMapper::DefaultAnimalId;
    }
    config.SkinId = config.AnimalId;
    return FindOrFallBack(config);
}

// A skin's own template goes before that of its animal. Null when nothing was found.
ModelRecipe* TemplateOf(const AnimalMapper::AnimalWithSkin& found) {
    return !found ? nullptr : found.Skin->Template ? found.Skin->Template : found.Animal->Template;
}

}  // namespace

AnimalBuilder& AnimalBuilder::SetRigConfig(const AnimalRigConfig& config) {
    _rigConfig = config;
    return *this;
}

// The skin id stays as it was, and is raised later only if it is below the new animal's id.
AnimalBuilder& AnimalBuilder::SetAnimal(int id) {
    _rigConfig.AnimalId = id;
    return *this;
}

AnimalBuilder& AnimalBuilder::SetSkin(int id) {
    _rigConfig.SkinId = id;
    return *this;
}

AnimalBuilder& AnimalBuilder::SetAccessory(BodyPart part, int id) {
    switch (part) {
        case BodyPart::Body:
            _rigConfig.BodyId = id;
            break;
        case BodyPart::Eyes:
            _rigConfig.FacewearId = id;
            break;
        case BodyPart::Feet:
            _rigConfig.FeetId = id;
            break;
        case BodyPart::Head:
            _rigConfig.HeadId = id;
            break;
        default:
            // The ids stay unchanged and the chain goes on; BodyPart::None ends up here too.
            Core::Log::Loggers::System.Error("Unhandled body part! {0}", part);
    }
    return *this;
}

AnimalBuilder& AnimalBuilder::DisableMeshCombine() {
    _disableMeshCombine = true;
    return *this;
}

SceneObject* AnimalBuilder::Build() {
    const auto found = FindOrFallBack(_rigConfig);
    const ModelRecipe* recipe = TemplateOf(found);
    // Checked before the root is created, so a failure leaves no object behind.
    if (!recipe) return nullptr;

    SceneObject& root = *SceneObject::Create("Animal");
    MeshTools::CreateSkeleton(recipe->GetBlueprint(), root);
    root.AddComponent<AnimalFace>();
    root.AddComponent<Animator>()->SetController(FindAsset<AnimationController>(RaceController));
    root.AddComponent<BoneScale>();
    Dress(*root.AddComponent<AnimalMesh>(), *recipe, found, _rigConfig, !_disableMeshCombine);
    return &root;
}

// The config is a copy because missing ids are replaced in it. Until the old outfit comes off,
// each refusal leaves both the target and the builder's own ids as they were.
bool AnimalBuilder::Update(SceneObject& target, AnimalRigConfig config) {
    const auto refuse = [](const char* reason) {
        Core::Log::Loggers::System.Info("{0}", reason);
        return false;
    };
    const auto* constructed = target.GetComponent<ConstructedAnimal>();
    if (!constructed) return false;
    const AnimalRigConfig before = constructed->Rig;
    if (config.AnimalId != before.AnimalId) return refuse("Animal Id is different, build a new rig instead.");
    const auto found = FindOrFallBack(config);
    // Compared after missing ids are replaced: if the rig wears skin 5 of animal 5 and an unknown
    // skin 9 is asked for, that falls back to 5 and counts as no change.
    if (config == before) return refuse("Rig has no changes.");
    const ModelRecipe* recipe = TemplateOf(found);
    // The skeleton was made from the template, so a skin with another template can't be put on
    // these bones.
    if (!recipe || recipe != TemplateOf(AnimalMapper::TryGetAnimalWithSkin(before.AnimalId, before.SkinId))) {
        return refuse("The new skin would replace the base rig template, build a new rig instead.");
    }

    AnimalMesh& mesh = *target.GetComponent<AnimalMesh>();
    Undress(mesh);
    _rigConfig = config;
    // Whether meshes are combined depends on the builder that updates, not on the one that built
    // the rig.
    Dress(mesh, *recipe, found, _rigConfig, !_disableMeshCombine);
    return true;
}

bool AnimalBuilder::IsInMenu() {
    return SceneManager::IsSceneLoaded(Scene::MainMenu) || SceneManager::IsSceneLoaded(Scene::PostGame);
}

}  // namespace Vantrell::Game
