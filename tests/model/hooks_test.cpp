/*
 * Fills one hook and checks that the search for empty ones names another but not that one.
 */
#include "model/hooks.h"

#include <gmock/gmock.h>

namespace Vantrell::Game {
namespace {

using namespace testing;

TEST(Hooks, TellWhichOfThemNobodyHasFilled) {
    Hooks hooks;
    hooks.InClanChat = [] { return true; };
    EXPECT_THAT(FindEmptyHooks(hooks), AllOf(Contains("CurrentParty"), Not(Contains("InClanChat"))));
}

}  // namespace
}  // namespace Vantrell::Game
