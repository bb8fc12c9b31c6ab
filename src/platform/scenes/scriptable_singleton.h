// A data asset of which the game has exactly one. Its class tells where that lies:
//   class Banners final : public ScriptableSingleton<Banners> {
//   public:
//       static const ObjectType<Banners> Type;
//       static constexpr std::string_view FilePath = "Objects/Clans/Banners";
#pragma once

#include <string_view>

#include "foundation/plain_log.h"
#include "platform/objects/asset.h"

namespace Vantrell::Core::Utils {

template <class T>
class ScriptableSingleton : public Asset {
public:
    // Null when it can't be found; it is looked for again, and the error logged again, each time.
    static T* Instance() {
        T* instance = nullptr;
        if constexpr (requires { T::FilePath; }) {
            instance = FindAsset<T>(T::FilePath);
        } else {
            Log::WriteLine(Log::Severity::Warning,
                           Format("[ScriptableSingleton] No file path found for {0}!", T::Type.GetName()));
        }
        if (!instance) {
            Log::WriteLine(Log::Severity::Error,
                           Format("[ScriptableSingleton] No instance of {0} found!", T::Type.GetName()));
        }
        return instance;
    }
};

}  // namespace Vantrell::Core::Utils
