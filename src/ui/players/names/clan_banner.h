// A clan's banner, put together from its four parts: the template Widgets/ClanBanner.
#pragma once

#include "model/social/clan_state.h"
#include "platform/canvas/image.h"

namespace Vantrell::Game {

class ClanSetBannerView final : public Component {
public:
    static const ObjectType<ClanSetBannerView> Type;

    void SetBannerView(const Emblem& emblem);  // a number that no table has leaves its part as it is

private:
    Ref<Image> _outline, _shape, _pattern, _banner, _icon;
};

}  // namespace Vantrell::Game
