/*
 * Enters each frame system type in one shared list as it is constructed, with its stages as bits:
 * Draw, the tenth, is 1 << 9.
 */
#include "platform/frame/frame_system.h"

#include "platform/frame/world.h"

namespace Vantrell {

AnyFrameSystemType::AnyFrameSystemType(std::initializer_list<FrameStage> stages, int order, Maker make)
    : Order(order), Make(make) {
    for (const FrameStage stage : stages) Stages |= 1u << static_cast<int>(stage);
    GetAll().push_back(this);
}

std::vector<const AnyFrameSystemType*>& AnyFrameSystemType::GetAll() {
    // Made on first use, so types may register during static initialization, whichever source file
    // comes first.
    static std::vector<const AnyFrameSystemType*> types;
    return types;
}

}  // namespace Vantrell
