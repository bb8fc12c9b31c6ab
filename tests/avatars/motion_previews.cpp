// Clips as strips of frames: each row is one clip on one animal, from its beginning to its end.
#include "avatars/animal_sheet.h"
#include "avatars/catalogue/animal_mapper.h"
#include "avatars/motion/avatar_scene_animator.h"
#include "support/screens/previews.h"

namespace Vantrell::Game {

namespace {

// Frames lie at 0, 0.1 and so on up to 0.9 of a clip, so the very end is not drawn.
constexpr int stripFrames = 10;
// Headings in degrees. inMenu also selects the menu variant of the character, by an exact
// comparison in Strips, so a menu strip has to pass this very constant.
constexpr float inRace = 112, inMenu = 165;

struct Strip {
    int animalId;
    const char* state;
    int layer = 0;  // above 0 it is played over the run
    // Feeds two parameters: RunningBlend as it is and FallDistance times 7, so the fall at 0.4 is
    // posed with a distance of 2.8.
    float pace = 1;
    // 0 means that no win animation is started.
    int winAnimationId = 0;
};

// The strips are captured by copy because the returned function runs after this call has ended.
// Each strip becomes one row of the sheet, with a separate animal for every frame.
auto Strips(float degrees, std::vector<Strip> strips) {
    return [=](TestGame& game) {
        AnimalSheet sheet(game, stripFrames, static_cast<int>(strips.size()));
        for (const Strip& strip : strips) {
            for (int frame = 0; frame < stripFrames; ++frame) {
                UIAnimal& animal = sheet.Add(Dressed(strip.animalId), degrees);
                AvatarRenderHelper& helper = animal.GetAvatarRenderHelper();
                // The last argument is true for menu strips alone.
                helper.UpdateCharacter(Dressed(strip.animalId), false, degrees == inMenu);
                animal.GetTransform().SetLocalScale({0.88f, 0.88f, 0.88f});
                // Has to come before the calls of Play below, which then set the state and the
                // time that the frame shows.
                if (strip.winAnimationId)
                    animal.PlayWinAnimation(AnimalMapper::GetWinEffectAccessory(strip.winAnimationId));

                Animator& animator = *helper.GetAvatar()->GetComponent<Animator>();
                // Without the cast this would be a division of integers, and every frame would
                // show the beginning. Frame 3 gives 0.3.
                const float time = float(frame) / stripFrames;
                animator.SetFloat("RunningBlend", strip.pace);
                animator.SetFloat("FallDistance", 7 * strip.pace);
                // The run is laid on layer 0 first. A strip on layer 0 then plays its own state
                // there, while one on a higher layer, such as Throw on 2, is seen over the run.
                animator.Play("Running", 0, time);
                animator.Play(strip.state, strip.layer, time);
                // An update by no time applies the pose without moving on from it. Disabling the
                // animator afterwards keeps that pose while the game runs further frames.
                animator.Update(0);
                animator.SetEnabled(false);
            }
        }
    };
}

auto Dances(const char* state, int firstId, std::array<int, 4> animalIds) {
    std::vector<Strip> strips;
    // The ids count up along the row: from 37000 the four animals get 37000 to 37003.
    for (const int animalId : animalIds) strips.push_back({animalId, state, 0, 1, firstId++});
    return Strips(inMenu, strips);
}

auto OfAnimals(float degrees, const char* state, int firstId) {
    std::vector<Strip> strips;
    // Six animals to a sheet, so 1000 and 1006 as first ids cover 1000 to 1011 without overlap.
    for (int id = firstId; id < firstId + 6; ++id) strips.push_back({id, state});
    return Strips(degrees, strips);
}

const Previews motionPreviews{
    {"Motion/Run1", OfAnimals(inRace, "Running", 1000)},
    {"Motion/Run2", OfAnimals(inRace, "Running", 1006)},
    {"Motion/Paces", Strips(inRace, {{1000, "Running", 0, 0.1f},
                                     {1003, "Running", 0, 0.5f},
                                     {1002, "Running", 0, 1.5f},
                                     {1001, "Warm Up"},
                                     {1005, "Ready"},
                                     {1009, "Burst"}})},
    {"Motion/Jumps", Strips(inRace, {{1000, "Jump"},
                                     {1007, "Somersault"},
                                     {1009, "Long Jump"},
                                     {1003, "Fall", 0, 0.4f},
                                     {1001, "Plummet"},
                                     {1010, "Hard Land"}})},
    {"Motion/Moves",
     Strips(inRace,
            {{1004, "Slam"}, {1008, "Slam Land"}, {1000, "Slide"}, {1002, "Pounce"}, {1010, "Dive"}, {1005, "Pant"}})},
    {"Motion/Walls", Strips(inRace, {{1000, "Climb"}, {1011, "Cling"}, {1003, "Climb Leap"}, {1006, "Vault"}})},
    {"Motion/Mishaps",
     Strips(inRace, {{1000, "Hit", 1}, {1003, "Death"}, {1007, "Death"}, {1001, "Respawn"}, {1006, "Dizzy", 3}})},
    {"Motion/Hands", Strips(inRace, {{1000, "Throw", 2},
                                     {1003, "Swing", 2},
                                     {1007, "Press", 2},
                                     {1006, "Drop", 2},
                                     {1009, "Shoot", 2},
                                     {1008, "Chomp", 2}})},
    {"Motion/Menu", Strips(inMenu, {{1000, "Idle"},
                                    {1003, "Wave"},
                                    {1010, "Wave"},
                                    {1001, "LookAround"},
                                    {1006, "PostGameLose"},
                                    {1004, "Sulk"}})},
    {"Motion/Tricks1", OfAnimals(inMenu, "Trick", 1000)},
    {"Motion/Tricks2", OfAnimals(inMenu, "Trick", 1006)},
    {"Motion/Wins1", Dances("Win Loop", 37000, {1000, 1003, 1007, 1002})},
    {"Motion/Wins2", Dances("Win Loop", 37004, {1008, 1001, 1006, 1009})},
    {"Motion/WinsBegin1", Dances("Win Pre", 37000, {1010, 1004, 1005, 1011})},
    {"Motion/WinsBegin2", Dances("Win Pre", 37004, {1000, 1003, 1007, 1002})},
};

}  // namespace

}  // namespace Vantrell::Game
