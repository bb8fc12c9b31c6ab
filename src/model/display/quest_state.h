// How a day of a season pass's quests is shown.
#pragma once

#include <array>
#include <utility>

#include "model/season/quests.h"
#include "simulation/config/progression/battle_pass_config.h"

namespace Vantrell::Game {

enum class QuestState : int { None, Active, Complete, Locked, Unrevealed };

constexpr auto DeclaredNames(QuestState) {
    using enum QuestState;
    return std::array{std::pair{None, "None"}, std::pair{Active, "Active"}, std::pair{Complete, "Complete"},
                      std::pair{Locked, "Locked"}, std::pair{Unrevealed, "Unrevealed"}};
}

}  // namespace Vantrell::Game

namespace Vantrell::Utils::Extensions {

// A day has no quest while its time hasn't come, or while the player lacks what it asks for.
inline Game::QuestState DetermineQuestState(const Qelm::BpQuestEntry* quest,
                                            const Qelm::BpQuestPickerDefinition& picker, int currentDay) {
    if (quest) return quest->IsComplete() ? Game::QuestState::Complete : Game::QuestState::Active;
    return currentDay < picker.day ? Game::QuestState::Unrevealed : Game::QuestState::Locked;
}

}  // namespace Vantrell::Utils::Extensions
