// A part of the engine that works at certain points of each frame: touch, tweens, layout, drawing, sound.
// A world makes one of each and hands it out: Current<World>().Get<Tweens>(). It registers itself in its source:
//   class Tweens final : public FrameSystem {
//   public:
//       static const FrameSystemType<Tweens> Type;
//       void Run(FrameStage stage) override;
//   };
//   const FrameSystemType<Tweens> Tweens::Type({FrameStage::Animate});
#pragma once

#include <cstdint>
#include <initializer_list>
#include <memory>
#include <vector>

namespace Vantrell {

// In the order in which a frame passes them. The named work of the world itself comes before the systems of a stage.
enum class FrameStage : uint8_t {
    Input,       // what other threads posted, then the events of the window
    Scenes,      // scenes that wait are closed and opened
    Start,       // OnStart of what is new
    FixedStep,   // OnFixedStep, as often as the time asks for; contacts of loose bodies
    Frame,       // OnFrame
    Routines,    // routines that wait for time, conditions or the next frame
    Animate,     // animators and tweens
    LateFrame,   // OnLateFrame
    Layout,      // rectangles find their places
    Draw,        // each camera: before, picture, after
    EndOfFrame,  // routines that wait for it
    Destroy,     // what was asked to be destroyed goes
};
inline constexpr int FrameStageCount = 12;

class FrameSystem {
public:
    virtual ~FrameSystem() = default;
    virtual void Run(FrameStage stage) = 0;
};

class AnyFrameSystemType {
public:
    using Maker = std::unique_ptr<FrameSystem> (*)();
    // Systems of one stage run by ascending order.
    AnyFrameSystemType(std::initializer_list<FrameStage> stages, int order, Maker make);
    AnyFrameSystemType(const AnyFrameSystemType&) = delete;

    static std::vector<const AnyFrameSystemType*>& GetAll();

    uint32_t Stages = 0;  // a bit for each
    int Order;
    Maker Make;
    mutable size_t Place = 0;  // among the systems of each world
};

template <class System>
class FrameSystemType final : public AnyFrameSystemType {
public:
    explicit FrameSystemType(std::initializer_list<FrameStage> stages, int order = 0)
        : AnyFrameSystemType(stages, order, [] { return std::unique_ptr<FrameSystem>(new System()); }) {}
};

}  // namespace Vantrell
