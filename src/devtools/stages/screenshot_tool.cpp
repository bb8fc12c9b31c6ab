// Dresses an animal in anything of the catalogue, and saves the framed part of its picture as a PNG, below the folder
// that holds the player's files. It dresses a copy, never the player's own.
#include <algorithm>

#include "app/screens/base_scene.h"
#include "avatars/catalogue/animal_mapper.h"
#include "avatars/render/model_icon.h"
#include "devtools/stages/screenshot_panels.h"
#include "foundation/services/device.h"
#include "foundation/text/numbers.h"
#include "model/items/animals.h"
#include "model/items/outfit.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/lists/row_models.h"
#include "platform/objects/object_fields.h"
#include "platform/touch/text_field.h"
#include "widgets/button/qelm_button.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

// Keeps the outfit being tried on in _animalState. Wear changes that state and has the animal
// built anew from it, while presets touch only the controls, the frame and the folder.
// ListScreenshotTool reads the state to know which skins to offer, and calls Wear when a cell is
// pressed.
class AnimalScreenshotTool final : public BaseScene {
public:
    static const ObjectType<AnimalScreenshotTool> Type;

    const Qelm::AnimalState& GetAnimalState() const { return _animalState; }

    // 0 takes off what is there.
    void Wear(AccessoryIndex slot, int productId) {
        // A skin belongs to one animal, so it comes off before the animal changes. The other slots
        // are not touched here.
        if (slot == AccessoryIndex::Animal) Utils::Extensions::SetAccessory(_animalState, AccessoryIndex::Skin, 0);
        Utils::Extensions::SetAccessory(_animalState, slot, productId);
        _animalSettings->Show(_animalState);
    }

    // The index counts through _prefixedSettings, in whose order OnStart fills the picker. at()
    // throws for an index outside the list.
    void SetScreenshotToolSettings(int presetIndex) {
        const ScreenshotToolSettings& preset = _prefixedSettings.at(presetIndex);
        _cameraSettings->Take(preset);
        _frameWidthInput->SetText(std::to_string(preset._frameWidth));
        _frameHeightInput->SetText(std::to_string(preset._frameHeight));
        _filePathOptionsDropdown->SelectByText(preset._savingPath);
        _animalSettings->Take(preset);
    }

    void SetFrameSize() {
        // Text that is no whole number counts as 0. The frame then has an empty side, and Capture
        // refuses to make a picture of it.
        const auto read = [](const TextField* field) { return float(ParseNumber<int>(field->GetText()).value_or(0)); };
        _frame->SetSize({read(_frameWidthInput), read(_frameHeightInput)});
    }

    void TakeScreenshot() {
        const std::string place = _filePathOptionsDropdown->GetText();
        // "screenshots" is a folder of its own; any other option names a folder below the icons,
        // so an option "Hats" would lead to "Assets/Images/ResourceLoaded/Icons/Hats".
        const std::string folder = place == "screenshots" ? place : "Assets/Images/ResourceLoaded/Icons/" + place;
        std::string name = _filenameInputField->GetText();
        // A name such as "cat/red" is saved as "cat_red.png".
        std::ranges::replace(name, '/', '_');  // a name leads out of no folder
        // The folders need not exist yet, as Capture creates them before it writes.
        const auto file = Current<Device>().PersistentFolder() / folder / (name + ".png");
        _outcome->SetText(_cameraSettings->Capture(_frame->GetRect(), file) ? file.string() : "Nothing was saved.");
    }

private:
    void OnStart() override {
        // The id of a default-made AnimalState serves as the key, so the tool opens with that
        // animal as the player has it. The member is a value, so what Wear changes stays in this
        // copy.
        _animalState = Storage::Animals->Get(Qelm::AnimalState().id);
        // The animal has to stand before a preset is taken, because placing and posing do nothing
        // without one.
        _animalSettings->Show(_animalState);
        std::vector<OptionPicker::Option> presets;
        for (const ScreenshotToolSettings& preset : _prefixedSettings) presets.push_back({preset._name});
        _toolSettingsOptionsDropdown->SetOptions(std::move(presets));
        // Needs at least one preset, since at(0) throws on an empty list.
        SetScreenshotToolSettings(0);
    }

    Ref<AnimalSettings> _animalSettings;
    Ref<CameraSettings> _cameraSettings;
    Ref<TextField> _filenameInputField, _frameWidthInput, _frameHeightInput;
    Ref<OptionPicker> _filePathOptionsDropdown, _toolSettingsOptionsDropdown;
    Ref<Transform> _frame;  // in the middle of the camera's image
    Ref<Text> _outcome;
    std::vector<ScreenshotToolSettings> _prefixedSettings;

    Qelm::AnimalState _animalState;
};

