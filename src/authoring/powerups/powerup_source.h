// Powerups and status effects are written once, by name and in decimals, below Config/Authored. The two files that the
// race reads are made from them: raw numbers, and a whole copy of each effect in every powerup that hands it out.
// data/Config/Authored/README.md tells how they are written.
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "authoring/generated_files.h"

namespace Vantrell::Authoring {

inline constexpr std::string_view powerupsFile = "Config/Static/powerups.json";
inline constexpr std::string_view statusEffectsFile = "Config/Static/statusEffects.json";

// Throws JsonError, which names the authored file and field.
std::array<GeneratedFile, 2> GeneratePowerupFiles(AuthoredData& data);

}  // namespace Vantrell::Authoring
