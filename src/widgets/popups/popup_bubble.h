// The speech bubble that explains an element: a title, descriptions, an icon and up to three buttons, all optional.
// It comes and goes with the sequencers tagged "In" and "Out", the second of which ends in OnTweenOutComplete, and
// hides itself when its time is up or the player touches something else. While a dialogue lies over it, its time stands
// still; that of a question, which can be accepted, does so under any other screen, too. Screens place one, or take one
// from PopupFactory.
#pragma once

#include <functional>
#include <limits>
#include <optional>
#include <string>

#include "platform/text/localized_text.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

// It takes presses itself, or they would reach the button that it hangs on.
class PopupBubble final : public Component, public Selectable, public PointerHandler {
public:
    static const ObjectType<PopupBubble> Type;
    using Term = std::optional<std::string>;  // none hides the label; an empty one doesn't
    using Action = std::function<void()>;     // none hides the button

    // Empties it for another use, and gives it its template's duration again.
    PopupBubble& Refresh();

    PopupBubble& SetTitleTerm(const Term& term) { return SetTerm(_title, term); }
    PopupBubble& SetDescriptionTerm(const Term& term) { return SetTerm(_description, term); }
    PopupBubble& SetDescription2Term(const Term& term) { return SetTerm(_description2, term); }
    // Show the terms that the labels have.
    PopupBubble& SetTitleTerm() { return ShowOwnTerm(_title); }
    PopupBubble& SetDescriptionTerm() { return ShowOwnTerm(_description); }
    PopupBubble& SetDescription2Term() { return ShowOwnTerm(_description2); }
    PopupBubble& EnableDescription2(bool isEnabled);

    PopupBubble& SetTitleParams(const TermParameters& pairs) { return SetParams(_title, pairs); }
    PopupBubble& SetDescriptionParams(const TermParameters& pairs) { return SetParams(_description, pairs); }
    PopupBubble& SetDescription2Params(const TermParameters& pairs) { return SetParams(_description2, pairs); }
    PopupBubble& SetTitleParam(const std::string& name, const std::string& value);
    PopupBubble& SetDescriptionParam(const std::string& name, const std::string& value);
    PopupBubble& SetDescription2Param(const std::string& name, const std::string& value);

    PopupBubble& SetIcon(Sprite* sprite);  // none hides it
    PopupBubble& SetDuration(float seconds);

    PopupBubble& SetActions(Action onAccept, Action onReject, Action onOption);
    PopupBubble& SetAcceptAction(Action action) { return SetAction(OnAcceptEvent, std::move(action)); }
    PopupBubble& SetRejectAction(Action action) { return SetAction(OnRejectEvent, std::move(action)); }
    PopupBubble& SetOptionAction(Action action) { return SetAction(OnOptionEvent, std::move(action)); }

    void Show();
    // Moves to the element, as its child or not, and shows. When it is there already, it goes at once instead.
    void ShowAt(SceneObject* element);
    void ShowAt_NoParent(SceneObject* element);
    void Hide();
    void ForceHide();  // without the animation
    void OnTweenOutComplete() { ForceHide(); }

    // What its buttons call.
    void Accept() { Answer(OnAcceptEvent); }
    void Reject() { Answer(OnRejectEvent); }
    void Option() { Answer(OnOptionEvent); }

    bool IsVisible() const;
    bool IsShown() const { return _active; }  // from Show until it begins to hide
    SceneObject* GetTarget() const { return _target; }
    // Where it would have to stand in the world for the tip of its tail to lie on the element.
    Vector2 CalculatePosition(const SceneObject& element) const;
    Core::Sequencer* GetSequencer(std::string_view tag) const;
    void CompleteSequences();

    bool DisableHasLostFunction = false;  // it stays whatever is touched
    Event<> OnAcceptEvent, OnRejectEvent, OnOptionEvent;
    AuthoredEvent<> _onShowEvent, _onHideEvent;

private:
    friend class PopupFactory;

    void OnFrame() override;
    bool IsCovered() const;
    bool HasLostFocus() const;
    bool TryCloseAt(const SceneObject* element);
    PopupBubble& SetTerm(LocalizedText* label, const Term& term);
    PopupBubble& ShowOwnTerm(LocalizedText* label);
    PopupBubble& SetParams(LocalizedText* label, const TermParameters& pairs);
    PopupBubble& SetAction(Event<>& event, Action action);
    void UpdateActionButtonVisibility();
    void Answer(const Event<>& event);

    Ref<QelmButton> _acceptButton, _rejectButton, _optionButton;
    Ref<Image> _icon;
    Ref<LocalizedText> _title, _description, _description2;
    Ref<Transform> _tailTip;
    bool _hideOnFocusLost = true;
    float _duration = std::numeric_limits<float>::infinity();

    Ref<const SceneObject> _madeFrom;  // set while the factory may hand it out again
    Ref<SceneObject> _target;
    bool _active = false;
    bool _isForcingHide = false;
    float _activeTime = 0;
    std::optional<float> _defaultDuration;
};

}  // namespace Vantrell::Game
