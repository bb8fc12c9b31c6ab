// The catalogue objects that are in use. Each built rig counts as one user of those that it was made of, and what has
// no user is unloaded. The cache holds copies, so unloading leaves the assets themselves alone.
#pragma once

#include <memory>
#include <string>

#include "platform/objects/asset.h"

namespace Vantrell::Game {

class ResourceAllocationTracker {
public:
    enum class CleanUpMode : uint8_t { Automatic, Manual };  // Automatic unloads with every unregistration
    struct ReferenceTracker {
        std::unique_ptr<Vantrell::Asset> Asset;
        int ReferenceCount = 0;  // below 0 after a rig that went before it started
    };

    static CleanUpMode& ResourceCleanUpMode();

    template <class T>
    static ReferenceTracker& GetResourceTracker(int id) {
        return GetTracker(T::Type, id);
    }
    template <class T>
    static T* GetOrLoadAsset(int id, const std::string& resourcePath) {
        return static_cast<T*>(GetOrLoad(T::Type, id, resourcePath));
    }

    // Both tell the new count.
    template <class T>
    static int Register(int id, bool condition = true) {
        return Count(T::Type, id, condition ? 1 : 0);
    }
    template <class T>
    static int Unregister(int id, bool condition = true) {
        return Count(T::Type, id, condition ? -1 : 0);
    }
    static int Count(const AnyObjectType& type, int id, int change);

    // Tells how many. They go at the end of the frame.
    static int UnloadUnusedAssets(const AnyObjectType* onlyOfType = nullptr);
    static void Reset();

private:
    static ReferenceTracker& GetTracker(const AnyObjectType& type, int id);
    static Asset* GetOrLoad(const AnyObjectType& type, int id, const std::string& resourcePath);
};

}  // namespace Vantrell::Game
