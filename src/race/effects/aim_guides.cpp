// What the player's own runner shows while a stick is held: where it aims, and how far the special will reach.
#include <algorithm>

#include "model/display/race_geometry.h"
#include "platform/objects/hierarchy.h"
#include "platform/objects/object_fields.h"
#include "platform/renderers/line_renderer.h"
#include "platform/renderers/mesh_renderer.h"
#include "platform/renderers/sprite_renderer.h"
#include "platform/tweens/smooth_damp.h"
#include "race/controls/readiness.h"
#include "race/effects/player_vfx.h"
#include "race/runner/animation_writer.h"
#include "race/tutorial/onboarding.h"
#include "simulation/behaviors/powerups/auto_aim.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/entities/powerup_catalogue.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Game {

namespace {

// Draws two guides for the local player: a sprite that turns with the aiming stick, and the
// outline and fill of the special's reach while its control is held. Both work out an angle at
// each update and give it to an AimNeedle, which turns the guide smoothly and makes it visible.
// Hiding a guide is therefore also what resets its needle for the next time. The reach is rebuilt
// when the runner's special changes, from the shape in the configuration or else from the
// catalogue.
constexpr int DegreesOfAnAimStep = 5;

// Turns a guide the short way round. One that was hidden is there at once.
class AimNeedle {
public:
    void Show(SceneObject& guide, int degrees, float smoothTime) {
        // Must come before the guide is activated below. A new needle starts at the wanted angle
        // with no speed, so the guide doesn't swing in from where it was last seen.
        if (!guide.IsActiveSelf()) *this = AimNeedle(static_cast<float>(degrees));
        // The remainder lies between -180 and 180. From 350 to 10 it is 20, so the target is 370
        // and the needle goes on forwards instead of back by 340. The angle may thus leave the
        // range of 0 to 360, which means the same rotation.
        const float target = _degrees + std::remainder(static_cast<float>(degrees) - _degrees, 360.0f);
        _degrees = SmoothDamp(_degrees, target, _speed, smoothTime);
        guide.GetTransform().SetLocalRotation(Quaternion::FromEuler({0, 0, _degrees}));
        guide.SetActive(true);
    }

    explicit AimNeedle(float degrees = 0) : _degrees(degrees) {}

private:
    float _degrees;
    float _speed = 0;
};

struct PowerupAimSprites {
    std::vector<int> PowerupIds;
    Ref<Vantrell::Sprite> Sprite;  // points to the right, from its left edge
    Vector2 Size;

    static constexpr auto Fields() {
        using Self = PowerupAimSprites;
        return FieldList(Field<&Self::PowerupIds>(), Field<&Self::Sprite>(), Field<&Self::Size>());
    }
};

class AimIndicator final : public PlayerVfx {
public:
    static const ObjectType<AimIndicator> Type;

private:
    void UpdateEffect(const Qelm::PlayerState& state, int) override {
        const bool canAim = _player->IsLocalPlayer() && _player->IsAlive() && !state.FinishedRace;
        // During the onboarding no stick is looked for, so this guide stays hidden.
        const VantGesture* stick = canAim && !Onboarding::Instance() ? VantGesture::FindAiming() : nullptr;
        const Qelm::PowerupConfig* powerup = stick ? FindAimed(stick->GetKind()) : nullptr;
        if (!powerup || _powerupAimSprites.empty()) return _guide->GetObject()->SetActive(false);

        auto look = std::ranges::find_if(_powerupAimSprites, [&](const PowerupAimSprites& entry) {
            return std::ranges::count(entry.PowerupIds, powerup->Id) > 0;
        });
        // No entry names this powerup, so the first serves. The list is known not to be empty from
        // the test above.
        if (look == _powerupAimSprites.end()) look = _powerupAimSprites.begin();
        _guide->Sprite = look->Sprite;
        _guide->Size = look->Size;
        // The aim counts steps of five degrees: step 74 is 370 degrees and becomes 10. The
        // powerup's own limits are applied after that.
        const int degrees = powerup->GetOrCreateAimConfig().Constrain(stick->GetAim() * DegreesOfAnAimStep % 360);
        _needle.Show(*_guide->GetObject(), degrees, _smoothTime);
    }

