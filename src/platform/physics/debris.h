// A loose piece that falls, tumbles and bounces off scene colliders. Pieces pass through each other. It moves its
// object in each frame; if somebody else moved that, it goes on from there. Disabled, it stays where it is and loses
// its speed.
//   {"component": "Debris", "_radius": 0.3, "_bounce": 0.4}
#pragma once

#include "foundation/event.h"
#include "platform/objects/component.h"

class b2Body;

namespace Vantrell {

class Debris final : public Component {
public:
    static const ObjectType<Debris> Type;
    static constexpr float Gravity = -9.81f;  // along Y

    float GravityScale = 1;
    bool FreezesZ = true;  // else it also flies along Z, until it touches something

    // It began to touch a collider of this object. Raised after all pieces have moved.
    Event<SceneObject&> OnContact;

    Vector3 GetVelocity() const { return _velocity; }
    void SetVelocity(Vector3 velocity) { _velocity = velocity; }
    void AddImpulse(Vector3 impulse) { _velocity += impulse * (1 / _mass); }
    // Both act for the length of one fixed step. A piece turns around Z only.
    void AddForce(Vector3 force);
    void AddTorque(Vector3 torque);

private:
    friend class LooseWorld;
    void OnEnable() override;
    void OnDisable() override;
    void Check(JsonMistakes& mistakes) const;

    float _radius = 0.25f;  // with the object's scale
    Vector2 _boxSize;       // with one it is a box, and no ball
    float _mass = 1, _bounce = 0.3f, _friction = 0.6f;

    Vector3 _velocity;
    float _spin = 0;  // radians a second
    b2Body* _body = nullptr;
};

}  // namespace Vantrell
