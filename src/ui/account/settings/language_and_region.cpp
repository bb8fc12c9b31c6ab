/*
 * Fills two lists with rows cloned from a template, one row for each language or region, and
 * applies what the player picks. ChoiceList rebuilds the rows on showing, and its two subclasses
 * supply them through AddChoices. A language is confirmed first and then restarts the game, while
 * a region counts at once. The language is kept as a preference that RestoreLanguage reads, the
 * region in the device settings, from which the labels take their text.
 */
#include "ui/account/settings/language_and_region.h"

#include "app/online/social_server.h"
#include "app/screens/modal_dialogue.h"
#include "app/services/analytic_call.h"
#include "foundation/text/unicode.h"
#include "model/account/device_settings.h"
#include "model/config/client_settings_configuration.h"
#include "model/config/config.h"
#include "model/messages/account.h"
#include "model/storage.h"
#include "platform/device/application.h"
#include "platform/objects/object_fields.h"
#include "platform/text/languages.h"
#include "ui/account/start/soft_restart.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

namespace {

constexpr std::string_view languageKey = "language";

// A region that the configuration has added since keeps the name that it has there.
std::string NameRegion(const std::string& id) {
    // The empty id, which stands for the automatic choice, gives SETTINGS/REGION_AUTO, and an id
    // "eu" would give SETTINGS/REGION_EU.
    const std::string term = "SETTINGS/REGION_" + ToUpperAscii(id.empty() ? "auto" : id);
    // The argument of value_or is worked out even when the term has a translation, so
    // GetRegionName is asked about the empty id as well.
    return Languages::Get().Translate(term).value_or(Config::ClientSettings().GetRegionName(id));
}

// A row of either list. Its template is Account/Choice.
class ChoiceButton final : public Component {
public:
    static const ObjectType<ChoiceButton> Type;

    void Setup(const std::string& name, bool selected, std::function<void()> onSelected) {
        GetObject()->Name = name;
        _label->SetText(name);
        _selectedIndicator->SetActive(selected);
        _clicks = _button->OnPointerUpCallback.Subscribe(std::move(onSelected));
    }

private:
    Ref<Text> _label;
    Ref<SceneObject> _selectedIndicator;
    Ref<QelmButton> _button;
    Subscription _clicks;
};
const ObjectType<ChoiceButton> ChoiceButton::Type{"ChoiceButton", Required<&ChoiceButton::_label>(),
                                                  Required<&ChoiceButton::_selectedIndicator>(),
                                                  Required<&ChoiceButton::_button>()};

// Makes its rows anew whenever it is shown.
class ChoiceList : public Component {
public:
    static const ObjectType<ChoiceList> Type;

protected:
    void AddChoice(const std::string& name, bool selected, std::function<void()> onSelected) {
        _choice->Clone(_container)->GetComponent<ChoiceButton>()->Setup(name, selected, std::move(onSelected));
    }

private:
    virtual void AddChoices() {}
    // Final, so that a subclass cannot skip the clearing; it adds its rows in AddChoices.
    void OnEnable() final {
        // Without this, each reopening would add the same rows again. The template must not lie in
        // the container, since all children are destroyed.
        for (SceneObject* row : _container->GetChildren()) row->DestroyNow();
        AddChoices();
    }

    Ref<SceneObject> _choice, _container;
};
const ObjectType<ChoiceList> ChoiceList::Type{"ChoiceList", Required<&ChoiceList::_choice>(),
                                              Required<&ChoiceList::_container>()};

class LanguageSelectScreen final : public ChoiceList {
public:
    static const ObjectType<LanguageSelectScreen> Type;

private:
    void AddChoices() override {
        for (const std::string& code : Languages::Get().GetCodes()) {
            // The code is captured by value in both handlers, since they run long after the loop
            // has ended.
            AddChoice(Languages::GetOwnName(code), code == Languages::Get().GetCode(), [code] {
                ModalDialogue::Show("SETTINGS/LANGUAGE_SELECTION_CONFIRM_HEADER",
                                    "SETTINGS/LANGUAGE_SELECTION_CONFIRM_BODY",
                                    ModalDialogue::Option("MISC/YES", [code] { ChangeLanguage(code); }),
                                    ModalDialogue::Option("MISC/NO"));
            });
        }
    }