    // A held powerup may be aimed while its use is still locked.
    const Qelm::PowerupConfig* FindAimed(ControlKind stick) const {
        // The ability and the special show no guide until they can be used. Other sticks go on to
        // the lookup.
        if (stick == ControlKind::Ability && !_player->CanUseAbility()) return nullptr;
        if (stick == ControlKind::Special && !_player->CanUseSpecial()) return nullptr;
        const auto* powerup = Runner().GetSession().GetConfig().TryGetPowerup(Readiness::Of(Runner(), stick).PowerupId);
        // Nothing as well for a powerup that is unknown or can't be aimed, which hides the guide.
        return powerup && powerup->CanAim() ? powerup : nullptr;
    }

    Ref<SpriteRenderer> _guide;                         // its object is inactive at first
    std::vector<PowerupAimSprites> _powerupAimSprites;  // the first is also for all that none names
    float _smoothTime = 0.0625f;

    AimNeedle _needle;
};

const ObjectType<AimIndicator> AimIndicator::Type{
    "AimIndicator",
    PlayerVfx::Type,
    Required<&AimIndicator::_guide>(),
    Field<&AimIndicator::_powerupAimSprites>(),
    Field<&AimIndicator::_smoothTime>(),
};

std::vector<Vector3> OutlineCircle(Vector2 middle, float radius) {
    constexpr int sides = 64;
    std::vector<Vector3> points;
    // Begins straight below the middle and goes on by 5.625 degrees a point. The first point isn't
    // repeated at the end; Rebuild closes the line.
    for (int side = 0; side < sides; ++side) {
        points.push_back(middle + Utils::Extensions::Rotate({0, -radius}, -360.0f * static_cast<float>(side) / sides));
    }
    return points;
}

// Of its first collider, which the configuration may give in place of the catalogue; nothing when it has none.
std::vector<Vector3> OutlineReach(const Qelm::PowerupConfig& action) {
    using Utils::MathUtil;
    if (!action.ColliderInfo.empty()) {
        const Qelm::ColliderInfo& collider = action.ColliderInfo.front();
        if (collider.Shape == Qelm::ColliderShape::Circle) {
            return OutlineCircle(MathUtil::ToVector2(collider.Offset), NOX::FixedMath::ToFloat(collider.Radius));
        }
        std::vector<Vector3> points;
        // The points are relative to the collider, so its offset is added to bring them into the
        // same space as the circle's middle above.
        for (const NOX::Vector2D point : collider.Points)
            points.push_back(MathUtil::ToVector3(point + collider.Offset));
        return points;
    }
    // The row, its body and its colliders may each be absent, and then there is no reach to draw.
    const Qelm::CatalogueRow* row = Qelm::FindPowerupType(action.Id);
    if (!row || !row->body || row->body->colliders.empty()) return {};
    const Qelm::ColliderPlan& plan = row->body->colliders.front();
    const Vector2 low = MathUtil::ToVector2(plan.extent.xMin, plan.extent.yMin);
    const Vector2 high = MathUtil::ToVector2(plan.extent.xMax, plan.extent.yMax);
    // The catalogue gives a circle by its bounds: from -1 to 3 across, the middle is at 1 and the
    // radius is 2.
    if (plan.shape == Qelm::ColliderPlan::Shape::Circle)
        return OutlineCircle((low + high) * 0.5f, (high.X - low.X) / 2);
    // The corners go round the box in order. In another order the outline would cross itself.
    return {low, Vector2(high.X, low.Y), high, Vector2(low.X, high.Y)};
}

// It lies where the race has the runner, and not where that is shown, since the special will begin there.
class ActionAimPreview final : public PlayerVfx {
public:
    static const ObjectType<ActionAimPreview> Type;

private:
    void UpdateEffect(const Qelm::PlayerState& state, int) override {
        if (!_player->IsLocalPlayer()) return;
        // Builds again only for another special, but tries at each update as long as the
        // configuration has none for the id.
        if (!_action || _action->Id != Runner().GetSpecialId()) Rebuild(Runner().GetSpecialId());

        // With the cooldown allowed, touching the control is enough. Otherwise it must count as
        // pressed and the special must be usable.
        const bool isPressed = _allowDuringCooldown
                                   ? VantGesture::IsTouched(ControlKind::Special)
                                   : VantGesture::IsPressed(ControlKind::Special) && _player->CanUseSpecial();
        const bool isHeld = isPressed && _action && !_outline->Points.empty() && ShouldEffect();
        // Any break in the hold starts the time over. With steps of 0.1 seconds and 0.25 required,
        // the area appears at the third update.
        _holdTimer = isHeld ? _holdTimer + FrameTime::Now().Step : 0;
        if (!isHeld || _holdTimer < _holdTimeRequired) return _area->SetActive(false);

        const auto& follow = _action->FollowOwnerEntityConfig;
        // A special that doesn't follow its owner is drawn one unit above the runner's position.
        const NOX::Vector2D offset = follow ? follow->Offset : NOX::Vector2D::Up;
        _area->GetTransform().SetPosition(Utils::MathUtil::ToVector3(state.BodyState.Position + offset));
        // Without auto aim the step is 0, and the area keeps its unturned direction.
        const int aim = _autoAim ? _autoAim->TryAutoAim(0) : 0;
        _needle.Show(*_area, aim * DegreesOfAnAimStep, _rotationSmoothTime);

        auto* writer = _autoAim ? _player->GetObject()->GetComponentInChildren<PlayerAnimationWriter>() : nullptr;
        const Vector2 direction = Utils::Extensions::ToAimDirection(aim);
        // The runner's animation is given the same direction as the area, so that the two agree.
        // This is done for auto aim only.
        if (writer) writer->SetAimDirection(direction.X, direction.Y);
    }

