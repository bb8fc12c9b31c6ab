// fuzz --target=NAME [options of libFuzzer] [FOLDER]    begins with the target's samples, and keeps finds in FOLDER
// fuzz --target=NAME FILE...                            runs these inputs again
// Start it in the project's folder.
#include <fstream>
#include <google/protobuf/stubs/logging.h>
#include <iostream>
#include <random>

#include "foundation/log.h"
#include "fuzz/target.h"
#include "support/temporary_folder.h"

using namespace Vantrell;

extern "C" size_t LLVMFuzzerMutate(uint8_t* data, size_t size, size_t maxSize);

namespace {

Fuzz::Target target;

const std::string& WriteSamples() {
    static const TemporaryFolder folder;
    static const std::string path = folder.Path;
    int number = 0;
    for (const Fuzz::Bytes& sample : target.Samples()) {
        std::ofstream(folder.Path / ToText(++number), std::ios::binary) << Fuzz::TextOf(sample);
    }
    return path;
}

// Changing single bytes of JSON nearly always ends at its syntax.
bool ChangeANumber(std::string& json, std::minstd_rand& random) {
    constexpr std::string_view digits = "-.0123456789";
    constexpr std::string_view others[] = {"0",          "1",
                                           "-1",         "2",
                                           "17",         "256",
                                           "8192",       "65536",
                                           "-65536",     "1e300",
                                           "2147483647", "-2147483648",
                                           "0.001",      "100",
                                           "-100",       "4000000000000",
                                           "999999",     "9223372036854775807",
                                           "null",       "-9223372036854775808"};
    size_t start = json.find_first_of(digits, random() % (json.size() + 1));
    if (start == json.npos) return false;
    start = json.find_last_not_of(digits, start) + 1;
    json.replace(start, json.find_first_not_of(digits, start) - start, others[random() % std::size(others)]);
    return true;
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int* argc, char*** argv) {
    for (Core::Log::Logger* logger : Core::Log::Loggers::All()) logger->level = Core::Log::LogLevel::Off;
    google::protobuf::SetLogHandler(nullptr);

    static std::vector<char*> arguments(*argv, *argv + *argc);
    bool repeats = false;
    for (const std::string argument : std::span(arguments).subspan(1)) {
        for (const auto& [name, candidate] : Fuzz::Targets()) {
            if (argument == "--target=" + name) target = candidate;
        }
        repeats |= std::filesystem::is_regular_file(argument);
    }
    if (!target.Run) {
        for (const auto& [name, candidate] : Fuzz::Targets()) std::cerr << "--target=" << name << '\n';
        std::exit(2);
    }

    if (!repeats) arguments.push_back(const_cast<char*>(WriteSamples().c_str()));
    *argc = static_cast<int>(arguments.size());
    *argv = arguments.data();
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    target.Run({data, size});
    return 0;
}

extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t maxSize, unsigned seed) {
    std::minstd_rand random(seed);
    if (target.IsJson && random() % 4 != 0) {
        std::string json = Fuzz::TextOf({data, size});
        if (ChangeANumber(json, random) && json.size() <= maxSize)
            return json.copy(reinterpret_cast<char*>(data), maxSize);
    }
    // Half of the other changes keep the size, and so the lengths that stand in the input.
    if (size > 0 && random() % 2 == 0) {
        const size_t at = random() % size;
        data[at] ^= random() % 2 == 0 ? 1 << random() % 8 : random();
        return size;
    }
    return LLVMFuzzerMutate(data, size, maxSize);
}
