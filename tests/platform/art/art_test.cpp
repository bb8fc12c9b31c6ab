/*
 * Checks the drawing code from path text to texels and triangles. Paths are read into outlines,
 * drawings in JSON are painted into pictures, and chosen pixels are compared with values worked
 * out by hand. The sprite tests put files into a TestStage and look them up by name, so that
 * loading and its error messages are covered too. The atlas tests ask for regions by key and watch
 * which surface each lands on; a region that is held keeps its surface in use, which is why
 * several tests store what they get. The last test adds up the triangles of a mesh.
 */
#include <gmock/gmock.h>
#include <map>
#include <random>
#include <set>

#include "platform/art/mesh_builder.h"
#include "platform/art/sprite.h"
#include "platform/art/texel_atlas.h"
#include "platform/art/vector_art.h"
#include "platform/window/picture.h"
#include "support/log_capture.h"
#include "support/screens/test_stage.h"

namespace Vantrell {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

TEST(Outline, ReadsEveryCommandOfAPath) {
    // Each path stands beside the least corner and the size of its bounds. In "m1,2 10,0 0-.5e1"
    // the pairs after the first are relative lines, and a minus sign starts a new number: (1,2),
    // (11,2), (11,-3), hence a corner of (1,-3) and a size of (10,5). After "z" the pen is back at
    // the start of its part, so "m5 5" in the last path begins at (5,5) and the bounds end at
    // (6,6).
    const std::pair<const char*, Rect> cases[] = {
        {"M1 2 L11 2 11 7z", {{1, 2}, {10, 5}}},     {"m1,2 10,0 0-.5e1", {{1, -3}, {10, 5}}},
        {"M0 0H4V3h2v-9", {{0, -6}, {6, 9}}},        {"M0 0C0 4 4 4 4 0s4-4 4 0", {{0, -3}, {8, 6}}},
        {"M0 0Q2 4 4 0t4 0", {{0, -2}, {8, 4}}},     {"M0 0a5 5 0 0 1 10 0", {{0, -5}, {10, 5}}},
        {"M0 0a1 1 0 0 0 10 0", {{0, 0}, {10, 5}}},  // radii that are too small grow
        {"M0 0A5 5 0 1 1 5 5", {{0, -5}, {10, 10}}}, {"M0 0h2v2z m5 5h1v1", {{0, 0}, {6, 6}}},
    };
    for (const auto& [path, expected] : cases) {
        const Rect bounds = Outline::FromPath(path).GetBounds();
        // The two errors are added and may reach 0.03 together, which leaves room for curves and
        // arcs that are only approximated.
        EXPECT_LT((bounds.Min - expected.Min).Length() + (bounds.Size - expected.Size).Length(), 0.03f) << path;
    }
    // In turn: numbers without a command, a line before any move, half a point, an unknown letter,
    // numbers after a closing "z", which takes none, and a number too large for a float.
    for (const char* wrong : {"5 5", "L1 1", "M1", "M1 1 X", "M0 0z 4 4", "M0 0 L1e99 0"}) {
        EXPECT_THROW(Outline::FromPath(wrong), std::runtime_error) << wrong;
    }
}

TEST(Outline, TakesOverlappingPartsAsOneAndKeepsHoles) {
    // Gives the signed distance at the centre of texel (x, y) in a grid of 20 by 20 stored row by
    // row. It is negative inside the outline and positive outside.
    const auto at = [](const char* path, int x, int y) {
        return Outline::FromPath(path).GetDistancesToArea(20, 20, 8)[y * 20 + x];
    };
    // The boxes overlap between x = 10 and x = 12, and together cover 2 to 18 both ways.
    const char* twoBoxes = "M2 2h10v16H2z M10 2h8v16h-8z";
    // The centre is (10.5, 9.5), and the nearest outer edges, at x = 18 and y = 2, are 7.5 away.
    // If the inner edges at 10 and 12 still counted, the distance would be much shorter.
    EXPECT_NEAR(at(twoBoxes, 10, 9), -7.5f, 0.01f);
    EXPECT_NEAR(at(twoBoxes, 0, 9), 1.5f, 0.01f);
    // The inner square runs the other way round and so cuts a hole from 6 to 14. The centre (9.5,
    // 9.5) lies in it, 3.5 from the edge at 6, and counts as outside.
    EXPECT_NEAR(at("M2 2h16v16H2z M6 6v8h8V6z", 9, 9), 3.5f, 0.01f);
}

TEST(VectorArt, PaintsItsShapesInOrder) {
    // The drawing is 16 units wide and painted 32 texels wide, so a texel's centre in units is its
    // index plus a half, divided by two.
    const Picture picture = VectorArt::Read(R"({"size": [16, 16], "outline": {"width": 1, "color": "#00F"}, "shapes": [
        {"box": [2, 2, 4, 12, 0], "fill": "#F00", "mirror": true},
        {"box": [0, 0, 16, 5, 0], "fill": "#0F0", "mode": "Inside"},
        {"circle": [4, 11, 2], "fill": "#000", "mode": "Erase"}]})",
                                            "art")
                                .Paint(32, 32)
                                .ToPicture();
    using Pixel = Picture::Pixel;
    // Unit (12.25, 8.25) is in the mirrored copy, which spans x from 10 to 14 because the box
    // spans 2 to 6.
    EXPECT_EQ(picture.At(24, 16), (Pixel{255, 0, 0, 255}));
    // Unit (4.25, 3.25) is where the green band crosses the red box, and the later shape wins.
    EXPECT_EQ(picture.At(8, 6), (Pixel{0, 255, 0, 255}));
    // Unit x = 1.25 is 0.75 left of the box and within the outline of width 1. The green band
    // covers this place too but must leave the outline as it is.
    EXPECT_EQ(picture.At(2, 6), (Pixel{0, 0, 255, 255}));
    // Between the box and its mirror image there is nothing to be inside of, so the band adds no
    // colour and no opacity here.
    EXPECT_EQ(picture.At(16, 6)[3], 0);
    EXPECT_EQ(picture.At(8, 22)[3], 0);
}

