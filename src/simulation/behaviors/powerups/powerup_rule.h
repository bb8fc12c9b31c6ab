// The base of the behaviours that only a powerup can have. Each is handed a powerup that has a configuration and a
// runner for its owner, so none of them asks whether there is a snapshot with targets, a body state or an owner.
#pragma once

#include "simulation/config/powerups/powerup_config.h"
#include "simulation/entities/powerup_entity.h"

namespace Vantrell::Qelm {

template <class Config>
class PowerupRule : public ConfiguredBehavior<Config> {
public:
    PowerupRule(PowerupEntity& powerup, QelmSession& session, const Config& config)
        : ConfiguredBehavior<Config>(powerup, session, config) {}

protected:
    PowerupEntity& Powerup() const { return *this->_powerupEntity; }
    PlayerEntity& Owner() const { return *this->_owningPlayer; }
    const PowerupConfig& Settings() const { return *Powerup().GetPowerupConfig(); }
    PowerupState& State(int offset) const { return Powerup().GetPowerupState(offset); }
    BodyState& Body(int offset) const { return State(offset).BodyState; }
    IntList& TargetIds(int offset) const { return State(offset).TargetState.Targets; }
};

}  // namespace Vantrell::Qelm
