/*
 * Describes views of the tutorial for the previews: each plays up to a step and then has some
 * seconds pass.
 */
#include "support/race/tutorial.h"
#include "support/screens/previews.h"

namespace Vantrell::Game {
namespace {

Preview TutorialAt(std::string name, int step, double seconds) {
    // Captures copies, because it is called after this function has returned.
    const auto open = [=](TestGame& game) {
        StartTutorial(game);
        PlayTutorialUpTo(game, step);
    };
    return {"Tutorial/" + name, open, seconds};
}

const Previews tutorialPreviews{
    TutorialAt("Hello", 0, 1.5),       TutorialAt("Jump", 3, 6),    TutorialAt("Powerup", 6, 2),
    TutorialAt("PowerupAgain", 6, 27), TutorialAt("Finish", 10, 1),
};

}  // namespace
}  // namespace Vantrell::Game
