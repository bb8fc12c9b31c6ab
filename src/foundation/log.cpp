/*
 * Turns a logged text or exception into a line for the current sink and then, for warnings and
 * errors, hands an exception object to the hooks. A logged text becomes a Warning or Error that
 * stores bare return addresses, which get their names only when StackTrace is called. All loggers
 * share the sink pointer, which is swapped atomically.
 */
#include "foundation/log.h"

#include <algorithm>
#include <cstdio>
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <memory>
#include <mutex>
#include <sstream>
#include <system_error>

#include "foundation/plain_log.h"

namespace Vantrell::Core::Log {

namespace {

class StandardError : public LogSink {
public:
    void Write(Severity severity, std::string_view line) override {
        constexpr std::string_view prefixes[] = {"", "warning: ", "error: "};
        // Three calls make up one line; the lock keeps other threads' lines from coming between
        // them.
        std::lock_guard lock(_mutex);
        std::fputs(prefixes[static_cast<int>(severity)].data(), stderr);
        std::fwrite(line.data(), 1, line.size(), stderr);
        std::fputc('\n', stderr);
    }

private:
    std::mutex _mutex;
};

std::atomic<LogSink*> currentSink = nullptr;

// Local functions have no name at run time: theirs is the place in their program, which addr2line understands.
std::string NameOfFunction(void* address) {
    Dl_info info;
    if (!dladdr(address, &info)) return "?";
    if (!info.dli_sname) {
        const std::string_view program = info.dli_fname;
        const auto offset = static_cast<const char*>(address) - static_cast<const char*>(info.dli_fbase);
        std::ostringstream place;
        // An address 0x12ab past the load base of /opt/game/server gives "server+0x12ab". A path
        // without a slash stays whole, as npos + 1 is 0.
        place << program.substr(program.rfind('/') + 1) << "+0x" << std::hex << offset;
        return place.str();
    }
    int status = 0;
    std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, &status),
                                                     &std::free);
    // A name that can't be demangled stays as it is.
    return status == 0 ? name.get() : info.dli_sname;
}

std::vector<void*> GetCalls() {
    void* addresses[64];
    return std::vector<void*>(addresses, addresses + backtrace(addresses, std::size(addresses)));
}

bool IsBeingHandled(const std::exception& problem, const std::exception_ptr& handled) {
    if (!handled) return false;
    try {
        std::rethrow_exception(handled);
    } catch (const std::exception& same) {
        // Only the same address proves that the handled exception is this very object and not
        // another with an equal text.
        return &same == &problem;
    } catch (...) {
        return false;
    }
}

}  // namespace

LoggedMessage::LoggedMessage(std::string message, const LogText& caller)
    : _message(std::move(message)),
      _function(caller.function),
      _file(caller.file),
      _line(caller.line),
      _calls(GetCalls()) {}

// One line a call, the logger's caller first.
std::string LoggedMessage::StackTrace() const {
    std::vector<std::string> names;
    std::transform(_calls.begin(), _calls.end(), std::back_inserter(names), NameOfFunction);
    const auto isOutside = [](const std::string& name) { return name.find("Vantrell::Core::Log::") == name.npos; };
    // GetCalls is skipped by position: a local function may be told as a place, which lacks the
    // namespace and would end the search at once.
    auto name = std::find_if(names.begin() + !names.empty(), names.end(), isOutside);  // the first is GetCalls
    // The caller already stands in the first line of the trace, so its own frame isn't repeated.
    if (name != names.end() && name->find(_function) != name->npos) ++name;

    std::string trace = Format("{0} ({1}:{2})", _function, _file, _line);
    for (; name != names.end(); ++name) trace += "\n  called from " + *name;
    return trace;
}

std::exception_ptr KeepProblem(const std::exception& problem) {
    const std::exception_ptr handled = std::current_exception();
    // The handled exception keeps its full type. The copies below have just the type named in
    // their cast, so a class derived from system_error is kept as a plain system_error.
    if (IsBeingHandled(problem, handled)) return handled;
    if (const auto* warning = dynamic_cast<const Warning*>(&problem)) return std::make_exception_ptr(*warning);
    if (const auto* error = dynamic_cast<const Error*>(&problem)) return std::make_exception_ptr(*error);
    if (const auto* code = dynamic_cast<const std::system_error*>(&problem)) return std::make_exception_ptr(*code);
    return std::make_exception_ptr(Error(problem.what(), ""));
}

void WriteLine(Severity severity, std::string_view line) {
    static StandardError standardError;
    LogSink* sink = currentSink.load();
    (sink ? *sink : standardError).Write(severity, line);
}

// The sink isn't owned. Another thread may still be writing to the one returned, so that must
// outlive such calls.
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
    // Making the Warning walks the stack, so it is done only when someone listens.
    if (severity == Severity::Warning && OnWarning.HasHandlers()) {
        OnWarning.Raise(Log::Warning(std::move(message), caller));
    } else if (severity == Severity::Error && OnException.HasHandlers()) {
        OnException.Raise(Log::Error(std::move(message), caller));
    }
}

void Logger::WriteException(std::string_view message, const std::exception& exception) {
    // Only Off lies above Error, so that level alone silences exceptions, and the hook with them.
    if (level.load(std::memory_order_relaxed) > LogLevel::Error) return;
    const std::string_view gap = message.empty() ? "" : " ";
    WriteLine(Severity::Error, Format("{0}:{1}{2}{3}", _name, message, gap, exception));
    OnException.Raise(exception);
}

}  // namespace Vantrell::Core::Log
