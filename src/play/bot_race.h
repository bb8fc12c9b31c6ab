// A race of four bots on this machine, with a commentary. The seed also picks the animals and what they bring along.
#pragma once

#include <string>
#include <vector>

#include "foundation/text/text_files.h"
#include "play/options.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Play {

class BotRace {
public:
    struct Remark {
        int Frame;  // since the start
        int RunnerIndex;
        std::string Text;
    };

    // The options must name a seed and a map that exists.
    BotRace(const Options& options, const Qelm::QelmConfig& config);

    void Step();
    bool IsOver() const { return _session.GameOver(); }
    int FramesSinceStart() const { return _session.GetFrameCounter() - _session.GetCountdownFrames(); }

    const Qelm::QelmSession& Session() const { return _session; }
    std::vector<const Qelm::PlayerEntity*> Standing() const;  // the leader first
    const std::vector<Remark>& Remarks() const { return _remarks; }
    std::string Title() const;
    std::string NameOf(int itemId) const;  // of an animal or a powerup; empty for what has none

private:
    void AddRunners(const Options& options);
    void RemarkOnNewPowerups();
    void RemarkOnChanges(const Qelm::PlayerEntity& runner);
    void Say(const Qelm::PlayerEntity& runner, std::string text);

    struct Seen {
        bool Dead = false;
        bool Finished = false;
        int BlockFrame = 0;
        int FramesInFront = 0;
    };

    Qelm::QelmSession _session;
    TextsByTerm _texts;
    std::vector<Seen> _seen;  // by runner
    const Qelm::PlayerEntity* _leader = nullptr;
    std::vector<Remark> _remarks;
};

// Race time as "41.27".
std::string SecondsText(int frames);

}  // namespace Vantrell::Play
