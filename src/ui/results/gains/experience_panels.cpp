// The panels of experience: the account's, and that of the animal which ran, with its doublers.
#include "avatars/players/bars/experience_bars.h"
#include "model/account/player_account.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/results/gains/stats_panel.h"
#include "ui/results/post_game.h"
#include "ui/results/race_figures.h"

namespace Vantrell::Game {

namespace {

// Unlike other gains, none is written without a sign. It says nothing to who has reached the last level.
void SetExperienceGain(LocalizedText& label, int gain, bool isAtTop) {
    // A gain of 0 or less takes the second branch, so 0 is not written as the "+0" that
    // SetQuantity would give; 25 still becomes "+25".
    gain > 0 ? SetQuantity(&label, gain) : SetPlainAmount(&label, gain);
    // The text is filled in either case; at the top just the label's object is hidden, and the
    // rest of the panel stays.
    label.GetObject()->SetActive(!isAtTop);
}

}  // namespace

class LevelStats final : public StatsPanel {
public:
    static const ObjectType<LevelStats> Type;

private:
    const PostRaceBar* GetBar() const override { return _levelBar; }

    // The account has the new values by now, and the old ones where the server named none.
    void Show(const ProgressionStats& gains) override {
        // Both values are those after the race, so the level to start from has to be worked back
        // from LevelDelta.
        const int level = Storage::Account->Level(), experience = Storage::Account->Experience();
        // At level 7 with a delta of 2 this gives 5. The delta is capped at level - 1, so at level
        // 1 a delta of 3 counts as 0 and the result stays 1. The inner max keeps the upper bound
        // from dropping under 0, as std::clamp needs ordered bounds.
        const int levelBefore = level - std::clamp(gains.Level.LevelDelta, 0, std::max(level - 1, 0));
        // Judged by the level before the race, so a player who reaches the last level with this
        // very race still sees the gain.
        SetExperienceGain(*_deltaValue, gains.Level.XpDelta, levelBefore >= Config::Awards().MaxAccountLevel);
        _levelBar->SetLevel(levelBefore);
        // The callback runs once the bar is active, possibly many frames later, so it holds plain
        // copies of the numbers instead of a reference to the gains.
        WhenRevealed(*_levelBar, "ExperiencePanelPostGame", [=, this, before = gains.Level.XpBefore] {
            _levelBar->DoSequence(levelBefore, level, before, experience);
        });
    }

    Ref<PlayerLevelBar> _levelBar;
};

const ObjectType<LevelStats> LevelStats::Type{"LevelStats", StatsPanel::Type, Required<&LevelStats::_levelBar>()};

class AnimalExperienceStats final : public StatsPanel {
public:
    static const ObjectType<AnimalExperienceStats> Type;

private:
    const PostRaceBar* GetBar() const override { return _animalExperienceBar; }

    void Show(const ProgressionStats& gains) override {
        const auto state = gains.AnimalExperienceState;
        // This is the level as stored, with nothing taken off, for the animal that is selected
        // now.
        const int level = Storage::Animals->GetLevel(Storage::Animals->AnimalId());
        SetExperienceGain(*_deltaValue, state.XpDelta, GameConfiguration::AnimalIsMaxLevel(level));
        // The level badge is optional, being registered as a Field; the bar is Required and is
        // used unchecked.
        if (_animalLevel) _animalLevel->Set(level, false);
        WhenRevealed(*_animalExperienceBar, "ExperiencePanelPostGame", [=, this] {
            _animalExperienceBar->DoSequence(AmountBefore(state.XpTotal, state.XpDelta), state.XpTotal,
                                             state.XpDoublerDelta);
        });
    }

    Ref<AnimalExperienceBar> _animalExperienceBar;
    Ref<PlayerLevel> _animalLevel;
};

const ObjectType<AnimalExperienceStats> AnimalExperienceStats::Type{
    "AnimalExperienceStats",
    StatsPanel::Type,
    Required<&AnimalExperienceStats::_animalExperienceBar>(),
    Field<&AnimalExperienceStats::_animalLevel>(),
};

// The stock of doublers, which runs down while the bar shows what they added.
class AnimalExperienceDoublersElement final : public Component {
public:
    static const ObjectType<AnimalExperienceDoublersElement> Type;

    // Published as an Operation, so the start comes from outside. A repeated call drops the
    // running count and begins again at _before; otherwise two routines would write to the same
    // label in turn.
    void StartTickRoutine() {
        if (!GetObject()->IsActive()) return;
        StopAllRoutines();
        StartRoutine(CountOverTime(_before, _after, _tickDuration, [this](int left) { SetRemainder(left); }));
    }

private:
    // Shows the stock from before the race, ready for the tick. Without progression both numbers
    // stay 0 and the label keeps its authored text.
    void OnCreate() override {
        const ProgressionStats* gains = PostGame::GetProgression();
        if (!gains) return;
        _after = gains->AnimalExperienceState.XpDoublerTotal;
        _before = AmountBefore(_after, gains->AnimalExperienceState.XpDoublerDelta);
        SetRemainder(_before);
    }

    void SetRemainder(int amount) { SetPlainAmount(_remainderText, amount); }

    Ref<LocalizedText> _remainderText;
    float _tickDuration = 0.5f;

    int _before = 0, _after = 0;
};

const ObjectType<AnimalExperienceDoublersElement> AnimalExperienceDoublersElement::Type{
    "AnimalExperienceDoublersElement",
    Field<&AnimalExperienceDoublersElement::_remainderText>(),
    Field<&AnimalExperienceDoublersElement::_tickDuration>(),
    Operation<&AnimalExperienceDoublersElement::StartTickRoutine>(),
};

}  // namespace Vantrell::Game
