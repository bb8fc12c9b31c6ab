// The powerups that tests of the race use by name.
#pragma once

namespace Vantrell::Qelm {

constexpr int Sawblade = 7001, ImpactGrenade = 7002, ImpactGrenadeBlast = 7099, Shield = 7100, BalloonBurst = 7104;
constexpr int Beartrap = 7200, Shockwave = 7500, ElectricalDischarge = 7501, SecondWind = 7600;

}  // namespace Vantrell::Qelm
