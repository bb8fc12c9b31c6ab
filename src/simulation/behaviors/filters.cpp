/*
 * Answers yes-or-no questions about entities, runner states and colliders, and compares distances.
 * Filters are sets of flags of which a single match is enough, so an empty set matches nothing.
 * EntityDistanceComparer measures from the place and offset last given to Update, which therefore
 * comes before any sorting.
 */
#include "simulation/behaviors/filters.h"

#include <algorithm>

#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace SimulationExtensions {

bool Include(EntityFilters filter, const PlayerEntity& self, const Entity* other, const QelmSession& session) {
    if (!other) return false;
    // The runner itself is settled first, so in a team race it counts as Owner and never as
    // Friendly, although its team matches.
    if (other == &self) return HasAny(filter, EntityFilters::Owner);
    if (other->GetEntityType() == EntityType::Player) {
        // Outside TwoVsTwo the Team values are ignored and every other runner is an enemy.
        const bool isFriend =
            session.GetGameMode() == GameMode::TwoVsTwo && static_cast<const PlayerEntity*>(other)->Team == self.Team;
        return HasAny(filter, isFriend ? EntityFilters::Friendly : EntityFilters::Enemy);
    }
    return HasAny(filter, EntityFilters::Powerups) && EntityType::IsPowerupType(other->GetEntityType()) &&
           !dynamic_cast<const PassiveEntity*>(other);
}

bool HasAnyCondition(PlayerConditions filter, const PlayerEntity& player, int currentFrame, int offset) {
    return HasAnyCondition(filter, player, player.GetPlayerState(offset), currentFrame);
}

bool HasAnyCondition(PlayerConditions filter, const PlayerEntity& player, const PlayerState& state, int currentFrame) {
    using enum PlayerConditions;
    // The current frame matters only to CanBlock; the other conditions are read from the state
    // alone.
    return (HasAny(filter, Dead) && PlayerEntity::IsDead(state)) || (HasAny(filter, Finished) && state.FinishedRace) ||
           (HasAny(filter, Stealth) && PlayerEntity::IsInStealth(state)) ||
           (HasAny(filter, Invulnerable) && player.CanBlock(state, currentFrame));
}

bool CheckTerrainContact(TerrainContacts contacts, const PlayerState& state) {
    using enum TerrainContacts;
    return (HasAny(contacts, Front) && state.WallInFront) || (HasAny(contacts, Above) && state.CeilingAbove) ||
           (HasAny(contacts, Below) && state.GroundUnder);
}

}  // namespace SimulationExtensions

bool ColliderIndexAttribute::Include(int index, const NOX::NOXCollider& collider) {
    const auto colliders = collider.CachedBody->GetColliders();
    // std::ssize is signed, so the range test also holds for -1, and an index outside the list
    // just doesn't match. The collider is recognised by its address.
    return index >= 0 && index < std::ssize(colliders) && colliders[index].get() == &collider;
}

bool ColliderIndexAttribute::Include(std::span<const int> indices, const NOX::NOXCollider& collider) {
    return std::ranges::any_of(indices, [&](int index) { return Include(index, collider); });
}

int EntityDistanceComparer::Compare(const Entity& x, const Entity& y) const {
    // Squared distances sort the same way and need no root. Squares of 4 and 9 give 0 - 1 = -1,
    // equal ones give 0.
    const Fixed toX = Vector2D::SqrMagnitude(x.GetPosition(_offset) - _position);
    const Fixed toY = Vector2D::SqrMagnitude(y.GetPosition(_offset) - _position);
    return (toX > toY) - (toX < toY);
}

}  // namespace Vantrell::Qelm
