/*
 * Follows an outfit from the grid of the wardrobe to the stored animal, the server and the card in
 * the party. What is tried on lives in a working copy that may hold locked things; CommitOutfit
 * sorts those out against the saved state, and SendOutfit and EquipProduct pass on what is to be
 * worn. The first tests call these functions directly, and the later ones go through the screen,
 * where the stage shows the working copy and closing saves it.
 */
#include <gmock/gmock.h>

#include "avatars/presenter/ui_animal.h"
#include "model/store/store_configuration.h"
#include "platform/particles/particle_system.h"
#include "ui/animals/keepers.h"
#include "ui/outfits/accessory_rules.h"
#include "ui/outfits/outfit_commit.h"

namespace Vantrell::Game {
namespace {

using OutfitList = std::vector<int>;  // skin, head, eyewear, chest, feet, podium effect, win animation

// Copies the stored animal and changes only its outfit, so the other fields still compare equal.
// The list may stop after the last slot that matters, as EnsureOutfitSize brings it to full
// length. The animal must be in storage already, which is why the penguin is lent before its case
// runs.
Qelm::AnimalState Wearing(int animalId, OutfitList outfit) {
    Qelm::AnimalState state = Storage::Animals->Get(animalId);
    state.outfit = std::move(outfit);
    state.EnsureOutfitSize();
    return state;
}

// The player must have been put in a party first, since neither the party nor the card is checked.
const auto& OwnCardAnimal() { return PartyModule::TryGetParty()->GetPlayer(FakeServers::PlayerId)->animalstate(); }

UIAnimal& AnimalOnStage(TestGame& game) { return *game.Find("Stage/Animal")->GetComponent<UIAnimal>(); }

TEST(OutfitCommit, KeepsWhatThePlayerOwnsAndSendsOnlyAChange) {
    const struct {
        const char* what;
        int animalId;
        OutfitList saved, tried, kept;
    } cases[] = {
        {"no change", Fox, {0, 3003}, {0, 3003}, {0, 3003}},
        {"another hat", Fox, {0, 3003}, {0, 3001}, {0, 3001}},
        {"the hat taken off", Fox, {0, 3003}, {0, 0}, {0, 0}},
        {"a locked skin", Fox, {0, 3003}, {2001, 3003}, {0, 3003}},
        {"a locked skin and own glasses", Fox, {}, {2001, 0, 4000}, {0, 0, 4000}},
        {"a locked effect and dance",
         Fox,
         {0, 0, 0, 0, 0, 34001},
         {0, 0, 0, 0, 0, 34002, 37002},
         {0, 0, 0, 0, 0, 34001}},
        {"what everybody has",
         Fox,
         {0, 0, 0, 0, 0, 34001, 37001},
         {0, 0, 0, 0, 0, 34000, 37000},
         {0, 0, 0, 0, 0, 34000, 37000}},
        {"the own fur of an animal on loan", Penguin, {2015}, {Penguin}, {Penguin}},
    };
    TestGame game;
    FakeServers& server = SignInKeeper(game);
    LendAnimal(Penguin);
    // Each slot is decided on its own: a locked thing gives way to the saved one, an owned one
    // stays. Trying {2001, 0, 4000} over nothing drops the skin and keeps the glasses.
    for (const auto& [what, id, saved, tried, kept] : cases) {
        const size_t before = server.Sent<SetAnimalOutfitRequest>().size();
        Storage::Animals->Get(id) = Wearing(id, saved);
        Qelm::AnimalState copy = Wearing(id, tried);
        CommitOutfit(copy, Storage::Animals->Get(id), OutfitRequest::OutfitOnly);
        EXPECT_EQ(Storage::Animals->Get(id).outfit, Wearing(id, kept).outfit) << what;
        // Requests pile up over the cases, so the difference counts. kept and saved are compared
        // as written in the table, so equal outfits there need lists of the same length.
        EXPECT_EQ(server.Sent<SetAnimalOutfitRequest>().size() - before, kept == saved ? 0u : 1u) << what;
    }
}

TEST(Wardrobe, LeadsToTheSpecialPowerups) {
    TestGame game;
    SignInKeeper(game);
    OpenDetails(game, Bear, {"Details/Wardrobe", "SpecialPowerup"});
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::AnimalDetails_Loadout));
    game.Press(Key::Escape);
    game.Settle();
    EXPECT_TRUE(game.CanTouch("SpecialPowerup"));
}

