// While it lives, this thread's reading passes over values with a name that this program doesn't know, such as those of
// an enumeration that a newer one has added. Otherwise they are mistakes like any other.
#pragma once

namespace Vantrell {

class SkipUnknownNames {
public:
    SkipUnknownNames();
    ~SkipUnknownNames();
    SkipUnknownNames(const SkipUnknownNames&) = delete;
    SkipUnknownNames& operator=(const SkipUnknownNames&) = delete;

private:
    const bool _before;
};

}  // namespace Vantrell
