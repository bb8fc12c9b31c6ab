// Strings, ropes and lightning. Each gives its points to all lines of its object and below, so that a wide dark one
// can be the outline of a narrow bright one.
#include <numbers>
#include <vector>

#include "foundation/services/chance.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/renderers/line_renderer.h"
#include "race/powerups/actor_component.h"
#include "race/runner/player.h"
#include "ui/avatars/builder/animal_mesh.h"

namespace Vantrell::Game {

namespace {

class ActorLine : public ActorComponent {
protected:
    void Refresh() override {
        if (_lines.empty()) _lines = GetObject()->GetComponentsInChildren<LineRenderer>(Inactive::Include);
        OnLateFrame();
    }

    void Show() const {
        for (LineRenderer* line : _lines) {
            line->IsInWorld = true;
            line->Points = _points;
        }
    }

    std::vector<Vector3> _points;

private:
    std::vector<LineRenderer*> _lines;
};

// From its object to the hand of the powerup's owner, while the powerup lives.
class ActorBalloonLine final : public ActorLine {
public:
    static const ObjectType<ActorBalloonLine> Type;

private:
    void OnLateFrame() override {
        _points.clear();
        const Player* owner = Player::GetPlayer(Context().Source->GetOwnerId());
        if (owner && Context().IsSourceAlive()) {
            const AnimalMesh* animal = owner->GetPlayerMesh();
            const Transform* hand = animal ? animal->Bones.PowerUps.RightHand.Get() : nullptr;
            _points.push_back(GetTransform().GetPosition());
            _points.push_back((hand ? *hand : owner->GetTransform()).GetPosition().XY());
        }
        Show();
    }
};

const ObjectType<ActorBalloonLine> ActorBalloonLine::Type{"ActorBalloonLine"};

// From another object to its own, with a new zigzag in each frame. Without eccentricity it is a beam.
class LightningBolt final : public ActorLine {
public:
    static const ObjectType<LightningBolt> Type;

private:
    void Refresh() override {
        _age = 0;
        _arc = Current<Chance>().Between(-_maxArcDeviation, _maxArcDeviation);
        ActorLine::Refresh();
    }

    void OnFrame() override { _age += FrameTime::Now().Step; }

    void OnLateFrame() override {
        _points.clear();
        if (_lifetime <= 0 || _age < _lifetime) Zigzag(_start->GetPosition(), GetTransform().GetPosition());
        Show();
    }

    void Zigzag(Vector3 start, Vector3 end) {
        const Vector3 way = end - start;
        if (way.Length() < 0.1f) return;
        const Vector3 aside = Vector3(-way.Y, way.X) * (1 / way.Length());
        _points.push_back(start);
        for (int i = 1; i < _numVertex - 1; ++i) {
            const float share = float(i) / float(_numVertex - 1);
            const float jitter = Current<Chance>().Between(0.2f, 1.0f) * (i % 2 ? _eccentricity : -_eccentricity);
            _points.push_back(start + way * share +
                              aside * (jitter + _arc * std::sin(std::numbers::pi_v<float> * share)));
        }
        _points.push_back(end);
    }

    Ref<Transform> _start;
    int _numVertex = 8;
    float _eccentricity = 0.5f;
    float _maxArcDeviation = 0;
    float _lifetime = 0;  // seconds; 0 is no limit
    float _age = 0, _arc = 0;
};

const ObjectType<LightningBolt> LightningBolt::Type{
    "LightningBolt",
    Required<&LightningBolt::_start>(),
    Field<&LightningBolt::_numVertex>(),
    Field<&LightningBolt::_eccentricity>(),
    Field<&LightningBolt::_maxArcDeviation>(),
    Field<&LightningBolt::_lifetime>(),
};

}  // namespace

}  // namespace Vantrell::Game
