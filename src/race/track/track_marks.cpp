/*
 * Registers marker components under their type names; apart from Clearing, whose reach can be set
 * as a field, they carry no data, so being present is all they say.
 */
#include "race/track/track_marks.h"

#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<StartLine> StartLine::Type{"StartLine"};
const ObjectType<FinishLine> FinishLine::Type{"FinishLine"};
const ObjectType<FallThroughTeleportFallbackLine> FallThroughTeleportFallbackLine::Type{
    "FallThroughTeleportFallbackLine"};
const ObjectType<ExcludeFromSpriteSorting> ExcludeFromSpriteSorting::Type{"ExcludeFromSpriteSorting"};
const ObjectType<Clearing> Clearing::Type{"Clearing", Field<&Clearing::_reach>()};

}  // namespace Vantrell::Game