    void Rebuild(int actionId) {
        Qelm::QelmSession& session = Runner().GetSession();
        // Dropped first, so that the former special's aim doesn't remain when the new one is
        // unknown or has no auto aim.
        _autoAim.reset();
        _action = session.GetConfig().TryGetPowerup(actionId);
        if (!_action) return;
        if (_action->AutoAimConfig) {
            _autoAim.emplace(Runner(), session, *_action->AutoAimConfig,
                             _action->AimConfig ? &*_action->AimConfig : nullptr);
        }

        _outline->Points = OutlineReach(*_action);
        // The fill keeps its old mesh here, but UpdateEffect hides the area while the outline is
        // empty.
        if (_outline->Points.empty()) return;
        std::vector<Vertex> corners;
        for (const Vector3 point : _outline->Points) {
            corners.push_back({.Position = point, .Tint = ToRgba(_fillColor), .Brush = Brush::Plain});
        }
        const auto mesh = std::make_shared<Mesh>();
        mesh->AddPolygon(corners);
        _fill->SetMesh(mesh);
        // Repeats the first point to close the line. This comes after the mesh is made, so the
        // polygon doesn't get the same corner twice.
        _outline->Points.push_back(_outline->Points.front());
    }

    Ref<SceneObject> _area;  // holds the two below, and is inactive at first
    Ref<LineRenderer> _outline;
    Ref<MeshRenderer> _fill;
    Color _fillColor;
    bool _allowDuringCooldown = true;
    float _holdTimeRequired = 0.25f;
    float _rotationSmoothTime = 0.0625f;

    // Not owned: it points to what the session's configuration returned for the special.
    const Qelm::PowerupConfig* _action = nullptr;
    std::optional<Qelm::AutoAimBehavior> _autoAim;
    float _holdTimer = 0;
    AimNeedle _needle;
};

const ObjectType<ActionAimPreview> ActionAimPreview::Type{
    "ActionAimPreview",
    PlayerVfx::Type,
    Required<&ActionAimPreview::_area>(),
    Required<&ActionAimPreview::_outline>(),
    Required<&ActionAimPreview::_fill>(),
    Field<&ActionAimPreview::_fillColor>(),
    Field<&ActionAimPreview::_allowDuringCooldown>(),
    Field<&ActionAimPreview::_holdTimeRequired>(),
    Field<&ActionAimPreview::_rotationSmoothTime>(),
};

}  // namespace

}  // namespace Vantrell::Game
