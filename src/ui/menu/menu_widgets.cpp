// For scene files: small parts of the main menu.
#include "model/account/player_account.h"
#include "model/storage.h"
#include "platform/canvas/canvas.h"
#include "platform/objects/object_fields.h"
#include "platform/text/text.h"
#include "widgets/screens/screen_arguments.h"

namespace Vantrell::Game {

// Moves and scales its object with the row of animals, so that they keep their place on the ground.
class MenuBackgroundPan final : public Component {
public:
    static const ObjectType<MenuBackgroundPan> Type;

private:
    // Both places are kept in the parent's units, which outlast a change of the window's size.
    Vector3 InParent(const Transform& other) const {
        return GetObject()->GetParent()->GetTransform().FromWorld(other.GetPosition());
    }

    void OnStart() override {
        Transform& place = GetTransform();
        // Taken first, as the line for _yPosition below uses its X.
        _targetStartPosition = InParent(*_target);
        _startScale = place.GetLocalScale();
        if (_yPosition)
            place.SetLocalPosition({_targetStartPosition.X, InParent(*_yPosition).Y, place.GetLocalPosition().Z});
        // Read after the object may have been moved above, since OnLateFrame adds the displacement
        // to this place.
        _startPosition = place.GetLocalPosition();
    }

    void OnLateFrame() override {
        if (_useDisplacement) {
            // Measured from the start and not from the last frame, so that no rounding errors add
            // up. If the target went from X 100 to 160 and the axis has X 0.5, the object stands
            // 30 to the right of its start.
            const Vector3 moved = InParent(*_target) - _targetStartPosition;
            const Vector3 along{moved.X * _displacementAxis.X, moved.Y * _displacementAxis.Y, 0};
            GetTransform().SetLocalPosition(_startPosition + along);
        }
        const Canvas* screen = Canvas::FindRoot(GetObject());
        // A view without height would mean a division by zero. The object then keeps the scale it
        // has.
        if (!_useScale || !screen || !_soloView || _soloView->GetSize().Y <= 0) return;
        // On a canvas 1200 high with a reference of 1000 this is 1.2. With a target 300 high and a
        // solo view of 600, the scale becomes 0.5 * 1.2 = 0.6 of the one at the start.
        const float taller = screen->GetTransform().GetSize().Y / screen->GetReferenceSize().Y;
        GetTransform().SetLocalScale(_startScale * (_target->GetSize().Y / _soloView->GetSize().Y * taller));
    }

    Ref<Transform> _target, _soloView;
    Ref<Transform> _yPosition;  // if any, it begins at this height, in line with the target
    bool _useDisplacement = true, _useScale = true;
    // For each direction, 1 follows the target fully and 0 stays put.
    Vector2 _displacementAxis{1, 1};

    Vector3 _startPosition, _startScale, _targetStartPosition;
};

const ObjectType<MenuBackgroundPan> MenuBackgroundPan::Type{
    "MenuBackgroundPan",
    Required<&MenuBackgroundPan::_target>(),
    Field<&MenuBackgroundPan::_soloView>(),
    Field<&MenuBackgroundPan::_yPosition>(),
    Field<&MenuBackgroundPan::_useDisplacement>(),
    Field<&MenuBackgroundPan::_useScale>(),
    Field<&MenuBackgroundPan::_displacementAxis>(),
};

// Shows the account's level and follows its changes while enabled.
class SetAccountLevelUI final : public Component {
public:
    static const ObjectType<SetAccountLevelUI> Type;

private:
    void OnEnable() override {
        _changes = Storage::Account->OnLevelChangedEvent.Subscribe([this](int level) { Show(level); });
        // The event tells only of changes, so the present level is fetched here, with those missed
        // while disabled.
        Show(Storage::Account->Level());
    }
    void OnDisable() override { _changes.End(); }
    void Show(int level) {
        if (_level) _level->SetText(std::to_string(level));
    }

    Ref<Text> _level;
    Subscription _changes;
};

const ObjectType<SetAccountLevelUI> SetAccountLevelUI::Type{"SetAccountLevelUI", Field<&SetAccountLevelUI::_level>()};

class OpenOwnProfile final : public Component {
public:
    static const ObjectType<OpenOwnProfile> Type;
    // The id is read at each call, so it is that of the account in use at that moment.
    void Open() { OpenScreen(PlayerProfileArguments{Storage::Account->PlayerId(), false, {}}); }
};

const ObjectType<OpenOwnProfile> OpenOwnProfile::Type{"OpenOwnProfile", Operation<&OpenOwnProfile::Open>()};

}  // namespace Vantrell::Game
