// Journeys that are told in a text, to try a sequence without compiling anything. Each file of tests/journeys/told is a
// test; one of your own is played, and shows what it finds, by
//   JOURNEY=trip.txt build/release/bin/journeys_tests --gtest_filter=Journey.Told
// Each line is one of the words below with what it takes. Objects are named by paths, as in test_stage.h.
#include <cstdlib>
#include <filesystem>
#include <gmock/gmock.h>
#include <iostream>
#include <nlohmann/json.hpp>
#include <set>
#include <sstream>

#include "foundation/json/read_json.h"
#include "foundation/json/write_json.h"
#include "foundation/whole_file.h"
#include "journeys/journey.h"
#include "journeys/login_check.h"
#include "support/screens/sight.h"

namespace Vantrell::Game {
namespace {

// Gathers the painted texts for which Sight finds no reason why they can't be read. Sight is made
// anew at each call, so the result holds for the present frame. The pointers belong to the screens
// and shouldn't be kept while the game runs on.
std::vector<const Text*> FindReadable() {
    const Sight sight;
    std::vector<const Text*> labels;
    for (const Graphic* graphic : sight.GetPainted()) {
        const auto* label = dynamic_cast<const Text*>(graphic);
        if (label && !sight.WhyUnreadable(*label->GetObject())) labels.push_back(label);
    }
    return labels;
}

// Looks for the text as a part of a single label, with upper and lower case told apart: "Play" is
// found in "Play again", but a sentence that is spread over two labels isn't found.
bool CanRead(const std::string& text) {
    const auto has = [&](const Text* label) { return label->GetPlainText().find(text) != std::string::npos; };
    return std::ranges::any_of(FindReadable(), has);
}

// The account is changed on the server, where the running game doesn't look by itself, so the
// restart is needed to log in with the new level.
void BecomeRegular(Journey& game, int level) {
    game.BeginAsNewPlayer();
    game.EditAccount([=](Backend::Player& player) { Journey::MakeRegular(player, level); });
    game.StartAgain();
    game.WaitForMainMenu();
}

// Writes the fields that the JSON has, and leaves all others; a null erases.
void ChangeAccount(Journey& game, const std::string& fields) {
    // Goes through JSON, so that a story can name fields without code for each. By the rules of a
    // merge patch, nested objects are merged and arrays are replaced whole: {"Inventory": {"101":
    // 5000}} sets that one count and keeps the other items.
    game.EditAccount([&](Backend::Player& player) {
        auto account = nlohmann::json::parse(WriteJson(player));
        account.merge_patch(nlohmann::json::parse(fields));
        // Has to exist before ReadJson is called, since it gathers the mistakes made while it
        // lives. The first of them is thrown with its path, so a misspelt value fails the line.
        JsonMistakes mistakes;
        player = ReadJson<Backend::Player>(account.dump(), "account");
        for (const auto& [path, problem] : mistakes.Found) throw std::runtime_error(path + ": " + problem);
    });
}

// No frame runs between Pause and Resume, so the game meets the whole time as one leap, unlike
// with RunFor. With 0 seconds it is a mere pause and return, which "login" makes use of.
void Sleep(Journey& game, double seconds) {
    game->World.Pause();
    game->Clock.Advance(TimeSpan::FromSeconds(seconds));
    game->World.Resume();
}

using Rest = std::istringstream;

// Reads one word up to the next space. Throws when nothing is left and also when the word doesn't
// fit the type, such as "abc" for an int. A bool is written as 1 or 0.
template <class T>
T Take(Rest& rest) {
    T value;
    if (!(rest >> value)) throw std::runtime_error("something is missing");
    return value;
}

// Takes all that is left of the line after leading spaces, so paths and texts may contain spaces.
// For the same reason it has to be the last thing a word takes. Gives an empty string when nothing
// is left.
std::string TakeLine(Rest& rest) {
    std::string line;
    std::getline(rest >> std::ws, line);
    return line;
}

// The vocabulary. Name is what a line must begin with, while Takes and Does are printed when a
// word isn't known. Do is a plain function pointer, so the lambdas can't capture and get
// everything from the journey and the rest of the line. A new word needs just a new row.
const struct Word {
    std::string_view Name, Takes, Does;
    void (*Do)(Journey& game, Rest& rest);
} words[] = {
    {"new", "", "begins as a new player, on the main menu", [](Journey& game, Rest&) { game.BeginAsNewPlayer(); }},
    {"regular", "LEVEL", "begins as one who has seen the introduction",
     [](Journey& game, Rest& rest) { BecomeRegular(game, Take<int>(rest)); }},
    {"account", "JSON", "changes the player on the server, such as {\"Inventory\": {\"101\": 5000}}; then log in",
     [](Journey& game, Rest& rest) { ChangeAccount(game, TakeLine(rest)); }},
    {"login", "", "signs in again, with the screens as they are",
     [](Journey& game, Rest&) {
         Sleep(game, 0);
         game.WaitForConnection();
     }},
    {"restart", "", "closes the game and opens it", [](Journey& game, Rest&) { game.StartAgain(); }},
    {"return", "TIME", "closes the game, and opens it at a time such as 06/03/2026 23:59:40",
     [](Journey& game, Rest& rest) {
         // The clock is set before the start, so the game already opens at that time. A text that
         // is no date throws here, and the game stays as it was.
         game->Clock.Set(DateTime::Parse(TakeLine(rest)).value());
         game.StartAgain();
     }},
    {"menu", "", "waits for the main menu, and closes what pops up",
     [](Journey& game, Rest&) { game.WaitForMainMenu(); }},

    {"tap", "PATH", "once that can be touched", [](Journey& game, Rest& rest) { game.TapAlong(TakeLine(rest)); }},
    {"twice", "PATH", "taps twice, before the server can answer",
     [](Journey& game, Rest& rest) { game.TapTwice(TakeLine(rest)); }},
    {"drag", "X Y PATH", "by so many pixels",
     [](Journey& game, Rest& rest) {
         // Braces make the order of evaluation left to right, so X is read before Y. As arguments
         // in parentheses the two could be swapped.
         const Vector2 by{Take<float>(rest), Take<float>(rest)};
         game->Drag(TakeLine(rest), by);
     }},
    {"press", "KEY", "such as Escape, Enter or Space",
     [](Journey& game, Rest& rest) { game->Press(Json::ReadEnum<Key>(TakeLine(rest))); }},
    {"type", "TEXT", "into the field that is open", [](Journey& game, Rest& rest) { game->Type(TakeLine(rest)); }},
    {"frames", "COUNT", "lets time pass, 30 frames a second",
     [](Journey& game, Rest& rest) { game->RunFrames(Take<int>(rest)); }},
    {"wait", "SECONDS", "likewise", [](Journey& game, Rest& rest) { game->RunFor(Take<double>(rest)); }},
    {"sleep", "SECONDS", "leaves the game for so long",
     [](Journey& game, Rest& rest) { Sleep(game, Take<double>(rest)); }},

    {"race", "", "starts a race from the main menu, and runs until it is over",
     [](Journey& game, Rest&) {
         game.StartRace();
         game.RunRace();
     }},
    {"results", "", "goes through them, back to the main menu", [](Journey& game, Rest&) { game.LeaveResults(); }},
    {"rewards", "", "sees them through", [](Journey& game, Rest&) { game.SeeRewardsThrough(); }},

    {"cut", "", "all connections", [](Journey& game, Rest&) { game.GetNetwork().CutStreams(); }},
    {"kill", "", "the server", [](Journey& game, Rest&) { game.KillServer(); }},
    {"serve", "", "starts it again", [](Journey& game, Rest&) { game.StartServer(); }},
    {"hang", "1 or 0", "whether the server is there, but nothing reaches it",
     [](Journey& game, Rest& rest) { game.IsServerHanging = Take<bool>(rest); }},

    {"show", "", "prints what can be read on the screen, with its paths",
     [](Journey&, Rest&) {
         for (const Text* label : FindReadable()) {
             std::cout << "  " << label->GetObject()->GetPath() << ": " << label->GetPlainText() << '\n';
         }
     }},
    {"see", "TEXT", "waits until that can be read",
     [](Journey& game, Rest& rest) {
         // The text serves twice: as what is looked for, and as the name of the wait.
         const std::string text = TakeLine(rest);
         game.WaitUntil(text, [&] { return CanRead(text); });
     }},
    {"miss", "TEXT", "expects that it can't be read",
     [](Journey&, Rest& rest) { EXPECT_FALSE(CanRead(TakeLine(rest))); }},
    {"knows", "", "expects that a login would bring nothing new",
     [](Journey& game, Rest&) { ExpectALoginToBringNothingNew(game); }},
    {"stays", "", "expects that the game goes on",
     [](Journey& game, Rest&) { EXPECT_FALSE(game->World.IsQuitting()); }},
};

// Splits off the first word, finds its row and hands it the stream, which now stands at the
// arguments. An unknown word throws with the whole vocabulary in the message, so that whoever
// writes a story sees what there is.
void Do(Journey& game, const std::string& line) {
    Rest rest(line);
    const auto name = Take<std::string>(rest);
    const Word* const word = std::ranges::find(words, name, &Word::Name);
    if (word != std::end(words)) return word->Do(game, rest);
    std::string problem = "There is no such word. There are:";
    for (const Word& one : words) problem += Format("\n  {0,-7} {1,-8} {2}", one.Name, one.Takes, one.Does);
    throw std::runtime_error(problem);
}

// A line that fails doesn't end the journey, as what comes of it may be worth seeing.
void Play(const std::filesystem::path& file) {
    std::istringstream lines(ReadWholeFile(file).value());  // throws when there is none
    Journey game;
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        // Counted before blank lines and remarks are skipped, so that the number is the one an
        // editor shows for the line.
        ++number;
        if (line.find_first_not_of(" \r") == line.npos || line.starts_with('#')) continue;
        // Flushed by endl before the line is played, so the last line printed is the one at work
        // if the journey hangs.
        std::cout << line << std::endl;
        // Lives for one pass of the loop, and adds the file, the number and the line to failures
        // that come up meanwhile, even deep within Journey.
        const testing::ScopedTrace trace(file.c_str(), number, line);
        try {
            Do(game, line);
        } catch (const std::exception& exception) {
            ADD_FAILURE() << exception.what();
        }
    }
}

TEST(Journey, Told) {
    if (const char* file = std::getenv("JOURNEY")) return Play(file);
    const std::filesystem::directory_iterator folder("tests/journeys/told");
    // The order in which a folder lists its files isn't specified, so a set sorts them and the
    // journeys run in the same order everywhere. The folder is given relative to the working
    // directory. Each file gets a Journey of its own in Play, so none builds on another.
    for (const std::set<std::filesystem::path> files(begin(folder), end(folder)); const auto& file : files) Play(file);
}

}  // namespace
}  // namespace Vantrell::Game
