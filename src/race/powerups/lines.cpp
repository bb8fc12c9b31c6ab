// Strings, ropes and lightning. Each gives its points to all lines of its object and below, so that a wide dark one
// can be the outline of a narrow bright one.
#include <numbers>
#include <vector>

#include "avatars/builder/animal_mesh.h"
#include "foundation/services/chance.h"
#include "model/display/race_geometry.h"
#include "platform/drawing/texture.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/particles/particle.h"
#include "platform/renderers/line_renderer.h"
#include "race/powerups/powerup_actor.h"
#include "race/runner/player.h"

namespace Vantrell::Game {

namespace {

// Base of the effects that are drawn as a line. A subclass empties _points in OnLateFrame(),
// refills them only while there is something to draw, and ends with Show(), which hands them to
// the renderers.
class ActorLine : public ActorComponent {
protected:
    void Refresh() override {
        // Searched for once and kept for later uses of the object. Inactive ones count too, so a
        // line that is switched off at that moment isn't left out for good.
        if (_lines.empty()) _lines = GetObject()->GetComponentsInChildren<LineRenderer>(Inactive::Include);
        // Runs the subclass's version, so that the line has its new ends at once and not those of
        // its last use.
        OnLateFrame();
    }

    // An empty _points is handed on as well, which is what takes an old line away.
    void Show() const {
        for (LineRenderer* line : _lines) {
            line->IsInWorld = true;
            line->Points = _points;
        }
    }

    std::span<LineRenderer* const> GetLines() const { return _lines; }

    std::vector<Vector3> _points;

private:
    std::vector<LineRenderer*> _lines;
};

enum class OriginPosition { BodyCenter, Position, LeftHand, RightHand, Pelvis };
constexpr auto DeclaredNames(OriginPosition) {
    using enum OriginPosition;
    return std::array{std::pair{BodyCenter, "BodyCenter"}, std::pair{Position, "Position"},
                      std::pair{LeftHand, "LeftHand"}, std::pair{RightHand, "RightHand"}, std::pair{Pelvis, "Pelvis"}};
}

// From its object to the powerup's owner, while the powerup lives.
class ActorBalloonLine final : public ActorLine {
public:
    static const ObjectType<ActorBalloonLine> Type;

private:
    void OnLateFrame() override {
        _points.clear();
        const Player* owner = Player::GetPlayer(Context().Source->GetOwnerId());
        // Both ends or none: without an owner, or once the source has died, the list stays empty.
        if (owner && Context().IsSourceAlive()) _points = {GetTransform().GetPosition(), FindOrigin(*owner)};
        Show();
    }

    // Position matches none of the bones, so it ends at the owner's transform, as does a bone that
    // the mesh doesn't have.
    Vector3 FindOrigin(const Player& owner) const {
        if (_originPosition == OriginPosition::BodyCenter) {
            return Utils::Extensions::EstimateBodyCenter(*owner.GetEntity());
        }
        const AnimalMesh* animal = owner.GetPlayerMesh();
        const AnimalMesh::BoneLocators::PowerUpBones bones =
            animal ? animal->Bones.PowerUps : AnimalMesh::BoneLocators::PowerUpBones();
        const Transform* bone = nullptr;
        if (_originPosition == OriginPosition::LeftHand) bone = bones.LeftHand;
        if (_originPosition == OriginPosition::RightHand) bone = bones.RightHand;
        if (_originPosition == OriginPosition::Pelvis) bone = bones.Pelvis;
        return (bone ? *bone : owner.GetTransform()).GetPosition().XY();
    }

    OriginPosition _originPosition = OriginPosition::Pelvis;
};

const ObjectType<ActorBalloonLine> ActorBalloonLine::Type{"ActorBalloonLine",
                                                          Field<&ActorBalloonLine::_originPosition>()};

// From the powerup to whom the effect is about, as long as there are both.
class LaserBeam final : public ActorLine {
public:
    static const ObjectType<LaserBeam> Type;

private:
    void OnLateFrame() override {
        _points.clear();
        const PowerupActor* powerup = PowerupActor::GetPowerup(Context().Source->GetId());
        const Qelm::Entity* target = Context().Other;
        // The target only decides whether there is a beam. The far end is this object's own place,
        // so something else has to keep the object on the target.
        if (powerup && target && Context().IsSourceAlive() && !target->IsRemoved()) {
            _points = {powerup->GetVisual().GetTransform().GetPosition(), GetTransform().GetPosition()};
        }
        Show();
    }
};

const ObjectType<LaserBeam> LaserBeam::Type{"LaserBeam"};

// From another object to its own, with a new zigzag in each frame.
class LightningBolt final : public ActorLine {
public:
    static const ObjectType<LightningBolt> Type;

private:
    // Read before UpdateWidth() first overwrites them. Taken later, the widths would already be
    // scaled, and would be scaled again. Their order is that of GetLines(), since both come from
    // the same search.
    void OnCreate() override {
        for (const LineRenderer* line : GetObject()->GetComponentsInChildren<LineRenderer>(Inactive::Include)) {
            _widths.emplace_back(line->StartWidth, line->EndWidth);
        }
    }

