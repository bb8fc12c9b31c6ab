/*
 * Changes the state of the local runner directly, so that a tester need not wait for a powerup or
 * a cooldown. Each cheat first asks FindOfflineRunner and does nothing when it gets null. The two
 * that give powerups remember their position between calls, while the resets keep nothing.
 */
#include "devtools/race/race_cheats.h"

#include <algorithm>

#include "race/driver/game_controller.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"

namespace Vantrell::Game {

namespace {

Qelm::PlayerEntity* FindOfflineRunner() {
    const GameController* race = GameController::Instance();
    return race && race->IsLocalGame() ? race->LocalPlayerEntity : nullptr;
}

}  // namespace

void RaceCheats::DEBUG_GivePowerup() {
    Qelm::PlayerEntity* runner = FindOfflineRunner();
    if (!runner) return;
    constexpr int categoriesInBoxes = 5;
    int& held = runner->GetPlayerState(0).InventoryState.PowerupID;
    // Moves on only while a powerup is held; after it is used, the same slot is given again. After
    // index 4 comes 0.
    if (held != 0) _debugPowerupIndex = (_debugPowerupIndex + 1) % categoriesInBoxes;
    held = 0;
    runner->AddInventory(0, 0, Qelm::EntryOrZero(runner->Outfit.powerupLoadout, _debugPowerupIndex));
}

void RaceCheats::DEBUG_CyclePowerupCategory(Qelm::PowerupCategory category) {
    Qelm::PlayerEntity* runner = FindOfflineRunner();
    if (!runner) return;
    std::vector<int> ids;
    for (const auto& [id, powerup] : runner->GetSession().GetConfig().GetPowerups()) {
        if (powerup->Category == category && powerup->ParentEntityId < 1) ids.push_back(id);
    }
    if (ids.empty()) return;
    const int chosen = runner->Outfit.powerupLoadout.GetSelectedPowerupForCategory(category);
    // False sorts before true, so the chosen powerup leads and the rest follow by id: 3, 5 and 8
    // with 5 chosen become 5, 3, 8.
    std::ranges::sort(ids, {}, [&](int id) { return std::pair(id != chosen, id); });

    int& held = runner->GetPlayerState(0).InventoryState.PowerupID;
    size_t& index = _debugCategoryIndex[category];
    // Adds 1 if the held powerup is in this list, else 0. The index itself keeps growing and is
    // wrapped only on reading.
    index += std::ranges::count(ids, held);
    held = ids[index % ids.size()];
}

void RaceCheats::DEBUG_ResetAbilityCd() {
    if (auto* runner = FindOfflineRunner()) runner->GetPlayerState(0).ChargeState.Charge = NOX::FixedMath::One.raw;
}

void RaceCheats::DEBUG_ResetSpecialCd() {
    // Frame 0 is never ahead of the race, so the cooldown counts as over.
    if (auto* runner = FindOfflineRunner()) runner->GetPlayerState(0).SpecialState.EndCooldownFrame = 0;
}

void RaceCheats::DEBUG_ResetPassiveCd() {
    const Qelm::PlayerEntity* runner = FindOfflineRunner();
    if (!runner) return;
    for (const int id : runner->PassivePowerups(0)) {
        const Qelm::PowerupEntity* passive = runner->GetSession().GetPowerup(id);
        if (auto* state = passive ? passive->GetState<Qelm::PassiveState>(0) : nullptr) state->EndCooldownFrame = 0;
    }
}

}  // namespace Vantrell::Game
