// The level track of the shown animal: a row for each level, and one for the end. It scrolls to the animal's level
// whenever it appears; the first time it takes the player on a tour to the last reward and back, during which a tap
// only leads back at once. Its template is Customize/LevelTrack, whose screen says what `onUpgrade` does.
#pragma once

#include <vector>

#include "foundation/event.h"
#include "platform/canvas/canvas_group.h"
#include "platform/frame/routine.h"
#include "platform/lists/recycling_list.h"

namespace Vantrell::Game {

class LevelList final : public RecyclingList {
public:
    static const ObjectType<LevelList> Type;

    static inline Event<int> OnTriggerLevelAnimation;  // the level that is presented
    AuthoredEvent<> OnUpgrade;                         // the player asks for the next level

private:
    void OnEnable() override;
    void OnDisable() override;
    std::unique_ptr<RowView> CreateViewsHolder(int itemIndex) override;
    bool IsRecyclable(const RowView& view, int itemIndex) const override;
    void UpdateViewsHolder(RowView& view) override;

    Routine Appear();
    Routine ShowFinalLevelRewardSequence();
    Routine Linger(float seconds);
    void EndTour();
    void SetTextState();
    int GetCurrentLevelIndex() const;

    Ref<SceneObject> _row, _endCap;
    Ref<CanvasGroup> _canvasGroup;              // fades in
    Ref<SceneObject> _textState1, _textState2;  // hints for a new player, and for one who has come further

    int _animalId = 0;
    bool _isOnTour = false, _isHurried = false;
    std::vector<Subscription> _changes;
};

// While its object is active, the screen's animal can't be seen or touched.
class LevelTab final : public Component {
public:
    static const ObjectType<LevelTab> Type;

private:
    void OnEnable() override;
    void OnDisable() override;

    Ref<CanvasGroup> _characterView;
};

}  // namespace Vantrell::Game
