/*
 * Keeps a list of tagged rectangles in the world's state, so that a place can be found by its tag
 * alone. A component with a tag enters its own rectangle when it is created and takes it out when
 * destroyed, and other code can do the same through the static methods.
 */
#include "widgets/currency/rect_transform_tracker.h"

#include <vector>

#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

struct TrackedRectangle {
    std::string tag;
    Ref<Transform> rect;
};
std::vector<TrackedRectangle>& GetTrackedRectangles() { return InWorld<std::vector<TrackedRectangle>>(); }

}  // namespace

const ObjectType<RectTransformTracker> RectTransformTracker::Type{
    "RectTransformTracker",
    Field<&RectTransformTracker::_tag>(),
};

void RectTransformTracker::OnCreate() {
    if (!_tag.empty()) AddRectTransform(_tag, GetTransform());
}

void RectTransformTracker::AddRectTransform(const std::string& tag, Transform& rect) {
    // Tags may repeat. New entries go to the end, and the lookup relies on that order to tell
    // which is newest.
    GetTrackedRectangles().push_back({tag, &rect});
}

void RectTransformTracker::RemoveRectTransform(std::string_view tag, const Transform& rect) {
    // This also sweeps out entries of any tag whose rectangle is gone.
    std::erase_if(GetTrackedRectangles(), [&](const TrackedRectangle& entry) {
        return !entry.rect || (entry.tag == tag && entry.rect == &rect);
    });
}

// The counter of a popup that has been closed is still there, but nothing is to fly to it.
Transform* RectTransformTracker::GetRectTransform(std::string_view key) {
    Transform* newest = nullptr;
    for (const auto& [tag, rect] : GetTrackedRectangles()) {
        if (tag != key || !rect) continue;
        // A later active one replaces what was found; a later inactive one does so only while
        // nothing active was found. So an open screen's counter wins over a newer one that is
        // closed.
        if (!newest || rect->GetObject()->IsActive() || !newest->GetObject()->IsActive()) newest = rect;
    }
    return newest;
}

}  // namespace Vantrell::Game
