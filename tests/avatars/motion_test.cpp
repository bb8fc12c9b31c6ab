/*
 * Checks that the clips of the animals fit their rigs and that win animations and triggers end in
 * the expected states. Each test puts one animal on a sheet, changes its character or starts an
 * animation, and reads the animator after some frames.
 */
#include <gmock/gmock.h>

#include "avatars/animal_sheet.h"
#include "avatars/catalogue/animal_mapper.h"
#include "avatars/motion/avatar_scene_animator.h"
#include "model/store/store_configuration.h"

namespace Vantrell::Game {
namespace {

using testing::IsEmpty;

Animator& AnimatorOf(UIAnimal& animal) { return *animal.GetAvatarRenderHelper().GetAvatar()->GetComponent<Animator>(); }

TEST(AnimalMotion, NoClipNamesAPartThatARigLacks) {
    TestGame game;
    // The sheet is a temporary that is gone after this statement, while the animal is used to the
    // end of the test.
    UIAnimal& animal = AnimalSheet(game, 1, 1).Add(Dressed(1000));
    for (const Product* product : StoreConfiguration::GetProducts(ProductKind::Animal)) {
        for (const bool isInMenu : {true, false}) {
            animal.GetAvatarRenderHelper().UpdateCharacter(Dressed(product->ProductId), false, isInMenu);
            // Checked first and fatally, so that the list of missing parts below is read from an
            // animator that does have this layer.
            ASSERT_GE(AnimatorOf(animal).GetLayerIndex("ScaleSizeLayer"), 0) << product->ProductId;
            EXPECT_THAT(AnimatorOf(animal).FindMissingParts(), IsEmpty()) << product->ProductId;
        }
    }
}

TEST(AnimalMotion, EachWinAnimationPlaysAndPutsItsPropsAwayAgain) {
    TestGame game;
    UIAnimal& animal = AnimalSheet(game, 1, 1).Add(Dressed(1007));
    SceneObject& rig = *animal.GetAvatarRenderHelper().GetAvatar();
    for (int id = 37000; id < 37008; ++id) {
        const WinAnimationObject* win = AnimalMapper::GetWinEffectAccessory(id);
        ASSERT_TRUE(win) << id;
        animal.PlayWinAnimation(win);
        // Null for a win without props, which the two checks further down let pass. The pointer is
        // used again after the idle animation has begun, so props are expected to be switched off,
        // not destroyed.
        const SceneObject* props = rig.FindByName("Props");
        EXPECT_EQ(props != nullptr, win->Props != nullptr) << id;
        EXPECT_THAT(AnimatorOf(animal).FindMissingParts(), IsEmpty()) << id;
        game.RunFrames(70);
        EXPECT_EQ(AnimatorOf(animal).GetCurrentState().Name, "Win Loop") << id;
        EXPECT_TRUE(!props || props->IsActiveSelf()) << id;
        animal.PlayIdleAnimation();
        // One frame of idling must be enough to hide the props.
        game.RunFrames(1);
        EXPECT_TRUE(!props || !props->IsActiveSelf()) << id;
    }
}

TEST(AnimalMotion, TheTriggersOfTheScreensLeadWhereTheySay) {
    struct Case {
        const char* trigger;
        bool returnsToIdle;
        const char* state;
    };
    TestGame game;
    UIAnimal& animal = AnimalSheet(game, 1, 1).Add(Dressed(1000));
    for (const bool isInMenu : {true, false}) {
        for (const Case& one : {Case{"PostGame_Win", false, "Win Loop"}, Case{"PostGame_Win", true, "Idle"},
                                Case{"PostGame_Lose", false, "Sulk"}}) {
            animal.GetAvatarRenderHelper().UpdateCharacter(Dressed(1000), false, isInMenu);
            // Set before the trigger, because it decides where the same PostGame_Win leads: to Win
            // Loop if false, to Idle if true.
            AnimatorOf(animal).SetBool("WinPose_ReturnToIdle", one.returnsToIdle);
            AnimatorOf(animal).SetTrigger(one.trigger);
            game.RunFrames(100);
            EXPECT_EQ(AnimatorOf(animal).GetCurrentState().Name, one.state) << isInMenu;
        }
    }
}

}  // namespace
}  // namespace Vantrell::Game
