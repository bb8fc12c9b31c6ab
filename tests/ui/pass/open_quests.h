// Quests of the shipped season, as a server would have opened them.
#pragma once

#include <map>
#include <vector>

#include "model/config/config.h"
#include "model/config/quests_configuration.h"
#include "model/hooks.h"
#include "model/season/battle_pass_configuration.h"
#include "model/season/battle_pass_state.h"
#include "model/storage.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

// The shipped quests of these days are open, with so much done of each objective, or nothing; the other days are shut.
inline void OpenQuestDays(const std::map<int, std::vector<int>>& progress) {
    ConnectSpritesToModel(Current<Hooks>());
    const auto& pickers = Config::BattlePassConfig().GetBattlePass(1)->QuestPickers;
    std::vector<BattlePassState::QuestDay> days;
    for (const auto& objectives : Config::Quests().BattlePass.at("greatOrchardRun")) {
        const int index = static_cast<int>(days.size());
        auto& day = days.emplace_back(BattlePassState::QuestDay{nullptr, pickers.at(index)});
        if (!progress.contains(index)) continue;
        day.Entry = std::make_shared<Qelm::BpQuestEntry>();
        day.Entry->pawTokenReward = 60;
        for (const Qelm::QuestDefinition& quest : objectives)
            day.Entry->quests.push_back(
                {quest, Qelm::EntryOrZero(progress.at(index), static_cast<int>(day.Entry->quests.size()))});
    }
    Storage::BattlePass->Quests.ClearWith(std::move(days));
}

}  // namespace Vantrell::Game
