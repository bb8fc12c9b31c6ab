// Shows the status effects of a runner, by the table "Race/StatusEffects". Effects that belong together share an entry,
// which is shown once for as long as any of them acts.
// A rival's effects may begin in frames that are computed again, since only the server can tell of them. They end by
// the present alone, and what a rollback brings back comes without its sounds.
#pragma once

#include <optional>
#include <vector>

#include "app/audio/ui_sounds.h"
#include "platform/animation/animator.h"
#include "platform/objects/asset.h"
#include "race/actors/template_pool.h"
#include "race/effects/frame_stamp.h"
#include "race/effects/player_vfx.h"

namespace Vantrell::Game {

// The root of each template that the table names. An animator beside it is told "Alive" and "AboutToExpire".
class StatusEffectActor final : public Component {
public:
    static const ObjectType<StatusEffectActor> Type;

    void Initialize();
    void UpdateLife(int framesLeft, int framesInAll);
    int GetFramesLeft() const { return _framesLeft; }
    int GetFramesInAll() const { return _framesInAll; }  // more once it is prolonged; 0 for one that has no end
    void Expire();                                       // its streams of particles stop
    bool IsOver() const;

private:
    float _destroyDelay = 0.6f;  // seconds from its expiry
    int _aboutToExpireFrames = 0;

    double _overAt = 0;
    int _framesLeft = 0, _framesInAll = 0;
};

struct IdToVisuals {
    struct EventParameters {
        std::vector<Ref<SceneObject>> Vfx;  // expire at once
        std::vector<std::string> AnimatorTriggers;
        std::vector<SoundTag> AudioTags;

        static constexpr auto Fields();
    };

    std::vector<int> StatusEffectIds;
    Ref<SceneObject> Vfx;
    std::optional<float> Tilt;  // with one, the runner points where it flies and so many degrees further up
    std::vector<std::string> AnimatorBooleans;
    EventParameters OnCreated, OnDestroyed;

    static constexpr auto Fields();
};

class StatusEffectVisuals final : public Asset {
public:
    static const ObjectType<StatusEffectVisuals> Type;

    std::vector<IdToVisuals> Visuals;

private:
    void Check(JsonMistakes& mistakes) const;
};

class StatusEffectX final : public PlayerVfx {
public:
    static const ObjectType<StatusEffectX> Type;

    bool IsShown(int statusEffectId) const;
    std::optional<float> GetTilt() const;  // degrees; nothing while the ground decides

private:
    struct EffectLink {
        const IdToVisuals* Visuals = nullptr;
        bool IsShown = false;
        bool WasAnnounced = false;
        StatusEffectActor* Instance = nullptr;
        FrameStamp Began, Ended;
    };
    struct Span {
        int FirstFrame = 0, ExpireFrame = 0;
    };

    void Begin() override;
    void UpdateEffect(const Qelm::PlayerState& state, int frame) override;
    void OnFrameSimulated(int frame, int offset, bool inRewind);

    std::optional<Span> FindActing(const IdToVisuals& visuals, int frame, int offset) const;
    void Show(EffectLink& link, Span span);
    void Remove(EffectLink& link);
    void Apply(const IdToVisuals::EventParameters& parameters);
    void UpdateAnimatorBooleans() const;
    StatusEffectActor& Spawn(SceneObject& original);
    void Expire(StatusEffectActor& instance);

    Ref<StatusEffectVisuals> _visuals;
    Ref<SceneObject> _holder;  // of all that is spawned

    std::vector<EffectLink> _links;  // one for each entry
    std::optional<TemplatePool> _pool;
    std::vector<StatusEffectActor*> _expiring;
    Ref<Animator> _animator;
    Subscription _simulatedFrames;
};

}  // namespace Vantrell::Game
