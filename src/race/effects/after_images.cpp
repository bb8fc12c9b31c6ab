// While its conditions hold, a runner leaves silhouettes of itself behind, which fade. They are copies of its picture,
// in a few small textures that take turns. A picture can be copied to one place in a frame, so the conditions of two
// trails should exclude each other.
#include <memory>

#include "avatars/render/mesh_to_texture.h"
#include "platform/drawing/render_target.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "race/effects/player_vfx.h"

namespace Vantrell::Game {

namespace {

// Leaves fading copies of a runner's picture along its way. Each late frame first checks whether
// the runner has moved far enough to take another copy, then ages the copies that exist and
// updates their place and tint. Capture picks the next of four slots in turn, and Create fills a
// slot with its texture and renderer at first use. The slots are kept and used again, so after the
// fourth copy no more textures are made.
class AfterImages final : public PlayerVfx {
public:
    static const ObjectType<AfterImages> Type;

private:
    struct Silhouette {
        Ref<MeshRenderer> Renderer;
        // Owned here, while the renderer and the picture get just a plain pointer to it.
        std::unique_ptr<RenderTarget> Texture;
        Vector3 Position;
        float SecondsLeft = 0;
    };

    void OnLateFrame() override {
        const Vector3 place = GetTransform().GetPosition();
        // The distance is measured from the last copy and not from the last frame, so slow
        // movement adds up until it reaches the spacing.
        if (_player->GetPicture().GetRenderTexture() && (place - _lastPosition).Length() >= _spacing &&
            ShouldEffect()) {
            _lastPosition = place;
            Capture();
        }
        for (Silhouette& image : _images) {
            if (!image.Renderer) continue;
            image.SecondsLeft -= FrameTime::Now().Step;
            // Set before the test below, so that an image whose time has run out is switched off
            // and doesn't stay at its last tint.
            image.Renderer->SetEnabled(image.SecondsLeft > 0);
            if (image.SecondsLeft <= 0) continue;
            // Placed again each frame, so that the image stays where it was taken while the runner
            // moves on.
            image.Renderer->GetTransform().SetPosition(image.Position);
            // Fades evenly: with 0.2 seconds in all and 0.05 left, a quarter of the tint's alpha
            // remains.
            image.Renderer->Overrides.Colors["_Color"] = _tint.WithAlpha(_tint.A * image.SecondsLeft / _seconds);
        }
    }

    void Capture() {
        MeshToTexture& picture = _player->GetPicture();
        // The fifth copy takes slot 0 again, the oldest, even if that is still visible.
        Silhouette& image = _images[_taken++ % _images.size()];
        if (!image.Renderer) Create(image, picture);
        // Moves from the middle of the picture to its lower left corner: a size of 2 shifts it by
        // 1 both ways. Create scales the mesh by the same size.
        image.Position = picture.GetTransform().GetPosition() - Vector3(0.5f, 0.5f, 0) * picture.SnapshotWorldSize;
        image.SecondsLeft = _seconds;
        picture.SetOverrideTarget(image.Texture.get(), 0, 1);
    }

    void Create(Silhouette& image, MeshToTexture& picture) const {
        constexpr int texels = 128;
        image.Texture = std::make_unique<RenderTarget>(texels, texels);
        image.Renderer = SceneObject::Create("Image", GetObject())->AddComponent<MeshRenderer>();
        MeshRenderer& renderer = *image.Renderer;
        renderer.SetMesh(picture.GetRenderer().GetMesh());
        renderer.SetMaterial(picture.GetRenderer().GetMaterial());
        renderer.SortingOrder = _sortingOrder;
        renderer.Overrides.Textures["_MainTex"] = image.Texture.get();
        renderer.Overrides.Colors["_Intensity"] = Color::White;
        renderer.GetTransform().SetLocalScale({picture.SnapshotWorldSize, picture.SnapshotWorldSize, 1});
    }

    Color _tint = Color::White;
    float _spacing = 1;  // the way between two
    float _seconds = 0.2f;
    int _sortingOrder = 43;

    std::array<Silhouette, 4> _images;
    size_t _taken = 0;
    Vector3 _lastPosition;
};

const ObjectType<AfterImages> AfterImages::Type{
    "AfterImages",
    PlayerVfx::Type,
    Field<&AfterImages::_tint>(),
    Field<&AfterImages::_spacing>(),
    Field<&AfterImages::_seconds>(),
    Field<&AfterImages::_sortingOrder>(),
};

}  // namespace

}  // namespace Vantrell::Game
