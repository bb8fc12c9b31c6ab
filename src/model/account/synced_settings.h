// Three sets of bits about an account that the server keeps as well: settings, what not to be notified of, and the
// steps of the introduction that are done. Gaps and unused values stay: servers know the numbers.
#pragma once

#include <array>
#include <concepts>
#include <utility>

namespace Vantrell::Game {

// The bit 1 has no name here. A set that arrives with it keeps it, since the operators below work
// on the whole int and not on the named values.
enum class AccountSetting : int { None = 0, ChatOptOut = 2 };

// Each named value is one bit, so a set is their sum: GameInviteOptOut with ClanUpdateOptOut is 1
// + 8 = 9. The fixed underlying type lets the enum hold such sums, which have no name of their
// own.
enum class NotificationSetting : int {
    None = 0,
    GameInviteOptOut = 1,
    FriendRequestOptOut = 2,
    ClanInvitesOptOut = 4,
    ClanUpdateOptOut = 8,
    GeneralUpdatesOptOut = 16,
    SocialDropdowns = 32,
    FavouriteFriendNowOnlineOptOut = 64,
    ElitesWindowOpensOptOut = 128
};

// The steps take the bits from 1 to 1048576 without a gap, so the next free one is 2097152. A step
// that is added needs a bit of its own and a pair in DeclaredNames below.
enum class OnboardingSetting : int {
    None = 0,
    TryFirstRace = 1,
    ClaimFirstRunnersRoadReward = 2,
    Prompt3UpgradeAnimal = 4,
    Prompt4UpgradedAnimal = 8,
    Prompt5ClaimNewAnimal = 16,
    Prompt6SelectNewAnimal = 32,
    Prompt7LetsRaceNewAnimal = 64,
    ClaimFreeOfferInShop = 128,
    SetUsername = 256,
    ClaimPawChest = 512,
    PromptNewNormalPowerup = 1024,
    PromptSpecialPowerupSlotUnlocked = 2048,
    PromptNewSpecialPowerup = 4096,
    GotFirstCosmeticAccessory = 8192,
    PurchaseFirstPowerup = 16384,
    KeepPlayingToLevelAnimal = 32768,
    LevelUpToLvl2 = 65536,
    PurchaseSecondPowerupMagnet = 131072,
    LevelUpToLvl3 = 262144,
    LevelUpToLvl4 = 524288,
    PromptTryFARTAnimalDetails = 1048576
};

// Which of the sets a message to the server carries.
enum class SettingsType : int { None, Account, Notifications, Nudges, Onboarding };

// Its values count up from 0 and aren't bits. SyncedSetting leaves this type out, so | on two of
// them doesn't compile.
constexpr auto DeclaredNames(SettingsType) {
    using enum SettingsType;
    return std::array{std::pair{None, "None"}, std::pair{Account, "Account"}, std::pair{Notifications, "Notifications"},
                      std::pair{Nudges, "Nudges"}, std::pair{Onboarding, "Onboarding"}};
}
// The argument has no name because its type alone selects the overload.
constexpr auto DeclaredNames(AccountSetting) {
    using enum AccountSetting;
    return std::array{std::pair{None, "None"}, std::pair{ChatOptOut, "ChatOptOut"}};
}
constexpr auto DeclaredNames(NotificationSetting) {
    using enum NotificationSetting;
    // The array takes its size from the pairs, so the compiler doesn't notice when a new value is
    // left out here.
    return std::array{std::pair{None, "None"},
                      std::pair{GameInviteOptOut, "GameInviteOptOut"},
                      std::pair{FriendRequestOptOut, "FriendRequestOptOut"},
                      std::pair{ClanInvitesOptOut, "ClanInvitesOptOut"},
                      std::pair{ClanUpdateOptOut, "ClanUpdateOptOut"},
                      std::pair{GeneralUpdatesOptOut, "GeneralUpdatesOptOut"},
                      std::pair{SocialDropdowns, "SocialDropdowns"},
                      std::pair{FavouriteFriendNowOnlineOptOut, "FavouriteFriendNowOnlineOptOut"},
                      std::pair{ElitesWindowOpensOptOut, "ElitesWindowOpensOptOut"}};
}
// Names single steps. A set of several, such as 3 for the first two, has no entry.
constexpr auto DeclaredNames(OnboardingSetting) {
    using enum OnboardingSetting;
    return std::array{std::pair{None, "None"},
                      std::pair{TryFirstRace, "TryFirstRace"},
                      std::pair{ClaimFirstRunnersRoadReward, "ClaimFirstRunnersRoadReward"},
                      std::pair{Prompt3UpgradeAnimal, "Prompt3UpgradeAnimal"},
                      std::pair{Prompt4UpgradedAnimal, "Prompt4UpgradedAnimal"},
                      std::pair{Prompt5ClaimNewAnimal, "Prompt5ClaimNewAnimal"},
                      std::pair{Prompt6SelectNewAnimal, "Prompt6SelectNewAnimal"},
                      std::pair{Prompt7LetsRaceNewAnimal, "Prompt7LetsRaceNewAnimal"},
                      std::pair{ClaimFreeOfferInShop, "ClaimFreeOfferInShop"},
                      std::pair{SetUsername, "SetUsername"},
                      std::pair{ClaimPawChest, "ClaimPawChest"},
                      std::pair{PromptNewNormalPowerup, "PromptNewNormalPowerup"},
                      std::pair{PromptSpecialPowerupSlotUnlocked, "PromptSpecialPowerupSlotUnlocked"},
                      std::pair{PromptNewSpecialPowerup, "PromptNewSpecialPowerup"},
                      std::pair{GotFirstCosmeticAccessory, "GotFirstCosmeticAccessory"},
                      std::pair{PurchaseFirstPowerup, "PurchaseFirstPowerup"},
                      std::pair{KeepPlayingToLevelAnimal, "KeepPlayingToLevelAnimal"},
                      std::pair{LevelUpToLvl2, "LevelUpToLvl2"},
                      std::pair{PurchaseSecondPowerupMagnet, "PurchaseSecondPowerupMagnet"},
                      std::pair{LevelUpToLvl3, "LevelUpToLvl3"},
                      std::pair{LevelUpToLvl4, "LevelUpToLvl4"},
                      std::pair{PromptTryFARTAnimalDetails, "PromptTryFARTAnimalDetails"}};
}

// Sets of bits: a | b, and whether all bits of one are in another.
template <class Setting>
concept SyncedSetting = std::same_as<Setting, AccountSetting> || std::same_as<Setting, NotificationSetting> ||
    std::same_as<Setting, OnboardingSetting>;

// Both sides must be of the same enum, so bits of two different sets can't be mixed by mistake.
// Adding a bit that is already there changes nothing.
template <SyncedSetting Setting>
constexpr Setting operator|(Setting a, Setting b) {
    return static_cast<Setting>(static_cast<int>(a) | static_cast<int>(b));
}
// Clears bits and leaves the rest: Without(12, 8) is 4. Bits that the set doesn't have make no
// difference, so Without(4, 8) is 4 too.
template <SyncedSetting Setting>
constexpr Setting Without(Setting set, Setting bits) {
    return static_cast<Setting>(static_cast<int>(set) & ~static_cast<int>(bits));
}
// HasAll(12, 4) is true, and HasAll(4, 12) is false as 8 is missing. For None as the bits it is
// true with whatever set.
template <SyncedSetting Setting>
constexpr bool HasAll(Setting set, Setting bits) {
    // Compared with the bits and not with 0, as otherwise one bit out of several would be enough.
    return (static_cast<int>(set) & static_cast<int>(bits)) == static_cast<int>(bits);
}

}  // namespace Vantrell::Game
