// The ground of a track and its boxes to stand on.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/physics/physics_world.h"

namespace Vantrell::Qelm {

class QelmSession;

// Static ground, built once for a map. Its body is in the worlds of all races on that map, so nothing may change it.
class QelmTerrain {
public:
    // Points run counter-clockwise round the solid: the top of the ground goes from right to left.
    QelmTerrain(NOX::Vector2D center, std::span<const NOX::Vector2D> points, bool twoSided, bool closed);

    NOX::NOXBody& GetBody() { return _body; }
    std::span<const NOX::Vector2D> GetPoints() const { return _points; }  // with the first one again when closed
    bool IsClosed() const { return _closed; }

private:
    NOX::NOXBody _body;
    bool _closed;
    std::vector<NOX::Vector2D> _points;
};

// A box that only runners stand on.
class QelmPlatform {
public:
    QelmPlatform(QelmSession& session, NOX::Vector2D position, NOX::Vector2D halfSize);
    NOX::Vector2D GetPosition() const { return _body.GetPosition(); }
    NOX::Vector2D GetScale() const { return _size; }

private:
    NOX::NOXBody& _body;
    NOX::Vector2D _size;
};

}  // namespace Vantrell::Qelm
