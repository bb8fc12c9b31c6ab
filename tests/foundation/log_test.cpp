/*
 * Checks the path of a message through a logger: the level decides first, then the line is
 * written, and warnings and errors also go to the hooks as exceptions. `LogCapture` collects the
 * lines, `Hooked` what the hooks receive. Further tests cover stack traces, keeping an exception
 * beyond its hook, and the shared loggers. Hooks are static and common to the loggers, so a test
 * subscribes for its own duration.
 */
#include "foundation/log.h"

#include <gmock/gmock.h>

#include "support/log_capture.h"

// Not the logger's own, and known by their names at run time.
namespace Vantrell::Game {
// Inlined, the function would have no frame of its own, and the trace expected below would lack
// its line.
[[gnu::noinline]] void RunOutOfMemory() { Core::Log::Loggers::Game.Warn("{0} MB are left", 3); }
[[gnu::noinline]] void OpenScreen() {
    RunOutOfMemory();
    asm volatile("");  // or the call would become a jump, and leave no trace
}
}  // namespace Vantrell::Game

namespace Vantrell::Core::Log {

namespace {

using testing::ElementsAre;
using testing::MatchesRegex;

struct Hooked {
    std::vector<std::string> heard;
    const std::exception* last = nullptr;
    std::string trace;
    // Both subscriptions are declared after the fields that `Hear` writes, so they are destroyed
    // before them.
    Subscription warnings = Logger::OnWarning.Subscribe<&Hooked::Hear>(this);
    Subscription errors = Logger::OnException.Subscribe<&Hooked::Hear>(this);

    void Hear(const std::exception& exception) {
        heard.push_back(exception.what());
        // Good for comparing addresses only; the exception may be gone once the hook returns.
        last = &exception;
        // Exceptions handed in by callers are no `LoggedMessage` and leave the trace as it was.
        if (auto* message = dynamic_cast<const LoggedMessage*>(&exception)) trace = message->StackTrace();
    }
};

TEST(Logger, DropsWhatIsBelowItsLevel) {
    LogCapture log;
    Hooked hooks;
    Logger logger("Game", LogLevel::Warn);
    logger.Info("nothing");
    logger.Warn("low memory");
    logger.level = LogLevel::Off;
    // `Off` silences even errors, for the hooks as well as for the lines.
    logger.Error(std::runtime_error("nothing"));
    EXPECT_THAT(log.Lines(), ElementsAre("warning Game:low memory"));
    EXPECT_THAT(hooks.heard, ElementsAre("low memory"));
}

TEST(Logger, WritesTextsAsTheyAreAndFillsFormats) {
    LogCapture log;
    Hooked hooks;
    Loggers::Config.Warn("x={0}", 5);
    // Without arguments the text isn't treated as a format, so lone braces do no harm. A format
    // that lacks an argument, as in the next line, is written unfilled instead of throwing.
    Loggers::Config.Error("a lone { and {x}");
    Loggers::Config.Info("{0} of {1}", 1);
    Loggers::Config.Info("Changing level for {0}", Loggers::Shop);
    Loggers::Config.Info("");
    EXPECT_THAT(log.Lines(),
                ElementsAre("warning Config:x=5", "error Config:a lone { and {x}", "info Config:{0} of {1}",
                            "info Config:Changing level for Shop", "info Config:"));
    // Info lines don't reach the hooks.
    EXPECT_THAT(hooks.heard, ElementsAre("x=5", "a lone { and {x}"));
}

TEST(Logger, HandsOnTheExceptionItself) {
    LogCapture log;
    Hooked hooks;
    const std::runtime_error problem("no route");
    Loggers::NetworkSocial.Error("sending", problem);
    // The hook must get the very object and not a copy, so its type and data survive. "sending"
    // goes into the line alone.
    EXPECT_EQ(hooks.last, &problem);
    Loggers::NetworkSocial.Error(problem);
    EXPECT_THAT(log.Lines(), ElementsAre("error NetworkSocial:sending no route", "error NetworkSocial:no route"));
}

TEST(Logger, TracesItsCallerAndWhoCalledThat) {
    LogCapture log;
    Hooked hooks;
    Game::OpenScreen();
    // The first line must already be the caller, without frames of the logger itself. After
    // `OpenScreen` at least two more callers must follow.
    EXPECT_THAT(hooks.trace, MatchesRegex("RunOutOfMemory \\(.*tests/foundation/log_test.cpp:[0-9]+\\)\n"
                                          "  called from Vantrell::Game::OpenScreen\\(\\)\n"
                                          "(  called from .+\n)+  called from .+"));
}

TEST(Logger, KeepsWhatAHookReceivedWithItsType) {
    LogCapture log;
    log.Allow({"Failed:"});
    std::vector<std::exception_ptr> kept;
    // A hook gets a mere reference, so whoever wants the problem later needs an owning copy that
    // has kept its dynamic type.
    const auto keep = [&](const std::exception& problem) { kept.push_back(KeepProblem(problem)); };
    const Subscription warnings = Logger::OnWarning.Subscribe(keep);
    const Subscription errors = Logger::OnException.Subscribe(keep);
    Loggers::Game.Warn("slow");
    // This exception was never thrown, unlike the one below, which is in flight while the hook
    // runs. Both must come back with their own type.
    Loggers::Game.Error("Failed:", std::system_error(std::make_error_code(std::errc::timed_out)));
    try {
        throw std::out_of_range("thrown");
    } catch (const std::exception& problem) {
        Loggers::Game.Error("Failed:", problem);
    }
    // Stops the test here if one is missing, as the indexes below would be out of range.
    ASSERT_EQ(kept.size(), 3u);
    try {
        std::rethrow_exception(kept[0]);
    } catch (const Warning& warning) {
        EXPECT_STREQ(warning.what(), "slow");
        // `TestBody` is the method that GoogleTest's `TEST` macro makes of this block.
        EXPECT_THAT(warning.StackTrace(), MatchesRegex("TestBody \\(.*tests/foundation/log_test.cpp:.*"));
    }
    EXPECT_THROW(std::rethrow_exception(kept[1]), std::system_error);
    EXPECT_THROW(std::rethrow_exception(kept[2]), std::out_of_range);
}

TEST(Loggers, StartAtInfoUnderTheirNames) {
    // The count changes whenever a logger is added or removed. The levels are shared and writable,
    // so a test that alters one must restore it.
    EXPECT_EQ(Loggers::All().size(), 20u);
    for (const Logger* logger : Loggers::All()) EXPECT_EQ(logger->level, LogLevel::Info) << logger->GetName();
}

}  // namespace

}  // namespace Vantrell::Core::Log
