/*
 * Checks what the drawing code puts on the screen, by comparing whole pictures with stored ones,
 * or single pixels with colours worked out from the scene's measures. Helpers fill a scene with
 * cameras, coloured squares and canvas looks, and TakePicture then gives the frame to look at.
 * Several tests change a scene that was already painted and compare the result with a painting
 * from scratch, so their steps build on each other and their order matters. The last test does
 * without a window and checks the camera's arithmetic and events.
 */
#include <gmock/gmock.h>

#include "platform/canvas/canvas_group.h"
#include "platform/canvas/clip.h"
#include "platform/canvas/shape.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/render_target.h"
#include "platform/renderers/mesh_renderer.h"
#include "platform/renderers/sprite_mask.h"
#include "platform/text/text.h"
#include "support/log_capture.h"
#include "support/screens/known_pictures.h"
#include "support/screens/test_screen.h"

namespace Vantrell {

namespace {

using Pixel = Picture::Pixel;
// Each channel is 0 or 1, so no rounding gets in the way when pixels are compared exactly.
constexpr Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1};

// The scene of a picture lies beside it.
void OpenPictured(TestStage& stage, const std::string& name) {
    stage.Files["sprites/flag.json"] = R"({"size": [32, 32], "slices": [12, 12, 12, 12], "outline": {"width": 2},
        "shapes": [{"box": [3, 3, 26, 26, 7], "fill": ["#FE6", "#F80"]}, {"path": "M9 8h9l-9 9z", "fill": "#C03"}]})";
    stage.Files["assets/text/styles.json"] =
        R"({"asset": "TextStyles", "_styles": {"Gold": {"gradient": ["#FFA", "#F90"]}}})";
    std::ifstream file("tests/platform/pictures/" + name + ".json");
    stage.Files["scenes/" + name + ".json"].assign(std::istreambuf_iterator<char>(file), {});
    stage.Open(name);
}

// The camera looks along z from -10, so a square at z = 1 is 11 away and one at z = 2 is 12 away.
// By default it shows 10 units from top to bottom, which the pixel positions in the tests below
// rest on.
Camera* AddCamera() {
    Camera* camera = SceneObject::Create("Camera")->AddComponent<Camera>();
    camera->GetTransform().SetPosition({0, 0, -10});
    return camera;
}

// The square reaches from -2 to 2 both ways around its position. Its colour lies in the mesh's
// corners, not in the material, so a material's colour is multiplied with it.
MeshRenderer* AddSquare(Color color, float z) {
    auto mesh = std::make_shared<Mesh>();
    MeshBuilder(*mesh, {}, 1).AddQuad({{-2, -2}, {4, 4}}, {}, {}, color);
    auto* renderer = SceneObject::Create("Square")->AddComponent<MeshRenderer>();
    renderer->SetMesh(mesh);
    renderer->GetTransform().SetPosition({0, 0, z});
    return renderer;
}

TEST(Drawing, LooksLikeTheKnownPictures) {
    for (const std::string name : {"canvas", "letters", "world"}) {
        // Created before the screen, so that messages from setting it up count too. A picture that
        // looks right still fails if anything was logged.
        const LogCapture log;
        TestScreen screen(256, 128);
        OpenPictured(screen.Stage, name);
        ExpectLooksLike(screen.TakePicture(), "tests/platform/pictures/" + name + ".png");
        EXPECT_THAT(log.Lines(), testing::ElementsAre());
    }
}

TEST(Drawing, AMendedPictureIsTheSameAsANewOne) {
    TestScreen screen(256, 128);
    TestStage& stage = screen.Stage;
    OpenPictured(stage, "canvas");
    // Each change starts from what the one before has left, and each must alter the picture
    // visibly. That is why the fill goes to 0.1 and then to 0.9, and why the alpha goes to 0
    // before it comes back.
    const std::function<void()> changes[] = {
        [&] {
            stage.Find("Button")->GetTransform().SetAnchoredPosition({-70, 20});
        },
        [&] {
            stage.Find("Button")->GetTransform().SetSize({40, 60});
        },
        [&] { stage.Find("Button")->GetComponent<Shape>()->SetColor(green); },
        [&] { stage.Find("Timer")->GetComponent<Shape>()->SetFillAmount(0.1f); },
        [&] { stage.Find("Timer")->GetComponent<Shape>()->SetFillAmount(0.9f); },
        [&] { stage.Find("Faded")->GetComponent<CanvasGroup>()->SetAlpha(0); },
        [&] { stage.Find("Faded")->GetComponent<CanvasGroup>()->SetAlpha(0.8f); },
        [&] { stage.Find("Label")->GetComponent<Text>()->SetText("1"); },
        [&] { stage.Find("Label")->GetComponent<Text>()->SetText("1234"); },
        [&] {
            stage.Find("Sliced")->GetTransform().SetLocalScale({3, 3, 1});
        },
    };
    Picture before = screen.TakePicture();
    for (const auto& change : changes) {
        SCOPED_TRACE(&change - changes);
        change();
        const Picture mended = screen.TakePicture();
        EXPECT_FALSE(mended.Pixels == before.Pixels);
        stage.Find("Canvas")->SetActive(false);
        stage.Find("Canvas")->SetActive(true);
        stage.World.Get<Drawing>().PaintAnew();
        // The newly painted picture is both the measure for this change and the starting point for
        // the next.
        before = screen.TakePicture();
        EXPECT_TRUE(mended.Pixels == before.Pixels);
    }
}

