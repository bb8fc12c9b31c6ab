// What one pass over the server's messages found out. The driver resets it before each pass.
#pragma once

#include <algorithm>
#include <map>
#include <memory_resource>
#include <set>
#include <vector>

namespace Vantrell::Qelm {

class Entity;
class PlayerEntity;

class StateSyncResult {
    std::pmr::unsynchronized_pool_resource _memory;  // a pass takes what the last one left

public:
    void Reset();
    void AddEntityOutOfSync(Entity& entity) { AddOnce(_entitiesOutOfSync, &entity); }
    void AddEntityUpdated(Entity& entity) { AddOnce(_entitiesUpdated, &entity); }
    const std::vector<Entity*>& GetEntitiesOutOfSync() const { return _entitiesOutOfSync; }  // for diagnosis only
    const std::vector<Entity*>& GetEntitiesUpdated() const { return _entitiesUpdated; }

    // Up to this frame every runner was simulated with the inputs that the server knows; 0 when nobody was looked at.
    int GetHighestFrameWithNoInputDifferences() const;

    std::pmr::map<int, int> HighestFrameWithNoInputDifferences{&_memory};  // by runner id
    std::pmr::set<int> PlayersWithBrokenChain{&_memory};  // runner ids: their frames must be computed again
    std::vector<PlayerEntity*> PlayerInputUpdated;
    int FullResyncFrame = 0;  // 0: no full resynchronisation in this pass

private:
    template <class T>
    static void AddOnce(std::vector<T*>& list, T* item) {
        if (std::find(list.begin(), list.end(), item) == list.end()) list.push_back(item);
    }

    std::vector<Entity*> _entitiesOutOfSync;
    std::vector<Entity*> _entitiesUpdated;
};

}  // namespace Vantrell::Qelm
