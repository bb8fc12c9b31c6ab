/*
 * Turns pictures into PNG bytes and back through libpng's simplified interface, with four bytes a
 * pixel both ways, and throws libpng's own message when a step fails.
 */
#include "platform/window/picture.h"

#include <png.h>
#include <stdexcept>

namespace Vantrell {

namespace {

png_image Describe(int width, int height) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.format = PNG_FORMAT_RGBA;
    image.width = static_cast<png_uint_32>(width);
    image.height = static_cast<png_uint_32>(height);
    return image;
}

void Expect(bool isFine, const png_image& image) {
    if (!isFine) throw std::runtime_error(image.message);
}

}  // namespace

std::string Picture::ToPng() const {
    png_image image = Describe(Width, Height);
    png_alloc_size_t size = 0;
    // Without a buffer this call only sets size to the bytes needed; the second one writes into a
    // string of that length.
    Expect(png_image_write_to_memory(&image, nullptr, &size, 0, Pixels.data(), 0, nullptr), image);
    std::string content(size, '\0');
    Expect(png_image_write_to_memory(&image, content.data(), &size, 0, Pixels.data(), 0, nullptr), image);
    content.resize(size);
    return content;
}

Picture Picture::FromPng(std::string_view content) {
    png_image image = Describe(0, 0);
    Expect(png_image_begin_read_from_memory(&image, content.data(), content.size()), image);
    // Reading the header put the file's own format here. Asking for RGBA again makes libpng
    // convert, so that each pixel fills one Pixel.
    image.format = PNG_FORMAT_RGBA;
    constexpr png_uint_32 largest = 16384;  // a broken file may claim any size
    if (image.width > largest || image.height > largest) {
        // This way out never reaches png_image_finish_read, which would release libpng's state.
        png_image_free(&image);
        throw std::runtime_error("the picture is too large");
    }
    Picture result{static_cast<int>(image.width), static_cast<int>(image.height), {}};
    result.Pixels.resize(size_t{image.width} * image.height);
    Expect(png_image_finish_read(&image, nullptr, result.Pixels.data(), 0, nullptr), image);
    return result;
}

}  // namespace Vantrell
