// What lets a template open, close and place a bubble without code.
#pragma once

#include <string>
#include <vector>

#include "platform/canvas/canvas.h"
#include "platform/text/term_name.h"
#include "widgets/popups/popup_bubble.h"

namespace Vantrell::Game {

// Bind a button's click to OnClick.
class ShowPopupBubbleOnClick final : public Component {
public:
    static const ObjectType<ShowPopupBubbleOnClick> Type;
    void OnClick();

private:
    Ref<SceneObject> _customBubbleTemplate;
    Ref<Sprite> _icon;
    Ref<SceneObject> _target;  // none: its own object
    float _duration = 0;       // 0: the template's
    TermName _titleTerm, _descriptionTerm;
};

// Beside a bubble: a click on any button in it hides it.
class HideBubbleOnChildButtonPressed final : public Component {
public:
    static const ObjectType<HideBubbleOnChildButtonPressed> Type;

private:
    void OnStart() override;

    std::vector<Subscription> _clicks;
};

// Beside a bubble: keeps it in sight. It lies over the rest of its screen and points at the upper edge of its target,
// or at the lower one where it prefers that or has no room above. Its panel slides sideways to stay in the safe area.
class BubblePlacement final : public Component {
public:
    static const ObjectType<BubblePlacement> Type;

private:
    void OnLateFrame() override;
    void LiftAboveScreen();
    void Place(const SceneObject* target);

    Ref<Canvas> _canvas;
    Ref<Transform> _body;          // its origin is the tip of the tail
    Ref<Transform> _panel, _tail;  // children of the body
    float _gap = 0;                // between the tip and the panel
    float _margin = 0;             // to the edges of the screen
    bool _prefersBelow = false;
};

}  // namespace Vantrell::Game
