// A race server for the one match of a file. It keeps no accounts: what the race is worth is only told.
#pragma once

#include "standin/race/race_server.h"

namespace Vantrell::StandIn {

// Its statistics name totals only for players of whom the file says what they had before.
class MatchFileLedger : public RaceLedger {
public:
    MatchFileLedger(MatchFile match, FinishTimes times) : _match(std::move(match)), _times(std::move(times)) {}
    std::optional<Statistics> Settle(size_t seat, Game::Economy::RaceOutcome outcome) override;

private:
    const MatchFile _match;
    FinishTimes _times;
};

class SingleRace : public RaceServer {
public:
    struct Setup : RaceServer::Setup {
        MatchFile Match;  // also says where to listen for UDP
        StandIn::FinishTimes FinishTimes;
    };

    // Throws std::system_error when a port is taken.
    SingleRace(const Setup& setup, const Qelm::QelmConfig& config);

    bool IsDone() const { return _match->IsDone(); }
    const HostedRace* GetRace() const { return _match->Race.get(); }  // null before the start

private:
    std::shared_ptr<const OpenMatch> _match;
};

}  // namespace Vantrell::StandIn
