// One account from two sides: a second game of the same player, and a new login while a screen is open.
#include <cmath>
#include <fstream>
#include <gmock/gmock.h>
#include <regex>

#include "app/online/social_server.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "journeys/journey.h"
#include "model/account/player_account.h"
#include "model/items/inventory.h"
#include "model/season/battle_pass_state.h"
#include "model/storage.h"
#include "platform/canvas/image.h"
#include "standin/backend/accounts/inbox.h"
#include "standin/backend/social/clan_life.h"
#include "standin/backend/social/friendships.h"
#include "support/screens/sight.h"

namespace Vantrell::Game {
namespace {

using testing::HasSubstr;

// The account is kept with the machine's game service, so that another device finds it.
void UseTheSameMachineAccount(Journey& game) {
    std::ofstream(game.Device.PersistentFolder() / "game_account") << "one and the same";
}

// Besides the message, this checks that the displaced game stays away. It lets time pass with the
// dialogue open, and only then looks at the connection, because a game that signed in again by
// itself would throw the other one out in turn.
void BeToldThatThePlayerWentOnElsewhere(Journey& game) {
    game.WaitFor("ModalDialogue/AcceptButton", 60);
    EXPECT_THAT(game->TextOf("ModalDialogue"), HasSubstr("You went on elsewhere"));
    game->RunFor(20);
    EXPECT_FALSE(SocialServer::Instance().IsConnected());
    // ElementsAre wants exactly this list, so the race or menu that was open before must be
    // unloaded, not just covered.
    EXPECT_THAT(SceneManager::GetLoadedScenes(), testing::ElementsAre(Scene::ModalDialogue));
}

// Each game waits for what the other one causes. The second signs in while the first is racing,
// which ends the first one's session. Accepting the dialogue signs the first in again, and that
// ends the second one's session. A change to the waits on one side has to fit the other side too.
TEST(Journey, TwoGamesWithOneAccountTakeTurns) {
    Journey::Together(
        [](Journey& game) {
            UseTheSameMachineAccount(game);
            game.BeginAsNewPlayer();
            game.StartRace();
            BeToldThatThePlayerWentOnElsewhere(game);
            game->Tap("ModalDialogue/AcceptButton");
            game.WaitForMainMenu();
            // Gives the second game time to be told. If that one took the account back by itself,
            // the check after this would find the first disconnected.
            game->RunFor(30);
            EXPECT_TRUE(SocialServer::Instance().IsConnectedAndAuthenticated());
        },
        [](Journey& game) {
            // Has to come before any frame runs here, so that the game finds the shared account
            // when it looks for one.
            UseTheSameMachineAccount(game);
            game->RunFor(20);  // the other has registered by then
            game.TapWhenThere("Gdpr/Accept");
            game.WaitForMainMenu();
            EXPECT_TRUE(SocialServer::Instance().IsConnectedAndAuthenticated());
            BeToldThatThePlayerWentOnElsewhere(game);
        });
}

// As the player looks into another window for a moment.
void SignInAnew(Journey& game) {
    game->World.Pause();
    game->World.Resume();
    game.WaitForConnection();
}

TEST(Journey, ANewLoginTakesNothingFromTheScreenThatIsOpen) {
    Journey game;
    game.BeginAsNewPlayer();
    game.EditAccount([](Backend::Player& player) {
        Journey::MakeRegular(player, 12);
        player.Grant({{Items::Coins, 900}, {Items::Gems, 120}, {Items::Sparks, 70}, {1001, 1}, {3003, 1}, {2002, 1}});
    });
    // The edit was made to the server's player. Starting again lets the game load it, so that the
    // logins compared below bring no change of their own.
    game.StartAgain();
    game.WaitForMainMenu();

    // The way is a list of taps that starts at the main menu, and the screen is the object whose
    // text is compared. An empty way tests the menu itself.
    const struct {
        std::vector<std::string> way;
        std::string screen;
    } cases[] = {
        {{}, "MainMenu"},
        {{"MainMenu/Shop"}, "Shop"},
        {{"MainMenu/Shop", "Tabs/Clothes", "accessories-1"}, "Shop"},
        {{"MainMenu/Animals"}, "Animals"},
        {{"MainMenu/Animals", "Carousel"}, "Details"},
        {{"MainMenu/Animals", "Carousel", "Details/Powerups"}, "Loadout"},
        {{"MainMenu/Animals", "Carousel", "Details/Wardrobe"}, "Outfit"},
        {{"MainMenu/Pass", "PassIntro/Continue"}, "Pass"},
        {{"Top/Road"}, "RunnersRoad"},
        {{"Top/Profile"}, "PlayerProfile"},
        {{"Top/Settings", "Settings/Rename"}, "SetUsername"},
        {{"Right/Friends"}, "Social"},
        {{"Right/Inbox"}, "Social"},
    };
    for (const auto& [way, screen] : cases) {
        SCOPED_TRACE(testing::PrintToString(way));
        for (const std::string& step : way) game.TapAlong(step);
        game->RunFor(1);
        const std::string before = game->TextOf(screen);
        // Text alone would miss a dialogue that the login opens on top, or a scene that it closes
        // underneath.
        const std::vector<Scene> open = SceneManager::GetLoadedScenes();
        SignInAnew(game);
        EXPECT_EQ(game->TextOf(screen), before);
        EXPECT_EQ(SceneManager::GetLoadedScenes(), open);
        // The next case starts from the menu. The button is looked for before each press, so
        // Escape isn't pressed on the menu itself, and the limit keeps a screen that won't close
        // from hanging the test.
        for (int presses = 0; presses < 6 && !game.Sees("MainMenu/PlayButton"); ++presses) {
            game->Press(Key::Escape);
            game->Settle();
        }
    }
}

// Every text and picture that is painted, but for how long something still lasts, and what comes by chance or choice.
std::vector<std::string> ListWhatIsSeen() {
    // Matches forms such as "2d 5h", "4:07" and "3 minutes ago". Only the match is replaced, so
    // the words around it are still compared.
    static const std::regex time(R"(\d+[dhms]( \d+[hms])?|\d+:\d\d|\d+ (s|m|h|d)\w* ago)");
    std::vector<std::string> seen;
    const Sight sight;
    for (const Graphic* graphic : sight.GetPainted()) {
        // With its path in front, the same text in two places makes two different entries, and a
        // text that turns up under another object counts as a difference.
        const std::string place = graphic->GetObject()->GetPath() + ": ";
        if (place.starts_with("Pass/SafeArea/Content/Preview") || place.find("Showcase") != place.npos) continue;
        if (const auto* text = dynamic_cast<const Text*>(graphic)) {
            seen.push_back(place + std::regex_replace(text->GetPlainText(), time, "(time)"));
        } else if (const auto* image = dynamic_cast<const Image*>(graphic); image && image->GetSprite()) {
            // The fill is rounded to twentieths, so that a bar that is still moving a little
            // doesn't count: 0.49 and 0.52 both give 10.
            seen.push_back(Format("{0}{1}, {2}/20", place, image->GetSprite()->GetName(),
                                  std::lround(image->GetFillAmount() * 20)));
        }
    }
    // The set differences taken from these lists need sorted input.
    std::ranges::sort(seen);
    return seen;
}

// A player who is away meanwhile wins on another device, loses a friend, and changes the clan.
class LifeElsewhere {
public:
    explicit LifeElsewhere(Journey& game) : _game(game) {}

