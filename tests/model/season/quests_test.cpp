/*
 * Checks the texts made for quests and when a day of quests is complete. A quest offers two
 * descriptions: a localization term, which may be absent, and an English text from ToString, which
 * exists for every objective, even an unknown one. Product names come from KnownTexts, which
 * stands in for the localization while it is in scope.
 */
#include "model/season/quests.h"

#include <gmock/gmock.h>

#include "foundation/json/read_json.h"
#include "support/known_texts.h"

namespace Vantrell::Qelm {

namespace {

using enum QuestObjective;

TEST(Quests, TellPlayersAndDevelopersWhatToDo) {
    KnownTexts texts({{"PRODUCTS/1002", "Hare"}, {"PRODUCTS/7001", "Saw"}, {"PRODUCTS/103", "Coins"}});
    using Resource = QuestResource;
    const auto none = std::nullopt;
    // Each row gives a quest with a goal of 5. Where the term is none, as for Currency or Recruit,
    // only the English text describes the quest. A product without a known name appears as its
    // key, such as PRODUCTS/0, and an objective outside the enum prints its number, resource, id
    // and goal.
    const struct {
        QuestObjective type;
        Resource resource;
        int resourceId;
        bool hasAnimal;
        std::optional<std::string> term;
        std::string text;
    } quests[] = {
        {None, Resource::Any, 0, false, none, "No Objective?"},
        {Play, Resource::Dash, 1002, true, "QUESTS/PLAY_DASH_ANIMAL", "Play 5 Dash Games with Hare"},
        {Play, Resource::Friend, 0, true, "QUESTS/PLAY_PARTY", "Play 5 Friend Games with PRODUCTS/0"},
        {Win, Resource::Duos, 0, false, "QUESTS/WIN_DUOS", "Win 5 Duos Games"},
        {Win, Resource::Random, 0, false, "QUESTS/WIN_ANY", "Win 5 Random Games"},
        {Earn, Resource::Medal, 0, false, "QUESTS/EARN_MEDAL", "Earn 5 Medal"},
        {Earn, Resource::Currency, 103, false, none, "Earn 5 Coins"},
        {Reach, Resource::Trophy, 1002, false, "QUESTS/REACH_TROPHY_ANIMAL", "Reach 5 trophies with Hare"},
        {Kill, Resource::Any, 7001, false, "QUESTS/KILL_ACTION", "Get 5 kills with the Saw"},
        {Block, Resource::Any, 0, false, "QUESTS/BLOCK_GENERIC", "Block 5 times"},
        {Hit, Resource::Any, 7001, false, "QUESTS/HIT_ACTION", "Hit with the Saw 5 times"},
        {Use, Resource::Ability, 7001, false, "QUESTS/USE_ABILITY", "Use 5 Saw"},
        {Use, Resource::Trap, 0, false, "QUESTS/USE_GENERIC", "Use 5 Trap"},
        {Recruit, Resource::None, 0, false, none, "Recruit 5 players to the game"},
        {QuestObjective(42), Resource::None, 0, false, none, "Unhandled objective type: 42 None 0 5"},
    };
    for (const auto& quest : quests) {
        QuestDefinition definition{5, quest.resourceId, quest.type, quest.resource, {}};
        // Indexing the map inserts the modifier with a default value. Its presence is what counts
        // here, since the animal's name comes from resourceId.
        if (quest.hasAnimal) definition.mods[QuestModifier::RandomAnimal];
        EXPECT_EQ(definition.TryGetLocalizationTerm(), quest.term);
        EXPECT_EQ(definition.ToString(), quest.text);
    }
}

TEST(Quests, UseTheSimplerTextWhereThatOfAnAnimalIsMissing) {
    // Enums may be written by name or by number: the type is a string here, the resource a 6 that
    // reads as Trophy.
    const auto quest =
        ReadJson<QuestDefinition>(R"({"goal":3,"type":"Earn","resource":6,"mods":{"RandomAnimal":1003}})", "test");
    KnownTexts texts;
    // The animal modifier asks for the longer term, but no text is known for it yet, so the term
    // without the animal is used.
    EXPECT_EQ(quest.TryGetLocalizationTerm(), "QUESTS/EARN_TROPHY");
    // Indexing creates an empty text under this key; that the key exists is enough to choose the
    // longer term.
    texts.Texts["QUESTS/EARN_TROPHY_ANIMAL"];
    EXPECT_EQ(quest.TryGetLocalizationTerm(), "QUESTS/EARN_TROPHY_ANIMAL");
}

TEST(Quests, CompleteADayWithOneOfThem) {
    BpQuestEntry day;
    day.day = 4;
    day.pawTokenReward = 50;
    // Each entry pairs a definition, goal first, with its progress: 2 of 3 kills and 0 of 1 wins.
    day.quests = {{{3, 0, Kill, QuestResource::None, {}}, 2}, {{1, 0, Win, QuestResource::None, {}}, 0}};
    EXPECT_FALSE(day.IsComplete());
    day.quests[0].progression = 3;
    // One quest at its goal completes the day, although the win is still at 0.
    EXPECT_TRUE(day.IsComplete());
    // A day without quests has none that could complete it.
    EXPECT_FALSE(BpQuestEntry().IsComplete());
    EXPECT_EQ(day.ToString(), "Free, Day 4: [ Get 3 kills : 3 ], [ Win 1 None Games : 0 ] - 50 Paw Tokens");
}

}  // namespace

}  // namespace Vantrell::Qelm
