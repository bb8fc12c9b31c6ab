/*
 * Checks two ways to read small files: the whole of one, and one that counts only while the object
 * that wrote it lives.
 */
#include <gtest/gtest.h>

#include "foundation/living_file.h"
#include "foundation/whole_file.h"
#include "support/temporary_folder.h"

namespace Vantrell {
namespace {

TEST(WholeFile, GivesNothingWhereReadingFails) {
    EXPECT_EQ(ReadWholeFile("/proc/self/mem"), std::nullopt) << "opens, but can't be read from its beginning";
    EXPECT_EQ(ReadWholeFile("/dev/null"), std::nullopt) << "no plain file";
    // Files under /proc report a size of 0, so the reader has to go on to the end instead of
    // trusting the size.
    EXPECT_TRUE(ReadWholeFile("/proc/self/status").value_or("").ends_with('\n')) << "doesn't tell its size";
}

TEST(LivingFile, SpeaksOnlyWhileItsWriterLives) {
    const TemporaryFolder folder;
    const std::filesystem::path file = folder.Path / "port";
    EXPECT_EQ(LivingFile::Read(file), std::nullopt) << "missing";
    for (const char* content : {"12345\n", "9\n"}) {
        const LivingFile living(file, content);
        EXPECT_EQ(LivingFile::Read(file), content);
    }
    // The file outlives its writer with the last content, so its existence alone can't tell
    // LivingFile::Read whether to speak.
    EXPECT_EQ(ReadWholeFile(file), "9\n");
    EXPECT_EQ(LivingFile::Read(file), std::nullopt);
    EXPECT_THROW(LivingFile(folder.Path / "missing" / "port", "1\n"), std::system_error);
}

}  // namespace
}  // namespace Vantrell
