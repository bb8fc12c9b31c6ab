// Where people jumped and slammed, for the bots that come after them. Only an authority with active bots keeps a trail.
#pragma once

#include <vector>

#include "engine/vectors.h"

namespace Vantrell::Qelm {

class PlayerEntity;
class QelmSession;
struct QelmInput;

enum class EBreadcrumb { JUMP, SLAM };

struct Breadcrumb {
    NOX::Vector2D pos;
    EBreadcrumb type;
    int index = 0;  // counts up along the trail
};

class AI {
public:
    static constexpr NOX::Fixed BreadcrumbSize = NOX::FixedMath::One;

    explicit AI(QelmSession& session);

    void HandlePlayerInput(const PlayerEntity& player, const QelmInput& input, int offset);
    void FixedUpdate(int offset);  // forgets what lies behind the last runner
    // The next crumb under the bot's feet, which it then counts as taken; null when there is none.
    const Breadcrumb* CheckFromBreadcrumb(int offset, PlayerEntity& player);

    std::vector<Breadcrumb> Breadcrumbs;

private:
    bool KeepsTrail() const;

    QelmSession& _session;
    int _nextIndex = 0;
    int _cleanTimer = 0;
};

}  // namespace Vantrell::Qelm
