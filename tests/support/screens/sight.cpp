/*
 * Answers what can be seen and touched by combining the order of painting, the opacity of groups,
 * the clips and the sheets. A Sight copies the list of painted graphics when it is made, so it
 * must be made anew after a frame has run; the free functions look at the objects as they are when
 * called. The reasons they return are worded to follow an object's path in a message.
 */
#include "support/screens/sight.h"

#include <algorithm>

#include "platform/canvas/canvas.h"
#include "platform/canvas/canvas_group.h"
#include "platform/canvas/clip.h"
#include "platform/frame/world.h"
#include "platform/text/text.h"
#include "platform/touch/pointer_handlers.h"

namespace Vantrell {

namespace {

constexpr float faintest = 0.02f;

std::optional<std::string> WhyNotShown(const SceneObject& object) {
    if (!object.IsActive()) return "is inactive";
    if (!IsShown(object)) return "is hidden";
    return {};
}

// A part also belongs to a label or an icon if both lead to the same button, since a press on
// either does the same. Two objects without a button aren't joined by that.
bool BelongsTo(const SceneObject* part, const SceneObject& object) {
    const SceneObject* button = FindButton(part);
    return part->IsInside(&object) || (button && button == FindButton(&object));
}

}  // namespace

Sight::Sight() : _painted(GetGraphicsInOrder()) {
    // Touch areas go because they take touches without painting. Opacities multiply: a colour at
    // 0.5 in a group at 0.03 gives 0.015 and is dropped.
    std::erase_if(_painted, [](const Graphic* graphic) {
        return dynamic_cast<const TouchArea*>(graphic) ||
               graphic->GetColor().A * GetGroupAlpha(*graphic->GetObject()) < faintest;
    });
}

bool Sight::IsPainted(const Graphic& graphic) const { return std::ranges::count(_painted, &graphic) > 0; }

std::vector<Graphic*> Sight::FindCovers(const Graphic& graphic, Vector2 place) const {
    std::vector<Graphic*> covers;
    bool isAbove = false;
    for (Graphic* other : _painted) {
        if (isAbove && !dynamic_cast<Text*>(other)) {
            const auto point = ScreenToLocal(other->GetTransform(), place);
            if (point && other->IsHitAt(*point) && CutByClips(GetScreenArea(), *other->GetObject()).Contains(place)) {
                covers.push_back(other);
            }
        }
        // Set after the test above, so the graphic never covers itself. If it isn't painted at
        // all, this stays false and the result is empty.
        isAbove = isAbove || other == &graphic;
    }
    return covers;
}

std::optional<std::string> Sight::WhyUnreadable(const SceneObject& object) const {
    if (const auto reason = WhyNotShown(object)) return reason;
    // Shine and sparks take no touches, and one can read through them. One readable label is enough, as in a list.
    std::optional<std::string> reason;
    // The first readable label ends the search; otherwise the reason of the last one examined is
    // returned. An object without painted words gets no objection.
    for (const Text* label : object.GetComponentsInChildren<Text>()) {
        if (!IsPainted(*label) || label->GetText().empty()) continue;
        const Rect area =
            CutByClips(Overlap(GetScreenRect(label->GetTransform()).Grown(1), GetScreenArea()), *label->GetObject());
        const auto covers = FindCovers(*label, area.Center());
        const auto cover = std::ranges::find_if(
            covers, [&](const Graphic* one) { return one->TakesTouches() && !BelongsTo(one->GetObject(), object); });
        if (!IsEmpty(area) && cover == covers.end()) return {};
        // The cover may be followed here: with an area that isn't empty and no cover, the function
        // has returned already.
        reason = IsEmpty(area) ? "is out of sight" : "is covered by " + (*cover)->GetObject()->GetPath();
    }
    return reason;
}

std::optional<std::string> WhyUntouchable(const SceneObject& object) {
    if (const auto reason = WhyNotShown(object)) return reason;
    const Vector2 middle = GetScreenRect(object.GetTransform()).Center();
    if (!CutByClips(GetScreenArea(), object).Contains(middle)) return "is out of sight";
    const auto hits = FindGraphicsAt(middle);
    if (hits.empty()) return "takes no touches";
    const SceneObject* hit = hits.front()->GetObject();
    if (BelongsTo(hit, object)) return {};
    // Tells apart two failures: the object would take the touch but lies beneath something, or it
    // takes none at this point and the touch goes elsewhere.
    const bool isHitBelow =
        std::ranges::any_of(hits, [&](const Graphic* one) { return BelongsTo(one->GetObject(), object); });
    return isHitBelow ? "is covered by " + hit->GetPath() : "takes no touches; they go to " + hit->GetPath();
}

bool IsShown(const SceneObject& object) {
    if (!object.IsActive() || GetGroupAlpha(object) < faintest) return false;
    for (const SceneObject* outer = &object; outer; outer = outer->GetParent()) {
        if (const Canvas* canvas = outer->GetComponent<Canvas>(); canvas && !canvas->IsWorking()) return false;
    }
    return true;
}

const SceneObject* FindButton(const SceneObject* object) {
    for (; object; object = object->GetParent()) {
        for (Component* component : object->GetAllComponents()) {
            // A handler that is switched off is passed over, and the search goes on to the
            // parents.
            if (component->IsWorking() && dynamic_cast<PointerHandler*>(component)) return object;
        }
    }
    return nullptr;
}

const SceneObject* FindSheet(const SceneObject* object) {
    for (; object; object = object->GetParent()) {
        const Canvas* canvas = object->GetComponent<Canvas>();
        if (canvas && (canvas->IsRoot() || canvas->OverridesSorting())) return object;
    }
    return nullptr;
}

Rect GetScreenArea() { return {{}, Current<World>().Screen.GetSize()}; }

Rect Overlap(Rect a, Rect b) {
    const Vector2 low = Vector2::Max(a.Min, b.Min);
    // Sizes are kept from going below zero: spans of 0 to 10 and 20 to 30 give 10 - 20 = -10,
    // which becomes 0, so IsEmpty holds.
    return {low, Vector2::Max(Vector2::Min(a.Max(), b.Max()) - low, {})};
}

Rect CutByClips(Rect rect, const SceneObject& object) {
    const SceneObject* sheet = FindSheet(&object);
    // Clips are looked for from the parent up to the sheet, with the sheet's own included. An
    // object's own clip doesn't cut it, one that is a sheet itself isn't cut, and clips beyond the
    // sheet have no effect on it.
    for (const SceneObject* inner = &object; inner != sheet && inner->GetParent(); inner = inner->GetParent()) {
        const Clip* clip = inner->GetParent()->GetComponent<Clip>();
        if (clip && clip->IsWorking()) rect = Overlap(rect, GetScreenRect(clip->GetTransform(), clip->GetArea()));
    }
    return rect;
}

}  // namespace Vantrell
