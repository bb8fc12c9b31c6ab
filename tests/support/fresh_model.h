// A player of whom nothing is known yet, with the smallest configuration and no screens; those take a TestGame.
//   FreshModel model;
//   model.Configure("Static/gameConfig", R"({"MaxAnimalLevel": 10})");
//   Storage::Account->SetLevel(3);
//   model.Clock.Advance(TimeSpan::FromDays(1));
#pragma once

#include "support/fresh_player.h"
#include "support/known_texts.h"
#include "support/log_capture.h"
#include "support/test_clock.h"

namespace Vantrell::Game {

class FreshModel : public FreshPlayer {
public:
    FreshModel() { Begin(Files); }

    LogCapture Log;
    TestClock Clock;
    KnownTexts Texts;
    MemoryFiles Files{{{"Config/Dynamic/awards.json", "{}"},
                       {"Config/Dynamic/clientSettings.json", "{}"},
                       {"Config/Dynamic/configHash.json", "shipped"},
                       {"Config/Dynamic/storeConfig.json", "{}"},
                       {"Config/Settings/ApplicationConfig.json", "{}"},
                       {"Config/Settings/NetworkConfig.json", "{}"},
                       {"Config/Static/gameConfig.json", "{}"},
                       {"Config/Static/quests.json", "{}"}}};
};

}  // namespace Vantrell::Game
