/*
 * Checks how animals get from meshes into pictures: as a racer's texture, a portrait, an image on
 * a screen and a model in a widget. Most checks draw a small screen and measure how much of it has
 * the orange of the fox, animal 1000, so they need no stored pictures. Others read sizes, headings
 * or object counts after a number of frames. The last test holds weak pointers to what was made
 * and expects them all to have expired.
 */
#include <gmock/gmock.h>
#include <numeric>

#include "avatars/animal_sheet.h"
#include "avatars/render/mesh_to_portrait.h"
#include "avatars/render/mesh_to_texture.h"
#include "avatars/render/model_image.h"
#include "platform/drawing/camera.h"
#include "platform/text/languages.h"
#include "support/screens/test_screen.h"

namespace Vantrell::Game {

namespace {

// Gives the part of the pixels, from 0 to 1, that are orange: red above 200, green from 71 to 169
// and blue below 80. On a screen of 96 by 96, which has 9216 pixels, a share of 0.04 is about 369
// of them.
float ShareOfFox(const Picture& picture) {
    const auto isOrange = [](const auto& pixel) {
        return pixel[0] > 200 && pixel[1] > 70 && pixel[1] < 170 && pixel[2] < 80;
    };
    return float(std::ranges::count_if(picture.Pixels, isOrange)) / float(picture.Pixels.size());
}

// A camera, a fox and the template that draws it into a texture. The members are initialized in
// the order of their declaration, before the constructor's body connects them. The pointers do not
// own anything, so a Racer has to be used while its game lives.
struct Racer {
    explicit Racer(float cameraHeight) {
        Eye->GetObject()->Tag = "MainCamera";
        // The camera takes half the height of its view, so cameraHeight is the whole height.
        Eye->OrthographicSize = cameraHeight / 2;
        Eye->GetTransform().SetPosition({0, 1.5f, -20});
        Animal->GetTransform().SetLocalRotation(Quaternion::FromEuler({0, 110, 0}));
        Snapshot->SetRoot(*Animal);
    }

