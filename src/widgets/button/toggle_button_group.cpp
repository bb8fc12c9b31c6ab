/*
 * Keeps a list of toggle buttons for each scene index and group, and carries out a selection by
 * calling ToggleSelect on one button and ToggleDeselect on the others. It stores no selection
 * itself; that lives in the buttons. Toggle buttons register from their Initialize and leave in
 * OnDestroy, while the unloading of a scene drops all its groups at once. Selections work on a
 * copy of the list, as their events may change it.
 */
#include "widgets/button/toggle_button_group.h"

#include <algorithm>

#include "foundation/log.h"
#include "platform/frame/world.h"
#include "platform/objects/object_fields.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

using Core::Log::Loggers;

namespace {

// A copy, since whoever hears of a selection may make or destroy buttons.
std::vector<QelmButton*> PruneAndCopy(std::vector<Ref<QelmButton>>& buttons) {
    // Empty references are removed from the stored list as well, not just from the copy.
    std::erase(buttons, nullptr);
    return {buttons.begin(), buttons.end()};
}

}  // namespace

const ObjectType<ToggleButtonGroup> ToggleButtonGroup::Type{"ToggleButtonGroup"};

ToggleButtonGroup& ToggleButtonGroup::Instance() {
    if (!_instance) {
        SceneObject* object = SceneObject::Create("ToggleButtonGroup");
        object->SurviveSceneLoads();
        // OnCreate sets _instance, so it must have run by the time AddComponent returns, or the
        // last line would dereference an empty reference.
        object->AddComponent<ToggleButtonGroup>();
    }
    return *_instance;
}

void ToggleButtonGroup::OnCreate() {
    if (_instance) Loggers::System.Error("Already set ToggleButtonGroup static Instance");
    _instance = this;
}

void ToggleButtonGroup::OnEnable() {
    _unloads = Current<World>().Scenes.OnUnloaded.Subscribe(
        [this](const LoadedScene& scene) { RemoveSceneButtons(scene.GetIndex()); });
}

void ToggleButtonGroup::AddToggleButtonToScene(QelmButton& button, const LoadedScene& scene, ToggleGroupName group) {
    // Creates the scene's and the group's entry as needed. Duplicates are not looked for; a button
    // enters once because its Initialize runs once.
    _buttonDictionary[scene.GetIndex()][group].emplace_back(&button);
}

void ToggleButtonGroup::RemoveToggleButtonFromScene(QelmButton& button, const LoadedScene& scene,
                                                    ToggleGroupName group) {
    const auto groups = _buttonDictionary.find(scene.GetIndex());
    // The contains check keeps operator[] from adding an empty group. A list that loses its last
    // button stays in the map, so FindOrReport still finds it.
    if (groups != _buttonDictionary.end() && groups->second.contains(group)) std::erase(groups->second[group], &button);
}

ToggleButtonGroup::Buttons* ToggleButtonGroup::FindOrReport(const LoadedScene& scene, ToggleGroupName group) {
    const auto groups = _buttonDictionary.find(scene.GetIndex());
    if (groups == _buttonDictionary.end()) {
        Loggers::System.Error("Missing scene in dictionary {0}", scene.GetName());
        return nullptr;
    }
    if (groups->second.contains(group)) return &groups->second[group];
    Loggers::System.Error("Missing buttons for group {0} in scene {1}", group, scene.GetName());
    return nullptr;
}

void ToggleButtonGroup::OnToggleButtonSelected(QelmButton& button, const LoadedScene& scene, ToggleGroupName group) {
    Buttons* registered = FindOrReport(scene, group);
    if (!registered) return;
    const auto buttons = PruneAndCopy(*registered);
    // The others go first, so listeners hear of the deselections before the new selection, and for
    // a moment none may be selected.
    for (auto other = buttons.rbegin(); other != buttons.rend(); ++other) {
        if (*other != &button) (*other)->ToggleDeselect();
    }
    button.ToggleSelect();
}

void ToggleButtonGroup::SetToggleButtonSelectedByIndex(const LoadedScene& scene, ToggleGroupName group, int index,
                                                       bool sortByChildIndex) {
    Buttons* registered = FindOrReport(scene, group);
    if (!registered) return;
    if (registered->empty())
        return Loggers::System.Error("No buttons for group {0} in scene {1}", group, scene.GetName());
    auto buttons = PruneAndCopy(*registered);
    if (sortByChildIndex) {
        // Buttons under different parents can have equal sibling indices; being stable, the sort
        // keeps those in the order they entered.
        std::ranges::stable_sort(buttons, {}, [](QelmButton* one) { return one->GetObject()->GetSiblingIndex(); });
    }
    // With four buttons and index 1, buttons 3 and 2 are deselected, 1 is selected, and 0 is
    // deselected last.
    for (int i = static_cast<int>(buttons.size()) - 1; i >= 0; --i) {
        if (i == index) {
            buttons[i]->ToggleSelect();
        } else {
            buttons[i]->ToggleDeselect();
        }
    }
}

}  // namespace Vantrell::Game