TEST(VectorArt, SetsAShapeOffByItsEdgeAndLightsItFromAboveLeft) {
    // The smaller box spans 6 to 26 and lies wholly on the larger one. The green laid over both at
    // the end has a middle brightness, so that light and shade can each still change it.
    const std::string json = R"({"size": [32, 32], "outline": {"width": 1, "color": "#00F"}, "shapes": [
        {"box": [0, 0, 32, 32, 0], "fill": "#F00"},
        {"box": [6, 6, 20, 20, 0], "fill": "#F00", "edge": 2, "plump": 5},
        {"box": [0, 0, 32, 32, 0], "fill": "#080", "mode": "Inside"}]})";
    const Picture picture = VectorArt::Read(json, "art").Paint(32, 32).ToPicture();
    // This texel's centre is 1.5 outside the smaller box: too far for the common outline of 1, but
    // within its own edge of 2. The green painted later doesn't cover the edge.
    EXPECT_EQ(picture.At(4, 16), (Picture::Pixel{0, 0, 255, 255}));
    // The relief of the box must show through the green on top: brighter near its upper rim than
    // in the middle, and darker near the lower one.
    EXPECT_GT(picture.At(16, 6)[1], picture.At(16, 16)[1]);
    EXPECT_LT(picture.At(16, 24)[1], picture.At(16, 16)[1]);
}