const ObjectType<AnimalScreenshotTool> AnimalScreenshotTool::Type{
    "AnimalScreenshotTool",
    BaseScene::Type,
    Required<&AnimalScreenshotTool::_animalSettings>(),
    Required<&AnimalScreenshotTool::_cameraSettings>(),
    Required<&AnimalScreenshotTool::_filenameInputField>(),
    Required<&AnimalScreenshotTool::_frameWidthInput>(),
    Required<&AnimalScreenshotTool::_frameHeightInput>(),
    Required<&AnimalScreenshotTool::_filePathOptionsDropdown>(),
    Required<&AnimalScreenshotTool::_toolSettingsOptionsDropdown>(),
    Required<&AnimalScreenshotTool::_frame>(),
    Required<&AnimalScreenshotTool::_outcome>(),
    Required<&AnimalScreenshotTool::_prefixedSettings>(),
    Operation<&AnimalScreenshotTool::SetScreenshotToolSettings>(),
    Operation<&AnimalScreenshotTool::SetFrameSize>(),
    Operation<&AnimalScreenshotTool::TakeScreenshot>(),
};

// The grid of all that fits one place of the animal.
class ListScreenshotTool final : public RecyclingList {
public:
    static const ObjectType<ListScreenshotTool> Type;

    // The tab is stored first, because GetData reads it to choose the ids and the cells' callbacks
    // read it to know which slot to fill.
    void OnTabChanged(AccessoryIndex tab) {
        _tab = tab;
        _items.Reset(GetData());
        SetNormalizedPosition(1);
    }

private:
    void OnStart() override { OnTabChanged(_tab); }

    // 0 stands for nothing, and an animal for its own skin.
    std::vector<int> GetData() const {
        // The animal is looked up only when the list is filled. Choosing another animal therefore
        // changes the skins on offer the next time that tab is opened.
        const int animal = _scene->GetAnimalState().id;
        const bool listsSkins = _tab == AccessoryIndex::Skin, listsAnimals = _tab == AccessoryIndex::Animal;
        // The mannequin gets an empty list of skins, without even the first row that other animals
        // have.
        if (listsSkins && animal == AnimalMapper::MannequinId) return {};
        std::vector<int> ids;
        // The first row undoes a choice: pressing it hands Wear a 0, or on the skin tab the
        // animal's own id.
        ids.push_back(listsSkins ? animal : 0);
        // The catalogue is filtered by slot, and skins by their animal too: while animal 12 is
        // worn, a skin whose AnimalId is 13 is left out.
        for (const auto& [id, product] : Config::Store().All) {
            if (ItemKinds::IsAccessoryIndex(id, _tab) && (!listsSkins || product.AnimalId == animal)) ids.push_back(id);
        }
        // Added by hand at the end, and UpdateViewsHolder likewise gives it a title without asking
        // the catalogue.
        if (listsAnimals) ids.push_back(AnimalMapper::MannequinId);
        return ids;
    }

    std::unique_ptr<RowView> CreateViewsHolder(int) override {
        auto view = MakeView(*_cell);
        view->Root->GetComponent<QelmButton>()->OnPointerUpCallback.Add(
            [this, cell = view.get()] { _scene->Wear(_tab, _items[cell->ItemIndex]); });
        return view;
    }

    // Sets everything that differs between rows, even for rows without a product, because the cell
    // may still show its previous item. A missing product means white, and the title "Mannequin"
    // or "None".
    void UpdateViewsHolder(RowView& view) override {
        const int id = _items[view.ItemIndex];
        const bool isMannequin = id == AnimalMapper::MannequinId;
        const Product* product = isMannequin ? nullptr : StoreConfiguration::GetProduct(id);
        view.Root->Name = std::to_string(id);
        view.Root->GetComponent<Graphic>()->SetColor(
            product ? QelmSpriteMapper::Instance().GetLightRarityColor(product->Rarity) : Color::White);
        view.Root->GetComponentInChildren<ModelIcon>(Inactive::Include)->SetProduct(id);
        view.Root->GetComponentInChildren<Text>(Inactive::Include)
            ->SetText(product       ? product->Title
                      : isMannequin ? "Mannequin"
                                    : "None");
    }

    Ref<AnimalScreenshotTool> _scene;
    Ref<SceneObject> _cell;

    // The tab that OnStart lists, until OnTabChanged names another.
    AccessoryIndex _tab = AccessoryIndex::Animal;
    RowModels<int> _items{*this};
};

const ObjectType<ListScreenshotTool> ListScreenshotTool::Type{
    "ListScreenshotTool",
    RecyclingList::Type,
    Required<&ListScreenshotTool::_scene>(),
    Required<&ListScreenshotTool::_cell>(),
    Operation<&ListScreenshotTool::OnTabChanged>(),
};

}  // namespace Vantrell::Game
