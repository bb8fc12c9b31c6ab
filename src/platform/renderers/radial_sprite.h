// Shows a share of the sprite renderer beside it, swept around its middle from any angle.
#pragma once

#include "platform/objects/component.h"

namespace Vantrell {

class RadialSprite final : public Component {
public:
    static const ObjectType<RadialSprite> Type;

    float GetFill() const { return _fill; }
    void SetFill(float fill);  // from 0 to 1

private:
    void OnEnable() override;
    void UpdateRenderer() const;

    bool _clockwise = true;
    bool _invert = false;  // it shows the rest instead
    float _fill = 1;
    int _rotation = 0;  // degrees from the top
};

}  // namespace Vantrell
