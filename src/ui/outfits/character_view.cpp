// For scene files: the stage of the animals' screens. A frame that glides to where a tab has room for the animal, what
// keeps that animal dressed, and the podium that it steps on to show how it wins.
#include "avatars/presenter/drag_to_rotate.h"
#include "avatars/presenter/ui_animal.h"
#include "model/items/animals.h"
#include "model/storage.h"
#include "platform/frame/routine.h"
#include "platform/objects/object_fields.h"
#include "platform/tweens/place_tweens.h"
#include "ui/animals/shown_animal.h"

namespace Vantrell::Game {

class CharacterView final : public Component {
public:
    static const ObjectType<CharacterView> Type;

    void RequestTransition(const Transform& target) { RequestTransition(target, _animDuration); }

private:
    void OnStart() override {
        if (_startingContainer) RequestTransition(*_startingContainer, 0);
    }

    // From wherever it is, also half-way to another target.
    void RequestTransition(const Transform& target, float seconds) {
        Transform& frame = GetTransform();
        KillTweens(frame);
        TweenSizeDelta(frame, target.GetSize(), seconds).SetEase(_animEase);
        TweenPosition(frame, target.GetPosition(), seconds).SetEase(_animEase);
        if (seconds <= 0) CompleteTweens(frame);
    }

    Ref<Transform> _startingContainer;
    Ease _animEase = Ease::OutSine;
    float _animDuration = 0.5f;
};

const ObjectType<CharacterView> CharacterView::Type{
    "CharacterView",
    Field<&CharacterView::_startingContainer>(),
    Field<&CharacterView::_animEase>(),
    Field<&CharacterView::_animDuration>(),
};

// Calls the frame onto a rectangle whenever it becomes active.
class CharacterViewRequest final : public Component {
public:
    static const ObjectType<CharacterViewRequest> Type;

private:
    void OnEnable() override { StartRoutine(UpdateRenderer()); }

    Routine UpdateRenderer() {
        co_await NextFrame();  // in which the layout of the tab settles
        if (_renderer && _characterRect) _renderer->RequestTransition(*_characterRect);
    }

    Ref<CharacterView> _renderer;
    Ref<Transform> _characterRect;
};

const ObjectType<CharacterViewRequest> CharacterViewRequest::Type{
    "CharacterViewRequest",
    Field<&CharacterViewRequest::_renderer>(),
    Field<&CharacterViewRequest::_characterRect>(),
};

// Shows the animal of its screen as the model has it.
class CustomizeAvatarRenderer final : public Component {
public:
    static const ObjectType<CustomizeAvatarRenderer> Type;

private:
    void OnStart() override {
        const auto update = [this, shownId = GetShownAnimal().id](int animalId) {
            if (animalId == shownId) _uiAnimal->Show(Storage::Animals->Get(animalId));
        };
        _outfits = Storage::Animals->OnOutfitChanged.Subscribe(update);
        update(GetShownAnimal().id);
    }
    void OnDestroy() override { _outfits.End(); }

    Ref<UIAnimal> _uiAnimal;
    Subscription _outfits;
};

const ObjectType<CustomizeAvatarRenderer> CustomizeAvatarRenderer::Type{
    "CustomizeAvatarRenderer", Required<&CustomizeAvatarRenderer::_uiAnimal>()};

// Shows the working copy of the open editor.
class AnimalUpgradeOutfitAvatarRenderer final : public Component {
public:
    static const ObjectType<AnimalUpgradeOutfitAvatarRenderer> Type;

private:
    void OnStart() override {
        AnimalEditor* editor = AnimalEditor::Find();
        if (!editor) return;
        const auto update = [this, editor] { _uiAnimal->Show(editor->GetAnimalState()); };
        _edits = editor->OnOutfitChanged.Subscribe(update);
        update();
    }
    void OnDestroy() override { _edits.End(); }

    Ref<UIAnimal> _uiAnimal;
    Subscription _edits;
};

const ObjectType<AnimalUpgradeOutfitAvatarRenderer> AnimalUpgradeOutfitAvatarRenderer::Type{
    "AnimalUpgradeOutfitAvatarRenderer", Required<&AnimalUpgradeOutfitAvatarRenderer::_uiAnimal>()};

// Off the podium a finger turns the animal; on it, the animal faces its audience.
class OutfitPodiumController final : public Component {
public:
    static const ObjectType<OutfitPodiumController> Type;

    void SetPodium() { Place(*_podiumParent, true); }
    void SetNoPodium() {
        Place(*_noPodiumParent, false);
        _dragToRotate->OnEndDrag({});
    }

private:
    void OnCreate() override { SetNoPodium(); }

    void OnLateFrame() override {
        if (!_podium->IsActive() || !Animal->HasGeneratedAvatar()) return;
        Animal->GetAvatarRenderHelper().GetAvatar()->GetTransform().SetLocalRotation(
            Quaternion::FromEuler(_rotationOnPodium));
    }

    void Place(SceneObject& parent, bool isOnPodium) {
        if (Animal->GetObject()->GetParent() != &parent) Animal->GetObject()->SetParent(&parent, KeepPlace::InParent);
        _podium->SetActive(isOnPodium);
        _dragToRotateContainer->SetActive(!isOnPodium);
    }

    Ref<UIAnimal> Animal;
    Ref<SceneObject> _podium, _noPodiumParent, _podiumParent, _dragToRotateContainer;
    Ref<DragToRotate> _dragToRotate;
    Vector3 _rotationOnPodium{0, 180, 0};
};

const ObjectType<OutfitPodiumController> OutfitPodiumController::Type{
    "OutfitPodiumController",
    Required<&OutfitPodiumController::Animal>(),
    Required<&OutfitPodiumController::_podium>(),
    Required<&OutfitPodiumController::_noPodiumParent>(),
    Required<&OutfitPodiumController::_podiumParent>(),
    Required<&OutfitPodiumController::_dragToRotateContainer>(),
    Required<&OutfitPodiumController::_dragToRotate>(),
    Field<&OutfitPodiumController::_rotationOnPodium>(),
    Operation<&OutfitPodiumController::SetPodium>(),
    Operation<&OutfitPodiumController::SetNoPodium>(),
};

}  // namespace Vantrell::Game
