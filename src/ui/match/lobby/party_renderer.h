// The row of racers in the middle of the main menu, the template Match/Lobby: the local player first, then the party,
// and once a match is found its other racers, who pop in one after another. The row is one rectangle, which glides to
// where an authored one lies: for a player alone, for a party, or for the four of a race.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "foundation/time/date_time.h"
#include "platform/tweens/tween.h"
#include "ui/match/lobby/party_member_slot.h"
#include "ui/menu/invitations/invite_friend_popup.h"

namespace Vantrell::Game {

class PartyCharacterRendererManager final : public Component {
public:
    static const ObjectType<PartyCharacterRendererManager> Type;

    void SetSearching(bool isSearching);  // centres the row, with small nameplates and without invitations
    bool AllAnimalsPoppedIn() const;      // of a match, and there was time to look at them
    bool IsRendering(std::string_view playerId) const { return FindSlot(playerId) != nullptr; }

private:
    void OnCreate() override;
    void OnStart() override;
    void FollowModel();
    void Redraw();
    void OnRacerChanged(LobbyRacer racer);
    void OnMatchSet();
    Routine PopIn(MatchPlayer player, float delay);

    std::vector<LobbyRacer> ListRacers() const;
    PartyMemberSlot* FindSlot(std::string_view playerId) const;
    PartyMemberSlot* GetFirstAvailableSlot() const;
    void UpdateLayout();
    const Transform& GetView() const;

    Ref<Transform> _container;
    Ref<Transform> _soloRect, _partyRect, _playingRect;
    Ref<Transform> _duosRect;           // for playing in duos, above the banners of the teams
    Ref<SceneObject> _versusContainer;  // the sides of the two teams, behind the row, for everybody who plays in duos
    std::vector<Ref<PartyMemberSlot>> _partySlots;
    Ref<InviteFriendPopup> _invitePopup;
    Ease _animEase = Ease::OutSine;
    float _animDuration = 0.5f;

    bool _isSearching = false;
    std::optional<Match> _match;
    TimeSpan _matchFoundAt;  // on the steady clock
    std::vector<RoutineHandle> _popAnimalsRoutines;
    Ref<const Transform> _view;  // where the row is, or is going
    std::vector<Subscription> _subscriptions;
};

}  // namespace Vantrell::Game
