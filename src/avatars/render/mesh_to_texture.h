// Makes a flat picture of a model in the race, just before the main camera draws:
//   picture->SetRoot(*animal);
// Its texture exists only while the quad is in sight, and follows the quad's size on the screen.
#pragma once

#include "avatars/render/mesh_snapshot.h"
#include "foundation/event.h"

namespace Vantrell::Game {

class MeshToTexture final : public MeshSnapshot {
public:
    static const ObjectType<MeshToTexture> Type;

    // The race's camera tells this. Textures keep their size through a slow zoom, and get the right one after it.
    static bool& IsCameraZooming();

    float TexturePixelRatio = 1;  // 2 smooths the edges
    int SortingOffset = 0;
    float SilhouetteColor = 0;  // for the outline pass

    void SetRoot(SceneObject& root) override;
    void SetOutlineColor(Color color) { _outlineColor = color.WithAlpha(0); }

    // The next picture, and only that one, also goes into this texture.
    void SetOverrideTarget(RenderTarget* texture, float outlineSize, float alpha) {
        _override = {texture, outlineSize, alpha};
    }

private:
    struct Override {
        Ref<RenderTarget> target;
        float outlineSize = 0, alpha = 0;
    };

    void OnLateFrame() override;
    void OnDisable() override;
    void CameraOnPreRender();
    bool UpdateTextureRatio(Vector2 sizeOnScreen);
    void SetOutlineValues(Rect onScreen) const;
    void DrawOverride(const Override& wish) const;

    Color _outlineColor = Color::Clear;
    Override _override;
    bool _wasZooming = false;
    Ref<Camera> _cam;
    Subscription _preRender;
};

}  // namespace Vantrell::Game
