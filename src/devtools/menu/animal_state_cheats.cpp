// The screen on which a tester gives the selected animal any level and any powerups, owned or not. It edits a copy,
// and sends what differs when it closes.
#include <algorithm>

#include "app/online/social_server.h"
#include "app/screens/base_scene.h"
#include "devtools/controls/option_picker.h"
#include "devtools/menu/cheating_utils.h"
#include "foundation/text/numbers.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "platform/text/languages.h"
#include "platform/touch/text_field.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/player_data/item_terms.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

// Holds the copy that the controls below edit. They have no link to the screen and find the copy
// through GetCurrentOutfit.
class DevMenu_AnimalState final : public BaseScene {
public:
    static const ObjectType<DevMenu_AnimalState> Type;

    // That of the open screen; null without one.
    static Qelm::AnimalState* GetCurrentOutfit() {
        auto* screen = TryGetScene<DevMenu_AnimalState>();
        // Points into the screen itself, so it mustn't outlive it. The controls ask anew for each
        // change instead of keeping it.
        return screen ? &screen->_cachedOutfit : nullptr;
    }

    Scene GetScene() const override { return Scene::DevMenu_AnimalState; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }
    bool FullScreenBlocker() const override { return false; }

private:
    // The original stays untouched as the measure for OnDestroy. The controls read the copy in
    // their OnStart, so it has to be filled by then.
    void OnCreate() override { _cachedOutfit = _originalOutfit = Storage::Animals->GetCurrent(); }

    void OnDestroy() override {
        // Without a connection the edits are dropped.
        if (!SocialServer::Instance().IsConnected()) return;
        const Qelm::AnimalState& animal = _cachedOutfit;
        // Only the end result counts: a level changed from 5 to 9 and back to 5 sends nothing.
        // Level and powerups are compared and sent separately.
        if (animal.level != _originalOutfit.level) CheatingUtils::SetAnimalLevel(animal.id, animal.level);
        if (animal.powerupLoadout != _originalOutfit.powerupLoadout)
            CheatingUtils::SetPowerupLoadout(animal.id, animal.powerupLoadout);
    }

    Qelm::AnimalState _cachedOutfit, _originalOutfit;
};

const ObjectType<DevMenu_AnimalState> DevMenu_AnimalState::Type{"DevMenu_AnimalState", BaseScene::Type};

namespace AnimalStateCheats {

// Beside a picker.
class PowerupPicker final : public Component {
public:
    // Fills the picker on its object with the powerups of one category, and writes the choice into
    // that category's slot of the edited copy.
    static const ObjectType<PowerupPicker> Type;

private:
    static std::string GetPowerupName(int id) {
        const auto translated = Languages::Get().Translate(NameTermOf(id));
        // Without a translation the name from the configuration serves. The id stands in front, so
        // powerups of the same name can be told apart.
        return Format("{0} - {1}", id, translated.value_or(Config::QelmConfig().GetPowerup(id)->name));
    }

    void OnStart() override {
        // An id of 0 stands for an empty slot, which only this category offers.
        if (_category == Qelm::PowerupCategory::Special) _powerupIds.push_back(0);
        for (const auto& [id, powerup] : Config::QelmConfig().GetPowerups()) {
            if (powerup->Category == _category) _powerupIds.push_back(id);
        }
        // Sorted before the options are made, since both lists must keep the same order:
        // OnValueChanged uses the picker's index for the ids. From 12, 0 and 7 come 0, 7 and 12,
        // and picking index 1 writes 7.
        std::ranges::sort(_powerupIds);

        std::vector<OptionPicker::Option> options;
        for (const int id : _powerupIds) {
            options.push_back(
                id == 0 ? OptionPicker::Option{"None"}
                        : OptionPicker::Option{GetPowerupName(id), QelmSpriteMapper::Instance().GetPowerupIcon(id)});
        }
        OptionPicker& picker = *Ref(GetComponent<OptionPicker>());
        picker.SetOptions(std::move(options));
        // This has to follow SetOptions, which goes back to the first option. An id that isn't in
        // the list gives an index just past its end, which the picker ignores; the slot keeps that
        // id until something is picked.
        if (const int* slot = FindSlot())
            picker.SelectWithoutNotify(static_cast<int>(std::ranges::find(_powerupIds, *slot) - _powerupIds.begin()));
        picker.OnValueChanged.Add<&PowerupPicker::OnValueChanged>(this);
    }

    void OnValueChanged(int index) {
        if (int* slot = FindSlot()) *slot = _powerupIds[index];
    }

    // The category's number is also its place in the loadout. Null when the screen isn't open or
    // the loadout has no such place, so callers must check.
    int* FindSlot() const {
        Qelm::AnimalState* animal = DevMenu_AnimalState::GetCurrentOutfit();
        const auto place = static_cast<size_t>(_category);
        return animal && place < animal->powerupLoadout.size() ? &animal->powerupLoadout[place] : nullptr;
    }

    Qelm::PowerupCategory _category = Qelm::PowerupCategory::None;

    std::vector<int> _powerupIds;
};

const ObjectType<PowerupPicker> PowerupPicker::Type{"PowerupPicker", Field<&PowerupPicker::_category>()};

// Beside a text field.
class SetLevel final : public Component {
public:
    // Shows the copy's level in the text field on its object, and takes over what is typed there.
    static const ObjectType<SetLevel> Type;

private:
    void OnStart() override {
        TextField& field = *Ref(GetComponent<TextField>());
        if (const auto* animal = DevMenu_AnimalState::GetCurrentOutfit()) field.SetText(std::to_string(animal->level));
        // Added after the text is set, so that filling the field can't count as an edit.
        field.OnValueChanged.Add(OnValueChanged);
    }

    static void OnValueChanged(const std::string& text) {
        Qelm::AnimalState* animal = DevMenu_AnimalState::GetCurrentOutfit();
        const auto level = ParseNumber<int>(text);
        // Text that isn't a number leaves the level as it was. A 0 becomes 1 and too high a number
        // the highest level, though the field goes on showing what was typed.
        if (animal && level) animal->level = std::clamp(*level, 1, GameConfiguration::GetMaxLevel());
    }
};

const ObjectType<SetLevel> SetLevel::Type{"SetLevel"};

}  // namespace AnimalStateCheats

}  // namespace Vantrell::Game
