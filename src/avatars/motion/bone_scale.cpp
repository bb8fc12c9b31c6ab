/*
 * Puts an animal's proportions on its animator as a pose on the scaling layer, and then scales
 * three bones late in each frame. SetBoneScales finds out whether the controller has that layer,
 * and ScaleBones relies on its answer.
 */
#include "avatars/motion/bone_scale.h"

#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<BoneScale> BoneScale::Type{"BoneScale"};

void BoneScale::Setup(const AnimalObject& animal, Transform& root, Transform& head, Transform& hips) {
    _data = animal.BoneScale;
    _eyeLidClip = animal.IngameEyeLidClip;
    _root = &root;
    _head = &head;
    _hips = &hips;
    SetBoneScales();
}

void BoneScale::SetBoneScales() {
    Animator* animator = GetComponent<Animator>();
    const int layer = animator ? animator->GetLayerIndex("ScaleSizeLayer") : -1;
    _hasLayer = layer >= 0;
    if (!_hasLayer) return;
    // The weight is set in both cases, so that a size of 0 also switches off a layer that was on.
    animator->SetLayerWeight(layer, _data.ScaleSize > 0 ? 1 : 0);
    if (_data.ScaleSize <= 0) return;
    // A scaling clip that is already overridden stays, and then the eyelids are left alone too.
    if (_data.ScaleClip && !animator->GetOverrides().contains(DefaultScalingClipName)) {
        ClipOverrides overrides = animator->GetOverrides();
        ReplaceScalingClip(overrides, _data.ScaleClip, _eyeLidClip);
        animator->SetOverrides(overrides);
    }
    animator->Play("ScaleSizeLayer.ScaleSizeState", Animator::AnyLayer, _data.ScaleSize);
}

void BoneScale::ReplaceScalingClip(ClipOverrides& overrides, AnimationClip* scalingClip, AnimationClip* eyeLidClip) {
    if (scalingClip) overrides[std::string(DefaultScalingClipName)] = scalingClip;
    if (eyeLidClip) overrides[std::string(DefaultEyelidsClipName)] = eyeLidClip;
}

// The head and the hips get their scales in the rig's own space, whatever their parents have.
void BoneScale::ScaleBones() {
    if (!_hasLayer) return;
    // With root 2, hips 1.5 and head 1.2, the hips get 1.5 / 2 = 0.75 and the head 1.2 / 1.5 =
    // 0.8. Multiplied down the chain, 2 * 0.75 = 1.5 and 1.5 * 0.8 = 1.2 come out again.
    const auto set = [](Transform* bone, float scale) {
        if (bone && bone->GetLocalScale() != Vector3(scale, scale, scale)) bone->SetLocalScale({scale, scale, scale});
    };
    set(_root, _data.RootScale);
    set(_head, _data.HeadScale / _data.HipsScale);
    set(_hips, _data.HipsScale / _data.RootScale);
}

}  // namespace Vantrell::Game
