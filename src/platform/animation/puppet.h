// The objects that a controller's clips move, and how they stood at rest. A pose is one number for each channel that
// any clip has a curve for; what no clip moves is never written.
#pragma once

#include "platform/animation/state_machine.h"
#include "platform/objects/scene_object.h"

namespace Vantrell {

class CanvasGroup;
class Graphic;
class SpriteRenderer;

// "Arm/Hand" is the first Hand inside of the first Arm, by name or else by id, and "." the root. Null when there is
// none.
SceneObject* FindPart(SceneObject& root, std::string_view path);

class Puppet {
public:
    // As the parts stand now, they are at rest.
    Puppet(SceneObject& root, const AnimationController& controller, StateMachine::Motions motions);

    void Show(const StateMachine& machine, StateMachine::Motions motions);
    void ShowRest() { Write(_rest); }

private:
    using Pose = std::vector<float>;
    struct Part {
        Ref<SceneObject> object;
        Vector3 position, scale;
        Quaternion rotation;
        Ref<Graphic> graphic;
        Ref<SpriteRenderer> sprite;
        Ref<CanvasGroup> group;
        std::array<int, ChannelCount> slots;  // in a pose; -1 is none

        explicit Part(SceneObject& object);
        bool Moves(Channel first, int count = 3) const;
        Color GetColor() const;
        float Read(Channel channel) const;
        void Write(const Pose& pose) const;
    };
    struct Slot {
        int part;
        Channel channel;
    };

    int Bind(SceneObject& object, Channel channel);
    void Lay(const StateMachine& machine, const StateMachine::Playing& playing, StateMachine::Motions motions,
             bool isAdditive, Pose& result);
    void Mix(Pose& pose, const Pose& other, float share, std::span<const int> slots) const;
    void Write(const Pose& pose) const;

    const AnimationController* _controller;
    std::vector<Part> _parts;
    std::vector<Slot> _slots;
    std::vector<int> _allSlots;
    std::vector<std::vector<int>> _slotsOfClips;   // for each curve; -1 where the part is missing
    std::vector<std::vector<int>> _slotsOfLayers;  // those within its mask
    Pose _rest, _pose, _ofLayer, _ofState, _ofClip;
};

}  // namespace Vantrell
