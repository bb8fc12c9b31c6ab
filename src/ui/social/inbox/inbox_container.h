// One section of the inbox: a header with a count, and below it a row for each entry of one of the model's lists. A tap
// on the header folds the rows away. What comes first is unfolded if that pushes no entries away. The template is
// Social/Section.
#pragma once

#include "foundation/collections/callback_list.h"
#include "platform/text/localized_text.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

class InboxContainer : public Component {
public:
    static const ObjectType<InboxContainer> Type;

    void Populate();
    int Count() const { return GetEntries().Count(); }
    int InboxIndex() const { return GetObject()->GetSiblingIndex(); }

    bool IsToggled() const { return Count() > 0 && _container->IsActiveSelf(); }  // its rows are shown
    void SetExpanded(bool isExpanded);
    void OnClick();

protected:
    virtual Utils::CallbackList<>& GetEntries() const = 0;
    virtual void InitializeElement(int index, SceneObject& row) = 0;

private:
    void OnEnable() override;
    void OnDisable() override { _changes.End(); }
    bool HasEntriesBelow() const;  // in other sections

    Ref<SceneObject> _content, _placeholder;  // with entries, and without
    Ref<QelmButton> _toggle;
    Ref<LocalizedText> _header;  // has the parameter AMOUNT
    Ref<SceneObject> _elementTemplate, _container;
    int _maxElements = 10;  // further entries get their rows as these are dealt with

    Subscription _changes;
};

}  // namespace Vantrell::Game
