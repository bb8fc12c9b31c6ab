// Every preview of every room, on every shape of screen and in every language.
#include <gmock/gmock.h>

#include "platform/text/languages.h"
#include "support/screens/layout_check.h"
#include "support/screens/previews.h"

namespace Vantrell::Game {

namespace {

#ifdef NDEBUG
constexpr int widths[] = {960, 1280, 1680};  // 4:3, 16:9 and 21:9
#else
constexpr int widths[] = {1280};  // the sanitizers are slow, and see the same code run in every shape
#endif

class Layout : public testing::TestWithParam<std::string> {};

TEST_P(Layout, Fits) {
    const auto languages = [] {
        const TestStage stage;
        return Languages::Get().GetCodes();
    }();
    ASSERT_THAT(languages, testing::Contains(Languages::English));
    for (const std::string& language : languages) {
        for (const int width : widths) {
            SCOPED_TRACE(Format("viewer --preview {0} --size {1}x720 --language {2}", GetParam(), width, language));
            TestGame game;
            game.Resize(width, 720);
            Languages::Get().SetLanguage(language);
            ShowPreview(GetParam(), game);
            for (const std::string& mistake : FindLayoutMistakes()) ADD_FAILURE() << mistake;
        }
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
