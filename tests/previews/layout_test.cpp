// Every preview of every room, on every shape of screen and in every language.
#include <gmock/gmock.h>

#include "platform/text/languages.h"
#include "support/screens/layout_check.h"
#include "support/screens/previews.h"

namespace Vantrell::Game {

namespace {

#ifdef NDEBUG
constexpr int widths[] = {1280, 960, 1680, 1080};  // 16:9, 4:3, 21:9 and 3:2
#else
constexpr int widths[] = {1280};  // the sanitizers are slow, and see the same code run in every shape
#endif

class Layout : public testing::TestWithParam<std::string> {};

// Opening a screen takes much longer than changing its language. So each shape opens in a language of its own, where it
// also shows the words that code has put together, and is then seen in the others.
TEST_P(Layout, Fits) {
    std::vector<std::string> languages = [] {
        const TestStage stage;
        return Languages::Get().GetCodes();
    }();
    std::ranges::reverse(languages);
    ASSERT_THAT(languages, testing::Contains(Languages::English));
    for (const int width : widths) {
        TestGame game;
        game.Resize(width, 720);
        for (const std::string& language : languages) {
            SCOPED_TRACE(Format("viewer --preview {0} --size {1}x720 --language {2}", GetParam(), width, language));
            Languages::Get().SetLanguage(language);
            if (language == languages.front()) {
                ShowPreview(GetParam(), game);
            } else {
                game.RunFrames(2);
            }
            for (const std::string& mistake : FindLayoutMistakes()) ADD_FAILURE() << mistake;
        }
        std::rotate(languages.begin(), languages.begin() + 1, languages.end());
    }
}

INSTANTIATE_TEST_SUITE_P(Preview, Layout, testing::ValuesIn(Previews::GetNames()), [](const auto& test) {
    std::string name = test.param;
    std::ranges::replace_if(
        name, [](unsigned char letter) { return !std::isalnum(letter); }, '_');
    return name;
});

}  // namespace

}  // namespace Vantrell::Game