    Camera* Eye = SceneObject::Create("Camera")->AddComponent<Camera>();
    SceneObject* Animal = AnimalBuilder(Dressed(1000)).Build();
    MeshToTexture* Snapshot = FindTemplate("Avatars/RacerPicture")->Clone()->GetComponent<MeshToTexture>();
};

}  // namespace

TEST(MeshToTexture, HasATextureOfItsSizeOnTheScreenOnlyWhileInSight) {
    TestGame game;
    // Chosen so that 4.5 units of the world cover 128 pixels of a screen 540 high: 4.5 / 18.98 *
    // 540 = 128.
    const Racer racer(4.5f * 540 / 128);
    // Slightly above 1, which makes the product 128.1, so that a small rounding error cannot turn
    // the expected 128 into 127.
    racer.Snapshot->TexturePixelRatio = 1.001f;
    const auto width = [&] {
        game.RunFrames(2);
        return racer.Snapshot->GetRenderTexture() ? racer.Snapshot->GetRenderTexture()->GetWidth() : 0;
    };
    EXPECT_EQ(width(), 128);

    // The flag is shared by all MeshToTextures and not by this racer alone, so it has to be false
    // again before the test ends.
    MeshToTexture::IsCameraZooming() = true;
    for (int step = 0; step < 5; ++step) {
        // Five steps enlarge the animal by 1.03 to the fifth power, about 1.159, yet the texture
        // keeps its width during the zoom. Once the zoom is over, 128 * 1.159 * 1.001 = 148.5
        // gives 148.
        racer.Eye->OrthographicSize /= 1.03f;
        EXPECT_EQ(width(), 128);
    }
    MeshToTexture::IsCameraZooming() = false;
    EXPECT_EQ(width(), 148);

    racer.Eye->GetTransform().SetPosition({100, 0, -20});
    EXPECT_EQ(width(), 0);
}

TEST(MeshToTexture, ShowsItsAnimalEitherWayRoundAndServesAnOverrideOnce) {
    TestScreen<TestGame> screen(96, 96);
    const Racer racer(4.5f);
    screen.Stage.World.Screen.HasPicture = true;
    RenderTarget trail(32, 32);
    // The override receives the next picture only. It is cleared after that, and the second
    // picture must leave it empty.
    racer.Snapshot->SetOverrideTarget(&trail, 0, 1);
    const float share = ShareOfFox(screen.TakePicture());
    EXPECT_GT(share, 0.04f);
    EXPECT_GT(ShareOfFox(trail.ReadPicture()), 0.03f);

    trail.Clear();
    // Mirroring turns the winding of the triangles round, so with the wrong side culled the fox
    // would look different or vanish. Its share must stay within 0.02.
    racer.Animal->GetTransform().SetLocalScale({-1, 1, 1});
    EXPECT_NEAR(ShareOfFox(screen.TakePicture()), share, 0.02f);
    EXPECT_EQ(ShareOfFox(trail.ReadPicture()), 0);

    racer.Snapshot->SetEnabled(false);
    EXPECT_EQ(ShareOfFox(screen.TakePicture()), 0);
}

TEST(MeshToPortrait, FillsItsPictureWithTheHead) {
    TestScreen<TestGame> screen(16, 16);
    screen.Stage.World.Screen.HasPicture = true;
    const SceneObject& fox = *AnimalBuilder(Dressed(1000)).Build();
    const Viewpoint view =
        MeshToPortrait::GetAnimalMeshPortraitMatrices(*fox.GetComponent<AnimalMesh>(), 7, {1, 0.5f, 3}, 4);
    // A fifth of the 4096 pixels, or about 819, must be orange.
    EXPECT_GT(ShareOfFox(MeshToPortrait::RenderPortrait(64, 64, TakeRenderersBelow(fox), view)->ReadPicture()), 0.2f);
}

TEST(AnimalRenderHelperAsync, TheLastOutfitWinsWheneverItArrives) {
    // Each round leaves a different number of frames, 0 to 5, between the second outfit and the
    // third, so that the third arrives at various stages of the work on the second.
    for (int frames = 0; frames < 6; ++frames) {
        TestScreen<TestGame> screen(96, 54);
        SceneObject& image = AnimalSheet(screen.Stage, 1, 1).AddCell(FindTemplate("Avatars/AnimalImage"));
        auto& helper = *image.GetComponent<AnimalRenderHelperAsync>();
        int presented = 0;
        const auto show = [&](const Qelm::AnimalState& state) {
            helper.SetCharacter(state, *image.GetComponent<MeshToImage>(), *image.GetComponent<TextureImage>(),
                                [&] { ++presented; });
        };
        // No frame runs between these two, so 1003 is replaced by another animal at once.
        show(Dressed(1003));
        show(Dressed(1000, {3003}));
        // The image stays off as long as there is nothing to show in it.
        EXPECT_FALSE(image.GetComponent<TextureImage>()->IsEnabled());
        screen.Stage.RunFrames(frames);
        show(Dressed(1000, {4000}));
        screen.Stage.RunFrames(5);

        // More than one mesh would mean that a replaced animal was left under the image.
        ASSERT_EQ(image.GetComponentsInChildren<AnimalMesh>().size(), 1);
        EXPECT_EQ(image.GetComponentInChildren<AnimalMesh>()->GetRigConfig(),
                  (AnimalRigConfig{.AnimalId = 1000, .FacewearId = 4000, .SkinId = 1000}));
        // Three requests lead to two calls, however many frames lie between the last two.
        EXPECT_EQ(presented, 2);
        if (frames == 5) {
            EXPECT_GT(ShareOfFox(screen.TakePicture()), 0.02f);
        }
    }
}

TEST(MeshToImage, ShowsItsAnimalAsLargeInAPopupThatGrowsAndAfterTheWindowHasChanged) {
    TestScreen<TestGame> screen(96, 54);
    screen.Stage.World.Screen.HasPicture = true;
    SceneObject& image = AnimalSheet(screen.Stage, 1, 1).AddCell(FindTemplate("Avatars/AnimalImage"));
    // Uneven on purpose: the model must make up for 0.5 and 0.4 separately, as its scale in the
    // world is expected to be 1 along both axes.
    image.GetTransform().SetLocalScale({0.5f, 0.4f, 1});
    image.GetComponent<AnimalRenderHelperAsync>()->SetCharacter(Dressed(1000), *image.GetComponent<MeshToImage>(),
                                                                *image.GetComponent<TextureImage>());
    const auto expectSize = [&] {
        screen.Stage.RunFrames(5);
        const Vector3 size = image.GetComponentInChildren<AnimalMesh>()->GetTransform().GetScale();
        EXPECT_NEAR(size.X, 1, 0.001);
        EXPECT_NEAR(size.Y, 1, 0.001);
    };
    expectSize();
    image.GetTransform().SetLocalScale({1, 1, 1});
    expectSize();
    screen.Stage.Resize(192, 108);
    expectSize();
}

TEST(MeshToImage, BringsTheCameraToItsPlaceThoughItIsHiddenMeanwhile) {
    std::vector<Picture> pictures;
    // The first round gives the camera 60 frames before the image is hidden, the second only 10.
    // Both must end in nearly the same picture, though just three more frames are run.
    for (const int framesUntilHidden : {60, 10}) {
        TestScreen<TestGame> screen(96, 54);
        SceneObject& image = AnimalSheet(screen.Stage, 1, 1).AddCell(FindTemplate("Avatars/AnimalImage"));
        auto& helper = *image.GetComponent<AnimalRenderHelperAsync>();
        helper.UseSceneAnimations = false;
        helper.SetCharacter(Dressed(1000), *image.GetComponent<MeshToImage>(), *image.GetComponent<TextureImage>());
        screen.Stage.RunFrames(framesUntilHidden);
        image.SetActive(false);
        screen.Stage.RunFrames(1);
        image.SetActive(true);
        screen.Stage.RunFrames(2);
        pictures.push_back(screen.TakePicture());
    }
    EXPECT_GT(ShareOfFox(pictures[0]), 0.02f);
    // Counts the pixels that differ: each unequal pair adds 1 to the sum. Both screens are 96 by
    // 54, so the second picture is as long as the first, which inner_product requires.
    const auto differences = std::inner_product(pictures[0].Pixels.begin(), pictures[0].Pixels.end(),
                                                pictures[1].Pixels.begin(), 0, std::plus(), std::not_equal_to());
    EXPECT_LT(differences, 20);  // else hundreds
}

TEST(UIAnimal, FitsItsRectangleTurnsUnderAFingerAndEasesBack) {
    TestGame game;
    SceneObject& widget = AnimalSheet(game, 1, 1).AddCell(FindTemplate("Avatars/TurnableAnimal"));
    widget.GetTransform().SetSize({300, 450});
    auto& animal = *widget.GetComponent<UIAnimal>();
    animal.EulerStartRotation = {0, 10, 0};
    animal.Show(UIAnimal::CreateRandomOutfit());
    game.RunFrames(1);
    const Transform& model = animal.GetAvatarRenderHelper().GetAvatar()->GetTransform();
    // Brings the angle into the range from -180 to 180, so that 350 degrees is read as -10 and can
    // be compared with the start rotation.
    const auto heading = [&] { return std::remainder(model.GetLocalRotation().ToEuler().Y, 360.0f); };
    EXPECT_EQ(model.GetLocalScale().X, 100);

    game.Drag(widget.Name, {50, 0});
    EXPECT_LT(heading(), -10);
    // The frame is run after each check, so the first check sees the animal just as the drag left
    // it. The limit of 25 also rules out a way back through a full turn.
    for (int frame = 0; frame < 45; ++frame, game.RunFrames(1)) EXPECT_LT(std::abs(heading()), 25);
    EXPECT_NEAR(heading(), 10, 0.1f);

    Languages::Get().SetLanguage("ar");  // in which it looks the other way
    game.RunFrames(1);
    game.Drag(widget.Name, {50, 0});
    // The same drag now turns it the opposite way: above 30, where it went below -10 before.
    EXPECT_GT(heading(), 30);
}

TEST(UIAnimal, APodiumEffectIsDrawnInTheCanvasAndGoesWithItsAnimal) {
    TestGame game;
    game.Files["templates/rain.json"] =
        R"({"name": "Rain", "components": [{"component": "ParticleSystem", "_burst": 5, "_sprites": ["Icons/Star"]}]})";
    game.Files["assets/objects/podiumeffects/34900.json"] =
        R"({"asset": "PodiumEffectObject", "Id": 34900, "Template": "Rain"})";
    Qelm::AnimalState state;
    state.SetOutfitItem(Qelm::OutfitIndex::PodiumEffect, 34900);
    UIAnimal& animal = AnimalSheet(game, 1, 1).Add(state);
    animal.TryCreatePodiumEffect();
    game.RunFrames(2);
    // Five particles of the burst with four corners each make 20 vertices.
    EXPECT_EQ(game.Find("Rain")->GetComponent<Graphic>()->GetMesh(1).Vertices.size(), 5 * 4);

    // The new state has no podium effect, so the old rain must go and the call below must not
    // create another.
    animal.Show({});
    animal.TryCreatePodiumEffect();
    EXPECT_FALSE(animal.GetObject()->FindByName("Rain"));
}

TEST(UIAnimal, AScreenGoesOnWhileMeshesAreMade) {
    TestScreen<TestGame> screen(96, 54);
    // Adds a shell to the fox's own description, in the files of this test only.
    screen.Stage.Files["animals/fox.txt"] =
        *screen.Stage.Files.Read("animals/fox.txt") + "shell new fur fine=3; ball Rig 0 0 0 19";
    AnimalSheet sheet(screen.Stage, 1, 1);
    screen.Stage.World.Screen.HasPicture = true;
    screen.Stage.RunFrames(2);
    AvatarRenderHelper& fox = sheet.Add(Dressed(1000)).GetAvatarRenderHelper();
    // The screen could be drawn although the fox is not there yet, so making its meshes did not
    // hold it up.
    EXPECT_EQ(ShareOfFox(screen.TakePicture()), 0);
    // The wait is limited by real time, as the number of frames until the mesh is ready is not
    // fixed. The assertion ends the test instead of letting it loop forever.
    const auto giveUp = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    while (ShareOfFox(screen.TakePicture()) == 0) ASSERT_LT(std::chrono::steady_clock::now(), giveUp);

    fox.SetColor(Color::Black);
    // Black has to show in the very next picture, without any orange from before.
    EXPECT_EQ(ShareOfFox(screen.TakePicture()), 0);
}

TEST(UIAnimal, AThousandChangesOfOutfitLeaveNothingBehind) {
    TestScreen<TestGame> screen(48, 27);
    UIAnimal& animal = AnimalSheet(screen.Stage, 1, 1).Add(Dressed(1000));
    const Qelm::AnimalState outfits[] = {Dressed(1000, {2001, 3003}), Dressed(1000, {4000, 5003}),
                                         Dressed(1000, {6001})};
    // Weak pointers watch the meshes, materials and pictures without keeping them alive. Pointers
    // to const void let one list hold all these types.
    std::vector<std::weak_ptr<const void>> made;
    size_t keptPieces = 0;
    for (int change = 0; change < 1000; ++change) {
        animal.Show(outfits[change % 3]);
        // Changes 0, 250, 500 and 750 are really drawn, while the others only run a frame.
        if (change % 250 == 0)
            screen.TakePicture();
        else
            screen.Stage.RunFrames(1);
        const SkinnedMeshRenderer& merged = *animal.GetAvatarRenderHelper().GetMesh()->Combined;
        made.push_back(merged.GetMesh());
        made.push_back(merged.GetMaterials().back());
        made.push_back(merged.GetMaterials().back()->GetTexture("_MainTex")->GetSurface());
        // The quad may still be empty after a change, and then there is no picture to watch.
        if (const Mesh& quad = animal.GetObject()->GetComponentInChildren<ModelImage>()->GetMesh(1);
            !quad.Parts.empty()) {
            made.push_back(quad.Parts[0].Picture);
        }
        // By change 2 each of the three outfits has been shown once. The pieces kept at that point
        // may stay, but the 997 changes after it must not add to them.
        if (change == 2) keptPieces = MeshPiece::CountKept();
    }
    animal.GetObject()->Destroy();
    // The check comes two pictures after the animal is destroyed, and by then nothing may hold on
    // to what it used.
    screen.TakePicture();
    screen.TakePicture();
    EXPECT_EQ(std::ranges::count_if(made, [](const auto& one) { return !one.expired(); }), 0);
    EXPECT_EQ(MeshPiece::CountKept(), keptPieces);
    EXPECT_EQ(GetRootObjects().size(), 1);
}

}  // namespace Vantrell::Game
