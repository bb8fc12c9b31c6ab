/*
 * Pairs each screen's number with its name in one table, checks at compile time that no number
 * occurs twice, and hands the table out as a span. SceneManager walks it to list the names and to
 * find a screen by name or number, so a number without a row can't be found there.
 */
#include "app/screens/scene.h"

#include <array>

namespace Vantrell::Game {

namespace {

// One row for each screen: {Scene{71}, "Garden"} for one that has its number in its own class.
constexpr auto names = [] {
    using enum Scene;
    // The length comes from the rows, so a new row needs no count to be changed. Scene has int32_t
    // as its underlying type, which makes Scene{71} a valid value without an enumerator.
    return std::to_array<std::pair<Scene, const char*>>({
        {Unknown, "Unknown"},
        {Loading, "Loading"},
        {Onboarding001, "Onboarding001"},
        {MainMenu, "MainMenu"},
        {PreGame, "PreGame"},
        {InGame, "InGame"},
        {InGame_Onboarding, "InGame_Onboarding"},
        {PostGame, "PostGame"},
        {Animals, "Animals"},
        {Customize, "Customize"},
        {Leaderboards, "Leaderboards"},
        {Shop, "Shop"},
        {Shop_GemVault, "Shop_GemVault"},
        {Social, "Social"},
        {Settings, "Settings"},
        {LanguageSelect, "LanguageSelect"},
        {LinkDevice, "LinkDevice"},
        {Credits, "Credits"},
        {ScheduledDeletion, "ScheduledDeletion"},
        {SetUsername, "SetUsername"},
        {DropTableInfo, "DropTableInfo"},
        {GameModes, "GameModes"},
        {ItemReward, "ItemReward"},
        {PlayerProfile, "PlayerProfile"},
        {RunnersRoad, "RunnersRoad"},
        {AnimalRankedUp, "AnimalRankedUp"},
        {RankUp, "RankUp"},
        {Support, "Support"},
        {TeamRankedUp, "TeamRankedUp"},
        {ModalDialogue, "ModalDialogue"},
        {NetworkWarning, "NetworkWarning"},
        {SoftRestart, "SoftRestart"},
        {Gdpr, "Gdpr"},
        {ConnectGameService, "ConnectGameService"},
        {RateApp, "RateApp"},
        {FloatMessage, "FloatMessage"},
        {FocusOverlay, "FocusOverlay"},
        {RankReset, "RankReset"},
        {Report, "Report"},
        {FriendReferralReward, "FriendReferralReward"},
        {ReachEliteTrophiesPopup, "ReachEliteTrophiesPopup"},
        {PawTokenChest, "PawTokenChest"},
        {DevMenu, "DevMenu"},
        {DevMenu_AnimalState, "DevMenu_AnimalState"},
        {TestGlowPerformance, "TestGlowPerformance"},
        {GameReplays, "GameReplays"},
        {Experiments, "Experiments"},
        {AnimalPowerUpAbilityPopup, "AnimalPowerUpAbilityPopup"},
        {AnimalAbilityOverlay, "AnimalAbilityOverlay"},
        {AnimalDetails, "AnimalDetails"},
        {AnimalDetails_Loadout, "AnimalDetails_Loadout"},
        {AnimalDetails_Outfit, "AnimalDetails_Outfit"},
        {AnimalDetails_Info, "AnimalDetails_Info"},
        {Pass, "Pass"},
        {PassUpgrade, "PassUpgrade"},
        {PassPurchaseTier, "PassPurchaseTier"},
        {PassIntro, "PassIntro"},
        {SoftRestartRequest, "SoftRestartRequest"},
        {ElitesEndOfSeason, "ElitesEndOfSeason"},
        {LeagueInfo, "LeagueInfo"},
        {Friends, "Friends"},
        {Chat, "Chat"},
        {Inbox, "Inbox"},
        {Clans, "Clans"},
        {Inspect_Clan, "Inspect_Clan"},
        {Inspect_Player, "Inspect_Player"},
        {Clans_Info, "Clans_Info"},
    });
}();

constexpr bool areNumbersUnique = [] {
    for (size_t i = 0; i < names.size(); ++i) {
        // k stays below i, so each pair is compared once: with three rows (1,0), (2,0) and (2,1).
        for (size_t k = 0; k < i; ++k) {
            if (names[i].first == names[k].first) return false;
        }
    }
    return true;
}();
// Stops the build on a clash. Support is 29, so ModalDialogue is 31, and a further row with
// Scene{31} would fail here. Names are not compared; of two equal ones a search by name finds the
// first.
static_assert(areNumbersUnique, "two screens have the same number");

}  // namespace

// The argument only picks the overload by its type. The table is static, so the span stays valid
// as long as the program runs.
std::span<const std::pair<Scene, const char*>> DeclaredNames(Scene) { return names; }

}  // namespace Vantrell::Game
