// How far something that is shaken stands from its place at a time: smooth noise, times the strength of the shake.
#pragma once

#include "platform/objects/component.h"

namespace Vantrell::Game {

class ShakeOffset2D final : public Component {
public:
    static const ObjectType<ShakeOffset2D> Type;

    void Init(float maxAngle, float maxHorizontal, float maxVertical, float frequency);
    void SetShake(float shake) { _shake = shake; }  // from 0 to 1

    float GetAngleOffset(double seconds) const { return _maxAngle * Sample(0, seconds); }  // degrees
    float GetHorizontalOffset(double seconds) const { return _maxHorizontal * Sample(1, seconds); }
    float GetVerticalOffset(double seconds) const { return _maxVertical * Sample(2, seconds); }

private:
    float Sample(int row, double seconds) const;

    float _frequency = 12;
    float _maxAngle = 0, _maxHorizontal = 0, _maxVertical = 0;
    float _shake = 0;
};

}  // namespace Vantrell::Game
