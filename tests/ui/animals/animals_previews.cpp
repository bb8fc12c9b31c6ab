/*
 * Describes named pictures of the animal screens: the carousel, the details and the outfits. Each
 * entry pairs a name with a function that signs a player in, changes what is owned or already
 * learned, and then opens the screen, as a rule in that order. The functions are handed a
 * fresh-made game by their caller and leave it standing at the view that is to be seen.
 */
#include "support/screens/previews.h"
#include "ui/animals/keepers.h"

namespace Vantrell::Game {

namespace {

void OpenCarousel(TestGame& game) {
    SceneManager::Load(Scene::Animals);
    game.Settle();
}

// After the first races: the fox has the experience for level 2.
void SignInLearner(TestGame& game) {
    // Signing in comes first, since the two lines below change the account and the animal that it
    // brings.
    SignInRegular(game);
    Storage::Account->SetIsOnboardingStepCompleted(OnboardingSetting::LevelUpToLvl2, false);
    GiveExperience(Fox, 31);
}

// What a keeper sees of an animal after these taps.
template <class... Paths>
auto Visit(int animalId, Paths... taps) {
    // The taps are captured by value, because the function runs long after Visit has returned.
    // Without taps the list is empty and the details stay as they open.
    return [=](TestGame& game) {
        SignInKeeper(game);
        OpenDetails(game, animalId, {taps...});
    };
}

// Building this list only stores the functions; no game is touched until one of them is called.
const Previews animalsPreviews{
    {"Carousel/NewPlayer",
     [](TestGame& game) {
         SignInLearner(game);
         OpenCarousel(game);
         game.RunFor(1);  // the fox has chased its tail, and is dizzy
     }},
    {"Carousel/Collector",
     [](TestGame& game) {
         SignInKeeper(game);
         Adopt(Rabbit);
         LendAnimal(1005);
         // The animal is entered twice, as an item that is owned and as an animal with a state of
         // its own.
         Storage::Inventory->AddItem(1004, 1, true);
         Storage::Animals->AddAnimal(1004);
         Storage::Animals->SetAnimal(Bear);
         OpenCarousel(game);
     }},
    {"Details/Prompt",
     [](TestGame& game) {
         SignInLearner(game);
         OpenDetails(game, Fox);
     }},
    {"Details/PromptPowerup",
     [](TestGame& game) {
         SignInRegular(game);
         // Marks the step as not done yet, so that its prompt shows. The other prompts are brought
         // back the same way.
         Storage::Account->SetIsOnboardingStepCompleted(OnboardingSetting::PurchaseFirstPowerup, false);
         Storage::Inventory->AddItem(Items::Sparks, 60, true);
         OpenDetails(game, Fox);
     }},
    {"Details/PromptWardrobe",
     [](TestGame& game) {
         SignInKeeper(game);
         Storage::Account->SetIsOnboardingStepCompleted(OnboardingSetting::GotFirstCosmeticAccessory, false);
         OpenDetails(game, Bear);
     }},
    {"Details/Typical", Visit(Fox)},
    {"Details/ForSale", Visit(Cheetah)},
    {"Details/FreeSoon",
     [](TestGame& game) {
         SignInKeeper(game);
         Storage::Account->SetLevel(19);
         Storage::Inventory->AddItem(Items::Coins, 5000, true);
         // The taps open the purchase and choose to pay with coins, which is why level and coins
         // are set beforehand.
         OpenDetails(game, Raccoon, {"ForSale/Buy", "BuyButtons/WithCoins"});
     }},
    {"Details/ByAFriend", Visit(Chameleon)},
    {"Details/OnLoan",
     [](TestGame& game) {
         SignInKeeper(game);
         LendAnimal(Penguin);
         OpenDetails(game, Penguin);
     }},
    {"Details/FirstLoan",
     [](TestGame& game) {
         SignInKeeper(game);
         Storage::Account->SetIsOnboardingStepCompleted(OnboardingSetting::PromptTryFARTAnimalDetails, false);
         LendAnimal(Penguin);
         OpenDetails(game, Penguin);
     }},
    {"Details/FullyGrown",
     [](TestGame& game) {
         SignInKeeper(game);
         // A reference into the stored animals, so the changes below reach the screen without
         // being saved back.
         Qelm::AnimalState& hippo = Adopt(1008, 10);
         // The inner assignment sets the trophies first and hands the same 12345 on, so rank and
         // trophies agree.
         hippo.rank = GameConfiguration::GetRankFromTrophies(hippo.trophies = 12345);
         hippo.outfit = {2017, 3008, 4000, 0, 6001, 0, 0};
         OpenDetails(game, hippo.id);
     }},
    {"Details/LevelUp", Visit(Bear, "Owned/LevelUp")},
    {"Details/Numbers", Visit(Bear, "About/Numbers")},
    {"Details/NumbersOfTheBoar", Visit(Boar, "About/Numbers")},    // the longest words
    {"Details/NumbersOfTheHippo", Visit(Hippo, "About/Numbers")},  // the most figures
    {"Details/NumbersOfAGrownUp",
     [](TestGame& game) {
         SignInKeeper(game);
         Adopt(Bear, 10);
         OpenDetails(game, Bear, {"About/Numbers"});
     }},
    {"Details/Ranks", Visit(Bear, "Trophies")},
    {"Outfit/Hats", Visit(Bear, "Details/Wardrobe")},
    {"Outfit/LockedSkin",
     [](TestGame& game) {
         // Visit only makes a function, and the game in the last brackets runs it at once. The tap
         // on the skin then follows on the open wardrobe.
         Visit(Fox, "Details/Wardrobe", "Tabs/Skin")(game);
         game.TapAndSettle("Grid/2001");
     }},
    {"Outfit/Podium", Visit(Bear, "Details/Wardrobe", "Tabs/PodiumEffect", "Grid/34001")},
};

}  // namespace

}  // namespace Vantrell::Game
