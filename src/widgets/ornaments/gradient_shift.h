// Blends the background of a screen into other colours, such as those of a prize's rarity, and back. The looks keep
// their own alpha. The gradient itself, whose material is of the shader "UI/Gradient", changes at the end.
#pragma once

#include <array>
#include <memory>
#include <optional>

#include "platform/canvas/graphic.h"
#include "platform/drawing/material.h"
#include "platform/tweens/ease.h"

namespace Vantrell::Game {

class BgGradientShift final : public Component {
public:
    static const ObjectType<BgGradientShift> Type;

    struct GradientProperties {
        static std::optional<GradientProperties> Of(const Material* material);  // warns of one without a gradient
        static GradientProperties CrossFade(const GradientProperties& from, const GradientProperties& to, float share);

        Color Bottom, Middle, Top;
    };

    void ChangeTo(const GradientProperties& gradient, Color overlayColor);
    void ChangeTo(const Material* material, Color overlayColor);
    void RestoreDefault();  // as it was before the first change
    void SetGradient(const GradientProperties& gradient);

private:
    void OnFrame() override;
    std::array<Graphic*, 3> GetTinted() const { return {_bg, _glow, _overlay}; }

    Ref<Graphic> _bg, _glow, _gradient, _overlay;  // each may be none
    Ease _ease = Ease::InOutSine;
    float _duration = 1;

    std::optional<float> _progress;  // while it changes
    std::array<Color, 3> _startColors;
    GradientProperties _startGradient, _targetGradient;
    Color _targetOverlayColor;
    std::optional<std::pair<GradientProperties, Color>> _default;
    std::unique_ptr<Material> _ownMaterial;
};

}  // namespace Vantrell::Game
