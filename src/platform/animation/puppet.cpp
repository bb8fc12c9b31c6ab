/*
 * Blends the clips of a state machine into one pose and writes it to the scene. The constructor
 * finds the object of each curve, gives each channel that is moved a slot, and notes its value at
 * rest. Show starts from that rest, builds each layer with Lay and Mix, and writes the result
 * through the parts. Slots, rest and poses share one numbering, and Show needs the motions in the
 * order the constructor got them.
 */
#include "platform/animation/puppet.h"

#include <algorithm>
#include <cmath>

#include "platform/canvas/canvas_group.h"
#include "platform/canvas/graphic.h"
#include "platform/renderers/sprite_renderer.h"

namespace Vantrell {

SceneObject* FindPart(SceneObject& root, std::string_view path) {
    if (path == ".") return &root;
    const size_t slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    SceneObject* found = root.FindByName(name);
    if (!found) found = root.FindById(name);
    // There is no way back: if the first Arm has no Hand, "Arm/Hand" is null even if a second Arm
    // has one.
    return found && slash != path.npos ? FindPart(*found, path.substr(slash + 1)) : found;
}

// A part

Puppet::Part::Part(SceneObject& part)
    : object(&part),
      graphic(part.GetComponent<Graphic>()),
      sprite(part.GetComponent<SpriteRenderer>()),
      group(part.GetComponent<CanvasGroup>()) {
    const Transform& transform = part.GetTransform();
    position = transform.IsRectangle() ? transform.GetAnchoredPosition() : transform.GetLocalPosition();
    scale = transform.GetLocalScale();
    rotation = transform.GetLocalRotation();
    slots.fill(-1);
}

// Looks at neighbouring channels, so callers rely on X, Y, Z and the other groups being adjacent
// and in order in Channel.
bool Puppet::Part::Moves(Channel first, int count) const {
    const auto begin = slots.begin() + static_cast<int>(first);
    return std::any_of(begin, begin + count, [](int slot) { return slot >= 0; });
}

Color Puppet::Part::GetColor() const { return graphic ? graphic->GetColor() : sprite ? sprite->Color : Color::White; }

float Puppet::Part::Read(Channel channel) const {
    // Places are kept relative to the transform stored by the constructor, so the current
    // transform isn't read. Colors and Active have no such base and are read as they are now.
    if (IsPlace(channel)) return RestOf(channel);
    if (channel == Channel::Active) return object->IsActiveSelf();
    const Color color = GetColor();
    if (channel == Channel::Alpha) return group ? group->GetAlpha() : color.A;
    return channel == Channel::Red ? color.R : channel == Channel::Green ? color.G : color.B;
}

// Only what differs is set: a part that stands still must not look changed to those who draw it.
void Puppet::Part::Write(const Pose& pose) const {
    if (!object) return;
    const auto valueOf = [&](Channel channel) {
        const int slot = slots[static_cast<int>(channel)];
        return slot < 0 ? Read(channel) : pose[slot];
    };
    using enum Channel;
    Transform& transform = object->GetTransform();
    if (Moves(X)) {
        const Vector3 wanted = position + Vector3(valueOf(X), valueOf(Y), valueOf(Z));
        if (transform.IsRectangle()) {
            if (wanted != transform.GetAnchoredPosition()) transform.SetAnchoredPosition(wanted);
        } else if (wanted != transform.GetLocalPosition()) {
            transform.SetLocalPosition(wanted);
        }
    }
    if (Moves(TurnX)) {
        const Quaternion wanted = rotation * Quaternion::FromEuler({valueOf(TurnX), valueOf(TurnY), valueOf(TurnZ)});
        if (wanted != transform.GetLocalRotation()) transform.SetLocalRotation(wanted);
    }
    if (Moves(ScaleX)) {
        const Vector3 wanted = scale * Vector3(valueOf(ScaleX), valueOf(ScaleY), valueOf(ScaleZ));
        if (wanted != transform.GetLocalScale()) transform.SetLocalScale(wanted);
    }
    if (Moves(Red, 4)) {
        // With a group, the animated alpha goes to the group, and the graphic or sprite keeps its
        // own.
        const Color color{valueOf(Red), valueOf(Green), valueOf(Blue), group ? GetColor().A : valueOf(Alpha)};
        if (group) group->SetAlpha(valueOf(Alpha));
        if (graphic) graphic->SetColor(color);
        if (sprite) sprite->Color = color;
    }
    if (Moves(Active, 1)) object->SetActive(valueOf(Active) >= 0.5f);
}

// The whole

Puppet::Puppet(SceneObject& root, const AnimationController& controller, StateMachine::Motions motions)
    : _controller(&controller) {
    std::map<std::string_view, SceneObject*> found;
    for (const Motion* motion : motions) {
        std::vector<int>& slots = _slotsOfClips.emplace_back();
        for (const MotionCurve& curve : motion->Curves) {
            const auto [part, isNew] = found.try_emplace(curve.Part);
            // A failed search is remembered as null too, so each path is looked for once.
            if (isNew) part->second = FindPart(root, curve.Part);
            // The -1 keeps the list in step with the curves, which Lay relies on.
            slots.push_back(part->second ? Bind(*part->second, curve.Channel) : -1);
        }
    }
    for (const ControllerLayer& layer : controller.Layers) {
        // Without a mask, a layer starts with every part, otherwise with none. The names in Mask
        // then add parts and those in Excepted remove them. Excepted comes second and so wins
        // where both apply.
        std::vector<bool> isWithin(_parts.size(), layer.Mask.empty());
        for (const auto* names : {&layer.Mask, &layer.Excepted}) {
            for (const std::string& name : *names) {
                const SceneObject* top = FindPart(root, name);
                for (size_t i = 0; top && i < _parts.size(); ++i) {
                    if (_parts[i].object->IsInside(top)) isWithin[i] = names == &layer.Mask;
                }
            }
        }
        std::ranges::copy_if(_allSlots, std::back_inserter(_slotsOfLayers.emplace_back()),
                             [&](int slot) -> bool { return isWithin[_slots[slot].part]; });
    }
}

// Curves for the same channel of one object share a slot, even from different clips or paths.
// Parts are added at the end, since slots refer to them by index.
int Puppet::Bind(SceneObject& object, Channel channel) {
    auto part = std::ranges::find_if(_parts, [&](const Part& known) { return known.object == &object; });
    if (part == _parts.end()) part = _parts.emplace(part, object);
    int& slot = part->slots[static_cast<int>(channel)];
    if (slot >= 0) return slot;
    slot = static_cast<int>(_slots.size());
    _slots.push_back({static_cast<int>(part - _parts.begin()), channel});
    _allSlots.push_back(slot);
    _rest.push_back(part->Read(channel));
    return slot;
}

void Puppet::Show(const StateMachine& machine, StateMachine::Motions motions) {
    _pose = _rest;
    for (size_t i = 0; i < machine.Layers.size(); ++i) {
        const auto& [weight, states] = machine.Layers[i];
        // A lone state without clips would only lay the pose below over itself. Beside other
        // states it isn't skipped, so that the layer can fade to or from what lies below.
        if (weight <= 0 || (states.size() == 1 && states[0].State->Clips.empty())) continue;
        const bool isAdditive = _controller->Layers[i].IsAdditive;
        Lay(machine, states[0], motions, isAdditive, _ofLayer);
        for (const StateMachine::Playing& fading : std::span(states).subspan(1)) {
            Lay(machine, fading, motions, isAdditive, _ofState);
            Mix(_ofLayer, _ofState, fading.GetPresence(), _slotsOfLayers[i]);
        }
        Mix(_pose, _ofLayer, weight, _slotsOfLayers[i]);
    }
    Write(_pose);
}

// The pose of the layers below, with one state's clips laid over it.
void Puppet::Lay(const StateMachine& machine, const StateMachine::Playing& playing, StateMachine::Motions motions,
                 bool isAdditive, Pose& result) {
    result = _pose;
    float shares = 0;
    for (size_t i = 0; i < playing.State->Clips.size(); ++i) {
        const float share = machine.GetShare(*playing.State, i);
        if (share <= 0) continue;
        const int clip = playing.State->Clips[i].Clip;
        const Motion& motion = *motions[clip];
        // Time counts rounds of the clip: at 2.25, a looping clip of length 2 is read at 0.25 * 2
        // = 0.5.
        const auto time =
            static_cast<float>(playing.Time - (motion.Loops ? std::floor(playing.Time) : 0)) * motion.Length;
        Pose& pose = shares == 0 ? result : (_ofClip = _pose);
        for (size_t curve = 0; curve < motion.Curves.size(); ++curve) {
            const int slot = _slotsOfClips[clip][curve];
            if (slot < 0) continue;
            const float value = motion.Curves[curve].At(time);
            const Channel channel = _slots[slot].channel;
            // Additive clips add to the channels before ScaleX and multiply the others, so this
            // depends on the order of Channel. A scale of 1.5 over 2 gives 3.
            pose[slot] = !isAdditive ? value : channel < Channel::ScaleX ? pose[slot] + value : pose[slot] * value;
        }
        shares += share;
        // This keeps a running average. With shares 0.5, 0.25 and 0.25, the second clip is mixed
        // in by 0.25 / 0.75 and the third by 0.25 / 1, which leaves each with its own share.
        if (&pose != &result) Mix(result, pose, share / shares, _allSlots);
    }
}

// Turns take the short way, so that a somersault doesn't unwind when it fades.
void Puppet::Mix(Pose& pose, const Pose& other, float share, std::span<const int> slots) const {
    for (const int slot : slots) {
        float way = other[slot] - pose[slot];
        if (std::abs(way) > 180 && IsTurn(_slots[slot].channel)) way = std::remainder(way, 360.0f);
        // From 350 to 10 degrees the way is 20, not -340, so half a share gives 360. A full share
        // copies the target, as the sum would give 370 and not 10.
        pose[slot] = share >= 1 ? other[slot] : pose[slot] + way * share;
    }
}

void Puppet::Write(const Pose& pose) const {
    for (const Part& part : _parts) part.Write(pose);
}

}  // namespace Vantrell
