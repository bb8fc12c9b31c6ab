/*
 * Draws models into textures, and decides when that may happen and with which meshes. Once a frame
 * LivePictures calls DrawPicture on each look that has called StartDrawing. The look gathers its
 * renderers, has PrepareMeshes choose their detail, and skips drawing while that returns false.
 * ModelPicture::Draw then paints the plain picture, lays the glow over it and makes the outlined
 * one from the result. Viewpoint supplies the matrices for this, with a parallel projection.
 */
#include "avatars/render/model_picture.h"

#include <algorithm>

#include "app/screens/scene_manager.h"
#include "avatars/render/glow_pass.h"
#include "model/tables/animal_effects.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/canvas_group.h"
#include "platform/frame/frame_time.h"
#include "platform/frame/world.h"
#include "platform/particles/particle_image.h"

namespace Vantrell::Game {

namespace {

constexpr float coarseUpTo = 140;  // texels a unit
constexpr int glowHeight = 96;     // texels, whatever the picture has

// Holds the list of looks to draw, and the counts by which they take turns when frames come late.
// The pointers are borrowed: a look has to leave the list before it is destroyed.
class LivePictures final : public FrameSystem {
public:
    static const FrameSystemType<LivePictures> Type;
    static LivePictures& Get() { return Current<World>().Get<LivePictures>(); }

    void Run(FrameStage) override {
        _framesSeen = Current<World>().Screen.HasPicture ? _framesSeen + 1 : 0;
        _sharing = std::exchange(_asked, 0);
        NoteLateness();
        if (_framesSeen == 0) return;
        // By index, since a look that joins during the loop may make the vector move its contents,
        // which would break iterators.
        for (size_t i = 0; i < Pictures.size(); ++i) Pictures[i]->DrawPicture();
    }
    bool IsSingleFrame() const { return _framesSeen <= 1 && !Current<World>().Screen.IsLive; }
    // Two looks that ask in the same order draw in alternate frames: in frame 10 the first has 0 +
    // 10, which is even, and in frame 11 the second has 1 + 11. The count stands first in the
    // condition so that every asking is counted, also those that are refused.
    bool TakeTurn() { return (_asked++ + _framesSeen) % 2 == 0 || _sharing < 2 || !MustShare(); }

    std::vector<LivePicture*> Pictures;

private:
    // One late frame, as when a screen opens, doesn't count; a second of them does, and then for a while.
    void NoteLateness() {
        const FrameTime& time = FrameTime::Now();
        const float late = time.UnscaledStep * static_cast<float>(Current<World>().FramesPerSecond) - 1;
        // A running mean. From 0, one frame adds at most 1/30, or 0.033; frames that take twice
        // their time pass 0.15 with the fifth.
        _lateness += (std::min(late, 1.0f) - _lateness) / 30;
        if (_lateness > 0.15f) _slowUntil = time.UnscaledSinceLaunch + 30;
    }
    // Where many move, a processor would come late from the first frame on.
    bool MustShare() const {
        if (FrameTime::Now().UnscaledSinceLaunch < _slowUntil) return true;
        return Current<World>().Get<Drawing>().IsPaintedByProcessor && SceneManager::IsSceneLoaded(Scene::Animals);
    }

