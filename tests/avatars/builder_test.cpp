/*
 * Builds animals from outfits and checks which parts show, how meshes are merged, what stays
 * loaded and how bones move. Each test has its own TestGame, and those that need special clothes
 * or animals put the files into it before they build. Components do their work as frames pass, so
 * tests of loading and motion run some frames before they look. Describe turns a whole rig into
 * text, which lets an updated rig be compared with a fresh one.
 */
#include <gmock/gmock.h>

#include "avatars/animal_sheet.h"
#include "avatars/builder/rig_merge.h"
#include "avatars/catalogue/animal_mapper.h"
#include "avatars/motion/spring_bone.h"
#include "avatars/render/glow_pass.h"
#include "model/account/device_settings.h"
#include "model/storage.h"
#include "support/log_capture.h"

namespace Vantrell::Game {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

AnimalMesh& BuildAnimal(const Qelm::AnimalState& state) {
    return *AnimalBuilder(state).Build()->GetComponent<AnimalMesh>();
}

// All that decides how a rig looks.
std::string Describe(const SceneObject& node) {
    std::string text = Format("{0} {1} {2}", node.Name, node.IsActiveSelf(), node.GetTransform().GetLocalPosition().Y);
    for (const auto* renderer : node.GetComponents<SkinnedMeshRenderer>()) {
        // A renderer left without a mesh draws nothing, so it counts the same as none.
        if (!renderer->GetMesh()) continue;
        text += Format(" {0} materials", renderer->GetMaterials().size());
        for (const auto& piece : renderer->GetMesh()->Pieces) {
            // The address of the triangles stands for the geometry: two rigs match only if they
            // share the same array. The text is therefore only good for comparisons within one
            // run.
            text += Format(" {0}@{1}", reinterpret_cast<uintptr_t>(piece.Triangles.get()), piece.Slot);
        }
    }
    text += Format(" {0} glows\n", node.GetComponents<GlowPass>().size());
    // Sorting the children by their descriptions makes their order irrelevant, and a multiset
    // still counts those that look the same.
    std::multiset<std::string> children;
    for (const SceneObject* child : node.GetChildren()) children.insert(Describe(*child));
    for (const std::string& child : children) text += child;
    return text;
}

// A cape with two bones of its own, of which only the upper one has a spring. Its glowing cloth
// and HideTail give the tests something to find on the chest and something to hide.
void AddCape(TestGame& game) {
    game.Files["animals/cape.txt"] = R"(wearer Animals/Mannequin
        colors cloth=FF0000; glow cloth
        bone Cape RigBack 0 5 0 spring=30; bone CapeTip Cape 0 -20 -5
        shell cape cloth; limb Cape 4 CapeTip 8)";
    game.Files["assets/objects/accessories/body/5900.json"] =
        R"({"asset": "AccessoryBodyObject", "Id": 5900, "Template": "Animals/Cape", "HideTail": true})";
}

}  // namespace

TEST(AnimalBuilder, FallsBackToWhatThereIs) {
    struct Case {
        AnimalRigConfig wanted, built;
        std::vector<std::string> warnings;
    };
    // A skin the animal doesn't have is dropped, and an unknown animal becomes 1000. If both are
    // unknown, the skin is given up first and then the animal, which takes two warnings in that
    // order.
    const Case cases[] = {
        {{.AnimalId = 1003}, AnimalRigConfig::Of(1003), {}},
        {{.AnimalId = 1003, .SkinId = 2001},
         AnimalRigConfig::Of(1003),
         {"Failed to get animal (1003) with skin (2001)"}},
        {{.AnimalId = 1900}, AnimalRigConfig::Of(1000), {"(1900) with skin (1900)"}},
        {{.AnimalId = 1900, .SkinId = 2900}, AnimalRigConfig::Of(1000), {"with skin (2900)", "with skin (1900)"}},
        {{.AnimalId = 1000, .HeadId = 3900}, AnimalRigConfig::Of(1000), {"Failed to create hat of id 3900."}},
    };
    const TestGame game;
    BuildAnimal(Dressed(1000, {2001}));
    for (const auto& [wanted, built, warnings] : cases) {
        const LogCapture log;
        EXPECT_EQ(AnimalBuilder(wanted).Build()->GetComponent<AnimalMesh>()->GetRigConfig(), built);
        std::vector<std::string> lines = log.Lines();
        // Leaves out the loader's own messages, so that only the builder's warnings are counted.
        std::erase_if(lines, [](const std::string& line) { return line.find("load resource") != line.npos; });
        // Has to stop the test here, since the loop below uses the same index for both lists.
        ASSERT_EQ(lines.size(), warnings.size()) << wanted.ToString();
        for (size_t i = 0; i < lines.size(); ++i) EXPECT_THAT(lines[i], HasSubstr(warnings[i]));
    }
}

TEST(AnimalBuilder, MergesAllButTheHeadOrWithLowQualityAll) {
    const TestGame game;
    for (const bool isHighQuality : {true, false}) {
        Storage::DeviceSettings->SetPerformanceQuality(isHighQuality);
        const AnimalMesh& animal = BuildAnimal(Dressed(1000, {3003, 4000, 5003, 6001}));
        // With high quality the head keeps its own renderer beside the merged rest; otherwise a
        // single one draws everything.
        EXPECT_EQ(animal.GetAllActiveRenderers().size(), isHighQuality ? 2 : 1);
        // Slots count from 0, and merging the head as well adds one more, which moves the last
        // from 6 to 7.
        EXPECT_EQ(animal.Combined->GetMesh()->Pieces.back().Slot, isHighQuality ? 6 : 7);
    }
}