template <class Look>
Look* AddLook(SceneObject* parent, Vector2 position, Vector2 size) {
    SceneObject* object = SceneObject::Create("Look", parent);
    object->GetTransform().SetLayout({.AnchoredPosition = position, .SizeDelta = size});
    return object->AddComponent<Look>();
}

TEST(Drawing, AStillFramePaintsNothingAndAChangedOneIsNeverStale) {
    TestScreen screen(256, 128);
    screen.Stage.World.Screen.HasPicture = true;
    Drawing& drawing = screen.Stage.World.Get<Drawing>();
    Camera* camera = AddCamera();
    MeshRenderer *near = AddSquare(red, 1), *far = AddSquare(green, 2);

    // A second camera films a square of its own in every frame, and the canvas shows that.
    RenderTarget film(16, 16);
    Camera* filming = AddCamera();
    MeshRenderer* filmed = AddSquare(blue, 0);
    filming->Target = &film;
    // The main camera sees x from -10 to 10, as its picture is twice as wide as high, and this one
    // sees 95 to 105. So neither films the other's squares.
    filming->GetTransform().SetPosition({100, 0, -10});
    filmed->GetTransform().SetPosition({100, 0, 0});

    SceneObject* canvas = SceneObject::Create("Canvas");
    canvas->AddComponent<Canvas>()->SetScaling(CanvasScaling::Pixels, {});
    AddLook<TextureImage>(canvas, {100, 0}, {32, 32})->SetTexture(&film);
    // Both shapes lie inside the clip, and the lower one is larger than it, 60 against 40, so the
    // clip's edge shows.
    Clip* clip = AddLook<Clip>(canvas, {-96, 0}, {40, 40});
    Shape *lower = AddLook<Shape>(clip->GetObject(), {}, {60, 60}),
          *upper = AddLook<Shape>(clip->GetObject(), {}, {9, 9});
    lower->SetFill(green);
    upper->SetFill(red);
    Texture texture(Texels{1, 1, {ToRgba(red)}}), other(Texels{1, 1, {ToRgba(green)}});
    auto* image = AddLook<TextureImage>(canvas, {-48, 48}, {8, 8});
    image->SetTexture(&texture);
    Text *label = AddLook<Text>(canvas, {70, -48}, {40, 24}), *farLabel = AddLook<Text>(canvas, {-100, 50}, {40, 24});
    for (Text* text : {label, farLabel}) {
        text->SetText("a");
        text->SetColor(blue);
    }
    // Starts 500 above the middle, far outside the 128 lines of the screen. A later case brings it
    // down by 500 to cover everything.
    Shape* curtain = AddLook<Shape>(canvas, {0, 500}, {256, 128});
    curtain->SetFill(blue);

    const auto move = [](Component* what, Vector3 by) {
        what->GetTransform().SetPosition(what->GetTransform().GetPosition() + by);
    };
    // The limits below are shares of these 32768 pixels. Once MostLines is 64, a whole picture has
    // 128 by 64 pixels, which is 8192 or a quarter of all, so from then on that limit allows
    // painting everything.
    constexpr int all = 256 * 128;
    // clang-format off
    const struct {
        const char* what;
        int mostPixels;
        std::function<void()> change;
    } cases[] = {
        {"a place", all / 4, [&] { move(near, {1, 0}); }},
        {"the order", all / 4, [&] { far->SortingOrder = 1; }},
        {"a material", all / 4, [&] { far->GetOwnMaterial().SetFloat("_FlashAmount", 0.5f); }},
        {"its value", all / 4, [&] { far->GetMaterial()->SetFloat("_FlashAmount", 0.7f); }},
        {"an override", all / 4, [&] { far->Overrides.Colors["_FlashColor"] = blue; }},
        {"gone", all / 4, [&] { far->SetEnabled(false); }},
        {"the camera", all / 4, [&] { move(camera, {1, 0}); }},
        {"its background", all, [&] { camera->Background = Color::White; }},
        {"a target", all / 8, [&] { move(filmed, {2, 0}); }},
        {"a texture", all / 6, [&] { image->SetTexture(&other); }},
        {"a letter that is new to all", all / 8, [&] { label->SetText("b"); }},
        {"siblings", all / 8, [&] { upper->GetObject()->MoveToFront(); }},
        {"a clip", all / 8, [&] { clip->Softness = 8; }},
        {"fewer lines", all / 4, [&] { drawing.MostLines = 64; }},
        {"a curtain", all / 4, [&] { move(curtain, {0, -500}); }},
        {"behind it", 0, [&] { move(near, {1, 0}); }},
        {"it fades", all / 4, [&] { curtain->SetAlpha(0.5f); }},
    };
    // clang-format on
    Picture before = screen.TakePicture();
    for (const auto& [what, mostPixels, change] : cases) {
        SCOPED_TRACE(what);
        // Nothing has changed since the last picture, so the same one must come back without a
        // single pixel being painted.
        EXPECT_TRUE(screen.TakePicture().Pixels == before.Pixels);
        EXPECT_EQ(drawing.GetPaintedPixels(), 0);
        change();
        const Picture patched = screen.TakePicture();
        EXPECT_LE(drawing.GetPaintedPixels(), mostPixels);
        // A change must show, except where the limit is 0: what moves behind the closed curtain
        // must neither be painted nor alter the picture.
        EXPECT_EQ(patched.Pixels == before.Pixels, mostPixels == 0);
        // The patched frame must match one painted from scratch, or something old was left
        // standing in it.
        drawing.PaintAnew();
        before = screen.TakePicture();
        EXPECT_TRUE(patched.Pixels == before.Pixels);
    }
}

