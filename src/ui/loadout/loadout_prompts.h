// The loadout screen's part in the introduction. Two lessons lead a new player to buy a powerup, each in three
// sub-steps: its tab (0), its option (1), the buy button (2). A third prompt points at the special slot.
#pragma once

#include <array>
#include <vector>

#include "platform/frame/routine.h"
#include "ui/loadout/loadout_rules.h"
#include "ui/menu/onboarding/onboarding_prompter.h"

namespace Vantrell::Game {

class PowerPopupManager;
class PowerupElement;
class PowerupElement_Option;

// The player has chosen this one.
void AdvanceLessonAtTab(const PowerupElement& tab);
void AdvanceLessonAtOption(const PowerupElement& option);

// Its object switches itself off for a player who has only the first powerups, so the lessons lie outside of it.
class PowerPopupOnboardingController final : public Component {
public:
    static const ObjectType<PowerPopupOnboardingController> Type;

    void SetOnboarding(const PowerupElement_Option& option);  // a lesson about it lifts it, and points at it
    void TakeBackPrompters();                                 // before the options go

private:
    struct CategoryContainer {
        PowerupCategory Category = PowerupCategory::None;
        Ref<SceneObject> Container;
        static constexpr auto Fields() {
            return FieldList(Field<&CategoryContainer::Category>(), Field<&CategoryContainer::Container>());
        }
    };

    void OnStart() override;
    void OnFrame() override { UpdatePromptCompletion(); }
    Routine UpdatePromptPositions();
    void UpdatePromptCompletion();
    SceneObject* GetContainerForCategory(PowerupCategory category) const;

    std::vector<CategoryContainer> _categoryContainers;
    Ref<PowerPopupManager> _powerPopupManager;
    Ref<OnboardingPrompter> _specialSlotUnlocked;
    Ref<OnboardingPrompter> Purchase1stPowerup, Purchase2ndPowerup;  // point at the option
    Ref<SceneObject> _lessons;                                       // holds all their prompters
    Vector2 _promptOffset{0, -300};
};

}  // namespace Vantrell::Game
