/*
 * Checks sound sources against a speaker that only records what it is asked to do, so that starts,
 * stops and settings can be compared. The fixture writes a WAV file of one second and gives it to
 * a source, and sound moves on as the test stage runs frames. The last test opens the real speaker
 * instead.
 */
#include "platform/sound/audio_source.h"

#include <gmock/gmock.h>
#include <thread>

#include "support/log_capture.h"
#include "support/recorded_speaker.h"
#include "support/screens/test_stage.h"

namespace Vantrell {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// One second of a constant value, 100 samples of 8 bits.
std::string OneSecond() {
    const auto number = [](uint32_t value, size_t bytes) {
        return std::string(reinterpret_cast<char*>(&value), bytes);
    };
    // 136 counts the bytes after it: 4 for WAVE, 24 for the format chunk and 108 for the data
    // chunk. Samples of 8 bits have their middle at 128, so 0xC0 is 64 above it, half of the full
    // scale, which decodes to 16383.
    return "RIFF" + number(136, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) + number(100, 4) +
           number(100, 4) + number(1, 2) + number(8, 2) + "data" + number(100, 4) + std::string(100, '\xc0');
}

struct Sound : testing::Test {
    Sound() {
        stage.Files["sounds/test/hum.wav"] = OneSecond();
        source = SceneObject::Create("Source")->AddComponent<AudioSource>();
        source->Clip = FindAsset<AudioClip>("Test/Hum");
    }

    // Stands before stage, so that it is still there while the stage is torn down.
    RecordedSpeaker speaker;
    TestStage stage;
    AudioSource* source;
};

TEST_F(Sound, ClipsAreDecodedAndBrokenOnesAreNamed) {
    EXPECT_EQ(source->Clip->GetLength(), 1);
    EXPECT_EQ(source->Clip->GetRecording()->Decode().at(99), 16383);
    EXPECT_NEAR(FindAsset<AudioClip>("Powerups/Fuse")->GetLength(), 1, 0.001);

    LogCapture log;
    stage.Files["sounds/noise.ogg"] = "this is no sound";
    EXPECT_EQ(FindAsset<AudioClip>("Noise"), nullptr);
    EXPECT_EQ(FindAsset<AudioClip>("Nothing"), nullptr);
    // The broken file is named in the log, the missing one is not, and both give null.
    EXPECT_THAT(log.Lines(), ElementsAre(HasSubstr("sounds/noise.ogg")));
}

TEST_F(Sound, ASourceEndsWithItsClipSoonerAtAHigherPitchAndNeverInALoop) {
    // The counts fit frames of 1/30 second, the first of which only starts the sound: 1 s / 1.01
    // is 29.7 frames, so 30 and 1 make 31. The looping sound is cut off by the limit of 100.
    const struct {
        float pitch;
        bool loop;
        int frames;
    } cases[] = {{1.01f, false, 31}, {2.02f, false, 16}, {1, true, 100}};
    for (const auto& [pitch, loop, frames] : cases) {
        source->Pitch = pitch;
        source->Loop = loop;
        source->Play();
        int played = 0;
        for (; source->IsPlaying() && played < 100; ++played) stage.RunFrames(1);
        EXPECT_EQ(played, frames);
        EXPECT_LT(source->GetTime(), 1);
        EXPECT_FALSE(speaker.Sounds.back().WasStopped);
    }
}

TEST_F(Sound, AnOldPlaybackLeavesTheSourcesNextSoundAlone) {
    const Playback first = source->Play();
    const Playback second = source->Play();
    first.Stop();
    EXPECT_FALSE(first.IsPlaying());
    EXPECT_TRUE(second.IsPlaying());

    stage.RunFrames(1);
    source->GetObject()->DestroyNow();
    stage.RunFrames(1);
    second.Stop();
    EXPECT_FALSE(second.IsPlaying());
    // The first playback was replaced before a frame ran, so the speaker was given one sound only.
    ASSERT_EQ(speaker.Sounds.size(), 1u);
    EXPECT_TRUE(speaker.Sounds[0].IsOf("Test/Hum") && speaker.Sounds[0].WasStopped);
}

TEST_F(Sound, GoesOnWhereItWasAfterThePause) {
    source->Play();
    source->SetTime(0.5f);
    stage.RunFrames(4);
    stage.World.Pause();
    EXPECT_TRUE(speaker.Sounds.at(0).WasStopped);
    stage.RunFrames(100);
    stage.World.Resume();
    stage.RunFrames(1);
    EXPECT_EQ(speaker.Sounds.at(0).FromSeconds, 0.5f);
    // Three of the four frames moved the sound on, by 0.1 s in all, and the 100 paused ones did
    // not count.
    EXPECT_NEAR(speaker.Sounds.at(1).FromSeconds, 0.6f, 0.001);
}

TEST_F(Sound, PlaceAndBlendDecideLoudnessAndSide) {
    SceneObject::Create("Ear")->AddComponent<AudioListener>()->GetTransform().SetPosition({100, 0});
    source->Play();
    // Loudness is half at 15 units from the ear and nothing at 30. The blend mixes this with the
    // sound as it is: at 15 units and a blend of 0.5 that makes (1 + 0.5) / 2 = 0.75.
    const struct {
        float x, blend, volume, pan;
    } cases[] = {{100, 1, 1, 0}, {115, 1, 0.5, 1}, {85, 0.5, 0.75, -0.5}, {130, 1, 0, 1}, {130, 0, 1, 0}};
    for (const auto& [x, blend, volume, pan] : cases) {
        source->GetTransform().SetPosition({x, 0});
        source->SpatialBlend = blend;
        stage.RunFrames(1);
        EXPECT_EQ(speaker.Sounds.at(0).Settings, (VoiceSettings{.Volume = volume, .Pan = pan})) << x << " " << blend;
    }
}

TEST_F(Sound, TheMachinesSpeakerGivesEachSoundAVoiceOfItsOwn) {
    // The null driver of OpenAL Soft needs no sound device. It must be chosen before the speaker
    // opens.
    setenv("ALSOFT_DRIVERS", "null", 1);
    const auto real = OpenSpeaker();
    const auto& recording = source->Clip->GetRecording();
    Speaker::Voice last = 0;
    for (int i = 0; i < 1000; ++i) {  // more than can sound at once
        const Speaker::Voice voice = real->Start(recording, 0.5f, {.Pan = -1}).value();
        ASSERT_GT(voice, last);
        real->Stop(voice);
        // A change that comes too late must do no harm. As voice numbers only rise, it cannot
        // reach a newer sound.
        real->Change(voice, {});
        last = voice;
    }

    const auto& music = FindAsset<AudioClip>("Music/Menu")->GetRecording();
    for (int i = 0; i < 2; ++i) {  // it is decoded anew once something else was heard
        // Start gives nothing while the music is not decoded yet, so it is asked until it gives a
        // voice.
        std::optional<Speaker::Voice> voice;
        while (!(voice = real->Start(music, 0, {}))) std::this_thread::yield();
        real->Stop(*voice);
        real->Start(recording, 0, {});
        EXPECT_EQ(real->Start(music, 0, {}), std::nullopt);
    }
}

}  // namespace
}  // namespace Vantrell
