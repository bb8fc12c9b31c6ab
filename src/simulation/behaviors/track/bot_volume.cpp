/*
 * Writes the area's bans and chances into the state of the bots that touched it, the bans in each
 * such frame and the chances once per bot.
 */
#include "simulation/behaviors/track/bot_volume.h"

#include <algorithm>

#include "simulation/entities/bot_entity.h"

namespace Vantrell::Qelm {

namespace {

// The highest offer wins in whatever order areas are met: 30 and then 50 gives 50, and so does the
// reverse.
void Raise(Fixed& chance, const AIVolumePerDifficulty* setting) {
    if (setting) chance = NOX::FixedMath::Max(chance, setting->Perc);
}

}  // namespace

void GameplayAIEntityBehavior::FixedUpdate(int /*offset*/, bool inRewind) {
    if (inRewind) return;  // what bots have in mind lies in no snapshot, and they have decided on these frames
    for (Entity* toucher : _touched) {
        if (auto* bot = dynamic_cast<BotEntity*>(toucher)) ApplyDataToBotState(*bot);
    }
}

void GameplayAIEntityBehavior::ApplyDataToBotState(BotEntity& bot) const {
    BotFauxState& state = bot.BotState;
    // Can add a ban but not lift one that another area has set.
    state.NoJump |= !_data.AllowJump;
    state.NoPowerup |= !_data.AllowPowerup;
    // Stands after the bans, which have to be set again on later frames.
    if (std::ranges::count(bot.ProcessedAIVolumes, _gameplay.GetId()) > 0) return;

    bot.ProcessedAIVolumes.push_back(_gameplay.GetId());
    Raise(state.SlamPerc, _data.GetAIVolumeSlamSettingForDifficulty(bot.GetBotDifficulty()));
    Raise(state.JumpPerc, _data.GetAIVolumeJumpSettingForDifficulty(bot.GetBotDifficulty()));
}

}  // namespace Vantrell::Qelm