    int64_t _framesSeen = 0;
    int _asked = 0, _sharing = 0;  // pictures, in this frame and in the last
    float _lateness = 0;           // how much longer than they should frames take, as a part
    double _slowUntil = 0;
};
const FrameSystemType<LivePictures> LivePictures::Type({FrameStage::Draw}, -10);

// Until the detail that is wanted is there, the other one will do.
bool ChooseDetail(Renderer* renderer, MeshDetail wanted) {
    auto* skinned = dynamic_cast<SkinnedMeshRenderer*>(renderer);
    if (!skinned || !skinned->GetMesh()) return true;
    const MeshDetail other = wanted == MeshDetail::Fine ? MeshDetail::Coarse : MeshDetail::Fine;
    const SkinnedMesh& mesh = *skinned->GetMesh();
    // Prepare is called in any case, so the wanted detail is asked for even while the other one
    // stands in. A single frame doesn't take the other, as no later frame could replace it.
    const bool takesOther = !mesh.Prepare(wanted) && !IsSingleFrame() && mesh.IsMade(other);
    skinned->Detail = takesOther ? other : wanted;
    return mesh.IsMade(skinned->Detail);
}

void PaintInto(RenderTarget& target, const Matrix& toClipSpace, const std::function<void(Painter&)>& paint) {
    target.Clear();
    const View view{target.GetSurface().get(), target.GetWidth(), target.GetHeight(), toClipSpace};
    Current<World>().Get<Drawing>().Paint(view, paint);
}

const Material* FindGlow(const Renderer* renderer) {
    // Null also for a pass without an active material, so such a renderer counts as one that
    // doesn't glow.
    const auto* pass = renderer->GetComponent<GlowPass>();
    return pass ? pass->GetActiveMaterial() : nullptr;
}

}  // namespace

Viewpoint& Viewpoint::LookAlong(Vector3 direction) {
    // Looking down is a positive pitch: (0, -1, 1) gives 45 degrees and no yaw, (0, 0, -1) a yaw
    // of 180. FromEuler takes degrees.
    const float pitch = std::atan2(-direction.Y, std::hypot(direction.X, direction.Z));
    Rotation = Quaternion::FromEuler(Vector3(pitch, std::atan2(direction.X, direction.Z), 0) * (1 / DegreesToRadians));
    return *this;
}

Matrix Viewpoint::GetView() const {
    // The inverse turns the divided scale round again: a Zoom of 2 places the viewpoint with 0.5,
    // and things look twice as large. No part of Zoom may be 0.
    return Matrix::FromPlace(Position, Rotation, {1 / Zoom.X, 1 / Zoom.Y, 1 / Zoom.Z}).Inverse();
}

Matrix Viewpoint::GetProjection() const {
    // Size is the whole width and height: with 4, an X of 2 lands on 1. Near lands on -1 and Far
    // on 1, so they must differ.
    return Matrix::FromPlace({0, 0, -(Far + Near) / (Far - Near)}, {}, {2 / Size.X, 2 / Size.Y, 2 / (Far - Near)});
}

std::vector<Renderer*> TakeRenderersBelow(const SceneObject& root) {
    std::vector<Renderer*> renderers = root.GetComponentsInChildren<Renderer>();
    // Done before the filter, so that those which don't work now are hidden as well if they start
    // later.
    for (Renderer* renderer : renderers) renderer->IsHiddenFromCameras = true;
    std::erase_if(renderers, [](const Renderer* renderer) {
        return !renderer->IsWorking() || renderer->GetComponent<ParticleImage>();
    });
    return renderers;
}

bool PrepareMeshes(RendererList renderers, MeshDetail detail) {
    // Draw paints nothing then, so no mesh is asked for.
    if (!Current<World>().Screen.HasPicture) return true;
    bool areReady = true;
    // Unlike &&, this goes on after the first mesh that isn't ready, so that all are asked for at
    // once.
    for (Renderer* renderer : renderers) areReady &= ChooseDetail(renderer, detail);
    return areReady || IsSingleFrame();
}

bool PrepareMeshes(RendererList renderers, const Matrix& toClipSpace, float height) {
    const auto first =
        std::ranges::find_if(renderers, [](auto* one) { return dynamic_cast<SkinnedMeshRenderer*>(one); });
    if (first == renderers.end()) return true;
    const auto cells = (toClipSpace * (*first)->GetTransform().GetMatrix()).Cells;
    // The second row tells how far a unit of the model reaches in clip space's Y, which is 2 high.
    // A length of 1 at 512 texels gives 256, and fine meshes; at 256 texels it gives 128, and
    // coarse ones. The first skinned renderer decides for all.
    const float texelsPerUnit = Vector3(cells[1], cells[5], cells[9]).Length() * height / 2;
    return PrepareMeshes(renderers, texelsPerUnit > coarseUpTo ? MeshDetail::Fine : MeshDetail::Coarse);
}

void ModelPicture::Resize(int width, int height, int samples) {
    // Only the size is compared: another sample count, or an Outline set later, takes effect with
    // the next change of size.
    if (_plain && _plain->GetWidth() == width && _plain->GetHeight() == height) return;
    // The glow textures go too, as their width follows from the plain one's proportions. AddGlow
    // makes them again when needed.
    for (auto* texture : {&_plain, &_outlined, &_glow, &_blurredGlow}) texture->reset();
    if (width <= 0 || height <= 0) return;
    _plain = std::make_unique<RenderTarget>(width, height, TargetOptions{.samples = samples});
    if (Outline) _outlined = std::make_unique<RenderTarget>(width, height, TargetOptions{.hasDepth = false});
}

Vector2 ModelPicture::GetSize() const {
    return _plain ? Vector2(float(_plain->GetWidth()), float(_plain->GetHeight())) : Vector2();
}

void ModelPicture::Draw(RendererList renderers, const Matrix& toClipSpace) {
    if (!_plain || !Current<World>().Screen.HasPicture) return;
    struct Pass {
        int queue;
        Renderer* renderer;
        const Material* material;  // of a skinned one
    };
    std::vector<Pass> passes;
    for (Renderer* renderer : renderers) {
        if (auto* skinned = dynamic_cast<SkinnedMeshRenderer*>(renderer)) {
            for (const auto& one : skinned->GetMaterials()) passes.push_back({one->GetQueue(), renderer, one.get()});
        } else {
            passes.push_back({INT32_MAX, renderer, nullptr});  // sprites and particles don't hide what comes later
        }
    }
    // Stable, so that within a queue the renderers keep their given order.
    std::ranges::stable_sort(passes, {}, &Pass::queue);
    PaintInto(*_plain, toClipSpace, [&](Painter& painter) {
        for (const auto& [queue, renderer, material] : passes) {
            material ? static_cast<SkinnedMeshRenderer*>(renderer)->Paint(painter, *material)
                     : renderer->Paint(painter);
        }
    });
    // Before the outline pass, which reads the plain picture and so gets the halo with it.
    if (std::ranges::any_of(renderers, FindGlow)) AddGlow(renderers, toClipSpace);
    if (_outlined) DrawPass(*_plain, _outlined.get(), *Outline);
}

void ModelPicture::AddGlow(RendererList renderers, const Matrix& toClipSpace) {
    if (!_glow) {
        // Multiplied first, as these are whole numbers: 400 by 200 texels give 96 * 400 / 200 =
        // 192.
        const int width = glowHeight * _plain->GetWidth() / _plain->GetHeight();
        _glow = std::make_unique<RenderTarget>(width, glowHeight);
        _blurredGlow = std::make_unique<RenderTarget>(width, glowHeight, TargetOptions{.hasDepth = false});
    }
    const Material dark("Vantrell/DepthOnly");
    PaintInto(*_glow, toClipSpace, [&](Painter& painter) {
        // What doesn't glow is painted first, so that its depth hides the glowing parts behind it.
        for (const bool glows : {false, true}) {
            for (Renderer* renderer : renderers) {
                auto* skinned = dynamic_cast<SkinnedMeshRenderer*>(renderer);
                const Material* glow = FindGlow(renderer);
                if (skinned && glows == (glow != nullptr)) skinned->Paint(painter, glow ? *glow : dark);
            }
        }
    });
    const GlowSettings& settings =
        AnimalEffectsConfig::Get().GetGlowSettingsForScene(SceneManager::IsSceneLoaded(Scene::InGame) ? "InGame" : "");
    Material blur("Passes/Blur"), halo("Passes/Halo");
    blur.SetFloat("_BlurDist", 1.25f * float(settings.BlurReductionCount));
    halo.SetFloat("_Boost", settings.UniversalGlowBooster);
    DrawPass(*_glow, _blurredGlow.get(), blur);
    DrawPass(*_blurredGlow, _plain.get(), halo);
}

bool LivePicture::IsInSight(const SceneObject& look) {
    for (const SceneObject* object = &look; object; object = object->GetParent()) {
        const auto* canvas = object->GetComponent<Canvas>();
        if (canvas && !canvas->IsWorking()) return false;
    }
    // Callers may use the root canvas without a check once this was true.
    return Canvas::FindRoot(&look) && GetGroupAlpha(look) > 0;
}

// Each call counts as one asking, so a look should ask once a frame, and only when it is in sight.
bool LivePicture::IsItsTurn() { return LivePictures::Get().TakeTurn(); }

bool IsSingleFrame() { return LivePictures::Get().IsSingleFrame(); }

void LivePicture::StartDrawing() { LivePictures::Get().Pictures.push_back(this); }

// Needed for each StartDrawing, which doesn't look whether the pointer is already there; this
// removes every copy.
void LivePicture::StopDrawing() { std::erase(LivePictures::Get().Pictures, this); }

}  // namespace Vantrell::Game
