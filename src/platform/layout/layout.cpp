#include "platform/layout/layout.h"

#include <algorithm>
#include <climits>

#include "platform/frame/world.h"
#include "platform/layout/fit_to_content.h"
#include "platform/layout/layout_group.h"
#include "platform/objects/object_life.h"

namespace Vantrell {

namespace {

// Sizes that keep changing each other go on in the next frame.
constexpr int MostRounds = 8;

// The outermost object whose layout depends on this one.
SceneObject* FindLayoutRoot(SceneObject* object) {
    while (FindGroupAround(*object)) object = object->GetParent();
    return object;
}

void Arrange(SceneObject& object, Axis axis) {
    if (const auto* fit = object.GetComponent<FitToContent>()) fit->Fit(axis);
    auto* group = object.GetComponent<LayoutGroup>();
    if (!group || !group->IsWorking()) return;
    group->Arrange(axis);
    for (SceneObject* child : group->GetArrangedChildren()) Arrange(*child, axis);
}

class Layouts final : public FrameSystem {
public:
    static const FrameSystemType<Layouts> Type;

    // What one round resizes is looked at in the next, until nothing changes any more.
    void Settle() {
        for (int round = 0; round < MostRounds; ++round) {
            const auto reshaped = Current<World>().GetObjectLife().TakeReshaped();
            if (reshaped.empty()) return;
            for (SceneObject* root : FindRoots(reshaped)) {
                Arrange(*root, Axis::Horizontal);
                Arrange(*root, Axis::Vertical);
            }
            _untold.insert(_untold.end(), reshaped.begin(), reshaped.end());
        }
    }

    // What components do about a new size is settled before the picture as well.
    void Run(FrameStage) override {
        Settle();
        for (int round = 0; round < MostRounds && !_untold.empty(); ++round) {
            for (const auto objects = std::exchange(_untold, {}); SceneObject * object : objects) {
                if (object) ObjectLife::TellOfResize(*object);
            }
            Settle();
        }
    }

private:
    static std::vector<SceneObject*> FindRoots(const std::vector<Ref<SceneObject>>& objects) {
        std::vector<SceneObject*> roots;
        for (SceneObject* object : objects) {
            if (object && object->IsActive()) roots.push_back(FindLayoutRoot(object));
        }
        // Parents are mostly older than their children, and this order is the same in every run.
        std::ranges::sort(roots, {}, &SceneObject::GetInstanceId);
        roots.erase(std::unique(roots.begin(), roots.end()), roots.end());
        return roots;
    }

    std::vector<Ref<SceneObject>> _untold;  // may have a size that their components haven't heard of
};

const FrameSystemType<Layouts> Layouts::Type({FrameStage::Layout});

// Of the answers with the highest priority, the largest.
struct Answer {
    void Hear(float offered, int offeredPriority) {
        if (offered < 0 || offeredPriority < priority) return;
        size = offeredPriority > priority ? offered : std::max(size, offered);
        priority = offeredPriority;
    }
    float size = 0;
    int priority = INT_MIN;
};

}  // namespace

LayoutSizes GetWantedSizes(const SceneObject& object, Axis axis) {
    Answer minimum, preferred, flexible;
    for (Component* component : object.GetAllComponents()) {
        auto* element = component->IsWorking() ? dynamic_cast<LayoutElement*>(component) : nullptr;
        if (!element) continue;
        const LayoutSizes sizes = element->GetLayoutSizes(axis);
        minimum.Hear(sizes.Minimum, element->GetLayoutPriority());
        preferred.Hear(sizes.Preferred, element->GetLayoutPriority());
        flexible.Hear(sizes.Flexible, element->GetLayoutPriority());
    }
    return {minimum.size, std::max(minimum.size, preferred.size), flexible.size};
}

void RebuildLayoutNow(SceneObject& object) {
    object.NoteShapeChange();
    Current<World>().Get<Layouts>().Settle();
}

}  // namespace Vantrell
