// The line of ink around models. An outlined renderer has two sets of materials, one solid and one to see through, and
// a swapper that holds both.
#pragma once

#include <map>
#include <span>

#include "platform/models/skinned_mesh_renderer.h"

namespace Vantrell::Game {

// Copies share the materials, and agree on the active group.
class MaterialSwapper {
public:
    static constexpr int Opaque = 1, Transparent = 2;

    explicit MaterialSwapper(SkinnedMeshRenderer& renderer) : _renderer(&renderer) {}

    void AddGroup(int groupId, Materials materials, bool activate);
    void ActivateGroup(int groupId) const;
    void SetTransparent(float alpha) const;  // nothing without that group

    bool HasGroup(int groupId) const { return _groups.contains(groupId); }
    const std::map<int, Materials>& GetGroupMaterials() const { return _groups; }

private:
    Ref<SkinnedMeshRenderer> _renderer;
    std::map<int, Materials> _groups;
};

struct OutlineFactory {
    using Renderers = std::span<SkinnedMeshRenderer* const>;

    // Those that have more than one material already are left alone.
    static void AddOutline(Renderers renderers, Color color, std::vector<MaterialSwapper>& swappersToAdd,
                           int renderQueueOffset = 0);

    // These change the active materials. The line grows with the model by itself; adapting it makes it grow a little
    // less, so that it suits a model of which one unit covers `scale` units of a canvas.
    static void SetOutlineThickness(Renderers renderers, float thickness);
    static void SetAdaptiveOutlineThickness(Renderers renderers, float scale);
    static void SetOutlineColor(Renderers renderers, Color color);
    static void Tint(Renderers renderers, Color tint);  // the line keeps its colour
};

}  // namespace Vantrell::Game
