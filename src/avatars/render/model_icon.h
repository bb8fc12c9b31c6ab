// A look that shows a still picture made from the models: an animal, a skin or a thing to wear by its item id, or the
// portrait of a dressed animal. Each is drawn once, as soon as its meshes are there, and shared by all who show it.
//   "look": {"component": "ModelIcon", "_productId": 3003}
#pragma once

#include "avatars/builder/animal_mesh.h"
#include "avatars/render/model_picture.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/mirroring.h"

namespace Vantrell::Game {

class ModelIcon final : public Graphic, public StaysUpright, private LivePicture {
public:
    static const ObjectType<ModelIcon> Type;

    enum class Framing : uint8_t { Whole, Portrait, Worn };  // Worn leaves out the wearer, as far as that can be done
    struct Subject {
        AnimalRigConfig Rig;
        Framing Shows = Framing::Whole;
        int Texels = 0;
        auto operator<=>(const Subject&) const = default;
    };

    static bool CanShow(int productId) { return SubjectOf(productId).has_value(); }

    void SetProduct(int productId);  // what it can't show leaves it empty
    void SetPortrait(const Qelm::AnimalState& state) { Show(Subject{AnimalRigConfig::Of(state), Framing::Portrait}); }
    void SetAnimal(const Qelm::AnimalState& state) { Show(Subject{AnimalRigConfig::Of(state)}); }
    float GetMirrorLine() const override { return GetTransform().GetRect().Center().X; }

private:
    static std::optional<Subject> SubjectOf(int productId);

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void Build(MeshBuilder& builder) override;
    void DrawPicture() override;
    void Show(const std::optional<Subject>& subject);

    int _productId = 0;
    std::optional<Subject> _subject;
    std::shared_ptr<RenderTarget> _picture;
};

}  // namespace Vantrell::Game