    void Refresh() override {
        _age = 0;
        _arc = Current<Chance>().Between(-_maxArcDeviation, _maxArcDeviation);
        // Comes last because it draws the bolt at once, which already needs the new age and arc.
        ActorLine::Refresh();
    }

    void OnFrame() override { _age += FrameTime::Now().Step; }

    void OnLateFrame() override {
        _points.clear();
        if (_lifetime <= 0 || _age < _lifetime) Zigzag(_start->GetPosition(), GetTransform().GetPosition());
        Show();
        UpdateWidth();
        if (_animatedMaterial.empty()) return;
        // With 0.1 seconds for each of 3 textures, an age of 0.35 gives 3, and the remainder below
        // turns that into texture 0 again.
        const auto sheetFrame = static_cast<size_t>(_age / _animatedMaterialFrameTime);
        GetLines().back()->Texture = _animatedMaterial[sheetFrame % _animatedMaterial.size()];
    }

    void UpdateWidth() const {
        if (_lifetime <= 0) return;
        // An age beyond the lifetime counts as its end.
        const float width = ValueAlong(_widthOverLifetime, std::min(_age / _lifetime, 1.0f));
        for (size_t i = 0; i < _widths.size(); ++i) {
            GetLines()[i]->StartWidth = _widths[i].first * width;
            GetLines()[i]->EndWidth = _widths[i].second * width;
        }
    }

    // Sets points at even steps and pushes the inner ones sideways. With 8 vertices there are the
    // two ends and six between them, at 1/7 to 6/7 of the way.
    void Zigzag(Vector3 start, Vector3 end) {
        const Vector3 way = end - start;
        // Too short for a direction, and the division below could be by zero. _points stays empty,
        // so no bolt is seen.
        if (way.Length() < 0.1f) return;
        // At right angles to the way and of length 1: a way of (3, 4) gives (-0.8, 0.6).
        const Vector3 aside = Vector3(-way.Y, way.X) * (1 / way.Length());
        _points.push_back(start);
        for (int i = 1; i < _numVertex - 1; ++i) {
            const float share = float(i) / float(_numVertex - 1);
            // Odd points go to one side and even ones to the other. With an eccentricity of 0.5
            // each is 0.1 to 0.5 off, so none falls back onto the middle line.
            const float jitter = Current<Chance>().Between(0.2f, 1.0f) * (i % 2 ? _eccentricity : -_eccentricity);
            // The sine is 0 at both ends and 1 halfway, so the arc bends the whole bolt without
            // moving its ends.
            _points.push_back(start + way * share +
                              aside * (jitter + _arc * std::sin(std::numbers::pi_v<float> * share)));
        }
        _points.push_back(end);
    }

    Ref<Transform> _start;
    int _numVertex = 8;
    float _eccentricity = 0.5f;
    float _maxArcDeviation = 0;
    float _lifetime = 0;                             // seconds; 0 is no limit
    std::vector<float> _widthOverLifetime;           // factors, spread evenly over that
    std::vector<Ref<Texture>> _animatedMaterial;     // of its topmost line, one after the other
    float _animatedMaterialFrameTime = 0.1f;         // seconds for each
    std::vector<std::pair<float, float>> _widths{};  // at the start and the end of each line
    float _age = 0, _arc = 0;
};

const ObjectType<LightningBolt> LightningBolt::Type{
    "LightningBolt",
    Required<&LightningBolt::_start>(),
    Field<&LightningBolt::_numVertex>(),
    Field<&LightningBolt::_eccentricity>(),
    Field<&LightningBolt::_maxArcDeviation>(),
    Field<&LightningBolt::_lifetime>(),
    Field<&LightningBolt::_widthOverLifetime>(),
    Field<&LightningBolt::_animatedMaterial>(),
    Field<&LightningBolt::_animatedMaterialFrameTime>(),
};

}  // namespace

}  // namespace Vantrell::Game
