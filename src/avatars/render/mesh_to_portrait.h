// Head and shoulders of an animal as a texture. As a component it draws once and then deactivates its object; in the
// tutorial's race it goes on drawing. Whoever only knows an outfit takes a ModelIcon, which renders its pictures here,
// but from a viewpoint of its own: every head is to have the same size, whatever hat it wears.
#pragma once

#include "avatars/builder/animal_mesh.h"
#include "avatars/render/mesh_snapshot.h"

namespace Vantrell::Game {

class MeshToPortrait final : public MeshSnapshot {
public:
    static const ObjectType<MeshToPortrait> Type;

    // It stands at the offset's X and Z in the world, and looks down at the point the offset's Y above the neck.
    static Viewpoint GetAnimalMeshPortraitMatrices(const AnimalMesh& mesh, float snapshotSize, Vector3 offset,
                                                   float projectionZoom);
    static std::unique_ptr<RenderTarget> RenderPortrait(int width, int height, RendererList renderers,
                                                        const Viewpoint& viewpoint);

    bool IsReady = false;

private:
    void OnLateFrame() override;
};

}  // namespace Vantrell::Game
