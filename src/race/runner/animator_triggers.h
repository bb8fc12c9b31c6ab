// Sets triggers of a runner's animator, and plays effects and sounds, when one of its powerups appears, kills or ends.
// Slams, slides and abilities are powerups too, and get their motions this way. It lies on a child of the runner's
// view.
#pragma once

#include "platform/animation/animator.h"
#include "race/effects/frame_stamp.h"
#include "simulation/entities/player_entity.h"

namespace Vantrell::Game {

class AnimatorTriggers final : public Component {
public:
    static const ObjectType<AnimatorTriggers> Type;

    static void RegisterKill(int killerEntityId, int frame);
    void UpdateTriggers(const Qelm::PlayerEntity& runner, Animator& animator);

private:
    struct VfxInfo {
        Ref<SceneObject> Template;
        bool Parent = false;  // it moves with the runner

        static constexpr auto Fields() { return FieldList(Field<&VfxInfo::Template>(), Field<&VfxInfo::Parent>()); }
    };
    struct Triggers {
        std::vector<std::string> Parameters;
        std::vector<VfxInfo> Vfx;
        std::vector<std::string> AudioTags;
        FrameStamp LastFrameActedOn;

        static constexpr auto Fields() {
            return FieldList(Field<&Triggers::Parameters>(), Field<&Triggers::Vfx>(), Field<&Triggers::AudioTags>());
        }
    };
    struct EntityToTrigger {
        int EntityId = 0;  // a powerup's type
        Triggers OnSpawned, OnKill, OnDeath;

        static constexpr auto Fields() {
            using Self = EntityToTrigger;
            return FieldList(Field<&Self::EntityId>(), Field<&Self::OnSpawned>(), Field<&Self::OnKill>(),
                             Field<&Self::OnDeath>());
        }
    };

    void OnStart() override;
    void Raise(Triggers& triggers, int stamp, Animator& animator);

    std::vector<EntityToTrigger> _triggers;  // of two for one type the later counts
    Subscription _deaths;
};

}  // namespace Vantrell::Game
