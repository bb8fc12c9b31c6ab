// Lines that go straight to the log's sink, past the loggers: they have no category, are never dropped for their level,
// and reach no hook.
#pragma once

#include "foundation/log.h"

namespace Vantrell::Core::Log {

void WriteLine(Severity severity, std::string_view line);

}  // namespace Vantrell::Core::Log
