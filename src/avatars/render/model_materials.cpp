/*
 * Makes the materials for animals' parts and clothes, and one for a texture array built from many
 * slots.
 */
#include "avatars/render/model_materials.h"

namespace Vantrell::Game {

std::shared_ptr<Material> MakePartMaterial(Texture* palette) {
    auto material = std::make_shared<Material>(ModelShaders::Part);
    material->SetKeyword("SKINNED_MODEL", true);
    material->SetTexture("_MainTex", palette);
    return material;
}

std::shared_ptr<Material> MakeClothesMaterial(Texture* ofWearer, Texture* own) {
    auto material = std::make_shared<Material>(ModelShaders::Clothes);
    material->SetTexture("_MainTex", ofWearer);
    material->SetTexture("_ArmorTex", own);
    return material;
}

TextureSlot GetTextures(const Material& ofPartOrClothes) {
    return {ofPartOrClothes.GetTexture("_MainTex"), ofPartOrClothes.GetTexture("_ArmorTex")};
}

std::shared_ptr<Material> MakeArrayMaterial(std::string_view shader, std::span<const TextureSlot> slots) {
    const auto both = std::make_shared<std::pair<Material, std::unique_ptr<Texture>>>(shader, MakeTextureArray(slots));
    both->first.SetTexture("_MainTex", both->second.get());
    // It points at the material but shares ownership of the whole pair, so the array stays alive
    // as long as anyone holds this pointer. The material itself gets only a raw pointer to it.
    return {both, &both->first};
}

}  // namespace Vantrell::Game
