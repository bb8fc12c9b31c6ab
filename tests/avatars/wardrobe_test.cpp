/*
 * Checks the sold wardrobe against the models: that skins and podium effects can be found, that
 * clothes end up on each wearer, and that none of it adds too many triangles. The ids come from
 * the catalogue, so a new product is tested without a change here. The last two tests build
 * animals with AnimalBuilder and destroy them at once, since they go through wearers times items.
 */
#include <gtest/gtest.h>

#include "avatars/animal_sheet.h"
#include "avatars/builder/animal_builder.h"
#include "avatars/catalogue/animal_mapper.h"

namespace Vantrell::Game {

namespace {

std::vector<int> SoldThingsToWear() {
    return SoldIds([](int id) {
        return ItemKinds::IsHat(id) || ItemKinds::IsEyewear(id) || ItemKinds::IsChest(id) || ItemKinds::IsFeet(id);
    });
}

// Each animal as it comes, and in each of its skins.
std::vector<Qelm::AnimalState> SoldWearers() {
    std::vector<Qelm::AnimalState> wearers;
    for (const int animal : SoldAnimals()) wearers.push_back(Dressed(animal));
    for (const int skin : SoldSkins())
        wearers.push_back(Dressed(StoreConfiguration::GetAnimalIdFromSkinProduct(skin), {skin}));
    return wearers;
}

// Adds up the indices of the coarse meshes on the active renderers; three indices make one
// triangle. What is hidden under clothes and switched off doesn't count.
int CountRaceTriangles(const Qelm::AnimalState& state) {
    SceneObject& root = *AnimalBuilder(state).Build();
    size_t corners = 0;
    for (const SkinnedMeshRenderer* renderer : root.GetComponent<AnimalMesh>()->GetAllActiveRenderers()) {
        for (const auto& piece : renderer->GetMesh()->Pieces)
            corners += piece.Triangles->Get(MeshDetail::Coarse).Indices.size();
    }
    root.DestroyNow();
    return static_cast<int>(corners / 3);
}

}  // namespace

TEST(Wardrobe, EverySkinAndPodiumEffectThatIsSoldHasItsModel) {
    const TestGame game;
    EXPECT_FALSE(SoldSkins().empty());
    for (const int skin : SoldSkins()) {
        const int animal = StoreConfiguration::GetAnimalIdFromSkinProduct(skin);
        EXPECT_TRUE(AnimalMapper::TryGetAnimalWithSkin(animal, skin)) << skin;
        // Exactly one, so a skin that is listed twice for its animal fails as well as a missing
        // one.
        EXPECT_EQ(std::ranges::count(AnimalMapper::GetAllSkinIdsForAnimal(animal), skin), 1) << skin;
    }
    for (const int effect : SoldIds([](int id) { return ItemKinds::IsPodiumEffect(id); }))
        EXPECT_TRUE(AnimalMapper::GetPodiumEffectAccessory(effect)) << effect;
}

// Clothes that don't fit log an error, and what has no model is left off.
TEST(Wardrobe, EveryAnimalInEverySkinCanWearEverything) {
    const TestGame game;
    for (const Qelm::AnimalState& wearer : SoldWearers()) {
        for (const int item : SoldThingsToWear()) {
            // A fresh copy for each item, so that nothing worn before takes part.
            Qelm::AnimalState state = wearer;
            Utils::Extensions::SetAccessory(state, item);
            SceneObject& root = *AnimalBuilder(state).Build();
            const AnimalRigConfig worn = root.GetComponent<ConstructedAnimal>()->Rig;
            // The sum equals the item only when one slot holds it and the others are zero. For hat
            // 3005 that is 3005 + 0 + 0 + 0; an item left off gives 0.
            EXPECT_EQ(worn.HeadId + worn.FacewearId + worn.BodyId + worn.FeetId, item) << worn.ToString();
            // Without a skin of its own, a wearer is expected to show the animal's id as its skin.
            EXPECT_EQ(worn.SkinId, std::max(state.Skin(), state.id));
            root.DestroyNow();
        }
    }
}

// Without a graphics card, a racer costs time by its triangles.
TEST(Wardrobe, NothingMakesARacerMuchHeavier) {
    // Both are limits on the difference to the bare animal, so an animal's own mesh isn't held
    // against its skins. Items are measured on animal 1000 alone.
    constexpr int mostForASkin = 1500, mostForAThing = 900;
    const TestGame game;
    for (const Qelm::AnimalState& wearer : SoldWearers())
        EXPECT_LE(CountRaceTriangles(wearer) - CountRaceTriangles(Dressed(wearer.id)), mostForASkin) << wearer.Skin();
    const int bare = CountRaceTriangles(Dressed(1000));
    for (const int item : SoldThingsToWear())
        EXPECT_LE(CountRaceTriangles(Dressed(1000, {item})) - bare, mostForAThing) << item;
}

}  // namespace Vantrell::Game
