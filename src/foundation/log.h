// Category loggers. Every message goes through one of the twenty Loggers; it carries the category's name, and a level
// below the logger's own is dropped before any text is built. Any thread may log.
// Warnings and errors also reach the hooks Logger::OnWarning and Logger::OnException, with the caller's stack trace.
#pragma once

#include <array>
#include <atomic>
#include <concepts>
#include <exception>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/event.h"
#include "foundation/format.h"

namespace Vantrell::Core::Log {

enum class LogLevel : int { Trace, Debug, Info, Warn, Error, Off };

// A message or a format, with the place that logs it.
struct LogText {
    template <std::convertible_to<std::string_view> Text>
    LogText(const Text& text, const char* function = __builtin_FUNCTION(), const char* file = __builtin_FILE(),
            int line = __builtin_LINE())
        : text(text), function(function), file(file), line(line) {}

    std::string_view text;
    const char* function;
    const char* file;
    int line;
};

// What a hook receives for a logged text. Never thrown.
class LoggedMessage : public std::exception {
public:
    explicit LoggedMessage(std::string message, const LogText& caller);
    const char* what() const noexcept override { return _message.c_str(); }

    // Begins at the code that called the logger. The functions get their names here, which takes milliseconds.
    std::string StackTrace() const;

private:
    std::string _message;
    const char* _function;
    const char* _file;
    int _line;
    std::vector<void*> _calls;  // the addresses that return to the callers, the innermost first
};
class Warning : public LoggedMessage {
    using LoggedMessage::LoggedMessage;
};
class Error : public LoggedMessage {
    using LoggedMessage::LoggedMessage;
};

// What a hook received, with its type, for after the call. Of those that were made only to be logged, a text and an
// error code keep theirs; another one becomes an Error.
std::exception_ptr KeepProblem(const std::exception& problem);

// Where the written lines go. Called from any thread.
enum class Severity { Information, Warning, Error };
class LogSink {
public:
    virtual ~LogSink() = default;
    virtual void Write(Severity severity, std::string_view line) = 0;
};
// Null stands for standard error, where the lines go at first. Returns the sink before.
LogSink* SetLogSink(LogSink* sink);

class Logger {
public:
    // The name must outlive the logger; it is usually a literal.
    constexpr explicit Logger(std::string_view name, LogLevel level = LogLevel::Info) : level(level), _name(name) {}

    std::string_view GetName() const { return _name; }
    std::string ToString() const { return std::string(_name); }

    // A message alone is written unchanged; with values it is a format (see format.h).
    template <class... Args>
    void Trace(const LogText& text, const Args&... args) {
        Write(LogLevel::Trace, text, args...);
    }
    template <class... Args>
    void Debug(const LogText& text, const Args&... args) {
        Write(LogLevel::Debug, text, args...);
    }
    template <class... Args>
    void Info(const LogText& text, const Args&... args) {
        Write(LogLevel::Info, text, args...);
    }
    template <class... Args>
    void Warn(const LogText& text, const Args&... args) {
        Write(LogLevel::Warn, text, args...);
    }
    template <class... Args>
    void Error(const LogText& text, const Args&... args) {
        Write(LogLevel::Error, text, args...);
    }

    // The hook receives the exception itself.
    template <std::derived_from<std::exception> Exception>
    void Error(const LogText& message, const Exception& exception) {
        WriteException(message.text, exception);
    }
    void Error(const std::exception& exception) { WriteException({}, exception); }

    std::atomic<LogLevel> level;  // lowest level that is written

    static inline Event<const std::exception&> OnWarning;
    static inline Event<const std::exception&> OnException;

private:
    template <class... Args>
    void Write(LogLevel messageLevel, const LogText& text, const Args&... args) {
        if (level.load(std::memory_order_relaxed) > messageLevel) return;
        if constexpr (sizeof...(args) == 0) {
            WriteMessage(messageLevel, std::string(text.text), text);
        } else {
            const FormatArgument arguments[] = {FormatArgument(args)...};
            WriteMessage(messageLevel, FormatOrRaw(text.text, arguments), text);
        }
    }

    // Logging never fails: a format that can't be filled is written as it stands.
    static std::string FormatOrRaw(std::string_view format, std::span<const FormatArgument> arguments);
    void WriteMessage(LogLevel messageLevel, std::string message, const LogText& caller);
    void WriteException(std::string_view message, const std::exception& exception);

    std::string_view _name;
};

struct Loggers {
    static inline constinit Logger System{"System"};
    static inline constinit Logger NetworkSocial{"NetworkSocial"};
    static inline constinit Logger NetworkGame{"NetworkGame"};
    static inline constinit Logger NetworkParty{"NetworkParty"};
    static inline constinit Logger NetworkUdp{"NetworkUdp"};
    static inline constinit Logger Engine{"Engine"};
    static inline constinit Logger Game{"Game"};
    static inline constinit Logger Player{"Player"};
    static inline constinit Logger Party{"Party"};
    static inline constinit Logger Config{"Config"};
    static inline constinit Logger Notification{"Notification"};
    static inline constinit Logger Scene{"Scene"};
    static inline constinit Logger GameServices{"GameServices"};
    static inline constinit Logger Animation{"Animation"};
    static inline constinit Logger Sound{"Sound"};
    static inline constinit Logger Clan{"Clan"};
    static inline constinit Logger Ads{"Ads"};
    static inline constinit Logger Analytics{"Analytics"};
    static inline constinit Logger Settings{"Settings"};
    static inline constinit Logger Shop{"Shop"};

    static constexpr std::array<Logger*, 20> All() {
        return {&System, &NetworkSocial, &NetworkGame, &NetworkParty, &NetworkUdp, &Engine,       &Game,
                &Player, &Party,         &Config,      &Notification, &Scene,      &GameServices, &Animation,
                &Sound,  &Clan,          &Ads,         &Analytics,    &Settings,   &Shop};
    }
};

}  // namespace Vantrell::Core::Log
