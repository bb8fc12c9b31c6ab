// For scene files: keeps what is typed into a field clean, by the rules of foundation/text/input_checker.h.
//   {"component": "InputChecker", "Input": "#name", "RemoveWhitespace": true}
// It follows the field's events by itself.
#include "platform/objects/object_fields.h"
#include "platform/touch/text_field.h"

namespace Vantrell {

class CheckedInput final : public Component {
public:
    static const ObjectType<CheckedInput> Type;

private:
    void OnCreate() override {
        _changes =
            _input->OnValueChanged.Subscribe([this](const std::string& text) { GetChecker().OnValueChanged(text); });
        _ends = _input->OnEndEdit.Subscribe([this](const std::string&) { GetChecker().OnEndEdit(); });
    }
    Utils::InputChecker GetChecker() const { return {&*_input, _removesWhitespace, _allowsHashTag}; }

    Ref<TextField> _input;
    bool _removesWhitespace = false;
    bool _allowsHashTag = false;
    Subscription _changes, _ends;
};

const ObjectType<CheckedInput> CheckedInput::Type{
    "InputChecker",
    Required("Input", &CheckedInput::_input),
    Field("RemoveWhitespace", &CheckedInput::_removesWhitespace),
    Field("AllowHashTag", &CheckedInput::_allowsHashTag),
};

}  // namespace Vantrell
