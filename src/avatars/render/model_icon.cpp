/*
 * Turns an item id or a dressed animal into a still picture on a canvas. SetProduct and Show only
 * settle the subject; DrawPicture, called while the icon is enabled, picks a texture size and asks
 * FindOrDrawIcon. That looks among the pictures which all icons share, and otherwise builds the
 * animal, frames it, draws it and destroys it again. Null from there means not yet, and the icon
 * keeps asking. Build lays the picture out as a square, or as a disc for a portrait.
 */
#include "avatars/render/model_icon.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <numbers>

#include "avatars/builder/animal_builder.h"
#include "avatars/catalogue/animal_mapper.h"
#include "avatars/render/mesh_to_portrait.h"
#include "model/store/store_configuration.h"
#include "platform/art/mesh_builder.h"
#include "platform/canvas/canvas.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

constexpr int ghostId = 211;           // on whom clothes are shown
constexpr size_t mostIconsKept = 128;  // beyond these, all that nobody shows are forgotten
constexpr int mostIconsAFrame = 3;

struct KeptIcons {
    // The texel size is part of the key, so one subject may be kept in several sizes.
    std::map<ModelIcon::Subject, std::shared_ptr<RenderTarget>> pictures;
    int64_t frame = 0;
    int drawnInFrame = 0;
};

std::vector<Renderer*> ChooseRenderers(const AnimalMesh& animal, ModelIcon::Framing framing) {
    std::vector<Renderer*> chosen;
    for (SkinnedMeshRenderer* renderer : animal.GetAllActiveRenderers()) {
        const bool isWorn = renderer == animal.AccessoryRenderers.Chest ||
                            renderer == animal.AccessoryRenderers.Shoes || renderer == animal.AttachmentRenderers.Hat ||
                            renderer == animal.AttachmentRenderers.Facewear;
        if (isWorn || framing != ModelIcon::Framing::Worn) chosen.push_back(renderer);
    }
    return chosen;
}

// From a little to the side and above. A portrait has the same size on every head, whatever ears and hat it has.
Viewpoint Frame(const AnimalMesh& animal, RendererList renderers, ModelIcon::Framing framing) {
    Viewpoint viewpoint;
    const bool isWorn = framing == ModelIcon::Framing::Worn, areShoes = isWorn && animal.GetRigConfig().FeetId != 0;
    const int bodyId = isWorn ? animal.GetRigConfig().BodyId : 0;
    const bool isOnBack = bodyId != 0 && AnimalMapper::GetBodyAccessory(bodyId)->IsOnBack;
    viewpoint.LookAlong(areShoes   ? Vector3(-1.1f, -0.45f, -1)
                        : isOnBack ? Vector3(-0.5f, -0.2f, 1)
                                   : Vector3(-0.36f, isWorn ? -0.2f : -0.08f, -1));
    Bounds seen;
    if (framing == ModelIcon::Framing::Portrait) {
        const Transform& hat = *animal.Bones.Head.HatBig;
        // Bones are measured here and not meshes: with a hat bone of Y scale 1 the radius is 0.4 +
        // 0.62 = 1.02.
        const Vector3 middle = Mix(animal.Bones.Head.Root->GetPosition(), hat.GetPosition(), 0.76f);
        seen.Include(viewpoint.GetView().Apply(middle + Vector3(0, 0, 0.15f)), 0.4f + 0.62f * hat.GetScale().Y);
    } else {
        for (Renderer* one : renderers) static_cast<SkinnedMeshRenderer*>(one)->Measure(viewpoint.GetView(), seen);
    }
    const Vector3 extent = seen.Max - seen.Min;
    // Square, with some room around: an extent of 2 by 1 gives 2 * 1.03 + 0.12 = 2.18.
    const float side = std::max(extent.X, extent.Y) * 1.03f + 0.12f;
    // The bounds were measured in the turned view before it was moved, so turning their middle by
    // Rotation gives its place in the world. Moving the viewpoint before measuring would shift
    // them.
    viewpoint.Position = viewpoint.Rotation * Vector3(Mix(seen.Min, seen.Max, 0.5f).XY(), -10);
    viewpoint.Size = {side, side};
    return viewpoint;
}

