/*
 * Runs a race among bots, one simulation frame a Step, and collects short remarks on what happens.
 * The seed decides the session as well as the draw of animals and powerups. After each frame, Step
 * looks for news in two ways: in the events that wait to be flushed, and in how each runner's
 * state differs from what _seen kept of the frame before. Say stores every remark with its frame
 * and runner.
 */
#include "play/bot_race.h"

#include <algorithm>

#include "foundation/text/ordinals.h"
#include "foundation/text/text_files.h"
#include "simulation/config/avatar_config.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"

namespace Vantrell::Play {

using namespace Qelm;

namespace {

constexpr int FramesUntilLeadCounts = 45;  // neck and neck isn't news

// Draws one powerup for each category up to Special. A category without any keeps what a fresh
// AnimalState has there.
PowerupLoadout DrawLoadout(const QelmConfig& config, NOX::NOXRandom& random) {
    PowerupLoadout loadout = AnimalState().powerupLoadout;
    for (int place = 0; place <= static_cast<int>(PowerupCategory::Special); ++place) {
        std::vector<int> choices;
        for (const auto& [id, powerup] : config.GetPowerups()) {
            if (powerup->Category == static_cast<PowerupCategory>(place)) choices.push_back(id);
        }
        if (!choices.empty()) loadout[place] = choices[random.NextInt(static_cast<int>(choices.size()))];
    }
    return loadout;
}

}  // namespace

// Needs options whose Seed and Map are set.
BotRace::BotRace(const Options& options, const QelmConfig& config)
    : _session({.randomSeed = *options.Seed, .mapId = *options.Map, .gameMode = options.Mode, .isServer = true},
               config) {
    // Must be read before AddRunners, which takes the runners' names from it.
    _texts = ReadTexts("en");
    _session.LocalGameOffline = true;
    AddRunners(options);
    _session.TriggerOnSessionReady();
}

void BotRace::AddRunners(const Options& options) {
    const QelmConfig& config = _session.GetConfig();
    NOX::NOXRandom random(*options.Seed);
    // A copy, so that shuffling leaves the order in the config alone. Taking animals from the
    // front of it gives each runner a different entry.
    std::vector<const AvatarConfig*> animals = config.Avatars;
    random.ShuffleList(animals);
    const BotSetup bot{.Difficulty = static_cast<BotDifficultySetting>(options.Difficulty)};
    for (int i = 0; i < QelmSession::MaxNumberOfPlayers; ++i) {
        AnimalState animal;
        animal.id = animals.at(i)->id;
        animal.powerupLoadout = DrawLoadout(config, random);
        _session.CreatePlayer(_session.GetPlayerSpawnPos(i), animal, false, &bot).Name = NameOf(animal.id);
        // RemarkOnChanges finds this entry by PlayerIndex, so there has to be one for each player,
        // in the order of creation.
        _seen.emplace_back();
    }
}

void BotRace::Step() {
    _session.FixedUpdate();
    if (FramesSinceStart() > 0) {
        RemarkOnNewPowerups();
        // In order of the race, so of two remarks in one frame the one on the runner ahead comes
        // first.
        for (const PlayerEntity* runner : Standing()) RemarkOnChanges(*runner);
    }
    // Only after the remarks, which read the events that are still waiting.
    _session.FlushAllEvents();
    _session.ClearAllFrameEvents();
}

std::vector<const PlayerEntity*> BotRace::Standing() const {
    std::vector<const PlayerEntity*> runners(_session.GetAllPlayers().begin(), _session.GetAllPlayers().end());
    // Stable, so runners with equal positions keep the session's order.
    std::ranges::stable_sort(runners, {}, [](const PlayerEntity* runner) { return runner->GetRacePosition(0); });
    return runners;
}

std::string BotRace::Title() const {
    const MapHeader* header = _session.GetConfig().GetMapHeader(_session.GetMapId());
    return header ? header->displayName : Format("Map {0}", _session.GetMapId());
}

std::string BotRace::NameOf(int itemId) const {
    const auto found = _texts.find(Format("PRODUCTS/{0}", itemId));
    return found == _texts.end() ? "" : found->second;
}

void BotRace::RemarkOnNewPowerups() {
    for (const QelmEvent& event : _session.GetEventsToFlush()) {
        const PowerupEntity* powerup = _session.GetPowerup(event.EntityId);
        if (event.EventType != QelmEvent::Type::CreateObject || !powerup) continue;
        const PlayerEntity* owner = _session.GetPlayer(powerup->GetOwnerId());
        const PowerupConfig* config = powerup->GetPowerupConfig();
        if (!owner || !config) continue;
        // A powerup without a category is told of only if it is its owner's ability.
        if (config->Category == PowerupCategory::None && config->Id != owner->GetAbilityId()) continue;
        Say(*owner, Format("{0} uses {1}", owner->Name, NameOf(config->Id)));
    }
}

void BotRace::RemarkOnChanges(const PlayerEntity& runner) {
    const PlayerState& state = runner.GetPlayerState(0);
    Seen& seen = _seen[runner.PlayerIndex];

    // Told once for each death: Dead stays set while the runner is down, and is cleared by the
    // first frame alive.
    if (state.LifeState.Died && !seen.Dead) {
        const PowerupEntity* killer = _session.GetPowerup(state.LifeState.KilledBy);
        const PlayerEntity* rival = killer ? _session.GetPlayer(killer->GetOwnerId()) : nullptr;
        // A rival counts before a splat, so a runner who was hit and splats is credited to the
        // rival.
        Say(runner, rival                   ? Format("{0} is knocked out by {1}", runner.Name, rival->Name)
                    : state.LifeState.Splat ? Format("{0} goes splat", runner.Name)
                                            : Format("{0} falls to the track's dangers", runner.Name));
    }
    if (state.DefenseState.BlockFrame != seen.BlockFrame) Say(runner, Format("{0}'s shield holds", runner.Name));
    if (state.FinishedRace && !seen.Finished) {
        Say(runner, Format("{0} finishes {1}", runner.Name, Utils::OrdinalIndicator::ToOrdinal(state.RacePosition)));
    }
    // Counts frames in front without a break. One who is overtaken after 44 starts again from 0,
    // and no lead is announced.
    const int framesInFront = state.RacePosition == 1 && !state.FinishedRace ? seen.FramesInFront + 1 : 0;
    // Compared with ==, so a long lead is told once. Whoever wins back the lead before another was
    // announced is still _leader, and nothing is said.
    if (framesInFront == FramesUntilLeadCounts && _leader != &runner) {
        _leader = &runner;
        Say(runner, Format("{0} takes the lead", runner.Name));
    }
    // Written last, since the checks above compare with the frame before.
    seen = {state.LifeState.Died, state.FinishedRace, state.DefenseState.BlockFrame, framesInFront};
}

void BotRace::Say(const PlayerEntity& runner, std::string text) {
    // Step remarks only once FramesSinceStart is above 0, so the first frame of the race counts as
    // 0.
    _remarks.push_back({FramesSinceStart() - 1, runner.PlayerIndex, std::move(text)});
}

std::string SecondsText(int frames) { return FormatNumber(double(frames) / QelmConfig::FramesPerSecond, "F2"); }

}  // namespace Vantrell::Play
