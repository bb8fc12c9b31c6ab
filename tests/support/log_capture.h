// Keeps what is logged while it lives, instead of writing it. A line reads like "warning Game:low memory".
// A logged error fails its test (runner/main.cpp), unless the test reads it from here or has said that it expects it.
#pragma once

#include <algorithm>
#include <mutex>
#include <string>
#include <vector>

#include "foundation/log.h"
#include "foundation/plain_log.h"

namespace Vantrell {

class LogCapture : public Core::Log::LogSink {
public:
    LogCapture() : _before(Core::Log::SetLogSink(this)) {}
    ~LogCapture() override {
        Core::Log::SetLogSink(_before);
        for (const std::string& error : _unreadErrors) {
            const auto isInside = [&](const std::string& part) { return error.find(part) != error.npos; };
            if (std::ranges::none_of(_expected, isInside)) Core::Log::WriteLine(Core::Log::Severity::Error, error);
        }
    }

    void Write(Core::Log::Severity severity, std::string_view line) override {
        constexpr std::string_view names[] = {"info ", "warning ", "error "};
        std::lock_guard lock(_mutex);
        _lines.push_back(std::string(names[static_cast<int>(severity)]) + std::string(line));
        if (severity == Core::Log::Severity::Error) _unreadErrors.emplace_back(line);
    }

    std::vector<std::string> Lines() const {
        std::lock_guard lock(_mutex);
        _unreadErrors.clear();
        return _lines;
    }

    // Errors that contain one of these texts may come, or have come.
    void Allow(std::initializer_list<const char*> parts) {
        _expected.insert(_expected.end(), parts.begin(), parts.end());
    }

private:
    Core::Log::LogSink* _before;
    mutable std::mutex _mutex;
    std::vector<std::string> _lines, _expected;
    mutable std::vector<std::string> _unreadErrors;
};

}  // namespace Vantrell
