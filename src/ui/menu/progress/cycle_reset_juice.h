// The paw tokens that make up for the end of a league's cycle fly from the player's trophies into the season pass's
// button, whose bar counts through as many tiers as they fill. Then what has become legendary flies to the profile.
#pragma once

#include "ui/menu/progress/runner_pass_button.h"

namespace Vantrell::Game {

class CycleResetJuice final : public Component {
public:
    static const ObjectType<CycleResetJuice> Type;

    // The screen of the reset leaves this for the next main menu, which plays it once. The model has it already.
    struct Amounts {
        int PawtokenJuice = 0, LegendaryTrophyJuice = 0, LegendaryMedalJuice = 0;
    };
    static Amounts& Waiting();

private:
    void OnStart() override;
    Routine PlayReset(Amounts amounts);
    Routine PlayPawTokens(int amount);
    void SpawnLegendaryTrophiesJuice(int legendaryTrophies, int legendaryMedals);
    void SpawnLegendaryMedalsJuice(int amount);
    void ShowArrived(float share);

    Ref<Transform> _playerTrophyRect, _playerProfileRect, _passButtonPawtokenRect;
    Ref<LagProgressBar> _passButtonBar;
    Ref<RunnerPassButton> _runnerPassButton;
    int _capJuiceAmount = 20;  // pieces that stand for any larger amount

    int _pawtokenAmount = 0;
    int _shownTier = 0, _shownProgress = 0;
};

}  // namespace Vantrell::Game
