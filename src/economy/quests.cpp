/*
 * Builds the quest days of a season pass from configuration and stored progress, and moves that
 * progress on after a race. Quests lays the days out by index and blanks those that are not open.
 * AdvanceQuests works on that result, measures the race against each objective through
 * CountTowards, and writes both the new progress and a patch for the client. The index of a day
 * and the place of an objective in it are the keys of the stored progress, so the order of the
 * configured quests must stay stable during a season.
 */
#include "economy/quests.h"

#include "economy/calendar.h"
#include "foundation/time/clock.h"
#include "model/config/config.h"
#include "model/config/quests_configuration.h"

namespace Vantrell::Game::Economy {

namespace {

using Qelm::QuestObjective;
using Qelm::QuestResource;

bool IsRaceOfKind(const RaceOutcome& race, QuestResource kind) {
    // Dash takes in the modes other than duos. A resource that is neither of these two nor Friend
    // puts no condition on the race.
    if (kind == QuestResource::Dash) return race.Mode != Qelm::GameMode::TwoVsTwo;
    if (kind == QuestResource::Duos) return race.Mode == Qelm::GameMode::TwoVsTwo;
    return kind != QuestResource::Friend || race.IsWithFriend;
}

// What one race adds to an objective.
int CountTowards(const Qelm::QuestEntry& objective, const Account& account, const RaceOutcome& race,
                 const RaceGains& gains) {
    const Qelm::QuestDefinition& quest = objective.quest;
    if (quest.HasAnimalModifier() && quest.resourceId != race.AnimalId) return 0;
    // Needs deeds to be there; AdvanceQuests returns early without them.
    const auto& deeds = *race.Deeds;
    const bool ofMedals = quest.resource == QuestResource::Medal;
    const auto ofAction = [&](const Qelm::CountsById& byAction, int ofAll) {
        // An objective that names a powerup counts that one, any other counts the total.
        return ItemKinds::IsPowerup(quest.resourceId) ? byAction.Get(quest.resourceId) : ofAll;
    };
    switch (quest.type) {
        case QuestObjective::Play:
            return IsRaceOfKind(race, quest.resource);
        case QuestObjective::Win:
            return IsRaceOfKind(race, quest.resource) && race.HasWon;
        case QuestObjective::Earn:
            return ofMedals ? gains.Medals : gains.Trophies;
        case QuestObjective::Reach:
            // The goal is an amount held, so the step is the distance from the progress noted so
            // far: 120 held with 100 noted adds 20. After a loss it can be negative, which the
            // caller skips.
            return (ofMedals ? gains.MedalsHeld : account.Animals.at(race.AnimalId).trophies) - objective.progression;
        case QuestObjective::Kill:
            return ofAction(deeds.KillsByAction, deeds.Kills);
        case QuestObjective::Block:
            return ofAction(deeds.BlocksByAction, deeds.Blocks);
        case QuestObjective::Hit:
            return ofAction(deeds.HitsByAction, deeds.Hits);
        case QuestObjective::Use:
            if (quest.resource == QuestResource::Ability) return deeds.AbilitiesUsed;
            return ofAction(deeds.ActionsUsedById, deeds.PowerupsUsed);
        case QuestObjective::None:
        case QuestObjective::Recruit:
            break;
    }
    return 0;
}

}  // namespace

std::vector<std::optional<Qelm::BpQuestEntry>> Quests(const Account& account, const BattlePass& pass) {
    const PassStanding standing = account.Passes.contains(pass.id) ? account.Passes.at(pass.id) : PassStanding();
    std::vector<std::optional<Qelm::BpQuestEntry>> days;
    const auto quests = Config::Quests().BattlePass.find(pass.Filename);
    if (quests == Config::Quests().BattlePass.end()) return days;
    int completed = 0;
    for (const auto& objectives : quests->second) {
        // There may be more entries than pickers. Stopping here keeps the index valid for both
        // lists.
        if (days.size() == pass.QuestPickers.size()) break;
        const int index = static_cast<int>(days.size());
        const Qelm::BpQuestPickerDefinition& picker = pass.QuestPickers[index];
        const auto progress = standing.Quests.contains(index) ? standing.Quests.at(index) : std::vector<int>();

        Qelm::BpQuestEntry day{.identifier = {ToText(index)},
                               .premium = picker.premium,
                               .day = picker.day,
                               .pawTokenReward = pass.progressPerQuest};
        for (const Qelm::QuestDefinition& quest : objectives) {
            // The number of objectives added so far is the place of this one, and it is read
            // before the new one is added.
            day.quests.push_back({quest, Qelm::EntryOrZero(progress, static_cast<int>(day.quests.size()))});
        }
        day.claimed = day.IsComplete();
        completed += day.claimed;
        days.push_back(std::move(day));
    }
    // A second pass, because a day may require a number of completed quests, and that number is
    // known only after all days have been built. Days that turn out to be closed have been counted
    // too.
    for (size_t index = 0; index < days.size(); ++index) {
        const Qelm::BpQuestPickerDefinition& picker = pass.QuestPickers[index];
        const bool hasCome = UnixNow() >= pass.GetStartDateInMillis() + picker.day * MillisecondsADay;
        if (!hasCome || (picker.premium && !standing.IsPremium) || completed < picker.requiredQuestsCompleted) {
            // Blanked instead of removed, so that the later days keep their index.
            days[index].reset();
        }
    }
    return days;
}

int AdvanceQuests(Account& account, const BattlePass& pass, const RaceOutcome& race, const RaceGains& gains,
                  Qelm::Network::GameServer::PostGamePlayerStatsMessage& stats) {
    if (!race.Deeds) return 0;
    // Taken once before progress changes, so a day that this race unlocks gains nothing from the
    // same race.
    const auto days = Quests(account, pass);
    int completed = 0;
    for (int index = 0; index < std::ssize(days); ++index) {
        if (!days[index] || days[index]->IsComplete()) continue;
        bool isCompleted = false;
        for (int place = 0; place < std::ssize(days[index]->quests); ++place) {
            const Qelm::QuestEntry& objective = days[index]->quests[place];
            const int missing = objective.quest.goal - objective.progression;
            // With a goal of 10, a progress of 8 and 5 more from the race, the step is 2, so
            // progress ends exactly on the goal.
            const int delta = std::min(CountTowards(objective, account, race, gains), missing);
            if (delta <= 0) continue;
            Qelm::SetEntry(account.Passes[pass.id].Quests[index], place, objective.progression + delta);
            // Several objectives of a day may be reached in one race, yet the day counts once.
            isCompleted |= delta == missing;

            auto& patch = *stats.add_questprogressionpatches();
            patch.set_questid(ToText(index));
            patch.set_activequestindex(index);
            patch.set_objectiveindex(place);
            patch.set_progressiondelta(delta);
            patch.set_isfirstprogression(objective.progression == 0);
            patch.set_iscompletion(delta == missing);
            // Completing is claiming, as in Quests, where a complete day is marked claimed.
            patch.set_isclaimed(delta == missing);
        }
        completed += isCompleted;
    }
    return completed;
}

}  // namespace Vantrell::Game::Economy
