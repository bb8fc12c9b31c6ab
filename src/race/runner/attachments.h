// What runners hold in their hands. A powerup's is the template "Race/Attachments/" and its id; "-1" stands in for
// those that have none.
#pragma once

#include "platform/objects/scene_object.h"
#include "platform/renderers/sprite_renderer.h"

namespace Vantrell::Game {

class MeshSnapshot;

struct Attachments {
    static SceneObject* GetAttachment(int powerupId);  // a new one, without a parent; null without any template

    // Puts it at the target's place. With the runner's picture given, it becomes a part of that.
    static void Attach(SceneObject& item, SceneObject* target, MeshSnapshot* outline);
    // Takes it out of the picture, and leaves it below the target.
    static void Remove(SceneObject& item, SceneObject* target, MeshSnapshot* outline);
};

// On an attachment that is no more than its powerup's icon. A Billboard beside it lets that face the viewer, however
// the hand turns: an attachment looks along +Z like its animal, and is mirrored along that for an aim to the left.
class HeldPicture final : public Component {
public:
    static const ObjectType<HeldPicture> Type;

    void Show(int powerupId);

private:
    Ref<SpriteRenderer> _picture;
};

}  // namespace Vantrell::Game