    // Nearly every value is worked out from the turn, so that a screen still showing the previous
    // turn can be told from a current one.
    void GoOn() {
        ++_turn;
        Backend::World& world = _game.Server->GetWorld();
        const auto pass = Storage::BattlePass->TryGetActiveBattlePass();
        world.Transact([&] {
            Backend::Player& player = world.Players.Edit(Storage::Account->PlayerId());
            // Turn 1 gives "Marigoldb", turn 25 "Marigoldz" and turn 26 "Marigolda", so no name
            // repeats within 26 turns.
            player.Name = Format("Marigold{0}", static_cast<char>('a' + _turn % 26));
            player.Level += 1;
            player.Experience = _turn % 20;
            for (auto& [id, animal] : player.Animals) {
                // Levels run from 1 to 12 and trophies from 0 to 560, then both start over. Turn
                // 12 brings level 1 again, so screens must cope with a fall as well as a rise.
                animal.level = 1 + _turn % 12;
                animal.trophies = 40 * (_turn % 15);
            }
            player.Grant({{Items::Coins, 111}, {Items::Gems, 11}, {Items::Sparks, 7}});
            player.Grant({{1001 + _turn % 10, 1}, {2000 + _turn, 1}, {3000 + _turn, 1}, {7001 + _turn % 20, 1}});
            // On turn n the first n offers are used up, or all of them once n exceeds their
            // number.
            for (int i = 0; i < std::min<int>(_turn, std::ssize(player.Offers)); ++i)
                player.Offers[i].Bought = player.Offers[i].Charges;
            player.Passes[pass->Config.id].Progress += 90;
            // The first turn changes only the progress; the second adds the premium pass.
            player.Passes[pass->Config.id].IsPremium = _turn > 1;
            Backend::SendMessage(world, player, "WELCOME", {{Items::Coins, 77}});
            if (!player.Friends.empty())
                Backend::EndFriendship(world, player, world.Players.Edit(player.Friends.begin()->first));
            ChangeClan(world, player);
        });
    }

