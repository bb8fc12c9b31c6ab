/*
 * Plays sounds and music through the pooler and the two music controllers while a recorded speaker
 * notes what would have been heard. Simulated time moves only when a test runs frames or seconds,
 * so limits, fades, delays and the change of songs can be checked at exact moments. Most tests
 * share one fixture, whose two-second hum is adjusted to the rule in question. What the pooler
 * returns tells whether a sound was accepted; the speaker's list tells what really began, how
 * loud, and whether it was stopped.
 */
#include <gmock/gmock.h>

#include "app/audio/ambience.h"
#include "app/audio/audio_pool.h"
#include "app/audio/music.h"
#include "app/screens/scene_manager.h"
#include "model/account/device_settings.h"
#include "support/log_capture.h"
#include "support/recorded_speaker.h"
#include "support/screens/test_game.h"

namespace Vantrell::Game {

namespace {

using Pool = QelmAudioPooler;
using Music = QelmMusicController;
using enum Music::MainThemeStartContext;

class Audio : public testing::Test {
protected:
    // The members exist before this body runs, so the pooler is made inside a game that is already
    // there.
    Audio() { Pool::GetAudioSourcePooler(); }
    // Needs at least one sound: with none, the index wraps round and at() throws.
    const RecordedSpeaker::Sound& Last() { return speaker.Sounds.at(speaker.Sounds.size() - 1); }
    static RandomAudio SetOf(std::vector<ClipName> clips) {
        RandomAudio set;
        set.Clips = std::move(clips);
        return set;
    }

