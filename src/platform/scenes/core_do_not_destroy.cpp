// For scene files: an object with this component stays when its scene is closed.
#include "platform/objects/object_fields.h"

namespace Vantrell::Core::Utils {

class CoreDoNotDestroy final : public Component {
public:
    static const ObjectType<CoreDoNotDestroy> Type;

private:
    void OnCreate() override { GetObject()->SurviveSceneLoads(); }
};

const ObjectType<CoreDoNotDestroy> CoreDoNotDestroy::Type{"CoreDoNotDestroy"};

}  // namespace Vantrell::Core::Utils