    // Fills the list up to the count rather than adding that many. With too few residents it stays
    // shorter.
    void Befriend(int count) {
        Backend::World& world = _game.Server->GetWorld();
        world.Transact([&] {
            Backend::Player& player = world.Players.Edit(Storage::Account->PlayerId());
            for (const auto& [id, resident] : world.Players.All()) {
                if (resident.IsResident && std::ssize(player.Friends) < count)
                    Backend::Befriend(world, player, world.Players.Edit(id));
            }
        });
    }

private:
    // Two turns in a clan, one in none.
    void ChangeClan(Backend::World& world, Backend::Player& player) const {
        // Turn 1 joins, turn 2 promotes and turn 3 leaves, then it starts over. If no clan fits on
        // the first, the other two do nothing.
        if (_turn % 3 == 1) {
            for (const auto& [id, clan] : world.Clans.All()) {
                // Returns right after joining, as one clan is enough and the loop shouldn't go on
                // over clans that have just been changed.
                if (clan.Members.size() > 3 && clan.Members.size() < 30 && player.ClanId.empty())
                    return void(Backend::JoinClan(world, world.Clans.Edit(id), player));
            }
        } else if (!player.ClanId.empty() && _turn % 3 == 0) {
            Backend::LeaveClan(world, player);
        } else if (!player.ClanId.empty()) {
            world.Clans.Edit(player.ClanId).Members.at(player.Id) = ClanRank::Officer;
        }
    }

    Journey& _game;
    int _turn = 0;
};

// For a screen that fails here: what shows the account follows the model's events, MayChangeBelongings() or a Question.
TEST(Journey, AfterALoginEveryOpenScreenShowsWhatItWouldIfOpenedAnew) {
    Journey game;
    game.BeginAsNewPlayer();
    game.EditAccount([](Backend::Player& player) {
        Journey::MakeRegular(player, 12);
        player.Grant({{Items::Coins, 900}, {1001, 1}, {3003, 1}, {2002, 1}});
        player.WasAskedToParty = player.WasAskedToClan = true;
    });
    game.StartAgain();
    game.WaitForMainMenu();
    LifeElsewhere elsewhere(game);
    // More friends than there are turns below, since each turn ends one friendship.
    elsewhere.Befriend(60);

    // The position in this list decides the turn. Clan and chat stand there three times each so
    // that they meet every step of the clan's cycle: turns 18 and 21 leave, 19 and 22 join, 20 and
    // 23 promote. Entries added or moved in front of them shift this.
    const std::vector<std::string> ways[] = {
        {"Season/Pass"},
        {"Season/Pass", "Pass/QuestsTab"},
        {"Left/Shop"},
        {"Left/Shop", "Tabs/Clothes"},
        {"Left/Shop", "Tabs/Animals"},
        {"Left/Animals"},
        {"Left/Animals", "Carousel"},
        {"Left/Animals", "Carousel", "Details/Powerups"},
        {"Left/Animals", "Carousel", "Details/Wardrobe"},
        {"Left/Animals", "Carousel", "About/Numbers"},
        {"Top/Road"},
        {"Top/Profile"},
        {"Top/Profile", "Tabs/AnimalsTab"},
        {"Top/Settings"},
        {"Top/Settings", "Settings/Rename"},
        {"Right/Friends"},
        {"Right/Inbox"},
        {"Right/Clan"},
        {"Right/Clan"},
        {"Right/Clan"},
        {"Right/Chat", "Content/ClanTab"},
        {"Right/Chat", "Content/ClanTab"},
        {"Right/Chat", "Content/ClanTab"},
        {"PlayPanel/ModeButton"},
        {"Left/Leaderboards"},
        {"CurrencyBar/Coins/More"},
    };
    const auto goHome = [&] {
        for (int presses = 0; presses < 8 && !game.Sees("MainMenu/PlayButton"); ++presses) {
            game->Press(Key::Escape);
            game->Settle();
        }
    };
    game.TapAlong("Season/Pass", "PassIntro/Continue");  // which comes only once
    goHome();
    for (const std::vector<std::string>& way : ways) {
        SCOPED_TRACE(testing::PrintToString(way));
        for (const std::string& step : way) game.TapAlong(step);
        game->RunFor(1);
        // The account changes while the game is paused, so that the screen has to catch up through
        // the login and not through news that arrives one by one.
        game->World.Pause();
        elsewhere.GoOn();
        game->World.Resume();
        game.WaitForConnection();
        game->RunFor(2);
        const std::vector<std::string> seen = ListWhatIsSeen();
        // The same screen, opened again after the login, serves as the expected result. No values
        // need to be written down here, but a mistake that both views share goes unnoticed.
        goHome();
        for (const std::string& step : way) game.TapAlong(step);
        game->RunFor(2);
        const std::vector<std::string> anew = ListWhatIsSeen();
        // One list holds what was painted only before reopening, the other what only reopening
        // brought. A stale "Marigoldb" where "Marigoldc" is due puts an entry into each.
        std::vector<std::string> outdated, missing;
        std::ranges::set_difference(seen, anew, std::back_inserter(outdated));
        std::ranges::set_difference(anew, seen, std::back_inserter(missing));
        EXPECT_THAT(outdated, testing::IsEmpty());
        EXPECT_THAT(missing, testing::IsEmpty());
        goHome();
    }
}

}  // namespace
}  // namespace Vantrell::Game
