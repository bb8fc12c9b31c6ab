/*
 * Registers named states of the main menu as previews, each a function that readies a player in a
 * fresh game and opens the menu. The path is the same throughout: sign in, change what Storage
 * holds, then call OpenMenu. Sign-in has to come first because the later calls write to the
 * account it brings, and whatever is set before the menu opens is what it first shows. Two of the
 * entries, "Menu/Prompt" and "Menu/LevelPrompt", also serve the onboarding tests through
 * ShowPreview, so a change to their items or animals can break those tests.
 */
#include "app/services/videos/ad_interface.h"
#include "foundation/json/read_json.h"
#include "menu_players.h"
#include "model/items/animals.h"
#include "model/season/events.h"
#include "model/social/direct_messages.h"
#include "model/social/friends_state.h"
#include "platform/frame/world_state.h"
#include "support/screens/previews.h"
#include "ui/account/house_video.h"

namespace Vantrell::Game {

namespace {

void ReceiveMail(int letters) {
    for (int i = 0; i < letters; ++i) Storage::DirectMessages->Add(std::make_shared<DirectMessage>());
}

// Returns the server so that a caller can go on to put the signed-in player in a party.
FakeServers& BeTypical(TestGame& game) {
    FakeServers& server = SignInRegular(game);
    Storage::Inventory->SetItem(Items::Coins, 1840);
    PassProgress().SetTotalProgress(20);
    InWorld<std::optional<HouseVideos>>().emplace();
    AdInterface::Instance().InitAds();
    OfferDoublers(1);
    ReceiveMail(2);
    return server;
}

// The gains are set before the menu opens, since it counts up to values that the account already
// holds. SignInRegular leaves 120 experience, so a gain of 60 starts the road at 60; a buffer of
// 135 with 15 taken starts at 150.
void ComeFromRace(TestGame& game) {
    Progression& last = *Storage::Progression;
    last.LastGameExperienceGained = 60;
    last.LastGamePawTokensGained = last.LastGamePawTokensPlacementTokens = 15;
    last.LastGameAnimalExperienceGained = 8;
    OpenMenu(game, 0.3);
}

const Previews menuPreviews{
    {"Menu/NewPlayer",
     [](TestGame& game) {
         SignInNewcomer(game);
         OpenMenu(game);
     }},
    {"Menu/FriendRequest",
     [](TestGame& game) {
         SignInNewcomer(game);
         OpenMenu(game);
         // Comes after OpenMenu, so the request reaches a menu that is already on screen.
         Storage::Friends->FriendRequests.Add(
             std::make_shared<Friend>(Friend{.PlayerId = "clementine", .Username = "Clementine"}));
     }},
    {"Menu/Typical",
     [](TestGame& game) {
         BeTypical(game);
         OpenMenu(game);
     }},
    {"Menu/Full",
     [](TestGame& game) {
         SignInRegular(game);
         Storage::Account->SetUsername("WWWWWWWWWWWWWWW");
         // Only the level changes here. The claimed steps stay those that ReachLevel listed for
         // level 11.
         Storage::Account->SetLevel(Config::Awards().MaxAccountLevel);
         Storage::Inventory->AddItems({{Items::Coins, 9'999'749}, {Items::Gems, 99'969}, {202, 30}, {3000, 1}}, true);
         Storage::Animals->GetCurrent().SetOutfitItem(Qelm::OutfitIndex::Head, 3008);  // a tall hat
         Storage::Progression->SetPawTokenBuffer(180);
         // Read as Unix milliseconds, this end lies in the year 2255, far past the clock that
         // sign-in sets.
         Storage::Events->SetEvents(ReadJson<Qelm::LiveEvents::EventList>(
             R"([{"key":"double","tags":["PawToken2x"],"endTime":9000000000000}])", "preview"));
         PassProgress().SetTotalProgress(5000);
         OfferDoublers(0);
         ReceiveMail(120);
         OpenMenu(game);
     }},
    {"Menu/LoanIsOver",
     [](TestGame& game) {
         constexpr int penguin = 1007;
         BeTypical(game);
         Storage::Animals->AddAnimal(penguin);
         Storage::Animals->SetAnimal(penguin);
         OpenMenu(game, 1.2);
     }},
    {"Menu/Party",
     [](TestGame& game) {
         BeTypical(game).PutInParty({FakeServers::CardOf(FakeServers::PlayerId, "Tansy"),
                                     FakeServers::CardOf("bramble", "Bramble"), FakeServers::CardOf("dot", "Dot")});
         OpenMenu(game);
     }},
    {"Menu/AfterARace",
     [](TestGame& game) {
         BeTypical(game);
         ComeFromRace(game);
     },
     0.6},
    {"Menu/PartyAfterARace",
     [](TestGame& game) {
         // The player is second in this list, behind Bramble, while "Menu/Party" puts the player
         // first.
         BeTypical(game).PutInParty(
             {FakeServers::CardOf("bramble", "Bramble"), FakeServers::CardOf(FakeServers::PlayerId, "Tansy")});
         ComeFromRace(game);
     },
     0.6},
    {"Menu/FirstReward",
     [](TestGame& game) {
         SignInNewcomer(game);
         AddBlankScreen(game, Scene::RunnersRoad);
         Storage::Statistics->SetGamesPlayed(Qelm::GameMode::QuickPlay, 1, false);
         // SetLevel rather than ReachLevel, which would mark the reward of level 2 as claimed and
         // leave nothing to prompt for.
         Storage::Account->SetLevel(2);
         OpenMenu(game);
     }},
    {"Menu/Prompt",
     [](TestGame& game) {
         BeTypical(game);
         AddBlankScreen(game, Scene::AnimalDetails_Outfit);
         // A regular player has all steps completed, so this one is reopened for the accessory
         // added next to bring up its prompt.
         Storage::Account->SetIsOnboardingStepCompleted(OnboardingSetting::GotFirstCosmeticAccessory, false);
         Storage::Inventory->AddItem(3000, 1, true);
         OpenMenu(game);
     }},
    {"Menu/LevelPrompt",
     [](TestGame& game) {
         SignInRegular(game);
         AddBlankScreen(game, Scene::Animals);
         Storage::Account->SetIsOnboardingStepCompleted(OnboardingSetting::LevelUpToLvl2, false);
         constexpr int squirrel = 1004;
         Storage::Animals->AddAnimal(squirrel);
         // The braces around Items::Coins make it an int, as the elements of such a list must
         // share one type.
         for (const int item : {squirrel, ItemKinds::GetAnimalExperienceProductId(squirrel), int{Items::Coins}})
             Storage::Inventory->AddItem(item, 100, false);
         OpenMenu(game);
     }},
};

}  // namespace

}  // namespace Vantrell::Game
