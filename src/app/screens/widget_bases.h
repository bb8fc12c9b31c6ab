// What the screens of this room need of widgets. The widgets themselves live in the room above and derive from these.
#pragma once

#include "platform/objects/authored_event.h"
#include "platform/objects/component.h"

namespace Vantrell::Game {

class Clickable : public Component {
public:
    AuthoredEvent<> OnPointerUpCallback;  // the click
    bool EndsGame = false;                // the back key must not click it in a hurry
};

class Skin : public Component {
public:
    virtual void SkinAllElements() = 0;
};

}  // namespace Vantrell::Game
