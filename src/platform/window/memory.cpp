#include "platform/window/memory.h"

#include <cstdlib>
#include <filesystem>
#include <unistd.h>

void Vantrell::UseLargePages(char** arguments) {
    constexpr const char* wishes = "GLIBC_TUNABLES";
    if (std::getenv(wishes)) return;
    setenv(wishes, "glibc.malloc.hugetlb=1", true);
    std::error_code failure;
    const auto program = std::filesystem::read_symlink("/proc/self/exe", failure);
    execv(program.c_str(), arguments);  // returns only if that fails, and then all goes on with small ones
}
