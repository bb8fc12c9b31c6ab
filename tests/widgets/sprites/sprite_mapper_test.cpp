/*
 * Checks which picture, colour or text style is found for a product, powerup, rank, rarity or
 * online state. Some tests walk the test game's whole configuration and want a picture for what
 * they find there, so new entries are covered without a change here. Others write a small asset
 * into the game's files through MapperWith, to see what happens with missing, doubled or blank
 * entries. The TestGame is made first, since the mapper, the configuration and the storage are
 * reached through globals.
 */
#include "widgets/sprites/sprite_mapper.h"

#include <gmock/gmock.h>
#include <map>

#include "model/account/player_account.h"
#include "model/config/game_configuration.h"
#include "model/hooks.h"
#include "model/season/game_mode_storage.h"
#include "model/season/map_pool_status.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/text/text.h"
#include "platform/window/picture.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"
#include "support/screens/test_game.h"
#include "widgets/sprites/rarity_background.h"

namespace Vantrell::Game {

namespace {

std::string NameOfSprite(const Sprite* sprite) { return sprite ? sprite->GetName() : "none"; }

// The fields go straight behind the asset's type, so they must begin with a comma; an empty string
// gives a mapper without tables. The file has to be written before FindAsset looks for it.
const QelmSpriteMapper& MapperWith(TestGame& game, const std::string& fields) {
    game.Files["assets/own.json"] = R"({"asset": "QelmSpriteMapper")" + fields + "}";
    return *FindAsset<QelmSpriteMapper>("Own");
}

TEST(Sprites, EveryPowerupHasAPictureOfItsOwn) {
    TestGame game;
    // The pixels themselves are the key, so emplace refuses a second powerup with exactly the same
    // picture and hands back the first, whose id the message then tells.
    std::map<std::vector<Rgba>, int> pictures;
    for (const auto& [id, powerup] : Config::QelmConfig().GetPowerups()) {
        const Sprite* icon = QelmSpriteMapper::Instance().GetPowerupIcon(id);
        ASSERT_TRUE(icon) << id;
        // A powerup with a parent may look like another one, but it still needs an icon, which is
        // why this comes after the assertion.
        if (powerup->ParentEntityId != 0) continue;
        const auto [first, isNew] = pictures.emplace(icon->Paint(0.25f).Colors, id);
        EXPECT_TRUE(isNew) << id << " looks like " << first->second;
    }
}

TEST(Sprites, EveryProductRankAndMapPoolHasAPicture) {
    TestGame game;
    const QelmSpriteMapper& mapper = QelmSpriteMapper::Instance();
    for (const auto& [id, product] : Config::Store().All) {
        // Accessories may do without an icon. A loot chest needs a second sprite besides, so that
        // a chest 101 would want Icons/Items/101_Open.
        EXPECT_TRUE(ItemKinds::IsAccessory(id) || mapper.GetProductIcon(id)) << id << ' ' << product.Title;
        EXPECT_TRUE(!ItemKinds::IsLootChest(id) || FindAsset<Sprite>(Format("Icons/Items/{0}_Open", id))) << id;
    }
    for (const Rank& rank : Config::Game().Ranks) {
        EXPECT_TRUE(mapper.TryGetTrophyRankEmblem(rank.Id) && mapper.TryGetMedalRankEmblem(rank.Id)) << rank.Name;
    }
    // The first id without a sprite name ends the loop, so the pools must be numbered from 1
    // without a gap; those behind a gap would go unchecked.
    for (int pool = 1; !MapPoolUtils::GetSpriteNameForMapPoolId(pool).empty(); ++pool) {
        EXPECT_TRUE(FindAsset<SpriteAtlas>("Icons/Maps")->GetSprite(MapPoolUtils::GetSpriteNameForMapPoolId(pool)));
    }
}

TEST(Sprites, NoPowerupIsCutOffByItsSheet) {
    TestGame game;
    for (const auto& [id, powerup] : Config::QelmConfig().GetPowerups()) {
        const Picture picture = QelmSpriteMapper::Instance().GetPowerupIcon(id)->Paint(1).ToPicture();
        int opaque = 0;
        // One index walks all four edges at once, which takes the picture to be square. Corners
        // are counted more than once, but that doesn't matter, as the count has to be zero. Only
        // fully opaque pixels count, so a soft edge may touch the border.
        for (int i = 0, last = picture.Width - 1; i <= last; ++i) {
            for (const auto& pixel : {picture.At(i, 0), picture.At(i, last), picture.At(0, i), picture.At(last, i)}) {
                opaque += pixel[3] == 255;
            }
        }
        EXPECT_EQ(opaque, 0) << id;
    }
}

TEST(SpriteMapper, ShowsWhatAProductIsAbout) {
    TestGame game;
    // Several products may share one picture: 7099 and 33002 both show powerup 7002, and 30001 and
    // 20020 both show portrait 11001. For 7777 and 99999 the mapper must return null, which
    // NameOfSprite turns into none.
    const std::pair<int, const char*> cases[] = {
        {101, "Icons/Items/101"},
        {7099, "Icons/Powerups/7002"},
        {33002, "Icons/Powerups/7002"},
        {1000, "Icons/Portraits/11000"},
        {30001, "Icons/Portraits/11001"},
        {20020, "Icons/Portraits/11001"},
        {10999, "Icons/Portraits/10002"},
        {7777, "none"},
        {99999, "none"},
    };
    for (const auto& [id, name] : cases)
        EXPECT_EQ(NameOfSprite(QelmSpriteMapper::Instance().GetProductIcon(id)), name) << id;
}

TEST(SpriteMapper, AnswersPlainlyWithoutItsTables) {
    TestGame game;
    const QelmSpriteMapper& mapper = MapperWith(game, "");
    // The pictures and the material must all be null here, and no lookup may fail for want of a
    // table. The colour can't be null, so it has white to fall back on.
    EXPECT_FALSE(mapper.GetPowerupTooltipIcon(7001) || mapper.GetPlayerIcon(10001) || mapper.GetRarityFontMaterial(1) ||
                 mapper.TryGetTrophyRankEmblem(1) || mapper.GetPowerupButtonGraphics(Qelm::PowerupType::BUFF).Normal);
    EXPECT_EQ(mapper.GetRarityColor(1), Color::White);
}

TEST(SpriteMapper, TakesAnUnknownRarityAsNeutral) {
    TestGame game;
    // Only the first pair spells out its type, and the others are deduced from it. The ids 7 and
    // -1 stand for rarities beyond either end of the known ones.
    for (const auto& [rarity, name] :
         {std::pair{0, "Common"}, {4, "Legendary"}, {5, "Champion"}, {7, "Neutral"}, {-1, "Neutral"}}) {
        EXPECT_THAT(NameOfSprite(QelmSpriteMapper::Instance().GetItemRarityBackground(rarity)),
                    testing::EndsWith(name));
    }
}

TEST(SpriteMapper, CrownsOnlyTheChampionAndOnlyInTheElitesRank) {
    TestGame game;
    const QelmSpriteMapper& mapper = MapperWith(game, R"(, "_rankEmblemConfig": {
        "_trophyRankEmblems": [{"RankId": 10, "Emblem": "Icons/Fox"}, {"RankId": 10, "Emblem": "Icons/Bear"},
                               {"RankId": 1, "Emblem": "Icons/Coin"}],
        "_reigningChampionEmblem": {"Emblem": "Icons/Star"}})");
    // Rank 10 is listed twice, and the later entry wins. This is asked before anyone reigns, so
    // that the star below can only come from the champion.
    EXPECT_EQ(NameOfSprite(mapper.TryGetTrophyRankEmblem(10)->Emblem), "Icons/Bear");
    Storage::Account->SetPlayerId("me");
    Storage::GameModeStorage->ElitesReigningChampion = "me";
    // Without a second argument the rank is that of the player of this account, who now reigns.
    // Another player in the same rank keeps the bear, and the champion's own id changes nothing in
    // rank 1.
    EXPECT_EQ(NameOfSprite(mapper.TryGetTrophyRankEmblem(10)->Emblem), "Icons/Star");
    EXPECT_EQ(NameOfSprite(mapper.TryGetTrophyRankEmblem(10, "you")->Emblem), "Icons/Bear");
    EXPECT_EQ(NameOfSprite(mapper.TryGetTrophyRankEmblem(1)->Emblem), "Icons/Coin");
}

TEST(SpriteMapper, WrapsAStatusInItsStyleOrElseInThatOfOnline) {
    using enum PlayerOnlineState;
    // A blank style is passed over, so the next entry for the same state gives Gold. Offline
    // doesn't borrow the style that Playing gets from the same table, and an entry without a style
    // counts as none.
    const std::tuple<const char*, PlayerOnlineState, const char*> cases[] = {
        {R"({"State": 3, "Style": " "}, {"State": 3, "Style": "Gold"})", Playing, "<style=Gold>Pim</style>"},
        {R"({"State": 1, "Style": "Body"})", Playing, "<style=Body>Pim</style>"},
        {R"({"State": 1, "Style": "Body"})", Offline, "Pim"},
        {R"({"State": 1})", Playing, "Pim"},
        {"", Online, "Pim"},
    };
    for (const auto& [styles, state, expected] : cases) {
        // Each case has a game of its own, so that the label starts as plain Pim again.
        TestGame game;
        game.Files["scenes/name.json"] =
            R"({"name": "Name", "objects": [{"name": "Label", "look": {"component": "Text", "_text": "Pim"}}]})";
        game.Open("Name");
        Text& label = *game.Find("Label")->GetComponent<Text>();
        const bool isStyled =
            MapperWith(game, Format(R"(, "_statusStyles": [{0}])", styles)).TryApplyStatusStyle(label, state);
        EXPECT_EQ(label.GetText(), expected) << styles;
        // The result must agree with what happened to the label: true only if its text was
        // changed.
        EXPECT_EQ(isStyled, label.GetText() != "Pim") << styles;
    }
}

TEST(SpriteMapper, CountsTheBannersChoicesForTheModel) {
    TestGame game;
    // Three colours are listed, out of order and with a gap in their keys, yet two choices are
    // expected: the count isn't simply the length of the list.
    game.Files["assets/clans/colors.json"] = R"({"asset": "IntColorMapper", "_list": [
        {"Key": 1, "Value": "#F00"}, {"Key": 0, "Value": "#0F0"}, {"Key": 3, "Value": "#00F"}]})";
    Hooks hooks;
    ConnectSpritesToModel(hooks);
    EXPECT_EQ(hooks.CountEmblemOptions(EmblemPart::Color), 2);
    // Counted from the folder, so a new icon needs no change here.
    EXPECT_EQ(hooks.CountEmblemOptions(EmblemPart::Icon), std::ssize(game.Files.List("sprites/clans/icons")));
}

TEST(RarityBackground, KindsComeBeforeRarities) {
    TestGame game;
    // The first three and 212 get the background of their kind, 13001 and 1000 that of their
    // rarity. An id that is no product, like -7, ends as neutral.
    const std::pair<int, const char*> cases[] = {{202, "UIItem_Paw"},    {102, "UIItem_Gem"}, {101, "UIItem_Coin"},
                                                 {13001, "UIItem_Rare"}, {212, "UIItem_XP"},  {1000, "UIItem_Common"},
                                                 {-7, "UIItem_Neutral"}};
    for (const auto& [productId, name] : cases) {
        EXPECT_EQ(SetSpriteRarityBackground::GetBackgroundSpriteName(productId), name) << productId;
    }
}

}  // namespace

}  // namespace Vantrell::Game
