// Every screen of the game. Each is a scene of its own, in the file of data/scenes that has its name in lower case. A
// few are names alone, by which links reach a part of another screen.
// Links and push messages may name a screen by its number, so numbers never change; the gaps are not in use.
// Nearly every source reads this list. So a new screen isn't added here, but has its number in its own class, and a row
// in scene.cpp, which has the names of all:
//   static constexpr Scene Screen{71};
#pragma once

#include <cstdint>
#include <span>
#include <utility>

namespace Vantrell::Game {

enum class Scene : int32_t {
    Unknown,
    Loading,
    Onboarding001,
    MainMenu,
    PreGame,
    InGame,
    InGame_Onboarding,
    PostGame,
    Animals,
    Customize,
    Leaderboards,
    Shop,
    Shop_GemVault,
    Social,
    Settings,
    LanguageSelect,
    LinkDevice,
    Credits,
    ScheduledDeletion,
    SetUsername,
    DropTableInfo,
    GameModes,
    ItemReward,
    PlayerProfile,
    RunnersRoad,
    AnimalRankedUp,
    RankUp,
    Support = 29,
    TeamRankedUp,
    ModalDialogue,
    NetworkWarning,
    SoftRestart,
    Gdpr = 36,
    ConnectGameService,
    RateApp,
    FloatMessage,
    FocusOverlay,
    RankReset,
    Report,
    FriendReferralReward,
    ReachEliteTrophiesPopup,
    PawTokenChest,
    DevMenu,
    DevMenu_AnimalState,
    TestGlowPerformance,
    GameReplays,
    Experiments,
    AnimalPowerUpAbilityPopup,
    AnimalAbilityOverlay,
    AnimalDetails,
    AnimalDetails_Loadout,
    AnimalDetails_Outfit,
    AnimalDetails_Info,
    Pass,
    PassUpgrade,
    PassPurchaseTier,
    PassIntro,
    SoftRestartRequest,
    ElitesEndOfSeason,
    LeagueInfo,
    Friends,
    Chat,
    Inbox,
    Clans,
    Inspect_Clan,
    Inspect_Player,
    Clans_Info,
};

std::span<const std::pair<Scene, const char*>> DeclaredNames(Scene);

}  // namespace Vantrell::Game
