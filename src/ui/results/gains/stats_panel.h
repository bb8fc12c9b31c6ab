// A panel of the results tells of one kind of gain: its total, a row for each source, and as a rule a bar.
// Its component lies on a slot that is active from the start, and its look on a child that the summary reveals. The
// slot hides itself where the race has nothing of that kind to give; the bar waits until it can be seen.
#pragma once

#include <functional>
#include <string_view>

#include "avatars/players/bars/post_race_bar.h"
#include "model/match/race_rewards.h"
#include "platform/text/localized_text.h"
#include "simulation/config/game_mode.h"
#include "ui/results/pacing.h"

namespace Vantrell::Game {

// These fill the label's parameter AMOUNT, where there is a label.
void SetQuantity(LocalizedText* label, int amount);     // with its sign, and 0 as "+0"
void SetQuantityRow(LocalizedText* label, int amount);  // likewise, but 0 hides the label's parent
void SetPlainAmount(LocalizedText* label, int amount);

// The row of the reward for a good time, whose title says how good it was.
class TimePercentileStat final : public Component {
public:
    static const ObjectType<TimePercentileStat> Type;
    void Set(int amount);  // 0 hides it

private:
    Ref<LocalizedText> _title, _value;
};

class StatsPanel : public Component, public ISequenceable {
public:
    static const ObjectType<StatsPanel> Type;
    bool SequenceFinished() const override { return !GetBar() || GetBar()->SequenceFinished(); }

protected:
    virtual bool IsShownIn(Qelm::GameMode) const { return true; }
    virtual void Show(const ProgressionStats& gains) = 0;
    virtual const PostRaceBar* GetBar() const { return nullptr; }

    struct Sources {
        int Placement = 0, BestTime = 0, Finished = 0;
    };
    void SetSources(Sources sources);
    void WhenRevealed(const Component& part, std::string_view sound, std::function<void()> play);

    Ref<LocalizedText> _deltaValue;

private:
    void OnStart() override;
    Routine PlayWhenActive(Ref<SceneObject> part, std::string_view sound, std::function<void()> play);

    Ref<LocalizedText> _placementValue, _finishedValue;
    Ref<TimePercentileStat> _bestTime;
};

}  // namespace Vantrell::Game
