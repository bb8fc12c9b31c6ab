// The powerups that tests of the race use by name.
#pragma once

namespace Vantrell::Qelm {

constexpr int Sawblade = 7001, ImpactGrenade = 7002, ImpactGrenadeBlast = 7099, Shield = 7100, BalloonBurst = 7104;
constexpr int Beartrap = 7200, PunchBox = 7201, HoverBomb = 7202, LightningStorm = 7301, Anvil = 7400;
constexpr int Shockwave = 7500, ElectricalDischarge = 7501, Bat = 7502, Pullwave = 7503;
constexpr int SecondWind = 7600, HippoCharge = 7605, StartShield = 7808;

}  // namespace Vantrell::Qelm
