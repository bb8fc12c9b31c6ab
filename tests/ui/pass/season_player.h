// A player in the middle of a season: the shipped pass, cut down to four weeks of which nine days are over.
//   FakeServers& server = SeasonPlayer{.Progress = 200, .IsPremium = true}.OpenPass(game);
#pragma once

#include "../menu/menu_players.h"
#include "app/screens/open_screen.h"
#include "model/messages/rewards.h"
#include "ui/menu/progress/runner_pass_button.h"
#include "ui/progression/pass/pass_screen.h"
#include "ui/progression/pass/shown_pass.h"

namespace Vantrell::Game {

struct SeasonPlayer {
    int Progress = 200;  // between tiers 4 and 5
    bool IsPremium = false;
    int ClaimedUpTo = -1;  // the tier
    int Gems = 300;
    std::vector<std::pair<std::string, std::string>> Changes;  // to the text of the pass's file

    FakeServers& SignIn(TestGame& game) const {
        std::string file = *game.Files.Read("Config/Dynamic/BattlePass/greatOrchardRun.json");
        const auto change = [&](const std::string& from, const std::string& to) {
            file.replace(file.find(from), from.size(), to);
        };
        change("2025-01-01", "2026-05-08");
        change("2035-01-01", "2026-06-05");
        for (const auto& [from, to] : Changes) change(from, to);
        game.Configure("Dynamic/BattlePass/greatOrchardRun", file);

        AuthenticationResponse account = YoungAccount();
        account.Inventory[Items::Gems] = Gems;
        FakeServers& server = SignInRegular(game, account);
        ConnectPassToModel(game.Hooks);
        const ShownPass pass = *ShownPass::Active();
        pass.Progression->SetTotalProgress(Progress);
        pass.Progression->SetPremium(IsPremium);
        for (int tier = 0; tier <= ClaimedUpTo; ++tier) {
            for (const bool premium : {false, IsPremium}) {
                for (const auto& [id, amount] : pass.Config->GetSlotByKey(tier)->GetRewards(premium))
                    pass.Progression->ClaimReward(tier, id, amount, premium);
            }
        }
        return server;
    }

    FakeServers& OpenPass(TestGame& game) const {
        FakeServers& server = SignIn(game);
        OpenScreen(PassArguments());
        game.RunFor(0.5);
        return server;
    }
};

}  // namespace Vantrell::Game
