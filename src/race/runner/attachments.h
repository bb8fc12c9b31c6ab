// What runners hold in their hands. A powerup's is the template "Race/Attachments/" and its id; "-1" stands in for
// those that have none.
#pragma once

#include "platform/objects/scene_object.h"

namespace Vantrell::Game {

class MeshSnapshot;

struct Attachments {
    static SceneObject* GetAttachment(int powerupId);  // a new one, without a parent; null without any template

    // Puts it at the target's place. With the runner's picture given, it becomes a part of that.
    static void Attach(SceneObject& item, SceneObject* target, MeshSnapshot* outline);
    // Takes it out of the picture, and leaves it below the target.
    static void Remove(SceneObject& item, SceneObject* target, MeshSnapshot* outline);
};

}  // namespace Vantrell::Game
