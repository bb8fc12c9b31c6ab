/*
 * Registers preview screens that lay out animals, clothes and icons in grids, to be looked at.
 * Each entry of wardrobePreviews pairs a name with a function that takes a TestGame and fills an
 * AnimalSheet cell by cell. SkinSheet and FittingSheet return such a function instead of drawing,
 * so their entries can differ by share, angle or wearers. Product ids come partly from the
 * catalogue, through SoldSkins and SoldAnimals, and partly from constants here, which have to be
 * kept in step with it by hand.
 */
#include <numeric>

#include "avatars/animal_sheet.h"
#include "avatars/render/model_icon.h"
#include "support/screens/previews.h"

namespace Vantrell::Game {

namespace {

// Ids of a kind follow each other from its first one, so the plain hat sheets show 3000 to 3009.
constexpr int itemsOfAKind = 10;
// These lie beyond the runs that start at the first ids below, so counting up from there doesn't
// reach them.
const std::vector<int> ofLaterSeasons{3020, 3021, 3022, 4020, 4021, 5020, 5021, 5022, 6020};
constexpr int firstHat = 3000, firstGlasses = 4000, firstChest = 5000, firstShoes = 6000;

// Between them, the three views show a thing on twelve animals.
struct Fitting {
    float Degrees;
    std::array<int, 4> Wearers;
};
// The three lists share out 1000 to 1011 without overlap, so a wearer added to one view has to
// leave its old one.
constexpr Fitting fromTheFront{158, {1000, 1008, 1010, 1011}};
constexpr Fitting fromTheSide{116, {1001, 1003, 1007, 1009}};
constexpr Fitting fromBehind{55, {1002, 1004, 1005, 1006}};

// The animal follows from the skin's id. The skin is set last, on a state that already wears the
// items.
Qelm::AnimalState InSkin(int skin, std::initializer_list<int> items = {}) {
    Qelm::AnimalState state = Dressed(StoreConfiguration::GetAnimalIdFromSkinProduct(skin), items);
    Utils::Extensions::SetAccessory(state, skin);
    return state;
}

// From one share of the catalogue's skins to another.
auto SkinSheet(float from, float to, int rows, float degrees) {
    // Captured by value, since the function runs long after the arguments are gone. The catalogue
    // is read then too, not while the previews are registered.
    return [=](TestGame& game) {
        const std::vector<int> all = SoldSkins();
        // Both cuts round down in the same way, so neighbouring shares neither overlap nor leave a
        // gap: of 25 skins, the first half takes 0 to 11 and the second 12 to 24.
        const std::vector<int> skins(all.begin() + int(from * all.size()), all.begin() + int(to * all.size()));
        AnimalSheet sheet(game, AnimalSheet::ColumnsFor(skins.size(), rows), rows);
        for (const int skin : skins) sheet.Add(InSkin(skin), degrees);
    };
}

auto FittingSheet(std::vector<int> items, Fitting fitting) {
    return [=](TestGame& game) {
        // Items make the columns and wearers the rows, so one wearer gets all the items before the
        // next wearer begins.
        AnimalSheet sheet(game, std::ssize(items), std::ssize(fitting.Wearers));
        for (const int wearer : fitting.Wearers) {
            for (const int item : items) {
                UIAnimal& animal = sheet.Add(Dressed(wearer, {item}), fitting.Degrees);
                animal.GetTransform().SetLocalScale({0.88f, 0.88f, 0.88f});  // room for tall hats
            }
        }
    };
}

auto FittingSheet(int first, Fitting fitting) {
    // Chests have one more in their run, 5010, which ShowMovingClothes also uses.
    std::vector<int> items(first == firstChest ? itemsOfAKind + 1 : itemsOfAKind);
    std::iota(items.begin(), items.end(), first);
    return FittingSheet(items, fitting);
}

void ShowOutfitsOverSkins(TestGame& game) {
    const std::vector<int> skins = SoldSkins();
    AnimalSheet sheet(game, AnimalSheet::ColumnsFor(skins.size(), 3), 3);
    for (int i = 0; i < std::ssize(skins); ++i) {
        // The strides 1, 3, 7 and 9 share no factor with ten, so ten skins in a row wear all ten
        // items of each kind. The i / 10 shifts the next ten to other combinations. Skin 13 wears
        // hat 3000 + (13 + 1) % 10 = 3004 and glasses 4000 + (39 + 1) % 10 = 4000.
        const auto pick = [i](int first, int stride) { return first + (i * stride + i / itemsOfAKind) % itemsOfAKind; };
        sheet.Add(
            InSkin(skins[i], {pick(firstHat, 1), pick(firstGlasses, 3), pick(firstChest, 7), pick(firstShoes, 9)}));
    }
}

// Clothes that move by what their wearer does in a race.
void ShowMovingClothes(TestGame& game) {
    struct Row {
        int Item;
        float Pace;
        bool IsInAir;
    };
    constexpr Row rows[] = {{3005, 1, false}, {5001, 0, false}, {5001, 1, false}, {5010, 1, false}, {5010, 0, true}};
    const std::vector<int> animals = SoldAnimals();
    AnimalSheet sheet(game, std::ssize(animals), std::ssize(rows));
    for (const Row& row : rows) {
        for (const int animalId : animals) {
            AvatarRenderHelper& helper = sheet.Add({}, fromTheSide.Degrees).GetAvatarRenderHelper();
            helper.UpdateCharacter(Dressed(animalId, {row.Item}), false, false);
            Animator& animator = *helper.GetAvatar()->GetComponent<Animator>();
            // The order counts: the parameters and the state are set, an update of no time takes
            // them in, and the animator is disabled last, so that it doesn't move the pose on
            // during the frames below.
            animator.SetFloat("RunningBlend", row.Pace);
            animator.SetBool("InAir", row.IsInAir);
            animator.Play(row.IsInAir ? "Jump" : row.Pace > 0 ? "Running" : "Idle", 0, 0.3f);
            animator.Update(0);
            animator.SetEnabled(false);
        }
    }
    // Runs after all cells are filled, so the clothes of the first and the last animal get the
    // same number of frames.
    game.RunFrames(24);
}

void ShowItemIcons(TestGame& game) {
    // Four kinds of ten and the nine later items take 49 of the 50 cells. A longer list needs
    // another row.
    AnimalSheet sheet(game, itemsOfAKind, 5);
    const auto add = [&](int item) {
        SceneObject& cell = sheet.AddCell();
        cell.GetTransform().SetLocalScale({0.78f, 0.78f, 1});
        cell.AddComponent<ModelIcon>()->SetProduct(item);
    };
    for (const int first : {firstHat, firstGlasses, firstChest, firstShoes}) {
        for (int i = 0; i < itemsOfAKind; ++i) add(first + i);
    }
    std::ranges::for_each(ofLaterSeasons, add);
}

void ShowSkinIcons(TestGame& game) {
    const std::vector<int> skins = SoldSkins();
    AnimalSheet sheet(game, AnimalSheet::ColumnsFor(skins.size(), 3), 3);
    for (const int skin : skins) {
        SceneObject& cell = sheet.AddCell();
        cell.GetTransform().SetLocalScale({0.8f, 0.8f, 1});
        cell.AddComponent<ModelIcon>()->SetProduct(skin);
    }
}

void ShowPodiumEffects(TestGame& game) {
    constexpr int effects[] = {34000, 34001, 34002, 34003, 34004, 34005, 34006, 34007, 34010, 34011, 34012};
    AnimalSheet sheet(game, 4, 3);
    for (const int effect : effects) {
        // The wearers go round after twelve: 34011 is shown on 1011, and 34012 on 1000 again.
        Qelm::AnimalState state = Dressed(1000 + (effect - 34000) % 12);
        state.SetOutfitItem(Qelm::OutfitIndex::PodiumEffect, effect);
        UIAnimal& animal = sheet.Add(state);
        animal.GetTransform().SetLocalScale({0.72f, 0.72f, 0.72f});
        animal.TryCreatePodiumEffect();
    }
}

// Built during static initialisation, when ofLaterSeasons is copied into its sheets. That list
// must therefore stay above this object in the same file.
const Previews wardrobePreviews{
    {"Wardrobe/Skins/First", SkinSheet(0, .5f, 2, 152)},
    {"Wardrobe/Skins/Second", SkinSheet(.5f, 1, 2, 152)},
    {"Wardrobe/Skins/FromTheSide", SkinSheet(0, 1, 3, 110)},
    {"Wardrobe/Skins/Dressed", ShowOutfitsOverSkins},
    {"Wardrobe/Hats/FromTheFront", FittingSheet(firstHat, fromTheFront)},
    {"Wardrobe/Hats/FromTheSide", FittingSheet(firstHat, fromTheSide)},
    {"Wardrobe/Hats/FromBehind", FittingSheet(firstHat, fromBehind)},
    {"Wardrobe/Glasses/FromTheFront", FittingSheet(firstGlasses, fromTheFront)},
    {"Wardrobe/Glasses/FromTheSide", FittingSheet(firstGlasses, fromTheSide)},
    {"Wardrobe/Glasses/FromBehind", FittingSheet(firstGlasses, fromBehind)},
    {"Wardrobe/Chests/FromTheFront", FittingSheet(firstChest, fromTheFront)},
    {"Wardrobe/Chests/FromTheSide", FittingSheet(firstChest, fromTheSide)},
    {"Wardrobe/Chests/FromBehind", FittingSheet(firstChest, fromBehind)},
    {"Wardrobe/Shoes/FromTheFront", FittingSheet(firstShoes, fromTheFront)},
    {"Wardrobe/Shoes/FromTheSide", FittingSheet(firstShoes, fromTheSide)},
    {"Wardrobe/Shoes/FromBehind", FittingSheet(firstShoes, fromBehind)},
    {"Wardrobe/Moving", ShowMovingClothes, 0},
    {"Wardrobe/Seasons/FromTheFront", FittingSheet(ofLaterSeasons, fromTheFront)},
    {"Wardrobe/Seasons/FromTheSide", FittingSheet(ofLaterSeasons, fromTheSide)},
    {"Wardrobe/Seasons/FromBehind", FittingSheet(ofLaterSeasons, fromBehind)},
    {"Wardrobe/Icons/Items", ShowItemIcons},
    {"Wardrobe/Icons/Skins", ShowSkinIcons},
    {"Wardrobe/PodiumEffects", ShowPodiumEffects, 3},
};

}  // namespace

}  // namespace Vantrell::Game
