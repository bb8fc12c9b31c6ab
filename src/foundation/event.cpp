#include "foundation/event.h"

#include <algorithm>

namespace Vantrell {

// Puts a changed copy of the list in place of the list. When another thread was faster, the edit runs once more on what
// that one has left.
template <class Edit>
void AnyEvent::Change(Edit edit) {
    auto current = _entries.load();
    std::shared_ptr<const Entries> changed;
    do {
        auto entries = std::make_shared<Entries>();
        if (current) {
            std::copy_if(current->begin(), current->end(), std::back_inserter(*entries),
                         [](const Entry& entry) { return entry.IsAlive(); });
        }
        edit(*entries);
        changed = std::move(entries);
    } while (!_entries.compare_exchange_weak(current, changed));
}

void AnyEvent::AddEntry(AnyHandler handler) {
    Change([&](Entries& entries) { entries.push_back({handler, nullptr}); });
}

void AnyEvent::RemoveEntry(const AnyHandler& handler) {
    Change([&](Entries& entries) {
        auto last = std::find_if(entries.rbegin(), entries.rend(),
                                 [&](const Entry& entry) { return !entry.alive && entry.handler == handler; });
        if (last != entries.rend()) entries.erase(std::next(last).base());
    });
}

Subscription AnyEvent::SubscribeEntry(AnyHandler handler) {
    auto alive = std::make_shared<std::atomic<bool>>(true);
    Change([&](Entries& entries) { entries.push_back({handler, alive}); });
    return Subscription(std::move(alive));
}

bool AnyEvent::HasHandlers() const {
    const auto entries = _entries.load();
    return entries && std::any_of(entries->begin(), entries->end(), [](const Entry& entry) { return entry.IsAlive(); });
}

}  // namespace Vantrell
