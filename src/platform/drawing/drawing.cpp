/*
 * Runs the picture of a frame: PaintFrame lets the working cameras draw by rising depth, then
 * paints what lies over the screen. Each view goes through Paint, which sets up the one shared
 * Painter, opens the view on the GPU, runs the callback and flushes. Small meshes gather in the
 * loose batch until a kept batch or the end of the view sends them off. As all views share that
 * Painter, one must be finished before the next is opened. Without a GPU only a rehearsal passes
 * through, counting draw calls.
 */
#include "platform/drawing/drawing.h"

#include <algorithm>

#include "platform/art/texel_atlas.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/material.h"
#include "platform/frame/world.h"

namespace Vantrell {

float Painter::GetPixelsPerUnit(const Matrix& toWorld) const {
    const auto &world = toWorld.Cells, &clip = _view.ToClipSpace.Cells;
    const float scale =
        std::max(Vector3(world[0], world[1], world[2]).Length(), Vector3(world[4], world[5], world[6]).Length());
    const float depth = clip[3] * world[12] + clip[7] * world[13] + clip[11] * world[14] + clip[15];
    // The length of the clip matrix's Y row is the zoom whichever way the camera is turned. An
    // orthographic size of 5 on 1080 lines gives 0.2 * 540 = 108 pixels for each unit.
    const float zoom = Vector3(clip[1], clip[5], clip[9]).Length() * float(_view.Height) / 2 / std::max(depth, 0.001f);
    // Rounds to quarter powers of two, so 108 becomes 2^6.75, about 107.6. Small changes of zoom
    // thus mostly keep the same value, and meshes kept by it stay usable. The lower bound keeps
    // the logarithm finite.
    return std::exp2(std::round(4 * std::log2(std::max(1e-4f, scale * zoom))) / 4);
}

bool Painter::MaySee(Rect rect, const Matrix& toWorld) const {
    const Matrix toClipSpace = _view.ToClipSpace * toWorld;
    int sidesPassedByAll = 0b1111;
    for (const Vector2 share : {Vector2(0, 0), Vector2(1, 0), Vector2(1, 1), Vector2(0, 1)}) {
        const Vector2 corner = rect.Min + rect.Size * share;
        const Vector3 seen = toClipSpace.Apply(corner);
        const float edge = toClipSpace.Cells[3] * corner.X + toClipSpace.Cells[7] * corner.Y + toClipSpace.Cells[15];
        // A bit survives only if all four corners lie beyond that same side. A rectangle past a
        // corner of the view may therefore count as seen, but none that reaches into it is
        // dropped. Comparing with W instead of dividing by it avoids a division by zero.
        sidesPassedByAll &= (seen.X < -edge) | (seen.X > edge) << 1 | (seen.Y < -edge) << 2 | (seen.Y > edge) << 3;
    }
    return sidesPassedByAll == 0;
}

void Painter::Add(const Mesh& mesh, const Matrix& toWorld, const DrawState& state) {
    _loose.Add(mesh, toWorld, 1, state);
}

void Painter::Draw(Batch& batch, const Matrix& toWorld) {
    // What was added earlier must be painted before a kept batch to hold the order. Flush itself
    // draws the loose batch through here, and the test keeps it from calling itself without end.
    if (&batch != &_loose) Flush();
    // Counted before the GPU is asked for, so that a rehearsal without a window gets the number
    // too.
    _drawCalls += static_cast<int>(batch.GetCalls().size());
    if (!_gpu || batch.GetCalls().empty()) return;
    MakeWaitingTexels();
    _gpu->Draw(batch, toWorld, *_standard, _replacement);
}

void Painter::Flush() {
    Draw(_loose);
    _loose.Clear();
}

const FrameSystemType<Drawing> Drawing::Type({FrameStage::Draw});

Drawing::Drawing() = default;
Drawing::~Drawing() = default;

std::vector<Drawable*> Drawing::Sort(std::vector<Drawable*> drawables, const Camera* camera) const {
    const Vector3 forward = camera ? camera->GetForward() : Vector3();
    std::vector<std::pair<std::tuple<bool, int, int, int, float, size_t>, Drawable*>> keyed;
    for (Drawable* drawable : drawables) {
        const auto [layer, order, queue] = drawable->GetDrawOrder();
        const float distance = Vector3::Dot(drawable->GetWorldPosition(), forward);
        // Negated so that the farther one sorts first. A NaN would break the strict order that
        // std::sort requires, so it becomes 0.
        const float nearness = std::isnan(distance) ? 0 : -distance;
        // Everything opaque goes before everything transparent, whatever the layers. The index
        // settles ties by the order given and makes each key unique, so the pointers are never
        // compared.
        keyed.push_back({{queue > RenderQueue::LastOpaque, layer, order, queue, nearness, keyed.size()}, drawable});
    }
    std::sort(keyed.begin(), keyed.end());
    for (size_t i = 0; i < keyed.size(); ++i) drawables[i] = keyed[i].second;
    return drawables;
}

std::vector<Drawable*> Drawing::FindSeenBy(const Camera* camera) const {
    std::vector<Drawable*> seen;
    for (Drawable* drawable : _drawables) {
        if (drawable->IsSeenBy(camera)) seen.push_back(drawable);
    }
    return Sort(std::move(seen), camera);
}

Gpu* Drawing::GetGpu() {
    if (!Current<World>().Screen.HasPicture) return nullptr;
    if (!_gpu) {
        _gpu = std::make_unique<Gpu>();
        _standard = std::make_unique<Material>("UI/Default");
    }
    return _gpu.get();
}

void Drawing::Paint(const View& view, const std::function<void(Painter&)>& paint) {
    Gpu* gpu = GetGpu();
    if (!gpu && !_isRehearsing) return;
    _painter._gpu = gpu;
    _painter._view = view;
    // The painter still holds values of the view before; a replacement left standing would spill
    // into this one.
    _painter._forward = {0, 0, 1};
    _painter._standard = _standard.get();
    _painter._replacement = nullptr;
    if (gpu) gpu->Begin(view);
    paint(_painter);
    _painter.Flush();
}

void Drawing::Paint(const Camera& camera, std::span<Drawable* const> drawables, const Material* replacement) {
    Paint(camera.GetView(), [&](Painter& painter) {
        // Set inside the callback, because the general Paint has just reset both.
        painter._forward = camera.GetForward();
        painter._replacement = replacement;
        if (painter._gpu && camera.Clears != ClearMode::Nothing) {
            painter._gpu->Clear(camera.Clears == ClearMode::Color ? std::optional(camera.Background) : std::nullopt);
        }
        for (Drawable* drawable : drawables) drawable->Paint(painter);
    });
}

int Drawing::Rehearse() {
    _isRehearsing = true;
    PaintFrame();
    _isRehearsing = false;
    return _painter._drawCalls;
}

void Drawing::PaintAnew() {
    if (_gpu) _gpu->ForgetFrame();
}

void Drawing::Run(FrameStage) { PaintFrame(); }

void Drawing::PaintFrame() {
    const ScreenArea& screen = Current<World>().Screen;
    _paintedPixels = 0;
    if (screen.Width <= 0 || screen.Height <= 0) return;
    // Over the screen the world is measured in pixels, and Z means nothing.
    const Vector3 perPixel{2 / float(screen.Width), 2 / float(screen.Height), 0};
    // Maps pixels to -1 up to 1: on a width of 1920, X 960 becomes 960 * 2 / 1920 - 1 = 0.
    const View overlay{nullptr, screen.Width, screen.Height, Matrix::FromPlace({-1, -1, -1}, {}, perPixel), true};

    _painter._drawCalls = 0;
    Gpu* gpu = GetGpu();
    // A pace of 0 means that no frame has been noted yet, so only MostLines limits the picture.
    const int linesInTime = KeepsPace && Pace.Get() ? Pace.Get() : MostLines;
    const int lines = std::clamp(std::min(linesInTime, MostLines), 1, screen.Height);
    if (gpu && std::exchange(_windowSize, screen.GetSize()) != screen.GetSize()) gpu->ForgetFrame();
    // The width shrinks with the lines to keep the shape: 720 lines of a 1920 by 1080 window make
    // 1280 by 720.
    if (gpu) gpu->BeginFrame(std::max(screen.Width * lines / screen.Height, 1), lines);
    // A copy, since handlers of the camera events may enable or disable cameras and so change the
    // list during the loop. The stable sort leaves equal depths in the order of enabling.
    std::vector<Camera*> byDepth = _cameras;
    std::stable_sort(byDepth.begin(), byDepth.end(), [](Camera* a, Camera* b) { return a->Depth < b->Depth; });
    for (Camera* camera : byDepth) {
        if (camera->IsWorking()) camera->Draw();  // the events of one camera may stop the next
    }
    Paint(overlay, [&](Painter& painter) {
        for (Drawable* drawable : FindSeenBy(nullptr)) drawable->Paint(painter);
    });
    if (gpu) _paintedPixels = gpu->EndFrame(screen.Width, screen.Height);
}

}  // namespace Vantrell
