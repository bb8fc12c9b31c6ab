/*
 * Finds pictures by trying sources in turn: the sprite named by the id itself, then that of
 * whatever the id stands for. The icon methods call one another on the way. A product may lead to
 * a powerup, a player icon or an animal; an animal leads to its player icon, and a skin's icon
 * leads back to the animal. Rank emblems and status styles are picked from configured lists
 * instead, and the last function lets the model count the parts of a clan's banner.
 */
#include "widgets/sprites/sprite_mapper.h"

#include <stdexcept>

#include "foundation/format.h"
#include "model/account/player_account.h"
#include "model/config/config.h"
#include "model/config/game_configuration.h"
#include "model/hooks.h"
#include "model/season/game_mode_storage.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/objects/object_fields.h"
#include "platform/text/text.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"
#include "widgets/sprites/clan_banner_parts.h"

namespace Vantrell::Game {

namespace {

// Sprites are named by the plain decimal id. A missing atlas counts as a missing sprite, so
// callers can go on to their next source.
Sprite* FindById(const SpriteAtlas* atlas, int id) { return atlas ? atlas->GetSprite(std::to_string(id)) : nullptr; }

// The animal or powerup that a product sells or raises. Only the id tells: such products may have no contents.
std::optional<int> GetSubjectOfOffer(int id) {
    // An offer's id is taken to be the subject's id plus a fixed base. Asking for the offer of
    // subject 0 yields that base, and subtracting it leaves the subject.
    if (ItemKinds::IsAnimalCoinPurchaseProduct(id)) return id - ItemKinds::GetAnimalBuyWithCoinsId(0);
    if (ItemKinds::IsAnimalGemPurchaseProduct(id)) return id - ItemKinds::GetAnimalBuyWithGemsId(0);
    if (ItemKinds::IsPowerupCoinPurchaseProduct(id)) return id - ItemKinds::GetPowerupBuyWithCoinsId(0);
    if (ItemKinds::IsPowerupGemPurchaseProduct(id)) return id - ItemKinds::GetPowerupBuyWithGemsId(0);
    // Upgrades take ten ids per animal, counted from level 1 of animal 0. An id 23 above that
    // start gives 23 / 10 = 2, so animal 2, whatever the level.
    if (ItemKinds::IsAnimalUpgrade(id)) return (id - ItemKinds::GetAnimalUpgradeId(0, 1)) / 10;
    return {};
}

bool IsReigningChampion(int rank, std::optional<std::string_view> playerId) {
    const Rank* elite = GameConfiguration::GetEliteRank();
    if (!elite || elite->Id != rank) return false;
    const std::string& champion = Storage::GameModeStorage->GetElitesReigningChampion();
    // With no champion known the answer is no for everybody; without that test an empty player id
    // would match the empty champion.
    return !champion.empty() && champion == playerId.value_or(Storage::Account->PlayerId());
}

}  // namespace

bool PlayerOnlineStateStyle::HasStyle() const {
    // A name made of blanks alone counts as no style, just like NoStyle.
    return Style != NoStyle && Style.find_first_not_of(" \t\r\n") != std::string::npos;
}

const ObjectType<QelmSpriteMapper> QelmSpriteMapper::Type{
    "QelmSpriteMapper",
    Field<&QelmSpriteMapper::_playerIconAtlas>(),
    Field<&QelmSpriteMapper::_powerupIconAtlas>(),
    Field<&QelmSpriteMapper::_powerupIconAtlasTooltips>(),
    Field<&QelmSpriteMapper::_itemIconAtlas>(),
    Field<&QelmSpriteMapper::_powerupButtons>(),
    Field<&QelmSpriteMapper::_rarityConfig>(),
    Field<&QelmSpriteMapper::_statusStyles>(),
    Field<&QelmSpriteMapper::_rankEmblemConfig>(),
    CheckedBy<&QelmSpriteMapper::Check>(),
};

QelmSpriteMapper& QelmSpriteMapper::Instance() {
    auto* mapper = FindAsset<QelmSpriteMapper>("Sprites/Mapper");
    if (!mapper) throw std::runtime_error("The asset Sprites/Mapper is missing");
    return *mapper;
}

// Powerups and player icons are told by their id and leave before the catalogue is asked. An
// item's own sprite also comes first, so it shows even for an id that the catalogue lacks.
Sprite* QelmSpriteMapper::GetProductIcon(int productId) const {
    if (ItemKinds::IsPowerup(productId)) return GetPowerupIcon(productId);
    if (ItemKinds::IsPlayerIcon(productId)) return GetPlayerIcon(productId);
    if (Sprite* own = FindById(_itemIconAtlas, productId)) return own;
    if (!StoreConfiguration::GetProduct(productId)) return nullptr;
    if (ItemKinds::IsAnimal(productId) || ItemKinds::IsSkin(productId)) return GetAnimalProfileIcon(productId);
    const std::optional<int> subject = GetSubjectOfOffer(productId);
    // The subject goes through all the steps again, so the upgrade of an animal ends at that
    // animal's face.
    return subject ? GetProductIcon(*subject) : nullptr;
}

Sprite* QelmSpriteMapper::GetPowerupIcon(int powerupId) const {
    if (Sprite* own = FindById(_powerupIconAtlas, powerupId)) return own;
    // Goes up one step: the parent's sprite is looked up directly, not the parent's own parent.
    const Qelm::PowerupConfig* spawned = Config::QelmConfig().TryGetPowerup(powerupId);
    return spawned ? FindById(_powerupIconAtlas, spawned->ParentEntityId) : nullptr;
}

Sprite* QelmSpriteMapper::GetPowerupTooltipIcon(int powerupId) const {
    // The ordinary icon stands in when there is no tooltip atlas at all. A sprite missing from an
    // existing tooltip atlas gives null.
    return _powerupIconAtlasTooltips ? FindById(_powerupIconAtlasTooltips, powerupId) : GetPowerupIcon(powerupId);
}

PowerupButtonGraphics QelmSpriteMapper::GetPowerupButtonGraphics(Qelm::PowerupType type) const {
    for (const PowerupButtonGraphics& button : _powerupButtons) {
        if (button.Type == type) return button;
    }
    // A type without an entry gets the defaults: type NONE, white, and no sprites. Of two entries
    // for one type the first holds.
    return {};
}

QelmSpriteMapper::IconAndButton QelmSpriteMapper::GetPowerupButtonGraphics(const Qelm::PowerupConfig& powerup) const {
    return {GetPowerupIcon(powerup.Id), GetPowerupButtonGraphics(powerup.Type)};
}

QelmSpriteMapper::IconAndButton QelmSpriteMapper::GetPassiveButtonGraphics(const Qelm::PowerupConfig& powerup) const {
    // Passive powerups share the button listed under NONE, whatever their own type is.
    return {GetPowerupIcon(powerup.Id), GetPowerupButtonGraphics(Qelm::PowerupType::NONE)};
}

Sprite* QelmSpriteMapper::GetPlayerIcon(int iconId) const {
    if (!StoreConfiguration::IconExists(iconId)) return FindById(_playerIconAtlas, Items::DefaultPlayerIcon);
    if (Sprite* own = FindById(_playerIconAtlas, iconId)) return own;
    if (!ItemKinds::IsSkinIcon(iconId)) return nullptr;
    // The skin icon's ItemReq names the skin, and the skin names the animal. The call comes back
    // to GetPlayerIcon with the animal's icon id.
    return GetAnimalProfileIcon(
        StoreConfiguration::GetAnimalIdFromSkinProduct(StoreConfiguration::GetProduct(iconId)->ItemReq));
}

Sprite* QelmSpriteMapper::GetAnimalProfileIcon(int animalId) const {
    return GetPlayerIcon(ItemKinds::AnimalIdToIconId(animalId));
}

const RankEmblem* QelmSpriteMapper::TryGetTrophyRankEmblem(int rank, std::optional<std::string_view> playerId) const {
    // A reigning champion without a configured emblem gets null, not the ordinary emblem of the
    // rank.
    return IsReigningChampion(rank, playerId) ? _rankEmblemConfig.GetReigningChampionEmblem()
                                              : _rankEmblemConfig.GetTrophyRankEmblem(rank);
}

bool QelmSpriteMapper::TryApplyStatusStyle(Text& text, PlayerOnlineState state) const {
    const PlayerOnlineStateStyle* style = FindStatusStyle(state);
    // Offline is left out so that an offline player can't look online. If no style is found the
    // text stays untouched and the caller gets false.
    if (!style && state != PlayerOnlineState::Offline) style = FindStatusStyle(PlayerOnlineState::Online);
    if (!style) return false;
    text.SetText(Format("<style={0}>{1}</style>", style->Style, text.GetText()));
    return true;
}

const PlayerOnlineStateStyle* QelmSpriteMapper::FindStatusStyle(PlayerOnlineState state) const {
    for (const PlayerOnlineStateStyle& style : _statusStyles) {
        // Entries without a style are skipped, so a later entry for the same state can still
        // count.
        if (style.State == state && style.HasStyle()) return &style;
    }
    return nullptr;
}

void QelmSpriteMapper::Check(JsonMistakes& mistakes) const {
    for (const PlayerOnlineStateStyle& style : _statusStyles) {
        // Checks the names that would end up in a style tag; entries without a style have no name
        // to check.
        if (style.HasStyle()) mistakes.ReadWithin("_statusStyles", [&] { TextStyles::CheckName(style.Style); });
    }
}

void ConnectSpritesToModel(Hooks& hooks) {
    // The mapper is looked up when the model asks, not when the hook is set, so its asset needn't
    // be there yet at this point.
    hooks.CountEmblemOptions = [](EmblemPart part) { return ClanBannerResourceMapper::Instance().CountOptions(part); };
}

}  // namespace Vantrell::Game
