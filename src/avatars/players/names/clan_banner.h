// A clan's banner, put together from its four parts: the template Widgets/ClanBanner, at any size.
#pragma once

#include "model/social/clan_state.h"
#include "platform/canvas/image.h"
#include "platform/canvas/masked_image.h"

namespace Vantrell::Game {

class ClanSetBannerView final : public Component {
public:
    static const ObjectType<ClanSetBannerView> Type;

    void SetBannerView(const Emblem& emblem);  // a number that no table has leaves its part as it is

private:
    Ref<Image> _bannerOutline, _shape, _banner, _icon;
    Ref<Image> _shapeShadow, _bannerShadow, _iconShadow;
    Ref<MaskedImage> _pattern, _patternShadow;  // cut to the shape
};

}  // namespace Vantrell::Game