    // The restart builds every screen anew, also those whose layout depends on the direction of writing.
    static void ChangeLanguage(const std::string& code) {
        // The language is set and stored before the restart, so that the new screens are built
        // with it. The preference holds the code, but the server is told the English name.
        Languages::Get().SetLanguage(code);
        WritePreference(languageKey, code);
        SocialServer::Instance().SendRequest(SetLanguageRequest{Languages::GetEnglishName(code)});
        SoftRestart::Load();
    }
};
const ObjectType<LanguageSelectScreen> LanguageSelectScreen::Type{"LanguageSelectScreen", ChoiceList::Type};

// Beside a label, as the next one is.
class LanguageLabel final : public Component {
public:
    static const ObjectType<LanguageLabel> Type;

private:
    void OnEnable() override { Ref(GetComponent<Text>())->SetText(Languages::GetOwnName(Languages::Get().GetCode())); }
};
const ObjectType<LanguageLabel> LanguageLabel::Type{"LanguageLabel"};

class RegionLabel final : public Component {
public:
    static const ObjectType<RegionLabel> Type;

    // Public because the label can stay enabled while a region is chosen, and then OnEnable does
    // not run again.
    void Refresh() { Ref(GetComponent<Text>())->SetText(NameRegion(Storage::DeviceSettings->PreferredRegion)); }

private:
    void OnEnable() override { Refresh(); }
};
const ObjectType<RegionLabel> RegionLabel::Type{"RegionLabel"};

class RegionSelectScreen final : public ChoiceList {
public:
    static const ObjectType<RegionSelectScreen> Type;

private:
    void AddChoices() override {
        // The automatic choice comes first and is not taken from the configuration.
        AddRegion("");
        for (const auto& region : Config::ClientSettings().ServerRegions) AddRegion(region.Id);
    }

    // Without an id, the fastest region is found by itself.
    void AddRegion(const std::string& id) {
        // Compares with the stored id, so if the configuration no longer lists that region, no row
        // is marked.
        const bool isChosen = id == Storage::DeviceSettings->PreferredRegion.Value();
        // The handler holds a plain pointer to this screen, so the rows must not outlive it.
        AddChoice(NameRegion(id), isChosen, [this, id] {
            Storage::DeviceSettings->PreferredRegion.Set(id);
            // The setting is stored by now, as the label reads it from there. No label need exist.
            if (RegionLabel* label = FindComponent<RegionLabel>()) label->Refresh();
            // Leaves the list as if the player had pressed back. The button is optional in the
            // scene's data.
            if (_backButton) _backButton->FakeClick();
            BaseAnalyticCall::LogEvent("region_selected", "region", id.empty() ? "auto" : id);
        });
    }

    Ref<QelmButton> _backButton;
};
const ObjectType<RegionSelectScreen> RegionSelectScreen::Type{"RegionSelectScreen", ChoiceList::Type,
                                                              Field<&RegionSelectScreen::_backButton>()};

}  // namespace

void RestoreLanguage() {
    Languages& languages = Languages::Get();
    // SetLanguage tells whether it took the code; if it did not, the device's language is tried.
    if (languages.SetLanguage(ReadPreference<std::string>(languageKey))) return;
    for (const std::string& code : languages.GetCodes()) {
        // The device's language is compared by its English name, not by code. If none matches, the
        // language already in force stays.
        if (Languages::GetEnglishName(code) == Current<Application>().SystemLanguage()) languages.SetLanguage(code);
    }
}

}  // namespace Vantrell::Game
