/*
 * Connects the model's hooks and events to the online services, widgets and screens, and then
 * opens the loading screen. The constructor makes all the connections and checks them before Start
 * can be called.
 */
#include "game/start/wiring.h"

#include <stdexcept>

#include "app/online/social_server_module.h"
#include "foundation/format.h"
#include "platform/device/application.h"
#include "ui/account/settings/language_and_region.h"
#include "ui/account/start/loading.h"
#include "ui/buying/currency_top_off.h"
#include "ui/elites/end_of_season.h"
#include "ui/match/modes/game_modes.h"
#include "ui/menu/main_menu.h"
#include "ui/pass/pass_screen.h"
#include "ui/results/ranks/ranking_reset.h"
#include "ui/rewards/item_reward.h"
#include "ui/social/social.h"
#include "widgets/popups/float_message.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

// Members are destroyed in reverse order, so the subscriptions end before _services does.
Wiring::Wiring(Hooks& hooks) : _services(hooks) {
    ConnectOnlineToModel(hooks);
    ConnectSpritesToModel(hooks);
    ConnectWidgetsToModel(hooks);
    _rankingResets = AnswerEvents::OnRankingReset.Subscribe([](const auto& reset) { RankingReset::Load(reset); });
    _rewards = ConnectRewardsToAnswers();
    _topOffs = ConnectTopOffToModel();
    ConnectMenuToModel(hooks);
    ConnectMatchToModel(hooks);
    ConnectSocialToModel(hooks);
    ConnectPassToModel(hooks);
    ConnectElitesToModel(hooks);
    // Has to follow the last Connect call, or hooks that are still to be filled would be reported.
    // The exception names the first empty one, and main prints it.
    for (const std::string_view name : FindEmptyHooks(hooks))
        throw std::logic_error(Format("Nobody has filled the hook {0}", name));
}

void Wiring::Start() {
    Current<Application>().KeepAwake();
    RestoreLanguage();
    Loading::Load(false);
}

}  // namespace Vantrell::Game