TEST(AnimalInScreen, GetsSmallerUnderATallHat) {
    TestGame game;
    SignInKeeper(game);
    // Each size comes from a newly opened screen; the unload and the frame after it keep the next
    // call from measuring the old animal.
    const auto sizeUnder = [&](int hat) {
        Storage::Animals->Get(Bear).SetOutfitItem(Qelm::OutfitIndex::Head, hat);
        OpenDetails(game, Bear);
        UIAnimal& animal = *game.Find("Details/Animal")->GetComponent<UIAnimal>();
        const float size = animal.GetAvatarRenderHelper().GetAvatar()->GetTransform().GetLocalScale().Y;
        SceneManager::Unload(Scene::AnimalDetails);
        game.RunFrames(1);
        return size;
    };
    constexpr int strawHat = 3003, cloudOnAString = 3008;
    EXPECT_EQ(sizeUnder(strawHat), sizeUnder(0));
    EXPECT_LT(sizeUnder(cloudOnAString), sizeUnder(0));
}

TEST(OutfitCommit, ThePartySeesOnlyTheSelectedAnimal) {
    TestGame game;
    FakeServers& server = SignInKeeper(game);
    server.PutInParty({FakeServers::CardOf(FakeServers::PlayerId, "Tansy")});
    // The bear is not the selected animal, so the card goes on showing the fox.
    SendOutfit(Wearing(Bear, {0, 3001}), OutfitRequest::OutfitOnly);
    EXPECT_EQ(OwnCardAnimal().id(), Fox);

    Qelm::AnimalState fox = Wearing(Fox, {0, 3002});
    fox.swappablePowerup = 7001;
    SendOutfit(fox, OutfitRequest::WithPowerups);
    EXPECT_EQ(OwnCardAnimal().outfit(1), 3002);
    EXPECT_EQ(server.Last<SetOutfitRequest>().SwappablePowerup, 7001);
    // The server has not answered, yet the stored fox is already the one that was sent, powerup
    // included.
    EXPECT_EQ(Storage::Animals->GetCurrent(), fox);
}

TEST(OutfitCommit, EquippingASkinSelectsItsAnimalIfThePlayerHasThat) {
    TestGame game;
    FakeServers& server = SignInKeeper(game);
    // A hat goes on the selected animal, here the fox, and loses its mark as new.
    EXPECT_TRUE(EquipProduct(3006, OutfitRequest::OutfitOnly));
    EXPECT_EQ(Storage::Animals->Get(Fox).Head(), 3006);
    EXPECT_FALSE(Storage::Inventory->ItemNotificationExists(3006));

    // The player lacks the animal of this skin, so nothing is sent.
    EXPECT_FALSE(EquipProduct(2005, OutfitRequest::WithPowerups));
    EXPECT_TRUE(server.Sent<SetOutfitRequest>().empty());

    EXPECT_TRUE(EquipProduct(2007, OutfitRequest::WithPowerups));
    EXPECT_EQ(server.Last<SelectAnimalRequest>().AnimalId, Bear);
    // Only the skin slot changes; the bear keeps its hat 3003.
    EXPECT_EQ(server.Last<SetOutfitRequest>().Outfit, Wearing(Bear, {2007, 3003}).outfit);
}

TEST(OutfitGrid, MarksWhatIsWornAndWhatIsOnlyTriedOn) {
    constexpr AccessoryMarks plain{}, worn{true, true}, stays{.Equipped = true}, locked{.Locked = true};
    constexpr AccessoryMarks triedOn{.Selected = true, .Locked = true};
    // A cell counts as equipped if its thing would be kept: 3009 is locked, so 3003 stays equipped
    // beneath it. Once the hat is really taken off, 3003 is plain and the cell -3000, which stands
    // for no hat, is worn.
    const struct {
        int cell;
        OutfitList working, saved;
        AccessoryMarks marks;
    } cases[] = {
        {-3000, {}, {0, 3003}, worn},
        {3003, {}, {0, 3003}, plain},
        {3001, {0, 3001}, {0, 3003}, worn},
        {Fox, {}, {}, worn},
        {2001, {}, {}, locked},
        {2001, {2001}, {}, triedOn},
        {Fox, {2001}, {}, stays},
        {37000, {}, {}, worn},
        {34000, {}, {}, plain},
        {3003, {0, 3009}, {0, 3003}, stays},
    };
    TestGame game;
    SignInKeeper(game);
    for (const auto& [cell, working, saved, marks] : cases)
        EXPECT_EQ(GetAccessoryMarks(cell, Wearing(Fox, working), Wearing(Fox, saved)), marks) << cell;
}

