// Fades an object with all that is below it, and shuts it off from the player. Groups within groups multiply.
#pragma once

#include "platform/objects/component.h"

namespace Vantrell {

class CanvasGroup final : public Component {
public:
    static const ObjectType<CanvasGroup> Type;

    float GetAlpha() const { return _alpha > 0 ? (_alpha < 1 ? _alpha : 1) : 0; }
    void SetAlpha(float alpha) { _alpha = alpha; }

    // If not, touches pass through to what lies behind. The alpha has no say in this.
    bool TakesTouches() const { return _takesTouches; }
    void SetTakesTouches(bool takesTouches) { _takesTouches = takesTouches; }

    // If not, controls still catch touches but don't answer them.
    bool IsInteractable() const { return _isInteractable; }
    void SetInteractable(bool isInteractable) { _isInteractable = isInteractable; }

    bool IgnoresParentGroups() const { return _ignoresParentGroups; }
    void SetIgnoresParentGroups(bool ignores) { _ignoresParentGroups = ignores; }

private:
    void OnEnable() override;
    void OnDisable() override;

    float _alpha = 1;
    bool _takesTouches = true;
    bool _isInteractable = true;
    bool _ignoresParentGroups = false;
};

// What the groups on and above an object make of it.
float GetGroupAlpha(const SceneObject& object);
bool IsInteractableInGroups(const SceneObject& object);

}  // namespace Vantrell
