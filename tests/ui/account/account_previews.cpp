/*
 * Brings a test game into the states of the account and settings screens that are worth a look,
 * each under a name in the table at the end. The helpers before the table do the shared work: they
 * sign in or start up against fake servers, set what is stored, and open a scene over a meadow.
 * Stored values and services are set before a scene opens, so that it finds them. Answers of the
 * server come after, since they reply to what the open screen has asked. An entry that gives no
 * answer shows the screen still waiting.
 */
#include "app/screens/open_screen.h"
#include "model/items/inventory.h"
#include "model/messages/account.h"
#include "model/messages/error_codes.h"
#include "model/messages/sign_in.h"
#include "platform/device/desktop_services.h"
#include "platform/frame/world_state.h"
#include "support/fake_servers.h"
#include "support/screens/previews.h"
#include "ui/account/open_settings.h"
#include "ui/account/start/loading.h"

namespace Vantrell::Game {

namespace {

// The scene opens on top of a backdrop and gets 0.6 seconds, or 18 frames, to come to rest.
void OpenOverMeadow(TestGame& game, Scene scene) {
    // Exists only among the files of the test, so it has to be written before Open looks for it.
    game.Files["scenes/meadow.json"] =
        R"({"objects": [{"components": [{"component": "Canvas"}], "children": [{"template": "Widgets/Meadow"}]}]})";
    game.Open("Meadow");
    SceneManager::Load(scene);
    game.Settle();
}

// The services have to outlast this call, so they are kept with the world and not in a local
// variable. A second call replaces the first ones.
void UseDesktopServices() { InWorld<std::optional<DesktopServices>>().emplace(); }

// The server never answers.
void StartUp(TestGame& game, bool hasAccount) {
    // Services and servers have to be in place before Loading::Load, which starts to use them.
    UseDesktopServices();
    FakeServers::Install();
    // Without consent the game stops at the question for it. With consent and a player id it goes
    // on to log in, and waits there.
    Storage::Account->SetGdprConsent(hasAccount);
    if (hasAccount) Storage::Account->SetPlayerId(FakeServers::PlayerId);
    Loading::Load(false);
    game.Settle();
}

// Relies on the missing consent, which brings up the Gdpr dialog that has the buttons. Tap throws
// when the named one can't be reached.
void ReadNotice(TestGame& game, std::string_view name) {
    StartUp(game, false);
    game.TapAndSettle(Format("Gdpr/{0}", name));
}

// With nothing typed it stops once the cooldown has arrived and leaves the name field untouched.
void Rename(TestGame& game, int nameTags, int cooldownSeconds, std::string typed) {
    FakeServers& server = SignIn();
    // Set before the scene opens, so that the screen finds the right number from its first frame.
    Storage::Inventory->SetItem(Items::NameChange, nameTags);
    OpenOverMeadow(game, Scene::SetUsername);
    // Possible only now that the open screen has asked. Account/Name/Waiting is the state without
    // this answer.
    server.Answer<GetRenameCooldownTimeLeftRequest>(GetRenameCooldownTimeLeftResponse{cooldownSeconds});
    game.RunFrames(1);
    if (typed.empty()) return;
    // The tap puts the name field into editing; text typed before it would have no field to go to.
    game.Tap("Editing/Name");
    game.Type(std::move(typed));
}

// Returns the servers, so that the caller can answer what the opened scene has asked.
FakeServers& OpenSignedIn(TestGame& game, Scene scene) {
    FakeServers& server = SignIn();
    Storage::Account->HasLinkedGoogleId = true;
    OpenOverMeadow(game, scene);
    return server;
}

const Previews accountPreviews{
    {"Account/Loading", [](TestGame& game) { StartUp(game, true); }},
    {"Account/PlayedElsewhere",
     [](TestGame& game) {
         // Made only for Response::To to refer to; it isn't sent from here.
         const Request login(RequestTypes::Normal::Authentication);
         SignIn().Say(Response::To(login, ErrorCodes::PlayingElsewhere).Serialize());
         game.Settle();
     }},
    {"Account/Consent", [](TestGame& game) { StartUp(game, false); }},
    {"Account/NoAnswer",
     [](TestGame& game) {
         StartUp(game, true);
         // Comes on top of the 0.6 seconds in StartUp, so the login has gone 15.6 seconds without
         // an answer.
         game.RunFor(15);
     }},
    {"Account/Deletion", [](TestGame&) { OpenScreen(ScheduledDeletionArguments{29 * 86400 + 7200}); }},
    {"Account/Name/Waiting", [](TestGame& game) { OpenSignedIn(game, Scene::SetUsername); }},
    {"Account/Name/Free", [](TestGame& game) { Rename(game, 1, 0, "WWWWWWWWilma"); }},
    {"Account/Name/TooManyDigits", [](TestGame& game) { Rename(game, 1, 0, "Max2010"); }},
    {"Account/Name/TooShort", [](TestGame& game) { Rename(game, 0, 0, "Al"); }},
    {"Account/Name/Cooldown", [](TestGame& game) { Rename(game, 0, 5400, ""); }},
    {"Account/Settings", [](TestGame& game) { OpenSignedIn(game, Scene::Settings); }},
    {"Account/Credits", [](TestGame& game) { OpenOverMeadow(game, Scene::Credits); }},
    {"Account/Connecting",
     [](TestGame& game) {
         UseDesktopServices();
         OpenSignedIn(game, Scene::ConnectGameService);
     }},
    {"Account/Link/Start", [](TestGame& game) { OpenSignedIn(game, Scene::LinkDevice); }},
    {"Account/Link/Code",
     [](TestGame& game) {
         FakeServers& server = OpenSignedIn(game, Scene::LinkDevice);
         // Has to come before the answer, because the tap is what asks for a code. The code is
         // given 600 seconds, which is ten minutes.
         game.Tap("ShowCode");
         server.Answer<StartLinkDeviceRequest>(StartLinkDeviceResponse{"MW4K7HQD92XB", 600});
     }},
    {"Account/Support/Waiting", [](TestGame& game) { OpenSignedIn(game, Scene::Support); }},
    {"Account/Support/Code",
     [](TestGame& game) {
         OpenSignedIn(game, Scene::Support).Answer<GetSupportCodeRequest>(GetSupportCodeResponse{"K7HQ-D92X-BMW4"});
     }},
    {"Account/Notices/Privacy", [](TestGame& game) { ReadNotice(game, "Privacy"); }},
    {"Account/Notices/Terms", [](TestGame& game) { ReadNotice(game, "Terms"); }},
    {"Account/Notices/Help",
     [](TestGame& game) {
         // This notice is reached from the support screen of a signed-in player, unlike the other
         // two, which open from the consent dialog.
         OpenSignedIn(game, Scene::Support);
         game.TapAndSettle("Support/Help");
     }},
    {"Account/Rate", [](TestGame& game) { OpenOverMeadow(game, Scene::RateApp); }},
    {"Account/Video/Playing",
     [](TestGame& game) {
         game.Open("HouseVideo");
         game.RunFor(2);
     }},
    {"Account/Video/Watched",
     [](TestGame& game) {
         game.Open("HouseVideo");
         // Differs from the preview above only in time: 156 frames instead of 60.
         game.RunFor(5.2);
     }},
    {"Settings/Region",
     [](TestGame& game) {
         OpenSettings(game);
         // Runs only the frames of the tap itself, without a Settle after it.
         game.Tap("Region");
     }},
    {"Settings/Language",
     [](TestGame& game) {
         OpenSettings(game);
         game.Tap("Language");
     }},
};

}  // namespace

}  // namespace Vantrell::Game
