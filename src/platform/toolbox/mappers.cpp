/*
 * Declares the object types of four mappers, which pair an int or a string with a colour or a
 * sprite. Each exposes just its list; the field's name is spelled out, so renaming the C++ member
 * leaves that name unchanged.
 */
#include "platform/toolbox/mappers.h"

#include "platform/art/sprite.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Core::Utils::Mappers {

const ObjectType<IntColorMapper> IntColorMapper::Type{"IntColorMapper", Field("_list", &IntColorMapper::_list)};
const ObjectType<IntSpriteMapper> IntSpriteMapper::Type{"IntSpriteMapper", Field("_list", &IntSpriteMapper::_list)};
const ObjectType<StringColorMapper> StringColorMapper::Type{"StringColorMapper",
                                                            Field("_list", &StringColorMapper::_list)};
const ObjectType<StringSpriteMapper> StringSpriteMapper::Type{"StringSpriteMapper",
                                                              Field("_list", &StringSpriteMapper::_list)};

}  // namespace Vantrell::Core::Utils::Mappers
