// Finds state that a rollback forgets. A race is run twice from its inputs, once straight and once rewinding again and
// again, and every snapshot of every frame is compared, also of the frames that are computed again.
// A difference reads like "frame 412, SawbladeEntity[15]: BodyState.Velocity: (1, 2) / (1, 3)".
#pragma once

#include <functional>
#include <map>
#include <string>

#include "simulation/config/qelm_config.h"
#include "simulation/session/qelm_session.h"
#include "simulation/session/replay.h"

namespace Vantrell::Qelm {

// The first thing in which two sessions differ at the start of a frame; empty when there is none. Each is looked at as
// far back as that frame lies for it. Dead powerups only wait for their removal, and may be gone on either side.
inline std::string FirstDifference(const QelmSession& a, int offsetA, const QelmSession& b, int offsetB, int frame) {
    const auto report = [&](std::string_view where, std::string_view what) {
        return Format("frame {0}, {1}: {2}", frame, where, what);
    };
    const auto lives = [&](const Entity* entity, int offset) {
        return entity && entity->GetState(offset).DestroyFrame == 0 &&
               (entity->GetFrameCreated() < frame || !EntityType::IsPowerupType(entity->GetEntityType()));
    };
    for (const Entity* mine : a.GetAllEntities()) {
        const Entity* theirs = b.GetEntity(mine->GetId());
        if (!lives(mine, offsetA) && !lives(theirs, offsetB)) continue;
        if (!theirs || theirs->GetEntityType() != mine->GetEntityType()) {
            return report(mine->ToString(), theirs ? "there / " + theirs->ToString() : "there / missing");
        }
        const EntityState &state = mine->GetState(offsetA), &other = theirs->GetState(offsetB);
        if (!state.StateEquals(other)) return report(mine->ToString(), state.FirstDifference(other));
    }
    for (const Entity* theirs : b.GetAllEntities()) {
        if (lives(theirs, offsetB) && !a.GetEntity(theirs->GetId()))
            return report(theirs->ToString(), "missing / there");
    }
    const std::string field = a.GetState(offsetA).FirstDifference(b.GetState(offsetB));
    return field.empty() ? field : report("session", field);
}

inline std::string FirstDifference(const QelmSession& a, const QelmSession& b) {
    const int frame = a.GetFrameCounter();
    if (frame != b.GetFrameCounter()) return Format("frame {0} / {1}", frame, b.GetFrameCounter());
    return FirstDifference(a, 0, b, 0, frame);
}

// What a test does to a race besides pressing buttons, by the frame before which it happens.
using RaceChange = std::function<void(QelmSession& session, int offset)>;
using RaceChanges = std::multimap<int, RaceChange>;

struct RollbackPlan {
    int every = 4;   // frames from one rollback to the next; their depths go round from 1 to 29
    int from = 230;  // shortly before the passives appear
};

// What the comparison found, and what there was to find it in.
struct RollbackReport {
    std::string difference;
    int rollbacks = 0;
    int powerupsUndone = 0;
    int hits = 0;
};

// The original has recorded its inputs from the start.
inline RollbackReport CheckRollbacks(const QelmSession& original, RollbackPlan plan = {},
                                     const RaceChanges& changes = {}) {
    const QelmReplay replay = original.CreateReplay();
    const auto straight = QelmSession::CreateSessionFromReplay(replay, original.GetConfig(), false, false, true);
    const auto rewinding = QelmSession::CreateSessionFromReplay(replay, original.GetConfig(), false, false, true);
    const auto applyChanges = [&](QelmSession& session, int offset) {
        const auto [first, last] = changes.equal_range(session.GetFrameCounter());
        for (auto change = first; change != last; ++change) change->second(session, offset);
    };

    RollbackReport report;
    const auto stepAndCompare = [&](int offset, bool inRewind) {
        rewinding->FixedUpdate(offset, inRewind);
        applyChanges(*rewinding, offset);
        report.difference = FirstDifference(*straight, offset, *rewinding, offset, rewinding->GetFrameCounter());
        return report.difference.empty();
    };

    applyChanges(*straight, 0);
    applyChanges(*rewinding, 0);
    for (int now = 1; now <= original.GetFrameCounter(); ++now) {
        straight->FixedUpdate();
        applyChanges(*straight, 0);
        if (!stepAndCompare(0, false)) return report;

        const int depth = std::min(now, 1 + now / plan.every * 11 % QelmSession::RollbackWindow);
        // What a change creates belongs to its frame for a rewind, yet lies in the snapshots before it.
        if (now < plan.from || now % plan.every != 0 || changes.contains(now - depth)) continue;
        const size_t entities = rewinding->GetAllEntities().size();
        rewinding->Rewind(depth);
        ++report.rollbacks;
        report.powerupsUndone += static_cast<int>(entities - rewinding->GetAllEntities().size());
        for (int offset = depth - 1; offset >= 0; --offset) {
            if (stepAndCompare(offset, true)) continue;
            report.difference += Format(" (computed again, from frame {0})", now - depth);
            return report;
        }
        rewinding->FlushAllEvents();
    }

    report.hits =
        static_cast<int>(std::ranges::count(straight->GetAllFrameEvents(), FrameEvent::Kind::Hit, &FrameEvent::What));

    // In the original's own role: only an authority ends a race of teams for those who are still running.
    const auto again =
        QelmSession::CreateSessionFromReplay(replay, original.GetConfig(), original.IsServer(), false, true);
    for (applyChanges(*again, 0); again->GetFrameCounter() < original.GetFrameCounter(); applyChanges(*again, 0)) {
        again->FixedUpdate();
    }
    report.difference = FirstDifference(original, *again);
    if (!report.difference.empty()) report.difference += " (the original against its replay)";
    return report;
}

}  // namespace Vantrell::Qelm
