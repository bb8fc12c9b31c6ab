// What an ear would notice in the shipped clips, and whether everything that is asked for has one.
#include <filesystem>
#include <gmock/gmock.h>
#include <regex>
#include <set>
#include <sstream>

#include "app/audio/audio_mapper.h"
#include "foundation/text/unicode.h"
#include "foundation/whole_file.h"
#include "simulation/entities/powerup_catalogue.h"
#include "support/screens/test_stage.h"

namespace Vantrell::Game {

namespace {

class SoundFiles : public testing::Test {
protected:
    // Each with whether it is played as a loop.
    std::map<std::string, bool> ClipsOfCatalogue() {
        // A clip may stand under several tags. One looping tag is enough to make it a loop, as the
        // flag is only ever added to.
        std::map<std::string, bool> clips;
        for (const std::string& tag : catalogue.GetAllTags()) {
            const bool loops = std::regex_search(tag, std::regex("_loop|Looped$|Music$|SpeedpadAmbient"));
            for (const ClipName& clip : catalogue.GetByTag(tag)->Clips) clips[clip] |= loops;
        }
        return clips;
    }

    TestStage stage;
    QelmAudioMapper& catalogue = *QelmAudioMapper::Singleton();
};

// In decibels below full scale, of the loudest fifth of a second.
double LoudnessOf(const Recording& sound, const std::vector<int16_t>& values) {
    // A fifth of a second over all channels: 44,100 frames of two channels would give 17,640
    // values. The sum slides along, adding the newest square and dropping the one that leaves. A
    // clip shorter than the window is still divided by all of it, as if silence followed.
    const size_t window = sound.PerSecond * sound.Channels / 5;
    int64_t sum = 0, most = 0;
    for (size_t i = 0, count = values.size(); i < count; ++i) {
        sum += values[i] * values[i] - (i >= window ? values[i - window] * values[i - window] : 0);
        if (sum > most) most = sum;
    }
    // A steady signal at a tenth of full scale has a hundredth of its power, which gives -20.
    return 10 * std::log10(static_cast<double>(most) / window / INT16_MAX / INT16_MAX);
}

// How far the first channel moves from the frame before this one; the last frame comes before the first.
int StepAt(const std::vector<int16_t>& values, int channels, int frame) {
    const int frames = static_cast<int>(values.size()) / channels;
    // Adding frames before the remainder lets an index be negative: of 100 frames, -1 becomes 99.
    // It may go no lower than minus the number of frames.
    const auto at = [&](int i) { return values[(i + frames) % frames * channels]; };
    return std::abs(at(frame) - at(frame - 1));
}

TEST_F(SoundFiles, NeitherClipNorClickAndAreEvenlyLoud) {
    constexpr int inaudibleStep = INT16_MAX / 100;
    for (const auto& [name, loops] : ClipsOfCatalogue()) {
        SCOPED_TRACE(name);
        const Recording& sound = *FindAsset<AudioClip>(name)->GetRecording();
        const std::vector<int16_t> values = sound.Decode();
        const auto [lowest, highest] = std::ranges::minmax(values);
        EXPECT_LT(std::max<int>(-lowest, highest), INT16_MAX * 0.9);
        EXPECT_NEAR(LoudnessOf(sound, values), -21, 5);

        // In a loop the jump from the last frame to the first may exceed the largest step among
        // its neighbours by 327, a hundredth of full scale. Otherwise besideSeam stays 0, and the
        // two ends may differ by 981 at most.
        int besideSeam = 0;
        const auto stepAt = [&](int frame) { return StepAt(values, sound.Channels, frame); };
        for (int i = 1; loops && i < 200; ++i) besideSeam = std::max({besideSeam, stepAt(i), stepAt(-i)});
        EXPECT_LE(stepAt(0), besideSeam + inaudibleStep * (loops ? 1 : 3));
    }
}

TEST_F(SoundFiles, AreAllInUseAndSmall) {
    std::set<std::string> used, shipped;
    for (const auto& [name, loops] : ClipsOfCatalogue()) used.insert("sounds/" + ToLowerAscii(name) + ".ogg");
    size_t bytes = 0;
    for (const std::string& path : ListFilesBelow("sounds")) {
        if (!path.ends_with(".ogg")) continue;
        shipped.insert(path);
        const std::string file = *stage.Files.Read(path);
        bytes += file.size();
        // These four bytes of an Ogg page are the stream's serial number, which many encoders draw
        // at random.
        EXPECT_EQ(file.substr(14, 4), std::string(4, '\0')) << path << " would be another file if made anew";
    }
    // Equal sets fail both ways: for a file that no tag uses, and for a clip without a file.
    EXPECT_THAT(shipped, testing::ContainerEq(used));
    EXPECT_LT(bytes, 9'600'000u);
}

TEST_F(SoundFiles, ExistForEveryTagThatTheSourcesPlay) {
    // Finds tags that are written out whole. One that is put together with a plus, or that ends in
    // an underscore because more follows, doesn't match. At most one call in a line is looked at.
    const std::regex call(R"re(Play\w*Sound\([^"+(]*"([A-Za-z]\w*[A-Za-z0-9])"[,)])re");
    for (const auto& file : std::filesystem::recursive_directory_iterator("src")) {
        std::istringstream lines(ReadWholeFile(file).value_or(""));
        for (std::string line; std::getline(lines, line);) {
            std::smatch match;
            if (line.find("Sound(") == line.npos || !std::regex_search(line, match, call)) continue;
            EXPECT_TRUE(catalogue.HasTag(match.str(1))) << file << line;
        }
    }
}

TEST_F(SoundFiles, APowerupSoundsLikeItsKindOrTheKindThatThisIsLike) {
    // A tag of a powerup without a set of its own falls back step by step: 7201_hit2 finds the set
    // of PunchBox, 7201_exit that of Trap, and 7201_block only the general one of Powerup.
    const std::pair<const char*, const char*> cases[] = {
        {"7201_hit2", "PunchBox_hit2"}, {"7201_exit", "Trap_exit"}, {"7201_block", "Powerup_block"},
        {"7777_hit", "Powerup_hit"},    {"7201_loop", ""},          {"7800_activate", ""},
    };
    for (const auto& [tag, set] : cases) EXPECT_EQ(catalogue.GetByTag(tag), catalogue.GetByTag(set)) << tag;

    for (const auto& row : Qelm::PowerupTypes()) {
        if (row.IsPassive()) continue;
        EXPECT_TRUE(catalogue.HasTag(Format("{0}_activate", row.type)) || catalogue.HasTag(Format("{0}_hit", row.type)))
            << row.type;
    }
}

}  // namespace

}  // namespace Vantrell::Game
