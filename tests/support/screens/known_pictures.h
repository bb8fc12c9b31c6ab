// The comparison of a picture with one that somebody has looked at.
//   ExpectLooksLike(screen.TakePicture(), "tests/widgets/pictures/shop.png");
// After a change that was meant, run the test with VANTRELL_NEW_PICTURES=1 and look at the file that it writes.
#pragma once

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

#include "platform/window/picture.h"

namespace Vantrell {

// Drivers smooth edges a little differently, so small differences count for nothing, and so do a few large ones.
inline void ExpectLooksLike(const Picture& picture, const std::filesystem::path& file) {
    if (std::getenv("VANTRELL_NEW_PICTURES")) std::ofstream(file, std::ios::binary) << picture.ToPng();
    std::ifstream in(file, std::ios::binary);
    ASSERT_TRUE(in) << "there is no " << file;
    const Picture known = Picture::FromPng(std::string(std::istreambuf_iterator<char>(in), {}));
    ASSERT_EQ(std::pair(picture.Width, picture.Height), std::pair(known.Width, known.Height));
    size_t different = 0;
    for (size_t i = 0; i < known.Pixels.size(); ++i) {
        different += !std::equal(known.Pixels[i].begin(), known.Pixels[i].end(), picture.Pixels[i].begin(),
                                 [](int a, int b) { return std::abs(a - b) <= 24; });
    }
    if (different <= known.Pixels.size() / 1000) return;
    const auto seen = std::filesystem::temp_directory_path() / file.filename();
    std::ofstream(seen, std::ios::binary) << picture.ToPng();
    ADD_FAILURE() << different << " pixels differ from " << file << "; see " << seen;
}

}  // namespace Vantrell
