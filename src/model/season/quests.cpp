/*
 * Puts quests into words twice over: as translation terms for players and as English sentences for
 * developers. Both ways branch on the objective first and then on resource, product or animal
 * modifier, so a new objective needs a case in both switches. Where the first knows no wording it
 * returns nothing, while the second prints the raw values. Quest entries and season days build
 * their own texts on top, and a day takes its completion from its entries.
 */
#include "model/season/quests.h"

#include <algorithm>

#include "foundation/services/text_lookup.h"
#include "foundation/text/value_text.h"
#include "simulation/player_data/item_terms.h"

namespace Vantrell::Qelm {

std::optional<std::string> QuestDefinition::TryGetLocalizationTerm() const {
    // Play with Dash and the animal modifier becomes QUESTS/PLAY_DASH_ANIMAL. Friend ignores the
    // modifier, and a resource without a case of its own counts as any race.
    const auto ofRaces = [&](const std::string& term) {
        const std::string animal = HasAnimalModifier() ? "_ANIMAL" : "";
        switch (resource) {
            case QuestResource::Dash:
                return term + "_DASH" + animal;
            case QuestResource::Duos:
                return term + "_DUOS" + animal;
            case QuestResource::Friend:
                return term + "_PARTY";
            default:
                return term + "_ANY" + animal;
        }
    };
    // For Kill, a resourceId of 0 gives QUESTS/KILL_GENERIC and one of 12 gives
    // QUESTS/KILL_ACTION.
    const auto ofActions = [&](const std::string& term) { return term + (resourceId < 1 ? "_GENERIC" : "_ACTION"); };

    switch (type) {
        case QuestObjective::Play:
            return ofRaces("QUESTS/PLAY");
        case QuestObjective::Win:
            return ofRaces("QUESTS/WIN");
        case QuestObjective::Earn:
            if (resource == QuestResource::Medal) return "QUESTS/EARN_MEDAL";
            // Earning anything but medals and trophies, paw tokens for instance, has no term, so
            // callers must be ready for an empty result.
            if (resource != QuestResource::Trophy) return {};
            if (!HasAnimalModifier()) return "QUESTS/EARN_TROPHY";
            // The one term here that is looked up before it is returned, so that a language
            // without the animal text still shows the general one.
            return GetTermWithFallback("QUESTS/EARN_TROPHY_ANIMAL", "QUESTS/EARN_TROPHY");
        case QuestObjective::Reach:
            if (resource == QuestResource::Medal) return "QUESTS/REACH_MEDAL";
            // Reaching trophies uses the animal term whether or not the quest has the modifier.
            if (resource == QuestResource::Trophy) return "QUESTS/REACH_TROPHY_ANIMAL";
            return {};
        case QuestObjective::Kill:
            return ofActions("QUESTS/KILL");
        case QuestObjective::Block:
            return ofActions("QUESTS/BLOCK");
        case QuestObjective::Hit:
            return ofActions("QUESTS/HIT");
        case QuestObjective::Use:
            return resource == QuestResource::Ability ? "QUESTS/USE_ABILITY" : ofActions("QUESTS/USE");
        // None and Recruit end here as well, though ToString has a sentence for each.
        default:
            return {};
    }
}

std::string QuestDefinition::GetTermWithFallback(const std::string& term, const std::string& fallbackTerm) {
    // The lookup only tests whether a text exists; what comes back is the term, still to be
    // translated.
    return Current<TextLookup>().Translate(term) ? term : fallbackTerm;
}

std::string QuestDefinition::IdToName(int id) {
    const std::string term = NameTermOf(id);
    // Without a translation the term itself serves as the name, so the result shows which text is
    // lacking.
    return Current<TextLookup>().Translate(term).value_or(term);
}

std::string QuestDefinition::ToString() const {
    const bool hasProduct = resourceId > 0;
    // A lambda, so that the text lookup runs only in the branches that print a name.
    const auto name = [&] { return IdToName(resourceId); };
    const auto nameOrResource = [&] { return hasProduct ? name() : ToText(resource); };

    switch (type) {
        case QuestObjective::None:
            return "No Objective?";
        case QuestObjective::Play:
            if (HasAnimalModifier()) return Format("Play {0} {1} Games with {2}", goal, resource, name());
            return Format("Play {0} {1} Games", goal, resource);
        case QuestObjective::Win:
            return Format("Win {0} {1} Games", goal, resource);
        case QuestObjective::Earn:
            return Format("Earn {0} {1}", goal, nameOrResource());
        case QuestObjective::Reach:
            if (hasProduct || HasAnimalModifier()) return Format("Reach {0} trophies with {1}", goal, name());
            return Format("Reach {0} {1}", goal, name());
        case QuestObjective::Kill:
            return hasProduct ? Format("Get {0} kills with the {1}", goal, name()) : Format("Get {0} kills", goal);
        case QuestObjective::Block:
            return hasProduct ? Format("Block with the {0} {1} times", name(), goal) : Format("Block {0} times", goal);
        case QuestObjective::Hit:
            if (hasProduct) return Format("Hit with the {0} {1} times", name(), goal);
            return Format("Hit with your powerups {0} times", goal);
        case QuestObjective::Use:
            return Format("Use {0} {1}", goal, nameOrResource());
        case QuestObjective::Recruit:
            return Format("Recruit {0} players to the game", goal);
    }
    // The switch has no default; a value that matches no enumerator falls through to here.
    return Format("Unhandled objective type: {0} {1} {2} {3}", type, resource, resourceId, goal);
}

std::string QuestEntry::ToString() const { return Format("[ {0} : {1} ]", quest, progression); }

bool BpQuestEntry::IsComplete() const {
    // Quests of one day are alternatives, so the first complete entry settles it. A day without
    // quests is never complete.
    return std::any_of(quests.begin(), quests.end(), [](const QuestEntry& entry) { return entry.IsComplete(); });
}

std::string BpQuestEntry::ToString() const {
    return Format("{0}, Day {1}: {2} - {3} Paw Tokens", premium ? "Premium" : "Free", day,
                  Utils::Extensions::ToSpacedCsv(quests), pawTokenReward);
}

}  // namespace Vantrell::Qelm
