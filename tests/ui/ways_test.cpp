// Buttons that lead from one place to the next, each pressed where a player finds it.
#include <gmock/gmock.h>

#include "support/screens/previews.h"

namespace Vantrell::Game {
namespace {

TEST(Ways, LeadToWhatTheyPromise) {
    // The place is where the words are looked for after the tap. It may be a whole screen or a
    // part of the present one: tapping Slot2/AnimalButton changes the text of Slot2 itself.
    const struct {
        const char *preview, *button, *place, *words;
    } cases[] = {
        {"Details/Typical", "Details/Trophies", "Details", "climbs its own ladder"},
        {"Details/Typical", "About/Ability", "About", "everything gets faster"},
        {"Details/Typical", "About/Passive", "About", "you begin with a push"},
        {"Customize/Powers", "About/Numbers", "Numbers", "Fox in numbers"},
        {"Loadout/SpecialLocked", "Panel/Road", "RunnersRoad", "Reward Road"},
        {"Match/Lobby/PartyOfTwo", "Slot1/AnimalButton", "Animals", "Racing with you!"},
        {"Match/Lobby/PartyOfTwo", "Slot1/TrophyBar", "Details", "Fox"},
        {"Match/Lobby/PartyOfTwo", "Slot2/AnimalButton", "Slot2", "Add friend"},
        {"Pass/Typical", "JumpRight", "Preview", "Wicker Basket"},
        {"Pass/Golden", "JumpLeft", "Preview", "Paw Token Doubler"},
        {"Shop/Animals", "Sign/Press", "Details", "Cheetah"},
        {"Shop/Basket", "Preview/Chances", "DropTableInfo", "What is inside?"},
        {"Social/Chat/Clan", "PartyTab", "Chat", "Invite a friend to your party"},
        {"Social/Friends/Chosen", "Profile/ViewProfile", "PlayerProfile", "Profile"},
        {"Clans/Members", "Inspect", "ClanPage", "Message of the day"},
        {"Clans/Tags", "TagSelect/Cancel", "Terms/Tags", "#Friendly #Duos"},
    };
    for (const auto& [preview, button, place, words] : cases) {
        // Names the failing case, for example "PartyTab in Social/Chat/Clan", since all cases
        // share one expectation.
        SCOPED_TRACE(Format("{0} in {1}", button, preview));
        // A new game for each case, so nothing opened by one can satisfy or disturb the next.
        TestGame game;
        ShowPreview(preview, game);
        // Settles before the text is read, as the place may still be opening right after the tap.
        // The match is by substring, so the words need to be just a telling part of it.
        game.TapAndSettle(button);
        EXPECT_THAT(game.TextOf(place), testing::HasSubstr(words));
    }
}

}  // namespace
}  // namespace Vantrell::Game
