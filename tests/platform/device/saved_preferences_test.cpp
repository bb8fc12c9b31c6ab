/*
 * Checks that preferences and secrets on disk survive restarts, full disks, slow disks, damage and
 * killed writers. Each test works in a temporary folder. A SavedPreferences object saves in the
 * background and finishes when it is destroyed, so inner scopes stand for one run of the program,
 * and a fresh object on the same file shows what really reached the disk.
 */
#include "platform/device/saved_preferences.h"

#include <cmath>
#include <csignal>
#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/file.h>
#include <sys/wait.h>
#include <unistd.h>

#include "foundation/whole_file.h"
#include "platform/device/keyring.h"
#include "support/full_disk.h"
#include "support/log_capture.h"
#include "support/temporary_folder.h"
#include "support/test_clock.h"

namespace Vantrell {
namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::HasSubstr;

struct SavedFiles : testing::Test {
    TemporaryFolder folder;
    // Built from the folder, which therefore has to be declared first.
    const fs::path file = folder.Path / "preferences.json";
    LogCapture log;
    TestClock clock;
};

TEST_F(SavedFiles, PreferencesOutliveTheProgramWithTheirKinds) {
    {
        SavedPreferences first(file);
        first.SetInt("level", -7);
        first.SetFloat("volume", 0.1f);
        // JSON has no way to write NaN, and such a value must not make the rest of the file
        // unreadable.
        first.SetFloat("odd", NAN);
        first.SetString("name", "Zoë \"7\"\n");
        first.SetInt("gone", 1);
        first.Save();
        // Comes after the last Save, so only the destructor can carry it to the disk.
        first.DeleteKey("gone");
    }
    const SavedPreferences second(file);
    EXPECT_EQ(second.GetInt("level"), -7);
    // The level was stored as an integer, and asking for it as a float gives the fallback.
    EXPECT_EQ(second.GetFloat("level", 3), 3);
    EXPECT_EQ(second.GetFloat("volume"), 0.1f);
    EXPECT_EQ(second.GetString("name"), "Zoë \"7\"\n");
    EXPECT_FALSE(second.HasKey("gone"));
    EXPECT_TRUE(log.Lines().empty());
}

TEST_F(SavedFiles, AFullDiskKeepsTheOldPreferencesAndTheNextSaveTriesAgain) {
    SavedPreferences preferences(file);
    preferences.SetInt("level", 1);
    preferences.SaveAndWait();

    int complaints = 0;
    const Subscription listener = preferences.OnCannotSave.Subscribe([&] { ++complaints; });
    preferences.SetInt("level", 2);
    {
        const FullDisk full;
        // Three failed saves in a row must lead to one complaint and one line in the log, not
        // three of each.
        for (int frame = 0; frame < 3; ++frame) preferences.SaveAndWait();
    }
    EXPECT_EQ(complaints, 1);

    EXPECT_THAT(log.Lines(), ElementsAre(HasSubstr("can't be written")));
    EXPECT_EQ(SavedPreferences(file).GetInt("level"), 1);
    // Only the preferences themselves are left: a failed save must clear away its unfinished copy.
    EXPECT_EQ(std::distance(fs::directory_iterator(folder.Path), {}), 1);
    // Moves the test clock, so the next attempt is due without any real waiting.
    clock.Advance(TimeSpan::FromSeconds(6));
    preferences.SaveAndWait();
    EXPECT_EQ(SavedPreferences(file).GetInt("level"), 2);
}

TEST_F(SavedFiles, NoFrameWaitsForTheDiskThatHoldsPreferencesUpAndTheNewestComesLast) {
    // A lock taken through a separate open of the folder holds back writers in this same process
    // too.
    const int busy = open(folder.Path.c_str(), O_RDONLY);
    ASSERT_EQ(flock(busy, LOCK_EX), 0);  // as another writer has it
    {
        SavedPreferences preferences(file);
        for (int level = 1; level <= 100; ++level) {
            preferences.SetInt("level", level);
            preferences.Save();
        }
        // All hundred calls have returned while nothing could be written yet.
        EXPECT_FALSE(exists(file));
        // Must happen inside the scope: the destructor waits for the last write, which waits for
        // this lock.
        close(busy);
    }
    EXPECT_EQ(SavedPreferences(file).GetInt("level"), 100);
}

TEST_F(SavedFiles, ABrokenFileIsPutAsideBesideEarlierOnes) {
    for (const char* name : {"preferences.json.broken", "preferences.json.broken2"}) {
        ReplaceWholeFile(file, R"({"integers": {"level": )");
        SavedPreferences preferences(file);
        EXPECT_FALSE(preferences.HasKey("level"));
        EXPECT_EQ(preferences.GetBrokenFile(), folder.Path / name);
        // Written when the object goes, so a good file stands beside the broken ones, three files
        // in the end.
        preferences.SetInt("level", 1);
    }
    EXPECT_EQ(log.Lines().size(), 2u);
    EXPECT_EQ(std::distance(fs::directory_iterator(folder.Path), {}), 3);
}

TEST_F(SavedFiles, NoCopyOutlivesItsFileHoweverOftenTheWriterIsKilled) {
    for (int i = 0; i < 20; ++i) {
        const pid_t writer = fork();
        ASSERT_GE(writer, 0);
        while (writer == 0) ReplaceWholeFile(file, "whole");
        // Waits from 2 up to 7.7 milliseconds, so that the kill strikes at different points of a
        // write.
        usleep(2000 + 300 * i);
        kill(writer, SIGKILL);
        waitpid(writer, nullptr, 0);
        // The file may be missing if the writer died before its first write finished, but it must
        // never be there in part.
        EXPECT_EQ(ReadWholeFile(file).value_or("whole"), "whole");
    }
    // Has to remove leftover copies of the killed writers along with the file.
    RemoveWholeFile(file);
    EXPECT_TRUE(fs::is_empty(folder.Path));
}

TEST_F(SavedFiles, WithoutAKeyringASecretIsForItsUserAlone) {
    // Without this address no keyring service can be reached, and the secret goes into a file
    // instead.
    unsetenv("DBUS_SESSION_BUS_ADDRESS");
    Keyring(folder.Path).Write("../token", "open sesame");
    EXPECT_EQ(Keyring(folder.Path).Read("../token"), "open sesame");
    // The entry is found in the folder itself, so the "../" in the name didn't lead out of it.
    EXPECT_EQ(fs::directory_iterator(folder.Path)->status().permissions(),
              fs::perms::owner_read | fs::perms::owner_write);
    // There must be exactly one line, and it must not contain the secret.
    EXPECT_THAT(log.Lines(), ElementsAre(testing::Not(HasSubstr("sesame"))));

    Keyring(folder.Path).Delete("../token");
    EXPECT_EQ(Keyring(folder.Path).Read("../token"), std::nullopt);
}

}  // namespace
}  // namespace Vantrell
