/*
 * Checks how text recipes become models, from reading the lines to making triangles and keeping
 * them. Faulty recipes have to yield no asset and one log line that names the file, the line and
 * the mistake. A sound one has to stay unmeshed until its triangles are asked for, and those are
 * measured against the solids they come from. The last test floods the store of mesh pieces to see
 * what it keeps.
 */
#include "platform/models/recipe.h"

#include <gmock/gmock.h>

#include "support/log_capture.h"
#include "support/screens/test_stage.h"

namespace Vantrell {

namespace {

constexpr const char* recipeStart = "colors red=FF0000 blue=0000FF\nbone Root; bone Arm* Root 20 0 0 size=2\n";

}  // namespace

TEST(ModelRecipe, TellsAMistakeByItsLine) {
    const std::pair<const char*, const char*> cases[] = {
        {"sphere 1", "\"sphere\" is unknown"},
        {"ball Root 0 0 0 1", "ball needs a shell before it"},
        {"shell a green", "there is no colour green"},
        {"shell a red; ball Leg 0 0 0 1", "there is no bone Leg"},
        {"shell a red; ball Root 0 0 0", "ball needs more numbers"},
        {"shell a red; ball Root 0 0 0 1 blnd=2", "ball doesn't know \"blnd=\""},
        {"shell a red; ball Root 0 0 0 0", "sizes must be above 0"},
        {"shell a red; ball Root 0 0 0 1e30", "this is too large"},
        {"colors red=F0", "\"F0\" is no colour"},
        {"use Toy", "in a circle"},
        {"use Nothing", "there is no nothing.txt"},
    };
    for (const auto& [line, mistake] : cases) {
        TestStage stage;
        const LogCapture log;
        stage.Files["toy.txt"] = recipeStart + std::string(line);
        EXPECT_FALSE(FindAsset<ModelRecipe>("Toy"));
        EXPECT_THAT(log.Lines(),
                    testing::ElementsAre(AllOf(testing::HasSubstr("toy.txt: line 3"), testing::HasSubstr(mistake))));
    }
}

TEST(ModelRecipe, IsMeshedOnlyWhenAskedAndThenFollowsItsSolids) {
    TestStage stage;
    stage.Files["toy.txt"] =
        recipeStart + std::string("shell a red mirror; ball Arm* 0 0 0 5; paint blue; box 0 10 0 20 10 20 0");
    const auto mesh = SkinnedMesh::Of(FindAsset<ModelRecipe>("Toy")->GetBlueprint(), {});
    EXPECT_FALSE(mesh->IsMade(MeshDetail::Fine));
    // The star makes a right and a left bone, in this order, so index 1 is the left one.
    EXPECT_THAT(mesh->BoneNames, testing::ElementsAre("ArmR", "ArmL"));

    const auto& [vertices, indices] = mesh->Pieces.at(0).Triangles->Get(MeshDetail::Fine);
    float area = 0;
    for (size_t i = 0; i < indices.size(); i += 3) {
        const SkinnedVertex &a = vertices[indices[i]], &b = vertices[indices[i + 1]], &c = vertices[indices[i + 2]];
        const bool isLeft = a.Position.X < 0;
        // The horizontal texture coordinate picks a colour of the palette: red lies in the first
        // column, blue in the next.
        const bool isBlue = a.Uv.X * Palette::Size > 1;
        ASSERT_EQ(a.Bones[0], isLeft);
        // The bone's size of 2 doubles the ball's radius of 5.
        ASSERT_NEAR((a.Position * (1 / RecipeUnit) - Vector3(isLeft ? -20 : 20, 0, 0)).Length(), 10, 0.1f);
        // The painted box begins at height 0, so the colour border must run along triangle edges
        // and not through a triangle.
        ASSERT_EQ(isBlue, a.Position.Y + b.Position.Y + c.Position.Y > 0);
        // The cross product points against the normal for a triangle wound the right way, hence
        // the minus. One wound the wrong way would make the sum smaller.
        area -= Vector3::Dot(Vector3::Cross(b.Position - a.Position, c.Position - a.Position), a.Normal) / 2;
    }
    const float radius = 10 * RecipeUnit, ofTwoBalls = 8 * std::numbers::pi_v<float> * radius * radius;
    // Flat triangles between points of a ball cover slightly less than the ball, hence the
    // tolerance.
    EXPECT_NEAR(area / ofTwoBalls, 1, 0.04f);
}

TEST(MeshPiece, IsKeptUntilManyNewerOnesWereWanted) {
    const auto get = [](int radius) {
        Shell shell;
        shell.Body.Solids.emplace_back().Radius = float(radius);
        return MeshPiece::Of(shell);
    };
    const auto used = get(1);
    const std::weak_ptr unused = get(2);
    // Nobody here owns this piece, so it lives on in the store alone. The 997 newer ones then push
    // it out, while the one still held is found again.
    EXPECT_EQ(get(2), unused.lock());
    for (int radius = 3; radius < 1000; ++radius) get(radius);
    EXPECT_TRUE(unused.expired());
    EXPECT_EQ(get(1), used);
}

}  // namespace Vantrell
