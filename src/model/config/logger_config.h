// How much each category of the log tells, such as {"Loggers": [{"Name": "NetworkUdp", "Level": 1}]}.
// A category without an entry keeps its level.
#pragma once

#include <string>
#include <vector>

#include "model/config/authored_records.h"

namespace Vantrell::Game {

class LoggerConfig : public AuthoredRecord<LoggerConfig> {
public:
    static constexpr std::string_view Path = "LoggerConfig";

    struct FakeLogger {
        std::string Name;
        Core::Log::LogLevel Level = Core::Log::LogLevel::Info;
        static constexpr auto Fields() { return FieldList(Field<&FakeLogger::Name>(), Field<&FakeLogger::Level>()); }
    };

    static void SetupLoggers() { Instance().Setup(); }  // once, when the program starts
    void Setup() const;

    static constexpr auto Fields() { return FieldList(Field("Loggers", &LoggerConfig::_loggers)); }

private:
    std::vector<FakeLogger> _loggers;
};

}  // namespace Vantrell::Game
