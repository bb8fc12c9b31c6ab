// Lines for tuning by eye: the arcs within which a powerup can be aimed, and where a portrait looks.
#include <cmath>

#include "avatars/render/mesh_to_portrait.h"
#include "devtools/controls/debug_lines.h"
#include "devtools/controls/desk_input.h"
#include "platform/drawing/camera.h"
#include "platform/objects/object_fields.h"
#include "simulation/config/powerups/aim_config.h"
#include "simulation/input/aim.h"

namespace Vantrell::Game {

// The aim follows the mouse, and is held within the arcs as a race would hold it.
class AimConstraintDebugVisualizer final : public Component {
public:
    static const ObjectType<AimConstraintDebugVisualizer> Type;

    // Of the first constraint.
    void SetArc(float degrees) { Change(&Qelm::AngleConstraint::Arc, degrees); }
    void SetRotation(float degrees) { Change(&Qelm::AngleConstraint::Rotation, degrees); }

private:
    // The two lines of one constraint, at the same place in _lines as the constraint has in
    // _constraints.
    struct ConstraintLines {
        Ref<LineRenderer> Rotation, Arc;
    };

    void OnCreate() override {
        _aim = &CreateLineRenderer(*GetObject(), 0, "Aim", {1, 0.92156863f, 0.015686275f, 1}, false);
        CreateLineRenderer(*GetObject(), 3, "Circle", Color::White, true).Points = GetCirclePoints({}, _radius);
        // The lines are made once, from the constraints present now. DrawConstraints goes by the
        // count of _lines, so _constraints must not become shorter afterwards.
        for (size_t i = 0; i < _constraints.size(); ++i) {
            SceneObject& pair = *SceneObject::Create("Constraint Renderer", GetObject());
            _lines.push_back({&CreateLineRenderer(pair, 2, "Rotation", {1, 0, 0, 1}, false),
                              &CreateLineRenderer(pair, 1, "Arc", {0, 1, 0, 1}, false)});
        }
        DrawConstraints();
    }

    void OnFrame() override { _aim->Points = {{}, LineAt(static_cast<float>(GetAimDegrees()))}; }

    // The pointer to member lets both setters share this. Fractions are cut off, so 44.9 is stored
    // as 44. Without constraints there is nothing to change.
    void Change(int Qelm::AngleConstraint::*field, float degrees) {
        if (!_constraints.empty()) _constraints.front().*field = static_cast<int>(degrees);
        DrawConstraints();
    }

    void DrawConstraints() {
        for (size_t i = 0; i < _lines.size(); ++i) {
            // Dividing by 2.0f keeps the half degree of an odd arc: Rotation 90 and Arc 45 give
            // edges at 67.5 and 112.5.
            const float middle = static_cast<float>(_constraints[i].Rotation), half = _constraints[i].Arc / 2.0f;
            _lines[i].Rotation->Points = {{}, LineAt(middle)};
            // One strip from edge to edge by way of the origin, which draws both sides of the arc
            // as a V.
            _lines[i].Arc->Points = {LineAt(middle - half), {}, LineAt(middle + half)};
        }
    }

    int GetAimDegrees() const {
        const Vector2 away = (_camera->ScreenToWorld(DeskInput::Get().Pointer) - GetTransform().GetPosition()).XY();
        // Closer than 0.1 to the origin the direction would jump about with tiny moves, so it
        // counts as 0 degrees. Elsewhere atan2 gives radians, which the division turns into
        // degrees: an offset of (1, 1) gives 45.
        const float free = away.Length() < 0.1f ? 0 : std::atan2(away.Y, away.X) / DegreesToRadians;
        const int degrees = Qelm::SimulationExtensions::NormalizeAngle(static_cast<int>(free));
        // With nothing to hold it the aim stays free; SelectMostAligned is only asked when there
        // is a constraint to select.
        if (_constraints.empty()) return degrees;
        return Qelm::SimulationExtensions::SelectMostAligned(_constraints, degrees).Constrain(degrees);
    }

    // Turns a line along X about the Z axis, so 0 degrees points right and, at the default length,
    // 90 degrees ends at (0, 6, 0).
    Vector3 LineAt(float degrees) const { return Quaternion::FromEuler({0, 0, degrees}) * Vector3(_lineLength, 0, 0); }

    Ref<Camera> _camera;
    // At these defaults the lines reach 1 unit beyond the circle, so their ends stay visible
    // outside it.
    float _lineLength = 6, _radius = 5;
    std::vector<Qelm::AngleConstraint> _constraints;

    Ref<LineRenderer> _aim;
    std::vector<ConstraintLines> _lines;
};

const ObjectType<AimConstraintDebugVisualizer> AimConstraintDebugVisualizer::Type{
    "AimConstraintDebugVisualizer",
    Required<&AimConstraintDebugVisualizer::_camera>(),
    Field<&AimConstraintDebugVisualizer::_lineLength>(),
    Field<&AimConstraintDebugVisualizer::_radius>(),
    Field<&AimConstraintDebugVisualizer::_constraints>(),
    Operation<&AimConstraintDebugVisualizer::SetArc>(),
    Operation<&AimConstraintDebugVisualizer::SetRotation>(),
};

// On or below a MeshToPortrait: where that stands, where it looks, and how much it sees.
class MeshToPortraitDebugHelper final : public Component {
public:
    static const ObjectType<MeshToPortraitDebugHelper> Type;

private:
    // Reads the portrait once, so later changes to its settings do not move the lines.
    void OnCreate() override {
        const MeshToPortrait& portrait = *Ref(GetObject()->GetComponentInParent<MeshToPortrait>());
        const auto draw = [this](const char* name, bool isLoop, std::vector<Vector3> points) {
            CreateLineRenderer(*GetObject(), 0, name, {1, 0, 1, 1}, isLoop).Points = std::move(points);
        };
        const Vector3 eye = portrait.Offset;
        // The size is that of the whole side: 4 puts the corners of the square at -2 and 2 around
        // this object's origin.
        const float half = portrait.SnapshotWorldSize / 2;
        // The ray is 1 unit long and shows direction only, not how far the portrait sees.
        draw("Ray", false, {eye, eye + Quaternion::FromEuler(portrait.ProjectionRotation) * Vector3(0, 0, 1)});
        draw("Square", true, {{-half, -half, 0}, {half, -half, 0}, {half, half, 0}, {-half, half, 0}});
        draw("Eye", true, GetCirclePoints(eye.XY(), 0.3f));
    }
};

const ObjectType<MeshToPortraitDebugHelper> MeshToPortraitDebugHelper::Type{"MeshToPortraitDebugHelper"};

}  // namespace Vantrell::Game
