// One place of the lobby, the template Match/Slot: a racer's animal below a nameplate, with the leader's crown and a
// tick for who is ready. A free one may offer to invite a friend. During a search nothing of it can be pressed, clans
// show their banners, and in duos the plates make way for those of the teams.
#pragma once

#include <optional>
#include <string_view>

#include "avatars/players/names/clan_banner.h"
#include "avatars/players/names/nameplates.h"
#include "avatars/players/social/player_actions.h"
#include "avatars/presenter/ui_animal.h"
#include "platform/canvas/canvas_group.h"
#include "platform/frame/routine.h"
#include "platform/particles/particle_system.h"
#include "ui/match/lobby/lobby_racer.h"
#include "widgets/popups/player_action_popup.h"

namespace Vantrell::Game {

class PartyMemberSlot final : public Component {
public:
    static const ObjectType<PartyMemberSlot> Type;

    void Set(LobbyRacer racer);  // the animal is built anew only when it looks different
    void Clear();
    void PopFx();

    bool IsFree() const { return !_racer; }
    std::string_view PlayerId() const { return _racer ? std::string_view(_racer->PlayerId) : std::string_view(); }
    bool IsLocalPlayer() const;
    UIAnimal& GetAnimal() const { return *_animal; }

    void SetForceHideInvite(bool forceHide);
    void SetSearching(bool isSearching);

    // For its buttons. The first two are the local player's, the others for everybody else.
    void GoToAnimals();
    void GoToAnimalUpgrade();
    void Inspect();
    void ExpandPopup();

private:
    void ShowRacer(const LobbyRacer& racer);
    void Refresh();
    Routine HideReadyIndicatorSoon();
    bool IsInteractive() const { return _racer && _canvasGroup->IsInteractable(); }

    Ref<CanvasGroup> _canvasGroup;  // of all that a racer brings but the animal
    Ref<SceneObject> _inviteButton, _leaderIndicator, _readyIndicator;
    Ref<SceneObject> _waitingIndicator;  // while the search may still fill it
    Ref<SceneObject> _selfIndicator;     // during a search; only the first slot has one
    Ref<ParticleSystem> _popFx;
    Ref<PlayerActionPopupSocial> _actionPopup;
    Ref<PlayerNameplate> _nameplate;
    Ref<UIAnimal> _animal;
    Ref<ClanSetBannerView> _bannerView;

    std::optional<LobbyRacer> _racer;
    bool _forceHideInvite = false, _isSearching = false;
    RoutineHandle _hideReadyIndicator;
};

}  // namespace Vantrell::Game
