// A button that shows one of many options, and unrolls the list of all. Its template is Testers/Picker.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/art/sprite.h"
#include "platform/objects/authored_event.h"
#include "platform/objects/component.h"

namespace Vantrell::Game {

class OptionPicker final : public Component {
public:
    static const ObjectType<OptionPicker> Type;

    struct Option {
        std::string Text;
        Ref<Sprite> Icon;
    };

    // The first is selected then, and nobody is told.
    void SetOptions(std::vector<Option> options);
    const std::vector<Option>& GetOptions() const { return _options; }
    int FindOption(std::string_view text) const;  // -1 when there is none

    int GetIndex() const { return _index; }
    std::string GetText() const;  // empty without options
    // Both ignore an index outside the list.
    void Select(int index);
    void SelectWithoutNotify(int index);

    void Unroll();

    AuthoredEvent<int> OnValueChanged;

private:
    void OnCreate() override;
    void OnDisable() override;

    std::vector<std::string> _texts;  // options that the scene file gives
    Ref<SceneObject> _face;
    Ref<SceneObject> _listTemplate;

    std::vector<Option> _options;
    int _index = 0;
    Ref<SceneObject> _list;
};

}  // namespace Vantrell::Game
