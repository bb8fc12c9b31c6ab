// How each rarity looks. A rarity is the catalogue's number, or ReigningChampion; any other looks neutral.
#pragma once

#include "platform/art/sprite.h"
#include "platform/drawing/material.h"

namespace Vantrell::Game {

// Keeps one set of looks for each use, such as a font or a card's background, and picks from it by
// rarity. Each getter passes the number on to the Config of its use, so the rule for numbers out
// of range stands in one place, Config::Get. Colours come back by value, materials and sprites as
// plain pointers, while the Refs stay in this object.
class RarityConfig {
public:
    // The number after legendary, which is 4. It is also the last index of the table in Get, whose
    // range check relies on that.
    static constexpr int ReigningChampion = 5;

    template <class T>
    class Config {
    public:
        // The reference points into this Config and lives no longer than it. The neutral value
        // stands in for a number out of range, not for a rarity whose own value was left at T{}.
        const T& Get(int rarity) const {
            // The place in the table is the rarity, so the order must stay: 0 gives _common, 5
            // gives _reigningChampion, and -1 or 6 gives _neutral. It holds pointers so that no T
            // is copied.
            const T* values[] = {&_common, &_uncommon, &_rare, &_epic, &_legendary, &_reigningChampion};
            return rarity >= 0 && rarity <= ReigningChampion ? *values[rarity] : _neutral;
        }

        static constexpr auto Fields() {
            return FieldList(Field<&Config::_neutral>(), Field<&Config::_common>(), Field<&Config::_uncommon>(),
                             Field<&Config::_rare>(), Field<&Config::_epic>(), Field<&Config::_legendary>(),
                             Field<&Config::_reigningChampion>());
        }

    private:
        T _neutral{}, _common{}, _uncommon{}, _rare{}, _epic{}, _legendary{}, _reigningChampion{};
    };
    using ColorConfig = Config<Color>;
    using MaterialConfig = Config<Ref<Material>>;
    using SpriteConfig = Config<Ref<Sprite>>;

    Color GetColor(int rarity) const { return _colors.Get(rarity); }
    Color GetLightColor(int rarity) const { return _lightColors.Get(rarity); }
    Material* GetFontMaterial(int rarity) const { return _fontMaterials.Get(rarity); }
    Material* GetRarityBgMaterial(int rarity) const { return _rarityBgMaterials.Get(rarity); }
    Sprite* GetItemRarityBackground(int rarity) const { return _itemRarityBgs.Get(rarity); }
    Sprite* GetLookItemRarityBackground(int rarity) const { return _lookItemRarityBgs.Get(rarity); }
    Sprite* GetRarityRewardBackground(int rarity) const { return _rarityReward.Get(rarity); }

    static constexpr auto Fields() {
        return FieldList(Field<&RarityConfig::_colors>(), Field<&RarityConfig::_lightColors>(),
                         Field<&RarityConfig::_fontMaterials>(), Field<&RarityConfig::_rarityBgMaterials>(),
                         Field<&RarityConfig::_itemRarityBgs>(), Field<&RarityConfig::_lookItemRarityBgs>(),
                         Field<&RarityConfig::_rarityReward>());
    }

private:
    ColorConfig _colors, _lightColors;
    MaterialConfig _fontMaterials, _rarityBgMaterials;
    SpriteConfig _itemRarityBgs, _lookItemRarityBgs, _rarityReward;
};

}  // namespace Vantrell::Game
