// The quests of a season pass: what a player is asked to do, how far it is done, and when the next quests open.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "foundation/collections/ordered_map.h"
#include "foundation/json/fields.h"
#include "foundation/time/date_time.h"

namespace Vantrell::Qelm {

// The numbers follow from the order, None being 0 and Recruit 9, so an objective put in between
// shifts those after it.
enum class QuestObjective : int { None, Play, Win, Earn, Reach, Kill, Block, Hit, Use, Recruit };
// Pairs each objective with its text. The argument only selects the overload and its value is
// ignored. The compiler doesn't notice a missing pair, so a new objective has to be added here by
// hand.
constexpr auto DeclaredNames(QuestObjective) {
    using enum QuestObjective;
    return std::array{std::pair{None, "None"},      std::pair{Play, "Play"},   std::pair{Win, "Win"},
                      std::pair{Earn, "Earn"},      std::pair{Reach, "Reach"}, std::pair{Kill, "Kill"},
                      std::pair{Block, "Block"},    std::pair{Hit, "Hit"},     std::pair{Use, "Use"},
                      std::pair{Recruit, "Recruit"}};
}

// What an objective is counted in, or where.
enum class QuestResource : int {
    // The default of a quest. With Play or Win it leads to the terms that end in _ANY.
    None,
    Animal,
    AnimalLevel,
    Currency,
    // Medal and Trophy are the only resources for which Earn and Reach have terms.
    Medal,
    PawToken,
    Trophy,
    // Dash, Duos and Friend say where a race takes place, and each picks its own ending for the
    // Play and Win terms.
    Dash,
    Duos,
    Event,
    Friend,
    // Turns a Use quest into one about abilities, with a single term whatever the resourceId is.
    Ability,
    Powerup,
    Offensive,
    Defensive,
    Global,
    Trap,
    Equalizer,
    Special,
    Any,
    Random
};
// Has to be kept in step with the enum above, as for the objectives.
constexpr auto DeclaredNames(QuestResource) {
    using enum QuestResource;
    return std::array{std::pair{None, "None"},
                      std::pair{Animal, "Animal"},
                      std::pair{AnimalLevel, "AnimalLevel"},
                      std::pair{Currency, "Currency"},
                      std::pair{Medal, "Medal"},
                      std::pair{PawToken, "PawToken"},
                      std::pair{Trophy, "Trophy"},
                      std::pair{Dash, "Dash"},
                      std::pair{Duos, "Duos"},
                      std::pair{Event, "Event"},
                      std::pair{Friend, "Friend"},
                      std::pair{Ability, "Ability"},
                      std::pair{Powerup, "Powerup"},
                      std::pair{Offensive, "Offensive"},
                      std::pair{Defensive, "Defensive"},
                      std::pair{Global, "Global"},
                      std::pair{Trap, "Trap"},
                      std::pair{Equalizer, "Equalizer"},
                      std::pair{Special, "Special"},
                      std::pair{Any, "Any"},
                      std::pair{Random, "Random"}};
}

// Key of QuestDefinition::mods. RandomAnimal ties a quest to an animal and changes its wording.
enum class QuestModifier : int { None, RandomAnimal };
constexpr auto DeclaredNames(QuestModifier) {
    return std::array{std::pair{QuestModifier::None, "None"}, std::pair{QuestModifier::RandomAnimal, "RandomAnimal"}};
}

// One task: do something of this type, counted in or limited to this resource, until the goal is
// met. How far a player has come is kept apart, in QuestEntry.
struct QuestDefinition {
    // The key alone decides; the value stored under it isn't looked at.
    bool HasAnimalModifier() const { return mods.contains(QuestModifier::RandomAnimal); }

    // What players read. Some quests have no term.
    std::optional<std::string> TryGetLocalizationTerm() const;
    // Gives the first term if it has a translation and otherwise the second, which isn't checked.
    static std::string GetTermWithFallback(const std::string& term, const std::string& fallbackTerm);
    // The translated name of a product, or its term when there is no translation.
    static std::string IdToName(int id);

    std::string ToString() const;  // plain English, for developers

    // The amount that QuestEntry::progression has to reach. Left at 0, the quest counts as
    // complete from the start.
    int goal = 0;
    int resourceId = 0;  // a product, or below 1 for none
    QuestObjective type = QuestObjective::None;
    QuestResource resource = QuestResource::None;
    // The values stay unparsed JSON, so modifiers may carry data of different shapes.
    OrderedMap<QuestModifier, RawJson> mods;

    static constexpr auto Fields() {
        return FieldList(Field<&QuestDefinition::goal>(), Field<&QuestDefinition::resourceId>(),
                         Field<&QuestDefinition::type>(), Field<&QuestDefinition::resource>(),
                         Field<&QuestDefinition::mods>());
    }
};

// A quest together with how far a player has come in it.
struct QuestEntry {
    // Going past the goal counts too: 12 of 10 is complete.
    bool IsComplete() const { return progression >= quest.goal; }
    std::string ToString() const;

    QuestDefinition quest;
    int progression = 0;

    static constexpr auto Fields() { return FieldList(Field<&QuestEntry::quest>(), Field<&QuestEntry::progression>()); }
};

// A day of a season pass. One of its quests is enough to complete it.
struct BpQuestEntry {
    // Worked out from the quests on each call; claimed and completionTime have no part in it.
    bool IsComplete() const;
    std::string ToString() const;

    // Kept as raw JSON, so nothing here depends on its form.
    RawJson identifier;
    std::vector<QuestEntry> quests;
    // Separate from completion: a day can be complete and its reward not yet claimed.
    bool claimed = false;
    bool premium = false;
    int day = 0;
    int pawTokenReward = 0;
    DateTime completionTime;
    DateTime firstProgressTime;

    static constexpr auto Fields() {
        return FieldList(Field<&BpQuestEntry::identifier>(), Field<&BpQuestEntry::quests>(),
                         Field<&BpQuestEntry::claimed>(), Field<&BpQuestEntry::premium>(), Field<&BpQuestEntry::day>(),
                         Field<&BpQuestEntry::pawTokenReward>(), Field<&BpQuestEntry::completionTime>(),
                         Field<&BpQuestEntry::firstProgressTime>());
    }
};

}  // namespace Vantrell::Qelm
