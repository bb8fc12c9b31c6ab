#include "foundation/log.h"

#include <cstdio>
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <memory>
#include <mutex>

#include "foundation/plain_log.h"

namespace Vantrell::Core::Log {

namespace {

class StandardError : public LogSink {
public:
    void Write(Severity severity, std::string_view line) override {
        constexpr std::string_view prefixes[] = {"", "warning: ", "error: "};
        std::lock_guard lock(_mutex);
        std::fputs(prefixes[static_cast<int>(severity)].data(), stderr);
        std::fwrite(line.data(), 1, line.size(), stderr);
        std::fputc('\n', stderr);
    }

private:
    std::mutex _mutex;
};

std::atomic<LogSink*> currentSink = nullptr;

std::string NameOfFunction(void* address) {
    Dl_info info;
    if (!dladdr(address, &info) || !info.dli_sname) return {};
    int status = 0;
    std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, &status),
                                                     &std::free);
    return status == 0 ? name.get() : info.dli_sname;
}

// One line a call, the logger's caller first.
std::string CaptureStackTrace(const LogText& caller) {
    std::string trace = Format("{0} ({1}:{2})", caller.function, caller.file, caller.line);
    void* addresses[64];
    const int count = backtrace(addresses, std::size(addresses));
    bool insideLogger = true;
    for (int i = 0; i < count; ++i) {
        const std::string name = NameOfFunction(addresses[i]);
        insideLogger = insideLogger && (i == 0 || name.find("Vantrell::Core::Log::") != name.npos);
        if (!insideLogger) trace += "\n  called from " + (name.empty() ? std::string("?") : name);
    }
    return trace;
}

}  // namespace

LoggedMessage::LoggedMessage(std::string message, const LogText& caller)
    : StackTrace(CaptureStackTrace(caller)), _message(std::move(message)) {}

void WriteLine(Severity severity, std::string_view line) {
    static StandardError standardError;
    LogSink* sink = currentSink.load();
    (sink ? *sink : standardError).Write(severity, line);
}

LogSink* SetLogSink(LogSink* sink) { return currentSink.exchange(sink); }

std::string Logger::FormatOrRaw(std::string_view format, std::span<const FormatArgument> arguments) {
    try {
        return FormatWith(format, arguments);
    } catch (const FormatError&) {
        return std::string(format);
    }
}

void Logger::WriteMessage(LogLevel messageLevel, std::string message, const LogText& caller) {
    const auto severity = messageLevel == LogLevel::Error  ? Severity::Error
                          : messageLevel == LogLevel::Warn ? Severity::Warning
                                                           : Severity::Information;
    WriteLine(severity, std::string(_name) + ":" + message);
    if (severity == Severity::Warning && OnWarning.HasHandlers()) {
        OnWarning.Raise(Log::Warning(std::move(message), caller));
    } else if (severity == Severity::Error && OnException.HasHandlers()) {
        OnException.Raise(Log::Error(std::move(message), caller));
    }
}

void Logger::WriteException(std::string_view message, const std::exception& exception) {
    if (level.load(std::memory_order_relaxed) > LogLevel::Error) return;
    const std::string_view gap = message.empty() ? "" : " ";
    WriteLine(Severity::Error, Format("{0}:{1}{2}{3}", _name, message, gap, exception));
    OnException.Raise(exception);
}

}  // namespace Vantrell::Core::Log
