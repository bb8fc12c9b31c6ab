// No file of this process can grow while it lives.
#pragma once

#include <csignal>
#include <sys/resource.h>

namespace Vantrell {

class FullDisk {
public:
    FullDisk() {
        getrlimit(RLIMIT_FSIZE, &_usual);
        const rlimit full{0, _usual.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &_usual);
        std::signal(SIGXFSZ, _usualHandler);
    }

private:
    rlimit _usual{};
    void (*const _usualHandler)(int) = std::signal(SIGXFSZ, SIG_IGN);
};

}  // namespace Vantrell
