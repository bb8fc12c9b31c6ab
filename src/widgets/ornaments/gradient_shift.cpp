/*
 * Fades three looks towards a new gradient and overlay colour, frame by frame, then writes the
 * gradient into a material. ChangeTo records the starting colours and sets the progress to 0,
 * which wakes OnFrame; reaching 1 clears it again. Restoring the default is another such fade.
 */
#include "widgets/ornaments/gradient_shift.h"

#include <algorithm>

#include "foundation/log.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

using GradientProperties = BgGradientShift::GradientProperties;

const ObjectType<BgGradientShift> BgGradientShift::Type{
    "BgGradientShift",
    Field<&BgGradientShift::_bg>(),
    Field<&BgGradientShift::_glow>(),
    Field<&BgGradientShift::_gradient>(),
    Field<&BgGradientShift::_overlay>(),
    Field<&BgGradientShift::_ease>(),
    Field<&BgGradientShift::_duration>(),
};

std::optional<GradientProperties> GradientProperties::Of(const Material* material) {
    // No material is an ordinary case and gives no warning, unlike one that lacks the property.
    if (!material) return {};
    if (!material->HasProperty("_ColorTop")) {
        Core::Log::Loggers::Scene.Warn(
            "Tried to set background gradient color but material doesn't support it. Use Custom/Gradient_3Color.");
        return {};
    }
    return {{material->GetColor("_ColorBot"), material->GetColor("_ColorMid"), material->GetColor("_ColorTop")}};
}

GradientProperties GradientProperties::CrossFade(const GradientProperties& from, const GradientProperties& to,
                                                 float share) {
    share = std::clamp(share, 0.0f, 1.0f);
    return {Color::Mix(from.Bottom, to.Bottom, share), Color::Mix(from.Middle, to.Middle, share),
            Color::Mix(from.Top, to.Top, share)};
}

void BgGradientShift::ChangeTo(const GradientProperties& gradient, Color overlayColor) {
    // Starting from the colours now on show lets a change interrupt another without a jump.
    const auto tinted = GetTinted();
    for (size_t i = 0; i < tinted.size(); ++i) {
        if (tinted[i]) _startColors[i] = tinted[i]->GetColor();
    }
    const auto shown = GradientProperties::Of(_gradient ? _gradient->GetMaterial() : nullptr);
    // Saved only once, so later changes can't overwrite the original. The last start colour is the
    // overlay's, by the order of GetTinted.
    if (shown && !_default) _default.emplace(*shown, _startColors.back());
    // With no readable gradient, start and target are the same and the blend stays constant.
    _startGradient = shown.value_or(gradient);
    _targetGradient = gradient;
    _targetOverlayColor = overlayColor;
    _progress = 0;
}

void BgGradientShift::ChangeTo(const Material* material, Color overlayColor) {
    if (const auto gradient = GradientProperties::Of(material)) ChangeTo(*gradient, overlayColor);
}

void BgGradientShift::RestoreDefault() {
    if (_default) ChangeTo(_default->first, _default->second);
}

void BgGradientShift::SetGradient(const GradientProperties& gradient) {
    if (!_gradient || !GradientProperties::Of(_gradient->GetMaterial())) return;
    // The copy keeps these colours out of a material that other looks may share. It is made once
    // and must stay alive while the look shows it.
    if (!_ownMaterial) _ownMaterial = _gradient->GetMaterial()->Copy();
    _ownMaterial->SetColor("_ColorBot", gradient.Bottom);
    _ownMaterial->SetColor("_ColorMid", gradient.Middle);
    _ownMaterial->SetColor("_ColorTop", gradient.Top);
    _gradient->SetMaterial(_ownMaterial.get());
}

void BgGradientShift::OnFrame() {
    if (!_progress) return;
    // A step of 0.25 seconds with a duration of 2 adds 0.125. A duration of 0 finishes within this
    // frame.
    _progress = _duration > 0 ? std::min(*_progress + FrameTime::Now().Step / _duration, 1.0f) : 1;
    const float share = std::clamp(Eased(_ease, *_progress), 0.0f, 1.0f);
    const auto blend = GradientProperties::CrossFade(_startGradient, _targetGradient, share);
    // Must keep the order of GetTinted, since the loop pairs them by index.
    const std::array targets{blend.Bottom, blend.Middle, _targetOverlayColor};
    const auto tinted = GetTinted();
    for (size_t i = 0; i < tinted.size(); ++i) {
        // The first two targets move as well: with a channel going from 0 to 1 in both look and
        // gradient, a share of 0.5 gives a blend of 0.5 and a look of 0.25. At 1 it arrives
        // exactly.
        if (tinted[i]) tinted[i]->SetColor(Color::Mix(_startColors[i], targets[i], share).WithAlpha(_startColors[i].A));
    }
    if (*_progress < 1) return;
    _progress.reset();
    SetGradient(_targetGradient);
}

}  // namespace Vantrell::Game
