#include "platform/objects/authored_event.h"

#include "foundation/log.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

void AuthoredCall::Run(const EventArgument& given) const {
    Referable* target = Target;
    if (!target || !Operation) return;
    try {
        Operation->call(*target, Operation->method, Argument.index() == 0 ? given : Argument);
    } catch (const std::exception& exception) {
        // The other listeners of the event still hear of it.
        Core::Log::Loggers::Engine.Error(Format("The operation {0} failed", Operation->name), exception);
    }
}

}  // namespace Vantrell