TEST(AnimalBuilder, ClothesBringTheirBonesAndHideWhatTheyCover) {
    TestGame game;
    AddCape(game);
    // The parts stay separate, so the chest's renderer can be examined by itself.
    const AnimalMesh& animal =
        *AnimalBuilder(Dressed(1008, {5900})).DisableMeshCombine().Build()->GetComponent<AnimalMesh>();
    const SceneObject& cape = *animal.GetObject()->FindByName("Cape");
    EXPECT_TRUE(cape.GetComponent<DynamicallyMergedBone>());
    EXPECT_EQ(cape.GetComponents<SpringBone>().size(), 1);
    EXPECT_TRUE(animal.AccessoryRenderers.Chest->GetComponent<GlowPass>());
    for (const char* covered : {"Body", "Tail", "ParSysTorso"})
        EXPECT_FALSE(animal.GetObject()->FindByName(covered)->IsActive());
    // The hair's particles aren't under the cape and must stay visible.
    EXPECT_TRUE(animal.GetObject()->FindByName("ParSysHair")->IsActive());
}

TEST(AnimalBuilder, AnUpdatedRigLooksLikeAFreshOne) {
    TestGame game;
    AddCape(game);
    // The order matters: the second outfit takes the cape off again while adding other things, and
    // the last removes everything, so leftovers of an earlier outfit would show.
    const Qelm::AnimalState outfits[] = {Dressed(1001, {3003, 5900}), Dressed(1001, {4000, 5003, 6001}), Dressed(1001)};
    SceneObject& rig = *BuildAnimal(Dressed(1001)).GetObject();
    for (const Qelm::AnimalState& outfit : outfits) {
        ASSERT_TRUE(AnimalBuilder().Update(rig, AnimalRigConfig::Of(outfit)));
        EXPECT_EQ(Describe(rig), Describe(*BuildAnimal(outfit).GetObject()));
    }
    // Update returns false when the rig already wears this outfit, and below for another animal or
    // another skin.
    EXPECT_FALSE(AnimalBuilder().Update(rig, AnimalRigConfig::Of(1001)));
    EXPECT_FALSE(AnimalBuilder().Update(rig, AnimalRigConfig::Of(1002)));
    EXPECT_FALSE(AnimalBuilder().Update(*BuildAnimal(Dressed(1000, {2001})).GetObject(), AnimalRigConfig::Of(1000)));
}

TEST(ResourceCache, KeepsWhatARigUsesUntilTheLastOneGoes) {
    TestGame game;
    SceneObject &first = *BuildAnimal(Dressed(1002)).GetObject(), &second = *BuildAnimal(Dressed(1002)).GetObject();
    game.RunFrames(1);
    const Ref<AnimalObject> loaded = AnimalMapper::GetAnimalObject(1002);
    // A rig that goes before its first frame must not release what the two others still use.
    BuildAnimal(Dressed(1002)).GetObject()->DestroyNow();  // before it has started
    first.DestroyNow();
    game.RunFrames(1);
    // The reference doesn't keep the object alive but turns false once it is gone. Here the second
    // rig still holds it.
    EXPECT_TRUE(loaded);
    second.DestroyNow();
    game.RunFrames(1);
    EXPECT_FALSE(loaded);
    // Asking again after the release loads the animal anew.
    EXPECT_EQ(AnimalMapper::GetAnimalObject(1002)->ToString(), "Cheetah (1002)");
}

TEST(BoneScale, ScalesBonesOnlyUnderAControllerWithItsLayer) {
    TestGame game;
    game.Files["assets/objects/animals/1000.json"] =
        R"({"asset": "AnimalObject", "Id": 1000, "Template": "Animals/Fox", "BoneScale": {"RootScale": 2}})";
    // Gives the runner's controller a layer called ScaleSizeLayer, on which the scaling depends,
    // though its state does nothing.
    game.Files["animations/race/runner.anim"] =
        "layer Base\nstate Default: nothing\nlayer ScaleSizeLayer\nstate ScaleSizeState: nothing";
    const AnimalMesh& animal = BuildAnimal(Dressed(1000));
    game.RunFrames(2);
    // The hips get 1 / 2 = 0.5, the inverse of the root's scale, and the head keeps 1.
    EXPECT_THAT((std::array{animal.Bones.Root->GetLocalScale().X, animal.Bones.Hips->GetLocalScale().X,
                            animal.Bones.Head.Root->GetLocalScale().X}),
                ElementsAre(2, 0.5f, 1));
}

TEST(SpringBone, LagsWhenTheAnimalStartsAndComesToRestWhileItRuns) {
    TestGame game;
    const AnimalMesh& animal = BuildAnimal(Dressed(1001));
    // With the controller gone, only the spring turns the ear.
    animal.GetComponent<Animator>()->SetController(nullptr);
    const Transform& ear = animal.GetObject()->FindByName("RigREar")->GetTransform();
    const auto run = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            animal.GetTransform().SetPosition(animal.GetTransform().GetPosition() + Vector3(0, 0, 0.3f));
            game.RunFrames(1);
        }
        // The ear's upward direction along z, the way the animal runs: negative means that the tip
        // trails behind.
        return (ear.GetLocalRotation() * Vector3(0, 1, 0)).Z;
    };
    game.RunFrames(2);
    EXPECT_LT(run(2), -0.05f);
    // The speed is the same in every frame, so the lag from the start has died away after 60 more.
    EXPECT_NEAR(run(60), 0, 0.005f);
}

}  // namespace Vantrell::Game