TEST(Drawing, ATargetMayChangeAfterItWasShown) {
    TestScreen screen(16, 16);
    screen.Stage.World.Screen.HasPicture = true;
    RenderTarget target(4, 4);
    Material solid("Unlit/Texture");  // which hides what lies behind, but not a pass over the screen
    AddSquare(blue, 0)->SetMaterial(&solid);
    // The target is red when it is passed over the screen and green right afterwards. The picture
    // must still be red, so the pass may not be put off until after the second clearing. The
    // second round begins with a target that was left green.
    AddCamera()->AfterDraw.Add([&] {
        target.Clear(red);
        DrawPass(target, nullptr, Material("UI/Default"));
        target.Clear(green);
    });
    for (int i = 0; i < 2; ++i) EXPECT_EQ(screen.TakePicture().At(8, 8), ToRgba(red));
}

// Only three of these sprites fit on a page of the atlas. So the second frame's take the place of the first one's, and
// the last frame's fourth must not take that of the three that are about to be drawn.
TEST(Drawing, ASpriteIsNeverMistakenForOneThatItReplaces) {
    TestScreen screen(8, 2);
    // The frames use the first three, the next three and the last four. At each place the colour
    // differs from the previous frame's, such as red, green, blue at the first, so a sprite left
    // over from before would show.
    constexpr Color colors[] = {red, green, blue, green, blue, red, blue, red, green, Color::White};
    std::vector<const Sprite*> sprites;
    for (const Color color : colors) {
        const std::string name = std::to_string(sprites.size());
        screen.Stage.Files["sprites/" + name + ".png"] = Picture{600, 600, {600 * 600, ToRgba(color)}}.ToPng();
        sprites.push_back(FindAsset<Sprite>(name));
    }
    size_t first = 0, count = 0;
    AddCamera()->AfterDraw.Add([&] {
        // Maps the 8 by 2 pixels to the range from -1 to 1: x = 8 gives 8 * 0.25 - 1 = 1, and y =
        // 2 gives 2 * 1 - 1 = 1.
        const View whole{nullptr, 8, 2, Matrix::FromPlace({-1, -1}, {}, {0.25f, 1, 0}), true};
        for (size_t i = 0; i < count; ++i) {
            // Each sprite has a painting of its own, and sprite i fills the columns 2i and 2i + 1.
            // That is why the check below reads column 2i.
            screen.Stage.World.Get<Drawing>().Paint(whole, [&](Painter& painter) {
                Mesh mesh;
                MeshBuilder(mesh, {{2 * float(i), 0}, {2, 2}}, 1)
                    .AddSprite(*sprites[first + i], SpriteFit::Stretch, 1, Color::White);
                painter.Add(mesh, {}, {});
            });
        }
    });
    for (const size_t next : {3, 3, 4}) {
        // The handler reads count and first while the picture is taken, so count is set before it
        // and first moves on only after the checks.
        count = next;
        const Picture picture = screen.TakePicture();
        for (size_t i = 0; i < count; ++i) EXPECT_EQ(picture.At(2 * int(i), 0), ToRgba(colors[first + i])) << first + i;
        first += count;
    }
}

