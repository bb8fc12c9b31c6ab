/*
 * Checks a value that is kept in the preferences under a key. It is fetched when first asked for
 * and then served from memory, while setting it writes through at once. How a value is stored
 * depends on its type or a chosen format, and text that cannot be read gives way to the default.
 */
#include "model/preference.h"

#include <gmock/gmock.h>

#include "support/fresh_model.h"

namespace Vantrell::Game {

namespace {

TEST(Preference, IsFetchedOnceAndWrittenAtOnce) {
    FreshModel model;
    Preference<std::string> name{"username", "Runner"};
    EXPECT_EQ(name.InMemory(), std::nullopt);
    EXPECT_EQ(name.Value(), "Runner");
    // Falling back on the default does not write it.
    EXPECT_FALSE(name.IsStored());
    model.Preferences.SetString("username", "someone else");
    // The default was remembered by the first read, so a change behind the object's back is not
    // seen.
    EXPECT_EQ(name.Value(), "Runner");

    name.Set("Hare");
    EXPECT_EQ(model.Preferences.GetString("username"), "Hare");
    EXPECT_EQ(Preference<std::string>("username").Value(), "Hare");
}

// The last argument says which remembered values count as not read yet. After the 0 below, the
// level is fetched again, but the icon is not, since 0 is not below zero.
TEST(Preference, IsFetchedAgainWhileItCountsAsUnread) {
    FreshModel model;
    Preference<int> level{"level", 1, Unread::BelowOne};
    Preference<int> icon{"icon", 0, Unread::BelowZero};
    Preference<std::string> token{"token", "", Unread::Empty};
    level.Set(0);
    icon.Set(0);
    token.Set("");
    // Written past the objects, so that a new value shows up only where one is fetched again.
    for (const char* key : {"level", "icon"}) model.Preferences.SetInt(key, 7);
    model.Preferences.SetString("token", "t");
    EXPECT_EQ(level.Value(), 7);
    EXPECT_EQ(icon.Value(), 0);
    EXPECT_EQ(token.Value(), "t");
}

TEST(Preference, HasTheFormOfItsKind) {
    FreshModel model;
    WritePreference("bool", true);
    WritePreference<bool, TrueOrFalse>("text bool", true);
    WritePreference("date", DateTime(2024, 2, 29, 18, 30));
    WritePreference("mode", Qelm::GameMode::TwoVsTwo);
    WritePreference("list", std::vector{3, 4});
    EXPECT_EQ(model.Preferences.GetInt("bool"), 1);
    EXPECT_EQ(model.Preferences.GetString("text bool"), "true");
    EXPECT_EQ(model.Preferences.GetString("date"), "02/29/2024 18:30:00");
    EXPECT_EQ(model.Preferences.GetInt("mode"), 2);
    EXPECT_EQ(model.Preferences.GetString("list"), "[3,4]");

    EXPECT_TRUE(ReadPreference<bool>("bool"));
    // The extra parentheses keep the macro from taking the comma in the template arguments for its
    // own.
    EXPECT_TRUE((ReadPreference<bool, TrueOrFalse>("text bool")));
    EXPECT_EQ(ReadPreference<DateTime>("date"), DateTime(2024, 2, 29, 18, 30));
    EXPECT_EQ(ReadPreference<Qelm::GameMode>("mode"), Qelm::GameMode::TwoVsTwo);
    EXPECT_EQ(ReadPreference<std::vector<int>>("list"), (std::vector{3, 4}));

    // A 2 is neither form of a bool: by default anything like it still reads as true, but
    // OneOrZero does not accept it.
    model.Preferences.SetInt("bool", 2);
    EXPECT_TRUE(ReadPreference<bool>("bool"));
    EXPECT_FALSE((ReadPreference<bool, OneOrZero>("bool")));
}

TEST(Preference, StartsAnewWhereItIsBroken) {
    FreshModel model;
    model.Preferences.SetString("list", "[3,");
    model.Preferences.SetString("date", "soon");
    EXPECT_TRUE(ReadPreference<std::vector<int>>("list").empty());
    EXPECT_EQ(ReadPreference("date", DateTime(2024, 1, 1)), DateTime(2024, 1, 1));
    // The broken list is reported, but the date falls back on its default silently.
    EXPECT_THAT(model.Log.Lines(), testing::ElementsAre(testing::HasSubstr("the preference list")));
}

}  // namespace

}  // namespace Vantrell::Game
