/*
 * Builds one animal below a stand, poses it, and draws it both live and into PNG files. The
 * controls hold the settings: each Take writes a preset into them and then applies it, and Apply
 * works everything out again from what the controls say. Show has to come first on the animal's
 * side, because placing, posing and hiding parts do nothing until an animal is built. On the
 * camera's side the live view and Capture go through the same Draw and differ only in the target
 * and in the part of the image they ask for.
 */
#include "devtools/stages/screenshot_panels.h"

#include <algorithm>

#include "avatars/builder/animal_builder.h"
#include "avatars/motion/avatar_scene_animator.h"
#include "avatars/render/outline_factory.h"
#include "foundation/format.h"
#include "foundation/log.h"
#include "foundation/text/numbers.h"
#include "foundation/whole_file.h"
#include "platform/animation/animator.h"
#include "platform/canvas/canvas.h"
#include "platform/drawing/render_target.h"
#include "platform/gpu/gpu.h"
#include "platform/objects/object_fields.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

namespace {

// Ties each part's name to its renderer and to the focus that shows it, so focus "Head" shows
// head, ears and eyes. The names are literals, which live as long as the program, so _partsAsBuilt
// may keep views of them.
constexpr struct {
    std::string_view Name;
    AnimalMesh::PartRenderer AnimalMesh::BodyParts::*Renderer;
    std::string_view Focus;  // that shows it, besides "All"
} animalParts[] = {
    {"Head", &AnimalMesh::BodyParts::Head, "Head"}, {"Ears", &AnimalMesh::BodyParts::Ears, "Head"},
    {"Eyes", &AnimalMesh::BodyParts::Eyes, "Head"}, {"Body", &AnimalMesh::BodyParts::Body, "Body"},
    {"Tail", &AnimalMesh::BodyParts::Tail, "Body"}, {"Feet", &AnimalMesh::BodyParts::Feet, "Feet"},
};

}  // namespace

const ObjectType<AnimalSettings> AnimalSettings::Type{
    "AnimalSettings",
    Required<&AnimalSettings::_stand>(),
    Required<&AnimalSettings::_positionX>(),
    Required<&AnimalSettings::_positionY>(),
    Required<&AnimalSettings::_rotationX>(),
    Required<&AnimalSettings::_rotationY>(),
    Required<&AnimalSettings::_rotationZ>(),
    Required<&AnimalSettings::_animationSlider>(),
    Required<&AnimalSettings::_outlineScale>(),
    Required<&AnimalSettings::_bodyPartFocusDropdown>(),
    Required<&AnimalSettings::_removeBodyPartDropdown>(),
    Required<&AnimalSettings::_animationDropdown>(),
    Required<&AnimalSettings::_screenshotPoseToggle>(),
    Required<&AnimalSettings::_outlineColourToggle>(),
    Field<&AnimalSettings::_sliderMoveAnimalAmount>(),
    Field<&AnimalSettings::_outlineColor>(),
    Operation<&AnimalSettings::Apply>(),
    Operation<&AnimalSettings::ApplyPose>(),
    Operation<&AnimalSettings::RemoveBodypart>(),
    Operation<&AnimalSettings::ResetAnimalTransform>(),
};

// An id of 0 clears the stand. When any other id fails to build, the method returns before the old
// animal is destroyed, so that one stays in place.
void AnimalSettings::Show(const Qelm::AnimalState& state) {
    const bool wantsNone = state.id == 0;
    SceneObject* built = wantsNone ? nullptr : AnimalBuilder(state).DisableMeshCombine().Build();
    if (!built && !wantsNone) return;
    if (_animal) _animal->GetObject()->DestroyNow();
    if (!built) return;
    auto* life = built->AddComponent<AvatarSceneAnimator>();
    life->AllowIdleAnimations = false;
    life->Set(built->GetComponent<AnimalMesh>()->GetRigConfig().AnimalId);
    TakeRenderersBelow(*built);
    built->SetParent(_stand, KeepPlace::InParent);
    _animal = built->GetComponent<Animator>();
    // Removals and the as-built set describe one animal only, so both start empty for the new one.
    _removedParts.clear();
    _partsAsBuilt.clear();
    for (const auto& part : animalParts) {
        const auto& renderer = built->GetComponent<AnimalMesh>()->AnimalRenderers.*part.Renderer;
        // This has to be noted before Apply below switches renderers on and off, since focus
        // "Default" later returns to exactly this set.
        if (renderer && renderer->IsEnabled()) _partsAsBuilt.insert(part.Name);
    }

    // Read before the options are replaced, so that the new animal can take up the same pose if it
    // has a state of that name.
    const std::string pose = _animationDropdown->GetText();
    std::vector<OptionPicker::Option> poses;
    // Without a controller the picker is left with an empty list. Only the states of the first
    // layer are offered, which fits ApplyPose, as it plays on layer 0.
    if (const AnimationController* controller = _animal->GetController()) {
        for (const ControllerState& one : controller->Layers.front().States) poses.push_back({one.Name});
    }
    _animationDropdown->SetOptions(std::move(poses));
    _animationDropdown->SelectByText(pose);
    Apply();
    ApplyPose();
}

