// Which toggle buttons belong together, so that selecting one deselects the others. Each scene has groups of its own,
// and they go with it. Buttons enter and leave by themselves.
#pragma once

#include <array>
#include <map>
#include <vector>

#include "foundation/event.h"
#include "platform/objects/component.h"

namespace Vantrell::Game {

class QelmButton;

enum class ToggleGroupName : int { Group0, Group1, Group2, Group3 };
constexpr auto DeclaredNames(ToggleGroupName) {
    using enum ToggleGroupName;
    return std::array{std::pair{Group0, "Group0"}, std::pair{Group1, "Group1"}, std::pair{Group2, "Group2"},
                      std::pair{Group3, "Group3"}};
}

class ToggleButtonGroup final : public Component {
public:
    static const ObjectType<ToggleButtonGroup> Type;

    static ToggleButtonGroup& Instance();  // made on first use; survives scene loads
    static bool Exists() { return _instance != nullptr; }

    void AddToggleButtonToScene(QelmButton& button, const LoadedScene& scene, ToggleGroupName group);
    void RemoveToggleButtonFromScene(QelmButton& button, const LoadedScene& scene, ToggleGroupName group);
    void RemoveSceneButtons(int sceneBuildIndex) { _buttonDictionary.erase(sceneBuildIndex); }

    // A scene or group without buttons is logged, and nothing changes.
    void OnToggleButtonSelected(QelmButton& button, const LoadedScene& scene, ToggleGroupName group);
    // Counts in the order in which they entered, or by their places among their siblings. Beyond the ends: none.
    void SetToggleButtonSelectedByIndex(const LoadedScene& scene, ToggleGroupName group, int index,
                                        bool sortByChildIndex);

private:
    using Buttons = std::vector<Ref<QelmButton>>;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { _unloads.End(); }
    Buttons* FindOrReport(const LoadedScene& scene, ToggleGroupName group);

    static inline Ref<ToggleButtonGroup> _instance;
    std::map<int, std::map<ToggleGroupName, Buttons>> _buttonDictionary;  // by the scene's index
    Subscription _unloads;
};

}  // namespace Vantrell::Game
