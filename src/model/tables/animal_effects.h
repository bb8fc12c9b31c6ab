// How animals are drawn apart from their own looks: outlines, the flash of invulnerability, stealth and glow.
#pragma once

#include <string>

#include "model/config/authored_records.h"

namespace Vantrell::Game {

struct GlowSettings {
    static constexpr int MaxGlowCount = 8;

    int BlurReductionCount = 4;      // each halves the picture and doubles it again, and widens the blur
    float UniversalGlowBooster = 1;  // on the alpha of all glows, after the blur

    static constexpr auto Fields() {
        return FieldList(Field<&GlowSettings::BlurReductionCount>(), Field<&GlowSettings::UniversalGlowBooster>());
    }
};

struct AnimalEffectsConfig : AuthoredRecord<AnimalEffectsConfig> {
    static constexpr std::string_view Path = "AnimalEffectsConfig";

    static const AnimalEffectsConfig& Get() { return Instance(); }
    const GlowSettings& GetGlowSettingsForScene(std::string_view scene) const {
        return scene == "InGame" ? IngameGlowSettings : MenuGlowSettings;
    }

    float OutlineThickness = 0.0025f;
    float IngameOutlineThickness = 0.0025f;
    float OutlineDepthOffset = -0.002f;
    float FlashMinAlpha = 0;
    float FlashMaxAlpha = 0;
    float InvulnerableFlashDuration = 0;  // seconds from the one alpha to the other
    std::string FlashEaseCurve;           // the name of an ease
    float StealthAlpha = 0.5f;
    GlowSettings IngameGlowSettings;
    GlowSettings MenuGlowSettings;
    float ReferenceAnimalHeightInUnits = 3;  // for fitting an animal into a rectangle

    static constexpr auto Fields() {
        return FieldList(
            Field<&AnimalEffectsConfig::OutlineThickness>(), Field<&AnimalEffectsConfig::IngameOutlineThickness>(),
            Field<&AnimalEffectsConfig::OutlineDepthOffset>(), Field<&AnimalEffectsConfig::FlashMinAlpha>(),
            Field<&AnimalEffectsConfig::FlashMaxAlpha>(), Field<&AnimalEffectsConfig::InvulnerableFlashDuration>(),
            Field<&AnimalEffectsConfig::FlashEaseCurve>(), Field<&AnimalEffectsConfig::StealthAlpha>(),
            Field<&AnimalEffectsConfig::IngameGlowSettings>(), Field<&AnimalEffectsConfig::MenuGlowSettings>(),
            Field<&AnimalEffectsConfig::ReferenceAnimalHeightInUnits>());
    }
};

}  // namespace Vantrell::Game
