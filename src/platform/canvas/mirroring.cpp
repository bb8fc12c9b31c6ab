/*
 * Decides whether a canvas is mirrored and which looks must be turned back to stay readable.
 * IsMirrored judges a root canvas, FindMirrorLine a single look, and TurnBack joins the two to
 * convert a rectangle.
 */
#include "platform/canvas/mirroring.h"

#include <algorithm>

#include "platform/canvas/image.h"
#include "platform/objects/object_fields.h"
#include "platform/text/languages.h"
#include "platform/text/text.h"

namespace Vantrell {

namespace {

// Sprites with letters, digits, hands of a clock and the like.
class Signs final : public Asset {
public:
    static const ObjectType<Signs> Type;

    static bool Has(const Sprite* sprite) {
        const Signs* signs = FindAsset<Signs>("Text/Signs");
        // Without a sprite, or without the asset, nothing counts as a sign.
        return sprite && signs && std::ranges::any_of(signs->_sprites, [&](const auto& one) { return one == sprite; });
    }

private:
    std::vector<Ref<Sprite>> _sprites;
};
const ObjectType<Signs> Signs::Type{"Signs", Required<&Signs::_sprites>()};

}  // namespace

const ObjectType<KeepsSides> KeepsSides::Type{"KeepsSides"};

bool IsMirrored(const Canvas& root) {
    return Languages::Get().IsRightToLeft() && root.GetMode() != CanvasMode::World && !root.GetComponent<KeepsSides>();
}

bool IsInMirroredCanvas(const SceneObject* object) {
    // The root is looked up only for a language that runs from right to left; otherwise the answer
    // is already no.
    const Canvas* root = Languages::Get().IsRightToLeft() ? Canvas::FindRoot(object) : nullptr;
    return root && IsMirrored(*root);
}

std::optional<float> FindMirrorLine(const Graphic& graphic) {
    // Asked first, so that a look's own line takes precedence over the centre of its rectangle.
    if (const auto* upright = dynamic_cast<const StaysUpright*>(&graphic)) return upright->GetMirrorLine();
    const auto* image = dynamic_cast<const Image*>(&graphic);
    const bool isRead = dynamic_cast<const Text*>(&graphic) || dynamic_cast<const TextureImage*>(&graphic) ||
                        (image && Signs::Has(image->GetSprite()));
    return isRead ? std::optional(graphic.GetTransform().GetRect().Center().X) : std::nullopt;
}

Rect TurnBack(const Graphic& graphic, Rect rect) {
    const auto line = IsInMirroredCanvas(graphic.GetObject()) ? FindMirrorLine(graphic) : std::nullopt;
    // The old right edge becomes the new left one and the width stays: around a line at 50, 10 to
    // 30 becomes 70 to 90, and a second turn leads back to 10.
    if (line) rect.Min.X = 2 * *line - rect.Max().X;
    return rect;
}

}  // namespace Vantrell
