/*
 * Checks that CallbackValue tells its listeners about values set, can announce several values in
 * one call, and turns into text even when it holds nothing.
 */
#include "foundation/collections/callback_value.h"

#include <gmock/gmock.h>
#include <memory>
#include <optional>

namespace Vantrell::Utils {

namespace {

using testing::ElementsAre;

TEST(CallbackValue, AnnouncesEverySetThatIsNotSilent) {
    CallbackValue<int> value(1);
    std::vector<int> heard;
    value.OnValueChangedEvent.Add([&](int now) { heard.push_back(now); });
    value.Set(2);
    // Setting an equal value is announced again; there is no comparison with the old one. Passing
    // false stores the value without an announcement.
    value.Set(2);
    value.Set(3, false);
    EXPECT_EQ(value, 3);
    EXPECT_THAT(heard, ElementsAre(2, 2));
}

TEST(CallbackValue, AnnouncesSeveralValuesInTheirOrder) {
    CallbackValue<int> number(1);
    CallbackValue<std::string> text("a");
    std::vector<std::string> heard;
    number.OnValueChangedEvent.Add([&](int now) { heard.push_back(ToText(now)); });
    text.OnValueChangedEvent.Add([&](const std::string& now) { heard.push_back(now); });
    // The order of this list decides, not that of creation, and null entries are skipped.
    CallbackValue<>::NotifyChanged({&text, nullptr, &number});
    EXPECT_THAT(heard, ElementsAre("a", "1"));
}

TEST(CallbackValue, HasATextAlsoWhenNothingIsThere) {
    EXPECT_EQ(CallbackValue<int>().ToString(), "0");
    EXPECT_EQ(CallbackValue<std::string>().ToString(), "");
    EXPECT_EQ(CallbackValue<std::optional<int>>(5).ToString(), "5");
    // An empty optional or null pointer has a text of its own, unlike an empty string.
    EXPECT_EQ(CallbackValue<std::optional<int>>().ToString(), "< NULL >");
    EXPECT_EQ(CallbackValue<std::shared_ptr<int>>().ToString(), "< NULL >");
    EXPECT_EQ(CallbackValue<const char*>().ToString(), "< NULL >");
}

}  // namespace

}  // namespace Vantrell::Utils
