/*
 * Defines the type objects of four concrete mappers, each with the class's name and its one field.
 * As static members they may name the protected _list, which CustomMapper declares and searches
 * from front to back.
 */
#include "platform/scenes/mappers.h"

#include "platform/art/sprite.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Core::Utils::Mappers {

const ObjectType<IntColorMapper> IntColorMapper::Type{"IntColorMapper", Field<&IntColorMapper::_list>()};
const ObjectType<IntSpriteMapper> IntSpriteMapper::Type{"IntSpriteMapper", Field<&IntSpriteMapper::_list>()};
const ObjectType<StringColorMapper> StringColorMapper::Type{"StringColorMapper", Field<&StringColorMapper::_list>()};
const ObjectType<StringSpriteMapper> StringSpriteMapper::Type{"StringSpriteMapper",
                                                              Field<&StringSpriteMapper::_list>()};

}  // namespace Vantrell::Core::Utils::Mappers
