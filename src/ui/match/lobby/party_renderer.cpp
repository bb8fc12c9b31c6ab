/*
 * Fills the lobby's slots with racers and moves their container between four authored rectangles.
 * Changes in the party redraw the whole row, a change of one racer updates only that slot, and a
 * new match adds its missing racers through delayed PopIn routines. ListRacers decides who stands
 * where, while GetView picks the rectangle from the search, the match, the mode and the size of
 * the party. Redraw and PopIn both finish the row with UpdateLayout, because filling a slot can
 * move the invitation.
 */
#include "ui/match/lobby/party_renderer.h"

#include <algorithm>

#include "app/party/party_module.h"
#include "avatars/motion/avatar_scene_animator.h"
#include "foundation/services/chance.h"
#include "foundation/time/clock.h"
#include "model/account/game_settings.h"
#include "model/account/player_account.h"
#include "model/items/animals.h"
#include "model/match/game_session_data.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "platform/tweens/place_tweens.h"

namespace Vantrell::Game {

namespace {

// Counted from the moment the match is set, not from the last pop. Three newcomers start after at
// most 3 × 0.5 = 1.5 seconds, so this covers their delays too.
constexpr TimeSpan timeToLookAtRivals = TimeSpan::FromMilliseconds(1500);

// A player without a party counts as one, which leads to the solo rectangle.
int CountPartyMembers() { return PartyModule::InParty() ? PartyModule::TryGetParty()->Count() : 1; }

}  // namespace

const ObjectType<PartyCharacterRendererManager> PartyCharacterRendererManager::Type{
    "PartyCharacterRendererManager",
    Required<&PartyCharacterRendererManager::_container>(),
    Required<&PartyCharacterRendererManager::_soloRect>(),
    Required<&PartyCharacterRendererManager::_partyRect>(),
    Required<&PartyCharacterRendererManager::_playingRect>(),
    Required<&PartyCharacterRendererManager::_duosRect>(),
    Required<&PartyCharacterRendererManager::_versusContainer>(),
    Field<&PartyCharacterRendererManager::_partySlots>(),
    Field<&PartyCharacterRendererManager::_invitePopup>(),
    Field<&PartyCharacterRendererManager::_animEase>(),
    Field<&PartyCharacterRendererManager::_animDuration>(),
};

// The menu starts with what the last race has brought, which comes from the row.
void PartyCharacterRendererManager::OnCreate() {
    // Placed at once, without a tween. Remembering the view lets the first UpdateLayout see that
    // the row is already there.
    _view = &GetView();
    _container->SetLayout({.AnchoredPosition = _view->GetLayout().AnchoredPosition, .SizeDelta = _view->GetSize()});
}

void PartyCharacterRendererManager::OnStart() {
    Redraw();
    FollowModel();
}

void PartyCharacterRendererManager::FollowModel() {
    const auto follow = [this](auto& event, auto handler) { _subscriptions.push_back(event.Subscribe(handler)); };
    // Takes any arguments, since the party's events carry different ones.
    const auto redraw = [this](auto&&...) { Redraw(); };
    const auto showSelf = [this](int) { OnRacerChanged(LobbyRacer::Self()); };
    follow(Storage::Animals->OnAnimalChanged, showSelf);
    follow(Storage::Animals->OnOutfitChanged, showSelf);
    // UpdateLayout also refreshes each slot, by way of SetForceHideInvite, and what a slot shows
    // in a search depends on the mode.
    follow(Storage::GameSettings->OnGameModeChanged, [this](Qelm::GameMode) { UpdateLayout(); });
    follow(GameSessionData::OnMatchSetEvent, [this] { OnMatchSet(); });
    follow(PartyModule::OnPartyJoinedEvent, redraw);
    follow(PartyModule::OnLeavePartyEvent, redraw);
    follow(PartyModule::OnPlayerLeftEvent, redraw);
    follow(PartyModule::OnPlayerJoinedEvent, redraw);
    follow(PartyModule::OnPlayerLobbyStateChangedEvent,
           [this](const Party::Player& card) { OnRacerChanged(LobbyRacer::Of(card)); });
}

void PartyCharacterRendererManager::SetSearching(bool isSearching) {
    _isSearching = isSearching;
    if (_invitePopup) _invitePopup->Hide();
    for (PartyMemberSlot* slot : _partySlots) slot->SetSearching(isSearching);
    UpdateLayout();
}

bool PartyCharacterRendererManager::AllAnimalsPoppedIn() const {
    // Finished routines stay in the list, so they are asked whether they run. Without a match the
    // answer is false, however much time has passed.
    return _match && std::ranges::none_of(_popAnimalsRoutines, &RoutineHandle::IsRunning) &&
           Current<Clock>().Steady() - _matchFoundAt > timeToLookAtRivals;
}

// A match says who races, whatever has become of the party since.
std::vector<LobbyRacer> PartyCharacterRendererManager::ListRacers() const {
    std::vector<LobbyRacer> racers;
    if (_match) {
        for (const MatchPlayer& player : _match->matchPlayers) racers.push_back(LobbyRacer::Of(player));
    } else if (const Party* party = PartyModule::TryGetParty()) {
        for (const Party::Player& card : *party) racers.push_back(LobbyRacer::Of(card));
    }
    // The local player is taken out wherever they were listed and put first, built from storage:
    // A, self, B becomes self, A, B.
    std::erase_if(racers, [](const LobbyRacer& racer) { return racer.PlayerId == Storage::Account->PlayerId(); });
    racers.insert(racers.begin(), LobbyRacer::Self());
    return racers;
}

void PartyCharacterRendererManager::Redraw() {
    // The loop below places everybody at once. A pop-in still waiting would put its player into a
    // second slot.
    for (RoutineHandle& popIn : std::exchange(_popAnimalsRoutines, {})) popIn.Stop();
    const std::vector<LobbyRacer> racers = ListRacers();
    for (size_t index = 0; index < _partySlots.size(); ++index) {
        PartyMemberSlot& slot = *_partySlots[index];
        // A slot keeps its animal only if the same player stays at that index. When A leaves self,
        // A, B, the second slot is cleared and given to B, and the third is cleared.
        if (index >= racers.size() || slot.PlayerId() != racers[index].PlayerId) slot.Clear();
        if (index >= racers.size()) continue;
        // Must be read before Set, which fills the slot. The local player at index 0 appears
        // without a pop.
        const bool isNew = slot.IsFree() && index > 0;
        slot.Set(racers[index]);
        if (isNew) slot.PopFx();
    }
    UpdateLayout();
}

void PartyCharacterRendererManager::OnRacerChanged(LobbyRacer racer) {
    // A racer without a slot is ignored here. Newcomers arrive through Redraw or PopIn.
    if (PartyMemberSlot* slot = FindSlot(racer.PlayerId)) slot->Set(std::move(racer));
}

void PartyCharacterRendererManager::OnMatchSet() {
    const Match* match = Storage::GameSessionData->GetMatch();
    // A copy, so that the row doesn't depend on how long the session keeps its match.
    _match = match ? std::optional(*match) : std::nullopt;
    _matchFoundAt = Current<Clock>().Steady();
    // The match is gone: pending pop-ins are stopped and the row returns to the party.
    if (!match) return Redraw();

    float delay = 0;
    for (const MatchPlayer& player : match->matchPlayers) {
        // The local player and party members already in the row keep their slots and add no delay.
        if (IsRendering(player.playerId)) continue;
        // Delays add up, so that racers come one after another: draws of 0.3, 0.5 and 0.25 give
        // starts at 0.3, 0.8 and 1.05 seconds.
        delay += Current<Chance>().Between(0.25f, 0.5f);
        _popAnimalsRoutines.push_back(StartRoutine(PopIn(player, delay)));
    }
}

// The player is taken by value because the routine outlives the loop that starts it.
Routine PartyCharacterRendererManager::PopIn(MatchPlayer player, float delay) {
    co_await Seconds(delay);
    // Chosen only after the wait, since earlier pop-ins have filled slots by then. With none free
    // the racer is left out.
    PartyMemberSlot* slot = GetFirstAvailableSlot();
    if (!slot) co_return;
    slot->Set(LobbyRacer::Of(player));
    if (auto* animator = slot->GetAnimal().GetAvatarRenderHelper().GetSceneAnimator())
        animator->SetStartIdleTimer(0.25f);
    UpdateLayout();
    slot->PopFx();
}

PartyMemberSlot* PartyCharacterRendererManager::FindSlot(std::string_view playerId) const {
    for (PartyMemberSlot* slot : _partySlots) {
        // A free slot has an empty id, which an empty playerId would otherwise match.
        if (!slot->IsFree() && slot->PlayerId() == playerId) return slot;
    }
    return nullptr;
}

PartyMemberSlot* PartyCharacterRendererManager::GetFirstAvailableSlot() const {
    const auto slot = std::ranges::find_if(_partySlots, [](const auto& one) { return one->IsFree(); });
    return slot == _partySlots.end() ? nullptr : *slot;
}

void PartyCharacterRendererManager::UpdateLayout() {
    // At most the first free slot invites. In a full party this is null, which no slot equals, so
    // all of them hide the button.
    const PartyMemberSlot* inviting = PartyModule::IsPartyFull() ? nullptr : GetFirstAvailableSlot();
    for (PartyMemberSlot* slot : _partySlots) slot->SetForceHideInvite(slot != inviting);

    const Transform* view = &GetView();
    _versusContainer->SetActive(view == _duosRect);
    // Records the new goal and compares it with the former one. The same goal leaves a glide under
    // way undisturbed.
    if (std::exchange(_view, view) == view) return;
    // Otherwise the old tweens would go on pulling the container towards the former rectangle.
    KillTweens(*_container);
    TweenSizeDelta(*_container, view->GetSize(), _animDuration).SetEase(_animEase);
    TweenAnchoredPosition(*_container, view->GetLayout().AnchoredPosition, _animDuration).SetEase(_animEase);
}

const Transform& PartyCharacterRendererManager::GetView() const {
    // A party that races among itself stays in its own rectangle even during a search.
    const bool expectsRivals = (_isSearching || _match) && !PartyModule::RacesAmongItself();
    if (expectsRivals) return *(Storage::GameSettings->IsTeamGameMode() ? _duosRect : _playingRect);
    return *(CountPartyMembers() > 1 ? _partyRect : _soloRect);
}

}  // namespace Vantrell::Game