// The focus is chosen before Place, whose Apply reads it to show the parts, and the pose switch is
// on before ApplyPose reads it. The pose, its slider and the outline controls are not part of a
// preset and keep their values.
void AnimalSettings::Take(const ScreenshotToolSettings& preset) {
    _bodyPartFocusDropdown->SelectByText(preset._bodypartFocus);
    _screenshotPoseToggle->SetSwitch(true);
    Place(preset._position, preset._rotation);
    ApplyPose();
}

// 0.5 is the middle of each slider and counts as no offset, so the animal stands at the stand's
// origin and faces the camera.
void AnimalSettings::ResetAnimalTransform() { Place({0.5f, 0.5f}, {0.5f, 0.5f, 0.5f}); }

// The sliders are set silently and Apply runs once at the end; otherwise it would also run in
// between, with some values new and others still old.
void AnimalSettings::Place(Vector2 position, Vector3 rotation) {
    _positionX->SetValueWithoutNotify(position.X);
    _positionY->SetValueWithoutNotify(position.Y);
    _rotationX->SetValueWithoutNotify(rotation.X);
    _rotationY->SetValueWithoutNotify(rotation.Y);
    _rotationZ->SetValueWithoutNotify(rotation.Z);
    Apply();
}

void AnimalSettings::Apply() {
    if (!_animal) return;
    constexpr Vector3 facingTheCamera{0, 180, 0};
    // Turns a slider's 0 to 1 into -0.5 to 0.5. With a move amount of 6, a position of 0.75
    // becomes 0.25 * 6 = 1.5; a rotation of 0.75 becomes 0.25 * 360 = 90 degrees on top of facing
    // the camera.
    const auto offCentre = [](const Slider* slider) { return slider->GetValue() - 0.5f; };
    Transform& place = _animal->GetTransform();
    place.SetLocalPosition(Vector3(offCentre(_positionX), offCentre(_positionY), 0) * _sliderMoveAnimalAmount);
    place.SetLocalRotation(Quaternion::FromEuler(
        facingTheCamera + Vector3(offCentre(_rotationX), offCentre(_rotationY), offCentre(_rotationZ)) * 360));
    // Parts come before the outline, because ShowOutline reaches only the active renderers and
    // would miss a part that is switched on after it.
    ShowParts();
    ShowOutline();
}

// A pose stands still at the slider's moment.
void AnimalSettings::ApplyPose() {
    if (!_animal) return;
    const bool poses = _screenshotPoseToggle->IsSwitchOn();
    for (Animator* animator : _animal->GetComponent<AvatarSceneAnimator>()->GetAnimators()) {
        // Speed 0 holds the chosen state at the slider's value. With the switch off, "Idle" starts
        // from 0 and runs at normal speed.
        animator->Speed = poses ? 0 : 1;
        animator->Play(poses ? _animationDropdown->GetText() : "Idle", 0, poses ? _animationSlider->GetValue() : 0);
    }
}

// Removing the same part twice does no harm, as ShowParts only asks whether the name occurs at
// all.
void AnimalSettings::RemoveBodypart() {
    _removedParts.push_back(_removeBodyPartDropdown->GetText());
    ShowParts();
}

void AnimalSettings::ShowParts() {
    if (!_animal) return;
    const std::string focus = _bodyPartFocusDropdown->GetText();
    // "Default" also forgets the removals, so a later change to "All" shows those parts again.
    if (focus == "Default") _removedParts.clear();
    const AnimalMesh& mesh = *_animal->GetComponent<AnimalMesh>();
    for (const auto& part : animalParts) {
        // A removal outweighs the focus: with "Ears" removed, focus "Head" leaves the head and
        // eyes. A focus that matches nothing hides all the parts in the table.
        const bool isRemoved = std::ranges::count(_removedParts, part.Name) > 0;
        if (const auto& renderer = mesh.AnimalRenderers.*part.Renderer)
            renderer->SetEnabled(!isRemoved && (focus == "Default" ? _partsAsBuilt.contains(part.Name)
                                                                   : focus == "All" || focus == part.Focus));
    }
}

// Relies on its caller, Apply, to have checked that there is an animal. The slider spans
// thicknesses from 0 to 0.1, so 0.5 gives 0.05.
void AnimalSettings::ShowOutline() {
    constexpr float thickest = 0.1f;
    const AnimalMesh& mesh = *_animal->GetComponent<AnimalMesh>();
    const auto renderers = mesh.GetAllActiveRenderers();
    // With the switch off the colour comes from the mesh's own parameters, so the custom colour
    // can be undone without building the animal again.
    OutlineFactory::SetOutlineColor(
        renderers, _outlineColourToggle->IsSwitchOn() ? _outlineColor : mesh.RenderingParams.OutlineColor);
    OutlineFactory::SetOutlineThickness(renderers, _outlineScale->GetValue() * thickest);
}

