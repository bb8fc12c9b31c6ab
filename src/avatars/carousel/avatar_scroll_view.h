// The carousel of all animals, twice over so that there is more to either side. The one that has come to rest in the
// middle is in focus. Its template is Avatars/Carousel.
#pragma once

#include "avatars/carousel/animal_order.h"
#include "model/account/synced_settings.h"
#include "platform/lists/row_models.h"

namespace Vantrell::Game {

class AvatarScrollView final : public RecyclingList {
public:
    static const ObjectType<AvatarScrollView> Type;

    // The last that was in focus. It outlasts the screen.
    static int& AnimalInFocus();
    static void OpenNextAtLoans();  // once, so that news of them leads somewhere

    void SetSortedData();
    void ScrollToSelectedAnimal();
    void SmoothScrollTo(int itemIndex);

    void Set(const Qelm::AnimalState& outfit);  // puts it in focus
    const std::optional<Qelm::AnimalState>& GetAnimalInFocus() const { return _currentlyInFocus; }
    bool HasSomethingInFocus() const { return _currentlyInFocus.has_value(); }
    bool CanCustomizeAnimalInFocus() const;
    void OnWheel(Vector2 notches) override;  // a notch is an animal
    bool MovingScrollView() const { return IsDragging() || GetVelocity() != 0 || IsGliding(); }

    void SelectAnimalInFocus();  // if the player has it; that closes the screen
    // Moves the prompts that are about this animal onto its row.
    void AttachOnboardingPrompter(SceneObject& row, int animalId) const;

private:
    struct Prompt {
        OnboardingSetting Step{};
        Ref<SceneObject> Prompter;
        static constexpr auto Fields() { return FieldList(Field<&Prompt::Step>(), Field<&Prompt::Prompter>()); }
    };

    void OnStart() override;
    void OnFrame() override;
    std::unique_ptr<RowView> CreateViewsHolder(int) override { return MakeView(*_row); }
    void UpdateViewsHolder(RowView& view) override;
    void SetSnapping(bool isActive);

    Ref<SceneObject> _row;
    AvatarSortBy _startSortingMode = AvatarSortBy::AnimalId;
    std::vector<Prompt> _onboardingPrompters;

    RowModels<AvatarModel> _data{*this};
    std::optional<Qelm::AnimalState> _currentlyInFocus;
    std::optional<int> _guest;    // on loan, at which it opens in place of the selected one
    std::optional<int> _nextRow;  // while it glides there
    float _turned = 0;            // parts of a notch, as touchpads send them
};

}  // namespace Vantrell::Game
