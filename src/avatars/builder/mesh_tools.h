// From recipes to objects, and from many renderers to one.
#pragma once

#include <span>

#include "avatars/builder/rig_merge.h"
#include "platform/models/recipe.h"
#include "platform/models/skinned_mesh_renderer.h"

namespace Vantrell::Game {

struct MeshTools {
    enum class Extras { All, OfWorn };  // whose springs and attached templates a skeleton gets

    // The bones of a blueprint as objects below `root`.
    static void CreateSkeleton(const Blueprint& blueprint, SceneObject& root, Extras extras = Extras::All);
    // A whole recipe as a new object with one renderer, without a line of ink (render/outline_factory.h).
    static SkinnedMeshRenderer& Instantiate(const ModelRecipe& recipe, SceneObject* parent);

    // Of two with one name the later counts.
    static BoneMap BoneNamesToTransforms(SceneObject& root);
    static void Retarget(std::shared_ptr<const SkinnedMesh> mesh, SkinnedMeshRenderer& to, const BoneMap& boneCache);

    // Each source's place in the list becomes its slot of the texture array. False, and an error, without sources.
    static bool Combine(std::span<SkinnedMeshRenderer* const> toCombine, SkinnedMeshRenderer& output, std::string name);
};

}  // namespace Vantrell::Game
