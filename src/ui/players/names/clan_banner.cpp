/*
 * Dresses the five images of a banner from the numbers in an emblem. Each number is looked up in a
 * sprite or color table of the shared mapper, and only what is found there is put on the image.
 */
#include "ui/players/names/clan_banner.h"

#include "platform/objects/object_fields.h"
#include "ui/common/sprites/clan_banner_parts.h"

namespace Vantrell::Game {

const ObjectType<ClanSetBannerView> ClanSetBannerView::Type{
    "ClanSetBannerView",
    Required<&ClanSetBannerView::_outline>(),
    Required<&ClanSetBannerView::_shape>(),
    Required<&ClanSetBannerView::_pattern>(),
    Required<&ClanSetBannerView::_banner>(),
    Required<&ClanSetBannerView::_icon>(),
};

void ClanSetBannerView::SetBannerView(const Emblem& emblem) {
    const auto draw = [](Image& image, const auto& symbols, int symbol, const auto& colors, int color) {
        // Picture and tint are looked up apart, so an unknown symbol keeps the old sprite while a
        // known color is still applied, and the other way round.
        if (const auto sprite = symbols->TryGet(symbol)) image.SetSprite(*sprite);
        if (const auto tint = colors->TryGet(color)) image.SetColor(*tint);
    };
    const ClanBannerResourceMapper& parts = ClanBannerResourceMapper::Instance();
    // Outline and shape take the same symbol and color number. Only the color table differs, which
    // gives the outline its own tint.
    draw(*_outline, parts.ShapeSymbols, emblem.ShapeSymbol, parts.ColorOutlineMapper, emblem.ShapeColor);
    draw(*_shape, parts.ShapeSymbols, emblem.ShapeSymbol, parts.ColorMapper, emblem.ShapeColor);
    draw(*_pattern, parts.Pattern, emblem.PatternSymbol, parts.ColorMapper, emblem.PatternColor);
    draw(*_banner, parts.Banner, emblem.BannerSymbol, parts.ColorMapper, emblem.BannerColor);
    draw(*_icon, parts.IconSymbol, emblem.IconSymbol, parts.ColorMapper, emblem.IconColor);
}

}  // namespace Vantrell::Game
