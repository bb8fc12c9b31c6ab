// The builder's work on a skeleton: meshes for its parts, what it wears, the merge, glow and outline.
#pragma once

#include "avatars/builder/animal_mesh.h"
#include "avatars/catalogue/animal_mapper.h"

namespace Vantrell::Game {

// Ids of what can't be put on become 0.
void Dress(AnimalMesh& mesh, const ModelRecipe& recipe, AnimalMapper::AnimalWithSkin animal, AnimalRigConfig& config,
           bool combines);
// Leaves the bare skeleton, as Dress found it.
void Undress(AnimalMesh& mesh);

}  // namespace Vantrell::Game