// Null while its meshes are being made.
std::unique_ptr<RenderTarget> DrawIcon(const ModelIcon::Subject& subject) {
    // The meshes stay separate, as ChooseRenderers tells clothes from their wearer by the
    // renderer.
    SceneObject* root = AnimalBuilder(subject.Rig).DisableMeshCombine().Build();
    // Not null, which would mean not yet: FindOrDrawIcon keeps this tiny picture, and so doesn't
    // build the same rig in vain again and again.
    if (!root) return std::make_unique<RenderTarget>(1, 1);
    const AnimalMesh& animal = *root->GetComponent<AnimalMesh>();
    const std::vector<Renderer*> renderers = ChooseRenderers(animal, subject.Shows);
    std::unique_ptr<RenderTarget> picture;
    if (PrepareMeshes(renderers, MeshDetail::Fine)) {
        const Viewpoint viewpoint = Frame(animal, renderers, subject.Shows);
        // Thinner on small things: a side of 1.5 gives 0.042, and from about 1.96 on it stays at
        // 0.055.
        const float thickness = std::min(0.055f, viewpoint.Size.Y * 0.028f);
        OutlineFactory::SetOutlineThickness(animal.GetAllActiveRenderers(), thickness);
        picture = MeshToPortrait::RenderPortrait(subject.Texels, subject.Texels, renderers, viewpoint);
    }
    // Reached without a picture, too, so the animal doesn't outlive the call; the next try builds
    // another.
    root->DestroyNow();
    return picture;
}

std::shared_ptr<RenderTarget> FindOrDrawIcon(const ModelIcon::Subject& subject) {
    auto& [pictures, frame, drawnInFrame] = InWorld<KeptIcons>();
    if (const auto kept = pictures.find(subject); kept != pictures.end()) return kept->second;
    if (std::exchange(frame, FrameTime::Now().FrameCount) != frame) drawnInFrame = 0;
    // A try counts even if its meshes turn out to be missing, while kept pictures cost nothing. A
    // single frame has no later one to wait for, so it draws them all.
    if (++drawnInFrame > mostIconsAFrame && !IsSingleFrame()) return nullptr;
    std::shared_ptr<RenderTarget> picture = DrawIcon(subject);
    if (!picture) return nullptr;
    // Whoever shows a picture holds a second reference, so a count of 1 means that nobody does. If
    // all 128 are on show none goes, and the map grows beyond the limit.
    if (pictures.size() >= mostIconsKept)
        std::erase_if(pictures, [](auto& kept) { return kept.second.use_count() == 1; });
    return pictures[subject] = picture;
}

// Cut to a disc, as portraits have round frames. The last pixel fades out, or the edge would be jagged.
void AddDisc(MeshBuilder& builder, Rect square, const std::shared_ptr<Surface>& picture) {
    constexpr int steps = 32;
    const float radius = square.Size.X / 2, halfPixel = 0.5f / builder.PixelsPerUnit;
    const auto cornerAt = [&](int step, float distance, float alpha) {
        const float angle = 2 * std::numbers::pi_v<float> * step / steps;
        const Vector2 fromMiddle = Vector2(std::cos(angle), std::sin(angle)) * distance;
        Vertex corner;
        corner.Position = square.Center() + fromMiddle;
        corner.Uv = fromMiddle * (0.5f / radius) + Vector2(0.5f, 0.5f);
        corner.Tint = ToRgba(builder.Tint * Color{1, 1, 1, alpha});
        return corner;
    };
    std::array<Vertex, steps> inside, edge;
    for (int i = 0; i < steps; ++i) {
        // The fading ring is one pixel wide: at 2 pixels a unit it reaches from 0.25 inside the
        // radius to 0.25 outside.
        inside[i] = cornerAt(i, radius - halfPixel, 1);
        edge[i] = cornerAt(i, radius + halfPixel, 0);
    }
    builder.GetMesh().AddPolygon(inside, picture);
    for (int i = 0; i < steps; ++i) {
        const int next = (i + 1) % steps;
        builder.GetMesh().AddPolygon(std::array{inside[i], edge[i], edge[next], inside[next]}, picture);
    }
}

}  // namespace

