/*
 * Builds the list of session rules, where the position in the list decides what a rule can see of
 * the same frame. Places come before the two trackers that read them, the rescue comes before the
 * finish, and the drop rules come last.
 */
#include "simulation/behaviors/rules/session_rules.h"

#include "simulation/behaviors/rules/drop_rules.h"
#include "simulation/behaviors/rules/fall_through_teleport.h"
#include "simulation/behaviors/rules/game_modes.h"
#include "simulation/behaviors/rules/race_positions.h"
#include "simulation/config/qelm_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

std::vector<std::unique_ptr<SessionBehavior>> CreateSessionRules(QelmSession& session) {
    std::vector<std::unique_ptr<SessionBehavior>> rules;
    rules.push_back(std::make_unique<DropTracker>(session));
    rules.push_back(std::make_unique<GatherRacePositionsBehavior>(session));
    rules.push_back(std::make_unique<LeaderTracker>(session));
    rules.push_back(std::make_unique<LeadingGroupTracker>(session));
    // A rescue changes X after the places were gathered, so outside Elites the finish works with
    // places from before it.
    rules.push_back(std::make_unique<FallThroughTeleport>(session));
    switch (session.GetGameMode()) {
        case GameMode::Elites:  // its finish sees the places after this frame's rescues
            rules.push_back(std::make_unique<GatherRacePositionsBehavior>(session));
            [[fallthrough]];
        case GameMode::QuickPlay:
            rules.push_back(std::make_unique<DashBehavior>(session));
            break;
        case GameMode::TwoVsTwo:
            rules.push_back(std::make_unique<DuosBehavior>(session));
            // Built only for this mode, since its constructor draws three random numbers and would
            // shift later draws in the others.
            break;
        case GameMode::CustomGame:  // ends when the server says so, or with the last frame
            break;
    }
    rules.push_back(std::make_unique<PowerupDropRulesBehavior>(session, session.GetConfig().DropTableConfig));
    return rules;
}

}  // namespace Vantrell::Qelm
