// One racer's place on the podium: the animal, which cheers or sulks, and its nameplate. It is inactive until it is
// set.
#pragma once

#include "avatars/players/names/nameplates.h"
#include "avatars/players/social/player_actions.h"
#include "avatars/presenter/ui_animal.h"
#include "model/match/results.h"

namespace Vantrell::Game {

class PlayerContainer final : public Component {
public:
    static const ObjectType<PlayerContainer> Type;

    void Set(const Results::Result& racer, bool victor, bool playPodiumVfx);
    void Inspect();  // opens the profile of anybody but a bot

private:
    bool IsBot() const;
    void SetNameplate(const Results::Result& racer);
    void Cheer(int winAnimationId);
    Routine Sulk();

    Ref<UIAnimal> _uiAnimal;
    Ref<PlayerActionPopupSocial> _actionPopup;
    Ref<PlayerNameplate> _nameplate;
    AuthoredEvent<> _selfAction, _friendAction, _botAction;

    std::string _playerId;
};

}  // namespace Vantrell::Game