const ObjectType<CameraSettings> CameraSettings::Type{
    "CameraSettings",
    Required<&CameraSettings::_camera>(),
    Required<&CameraSettings::_stand>(),
    Required<&CameraSettings::_image>(),
    Required<&CameraSettings::_resMultiplierDropdown>(),
    Required<&CameraSettings::_msaaDropdown>(),
    Required<&CameraSettings::_cameraProjectionModeDropdown>(),
    Required<&CameraSettings::_zoomSlider>(),
    Required<&CameraSettings::_resMultipliers>(),
    Operation<&CameraSettings::Apply>(),
};

// Keeps the camera's original size and angle, because Apply overwrites both and must scale from
// the originals; otherwise each zoom would multiply the one before.
void CameraSettings::OnCreate() {
    _defaultOrthoSize = _camera->OrthographicSize;
    _defaultFieldOfView = _camera->FieldOfView;
    std::vector<OptionPicker::Option> options;
    // The options follow the order of _resMultipliers, since Capture uses the picker's index to
    // look up the multiplier. Take finds an option by its text, so both formats have to stay the
    // same.
    for (const float multiplier : _resMultipliers) options.push_back({Format("Resolution: {0}x", multiplier)});
    _resMultiplierDropdown->SetOptions(std::move(options));

    const Vector2 size = _image->GetTransform().GetSize();
    _view.Resize(static_cast<int>(size.X), static_cast<int>(size.Y));
    _camera->Target = _view.GetPlain();
    _image->SetTexture(_view.GetFinished());
}

void CameraSettings::Take(const ScreenshotToolSettings& preset) {
    _resMultiplierDropdown->SelectByText(Format("Resolution: {0}x", preset._resMultiplier));
    _msaaDropdown->SelectByText(std::to_string(preset._msaa));
    _zoomSlider->SetValueWithoutNotify(preset._zoomSliderValue);
    _cameraProjectionModeDropdown->SelectByText(preset._projection);
    Apply();
}

void CameraSettings::Apply() {
    // A slider at 0.5 gives a factor of 1, the camera as it was set up; 1 doubles what is seen, so
    // the animal looks smaller. The floor of 0.01 keeps the factor at 0.02 or more, so the view
    // never shrinks to nothing.
    const float zoom = 2 * std::max(_zoomSlider->GetValue(), 0.01f);
    _camera->OrthographicSize = zoom * _defaultOrthoSize;
    _camera->FieldOfView = zoom * _defaultFieldOfView;
    _camera->IsOrthographic = _cameraProjectionModeDropdown->GetText() == "Orthographic";
}

void CameraSettings::DrawPicture() { Draw(_view, _image->GetTransform().GetRect()); }

// Stretches the wanted part of the image over the whole picture. If the image is 1000 wide around
// 0 and the part 500 wide around 100, the scale is 2 and the shift (0 - 100) * 2 / 500 = -0.4. The
// part's centre, at 0.2 in clip space, lands on 0.2 * 2 - 0.4 = 0, and its right edge, at 0.7, on
// 1. The whole image as the part changes nothing.
void CameraSettings::Draw(ModelPicture& picture, Rect part) {
    const Rect whole = _image->GetTransform().GetRect();
    const Vector2 offCentre = (whole.Center() - part.Center()) * 2;
    const Matrix crop = Matrix::FromPlace({offCentre.X / part.Size.X, offCentre.Y / part.Size.Y, 0}, {},
                                          {whole.Size.X / part.Size.X, whole.Size.Y / part.Size.Y, 1});
    // Gathered anew at each drawing, since Show may have replaced the animal in the meantime.
    const std::vector<Renderer*> renderers = TakeRenderersBelow(*_stand);
    PrepareMeshes(renderers, MeshDetail::Fine);
    picture.Draw(renderers, crop * _camera->GetView().ToClipSpace);
}

bool CameraSettings::Capture(Rect frame, const std::filesystem::path& file) try {
    constexpr float longestSide = 8192;
    // A frame of 512 at a multiplier of 2 gives 1024 pixels. The multiplier adds only detail: Draw
    // crops by the frame itself and never sees the pixel size.
    const Vector2 size = frame.Size * _resMultipliers[_resMultiplierDropdown->GetIndex()];
    // Also stops a frame with a side of 0, which is what SetFrameSize makes of an unreadable
    // number.
    if (std::min(size.X, size.Y) < 1 || std::max(size.X, size.Y) > longestSide)
        throw std::runtime_error(Format("no picture can be {0} by {1}", size.X, size.Y));
    // A picture of its own, so that the live view keeps its size and its contents.
    ModelPicture picture;
    picture.Resize(static_cast<int>(size.X), static_cast<int>(size.Y),
                   ParseNumber<int>(_msaaDropdown->GetText()).value_or(1));
    Draw(picture, frame);
    std::filesystem::create_directories(file.parent_path());
    return ReplaceWholeFile(file, picture.GetFinished()->ReadPicture().ToPng());
} catch (const std::exception& exception) {
    Core::Log::Loggers::System.Error("Screenshot exception: {0}", exception.what());
    return false;
}

}  // namespace Vantrell::Game