TEST(OutfitGrid, ListsAllSkinsButOnlyOwnThingsOverTheDetails) {
    TestGame game;
    SignInKeeper(game);
    const auto ids = [](AccessoryIndex slot) {
        std::vector<int> listed;
        for (const AccessoryModel& entry : GetAccessoryEntries(slot, Fox)) listed.push_back(entry.ProductId);
        return listed;
    };
    EXPECT_GT(ids(AccessoryIndex::Eyewear).size(), 10u);  // all that there are
    OpenDetails(game, Fox);
    // The same call lists less once the details are open: the cell for no glasses, -4000, and the
    // one pair the player owns.
    EXPECT_THAT(ids(AccessoryIndex::Eyewear), testing::ElementsAre(-4000, 4000));
    EXPECT_THAT(ids(AccessoryIndex::Skin), testing::ElementsAre(Fox, 2001, 2002));
    EXPECT_THAT(ids(AccessoryIndex::WinAnimation), testing::ElementsAre(37000, 37001));

    EXPECT_TRUE(IsAnythingMissing(AccessoryIndex::Eyewear, Fox));
    for (const auto& [id, product] : Config::Store().All) Storage::Inventory->SetItem(id, 1);
    EXPECT_FALSE(IsAnythingMissing(AccessoryIndex::Eyewear, Fox));
}

TEST(OutfitScreen, ATapDressesAtOnceAndClosingSaves) {
    TestGame game;
    FakeServers& server = SignInKeeper(game);
    OpenDetails(game, Bear, {"Details/Wardrobe", "Grid/3003"});
    const auto shown = [&] { return *AnimalOnStage(game).GetAvatarRenderHelper().GetPreviousOutfit(); };
    // The bear came in with 3003, so tapping it took it off.
    EXPECT_EQ(shown().Head(), 0);
    EXPECT_EQ(game.TextOf("Tabs/Head"), "Hats\n1");
    game.Tap("Grid/3006");
    game.TapAndSettle("Grid/3006");  // a double click is one
    EXPECT_EQ(shown().Head(), 3006);
    EXPECT_EQ(game.TextOf("Tabs/Head"), "Hats");

    game.TapAndSettle("Tabs/Skin", "Grid/2008");
    EXPECT_EQ(game.TextOf("Grid/PopupBubble"), "Visits the shop now and then");
    EXPECT_EQ(shown().Skin(), 2008);
    // Trying on changes the stage alone; storage keeps the old hat until the screen closes.
    EXPECT_EQ(Storage::Animals->Get(Bear).Head(), 3003);

    game.Press(Key::Escape);
    game.Settle();
    // The locked skin 2008 was only tried on, so the saved outfit has 0 in its place beside the
    // new hat.
    EXPECT_EQ(server.Last<SetAnimalOutfitRequest>().Outfit, Wearing(Bear, {0, 3006}).outfit);
    EXPECT_EQ(
        game.Find("Details/Animal")->GetComponent<UIAnimal>()->GetAvatarRenderHelper().GetPreviousOutfit()->Head(),
        3006);
}

TEST(OutfitScreen, APodiumEffectPlaysOnlyOnThePodium) {
    TestGame game;
    SignInKeeper(game);
    OpenDetails(game, Fox, {"Details/Wardrobe", "Tabs/PodiumEffect", "Grid/34001"});
    const auto plays = [&] {
        return AnimalOnStage(game).GetObject()->GetComponentInChildren<ParticleSystem>() != nullptr;
    };
    EXPECT_TRUE(plays());
    game.TapAndSettle("Tabs/WinAnimation", "Grid/37001");
    // The effect goes on in the tab of the win animations and ends with the podium at the hats.
    EXPECT_TRUE(plays());
    game.TapAndSettle("Tabs/Head");
    EXPECT_FALSE(plays());
    EXPECT_FALSE(game.Find("Stage/Podium")->IsActive());
}

TEST(OutfitScreen, APromptLeadsToTheNewThingAndEndsWithTheFirstTap) {
    TestGame game;
    SignInRegular(game);
    Storage::Account->SetIsOnboardingStepCompleted(OnboardingSetting::GotFirstCosmeticAccessory, false);
    Storage::Inventory->AddItem(6001, 1, true);
    // No tab is tapped before the grid, so the wardrobe itself must have opened where 6001 is.
    OpenDetails(game, Fox, {"Details/Wardrobe", "Grid/6001"});
    EXPECT_TRUE(Storage::Account->IsOnboardingStepCompleted(OnboardingSetting::GotFirstCosmeticAccessory));
}

}  // namespace
}  // namespace Vantrell::Game
