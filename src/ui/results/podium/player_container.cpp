/*
 * Fills one place with a racer and moves the animal to suit the outcome. Set is the way in: it
 * keeps the racer's id, wakes the object, fills the optional views and starts the cheering or the
 * sulking. IsBot and Inspect work from the kept id, so they answer for whoever was set last.
 */
#include "ui/results/podium/player_container.h"

#include "avatars/catalogue/animal_mapper.h"
#include "avatars/motion/avatar_scene_animator.h"
#include "foundation/services/chance.h"
#include "model/match/game_session_data.h"
#include "model/social/friends_state.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "widgets/screens/screen_arguments.h"

namespace Vantrell::Game {

const ObjectType<PlayerContainer> PlayerContainer::Type{
    "PlayerContainer",
    Required<&PlayerContainer::_uiAnimal>(),
    Field<&PlayerContainer::_actionPopup>(),
    Field<&PlayerContainer::_nameplate>(),
    Field<&PlayerContainer::_selfAction>(),
    Field<&PlayerContainer::_friendAction>(),
    Field<&PlayerContainer::_botAction>(),
    Operation<&PlayerContainer::Inspect>(),
};

// The id is stored first because IsBot, further down, reads it. The three events are decided
// independently, so one racer can raise several of them, or none.
void PlayerContainer::Set(const Results::Result& racer, bool victor, bool playPodiumVfx) {
    _playerId = racer.Player.PlayerId;
    GetObject()->SetActive(true);
    if (_nameplate) SetNameplate(racer);
    if (_actionPopup) _actionPopup->SetPlayerId(_playerId);
    if (Storage::Friends->IsFriend(_playerId)) _friendAction.Raise();
    if (racer.IsLocalPlayer()) _selfAction.Raise();
    if (IsBot()) _botAction.Raise();

    _uiAnimal->GetAvatarRenderHelper().UpdateCharacter(racer.Player.Outfit, /*allowIdleAnimations=*/false);
    if (victor) {
        Cheer(racer.Player.Outfit.WinAnimation());
    } else {
        StartRoutine(Sulk());
    }
    if (playPodiumVfx) _uiAnimal->TryCreatePodiumEffect();
}

// Who has no account, as in a race without a server, counts as one.
bool PlayerContainer::IsBot() const {
    // An id that the session doesn't know gives null, and its owner then counts as a person unless
    // the id is empty.
    const MatchPlayer* player = Storage::GameSessionData->GetMatchPlayer(_playerId);
    return _playerId.empty() || (player && player->bot);
}

void PlayerContainer::SetNameplate(const Results::Result& racer) {
    const Results::Result::PlayerInfo& player = racer.Player;
    _nameplate->Set({.PlayerId = player.PlayerId,
                     .Username = player.Username,
                     .Code = player.Code,
                     .ClanName = player.ClanName,
                     .AnimalLevel = player.Level,
                     .Trophies = player.Trophies,
                     .Rank = player.Rank,
                     .IsLocalPlayer = racer.IsLocalPlayer()});
    _nameplate->SetPlayerIcon(player.Icon);
    _nameplate->SetBarClearStyle(!racer.IsLocalPlayer());
}

void PlayerContainer::Cheer(int winAnimationId) {
    AvatarRenderHelper& animal = _uiAnimal->GetAvatarRenderHelper();
    // A negative id is raised to 0, so -1 looks up the same entry as 0. The override goes in
    // before the trigger, so that it is there when the animation starts; without one the trigger
    // is pulled all the same.
    const WinAnimationObject* own = AnimalMapper::GetWinEffectAccessory(std::max(winAnimationId, 0));
    if (own && animal.GetSceneAnimator()) animal.GetSceneAnimator()->SetOverrideWinAnimations(*own);
    animal.TriggerAnimators("PostGame_Win");
}

Routine PlayerContainer::Sulk() {
    constexpr float longestDelay = 0.5f;  // so that the losers don't move in step
    co_await Seconds(Current<Chance>().Between(0.0f, longestDelay));
    _uiAnimal->GetAvatarRenderHelper().TriggerAnimators("PostGame_Lose");
}

// An empty id counts as a bot, so the profile is never opened without an id.
void PlayerContainer::Inspect() {
    if (!IsBot()) OpenScreen(PlayerProfileArguments{.PlayerId = _playerId});
}

}  // namespace Vantrell::Game