TEST(VectorArt, PlacesOtherDrawingsButNotItself) {
    TestStage stage;
    // Only the left half of this drawing is filled, so that a flip or a turn can be told from the
    // pixels.
    stage.Files["sprites/half.json"] = R"({"size": [8, 8], "shapes": [{"box": [0, 0, 4, 8, 0], "fill": "#F00"}]})";
    stage.Files["sprites/both.json"] = R"({"size": [32, 32], "outline": {"width": 2, "color": "#00F"}, "shapes": [
        {"use": "Half", "at": [8, 8, -16]}, {"use": "Half", "at": [24, 24, 16], "turn": 90}]})";
    // The first copy covers 0 to 16 and its negative size flips it, which puts the red at x from 8
    // to 16. The second covers 16 to 32 and its quarter turn brings the red to the top, y from 16
    // to 24. The outline of 2 belongs to the outer drawing: texels 1.5 away from the red are blue,
    // and the one at x = 4, which is 3.5 away, stays empty.
    const Picture picture = FindAsset<Sprite>("Both")->Paint(1).ToPicture();
    const Picture::Pixel red{255, 0, 0, 255}, blue{0, 0, 255, 255};
    EXPECT_THAT((std::array{picture.At(12, 8), picture.At(6, 8), picture.At(24, 20), picture.At(24, 25)}),
                ElementsAre(red, blue, red, blue));
    EXPECT_EQ(picture.At(4, 8)[3], 0);

    stage.Files["sprites/a.json"] = R"({"shapes": [{"use": "A"}]})";
    stage.Files["sprites/b.json"] = R"({"shapes": [{"use": "Nothing"}]})";
    // The mistakes come in the order of the file names. The two sound drawings above are looked
    // through as well and add nothing to the list.
    EXPECT_THAT(FindSpriteMistakes(), ElementsAre(HasSubstr("uses itself"), HasSubstr("there is no drawing Nothing")));
}

TEST(Sprite, MistakesAreToldWithFileAndField) {
    TestStage stage;
    // The path has seven characters and its last line lacks a second number, so the mistake is
    // told at character 8, just past the end.
    stage.Files["sprites/a.json"] = R"({"shapes": [{"path": "M1 1 L2", "fill": "#FFF"}]})";
    stage.Files["sprites/b.json"] = R"({"shapes": [{"circle": [1, 1, 1], "fil": "#FFF"}]})";
    stage.Files["sprites/c.json"] =
        R"({"shapes": [{"circle": [1, 1, 1], "fill": {"colors": ["#FFF"], "stops": [0, 1]}}]})";
    stage.Files["sprites/d.json"] = R"({"shapes": [{"ellipse": [1, 1, 1e30, 1], "fill": "#FFF"}]})";
    EXPECT_THAT(FindSpriteMistakes(),
                ElementsAre("sprites/a.json: shapes[0]: a number was expected at character 8 of the path",
                            HasSubstr("b.json: shapes[0].fil"), HasSubstr("a stop for each colour"),
                            HasSubstr("it reaches too far")));
    // Made only now, so that it holds nothing but what the lookup below writes.
    const LogCapture log;
    EXPECT_EQ(FindAsset<Sprite>("A"), nullptr);
    EXPECT_THAT(log.Lines(), ElementsAre(HasSubstr("sprites/a.json")));
}

TEST(SpriteAtlas, AnswersWithNoneForAnUnknownName) {
    TestStage stage;
    // Two texels side by side, the left one clear and the right one opaque. They differ in alpha
    // only.
    stage.Files["sprites/hats/top.png"] = Picture{2, 1, {{9, 9, 9, 0}, {9, 9, 9, 255}}}.ToPng();
    const LogCapture log;
    const SpriteAtlas* hats = FindAsset<SpriteAtlas>("Hats");
    // The atlas must hand out the very object that a lookup by full name finds, not a second copy.
    ASSERT_EQ(hats->GetSprite("Top"), FindAsset<Sprite>("Hats/Top"));
    // 0.9 of the width falls on the right texel.
    EXPECT_EQ(hats->GetSprite("Top")->GetAlphaAt({0.9f, 0.5f}), 1);
    EXPECT_EQ(hats->GetSprite("Bowler"), nullptr);
    EXPECT_EQ(FindAsset<SpriteAtlas>("Shoes"), nullptr);
    // Asking for a missing sprite or atlas is an ordinary question and leaves no line in the log,
    // unlike a drawing that can't be read.
    EXPECT_THAT(log.Lines(), ElementsAre());
}

