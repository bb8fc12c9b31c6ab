// The pictures and colours that a clan's banner is put together from, by the numbers in its Emblem.
// The pictures are white, to be tinted, and lie on each other: shape, pattern, cut-out (Banner), icon.
#pragma once

#include "model/hooks.h"
#include "platform/art/sprite.h"
#include "platform/scenes/mappers.h"

namespace Vantrell::Game {

class ClanBannerResourceMapper final : public Asset {
public:
    static const ObjectType<ClanBannerResourceMapper> Type;
    static ClanBannerResourceMapper& Instance();

    int CountOptions(EmblemPart part) const;  // from 0 up to the first number that is missing

    Ref<Core::Utils::Mappers::IntColorMapper> ColorMapper, ColorShadowMapper, ColorOutlineMapper;
    Ref<Core::Utils::Mappers::IntSpriteMapper> ShapeSymbols, ShapeOutlines, IconSymbol, Banner, Pattern;
};

}  // namespace Vantrell::Game
