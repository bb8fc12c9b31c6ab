// Keeps things clear of a phone's notches and round corners, and lets backdrops reach under them again.
// Widgets/Screen and Widgets/Popup have a SafeArea around their content already.
#pragma once

#include "platform/frame/routine.h"
#include "platform/frame/world.h"
#include "platform/layout/padding.h"

namespace Vantrell::Game {

// Moves the anchors of its rectangle, whose parent fills the screen, onto the safe area.
class SafeArea final : public Component {
public:
    static const ObjectType<SafeArea> Type;
    static constexpr float OrientationPollInterval = 1;  // seconds

    enum class Axis : int { Both, Horizontal, Vertical };
    friend constexpr auto DeclaredNames(Axis) {
        using enum Axis;
        return std::array{std::pair{Both, "Both"}, std::pair{Horizontal, "Horizontal"},
                          std::pair{Vertical, "Vertical"}};
    }

    void Refresh();

private:
    void OnCreate() override;
    Routine FollowOrientation();

    Axis _axis = Axis::Both;
    ScreenArea::Turn _orientation{};
};

// Inside a SafeArea: pushes the chosen edges of its rectangle out to those of the screen. The covered margins are taken
// to be the same on opposite sides.
class NegateSafeArea : public Component {
public:
    static const ObjectType<NegateSafeArea> Type;

    bool Left = false, Right = false, Top = false, Bottom = false;

protected:
    // How far the lower left and the upper right corner have to move, in the canvas's units.
    virtual void Set(Vector2 offsetMin, Vector2 offsetMax);

private:
    void OnCreate() override;
};

// Adds those offsets, with their signs, to the padding of the group beside it instead.
class PadLayoutGroupBySafeArea final : public NegateSafeArea {
public:
    static const ObjectType<PadLayoutGroupBySafeArea> Type;

private:
    void Set(Vector2 offsetMin, Vector2 offsetMax) override;
};

// Likewise for a recycling list. A negative factor turns the sign of its edge's offset.
class PadScrollListBySafeArea final : public NegateSafeArea {
public:
    static const ObjectType<PadScrollListBySafeArea> Type;

private:
    void Set(Vector2 offsetMin, Vector2 offsetMax) override;

    Vector2 _horizontalAxis{-1, 1};  // left, right
    Vector2 _verticalAxis{1, 1};     // bottom, top
};

}  // namespace Vantrell::Game