TEST(Drawing, MasksLetThroughWhatIsInsideOrOutside) {
    TestScreen screen(40, 40);
    AddCamera();
    auto* mask = SceneObject::Create("Mask")->AddComponent<SpriteMask>();
    mask->Sprite = FindAsset<Sprite>("Particles/Dot");
    // At 4 pixels for each unit, the mask and both squares span the columns 12 to 27. The middle
    // lies inside the dot and shows red, while the corner at 12, 12 lies outside it and shows
    // green.
    mask->Size = {4, 4};
    AddSquare(red, 0)->Masking = Masking::Inside;
    AddSquare(green, -1)->Masking = Masking::Outside;
    const Picture picture = screen.TakePicture();
    EXPECT_EQ(picture.At(20, 20), ToRgba(red));
    EXPECT_EQ(picture.At(12, 12), ToRgba(green));
    // Without a mask nothing is inside, so the red square vanishes and the green one shows
    // everywhere.
    mask->SetEnabled(false);
    EXPECT_EQ(screen.TakePicture().At(20, 20), ToRgba(green));
}

TEST(Drawing, SortsByLayerOrderQueueAndDistance) {
    TestScreen screen(16, 16);
    Camera* camera = AddCamera();
    MeshRenderer *near = AddSquare(red, 1), *far = AddSquare(green, 2);
    const auto expectOnTop = [&](Color color) { EXPECT_EQ(screen.TakePicture().At(8, 8), ToRgba(color)); };
    // Each step lets the other square win by a stronger rule: the nearer one first, then the
    // higher queue, then the sorting order over the queue, and at last the sorting layer over the
    // order.
    expectOnTop(red);
    far->GetOwnMaterial().SetQueue(3001);
    expectOnTop(green);
    near->SortingOrder = 1;
    expectOnTop(red);
    far->SortingLayer = 1;
    expectOnTop(green);

    Material solid("Unlit/Texture");
    solid.SetColor("_Color", Color::Black);
    near->SetMaterial(&solid);
    // The far square still has the higher layer, but this material hides what lies behind it, so
    // the nearer square wins again.
    expectOnTop(Color::Black);
    // The override replaces the material's black. White times the red of the mesh's corners gives
    // red.
    near->Overrides.Colors["_Color"] = Color::White;
    expectOnTop(red);
    // Asking for its own material gives the square a copy, so the shared one must stay black.
    near->GetOwnMaterial().SetColor("_Color", blue);
    EXPECT_EQ(solid.GetColor("_Color"), Color::Black);

    near->GetObject()->Layer = 3;
    // The mask has one bit for each layer: 1 shows only layer 0, and 1 << 3 only layer 3, where
    // the near square now is.
    camera->LayerMask = 1;
    expectOnTop(green);
    Camera* second = AddCamera();
    second->LayerMask = 1 << 3;
    // Clears only the depth, so the first camera's picture stays and the near square is drawn over
    // it. With a Depth of -1 this camera draws first, and the other one then paints over its work.
    second->Clears = ClearMode::Depth;
    expectOnTop(red);
    second->Depth = -1;
    expectOnTop(green);
}

