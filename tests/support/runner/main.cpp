// The main function of all test programs. An error that is logged fails the test in which it happens.
#include <gmock/gmock.h>
#include <iostream>

#include "foundation/log.h"

namespace {

using Vantrell::Core::Log::Severity;

class FailOnError : public Vantrell::Core::Log::LogSink {
    void Write(Severity severity, std::string_view line) override {
        if (severity == Severity::Error) {
            ADD_FAILURE() << "An error was logged that the test doesn't expect (see support/log_capture.h):\n" << line;
        } else {
            std::cerr << (severity == Severity::Warning ? "warning: " : "") + std::string(line) + '\n';
        }
    }
};

}  // namespace

int main(int count, char** arguments) {
    testing::InitGoogleMock(&count, arguments);
    FailOnError sink;
    Vantrell::Core::Log::SetLogSink(&sink);
    const int result = RUN_ALL_TESTS();
    Vantrell::Core::Log::SetLogSink(nullptr);
    return result;
}
