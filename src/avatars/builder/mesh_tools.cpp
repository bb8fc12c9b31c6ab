/*
 * Turns blueprints into trees of nodes, ties meshes to those nodes by bone name and joins several
 * skinned meshes into one. Instantiate runs the whole chain for a recipe: skeleton, name map,
 * mesh, material. The Dresser calls the same steps singly, because it fits clothes to bones that
 * exist already. Throughout, a list of bones must keep the order that its mesh expects.
 */
#include "avatars/builder/mesh_tools.h"

#include "avatars/motion/spring_bone.h"
#include "avatars/render/model_materials.h"
#include "foundation/log.h"

namespace Vantrell::Game {

namespace {

void ListBonesBelow(SceneObject& node, BoneMap& bones) {
    // Depth first, a node before its children, and a later node replaces an earlier one of the
    // same name. The starting node is listed as well.
    bones[node.Name] = &node.GetTransform();
    for (int i = 0; i < node.GetChildCount(); ++i) ListBonesBelow(*node.GetChild(i), bones);
}

// Where a spring's weight hangs: at its first child or, for the last of a chain, as far again as its parent is.
Vector3 FindTip(const Blueprint& blueprint, int bone) {
    // The search can start behind the bone because parents stand before their children in the
    // list.
    for (int child = bone + 1; child < std::ssize(blueprint.Bones); ++child) {
        // Children no more than 1 recipe unit away are passed over: with one at 0.5 and the next
        // at 4, the second sets the tip.
        const Vector3 way = blueprint.GetPlace(child) - blueprint.GetPlace(bone);
        if (blueprint.Bones[child].Parent == bone && way.Length() > 1) return way;
    }
    return blueprint.Bones[bone].Offset;
}

}  // namespace

void MeshTools::CreateSkeleton(const Blueprint& blueprint, SceneObject& root, Extras extras) {
    std::vector<SceneObject*> nodes;
    for (int index = 0; const Blueprint::Bone& bone : blueprint.Bones) {
        // Needs each parent to be listed before its children, as its node is looked up by index. A
        // negative parent means that the bone hangs on `root`.
        SceneObject& node =
            *nodes.emplace_back(SceneObject::Create(bone.Name, bone.Parent < 0 ? &root : nodes[bone.Parent]));
        // Scale 0 shrinks a hidden bone and all below it to a point. A socket hands its size on to
        // what hangs from it, while other bones keep 1.
        const float scale = bone.IsHidden ? 0 : bone.IsSocket ? blueprint.GetSize(index) : 1;
        // The parent's size goes into the offset: a size of 2 and an offset of 3 place the bone 6
        // recipe units away.
        node.GetTransform().SetLocalPosition(bone.Offset * blueprint.GetSize(bone.Parent) * RecipeUnit);
        node.GetTransform().SetLocalRotation(Quaternion::FromEuler(bone.Turn));
        node.GetTransform().SetLocalScale({scale, scale, scale});
        if (extras == Extras::All || bone.IsWorn) {
            if (bone.Spring > 0)
                node.AddComponent<SpringBone>()->Set(FindTip(blueprint, index) * RecipeUnit, bone.Spring);
            if (bone.Spin != Vector3()) node.AddComponent<SpinningBone>()->DegreesPerSecond = bone.Spin;
        }
        ++index;
    }
    for (const auto& [name, bone, offset, isWorn] : blueprint.Attachments) {
        const SceneObject* original = extras == Extras::All || isWorn ? FindTemplate(name) : nullptr;
        if (!original) continue;
        // Nodes and blueprint bones share their indices. An attachment has to name a bone of this
        // blueprint.
        original->Clone(nodes[blueprint.FindBone(bone)])->GetTransform().SetLocalPosition(offset * RecipeUnit);
    }
}

SkinnedMeshRenderer& MeshTools::Instantiate(const ModelRecipe& recipe, SceneObject* parent) {
    SceneObject& object = *SceneObject::Create(recipe.GetName(), parent);
    CreateSkeleton(recipe.GetBlueprint(), object);
    auto& renderer = *object.AddComponent<SkinnedMeshRenderer>();
    // The map is made from the new object alone, so bones of the same name elsewhere in the scene
    // can't be caught.
    Retarget(SkinnedMesh::Of(recipe.GetBlueprint(), {}), renderer, BoneNamesToTransforms(object));
    renderer.SetMaterials({MakePartMaterial(recipe.GetPalette())});
    return renderer;
}

BoneMap MeshTools::BoneNamesToTransforms(SceneObject& root) {
    BoneMap bones;
    ListBonesBelow(root, bones);
    return bones;
}

void MeshTools::Retarget(std::shared_ptr<const SkinnedMesh> mesh, SkinnedMeshRenderer& to, const BoneMap& boneCache) {
    std::vector<Ref<Transform>> bones;
    for (const std::string& name : mesh->BoneNames) {
        const auto bone = boneCache.find(name);
        if (bone == boneCache.end()) Core::Log::Loggers::Engine.Error("{0} lacks its bone {1}.", mesh->Name, name);
        // A missing bone still takes its place as null, or all later ones would move up and pull
        // the wrong vertices. Of three names with the second missing, the list is first, null,
        // third.
        bones.push_back(bone == boneCache.end() ? nullptr : bone->second);
    }
    to.SetMesh(std::move(mesh), std::move(bones));
}

bool MeshTools::Combine(std::span<SkinnedMeshRenderer* const> toCombine, SkinnedMeshRenderer& output,
                        std::string name) {
    if (toCombine.empty()) {
        Core::Log::Loggers::Engine.Error("ToCombine is null or empty!");
        return false;
    }
    auto mesh = std::make_shared<SkinnedMesh>(SkinnedMesh{.Name = std::move(name)});
    std::vector<Ref<Transform>> bones;
    for (int slot = 0; const SkinnedMeshRenderer* source : toCombine) {
        mesh->Append(*source->GetMesh(), slot++);
        // Bones are joined in the order of the meshes and aren't made unique: sources with 10 and
        // 12 bones give 22 entries, even where both use the same transform. Each source must have
        // a mesh.
        bones.insert(bones.end(), source->GetBones().begin(), source->GetBones().end());
    }
    output.SetMesh(std::move(mesh), std::move(bones));
    return true;
}

}  // namespace Vantrell::Game