const ObjectType<ModelIcon> ModelIcon::Type{"ModelIcon", Graphic::Type, Field<&ModelIcon::_productId>(),
                                            Operation<&ModelIcon::SetProduct>()};

std::optional<ModelIcon::Subject> ModelIcon::SubjectOf(int id) {
    if (ItemKinds::IsAnimal(id) && AnimalMapper::GetAnimalObject(id)) return Subject{AnimalRigConfig::Of(id)};
    if (ItemKinds::IsSkin(id)) {
        const int animalId = StoreConfiguration::GetAnimalIdFromSkinProduct(id);
        if (!AnimalMapper::GetAnimalObject(animalId)) return {};
        // A skin without an object of its own falls back to the animal's id.
        return Subject{{.AnimalId = animalId, .SkinId = AnimalMapper::GetSkinObject(animalId, id) ? id : animalId}};
    }
    const AnimalRigConfig bare = AnimalRigConfig::Of(ghostId);
    AnimalRigConfig rig = bare;
    if (ItemKinds::IsHat(id) && AnimalMapper::GetHeadAccessory(id)) rig.HeadId = id;
    if (ItemKinds::IsEyewear(id) && AnimalMapper::GetFaceAccessory(id)) rig.FacewearId = id;
    if (ItemKinds::IsChest(id) && AnimalMapper::GetBodyAccessory(id)) rig.BodyId = id;
    if (ItemKinds::IsFeet(id) && AnimalMapper::GetFeetAccessory(id)) rig.FeetId = id;
    // An id of another kind, or one without an object, has changed nothing in the rig, and so
    // gives no subject.
    if (rig == bare) return {};
    return Subject{rig, Framing::Worn};
}

void ModelIcon::SetProduct(int productId) { Show(SubjectOf(productId)); }

void ModelIcon::Show(const std::optional<Subject>& subject) {
    // OnCreate then doesn't put the loaded product over a subject that was shown before it.
    _productId = 0;
    // Showing the same subject again keeps its picture. Build relies on the clearing: where there
    // is a picture, there is a subject.
    if (Change(_subject, subject)) _picture = nullptr;
}

void ModelIcon::OnCreate() {
    if (_productId != 0) SetProduct(_productId);
}

void ModelIcon::OnEnable() {
    Graphic::OnEnable();
    StartDrawing();
}

void ModelIcon::OnDisable() {
    Graphic::OnDisable();
    StopDrawing();
}

void ModelIcon::Build(MeshBuilder& builder) {
    if (!_picture) return;
    const float side = std::min(builder.Area.Size.X, builder.Area.Size.Y);
    const Rect square = Rect{builder.Area.Center(), {}}.Grown(side / 2);
    if (_subject->Shows == Framing::Portrait) return AddDisc(builder, square, _picture->GetSurface());
    builder.AddQuad(square, {_picture->GetSurface()}, {}, Color::White);
}

void ModelIcon::DrawPicture() {
    if (!_subject || !IsInSight(*GetObject())) return;
    // IsInSight has made sure that there is a root canvas.
    const Vector2 size = GetTransform().GetSize() * Canvas::FindRoot(GetObject())->GetScaleFactor();
    Subject wanted = *_subject;
    // Powers of two let icons of similar size share a picture: 100 by 120 pixels give 110, and
    // then 128.
    wanted.Texels =
        static_cast<int>(std::bit_ceil(unsigned(std::clamp(std::min(size.X, size.Y) * 1.1f, 32.0f, 512.0f))));
    if (_picture && _picture->GetWidth() == wanted.Texels) return;
    // Until the new size is there, the picture in the old one stays.
    if (const auto picture = FindOrDrawIcon(wanted)) Change(_picture, picture);
}

}  // namespace Vantrell::Game
