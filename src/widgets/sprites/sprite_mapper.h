// Turns ids, ranks and rarities into pictures, colours and styles. There is one, the asset "Sprites/Mapper": a
// component names it in a field, other code asks for the Instance. Where there is no picture the answer is null.
//   _icon->SetSprite(QelmSpriteMapper::Instance().GetProductIcon(productId));
// data/sprites/README.md tells the names of all sprites.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "model/social/online_state.h"
#include "simulation/config/powerups/powerup_category.h"
#include "widgets/sprites/rank_emblems.h"
#include "widgets/sprites/rarity_config.h"

namespace Vantrell {
class Text;
namespace Qelm {
struct PowerupConfig;
}
}  // namespace Vantrell

namespace Vantrell::Game {

struct Hooks;

struct PowerupButtonGraphics {
    Qelm::PowerupType Type = Qelm::PowerupType::NONE;
    Vantrell::Color Color = Color::White;
    Ref<Sprite> Normal;
    Ref<Sprite> Pressed;

    static constexpr auto Fields() {
        using Self = PowerupButtonGraphics;
        return FieldList(Field<&Self::Type>(), Field<&Self::Color>(), Field<&Self::Normal>(), Field<&Self::Pressed>());
    }
};

struct PlayerOnlineStateStyle {
    static constexpr std::string_view NoStyle = "< None >";

    bool HasStyle() const;

    PlayerOnlineState State = PlayerOnlineState::Unknown;
    std::string Style{NoStyle};

    static constexpr auto Fields() {
        return FieldList(Field<&PlayerOnlineStateStyle::State>(), Field<&PlayerOnlineStateStyle::Style>());
    }
};

class QelmSpriteMapper final : public Asset {
public:
    static const ObjectType<QelmSpriteMapper> Type;
    static QelmSpriteMapper& Instance();

    // Of anything in the catalogue; an offer of an animal, a level or a powerup shows what it is about. Animals and
    // skins show a face, and things to wear have none: their pictures are rendered from the models.
    Sprite* GetProductIcon(int productId) const;

    // What a powerup spawns, such as a grenade's blast, has the picture of that powerup.
    Sprite* GetPowerupIcon(int powerupId) const;
    Sprite* GetPowerupTooltipIcon(int powerupId) const;

    struct IconAndButton {
        Sprite* Icon;
        PowerupButtonGraphics Button;
    };
    PowerupButtonGraphics GetPowerupButtonGraphics(Qelm::PowerupType type) const;
    IconAndButton GetPowerupButtonGraphics(const Qelm::PowerupConfig& powerup) const;
    IconAndButton GetPassiveButtonGraphics(const Qelm::PowerupConfig& powerup) const;

    // The default one for an id that the catalogue doesn't have. A skin's icon without a sprite shows the animal.
    Sprite* GetPlayerIcon(int iconId) const;
    Sprite* GetClanIcon(int iconId) const { return GetPlayerIcon(iconId); }
    Sprite* GetAnimalProfileIcon(int animalId) const;

    Color GetRarityColor(int rarity) const { return _rarityConfig ? _rarityConfig->GetColor(rarity) : Color::White; }
    Color GetLightRarityColor(int rarity) const {
        return _rarityConfig ? _rarityConfig->GetLightColor(rarity) : Color::White;
    }
    Material* GetRarityFontMaterial(int rarity) const { return Ask(&RarityConfig::GetFontMaterial, rarity); }
    Material* GetRarityBgMaterial(int rarity) const { return Ask(&RarityConfig::GetRarityBgMaterial, rarity); }
    Sprite* GetItemRarityBackground(int rarity) const { return Ask(&RarityConfig::GetItemRarityBackground, rarity); }
    Sprite* GetLookItemRarityBackground(int rarity) const {
        return Ask(&RarityConfig::GetLookItemRarityBackground, rarity);
    }
    Sprite* GetRarityRewardBackground(int rarity) const {
        return Ask(&RarityConfig::GetRarityRewardBackground, rarity);
    }

    const RankEmblem* TryGetMedalRankEmblem(int rank) const { return _rankEmblemConfig.GetMedalEmblem(rank); }
    // In the Elites rank the reigning champion has an emblem of their own. No id means the local player.
    const RankEmblem* TryGetTrophyRankEmblem(int rank, std::optional<std::string_view> playerId = {}) const;

    // Wraps the label's text in the style of the state. One without a style looks Online, unless it is Offline.
    bool TryApplyStatusStyle(Text& text, PlayerOnlineState state) const;

private:
    template <class Result>
    Result* Ask(Result* (RarityConfig::*get)(int) const, int rarity) const {
        return _rarityConfig ? (*_rarityConfig.*get)(rarity) : nullptr;
    }
    const PlayerOnlineStateStyle* FindStatusStyle(PlayerOnlineState state) const;
    void Check(JsonMistakes& mistakes) const;

    Ref<SpriteAtlas> _playerIconAtlas, _powerupIconAtlas, _powerupIconAtlasTooltips, _itemIconAtlas;
    std::vector<PowerupButtonGraphics> _powerupButtons;
    std::optional<RarityConfig> _rarityConfig;
    std::vector<PlayerOnlineStateStyle> _statusStyles;
    RankEmblemConfig _rankEmblemConfig;
};

// Fills CountEmblemOptions.
void ConnectSpritesToModel(Hooks& hooks);

}  // namespace Vantrell::Game
