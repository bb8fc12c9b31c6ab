// One of the two groups of maps on a game mode's card, the template Match/MapPool: its picture, its name and those of
// its maps. Where the mode has no such group, it hides its object.
#pragma once

#include <vector>

#include "model/season/map_pool_status.h"
#include "platform/canvas/image.h"
#include "platform/text/localized_text.h"

namespace Vantrell::Game {

class MapPoolView final : public Component {
public:
    static const ObjectType<MapPoolView> Type;

    void Show(const MapPoolGroup* group);

private:
    Ref<SpriteAtlas> _iconAtlas;
    Ref<Image> _mapPoolImage;
    Ref<LocalizedText> _mapPoolNameText;
    std::vector<Ref<LocalizedText>> _mapsNameText;  // those that aren't needed are hidden
};

}  // namespace Vantrell::Game
