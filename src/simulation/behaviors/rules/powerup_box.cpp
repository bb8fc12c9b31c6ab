/*
 * Gives powerups to the runners that touch a box. In each frame PreFixedUpdate must empty the
 * touch list before collisions fill it; FixedUpdate then makes the offers and afterwards forgets
 * the served runners that no longer touch. Counts and served ids lie in the box's state at the
 * given offset, the touch list only in this object.
 */
#include "simulation/behaviors/rules/powerup_box.h"

#include <algorithm>

#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

GiveInventoryEntityBehavior::GiveInventoryEntityBehavior(Entity& entity, QelmSession& session,
                                                         PowerupAnimationData& animator, int maxGives)
    : EntityBehavior(entity, session), _animator(animator), _maxGives(maxGives) {
    // Room for eight contacts per runner, so that the list seldom has to grow during a frame.
    _playersTouchingThisFrame.reserve(8 * QelmSession::MaxNumberOfPlayers);
}

void GiveInventoryEntityBehavior::PreFixedUpdate(int, bool, Fixed, const QelmConfig&) {
    _playersTouchingThisFrame.clear();
}

void GiveInventoryEntityBehavior::OnCollision(int, NOX::NOXCollider&, NOX::NOXCollider& otherCollider,
                                              std::span<const Vector2D, 2>, int, Vector2D) {
    if (PlayerEntity* player = otherCollider.CachedBody->GetPlayer()) _playersTouchingThisFrame.push_back(player);
}

void GiveInventoryEntityBehavior::FixedUpdate(int offset, bool /*inRewind*/) {
    auto& state = static_cast<PowerupBoxState&>(_entity.GetState(offset));
    const size_t runners = _session.GetAllPlayers().size();
    // Offer indexes this list by PlayerIndex without a check, so it must be long enough first. New
    // entries start at 0.
    if (state.PlayerGivenCount.size() < runners) state.PlayerGivenCount.resize(runners);
    for (PlayerEntity* player : _playersTouchingThisFrame) Offer(*player, state, offset);
    ForgetWhoHasLeft(state.PlayersTouchingAndHasGottenPowerupFromTouch);
}

void GiveInventoryEntityBehavior::Offer(PlayerEntity& player, PowerupBoxState& state, int offset) {
    int& given = state.PlayerGivenCount[player.PlayerIndex];
    std::vector<int>& served = state.PlayersTouchingAndHasGottenPowerupFromTouch;
    if (given >= _maxGives || std::ranges::count(served, player.GetId()) > 0) return;
    // A refused gift is neither counted nor marked as served, so the box offers again in the next
    // frame of the same touch.
    if (!player.AddInventory(offset, _entity.GetId(), -1)) return;

    ++given;
    served.push_back(player.GetId());
    if (!player.IsLocalPlayer) return;
    _animator.Trigger.Set(1);
    if (given >= _maxGives) _animator.IsDepleted.Set(1);
}

// The entry that moves up after a removal waits for the next frame, as it does on the server.
void GiveInventoryEntityBehavior::ForgetWhoHasLeft(std::vector<int>& served) const {
    // With {7, 9} served and both gone, 7 is erased, 9 moves to index 0 and the loop ends at 1; 9
    // goes a frame later.
    for (size_t i = 0; i < served.size(); ++i) {
        if (std::ranges::count(_playersTouchingThisFrame, served[i], &Entity::GetId) == 0)
            served.erase(served.begin() + i);
    }
}

}  // namespace Vantrell::Qelm
