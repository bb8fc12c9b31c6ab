// The screen that lists the server's experiments with their groups. A tester picks a group, of which the server tells
// at once.
#include "app/screens/base_scene.h"
#include "app/screens/scene_manager.h"
#include "devtools/menu/cheating_utils.h"
#include "foundation/json/write_json.h"
#include "model/account/player_account.h"
#include "model/storage.h"
#include "platform/frame/routine.h"
#include "platform/objects/object_fields.h"
#include "platform/text/text.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

namespace {

// Cuts at the line break that ends the last wanted line and puts dots on a line of their own.
// Lines a, b and c with a limit of 2 give a, b and the dots. With a limit of 3 the text comes back
// whole, as it has only two breaks. Carriage returns are dropped first.
std::string GetFirstNLines(std::string text, int lines) {
    std::erase(text, '\r');
    for (size_t place = 0; place < text.size(); ++place) {
        if (text[place] == '\n' && --lines == 0) return text.substr(0, place) + "\n...";
    }
    return text;
}

class ExperimentGroupEntry final : public Component {
public:
    static const ObjectType<ExperimentGroupEntry> Type;

    void SetupGroup(const Group& group) {
        _header->SetText(Format("Group {0}: [{1} - {2}]", group.Index, group.RangeMin, group.RangeMax));
        // Indenting comes first, because JSON on a single line would have no breaks to cut at.
        _parameters->SetText(GetFirstNLines(IndentJson(WriteJson(group.Parameters)), 10));
    }

private:
    Ref<Text> _header, _parameters;
};

const ObjectType<ExperimentGroupEntry> ExperimentGroupEntry::Type{
    "ExperimentGroupEntry",
    Required<&ExperimentGroupEntry::_header>(),
    Required<&ExperimentGroupEntry::_parameters>(),
};

// One experiment: a panel for each group, and a row of toggles with one for each group and a last
// one for the player's own.
class ExperimentMenuEntry final : public Component {
public:
    static const ObjectType<ExperimentMenuEntry> Type;

    void SetExperiment(const Experiment& experiment) {
        // Kept for Force, which runs on a later tap.
        GetObject()->Name = _id = experiment.Id;
        _name->SetText(_id);
        for (int i = 0; i < std::ssize(experiment.Groups); ++i) {
            _panelTemplate->Clone(_panels)->GetComponent<ExperimentGroupEntry>()->SetupGroup(experiment.Groups[i]);
            AddToggle(i, Format("Group{0}", i), std::to_string(i));
        }
        // Must be added last, since ShowChosen takes the last toggle for this one. Three groups
        // give toggles 0, 1 and 2, and "Own" is child 3.
        AddToggle(-1, "Own", "Own");
        const ExperimentDTO* mine = Storage::Abba->TryGetExperiment(_id);
        const int own = experiment.GetGroup(Storage::Account->PlayerId()).Index;
        // The group counts as forced if an override is set here or if the assigned group isn't the
        // one that the player's id leads to. With own group 0 and an assigned 2, toggle 2 lights
        // up; with 1 and 1 and no override, "Own" does.
        const bool isForced = ExperimentOverrides::TryGetGroup(_id) || (mine && mine->Group.Index != own);
        // The index serves as a place in the row, so it's taken to match the order of
        // experiment.Groups.
        ShowChosen(mine && isForced ? mine->Group.Index : -1);
    }

private:
    void AddToggle(int group, std::string name, std::string caption) {
        // Clones are appended, so the order of the calls decides which child stands for which
        // group.
        SceneObject* toggle = _toggleTemplate->Clone(_toggles);
        toggle->Name = std::move(name);
        toggle->GetComponentInChildren<Text>()->SetText(std::move(caption));
        QelmButton* button = toggle->GetComponent<QelmButton>();
        button->SetAutoToggle(false);  // each experiment is a group of its own
        button->OnPointerUpCallback.Add([this, group] { Force(group); });
    }

    // Into the group at that place, or with -1 back into the player's own.
    void Force(int group) {
        // Shown at once, without waiting for the server.
        ShowChosen(group);
        // The override works on this device and the command below tells the server. That command
        // changes nothing locally, so both are needed. The -1 is passed on as it is.
        group < 0 ? ExperimentOverrides::WipeGroupOverride(_id) : ExperimentOverrides::SetGroupOverride(_id, group);
        CheatingUtils::SetExperimentAssignment(_id, group);
    }

    void ShowChosen(int group) {
        // Counts on the row holding nothing but the clones from AddToggle; another child would
        // shift the places. Of four toggles, -1 selects child 3 and 1 selects child 1.
        const int last = _toggles->GetChildCount() - 1;
        for (int i = 0; i <= last; ++i) {
            QelmButton* button = _toggles->GetChild(i)->GetComponent<QelmButton>();
            i == (group < 0 ? last : group) ? button->ToggleSelect() : button->ToggleDeselect();
        }
    }

    Ref<Text> _name;
    Ref<SceneObject> _panels, _toggles, _panelTemplate, _toggleTemplate;

    std::string _id;
};

const ObjectType<ExperimentMenuEntry> ExperimentMenuEntry::Type{
    "ExperimentMenuEntry",
    Required<&ExperimentMenuEntry::_name>(),
    Required<&ExperimentMenuEntry::_panels>(),
    Required<&ExperimentMenuEntry::_toggles>(),
    Required<&ExperimentMenuEntry::_panelTemplate>(),
    Required<&ExperimentMenuEntry::_toggleTemplate>(),
};

class ExperimentMenuManager final : public BaseScene {
public:
    static const ObjectType<ExperimentMenuManager> Type;

    Scene GetScene() const override { return Scene::Experiments; }
    bool FullScreenBlocker() const override { return false; }

private:
    // The list comes from the server, so a routine waits for it while the screen is already open.
    void OnStart() override { StartRoutine(List()); }

    Routine List() {
        const auto asked = CheatingUtils::GetExperiments();
        try {
            // Throws if the command has failed, which leads to the handler below and closes the
            // screen instead of leaving it empty.
            const std::vector<Experiment> experiments = co_await Result(asked);
            for (const Experiment& experiment : experiments)
                _entryTemplate->Clone(_contents)->GetComponent<ExperimentMenuEntry>()->SetExperiment(experiment);
        } catch (const std::exception&) {
            SceneManager::Unload(GetScene());  // the command has said why
        }
    }

    Ref<SceneObject> _contents, _entryTemplate;
};

const ObjectType<ExperimentMenuManager> ExperimentMenuManager::Type{
    "ExperimentMenuManager",
    BaseScene::Type,
    Required<&ExperimentMenuManager::_contents>(),
    Required<&ExperimentMenuManager::_entryTemplate>(),
};

}  // namespace

}  // namespace Vantrell::Game
