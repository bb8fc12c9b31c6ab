// A button that shows one of many options, and unrolls the list of all. Its template is Testers/Picker.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "foundation/json/fields.h"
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
        static constexpr auto Fields() { return FieldList(Field<&Option::Text>(), Field<&Option::Icon>()); }
    };

    // The first is selected then, and nobody is told.
    void SetOptions(std::vector<Option> options);
    const std::vector<Option>& GetOptions() const { return _options; }

    int GetIndex() const { return _index; }
    std::string GetText() const;  // empty without options
    // Both ignore an index outside the list.
    void Select(int index);
    void SelectWithoutNotify(int index);
    void SelectByText(std::string_view text);  // or else the first; nobody is told

    void Unroll();

    AuthoredEvent<int> OnValueChanged;

private:
    void OnCreate() override;
    void OnDisable() override;

    std::vector<Option> _options;
    Ref<SceneObject> _face;
    Ref<SceneObject> _listTemplate;

    int _index = 0;
    Ref<SceneObject> _list;
};

}  // namespace Vantrell::Game
