#include "simulation/states/common_states.h"

#include <algorithm>

namespace Vantrell::Qelm {

namespace {

void CutToShortest(std::initializer_list<IntList*> lists) {
    const size_t size = std::min(lists, [](IntList* a, IntList* b) { return a->size() < b->size(); })->size();
    for (IntList* list : lists) list->resize(size);
}

}  // namespace

uint32_t BodyState::HashMotion() const {
    uint32_t hash = 23;
    for (const Fixed value : {Position.X, Position.Y, Velocity.X, Velocity.Y}) {
        hash = hash * 31 + static_cast<uint32_t>(value.raw ^ value.raw >> 32);
    }
    return hash;
}

bool StatusEffectState::Add(int id, int currentFrame, int delay, int duration) {
    Ids.push_back(id);
    CreationFrames.push_back(currentFrame);
    ExpiryFrames.push_back(CapFrame(currentFrame + delay + duration, currentFrame));
    return true;
}

bool StatusEffectState::HasStatusEffect(int id) const { return std::ranges::find(Ids, id) != Ids.end(); }

bool StatusEffectState::TryGetStatusEffectIndex(int id, int& index) const {
    index = static_cast<int>(Ids.rend() - std::find(Ids.rbegin(), Ids.rend(), id)) - 1;
    return index >= 0;
}

bool StatusEffectState::Remove(int id) {
    int index;
    if (!TryGetStatusEffectIndex(id, index)) return false;
    RemoveAt(index);
    return true;
}

void StatusEffectState::RemoveAt(int index) {
    for (IntList* list : {&Ids, &CreationFrames, &ExpiryFrames}) list->erase(list->begin() + index);
}

int StatusEffectState::RemoveAll(int id) {
    int count = 0;
    while (Remove(id)) ++count;
    return count;
}

void StatusEffectState::Clear() {
    for (IntList* list : {&Ids, &CreationFrames, &ExpiryFrames}) list->clear();
}

void StatusEffectState::DropIncomplete() { CutToShortest({&Ids, &CreationFrames, &ExpiryFrames}); }

void TargetState::DropIncomplete() { CutToShortest({&IgnoreIds, &IgnoreFrames}); }

void TargetState::IgnoreTarget(int targetId, int currentFrame, int cooldownFrames) {
    IgnoreIds.push_back(targetId);
    IgnoreFrames.push_back(CapFrame(currentFrame + cooldownFrames, currentFrame));
}

void TargetState::UnignoreTarget(int targetIndex) {
    for (IntList* list : {&IgnoreIds, &IgnoreFrames}) list->erase(list->begin() + targetIndex);
}

}  // namespace Vantrell::Qelm
