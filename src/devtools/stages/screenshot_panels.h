// The two panels of the screenshot tool: how the animal stands, and how the camera sees it.
// Their controls call Apply whenever they change.
#pragma once

#include <filesystem>
#include <set>
#include <string>

#include "avatars/render/model_picture.h"
#include "devtools/controls/option_picker.h"
#include "devtools/controls/slider.h"
#include "platform/canvas/image.h"
#include "platform/drawing/camera.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell {
class Animator;
}

namespace Vantrell::Game {

class QelmButton;

// A preset. Sliders go from 0 to 1, and texts are options of their pickers.
struct ScreenshotToolSettings {
    std::string _name;
    float _resMultiplier = 1;
    int _msaa = 4;
    int _frameWidth = 512, _frameHeight = 512;
    float _zoomSliderValue = 0.5f;
    std::string _projection = "Orthographic";
    std::string _bodypartFocus = "All";
    Vector2 _position{0.5f, 0.5f};
    Vector3 _rotation{0.5f, 0.5f, 0.5f};
    std::string _savingPath = "screenshots";

    static constexpr auto Fields() {
        using Self = ScreenshotToolSettings;
        return FieldList(Field<&Self::_name>(), Field<&Self::_resMultiplier>(), Field<&Self::_msaa>(),
                         Field<&Self::_frameWidth>(), Field<&Self::_frameHeight>(), Field<&Self::_zoomSliderValue>(),
                         Field<&Self::_projection>(), Field<&Self::_bodypartFocus>(), Field<&Self::_position>(),
                         Field<&Self::_rotation>(), Field<&Self::_savingPath>());
    }
};

class AnimalSettings final : public Component {
public:
    static const ObjectType<AnimalSettings> Type;

    void Show(const Qelm::AnimalState& state);  // built anew, with all its parts
    void Take(const ScreenshotToolSettings& preset);

    void Apply();
    void ApplyPose();
    void RemoveBodypart();
    void ResetAnimalTransform();

private:
    void Place(Vector2 position, Vector3 rotation);
    void ShowParts();
    void ShowOutline();

    Ref<SceneObject> _stand;
    Ref<Slider> _positionX, _positionY, _rotationX, _rotationY, _rotationZ, _animationSlider, _outlineScale;
    Ref<OptionPicker> _bodyPartFocusDropdown, _removeBodyPartDropdown, _animationDropdown;
    Ref<QelmButton> _screenshotPoseToggle, _outlineColourToggle;
    float _sliderMoveAnimalAmount = 6;
    Color _outlineColor = Color::White;

    Ref<Animator> _animal;
    std::vector<std::string> _removedParts;
    std::set<std::string_view> _partsAsBuilt;  // an outfit may hide some
};

// Draws what stands before its camera into a square image, and captures parts of that.
class CameraSettings final : public Component, private LivePicture {
public:
    static const ObjectType<CameraSettings> Type;

    void Take(const ScreenshotToolSettings& preset);
    void Apply();

    // The frame is in the image's coordinates. False, and the log says why, when no file was written.
    bool Capture(Rect frame, const std::filesystem::path& file);

private:
    void OnCreate() override;
    void OnEnable() override { StartDrawing(); }
    void OnDisable() override { StopDrawing(); }
    void DrawPicture() override;
    void Draw(ModelPicture& picture, Rect part);

    Ref<Camera> _camera;  // disabled; it only says what is seen
    Ref<SceneObject> _stand;
    Ref<TextureImage> _image;
    Ref<OptionPicker> _resMultiplierDropdown, _msaaDropdown, _cameraProjectionModeDropdown;
    Ref<Slider> _zoomSlider;
    std::vector<float> _resMultipliers;

    float _defaultOrthoSize = 0, _defaultFieldOfView = 0;
    ModelPicture _view;
};

}  // namespace Vantrell::Game
