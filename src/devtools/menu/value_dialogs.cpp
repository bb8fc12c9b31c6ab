// A field and a button that set one number of the account or of the selected animal.
#include <algorithm>

#include "devtools/menu/cheating_utils.h"
#include "foundation/text/numbers.h"
#include "model/account/player_account.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "platform/touch/text_field.h"

namespace Vantrell::Game {

namespace {

// One row for each number that a dialog can set: the name to find it by, the text to begin with,
// the test for what was typed, and the call that sends it. AtFirst is a function, so the number is
// read when a dialog asks for it and not when the table is built.
struct SettableValue {
    std::string_view Name;
    int (*AtFirst)();
    bool (*Allows)(int);
    Task<> (*Send)(int);
};

int One() { return 1; }
bool IsPositive(int value) { return value > 0; }
bool IsAccountLevel(int value) { return value >= 1 && value <= Config::Awards().MaxAccountLevel; }
bool IsAnimalLevel(int value) { return value >= 1 && value <= GameConfiguration::GetMaxLevel(); }
// Asked again at each use, so a number goes to the animal that is selected when Set runs, even if
// another was selected when the dialog opened.
const Qelm::AnimalState& Selected() { return Storage::Animals->GetCurrent(); }

constexpr SettableValue settableValues[] = {
    {"SetAccountExperience", One, IsPositive, CheatingUtils::SetAccountExperience},
    {"SetAccountLevel", [] { return Storage::Account->Level(); }, IsAccountLevel, CheatingUtils::SetAccountLevel},
    {"SetAllAnimalLevels", One, IsAnimalLevel, CheatingUtils::SetAnimalLevels},
    {"SetAnimalLevel", One, IsAnimalLevel,
     [](int level) { return CheatingUtils::SetAnimalLevel(Selected().id, level); }},
    {"SetAnimalTrophies", [] { return Selected().trophies; }, IsPositive,
     [](int trophies) { return CheatingUtils::SetAnimalTrophies(Selected().id, trophies); }},
};

class ValueDialog final : public Component {
public:
    static const ObjectType<ValueDialog> Type;

    void Set() {
        const auto number = ParseNumber<int>(_inputField->GetText());
        // The return leaves the sent number in the field. Text that is no number or is out of
        // range falls through to the line below: "0" as an account level is replaced by the
        // current level. Nothing awaits the task, so Set ends without its result.
        if (number && FindValue()->Allows(*number)) return void(FindValue()->Send(*number));
        _inputField->SetText(std::to_string(FindValue()->AtFirst()));
    }

private:
    void OnCreate() override { _inputField->SetText(std::to_string(FindValue()->AtFirst())); }

    // The other methods use FindValue without testing for null, so they rely on a name that passes
    // here.
    void Check(JsonMistakes& mistakes) const {
        if (!FindValue()) mistakes.Add("_value", "there is no such value");
    }

    const SettableValue* FindValue() const {
        const auto found = std::ranges::find(settableValues, _value, &SettableValue::Name);
        return found == std::end(settableValues) ? nullptr : found;
    }

    std::string _value = "SetAccountLevel";
    Ref<TextField> _inputField;
};

const ObjectType<ValueDialog> ValueDialog::Type{
    "ValueDialog",
    Field<&ValueDialog::_value>(),
    Required<&ValueDialog::_inputField>(),
    Operation<&ValueDialog::Set>(),
    CheckedBy<&ValueDialog::Check>(),
};

}  // namespace

}  // namespace Vantrell::Game
