/*
 * Records the places where people press jump or slam and hands them to bots in the order they were
 * made. HandlePlayerInput appends crumbs with rising indices, FixedUpdate drops the old ones, and
 * CheckFromBreadcrumb moves a bot along.
 */
#include "simulation/entities/breadcrumbs.h"

#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

constexpr int FramesBetweenCleanings = 30;
constexpr Fixed KeptBehindLastRunner = NOX::FixedMath::Create(5);
constexpr int UsualLengthOfTrail = 512;

}  // namespace

AI::AI(QelmSession& session) : _session(session) { Breadcrumbs.reserve(UsualLengthOfTrail); }

// The trail isn't rolled back, so a frame that is computed again leaves it alone.
bool AI::KeepsTrail() const {
    return _session.IsServer() && _session.NumActiveBots > 0 && !_session.GetPhysicsInstance().InRewind();
}

void AI::HandlePlayerInput(const PlayerEntity& player, const QelmInput& input, int offset) {
    // Crumbs are left in even frames only.
    if (!KeepsTrail() || player.IsBot || _session.GetFrameCounter() % 2 != 0) return;
    if (input.Jump) Breadcrumbs.push_back({player.GetPosition(offset), EBreadcrumb::JUMP, _nextIndex++});
    if (input.SlamButton) Breadcrumbs.push_back({player.GetPosition(offset), EBreadcrumb::SLAM, _nextIndex++});
}

void AI::FixedUpdate(int offset) {
    // The timer starts at 0, so the first call cleans and then every thirtieth one does.
    if (!KeepsTrail() || --_cleanTimer > 0) return;
    _cleanTimer = FramesBetweenCleanings;
    const PlayerEntity* last = _session.GetPlayerByRacePosition(QelmSession::MaxNumberOfPlayers, offset);
    if (!last) return;
    // With the last runner at X 40, crumbs from X 35 onward stay.
    const Fixed keptFrom = last->GetPosition(offset).X - KeptBehindLastRunner;
    std::erase_if(Breadcrumbs, [&](const Breadcrumb& crumb) { return crumb.pos.X < keptFrom; });
}

const Breadcrumb* AI::CheckFromBreadcrumb(int offset, PlayerEntity& player) {
    const Vector2D position = player.GetPosition(offset);
    for (const Breadcrumb& crumb : Breadcrumbs) {
        // Crumbs lie in ascending index, so the first match is the earliest. Taking crumb 7 also
        // rules out any lower one the bot missed.
        if (crumb.index > player.BotState.BreadcrumbIndex && Vector2D::Distance(crumb.pos, position) < BreadcrumbSize) {
            player.BotState.BreadcrumbIndex = crumb.index;
            return &crumb;
        }
    }
    return nullptr;
}

}  // namespace Vantrell::Qelm
