// Keeps what is logged while it lives, instead of writing it. A line reads like "warning Game:low memory".
#pragma once

#include <mutex>
#include <string>
#include <vector>

#include "foundation/log.h"

namespace Vantrell {

class LogCapture : public Core::Log::LogSink {
public:
    LogCapture() : _before(Core::Log::SetLogSink(this)) {}
    ~LogCapture() override { Core::Log::SetLogSink(_before); }

    void Write(Core::Log::Severity severity, std::string_view line) override {
        constexpr std::string_view names[] = {"info ", "warning ", "error "};
        std::lock_guard lock(_mutex);
        _lines.push_back(std::string(names[static_cast<int>(severity)]) + std::string(line));
    }

    std::vector<std::string> Lines() const {
        std::lock_guard lock(_mutex);
        return _lines;
    }

private:
    Core::Log::LogSink* _before;
    mutable std::mutex _mutex;
    std::vector<std::string> _lines;
};

}  // namespace Vantrell
