/*
 * Swaps a graphic or a text between an authored look and the one stored by CaptureDefaults, which
 * has to run before the first Apply, since a revert writes back whatever is stored.
 */
#include "widgets/button/look_overrides.h"

namespace Vantrell::Game {

void ToggleImageOverride::CaptureDefaults() {
    if (!Target) return;
    if (const auto* image = dynamic_cast<Image*>(Target.Get())) DefaultSprite = image->GetSprite();
    DefaultMaterial = Target->GetMaterial();
    DefaultColor = Target->GetColor();
}

void ToggleImageOverride::Apply(bool revert) const {
    if (!Target) return;
    auto* image = dynamic_cast<Image*>(Target.Get());
    // Without a ToggledSprite the sprite is not touched in either direction, whereas material and
    // colour are written each time.
    if (image && ToggledSprite) image->SetSprite(revert ? DefaultSprite : ToggledSprite);
    Target->SetMaterial(revert ? DefaultMaterial : ToggledMaterial);
    Target->SetColor(revert ? DefaultColor : ToggledColor);
}

void ToggleTextOverride::CaptureDefaults() {
    if (!Target) return;
    DefaultMaterial = Target->GetMaterial();
    DefaultColor = Target->GetColor();
}

void ToggleTextOverride::Apply(bool revert) const {
    if (!Target) return;
    Target->SetMaterial(revert ? DefaultMaterial : ToggledMaterial);
    Target->SetColor(revert ? DefaultColor : Color);
}

}  // namespace Vantrell::Game
