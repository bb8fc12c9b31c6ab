/*
 * Shows one racer, or a free place, and keeps its parts in line with the search, the mode and the
 * party. Set, Clear, SetSearching and SetForceHideInvite change the stored state and then call
 * Refresh, which derives from it what is visible. The slot follows no events of the party or the
 * mode, so its owner must call in after such a change. The handlers of its buttons rely on the
 * canvas group that Refresh has set. A separate renderer at the end draws the selected animal on
 * its own.
 */
#include "ui/match/lobby/party_member_slot.h"

#include "app/audio/ui_sounds.h"
#include "app/party/party_module.h"
#include "model/account/game_settings.h"
#include "model/account/player_account.h"
#include "model/items/animals.h"
#include "model/items/outfit.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "platform/tweens/place_tweens.h"
#include "widgets/screens/screen_arguments.h"

namespace Vantrell::Game {

const ObjectType<PartyMemberSlot> PartyMemberSlot::Type{
    "PartyMemberSlot",
    Required<&PartyMemberSlot::_canvasGroup>(),
    Required<&PartyMemberSlot::_inviteButton>(),
    Required<&PartyMemberSlot::_leaderIndicator>(),
    Required<&PartyMemberSlot::_readyIndicator>(),
    Required<&PartyMemberSlot::_waitingIndicator>(),
    Field<&PartyMemberSlot::_selfIndicator>(),
    Required<&PartyMemberSlot::_popFx>(),
    Required<&PartyMemberSlot::_actionPopup>(),
    Required<&PartyMemberSlot::_nameplate>(),
    Required<&PartyMemberSlot::_animal>(),
    Required<&PartyMemberSlot::_bannerView>(),
    Operation<&PartyMemberSlot::GoToAnimals>(),
    Operation<&PartyMemberSlot::GoToAnimalUpgrade>(),
    Operation<&PartyMemberSlot::Inspect>(),
    Operation<&PartyMemberSlot::ExpandPopup>(),
};

void PartyMemberSlot::Set(LobbyRacer racer) {
    // Compared before the new racer replaces the old one. A change of trophies with the same
    // outfit updates the nameplate but leaves the animal standing.
    const bool requiresRedraw = !_racer || !Utils::Extensions::HasSameOutfit(racer.Animal, _racer->Animal);
    _racer = std::move(racer);
    // Makes the animal's object active before Show is called on it.
    Refresh();
    ShowRacer(*_racer);
    if (requiresRedraw) _animal->Show(_racer->Animal);
}

void PartyMemberSlot::ShowRacer(const LobbyRacer& racer) {
    const bool isSelf = IsLocalPlayer();
    _nameplate->Set({racer.PlayerId, racer.Username, racer.UsernameCode, racer.ClanName, racer.Animal.level,
                     racer.Animal.trophies, racer.Animal.rank, !isSelf, isSelf});
    _nameplate->SetPlayerIcon(racer.Icon);
    _nameplate->SetBarClearStyle(!isSelf);
    _actionPopup->SetPlayerId(racer.PlayerId);
    _leaderIndicator->SetActive(PartyModule::IsPartyLeader(racer.PlayerId));
    // While the countdown runs it alone decides about the tick. A card that arrives as unready in
    // those two seconds would otherwise take it away early.
    if (!_hideReadyIndicator.IsRunning()) _readyIndicator->SetActive(racer.IsReady);
    // Without an emblem the former banner stays loaded, but Refresh keeps it hidden.
    if (racer.Emblem) _bannerView->SetBannerView(*racer.Emblem);
}

void PartyMemberSlot::Clear() {
    // Clearing a free slot is allowed, and then there is no character to remove.
    if (_racer) _animal->GetAvatarRenderHelper().RemoveCharacter();
    _racer.reset();
    _actionPopup->GetComponent<PlayerActionPopup>()->ForceCollapse();
    Refresh();
}

void PartyMemberSlot::PopFx() {
    _popFx->Play();
    PlayUiSound("Pop");
    // A pop that is still running is brought to its end first. Otherwise the new tween, which
    // grows from the squashed scale to the current one, would take a half-grown animal for its
    // goal.
    CompleteTweens(_animal->GetTransform());
    TweenScale(_animal->GetTransform(), {0.5f, 0.1f, 1}, 0.4f).From().SetEase(Ease::OutBack);
}

bool PartyMemberSlot::IsLocalPlayer() const { return _racer && _racer->PlayerId == Storage::Account->PlayerId(); }

void PartyMemberSlot::SetForceHideInvite(bool forceHide) {
    _forceHideInvite = forceHide;
    Refresh();
}

void PartyMemberSlot::SetSearching(bool isSearching) {
    _isSearching = isSearching;
    // An earlier countdown must not hide the tick of a later search, nor the one restored below.
    _hideReadyIndicator.Stop();
    if (isSearching) {
        _actionPopup->GetComponent<PlayerActionPopup>()->ForceCollapse();
        if (GetObject()->IsActive()) _hideReadyIndicator = StartRoutine(HideReadyIndicatorSoon());
    } else {
        // Catches up with any change of readiness that ShowRacer left out during the countdown.
        _readyIndicator->SetActive(_racer && _racer->IsReady);
    }
    Refresh();
}

// The search makes everybody unready at once, but the ticks tell why it began.
Routine PartyMemberSlot::HideReadyIndicatorSoon() {
    co_await Seconds(2);
    _readyIndicator->SetActive(false);
}

void PartyMemberSlot::Refresh() {
    // In a team mode the plate vanishes during a search although the racer stays. The animal goes
    // by IsFree alone and remains visible.
    const bool isShown = _racer && !(_isSearching && Storage::GameSettings->IsTeamGameMode());
    // Strangers from a match are shown but can't be pressed: for them the alpha is 1 and both
    // flags are false.
    const bool isOurs = isShown && (IsLocalPlayer() || PartyModule::IsPlayerInParty(PlayerId()));
    Utils::Extensions::Set(*_canvasGroup, isShown ? 1 : 0, isOurs, isOurs && !_isSearching);
    _nameplate->SetMinimal(_isSearching);
    _animal->GetObject()->SetActive(!IsFree());
    _bannerView->GetObject()->SetActive(isShown && _isSearching && _racer->Emblem);
    _inviteButton->SetActive(IsFree() && !_forceHideInvite && !_isSearching);
    // A party that races among itself waits for nobody, so its free places show nothing.
    _waitingIndicator->SetActive(IsFree() && _isSearching && !PartyModule::RacesAmongItself());
    // May be absent, as it is not a required field, hence the setter that copes with that.
    Utils::Extensions::SafeSetActive(_selfIndicator, _isSearching);
}

void PartyMemberSlot::GoToAnimals() {
    if (IsInteractive() && IsLocalPlayer()) SceneManager::Load(Scene::Animals);
}

void PartyMemberSlot::GoToAnimalUpgrade() {
    if (IsInteractive() && IsLocalPlayer()) OpenScreen(AnimalDetailsArguments{Storage::Animals->AnimalId()});
}

void PartyMemberSlot::Inspect() {
    // IsInteractive also makes sure that there is a racer to read the id from.
    if (IsInteractive() && !IsLocalPlayer()) OpenScreen(PlayerProfileArguments{_racer->PlayerId, false, {}});
}

void PartyMemberSlot::ExpandPopup() {
    if (!IsInteractive() || IsLocalPlayer()) return;
    // Worked out at each press, before the popup opens, rather than kept from an earlier one.
    _actionPopup->SetKickVisibility();
    _actionPopup->GetComponent<PlayerActionPopup>()->Toggle();
}

// Always shows the animal that the player has selected.
class SelfCharacterRenderer final : public AvatarRenderHelper {
public:
    static const ObjectType<SelfCharacterRenderer> Type;

private:
    void OnStart() override { StartRoutine(Follow()); }
    Routine Follow() {
        co_await NextFrame();
        // Subscribed before the first drawing, with no wait between the two, so that no selection
        // falls into a gap.
        _changes = Storage::Animals->OnAnimalChanged.Subscribe([this](int) { ShowSelected(); });
        ShowSelected();
    }
    void ShowSelected() {
        RemoveCharacter();
        UpdateCharacter(Storage::Animals->GetCurrent());
        // There may be no avatar after the update, and then there is nothing to turn or outline.
        if (!GetAvatar()) return;
        Transform& animal = GetAvatar()->GetTransform();
        animal.SetLocalRotation(Quaternion::FromEuler({0, _turn, 0}));
        // Done for every new character, since the thickness depends on the scale of the avatar
        // just built.
        OutlineFactory::SetAdaptiveOutlineThickness(GetMesh()->GetAllActiveRenderers(), animal.GetScale().Y);
    }

    // Rotation about the vertical axis, which the scene can set.
    float _turn = 0;
    Subscription _changes;
};

const ObjectType<SelfCharacterRenderer> SelfCharacterRenderer::Type{"SelfCharacterRenderer", AvatarRenderHelper::Type,
                                                                    Field<&SelfCharacterRenderer::_turn>()};

}  // namespace Vantrell::Game