TEST(TexelAtlas, GivesUpWhatNothingShowsWhenANewPictureComes) {
    TexelAtlas atlas(Surface::Content::Distances);
    int made = 0;
    // The function passed along runs only when the atlas doesn't have the key, so "made" counts
    // how often a picture had to be made.
    const auto get = [&](int key) {
        return atlas.Get(std::to_string(key), [&] {
            return ++made, Texels{600, 600, {}, std::vector<float>(600 * 600)};
        });
    };
    // Held to the end of the test, which keeps the first surface with pictures 0, 1 and 2 in use.
    // Nothing holds the second surface, where 3 goes.
    const SurfaceRegion shown = get(0);
    for (const int key : {1, 2}) EXPECT_EQ(get(key).Surface, shown.Surface);
    EXPECT_NE(get(3).Surface, shown.Surface);
    // All four are still there, even 3, since being unused isn't enough to lose a picture: a new
    // one must ask for room.
    for (const int key : {0, 1, 2, 3}) get(key);
    EXPECT_EQ(made, 4) << "no new picture has come since";
    get(4);
    // Picture 4 was the fifth to be made. It found the first surface full and took the place of
    // the unused second one, so 0 to 2 are still at hand while 3 has to be made again below.
    for (const int key : {0, 1, 2}) get(key);
    EXPECT_EQ(made, 5);
    get(3);
    EXPECT_EQ(made, 6);
}

TEST(TexelAtlas, FillsASurfaceBeforeItBeginsAnother) {
    TexelAtlas atlas(Surface::Content::Distances);
    // Every region is kept, so no surface can be given up and the count of surfaces can only grow.
    std::vector<SurfaceRegion> shown;
    const struct {
        int count, side;
        size_t surfaces;
        const char* places;
    } steps[] = {
        {3, 600, 1, "side by side"},
        {3, 200, 1, "one above the other beside them"},
        {4, 400, 1, "above all of these"},
        {3, 600, 2, "on a new one"},
        {6, 400, 2, "above them, and the last one in what is left of the first surface"},
        {1, 400, 3, "on a new one"},
    };
    std::set<Surface*> surfaces;
    for (const auto& [count, side, expected, places] : steps) {
        for (int i = 0; i < count; ++i) {
            // The key is the number of regions so far, which makes each one new. No function is
            // given to make the texels, as only the places matter here.
            shown.push_back(atlas.GetLater(std::to_string(shown.size()), side, side, {}));
            surfaces.insert(shown.back().Surface.get());
        }
        EXPECT_EQ(surfaces.size(), expected) << places;
    }
}

TEST(TexelAtlas, KeepsPicturesApart) {
    TexelAtlas atlas(Surface::Content::Colors);
    // Not seeded, so each run gets the same sizes and a failure can be repeated.
    std::minstd_rand numbers;
    std::map<Surface*, std::vector<char>> taken;
    std::vector<SurfaceRegion> shown;
    for (int i = 0; i < 300; ++i) {
        // Every ninth picture may be up to 682 wide and every seventh up to 682 high; the others
        // stay within 90. This mixes long, tall and small ones.
        const int width = 1 + numbers() % (i % 9 ? 90 : 682), height = 1 + numbers() % (i % 7 ? 90 : 682);
        // The names refer into the vector and hold only until the next round adds to it. Keeping
        // the regions also keeps the surfaces, whose addresses are the keys of "taken".
        const auto& [surface, uv] = shown.emplace_back(atlas.GetLater(std::to_string(i), width, height, {}));
        auto& texels = taken[surface.get()];
        texels.resize(size_t(surface->Width) * surface->Height);
        const Vector2 corner = uv.Min * Vector2(float(surface->Width), float(surface->Height));
        // Each has a rim that is one texel wide.
        for (int y = int(corner.Y) - 1; y <= int(corner.Y) + height; ++y) {
            for (int x = int(corner.X) - 1; x <= int(corner.X) + width; ++x) {
                ASSERT_TRUE(x >= 0 && y >= 0 && x < surface->Width && y < surface->Height) << i;
                // The exchange marks the texel and tells whether an earlier picture or its rim had
                // it already.
                ASSERT_FALSE(std::exchange(texels[size_t(y) * surface->Width + x], 1)) << i;
            }
        }
    }
}

