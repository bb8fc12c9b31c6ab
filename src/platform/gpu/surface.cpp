#include "platform/gpu/surface.h"

#include <algorithm>

#include "platform/window/picture.h"

namespace Vantrell {

Texels Texels::FromPicture(const Picture& picture) {
    Texels texels{picture.Width, picture.Height};
    for (int y = picture.Height - 1; y >= 0; --y) {
        for (int x = 0; x < picture.Width; ++x) {
            Rgba color = picture.At(x, y);
            for (int i = 0; i < 3; ++i) color[i] = static_cast<uint8_t>((color[i] * color[3] + 127) / 255);
            texels.Colors.push_back(color);
        }
    }
    return texels;
}

Picture Texels::ToPicture() const {
    Picture picture{Width, Height, {}};
    for (int y = Height - 1; y >= 0; --y) {
        for (int x = 0; x < Width; ++x) {
            Rgba color = Colors[static_cast<size_t>(y) * Width + x];
            for (int i = 0; i < 3 && color[3] > 0; ++i) {
                color[i] = static_cast<uint8_t>(std::min((color[i] * 255 + color[3] / 2) / color[3], 255));
            }
            picture.Pixels.push_back(color);
        }
    }
    return picture;
}

}  // namespace Vantrell
