// Players at several points of their way, signed in and ready for the main menu.
#pragma once

#include "app/online/reveals.h"
#include "app/screens/scene_manager.h"
#include "model/account/onboarding_steps.h"
#include "model/account/progression.h"
#include "model/account/statistics.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/items/inventory.h"
#include "model/season/battle_pass_state.h"
#include "model/store/store.h"
#include "support/fake_servers.h"
#include "support/screens/test_game.h"
#include "ui/menu/main_menu.h"

namespace Vantrell::Game {

// Fresh from the tutorial, on a server that wants prompts.
inline FakeServers& SignInNewcomer(TestGame& game, AuthenticationResponse account = YoungAccount()) {
    game.Device.Version = account.ServerMinVersion = "2.4.2";
    game.Clock.Set(DateTime(2026, 5, 17, 12));  // a season is running
    ConnectMenuToModel(game.Hooks);
    return SignIn(std::move(account));
}

// Has claimed all that the reward road offers up to this level.
inline void ReachLevel(int level, int experience) {
    Storage::Account->SetLevel(level);
    Storage::Account->SetExperience(experience);
    std::vector<std::string> claimed;
    for (const RunnersRoadStep& step : Config::Awards().RunnersRoad.Steps) {
        if (step.AccountLevelRequired <= level) claimed.push_back(step.Id);
    }
    Storage::Account->SetClaimedRunnersRoadSteps(claimed);
}

// Past the introduction, with the season pass and clans, and with nothing to claim.
inline FakeServers& SignInRegular(TestGame& game, AuthenticationResponse account = YoungAccount()) {
    FakeServers& server = SignInNewcomer(game, std::move(account));
    Storage::Account->ReplaceOnboardingSettings(OnboardingSettingUtils::GetAll(true));
    Storage::Statistics->SetGamesPlayed(Qelm::GameMode::QuickPlay, 3, false);
    ReachLevel(11, 120);
    Storage::Progression->SetPawTokenBuffer(135);
    Storage::Progression->SetPawTokenTimer((Current<Clock>().UtcNow() + TimeSpan::FromMinutes(84)).UnixMilliseconds());
    return server;
}

// Having seen all of it: what the reward screen closes on before that comes again.
inline bool CloseRewards() {
    constexpr int mostReveals = 10;
    for (int i = 0; i < mostReveals; ++i) CountAsSeen();
    return SceneManager::Unload(Scene::ItemReward);
}

inline void OfferDoublers(int chargesLeft) {
    auto offer = std::make_shared<StoreOffer>();
    offer->Id = "doublers";
    offer->Product.emplace().Contents = {{202, 30}};
    offer->Category = "dailyDeals";
    offer->Slot = "ad-2";
    offer->ValidTo = (Current<Clock>().UtcNow() + TimeSpan::FromHours(7)).UnixMilliseconds();
    offer->ChargesLeft = chargesLeft;
    offer->ChargesMax = 1;
    offer->BehindAd = true;
    Storage::Store->SetOffers({offer});
}

inline BattlePassProgression& PassProgress() { return Storage::BattlePass->TryGetActiveBattlePass()->Progression; }

// An empty screen of that name, in place of the real one.
inline void AddBlankScreen(TestGame& game, Scene scene) {
    game.Files["scenes/" + SceneManager::ToSceneName(scene) + ".json"] = R"({"objects": []})";
}

inline void OpenMenu(TestGame& game, double seconds = 0.6) {
    MainMenu::Load(false);
    game.RunFor(seconds);
}

}  // namespace Vantrell::Game
