/*
 * Paints a clan's emblem onto a stack of images. Each of the four parts has a symbol number and a
 * colour number, which are looked up in the shared part tables. A part is drawn twice, as itself
 * and as its shadow, and the shape also gives the outline. The pattern comes last, since its mask
 * and its visibility are read back from the painted shape.
 */
#include "avatars/players/names/clan_banner.h"

#include "platform/objects/object_fields.h"
#include "widgets/sprites/clan_banner_parts.h"

namespace Vantrell::Game {

const ObjectType<ClanSetBannerView> ClanSetBannerView::Type{
    "ClanSetBannerView",
    Required<&ClanSetBannerView::_bannerOutline>(),
    Required<&ClanSetBannerView::_shape>(),
    Required<&ClanSetBannerView::_banner>(),
    Required<&ClanSetBannerView::_icon>(),
    Required<&ClanSetBannerView::_shapeShadow>(),
    Required<&ClanSetBannerView::_bannerShadow>(),
    Required<&ClanSetBannerView::_iconShadow>(),
    Required<&ClanSetBannerView::_pattern>(),
    Required<&ClanSetBannerView::_patternShadow>(),
};

void ClanSetBannerView::SetBannerView(const Emblem& emblem) {
    const ClanBannerResourceMapper& parts = ClanBannerResourceMapper::Instance();
    // Sprite and colour are looked up separately, so an unknown symbol still lets a known colour
    // through, and the other way round.
    const auto paint = [](auto& image, const auto& symbols, int symbol, const auto& colors, int color) {
        if (const auto sprite = symbols->TryGet(symbol)) image->SetSprite(*sprite);
        if (const auto tint = colors->TryGet(color)) image->SetColor(*tint);
    };
    // The shadow shares the symbol; only its colour comes from another table, under the same
    // number.
    const auto draw = [&](auto& image, auto& shadow, const auto& symbols, int symbol, int color) {
        paint(image, symbols, symbol, parts.ColorMapper, color);
        paint(shadow, symbols, symbol, parts.ColorShadowMapper, color);
    };
    draw(_banner, _bannerShadow, parts.Banner, emblem.BannerSymbol, emblem.BannerColor);
    draw(_pattern, _patternShadow, parts.Pattern, emblem.PatternSymbol, emblem.PatternColor);
    draw(_icon, _iconShadow, parts.IconSymbol, emblem.IconSymbol, emblem.IconColor);
    draw(_shape, _shapeShadow, parts.ShapeSymbols, emblem.ShapeSymbol, emblem.ShapeColor);
    // The outline has no shadow, so it is painted directly, with the shape's own numbers.
    paint(_bannerOutline, parts.ShapeOutlines, emblem.ShapeSymbol, parts.ColorOutlineMapper, emblem.ShapeColor);

    // A pattern in the colour of the cloth is the way to a plain banner.
    for (const auto& image : {_pattern, _patternShadow}) {
        image->SetMask(_shape->GetSprite());
        // Compares the colours as painted, not their numbers, and hides the pattern's shadow by
        // the same test.
        image->GetObject()->SetActive(_shape->GetColor() != _pattern->GetColor());
    }
}

}  // namespace Vantrell::Game
