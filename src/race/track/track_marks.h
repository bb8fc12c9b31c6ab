// Components that only mark a place of a track, for the exporter and the scenery.
#pragma once

#include "platform/objects/component.h"

namespace Vantrell::Game {

// Where the first runner stands.
class StartLine final : public Component {
public:
    static const ObjectType<StartLine> Type;
};

class FinishLine final : public Component {
public:
    static const ObjectType<FinishLine> Type;
};

// Whoever falls below its height is brought back.
class FallThroughTeleportFallbackLine final : public Component {
public:
    static const ObjectType<FallThroughTeleportFallbackLine> Type;
};

// The renderers of its object keep the order that they were given, whatever their depth.
class ExcludeFromSpriteSorting final : public Component {
public:
    static const ObjectType<ExcludeFromSpriteSorting> Type;
};

// No plants grow around its object.
class Clearing final : public Component {
public:
    static const ObjectType<Clearing> Type;

    Rect GetArea() const { return {GetTransform().GetPosition().XY() - _reach, _reach * 2}; }

private:
    Vector2 _reach{2.5f, 2};
};

}  // namespace Vantrell::Game
