// The base of simple panels inside a screen: a title, and a back button that is shown while it has something to do.
#pragma once

#include <functional>
#include <string>

#include "foundation/event.h"
#include "platform/text/localized_text.h"

namespace Vantrell::Game {

class Popup : public Component {
public:
    static const ObjectType<Popup> Type;

    void SetTitleTerm(const std::string& term, const TermParameters& pairs = {});
    void SetBackAction(std::function<void()> action);     // none: the default one
    void SetDefaultAction(std::function<void()> action);  // becomes the back action too while there is none
    void OnBackButton() { OnBackActionEvent.Raise(); }

    Event<> OnBackActionEvent;

private:
    Ref<SceneObject> _backButton;
    Ref<LocalizedText> _title;
    std::function<void()> _defaultAction;
};

}  // namespace Vantrell::Game
