/*
 * Tests the checker of the game's data: the shipped files must pass as they are, and a set with
 * one text exchanged must yield a problem that names the file, the place and the reason. The tests
 * with a mistake make a ShippedFiles, exchange the text with Change and search the messages that
 * CheckData returns. Those messages quote ids, positions and tiers of the shipped data, so new
 * data can call for new cases here.
 */
#include "authoring/checks/data_check.h"

#include <gmock/gmock.h>

#include "support/shipped_files.h"

namespace Vantrell::Authoring {

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

// The tests below build on this one: if the untouched data had problems, a message found there
// might not come from the change.
TEST(DataCheck, FindsNothingWrongWithTheGamesData) { EXPECT_THAT(CheckData(), IsEmpty()); }

TEST(DataCheck, NamesFileFieldAndReason) {
    const std::string store = "Config/Dynamic/storeConfig.json", awards = "Config/Dynamic/awards.json",
                      game = "Config/Static/gameConfig.json", quests = "Config/Static/quests.json",
                      pass = "Config/Dynamic/BattlePass/greatOrchardRun.json", times = "texts/en/time.json",
                      camera = "templates/race/camera.json";
    // The file serves twice: it says where the change is made and how the message must begin. The
    // written text has to match the file down to its spaces. Turning "35" into "36", for example,
    // leaves a gap in the numbering of the tiers, and turning TIME/DAY#one into SHOP/DAY puts a
    // key where its prefix doesn't belong.
    const struct {
        std::string file, written, changed, problem;
    } cases[] = {
        {awards, R"("reward": {"1001": 1})", R"("reward": {"1999": 1})",
         "runnersRoad.steps.4.reward.1999: there is no 1999 in " + store},
        {awards, R"("unlocksClans": true)", R"("unlocksClans": true, "reward": {"101": 1})",
         "runnersRoad.steps (clans): players don't get the reward of a step that unlocks"},
        {awards, R"("id": "slam")", R"("id": "warm-up")", "runnersRoad.steps (warm-up): another step has this id"},
        {awards, "\"Version\"", "Version", "parse error at line 2"},
        {store, R"("7002": {)", R"("7003": {)", "Powerups.7003: stands here twice"},
        {store, R"("Price": 3000)", R"("Price": 1)",
         "the whole file: it doesn't follow from what people wrote; run `author complete`"},
        {store, R"("Contents": {"102": 5})", R"("Contents": {"102": 50})",
         "CurrencyPacks: 101 grows when it is changed into 102"},
        {store, R"("animalLevelUnlockAbility": 3)", R"("animalLevelUnlockAbility": 4)",
         "Animals.1000.LevelRewards.4: the ability's lesson was expected"},
        {game, R"("Name": "elite")", R"("Name": "Elite")", "Ranks: no rank is named elite"},
        {quests, R"("resourceId": 7300)", R"("resourceId": 7399)",
         "BattlePass.greatOrchardRun.6.0.resourceId: there is no 7399 in " + store},
        {quests, R"("type": "Block")", R"("type": "Recruit")", "players have no text for such a quest"},
        {pass, R"("HatId": 3009)", R"("HatId": 2001)", "introPopup.MiddleAnimal.HatId: there is no 2001 in " + store},
        {pass, R"("35": {)", R"("36": {)", "track.36: tiers are numbered 0, 1, 2"},
        {pass, R"("day": 6)", R"("day": 7)", "QuestPickers: no quest comes on day 5 or 6"},
        {"Config/Static/BattlePass/greatOrchardRun.json", R"("minBuild": 0)", R"("minBuild": 1)",
         "it doesn't follow from what people wrote; run `author complete`"},
        {"Config/Static/maps.json", R"("12": {)", R"("9999": {)",
         "9999: there is no MAPS/MAP_9999 in texts/en/maps.json"},
        {"Config/Static/avatars.json", R"("Ability": 7600)", R"("Ability": 7797)",
         "1000.ArsenalConfig.Ability: there is no 7797 in templates/race/runnermoves.json"},
        {"Config/Dynamic/clientSettings.json", R"(Samples": 3)", R"(Samples": 0)", "no region is ever preferred"},
        {"Config/Settings/QuestIcons.json", R"("Sprite")", R"("Sprit")", "Types[0].Sprit: "},
        {"texts/en/quests.json", "{[GOAL]} races", "{GOAL} races", "parameters are written {[NAME]}"},
        {times, "TIME/DAY#one", "SHOP/DAY", "SHOP/DAY: belongs in texts/en/shop.json"},
        {times, "TIME/DAY#one", "MISC/OK", "MISC/OK: stands in texts/en/misc.json already"},
        {"assets/objects/accessories/head/3003.json", "3003", "3999", "Id: there is no 3999 in " + store},
        {camera, "FixedHorizontalFov", "FixedFov", "'FixedHorizontalFov' not found"},
        {camera, R"("components": [)", R"("components" [)", "parse error at line 2"},
        {times, "TIME/DAY#other", "TIME/DAY#others", "TIME/DAY#others: there is no such plural form"},
    };
    for (const auto& [file, written, changed, problem] : cases) {
        // A new set for each row, so that one mistake can neither cause nor hide the message of
        // another.
        ShippedFiles data;
        data.Change(file, written, changed);
        // Contains lets further messages pass, because one mistake can break several rules.
        EXPECT_THAT(CheckData(), Contains(testing::AllOf(StartsWith(file + ": "), testing::HasSubstr(problem))));
    }
}

TEST(DataCheck, FindsWallsOnWhichSlowJumpersStay) {
    ShippedFiles data;
    // With half the duration, 20 instead of 40, who jumps only every 2 s no longer gets over a
    // wall. The whole message is compared, so new terrain in map 2 can change the 69.
    data.Change("Config/Static/avatars.json", R"("Latch": {"Duration": 40)", R"("Latch": {"Duration": 20)");
    EXPECT_THAT(CheckData(), Contains("Config/Static/Maps/2.json: Terrains: who jumps only every 2 s never gets beyond "
                                      "X = 69"));
}

TEST(DataCheck, FindsPlacesFromWhichOneJumpsBlind) {
    ShippedFiles data;
    // A narrower view, 17 instead of 24, shows less of the ground. The value of X is left out of
    // the comparison, so the reported place may move without breaking the test.
    data.Change("templates/race/camera.json", R"("FixedHorizontalFov": 24)", R"("FixedHorizontalFov": 17)");
    EXPECT_THAT(CheckData(), Contains(testing::AllOf(StartsWith("Config/Static/Maps/1.json: Terrains: near X = "),
                                                     testing::HasSubstr("who jumps twice sees no ground"))));
}

}  // namespace

}  // namespace Vantrell::Authoring
