// An animal's own proportions on top of the clips that all share: a pose on the layer "ScaleSizeLayer", and the scales
// of root, head and hips. Under a controller without that layer it does nothing.
#pragma once

#include "avatars/catalogue/catalogue_objects.h"
#include "platform/animation/animator.h"

namespace Vantrell::Game {

class BoneScale final : public Component {
public:
    static const ObjectType<BoneScale> Type;
    static constexpr std::string_view DefaultScalingClipName = "1000_Default_Scale";
    static constexpr std::string_view DefaultEyelidsClipName = "General_Eyelids_Default";

    void Setup(const AnimalObject& animal, Transform& root, Transform& head, Transform& hips);
    void SetBoneScales();  // again whenever the animator has begun anew
    void ScaleBones();

    // Each only when it is given.
    static void ReplaceScalingClip(ClipOverrides& overrides, AnimationClip* scalingClip, AnimationClip* eyeLidClip);

private:
    void OnStart() override { SetBoneScales(); }
    void OnLateFrame() override { ScaleBones(); }

    BoneScaleData _data;
    Ref<AnimationClip> _eyeLidClip;
    Ref<Transform> _root, _head, _hips;
    bool _hasLayer = false;
};

}  // namespace Vantrell::Game
