/*
 * Gives models their line of ink by swapping whole sets of materials. AddOutline builds a solid
 * and a see-through group for each suitable renderer and appends a swapper, which keeps the set
 * that isn't in use alive. The functions for thickness, colour and tint reach only what a renderer
 * wears at that moment, and the groups share no material, so a group activated later lacks those
 * changes.
 */
#include "avatars/render/outline_factory.h"

#include <algorithm>

#include "avatars/render/model_materials.h"
#include "foundation/log.h"
#include "model/tables/animal_effects.h"

namespace Vantrell::Game {

void MaterialSwapper::AddGroup(int groupId, Materials materials, bool activate) {
    // An id that is taken keeps its first materials; the new ones are dropped and not activated.
    if (!_groups.try_emplace(groupId, std::move(materials)).second) {
        return Core::Log::Loggers::Game.Error("Trying to add material group {0}, which already exists", groupId);
    }
    if (activate) ActivateGroup(groupId);
}

void MaterialSwapper::ActivateGroup(int groupId) const {
    if (!HasGroup(groupId)) {
        return Core::Log::Loggers::Game.Error("Trying to activate material group {0}, which does not exists", groupId);
    }
    // Materials that are already worn aren't set again, so SetTransparent can be called over and
    // over with a new alpha.
    if (_renderer && _renderer->GetMaterials() != _groups.at(groupId)) _renderer->SetMaterials(_groups.at(groupId));
}

void MaterialSwapper::SetTransparent(float alpha) const {
    if (!HasGroup(Transparent)) return;
    ActivateGroup(Transparent);
    // An alpha of 1 doesn't bring the solid group back; that takes ActivateGroup(Opaque).
    for (const auto& material : _groups.at(Transparent)) material->SetFloat("_Alpha", alpha);
}

namespace {

bool HasShader(const Material& material, std::string_view name) {
    return material.GetShader() && material.GetShader()->GetName() == name;
}

void ForEachMaterial(OutlineFactory::Renderers renderers, auto&& change) {
    for (const SkinnedMeshRenderer* renderer : renderers) {
        for (const auto& material : renderer->GetMaterials()) change(*material);
    }
}

MaterialSwapper MakeOutlineGroups(SkinnedMeshRenderer& renderer, Color color, int firstQueue) {
    const auto queued = [&](std::shared_ptr<Material> material, int place) {
        material->SetQueue(firstQueue + place);
        return material;
    };
    const auto hull = [&](std::string_view shader, int place) {
        auto material = std::make_shared<Material>(shader);
        material->SetColor("_OutlineColor", color);
        material->SetFloat("_Thickness", AnimalEffectsConfig::Get().OutlineThickness);
        material->SetFloat("_DepthOffset", AnimalEffectsConfig::Get().OutlineDepthOffset);
        return queued(std::move(material), place);
    };
    // The solid group goes on using the model's own material. The see-through group needs a copy,
    // since its queue, and for some its shader, differ. AddOutline has made sure that there is a
    // first material.
    const std::shared_ptr<Material> own = renderer.GetMaterials().front();
    std::shared_ptr<Material> seeThrough = own->Copy();
    if (HasShader(*own, ModelShaders::Array)) seeThrough->SetShader(FindAsset<Shader>(ModelShaders::ArrayTransparent));
    seeThrough = queued(seeThrough, 2);
    const auto lastLine = hull("Vantrell/InvertedHullOutlineTransparent", 3);

    // Glass comes after all that is solid, and hides nothing before that is drawn.
    const bool isGlass = renderer.GetObject()->Tag == "Ignore";
    Materials transparent{seeThrough, lastLine};
    if (!isGlass) {
        transparent.insert(transparent.begin(), {hull("Vantrell/InvertedHullOutlineTransparentPuncher", 0),
                                                 queued(std::make_shared<Material>("Vantrell/DepthOnly"), 1)});
    }
    MaterialSwapper swapper(renderer);
    // The queue sets the order, not the place in this list: a usual model comes at 0 and its line
    // at 1, while glass comes at 2, after its line.
    swapper.AddGroup(MaterialSwapper::Opaque, {hull("Vantrell/InvertedHullOutline", 1), queued(own, isGlass ? 2 : 0)},
                     true);
    swapper.AddGroup(MaterialSwapper::Transparent, std::move(transparent), false);
    return swapper;
}

}  // namespace

void OutlineFactory::AddOutline(Renderers renderers, Color color, std::vector<MaterialSwapper>& swappersToAdd,
                                int renderQueueOffset) {
    for (SkinnedMeshRenderer* renderer : renderers) {
        // Outlined renderers wear at least two materials, so a second call passes them over. Those
        // skipped get no swapper, so the indices of swappers and renderers may differ.
        if (!renderer || renderer->GetMaterials().size() != 1) continue;
        swappersToAdd.push_back(MakeOutlineGroups(*renderer, color, RenderQueue::Transparent + renderQueueOffset));
    }
}

void OutlineFactory::SetOutlineThickness(Renderers renderers, float thickness) {
    ForEachMaterial(renderers, [&](Material& material) { material.SetFloat("_Thickness", thickness); });
}

void OutlineFactory::SetAdaptiveOutlineThickness(Renderers renderers, float scale) {
    constexpr float usualScale = 130;
    // At a scale of 260 the factor is the cube root of 0.5, about 0.79, so a model twice the usual
    // size gets a line about 1.59 times as thick. Above about 379 it stays at 0.7, below about 53
    // at 1.35.
    const float factor = std::clamp(std::cbrt(usualScale / scale), 0.7f, 1.35f);
    SetOutlineThickness(renderers, AnimalEffectsConfig::Get().OutlineThickness * factor);
}

void OutlineFactory::SetOutlineColor(Renderers renderers, Color color) {
    ForEachMaterial(renderers, [&](Material& material) { material.SetColor("_OutlineColor", color); });
}

void OutlineFactory::Tint(Renderers renderers, Color tint) {
    ForEachMaterial(renderers, [&](Material& material) { material.SetColor("_Color", tint); });
}

}  // namespace Vantrell::Game
