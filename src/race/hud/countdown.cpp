#include "race/hud/countdown.h"

#include "app/audio/ui_sounds.h"
#include "app/screens/scene_manager.h"
#include "model/account/player_account.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "race/driver/game_controller.h"
#include "race/tutorial/onboarding.h"

namespace Vantrell::Game {

const ObjectType<Countdown> Countdown::Type{
    "Countdown",
    Required<&Countdown::_counter>(),
    Required<&Countdown::_mapLocalize>(),
    Required<&Countdown::_mapName>(),
    Required<&Countdown::_countdownSequencer>(),
    Field<&Countdown::_showCountdownFramesToGo>(),
    Field<&Countdown::_showMapNameFramesToGo>(),
};

void Countdown::Create() {
    if (!Onboarding::Instance()) SceneManager::Load("Countdown", LoadMode::Additive, false);
}

void Countdown::OnStart() {
    if (const auto* session = GameController::GetSession()) {
        _mapLocalize->SetTerm(Format("MAPS/MAP_{0}", session->GetMapId()));
    }
}

void Countdown::OnLateFrame() {
    const GameController* race = GameController::Instance();
    const int remaining = race ? race->GetFramesToStart() : INT32_MIN;
    if (remaining < -GameController::FramesPerSecond) {
        SceneManager::Unload("Countdown");
        return SetEnabled(false);
    }
    _mapName->SetActive(remaining < _showMapNameFramesToGo);
    _counter->GetObject()->SetActive(remaining < _showCountdownFramesToGo);

    const int number = remaining > 0 ? remaining / GameController::FramesPerSecond + 1 : 0;
    if (std::exchange(_lastNumber, number) == number || number > 3) return;
    number > 0 ? _counter->SetText(std::to_string(number)) : _counter->SetTerm("IN_GAME/GO");
    PlayUiSound(number > 0 ? Format("countdown_{0}", number) : "countdown_go", true);
    _countdownSequencer->Play();
}

constexpr auto DeclaredNames(CountdownSequencerController::Need) {
    using Need = CountdownSequencerController::Need;
    return std::array{std::pair{Need::Nothing, "Nothing"}, std::pair{Need::Slam, "Slam"},
                      std::pair{Need::Special, "Special"}};
}

constexpr auto CountdownSequencerController::Reveal::Fields() {
    return FieldList(Field<&Reveal::Object>(), Field<&Reveal::FramesToGo>(), Field<&Reveal::Needs>());
}

const ObjectType<CountdownSequencerController> CountdownSequencerController::Type{
    "CountdownSequencerController",
    Field<&CountdownSequencerController::_reveals>(),
};

void CountdownSequencerController::OnCreate() {
    const GameController* race = GameController::Instance();
    const PlayerAccount& account = *Storage::Account;
    const bool hasSpecial = account.HasUnlockedSpecial && race && race->LocalPlayerEntity->GetSpecialId() != 0;
    for (const Reveal& reveal : _reveals) reveal.Object->SetActive(false);
    std::erase_if(_reveals, [&](const Reveal& reveal) {
        return (reveal.Needs == Need::Slam && !account.HasUnlockedSlamAbility) ||
               (reveal.Needs == Need::Special && !hasSpecial);
    });
}

void CountdownSequencerController::OnLateFrame() {
    const GameController* race = GameController::Instance();
    if (!race) return;
    const int remaining = race->GetFramesToStart();
    std::erase_if(_reveals, [&](const Reveal& reveal) {
        if (remaining <= reveal.FramesToGo) reveal.Object->SetActive(true);
        return remaining <= reveal.FramesToGo;
    });
    _hasSeenCountdown |= remaining >= 0;
    if (remaining > 0) return;
    SetEnabled(false);
    if (_hasSeenCountdown) OnFinishedCountdown.Raise();
}

}  // namespace Vantrell::Game