TEST(RenderTarget, IsDrawnOnDemandAndPassedOver) {
    TestScreen screen(8, 8);
    screen.Stage.World.Screen.HasPicture = true;
    RenderTarget source(40, 20, {.samples = 4}), result(40, 20);
    Camera* camera = AddCamera();
    // Keeps the camera out of the normal frames, so that the target is filled only by the call of
    // Draw.
    camera->SetEnabled(false);
    camera->Background = Color::Clear;
    camera->Target = &source;
    // The 20 rows show 10 units, so 2 pixels make one unit and the square is 8 pixels wide.
    AddSquare(red, 0)->GetTransform().SetPosition({0, 1, 0});  // covers the columns 16 to 23 of the rows 4 to 11
    camera->Draw();
    EXPECT_EQ(source.ReadPicture().At(16, 4), ToRgba(red));
    EXPECT_EQ(source.ReadPicture().At(16, 12), Pixel());

    const auto pass = [&](const char* shader, const char* property) {
        Material material(shader);
        material.SetColor(property, blue);
        DrawPass(source, &result, material);
        return result.ReadPicture();
    };
    // The square begins at column 16. Columns 14 and 15 belong to the outline, and column 13 is
    // empty again, so the outline is 2 pixels wide.
    const Picture outlined = pass("Passes/Outline", "_OutlineColor");
    EXPECT_EQ(outlined.At(20, 8), ToRgba(red));
    EXPECT_EQ(outlined.At(14, 8), ToRgba(blue));
    EXPECT_EQ(outlined.At(13, 8), Pixel());
    EXPECT_EQ(pass("Passes/Silhouette", "_Color").At(20, 8), ToRgba(blue));
    const Picture glowing = pass("Passes/Glow", "_GlowColor");
    // The glow loses alpha with distance but keeps its full blue, and 14 columns away nothing is
    // left of it.
    EXPECT_GT(glowing.At(15, 8)[3], glowing.At(12, 8)[3]);
    EXPECT_EQ(glowing.At(12, 8)[2], 255);
    EXPECT_EQ(glowing.At(2, 8), Pixel());
}

TEST(Shader, AllCompileAndABrokenOneIsToldOnce) {
    TestScreen screen(8, 8);
    screen.Stage.World.Screen.HasPicture = true;
    const LogCapture log;
    RenderTarget source(4, 4), target(4, 4);
    for (const std::string& folder : screen.Stage.Files.ListFolders("shaders")) {
        for (const std::string& path : screen.Stage.Files.List(folder)) {
            // Cuts off "shaders/", which has 8 letters, and the ending: "shaders/broken.glsl" has
            // its last dot at 14, and 14 - 8 leaves the 6 letters of "broken".
            Material material(path.substr(8, path.rfind('.') - 8));
            material.SetKeyword("VANTRELL_NORMALIZE_NORMALS", true);
            ASSERT_TRUE(material.GetShader()) << path;
            DrawPass(source, &target, material);
        }
    }
    EXPECT_EQ(Material("Vantrell/Radial Sprite").GetFloat("_Fill"), 1);
    screen.Stage.Files["shaders/broken.glsl"] = "nonsense";
    // Each round makes a new material, yet only one message may appear. As the log must hold
    // nothing else, this also shows that the shaders above compiled without complaint.
    for (int i = 0; i < 2; ++i) DrawPass(source, &target, Material("Broken"));
    target.ReadPicture();
    EXPECT_THAT(log.Lines(), testing::ElementsAre(testing::HasSubstr("The shader Broken can't be compiled")));
}

TEST(Camera, WorksWithoutAWindow) {
    TestStage stage;
    Camera* camera = AddCamera();
    camera->GetObject()->Tag = "MainCamera";
    ASSERT_EQ(Camera::GetMain(), camera);
    // The stage has 960 by 540 pixels for 10 units of height, so 5 units up is the top edge at
    // 540. The third number is the distance from the camera, 2 + 10 = 12.
    EXPECT_LT((camera->WorldToScreen({0, 5, 2}) - Vector3(480, 540, 12)).Length(), 0.001f);

    camera->IsOrthographic = false;
    camera->GetTransform().SetRotation(Quaternion::FromEuler({20, -15, 5}));
    // The pixel keeps its depth, without which ScreenToWorld could not find the way back to the
    // one point on the ray.
    const Vector3 point{1, -2, 3}, pixel = camera->WorldToScreen(point);
    EXPECT_LT((camera->ScreenToWorld(pixel) - point).Length(), 0.001f);
    const Ray ray = camera->ScreenToRay(pixel.XY());
    EXPECT_LT((ray.At((point - ray.Origin).Length()) - point).Length(), 0.001f);
    // Clip space runs from -1 to 1, so adding 1 and multiplying by half the screen's size gives
    // pixels.
    const Vector2 drawn = (camera->GetView().ToClipSpace.Project(point).XY() + Vector2(1, 1)) * Vector2(480, 270);
    EXPECT_LT((drawn - pixel.XY()).Length(), 0.01f);

    std::string events;
    camera->BeforeDraw.Add([&] { events += '<'; });
    camera->AfterDraw.Add([&] { events += '>'; });
    stage.RunFrames(2);
    EXPECT_EQ(events, "<><>");
    EXPECT_EQ(RenderTarget(3, 2).ReadPicture().Pixels.size(), 6u);
}

}  // namespace

}  // namespace Vantrell
