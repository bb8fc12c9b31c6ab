/*
 * Fills a card's group with its picture and names, and clears or hides whatever has nothing to
 * show.
 */
#include "ui/match/modes/map_pool_view.h"

#include "foundation/format.h"
#include "model/config/config.h"
#include "platform/objects/object_fields.h"
#include "platform/text/languages.h"
#include "simulation/config/qelm_config.h"

namespace Vantrell::Game {

namespace {

// An unknown term becomes an empty one, so the label isn't given a key that has no text.
std::string TermIfKnown(std::string term) { return IsKnownTerm(term) ? term : ""; }

}  // namespace

const ObjectType<MapPoolView> MapPoolView::Type{
    "MapPoolView",
    Required<&MapPoolView::_iconAtlas>(),
    Required<&MapPoolView::_mapPoolImage>(),
    Field<&MapPoolView::_mapPoolNameText>(),
    Field<&MapPoolView::_mapsNameText>(),
};

void MapPoolView::Show(const MapPoolGroup* group) {
    GetObject()->SetActive(group != nullptr);
    if (!group) return;

    const std::string_view spriteName = MapPoolUtils::GetSpriteNameForMapPoolId(group->MapPoolId);
    _mapPoolImage->SetSprite(spriteName.empty() ? nullptr : _iconAtlas->GetSprite(spriteName));
    if (_mapPoolNameText) _mapPoolNameText->SetTerm(TermIfKnown(Format("MAPS/POOL_{0}", group->MapPoolId)));
    // With three labels and two maps, the third label is hidden; maps beyond the number of labels
    // aren't shown. The continue below keeps the index within Maps.
    for (size_t index = 0; index < _mapsNameText.size(); ++index) {
        LocalizedText& label = *_mapsNameText[index];
        label.GetObject()->SetActive(index < group->Maps.size());
        if (index >= group->Maps.size()) continue;
        const int mapId = group->Maps[index];
        // The map must be known to the race configuration as well as to the translations,
        // otherwise its label stays blank.
        label.SetTerm(Config::QelmConfig().MapExists(mapId) ? TermIfKnown(Format("MAPS/MAP_{0}", mapId)) : "");
    }
}

}  // namespace Vantrell::Game
