/*
 * Gives access to the one asset that holds the tables for clan banners and counts the choices for
 * each part. Instance looks the asset up on every call and throws if it isn't there; CountOptions
 * picks the table that stands for a part and has its keys counted.
 */
#include "widgets/sprites/clan_banner_parts.h"

#include <stdexcept>

#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

int CountKeys(const auto& table) {
    int count = 0;
    while (table && table->TryGet(count)) ++count;
    return count;
}

}  // namespace

const ObjectType<ClanBannerResourceMapper> ClanBannerResourceMapper::Type{
    "ClanBannerResourceMapper",
    Required<&ClanBannerResourceMapper::ColorMapper>(),
    Required<&ClanBannerResourceMapper::ColorShadowMapper>(),
    Required<&ClanBannerResourceMapper::ColorOutlineMapper>(),
    Required<&ClanBannerResourceMapper::ShapeSymbols>(),
    Required<&ClanBannerResourceMapper::ShapeOutlines>(),
    Required<&ClanBannerResourceMapper::IconSymbol>(),
    Required<&ClanBannerResourceMapper::Banner>(),
    Required<&ClanBannerResourceMapper::Pattern>(),
};

ClanBannerResourceMapper& ClanBannerResourceMapper::Instance() {
    auto* parts = FindAsset<ClanBannerResourceMapper>("Clans/BannerParts");
    if (!parts) throw std::runtime_error("The asset Clans/BannerParts is missing");
    return *parts;
}

int ClanBannerResourceMapper::CountOptions(EmblemPart part) const {
    switch (part) {
        case EmblemPart::Banner:
            return CountKeys(Banner);
        case EmblemPart::Shape:
            // ShapeSymbols alone decides the number; ShapeOutlines isn't looked at.
            return CountKeys(ShapeSymbols);
        case EmblemPart::Icon:
            return CountKeys(IconSymbol);
        case EmblemPart::Pattern:
            return CountKeys(Pattern);
        case EmblemPart::Color:
            return CountKeys(ColorMapper);
    }
    return 0;
}

}  // namespace Vantrell::Game
