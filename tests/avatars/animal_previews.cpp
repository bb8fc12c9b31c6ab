/*
 * Fills sheets with animals for people to look at: whole models from several sides, faces, icons,
 * small figures and close-ups. Each preview is a function that opens an AnimalSheet in the given
 * TestGame and adds cells in reading order, and the table at the end gives it a name. Most of them
 * take their animals from the catalogue and derive the columns from their number, so the sheets
 * grow along with it.
 */
#include "avatars/animal_sheet.h"
#include "avatars/catalogue/animal_mapper.h"
#include "avatars/render/model_icon.h"
#include "support/screens/previews.h"

namespace Vantrell::Game {

namespace {

auto AllAnimals(float degrees, std::initializer_list<int> items = {}) {
    // The closure keeps its own angle and outfit, so one function serves four previews. It is
    // mutable because only the id changes from animal to animal, while the items stay on.
    return [degrees, state = Dressed(0, items)](TestGame& game) mutable {
        const std::vector<int> animals = SoldAnimals();
        AnimalSheet sheet(game, AnimalSheet::ColumnsFor(animals.size(), 2), 2);
        for (const int animal : animals) {
            state.id = animal;
            sheet.Add(state, degrees);
        }
    };
}

void ShowFaces(TestGame& game) {
    const std::vector<std::vector<const char*>> faces{{"RigEyesHappy", "RigMouthOpen"},
                                                      {"RigEyesShut"},
                                                      {"RigEyesHurt", "RigMouthSad"},
                                                      {"RigEyesDizzy", "RigMouthOpen"}};
    const std::vector<int> animals = SoldAnimals();
    // The columns are rounded up, so nine animals in two rows need (9 + 2 - 1) / 2 = 5.
    AnimalSheet sheet(game, AnimalSheet::ColumnsFor(animals.size(), 2), 2);
    for (size_t i = 0; i < animals.size(); ++i) {
        SceneObject& animal = *sheet.Add(Dressed(animals[i])).GetAvatarRenderHelper().GetAvatar();
        // Takes the animation away, so that it can't move the face's controls back.
        animal.GetComponent<Animator>()->SetController(nullptr);
        // The animals take turns with the four faces; the fifth gets the first one again. Moving a
        // control to x = 1 asks for its expression.
        for (const char* wish : faces[i % faces.size()])
            animal.FindByName(wish)->GetTransform().SetLocalPosition({1, 0, 0});
    }
}

void ShowIcons(TestGame& game) {
    const std::vector<int> animals = SoldAnimals();
    // Two cells for each animal, and 8 for the five items, the dressed portrait, the mannequin and
    // the ghost. The 8 has to grow with any cell added below.
    AnimalSheet sheet(game, AnimalSheet::ColumnsFor(2 * animals.size() + 8, 4), 4);
    for (const int animal : animals) sheet.AddCell().AddComponent<ModelIcon>()->SetPortrait(Dressed(animal));
    for (const int animal : animals) sheet.AddCell().AddComponent<ModelIcon>()->SetProduct(animal);
    for (const int item : {2001, 3003, 4000, 5003, 6001}) sheet.AddCell().AddComponent<ModelIcon>()->SetProduct(item);
    sheet.AddCell().AddComponent<ModelIcon>()->SetPortrait(Dressed(1003, {3003, 4000}));
    sheet.Add(Dressed(AnimalMapper::MannequinId));
    UIAnimal& ghost = sheet.Add(Dressed(1000, {3003}));
    ghost.GetObject()->AddComponent<AnimalSilhouette>()->MakeTransparent = true;
    // Add has already shown the animal, so it is rebuilt to take the silhouette into account.
    ghost.GetAvatarRenderHelper().Rebuild();
}

// At the size of a race.
void ShowSmall(TestGame& game) {
    const std::vector<int> animals = SoldAnimals();
    // Two outfits at two angles make the four rows, and each animal keeps its column through all
    // of them.
    AnimalSheet sheet(game, static_cast<int>(animals.size()), 4);
    for (Qelm::AnimalState outfit : {Dressed(0), Dressed(0, {3003, 4000, 5003, 6001})}) {
        for (const float degrees : {158.0f, 112.0f}) {
            for (const int animal : animals) {
                outfit.id = animal;
                sheet.Add(outfit, degrees);
            }
        }
    }
}

void ShowCloseUp(TestGame& game) {
    AnimalSheet sheet(game, 3, 1);
    sheet.Add(Dressed(1000, {2001}), 140);
    sheet.Add(Dressed(1009));
    // This cell comes from a template that turns the model into an image, unlike the two beside
    // it.
    const SceneObject& image = sheet.AddCell(FindTemplate("Avatars/AnimalImage"));
    image.GetComponent<AnimalRenderHelperAsync>()->SetCharacter(
        Dressed(1006, {3003, 5003}), *image.GetComponent<MeshToImage>(), *image.GetComponent<TextureImage>());
}

// The outfits are put together as this table is initialised, but the catalogue is read only when a
// preview runs.
const Previews animalPreviews{
    {"Animals/All", AllAnimals(158)},       {"Animals/FromTheSide", AllAnimals(110)},
    {"Animals/FromBehind", AllAnimals(25)}, {"Animals/Dressed", AllAnimals(158, {3003, 4000, 5003, 6001})},
    {"Animals/Faces", ShowFaces},           {"Animals/Small", ShowSmall},
    {"Animals/CloseUp", ShowCloseUp},       {"Animals/Icons", ShowIcons},
};

}  // namespace

}  // namespace Vantrell::Game
