// What makes an entity a runner: its behaviours, in the order in which they run. Each frame begins from a clean slate:
// whatever changes gravity, blocks input or protects the runner says so again in every frame.
#pragma once

namespace Vantrell::Qelm {

class PlayerEntity;
class QelmSession;

// The runner has its body and its animal by now.
void AddPlayerBehaviors(PlayerEntity& player, QelmSession& session);

}  // namespace Vantrell::Qelm