TEST(TexelAtlas, MakesLargePicturesInBandsWithoutSeams) {
    const TestStage stage;
    const VectorArt leaf = VectorArt::Read(R"({"size": [20, 20], "outline": {"width": 1, "color": "#00F"},
        "shapes": [{"circle": [10, 10, 8], "fill": ["#0F0", "#F00"], "plump": 3}]})",
                                           "leaf");
    // The leaf is looked up through the function given here and enlarged from 20 units to 50, so
    // that bands must also come out right for a drawing inside a drawing.
    const VectorArt tree = VectorArt::Read(R"({"size": [60, 60], "shapes": [{"use": "leaf", "at": [30, 30, 50]}]})",
                                           "tree", [&](auto&) { return std::make_shared<VectorArt>(leaf); });
    for (const int side : {600, 800}) {  // beside others, and on a surface of its own
        // Paints only the rows asked for. GetLater keeps this function, and MakeWaitingTexels
        // calls it for one band after another.
        const auto make = [&](int first, int count) { return tree.PaintRows(side, side, first, count); };
        const auto [surface, uv] = GetColorAtlas().GetLater(std::to_string(side), side, side, make);
        MakeWaitingTexels();
        EXPECT_GT(surface->Waiting.size(), 3u);
        std::vector<Rgba> texels(size_t(surface->Width) * surface->Height);
        // Puts the waiting patches together in memory as they would lie on the surface, without a
        // graphics device.
        for (const auto& [left, bottom, patch] : surface->Waiting) {
            for (int i = 0; i < patch.Width * patch.Height; ++i)
                texels[(bottom + i / patch.Width) * surface->Width + left + i % patch.Width] = patch.Colors[i];
        }
        const Vector2 corner = uv.Min * Vector2(float(surface->Width), float(surface->Height));
        const Texels whole = tree.Paint(side, side);
        // Beside others a picture has a rim of one texel that repeats its nearest edge texel,
        // hence the clamped indices below. Alone on a surface it has none.
        const int rim = side == 600 ? 1 : 0;
        int different = 0;
        for (int y = -rim; y < side + rim; ++y) {
            for (int x = -rim; x < side + rim; ++x) {
                const Rgba expected = whole.Colors[std::clamp(y, 0, side - 1) * side + std::clamp(x, 0, side - 1)];
                const Rgba found = texels[(int(corner.Y) + y) * surface->Width + int(corner.X) + x];
                // A channel may be off by one through rounding; anything more counts as a seam.
                for (int i = 0; i < 4; ++i) different += std::abs(found[i] - expected[i]) > 1;
            }
        }
        EXPECT_EQ(different, 0) << side;
    }
}

TEST(MeshBuilder, CoversTheFilledShareWhateverTheGradient) {
    Gradient radial(Color::White, Color::Black);
    radial.IsRadial = true;
    for (const auto& [method, name] : DeclaredNames(FillMethod())) {
        for (const float amount : {0.0f, 0.125f, 0.5f, 0.75f, 1.0f}) {
            // One colour, a straight gradient and a radial one, as a gradient may need the quad
            // cut into more triangles, and the filled area must stay the same.
            for (const Gradient& paint : {Gradient(Color::White), Gradient(Color::White, Color::Black), radial}) {
                Mesh mesh;
                MeshBuilder builder(mesh, {{3, 4}, {10, 10}}, 1000);
                builder.Method = method;
                builder.FillAmount = amount;
                builder.AddQuad(builder.Area, {}, {}, paint);
                float area = 0;
                for (size_t i = 0; i < mesh.Indices.size(); i += 3) {
                    const auto corner = [&](size_t k) { return mesh.Vertices[mesh.Indices[i + k]].Position; };
                    // Half the cross product is the signed area. A triangle that is turned round
                    // would be subtracted and an overlap counted twice, so the sum shows both. The
                    // full quad has an area of 100; at 0.125 the sum must be 12.5.
                    area += Vector3::Cross(corner(1) - corner(0), corner(2) - corner(0)).Z / 2;
                }
                EXPECT_NEAR(area, 100 * amount, 0.1f) << name << ' ' << amount;
            }
        }
    }
}

}  // namespace

}  // namespace Vantrell
