/*
 * Hands out copies of templates and takes them back. Each copy is remembered with its template for
 * good, so Release can find the right waiting list, while that list holds just the copies not in
 * use.
 */
#include "race/actors/template_pool.h"

#include <algorithm>

#include "foundation/log.h"

namespace Vantrell::Game {

SceneObject& TemplatePool::Get(SceneObject& original) {
    // Makes a copy only if none waits, so that back() below has something to return.
    Fill(original, 1);
    std::vector<SceneObject*>& waiting = _waiting[&original];
    SceneObject& instance = *waiting.back();
    waiting.pop_back();
    return instance;
}

void TemplatePool::Release(SceneObject& instance) {
    const auto made = _originals.find(&instance);
    if (made == _originals.end()) {
        return Core::Log::Loggers::Game.Warn("Tried to release an unpooled object? {0}", instance.Name);
    }
    std::vector<SceneObject*>& waiting = _waiting[made->second];
    // A copy listed twice would be handed to two users at once.
    if (std::ranges::find(waiting, &instance) != waiting.end()) return;
    instance.SetActive(false);
    waiting.push_back(&instance);
}

void TemplatePool::Fill(SceneObject& original, int waiting) {
    const bool wasActive = original.IsActiveSelf();
    original.SetActive(false);  // so that no copy begins to work before it knows what it shows
    // The number is a target, not an addition: with 3 waiting, a call for 4 makes one copy and a
    // call for 2 makes none. Copies in use do not count.
    for (int missing = waiting - GetPooledCount(original); missing > 0; --missing) {
        SceneObject* instance = original.Clone(&_parent);
        _originals[instance] = &original;
        _waiting[&original].push_back(instance);
    }
    original.SetActive(wasActive);
}

int TemplatePool::GetPooledCount(const SceneObject& original) const {
    const auto waiting = _waiting.find(&original);
    return waiting == _waiting.end() ? 0 : static_cast<int>(waiting->second.size());
}

}  // namespace Vantrell::Game
