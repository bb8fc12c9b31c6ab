/*
 * Checks the rules for founding and joining a clan: its name, its tags, its trophy requirement and
 * the reasons for turning a player away. The functions under test take plain values and return a
 * verdict or a corrected value, so most tests are tables of input and result. Only the trophy
 * requirement needs a configured model, because its upper limit depends on the animals in the
 * store.
 */
#include "model/social/clan_rules.h"

#include <gtest/gtest.h>

#include "model/store/store_configuration.h"
#include "support/small_economy.h"

namespace Vantrell::Game {

TEST(ClanRules, ANameKeepsLettersDigitsAndSingleSpaces) {
    // Only ASCII letters and digits stay. Tabs and the no-break space become spaces, and runs of
    // spaces shrink to one after other signs are gone, so "a ! b" gives "a b". A single space at
    // either end is kept, which is why cleaning alone does not make a name valid.
    const std::pair<const char*, const char*> cases[] = {{"Ab!c", "Abc"},
                                                         {"a\tb   c", "a b c"},
                                                         {"  Ab  ", " Ab "},
                                                         {"a ! b", "a b"},
                                                         {"<b>Füchse🦊\u00a0٣", "bFchse "}};
    for (const auto& [typed, clean] : cases) EXPECT_EQ(CleanClanName(typed), clean);
}

TEST(ClanRules, ANameHasThreeToFifteenSignsWithFewDigitsAndFewW) {
    // Spaces do not count toward the fifteen signs: fifteen letters with fourteen spaces between
    // them pass, sixteen letters in a row fail. Digits are limited in proportion to the length, so
    // one in "Ab1" is fine but two in "A12" are not. Eight W are allowed, and a ninth fails even
    // in lower case.
    const std::pair<const char*, bool> cases[] = {
        {"", false},
        {" Ab ", false},
        {"Ab1", true},
        {"A12", false},
        {"Clan 123", true},
        {"Clan1234", false},
        {"a b c d e f g h i j k l m n o", true},
        {"abcdefghijklmnop", false},
        {"1 2 3 4 5 6 7 8 a b c d e", true},  // 8.5 digits are 8
        {"1 2 3 4 5 6 7 8 9 b c d e", false},
        {"WWWWWWWW1", true},
        {"WWWWWWWWw", false},
        {"Two  spaces", false},
        {"Füchse", false},
    };
    for (const auto& [name, isValid] : cases) EXPECT_EQ(IsValidClanName(name), isValid) << name;
}

TEST(ClanRules, AClanHasOneToThreeKnownTags) {
    using enum ClanTags;
    // The last row has an acceptable number of tags, so it fails only because 99 is no known
    // value.
    const std::pair<std::vector<ClanTags>, bool> cases[] = {{{}, false},
                                                            {{DUOS}, true},
                                                            {{COMPETITIVE, DASH, FRIENDLY}, true},
                                                            {{COMPETITIVE, DASH, FRIENDLY, DUOS}, false},
                                                            {{static_cast<ClanTags>(99)}, false}};
    for (const auto& [tags, isValid] : cases) EXPECT_EQ(AreValidClanTags(tags), isValid) << tags.size();
}

TEST(ClanRules, ATrophyRequirementStaysWithinWhatCanBeWon) {
    FreshModel model;
    ConfigureSmallEconomy(model);
    // The upper limit is 1000 trophies for each animal that is not hidden, so it moves with the
    // store configuration.
    const int most = 1000 * StoreConfiguration::GetNumberOfNonHiddenAnimals();
    // Numbers outside the range are moved to its nearest end, but text that is no number, or one
    // too large for an int, gives no value at all. Leading zeros do not matter: "0300" is 300.
    const std::pair<const char*, std::optional<int>> cases[] = {{"0300", 300}, {"-50", 0},  {"999999", most},
                                                                {"", {}},      {"12a", {}}, {"99999999999", {}}};
    for (const auto& [typed, requirement] : cases) EXPECT_EQ(ReadTrophyRequirement(typed), requirement) << typed;
}

TEST(ClanRules, JoiningIsRefusedForTheFirstReasonThatApplies) {
    using enum JoinRefusal;
    // The fields are whether anyone may join, the trophies required and the number of members; 50
    // members fill a clan.
    const ClanDoor open{true, 100, 49}, full{true, 100, 50}, closed{false, 100, 10};
    // Several rows break more than one rule to fix the order of the checks: a full clan still
    // answers TooFewTrophies to a player with 99. An invitation opens a closed clan but does not
    // lower the requirement of an open one.
    const struct {
        ClanDoor clan;
        ClanApplicant player;
        std::optional<JoinRefusal> refusal;
    } cases[] = {
        {open, {.Trophies = 100}, {}},
        {open, {.HasUnlockedClans = false, .IsMember = true, .IsInAClan = true}, NotUnlocked},
        {full, {.IsMember = true, .IsInAClan = true}, AlreadyMember},
        {closed, {.IsInAClan = true, .IsInvited = true}, InAnotherClan},
        {full, {.Trophies = 99}, TooFewTrophies},
        {open, {.IsInvited = true, .Trophies = 99}, TooFewTrophies},
        {full, {.Trophies = 100}, Full},
        {closed, {.Trophies = 100}, Closed},
        {closed, {.IsInvited = true}, {}},
    };
    // The pointer difference prints the index of the row that failed.
    for (const auto& one : cases) EXPECT_EQ(FindJoinRefusal(one.clan, one.player), one.refusal) << &one - cases;
}

}  // namespace Vantrell::Game
