// Pictures side by side, each with its name, to judge them among their neighbours.
#pragma once

#include <span>
#include <string>

#include "platform/window/picture.h"

namespace Vantrell {

struct NamedPicture {
    std::string Name;
    Vantrell::Picture Picture;
};

constexpr size_t PicturesOnASheet = 12;

// Of one to twelve pictures of one size. It draws in a world of its own, so no other may exist.
Picture MakeContactSheet(std::span<const NamedPicture> pictures);

}  // namespace Vantrell
