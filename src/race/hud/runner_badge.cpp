/*
 * Ties a badge to one runner and repaints it every frame. Show picks the ring's colour once, by
 * side and by place among the rivals, and listens for the runner's deaths. The handler only starts
 * a timer; OnLateFrame turns that timer and the runner's flags into what ring, portrait and marks
 * show. Until Show has been called there is no runner, and the frame update does nothing.
 */
#include "race/hud/runner_badge.h"

#include "avatars/render/model_icon.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "simulation/entities/team.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Game {

const ObjectType<RunnerBadge> RunnerBadge::Type{
    "RunnerBadge",
    Required<&RunnerBadge::_ring>(),
    Required<&RunnerBadge::_portrait>(),
    Required<&RunnerBadge::_disconnected>(),
    Required<&RunnerBadge::_finished>(),
    Field<&RunnerBadge::_localPlayerColour>(),
    Field<&RunnerBadge::_friendColour>(),
    Field<&RunnerBadge::_deadFrameColour>(),
    Field<&RunnerBadge::_otherPlayerColours>(),
    Field<&RunnerBadge::_deadColourFrameDuration>(),
};

Side GetSide(const Qelm::PlayerEntity& runner) {
    if (runner.IsLocalPlayer) return Side::Own;
    return Qelm::QelmTeam::OnLocalPlayerTeam(runner) ? Side::Friend : Side::Rival;
}

void RunnerBadge::Show(Player& player) {
    _runner = player.GetPlayerEntity();
    _hasLeft = false;
    _portrait->SetPortrait(_runner->Outfit);
    const Qelm::QelmSession& session = _runner->GetSession();

    size_t rivalsBefore = 0;
    // Relies on the players standing in the order of PlayerIndex. With rival, own, friend, rival
    // at 0 to 3, the last has one rival before it and takes the second colour, so own side and
    // friends leave no gaps. The list needs a colour for each rival, or at() throws.
    for (const auto* other : std::span(session.GetAllPlayers()).first(_runner->PlayerIndex)) {
        rivalsBefore += GetSide(*other) == Side::Rival;
    }
    const Side side = GetSide(*_runner);
    _color = side == Side::Own      ? _localPlayerColour
             : side == Side::Friend ? _friendColour
                                    : _otherPlayerColours.at(rivalsBefore);

    // Only a death whose KilledBy is the id of a powerup starts the timer.
    _deaths = player.OnDied.Subscribe([this, &session](const Qelm::LifeState& life) {
        if (session.GetPowerup(life.KilledBy)) _deathTimer = _deadColourFrameDuration;
    });
}

void RunnerBadge::OnLateFrame() {
    if (!_runner) return;
    _deathTimer -= FrameTime::Now().Step;
    _ring->SetColor(_deathTimer > 0 ? _deadFrameColour : _color);
    // Latched before the marks are set: once a runner disconnects unconfirmed, a later
    // ServerConfirmedDone can't bring up the finished mark. One that disconnects after it was
    // confirmed keeps that mark.
    _hasLeft |= _runner->IsDisconnected && !_runner->ServerConfirmedDone;
    _finished->SetActive(_runner->ServerConfirmedDone && !_hasLeft);
    _disconnected->SetActive(_hasLeft);
    _portrait->SetEnabled(!_runner->ServerConfirmedDone && !_hasLeft);
}

}  // namespace Vantrell::Game
