// What shows each type of powerup: the asset "Race/Powerups". A definition is one kind of thing, such as a saw or a
// blast, with the templates for all that can happen to it; its types differ only in picture, size and colour.
#pragma once

#include <vector>

#include "platform/art/sprite.h"
#include "platform/objects/asset.h"

namespace Vantrell::Game {

class TemplatePool;

enum class Occasion {
    Life,             // the powerup itself
    Use,              // it came into the race; a passive has acted
    Target,           // on each of its targets, for as long as it is one
    Hit,              // blocked or not
    SuccessfulHit,    // not blocked
    UnsuccessfulHit,  // blocked
    Block,            // it has blocked another
    Destroy,          // it ended before its time
    Expire,           // its time was up
};

struct PowerupLook {
    int Type = 0;
    Ref<Vantrell::Sprite> Sprite;          // for each ActorPicture in the templates
    float Size = 1;                        // the scale of the powerup itself; effects keep their own
    Vantrell::Color Color = Color::White;  // for each ActorTint

    static constexpr auto Fields();
};

struct ActorDefinitionObject {
    using Templates = std::vector<Ref<SceneObject>>;

    const Templates& GetEffects(Occasion occasion) const;
    void PreWarm(TemplatePool& pool) const;

    Ref<SceneObject> Visual;  // has a PowerupActor; all the others have an ActorEffect
    Templates Use, Target, Hit, SuccessfulHit, UnsuccessfulHit, Block, Destroy, Expire;
    bool IgnoreHitEffectsOnBlock = false;  // a target that is guarded isn't marked
    std::vector<PowerupLook> Types;

    static constexpr auto Fields();
};

class ActorDefinitions final : public Asset {
public:
    static const ObjectType<ActorDefinitions> Type;

    struct Entry {
        const ActorDefinitionObject* Definition = nullptr;
        const PowerupLook* Look = nullptr;

        explicit operator bool() const { return Definition; }
    };

    Entry Find(int entityType) const;

private:
    void Check(JsonMistakes& mistakes) const;

    std::vector<ActorDefinitionObject> _definitions;
};

}  // namespace Vantrell::Game