    // Declared before the game and therefore destroyed after it, so that the game can still stop
    // sounds while it ends.
    RecordedSpeaker speaker;
    RandomAudio hum = SetOf({"Powerups/ShieldHums"});  // two seconds
    TestGame game;
};

TEST(AudioPool, TheFirstSoundByTagOnlyMakesIt) {
    TestGame game;
    EXPECT_FALSE(Pool::PlayUiSound("Pop"));
    EXPECT_TRUE(Pool::PlayUiSound("Pop"));
}

TEST_F(Audio, ASetIsLimitedUnlessForcedAndObeysItsSwitch) {
    const auto play = [&](bool isForced) {
        // Keeps the plays far enough apart not to be dropped as copies that begin together.
        game.RunFor(0.07);
        return bool(Pool::PlayUiSound(&hum, isForced));
    };
    // Four plays take about 0.3 seconds, so all four hums still sound when the fifth is refused.
    // Forced ones pass the limit, and 2.2 seconds after the last of them each two-second hum has
    // ended.
    for (int i = 0; i < 4; ++i) EXPECT_TRUE(play(false));
    EXPECT_FALSE(play(false));
    for (int i = 0; i < 15; ++i) EXPECT_TRUE(play(true));
    game.RunFor(2.2);
    EXPECT_TRUE(Pool::GetAudioSourcePooler()->CanPlay(hum));

    Storage::DeviceSettings->Sound.Set(false);
    EXPECT_FALSE(Pool::PlayUiSound(&hum, true));
    // The switch goes by the type of the set: as music the same hum is heard although sounds are
    // off, while as a sound not even force helped.
    hum.AudioType = AudioType::Music;
    EXPECT_TRUE(Pool::PlayUiSound(&hum));
}

TEST_F(Audio, CopiesThatWouldBeginTogetherAreHeardOnce) {
    Transform& far = SceneObject::Create("Far")->GetTransform();
    far.SetPosition({100, 0});
    // The second play comes one frame after the first. It is dropped when both are plain or both
    // forced, but heard when only it is forced, when the first is 100 away, or when it loops.
    const struct {
        bool isFirstForced, isFirstFar, isForced, loops;
        bool isHeard;
    } cases[] = {
        {false, false, false, false, false}, {true, false, true, false, false},
        {false, false, true, false, true},  // the player's own isn't left out for others
        {false, true, false, false, true},   {true, false, true, true, true},
    };
    for (const auto& [isFirstForced, isFirstFar, isForced, loops, isHeard] : cases) {
        Pool::PlaySound(isFirstFar ? &far : nullptr, &hum, AudioSpatialMode::FollowStereo, isFirstForced);
        game.RunFrames(1);
        EXPECT_EQ(bool(Pool::PlayUiSound(&hum, isForced, loops)), isHeard)
            << isFirstForced << isFirstFar << isForced << loops;
        game.RunFrames(1);
        Pool::GetAudioSourcePooler()->Cleanup();
    }
}

TEST_F(Audio, APlayThatTheDrawLeavesSilentCountsForItsFrame) {
    hum.LikelihoodToPlay = 0;
    // With room for one play, the silent one fills the set until the next frame, just as a heard
    // one would.
    hum.MaxConcurrentPlays = 1;
    EXPECT_FALSE(Pool::PlayUiSound(&hum));
    EXPECT_FALSE(Pool::GetAudioSourcePooler()->CanPlay(hum));
    game.RunFrames(1);
    EXPECT_TRUE(Pool::GetAudioSourcePooler()->CanPlay(hum));
}

TEST_F(Audio, NoClipComesTwiceUnlessThereIsNoOther) {
    RandomAudio three = SetOf({"Ui/Click", "Ui/Close", "Ui/Pop"}), twins = SetOf({"Ui/Pop", "Ui/Pop"});
    three.DontReplaySameRandomClip = twins.DontReplaySameRandomClip = true;
    // Without the rule, 20 free draws from three clips would avoid a repeat with a chance of
    // (2/3)^19, about one in 2,200, so a broken rule hardly slips through.
    for (int i = 0; i < 20; ++i) {
        Pool::PlayUiSound(&three, true);
        game.RunFrames(2);
        if (i > 0) {
            EXPECT_NE(speaker.Sounds.at(i).Heard, speaker.Sounds.at(i - 1).Heard);
        }
    }
    // Both entries are the same clip, so there is nothing else to choose, and it must play again
    // instead of falling silent.
    for (int i = 0; i < 2; ++i, game.RunFor(0.07)) EXPECT_TRUE(Pool::PlayUiSound(&twins));
    Pool::GetAudioSourcePooler()->Cleanup();
}

TEST_F(Audio, ASoundThatHasEndedCannotStopTheNextOneOfItsSource) {
    const PlayingSound first = Pool::PlayUiSound(&hum);
    const QelmAudioSource* source = first.Get();
    game.RunFor(2.2);
    const PlayingSound second = Pool::PlayUiSound(&hum);
    // The test proves something only if the source is used again: the old handle then points at a
    // source that plays another sound, which its Stop must leave alone.
    ASSERT_EQ(second.Get(), source);
    first.Stop();
    EXPECT_TRUE(second);
}

TEST_F(Audio, FadesAtTheClipsEndButInALoopOnlyWhenStopped) {
    hum.FadeOut = true;
    hum.FadeOutTime = 1;
    const PlayingSound once = Pool::PlayUiSound(&hum), loop = Pool::PlayUiSound(&hum, false, true);
    // The fade fills the last of the two seconds, so at 1.5 the volume is half. At 3.8 the loop is
    // 1.8 into its second round, where a single play would be fading, and is still at full volume.
    game.RunFor(1.5);
    EXPECT_NEAR(speaker.Sounds.at(0).Settings.Volume, 0.5, 0.05);
    game.RunFor(2.3);
    EXPECT_FALSE(once);
    EXPECT_EQ(Last().Settings.Volume, 1);

    loop.Stop(true);
    game.RunFor(0.5);
    EXPECT_NEAR(Last().Settings.Volume, 0.5, 0.05);
    game.RunFor(0.6);
    EXPECT_TRUE(Last().WasStopped);
}

TEST_F(Audio, TheEndOfARaceLetsFadeWhatCan) {
    RandomAudio music = hum;
    music.FadeOut = true;
    music.FadeOutTime = 1;
    Pool::PlayUiSound(&hum);
    Pool::PlayUiSound(&music, false, true);
    game.RunFrames(1);
    // Cleanup stops the plain hum at once but lets the loop take its second to fade, since its set
    // asks for that.
    Pool::GetAudioSourcePooler()->Cleanup();
    EXPECT_TRUE(speaker.Sounds[0].WasStopped && !speaker.Sounds[1].WasStopped);
    game.RunFor(0.5);
    EXPECT_NEAR(Last().Settings.Volume, 0.5, 0.05);
    game.RunFor(0.6);
    EXPECT_TRUE(Last().WasStopped);

    Pool::PlayUiSound("ButtonDown");  // on what ends it
    // The click was asked for in this same frame and has to survive the Cleanup.
    Pool::GetAudioSourcePooler()->Cleanup();
    game.RunFrames(1);
    EXPECT_TRUE(Last().IsOf("Ui/Click"));
}

TEST_F(Audio, ADelayedSoundIsBusyWhileItWaits) {
    hum.Delay = true;
    hum.DelaySeconds = 1;
    const PlayingSound kept = Pool::PlayUiSound(&hum);
    game.RunFor(0.07);
    const PlayingSound dropped = Pool::PlayUiSound(&hum);
    game.RunFor(0.8);
    EXPECT_TRUE(kept && speaker.Sounds.empty());
    // Stopped at about 0.87 seconds, before its turn at 1.07. The first begins at 1.0, so by 1.17
    // exactly one sound has been heard.
    dropped.Stop(true);
    game.RunFor(0.3);
    EXPECT_EQ(speaker.Sounds.size(), 1u);
}

TEST_F(Audio, TheNearerToThePlayerTheFlatter) {
    Pool::SetLocalPlayerView(&SceneObject::Create("Player")->GetTransform());
    Transform& target = SceneObject::Create("Saw")->GetTransform();
    const PlayingSound sound = Pool::PlaySound(&target, &hum, AudioSpatialMode::FollowStereo);
    // Only the distance along x and y can count here: with the depth of 9 included, the first
    // place would be about 9.5 away, farther than the second, and not flat.
    for (const auto& [x, blend] : {std::pair{3.0f, 0.0f}, {7.5f, 0.5f}, {-12.0f, 1.0f}}) {
        target.SetPosition({x, 0, 9});
        game.RunFrames(1);
        EXPECT_EQ(sound.Get()->GetSource().SpatialBlend, blend);
    }
}

TEST_F(Audio, ARunnerRepeatsASoundOnlyAfterHalfASecond) {
    Pool& pool = *Pool::GetAudioSourcePooler();
    pool.UpdateFrameTriggeredSound(1, "land");
    // Two quarters make exactly half a second, which is not yet enough; the next frame passes it.
    for (int i = 0; i < 2; ++i) game.World.RunFrame(TimeSpan::FromSeconds(0.25));
    EXPECT_FALSE(pool.CanActorPlaySound(1, "land"));
    EXPECT_TRUE(pool.CanActorPlaySound(2, "land") && pool.CanActorPlaySound(1, "jump"));
    game.RunFrames(1);
    EXPECT_TRUE(pool.CanActorPlaySound(1, "land"));
}

TEST_F(Audio, TheMainThemeFadesResumesAndSaysWhenItHasStopped) {
    Music::PlayMainTheme(MainMenu, true);
    game.RunFor(1);
    EXPECT_TRUE(Music::IsPlayingMusic() && Last().IsOf("Music/Menu"));
    EXPECT_NEAR(Last().Settings.Volume, 0.3, 0.03);

    Music::StopMainTheme(false);
    EXPECT_FALSE(Music::IsPlayingMusic());
    game.RunFor(1);
    EXPECT_NEAR(Last().Settings.Volume, 0.15, 0.03);
    game.RunFor(1.2);
    EXPECT_TRUE(Last().WasStopped);

    Music::PlayMainTheme(MainMenu, true);
    // The theme was heard for one second and then for about two more while it faded, so it goes on
    // from about second 3 and not from its beginning.
    game.RunFrames(1);
    EXPECT_NEAR(Last().FromSeconds, 3, 0.15);
}

TEST_F(Audio, AfterTheWinnersTuneTheMenusSongsTakeTurns) {
    Music::PlayMainTheme(PostGame, false);
    std::vector<std::string> songs;
    // Looks once a second and notes a song only when it differs from the one before, so a long
    // song counts once.
    for (int second = 0; second < 400 && songs.size() < 5; ++second) {
        game.RunFor(1);
        for (const char* song : {"Music/Menu", "Music/Hammock", "Music/Podium"}) {
            if (Last().IsOf(song) && (songs.empty() || songs.back() != song)) songs.emplace_back(song);
        }
    }
    EXPECT_THAT(songs,
                testing::ElementsAre("Music/Podium", "Music/Menu", "Music/Hammock", "Music/Menu", "Music/Hammock"));
}

TEST_F(Audio, TheMainThemeMakesRoomForRewards) {
    Music::PlayMainTheme(PostGame, false);
    game.RunFor(3);
    EXPECT_TRUE(Last().IsOf("Music/Podium"));
    SceneManager::MarkSceneAsLoaded(Scene::ItemReward);
    Music::Get()->ReduceVolumeWhileInItemRewardScene();
    game.RunFor(40);
    EXPECT_TRUE(Last().IsOf("Music/Menu"));
    EXPECT_FLOAT_EQ(Last().Settings.Volume, 0.05f);

    // Asked again while the volume is already down at 0.05. What it returns to must still be 0.6.
    Music::Get()->ReduceVolumeWhileInItemRewardScene();
    SceneManager::Reset();
    game.RunFor(0.6);
    EXPECT_FLOAT_EQ(Last().Settings.Volume, 0.6f);
}

TEST_F(Audio, ATrackHasItsBedAtOnceAndMusicAndBirdsAfterTheCountdown) {
    bool hasStarted = false;
    SceneObject::Create("Race")->AddComponent<QelmAmbientController>()->Begin(Qelm::QelmTheme::Forest,
                                                                              [&] { return hasStarted; });
    game.RunFor(10);
    ASSERT_EQ(speaker.Sounds.size(), 1u);
    EXPECT_TRUE(Last().IsOf("Ambience/Forest") && Last().Settings.Loop);

    hasStarted = true;
    game.RunFor(2.9);
    EXPECT_TRUE(Last().IsOf("Music/Forest"));
    const float half = FindAsset<AudioClip>("Music/Forest")->GetLength() / 2;
    // The song begins either at its start or at its middle.
    EXPECT_THAT(Last().FromSeconds, testing::AnyOf(0, half));
    game.RunFor(2.3);
    // The bed, the music and, 5.2 seconds after the start, a first bird. The main theme then ends
    // the music but not the bed.
    EXPECT_EQ(speaker.Sounds.size(), 3u);

    Music::PlayMainTheme(PostGame, false);
    game.RunFor(2);
    EXPECT_TRUE(speaker.Sounds[1].WasStopped && !speaker.Sounds[0].WasStopped);
}

TEST_F(Audio, ARaceGoesOnWithoutMusicWhereItsFileIsDamaged) {
    const LogCapture log;
    // Replaced before Begin asks for the song, so that the damaged file is the one that gets read.
    game.Files["sounds/music/forest.ogg"] = "no music";
    SceneObject* race = SceneObject::Create("Race");
    race->AddComponent<QelmAmbientController>()->Begin(Qelm::QelmTheme::Forest, [] { return true; });
    game.RunFor(10);
    EXPECT_THAT(log.Lines(), testing::Contains(testing::HasSubstr("music/forest.ogg")));
    EXPECT_TRUE(speaker.Sounds.at(0).IsOf("Ambience/Forest"));
    EXPECT_EQ(speaker.Sounds.size(), 2u) << "and a bird";
}

}  // namespace

}  // namespace Vantrell::Game
