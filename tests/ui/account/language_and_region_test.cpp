/*
 * Taps through the language and region choices of the settings. Texts and configuration are put
 * into the game's fake files before the screen opens, and the tests then compare the shown names
 * with what is stored and what the server is told.
 */
#include "ui/account/settings/language_and_region.h"

#include <gmock/gmock.h>

#include "model/account/game_settings.h"
#include "model/config/config.h"
#include "model/messages/account.h"
#include "platform/text/languages.h"
#include "ui/account/open_settings.h"

namespace Vantrell::Game {
namespace {

TEST(Settings, AFolderOfTextsIsALanguageAndTheChoiceOutlastsTheProgram) {
    TestGame game;
    game.Files["texts/de/misc.json"] = R"({"MISC/YES": "Ja"})";
    // Accepting a language restarts the game through this scene, so it has to exist, even if
    // empty.
    game.Files["scenes/softrestart.json"] = R"({"objects": []})";
    FakeServers& server = OpenSettings(game);
    // The code is checked before each tap, so the language must still be English after the
    // cancelled choice and up to the final Accept.
    for (const char* button : {"Language", "Deutsch", "CancelButton", "Deutsch", "AcceptButton"}) {
        EXPECT_EQ(Languages::Get().GetCode(), "en");
        game.TapAndSettle(button);
    }
    // The server is told the English name of the language, not its code.
    EXPECT_EQ(server.Last<SetLanguageRequest>().LanguageCode, "German");
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::SoftRestart));

    // Puts the language back to that of a fresh start, so that the German below can only come from
    // the stored choice.
    Languages::Get().SetLanguage("en");
    RestoreLanguage();
    EXPECT_EQ(Languages::Get().GetCode(), "de");
}

TEST(Settings, TheChosenRegionGoesIntoTickets) {
    TestGame game;
    OpenSettings(game);
    // Auto comes second, so it has to undo the choice of Asia.
    for (const auto& [name, id] : {std::pair{"Asia", "asia"}, std::pair{"Auto", ""}}) {
        game.TapAndSettle("Region", std::string("Regions/") + name);
        EXPECT_EQ(game.TextOf("Region"), name);
        EXPECT_EQ(Storage::GameSettings->GetMatchmakingRegion(), id);
    }
}

TEST(Settings, RegionsAreNamedInTheLanguageOfThePlayerAndANewOneAsTheServerNamesIt) {
    TestGame game;
    game.Files["Config/Dynamic/clientSettings.json"] =
        R"({"ServerRegions": [{"Name": "Europe", "Id": "eu"}, {"Name": "Oceania", "Id": "oce"}]})";
    // The file above has to be there before this call reads it.
    Config::Reload();
    Languages::Get().SetLanguage("de");
    OpenSettings(game);
    game.TapAndSettle("Region");
    // Europe has a German name and is translated; Oceania has none and keeps the name from the
    // configuration.
    for (const char* name : {"Auto", "Europa", "Oceania"}) EXPECT_EQ(game.TextOf(std::string("Regions/") + name), name);
}

}  // namespace
}  // namespace Vantrell::Game
