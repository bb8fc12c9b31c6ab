// The graphics that one canvas sorts, in the order in which they are painted, with the groups and clips around them.
// It keeps their triangles from frame to frame, so a frame in which nothing changed only compares a few numbers.
#pragma once

#include <optional>

#include "platform/drawing/camera.h"
#include "platform/drawing/drawing.h"

namespace Vantrell {

class Canvas;
class CanvasGroup;
class Clip;
class Graphic;

class CanvasLayer final : public Drawable {
public:
    explicit CanvasLayer(const Canvas& canvas) : _canvas(canvas) {}

    // Groups and clips are named by the numbers that these return; -1 is none.
    void Clear();
    int AddGroupsAround(const SceneObject& object);
    int Add(const CanvasGroup& group, int outer);
    int Add(const Clip& clip, int outer);
    void Add(Graphic& graphic, int group, int clip);

    // Both append from bottom to top.
    void AddTo(std::vector<Graphic*>& graphics) const;
    void FindHits(const Ray& ray, std::vector<Graphic*>& found);

    bool IsSeenBy(const Camera* camera) const override;
    DrawOrder GetDrawOrder() const override;
    Vector3 GetWorldPosition() const override;
    void Paint(Painter& painter) override;

private:
    struct GroupEntry {
        const CanvasGroup* group;
        int outer;
        float alpha = 1;  // with those around it
        bool takesTouches = true;
    };
    struct ClipEntry {
        const Clip* clip;
        int outer;
    };
    // What a graphic's triangles in the batch were made from.
    struct Painted {
        int64_t look = 0, place = 0;
        float alpha = 0;
        bool operator==(const Painted&) const = default;
    };
    struct Entry {
        Graphic* graphic;
        const Transform* transform;
        int group, clip;
        Painted painted{};
        Batch::Slot slot{};
    };

    void UpdateGroups();
    void UpdateClips();
    Painted GetState(const Entry& entry) const;
    static DrawState GetDrawState(const Entry& entry);
    Matrix GetPlace(const Entry& entry) const;  // at which it is drawn
    bool Mend(const Painter& painter);
    void Rebuild(const Painter& painter);

    const Canvas& _canvas;
    std::vector<GroupEntry> _groups;
    std::vector<ClipEntry> _clips;
    std::vector<Entry> _entries;
    Batch _batch;
    bool _isMirrored = false;
    float _pixelsPerUnit = 0;  // for which the batch was made; 0 when it must be made anew
};

Ray GetTouchRay(const Camera* camera, Vector2 screenPoint);
// Where a ray meets the plane of an object, in that one's coordinates.
std::optional<Vector2> IntersectPlane(const Transform& transform, const Ray& ray);

}  // namespace Vantrell
