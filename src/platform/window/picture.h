// A picture in memory, as PNG files hold it.
#pragma once

#include <array>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <vector>

namespace Vantrell {

struct Picture {
    using Pixel = std::array<uint8_t, 4>;  // red, green, blue, alpha

    int Width = 0;
    int Height = 0;
    std::vector<Pixel> Pixels;  // row by row from the top

    const Pixel& At(int x, int y) const { return Pixels.at(static_cast<size_t>(y) * Width + x); }

    std::string ToPng() const;
    static Picture FromPng(std::string_view content);  // throws std::runtime_error
};

}  // namespace Vantrell
