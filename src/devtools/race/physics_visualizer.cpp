// Shows testers the bodies of a race as the physics has them: boxes around them, their places, and where they touch.
#include "devtools/controls/debug_lines.h"
#include "engine/physics/physics_world.h"
#include "model/display/race_geometry.h"
#include "platform/objects/object_fields.h"
#include "race/actors/actor_factory.h"
#include "race/driver/game_controller.h"

namespace Vantrell::Game {

namespace {

using Utils::MathUtil;

enum class DrawingFlag { BoundingBox, Center, Contacts };
constexpr auto DeclaredNames(DrawingFlag) {
    using enum DrawingFlag;
    return std::array{std::pair{BoundingBox, "BoundingBox"}, std::pair{Center, "Center"},
                      std::pair{Contacts, "Contacts"}};
}

class ActorPhysicsVisualizer final : public Component {
public:
    static const ObjectType<ActorPhysicsVisualizer> Type;

private:
    // Draws everything anew in each frame but reuses the line objects: Show takes them from the
    // front of _shapes, and what is left over at the end is destroyed. After 12 lines in the last
    // frame and 9 in this one, the last 3 go. Without a race, _used stays 0 and all of them go.
    void OnLateFrame() override {
        _used = 0;
        if (GameController* race = GameController::Instance()) {
            for (const Actor* actor : ActorFactory::GetActors()) {
                NOX::NOXBody* body = actor->GetEntity() ? actor->GetEntity()->GetBody() : nullptr;
                if (body) Show(*body, race->Session().GetPhysicsInstance());
            }
        }
        for (; _shapes.size() > _used; _shapes.pop_back()) _shapes.back()->GetObject()->Destroy();
    }
    // Empties the list completely, so that enabling the component again starts with new lines. A
    // line may be gone already, hence the test.
    void OnDisable() override {
        for (; !_shapes.empty(); _shapes.pop_back()) {
            if (_shapes.back()) _shapes.back()->GetObject()->Destroy();
        }
    }

    void Show(NOX::NOXBody& body, const NOX::NOXInstance& world) {
        constexpr Color yellow{1, 0.92f, 0.016f, 1}, red{1, 0, 0, 1}, blue{0, 0, 1, 1};
        // The flags are a list in which order does not matter, and one that is entered twice draws
        // nothing twice.
        const auto isAsked = [this](DrawingFlag flag) { return std::ranges::count(_drawingFlags, flag) > 0; };
        if (isAsked(DrawingFlag::BoundingBox)) {
            const NOX::BoundingBox2D box = body.GetBoundingBox();
            const Vector3 low = MathUtil::ToVector3({box.xMin, box.yMin});
            const Vector3 high = MathUtil::ToVector3({box.xMax, box.yMax});
            // Four corners and then the first again, so that the line closes.
            Draw(yellow, {low, {high.X, low.Y}, high, {low.X, high.Y}, low});
        }
        if (isAsked(DrawingFlag::Center)) {
            const Vector3 middle = MathUtil::ToVector3(body.GetPosition()), aside{0.05f, 0}, up{0, 0.05f};
            // Two strokes of 0.1 units in length that cross at the body's position.
            Draw(red, {middle - up, middle + up});
            Draw(red, {middle - aside, middle + aside});
        }
        if (!isAsked(DrawingFlag::Contacts)) return;
        for (const NOX::NOXManifold* contact : world.GetActiveContacts()) {
            // The list holds the contacts of the whole world, so each body picks out its own. A
            // contact between two shown bodies is drawn for both, one circle over the other.
            // Sensors only report an overlap and are left out.
            if ((contact->A != &body && contact->B != &body) || contact->IsSensorCollision) continue;
            for (int i = 0; i < contact->ContactCount; ++i) {
                Draw(blue, GetCirclePoints(MathUtil::ToVector3(contact->Contacts[i]).XY(), 0.1f));
            }
        }
    }

    void Draw(Color color, std::vector<Vector3> points) {
        // A new line is needed only when all are in use in this frame.
        if (_used == _shapes.size()) _shapes.emplace_back(&CreateLineRenderer(*_lines, 0, "Shape", color, false));
        LineRenderer& line = *_shapes[_used++];
        line.IsInWorld = true;
        // Color and points are set each time, since a reused line may have been a box in the last
        // frame and be a circle now.
        line.Colors = color;
        line.Points = std::move(points);
    }

    Ref<SceneObject> _lines;
    std::vector<DrawingFlag> _drawingFlags{DrawingFlag::BoundingBox, DrawingFlag::Center, DrawingFlag::Contacts};

    std::vector<Ref<LineRenderer>> _shapes;
    size_t _used = 0;
};

const ObjectType<ActorPhysicsVisualizer> ActorPhysicsVisualizer::Type{
    "ActorPhysicsVisualizer",
    Required<&ActorPhysicsVisualizer::_lines>(),
    Field<&ActorPhysicsVisualizer::_drawingFlags>(),
};

}  // namespace

}  // namespace Vantrell::Game
