// For scene files: the small parts of the animals' screen that follow the carousel.
#include <algorithm>

#include "app/screens/scene_manager.h"
#include "avatars/carousel/avatar_scroll_view.h"
#include "model/account/onboarding_steps.h"
#include "model/account/player_account.h"
#include "model/hooks.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/season/events.h"
#include "model/storage.h"
#include "platform/canvas/canvas_group.h"
#include "platform/canvas/image.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"

namespace Vantrell::Game {

// For controls that only make sense while an animal of the player's rests in the middle.
class HideIfScrollingView final : public Component {
public:
    static const ObjectType<HideIfScrollingView> Type;

private:
    // Raises an event only when the state changes, so the scene's handlers don't run in each
    // frame.
    void OnFrame() override {
        // Waits until an animal has come into focus for the first time. Before that the carousel
        // is still settling, and the controls would be hidden at once.
        if (!_initialized) {
            _initialized = _scrollView->HasSomethingInFocus();
            return;
        }
        const bool hides = _scrollView->MovingScrollView() || !_scrollView->CanCustomizeAnimalInFocus();
        // The exchange stores the new state and compares the old one with it.
        if (std::exchange(_hidden, hides) != hides) (hides ? _onHide : _onShow).Raise();
    }

    Ref<AvatarScrollView> _scrollView;
    AuthoredEvent<> _onShow, _onHide;
    // _hidden starts as false and no event tells the scene so, which means the controls have to be
    // visible in the template to begin with.
    bool _hidden = false, _initialized = false;
};

const ObjectType<HideIfScrollingView> HideIfScrollingView::Type{
    "HideIfScrollingView",
    Required<&HideIfScrollingView::_scrollView>(),
    Field<&HideIfScrollingView::_onShow>(),
    Field<&HideIfScrollingView::_onHide>(),
};

// One image with its two pictures. SetImageSpriteIfCurrent unpacks the members by position, so
// their order has to match the names in its loop.
struct ImageSpriteTarget {
    Ref<Image> Target;
    Ref<Sprite> Default, IfCurrent;

    static constexpr auto Fields() {
        using Self = ImageSpriteTarget;
        return FieldList(Field<&Self::Target>(), Field<&Self::Default>(), Field<&Self::IfCurrent>());
    }
};

// Other pictures while the animal in focus is the selected one.
class SetImageSpriteIfCurrent final : public Component {
public:
    static const ObjectType<SetImageSpriteIfCurrent> Type;

private:
    void OnFrame() override {
        const auto& inFocus = _scrollView->GetAnimalInFocus();
        // While the carousel moves nothing is in focus, and the images keep their last picture
        // instead of flickering.
        if (!inFocus) return;
        for (const auto& [image, usual, ifCurrent] : _targets) {
            // Compared anew in each frame, so the picture also changes when the player selects
            // another animal without scrolling.
            image->SetSprite(inFocus->id == Storage::Animals->AnimalId() ? ifCurrent : usual);
            // A picture may be left empty on purpose to hide the image in that state. The image is
            // switched on again once it has a sprite.
            image->SetEnabled(image->GetSprite() != nullptr);
        }
    }

    Ref<AvatarScrollView> _scrollView;
    std::vector<ImageSpriteTarget> _targets;
};

const ObjectType<SetImageSpriteIfCurrent> SetImageSpriteIfCurrent::Type{
    "SetImageSpriteIfCurrent", Required<&SetImageSpriteIfCurrent::_scrollView>(),
    Field<&SetImageSpriteIfCurrent::_targets>()};

// Other words while the animal in focus is the selected one.
class SetTermIfCurrent final : public Component {
public:
    static const ObjectType<SetTermIfCurrent> Type;

private:
    void OnFrame() override {
        const auto& inFocus = _scrollView->GetAnimalInFocus();
        // Keeps the last words while nothing is in focus.
        if (!inFocus) return;
        const TermName& term = inFocus->id == Storage::Animals->AnimalId() ? _ifCurrent : _usual;
        // Sets the term only if it differs, as this runs in each frame and the label would
        // otherwise be given the same text over and over.
        if (_label->GetTerm() != term) _label->SetTerm(term);
    }

    Ref<AvatarScrollView> _scrollView;
    Ref<LocalizedText> _label;
    TermName _usual, _ifCurrent;
};

// The scroll view and the label are Required because OnFrame uses both without a null test.
const ObjectType<SetTermIfCurrent> SetTermIfCurrent::Type{
    "SetTermIfCurrent",
    Required<&SetTermIfCurrent::_scrollView>(),
    Required<&SetTermIfCurrent::_label>(),
    Field<&SetTermIfCurrent::_usual>(),
    Field<&SetTermIfCurrent::_ifCurrent>(),
};

// Shows its bubble while animals are on loan that the player has neither seen nor got, unless a prompt comes first.
class FreeAnimalRotationBubbleChecker final : public Component {
public:
    static const ObjectType<FreeAnimalRotationBubbleChecker> Type;

private:
    // Listens from creation to destruction, so a change also reaches the checker while it is
    // disabled.
    void OnCreate() override {
        // Takes any arguments, so one callback fits events that pass different ones, and ignores
        // them because CheckBubble reads the state afresh.
        const auto check = [this](auto&&...) { CheckBubble(); };
        _changes.push_back(Storage::Animals->OnSeenFreeAnimalTryout.Subscribe(check));
        _changes.push_back(Storage::Account->OnCurrentRunnersRoadStepChangedEvent.Subscribe(check));
        _changes.push_back(Storage::Account->OnCompletedRunnersRoadEvent.Subscribe(check));
    }
    void OnStart() override { CheckBubble(); }
    // The callbacks hold a pointer to this object and must not outlive it.
    void OnDestroy() override { _changes.clear(); }

    // Changes only the alpha, so the bubble's object stays active. Without a canvas group this
    // does nothing.
    void SetBubbleActive(bool isActive) {
        if (_bubbleCanvasGroup) _bubbleCanvasGroup->SetAlpha(isActive ? 1 : 0);
    }

    void CheckBubble() {
        // Hidden first, so that each early return below leaves the bubble out of sight.
        SetBubbleActive(false);
        if (SceneManager::IsRacing()) return;
        // A single prompt that is due for any onboarding step is enough to hold the bubble back.
        // It can return when a later event runs the check again.
        if (std::ranges::any_of(OnboardingSettingUtils::AllSteps(), Current<Hooks>().QualifiesForPrompt)) return;
        if (!Storage::Account->HasUnlockedFreeAnimalRotation) return;
        const auto event = Storage::Events->TryGetActiveEventOfType<Qelm::LiveEvents::AnimalTryoutEvent>();
        if (!event || Storage::Animals->HasSeenAnimalTryoutSelections(*event)) return;
        const auto isOwned = [](const auto& animal) { return Storage::Inventory->HasItem(animal.animalId); };
        // If the player owns each animal on loan there is nothing to point to, so the event is
        // marked as seen and later checks stop one step earlier. An event with an empty list is
        // treated the same way.
        if (std::ranges::all_of(event->animals, isOwned))
            return Storage::Animals->SetHasSeenAnimalTryoutSelections(*event);
        SetBubbleActive(true);
    }

    // Optional, and tested in SetBubbleActive.
    Ref<CanvasGroup> _bubbleCanvasGroup;
    std::vector<Subscription> _changes;
};

const ObjectType<FreeAnimalRotationBubbleChecker> FreeAnimalRotationBubbleChecker::Type{
    "FreeAnimalRotationBubbleChecker", Field<&FreeAnimalRotationBubbleChecker::_bubbleCanvasGroup>()};

}  // namespace Vantrell::Game
