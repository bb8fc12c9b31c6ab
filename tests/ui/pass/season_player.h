// A player in the middle of a season, of which nine days are over. It doesn't return.
//   FakeServers& server = SeasonPlayer{.Progress = 200, .IsPremium = true}.OpenPass(game);
#pragma once

#include "../menu/menu_players.h"
#include "app/screens/open_screen.h"
#include "model/messages/rewards.h"
#include "ui/menu/progress/runner_pass_button.h"
#include "ui/pass/pass_screen.h"
#include "ui/pass/shown_pass.h"

namespace Vantrell::Game {

// Describes a player and a season by plain fields, and SignIn turns them into a configured,
// signed-in game. It rewrites the shipped season file, signs in, and then sets progress, upgrade
// and claims on the active pass.
struct SeasonPlayer {
    int Progress = 200;  // between tiers 4 and 5
    bool IsPremium = false;
    // Inclusive, so 4 claims tiers 0 to 4, and -1 claims nothing.
    int ClaimedUpTo = -1;  // the tier
    int Gems = 300;
    std::string Season = "greatOrchardRun";
    // Pairs of old and new text, applied after the dates below are set, so they have to match
    // those dates and not the shipped ones.
    std::vector<std::pair<std::string, std::string>> Changes;  // to the text of the pass's file

    FakeServers& SignIn(TestGame& game) const {
        std::string file = *game.Files.Read(Format("Config/Dynamic/BattlePass/{0}.json", Season));
        // Replaces the first occurrence only. The text must be there, as replace throws when find
        // comes back with npos.
        const auto change = [&](const std::string& from, const std::string& to) {
            file.replace(file.find(from), from.size(), to);
        };
        // Overwrites just the date behind the field and leaves the time of day as it is in the
        // file.
        const auto setDay = [&](const std::string& field, const std::string& day) {
            file.replace(file.find(field) + field.size(), day.size(), day);
        };
        setDay(R"("startTime": ")", "2026-05-08");
        setDay(R"("endTime": ")", "2026-06-05");
        change(R"("returnsAfterDays": 112)", R"("returnsAfterDays": 0)");
        for (const auto& [from, to] : Changes) change(from, to);
        // Comes before sign-in, so that the pass is built from the changed file.
        game.Configure(Format("Dynamic/BattlePass/{0}", Season), file);

        AuthenticationResponse account = YoungAccount();
        account.Inventory[Items::Gems] = Gems;
        FakeServers& server = SignInRegular(game, account);
        ConnectPassToModel(game.Hooks);
        const ShownPass pass = *ShownPass::Active();
        pass.Progression->SetTotalProgress(Progress);
        pass.Progression->SetPremium(IsPremium);
        for (int tier = 0; tier <= ClaimedUpTo; ++tier) {
            // Without the upgrade this list is {false, false}, so golden rewards stay unclaimed.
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
