// The card of one game mode, the template Match/ModeCard. It is locked, still to come, has new maps to claim, or can be
// chosen; a mode for which the server offers no map has no card.
#pragma once

#include <string>
#include <vector>

#include "platform/frame/routine.h"
#include "ui/match/modes/map_pool_view.h"
#include "widgets/button/qelm_button.h"
#include "widgets/labels/time_labels.h"

namespace Vantrell::Game {

class GameModeElement final : public Component {
public:
    static const ObjectType<GameModeElement> Type;

    static bool IsLocked(Qelm::GameMode gameMode);
    Qelm::GameMode GetGameMode() const { return _gameMode; }

    void OnTap();
    void Refresh();  // from the model

    // The server's answer to this card's claim.
    void OnClaimed();
    void OnClaimRefused();

private:
    void OnStart() override;
    void OnDestroy() override;
    void ShowLock();
    void ShowPool(const MapPool& pool);
    void ShowHighlight();
    bool IsClaimable() const;
    void Claim();
    void Select();

    Qelm::GameMode _gameMode = Qelm::GameMode::QuickPlay;
    Ref<SceneObject> _highlighted, _timerContainer, _pawTokenContainer, _lockedContainer, _comingSoonContainer;
    Ref<SceneObject> _buttonContainer;  // the maps
    std::vector<Ref<MapPoolView>> _mapPools;
    Ref<LocalizationTimeManager> _timer;
    Ref<LocalizedText> _elitesNewSeasonStartedText, _unlockSubText;
    Ref<Core::Sequencer> _claim;

    bool _cannotClaim = false;  // for as long as the screen is open
    Subscription _modeChanges;
};

}  // namespace Vantrell::Game
