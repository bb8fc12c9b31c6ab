#include "model/config/logger_config.h"

namespace Vantrell::Game {

using Core::Log::Logger;
using Core::Log::Loggers;

void LoggerConfig::Setup() const {
    for (const FakeLogger& entry : _loggers) {
        for (Logger* logger : Loggers::All()) {
            if (logger->GetName() != entry.Name || logger->level == entry.Level) continue;
            Loggers::System.Info("Changing level for {0}", *logger);
            logger->level = entry.Level;
        }
    }
}

}  // namespace Vantrell::Game
