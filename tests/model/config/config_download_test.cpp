/*
 * Builds zip archives in memory, feeds them to the installer or to a fake web server, and reads
 * back what the configuration says afterwards. Each bundle carries its name twice, as the hash and
 * as the title of animal 1000, so one string such as "old old" shows whether both files come from
 * the same bundle. An installed bundle counts only after a reset, which is why the checks go
 * through a simulated restart. With nothing usable downloaded the answer is "shipped Fox". The
 * download tests drive a polled object by hand, alternating clock steps, updates and scripted
 * answers.
 */
#include "model/config/config_download.h"

#include <fstream>
#include <gmock/gmock.h>
#include <zip.h>

#include "model/config/application_config.h"
#include "model/config/config_bundle.h"
#include "model/season/battle_pass_configuration.h"
#include "model/store/store_configuration.h"
#include "support/fake_http.h"
#include "support/small_economy.h"

namespace Vantrell::Game {

namespace {

namespace fs = std::filesystem;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;
using Entries = std::vector<std::pair<std::string, std::string>>;

// Packs the entries through a file on disk and returns its bytes. The sources only point into the
// caller's strings, since the last argument of zip_source_buffer is 0, so the entries must outlive
// zip_close, which does the reading and writing. The file can be read only after that call.
std::string Zip(const Entries& entries, int method = ZIP_CM_DEFLATE) {
    TestDevice workshop;
    const fs::path path = workshop.PersistentFolder() / "bundle.zip";
    zip_t* archive = zip_open(path.c_str(), ZIP_CREATE, nullptr);
    for (const auto& [name, content] : entries) {
        const auto index = zip_file_add(
            archive, name.c_str(), zip_source_buffer(archive, content.data(), content.size(), 0), ZIP_FL_OVERWRITE);
        // With ZIP_CM_STORE the contents stand in the archive byte for byte, so a test can find
        // and alter them there.
        zip_set_file_compression(archive, index, method, 0);
    }
    zip_close(archive);
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

// The configuration of this name, and whatever else.
Entries FilesOf(const std::string& name, const Entries& more = {}) {
    // The hash file holds the bare name, without quotes, while the catalogue holds it in quotes. A
    // search for the quoted name therefore finds the catalogue.
    Entries entries{{"configHash.json", name},
                    {"storeConfig.json", R"({"Animals": {"1000": {"Title": ")" + name + R"("}}})"}};
    entries.insert(entries.end(), more.begin(), more.end());
    return entries;
}

class Bundle : public testing::Test, public SmallEconomy {
protected:
    Bundle() { Configure("Settings/NetworkConfig", R"({"ConfigBundleUrl": "https://files/"})"); }

    // The hash and the catalogue, as the next start of the program finds them.
    std::string AfterARestart() {
        // The reset drops what is in memory, so the reads below load the files anew. Without it
        // the values from before an installation would still be seen.
        Config::Reset();
        const std::string title = StoreConfiguration::GetAnimalName(1000);
        return ApplicationConfig::Instance().GetLocalConfigHash() + " " + title;
    }

    ConfigDownload Download(std::string hash) {
        return Config::DownloadConfigZip(
            std::move(hash), [this](float share) { progress = share; }, [this] { told += "success"; },
            [this] { told += "failure"; });
    }
    // Moves the clock in steps of a tenth of a second until a request is waiting or the download
    // is over. The division drops the remainder, so a result of 4 means 40 to 49 steps. As both
    // endings return a number, a caller that must tell them apart asks web.IsWaiting().
    int SecondsToTheNextRequest(ConfigDownload& download) {
        int tenths = 0;
        for (; download.Update() && !web.IsWaiting(); ++tenths) Clock.Advance(TimeSpan::FromMilliseconds(100));
        return tenths / 10;
    }

    FakeHttp web;
    float progress = -1;
    std::string told;
};

TEST_F(Bundle, ReplacesAllThatWasDownloadedBefore) {
    // The folder entry and the text file that is no JSON must not stop the installation. Passes 2
    // and 3 take the place of the shipped pass 1 rather than joining it.
    InstallConfigBundle("one", Zip(FilesOf("one", {{"BattlePass/", ""},
                                                   {"BattlePass/summer.json", R"({"id": 2})"},
                                                   {"BattlePass/spring.json", R"({"id": 3})"},
                                                   {"BattlePass/notes.txt", "?"}})));
    EXPECT_EQ(AfterARestart(), "one one");
    EXPECT_FALSE(Config::BattlePassConfig().GetBattlePass(1));
    EXPECT_TRUE(Config::BattlePassConfig().GetBattlePass(2) && Config::BattlePassConfig().GetBattlePass(3));

    // This bundle brings no passes, so those of the first must vanish and the shipped pass 1
    // return. The title stays "one" until the restart, because installing changes files and not
    // the configuration already loaded.
    InstallConfigBundle("two", Zip(FilesOf("two")));
    EXPECT_EQ(StoreConfiguration::GetAnimalName(1000), "one");
    EXPECT_EQ(AfterARestart(), "two two");
    EXPECT_TRUE(Config::BattlePassConfig().GetBattlePass(1));
    EXPECT_FALSE(Config::BattlePassConfig().GetBattlePass(2));
}

TEST_F(Bundle, ABrokenOrHostileOneChangesNothing) {
    InstallConfigBundle("old", Zip(FilesOf("old")));
    const fs::path outside = Device.PersistentFolder() / "outside";
    // Stored without compression, so that turning "new" into "dew" spoils only the content. The
    // archive's structure stays readable and the stored checksum no longer fits.
    std::string flipped = Zip(FilesOf("new"), ZIP_CM_STORE);
    flipped[flipped.find("\"new\"") + 1] = 'd';
    Entries countless;
    // Counts from 0 through 1000, which makes 1001 entries.
    for (int i = 0; i <= 1000; ++i) countless.emplace_back(std::to_string(i), "");
    // The cases go from bytes that are no archive, through names and sizes that are refused, to
    // contents that unpack well but can't serve as configuration. The two entries of 9 MiB are
    // blanks that pack into very little, so it is the unpacked size that counts.
    const std::pair<std::string, std::string> cases[] = {
        {"", "no zip archive"},
        {"<html>Please log in to this hotel's network</html>", "no zip archive"},
        {flipped, "CRC"},
        {Zip(FilesOf("new", {{"../../../outside", "!"}})), "leaves its folder"},
        {Zip(FilesOf("new", {{"BattlePass/../../Static/gameConfig.json", "{}"}})), "leaves its folder"},
        {Zip(FilesOf("new", {{outside, "!"}})), "leaves its folder"},
        {Zip(FilesOf("new", {{"..\\outside", "!"}})), "leaves its folder"},
        {Zip(FilesOf("new", {{"a", std::string(9 << 20, ' ')}, {"b", std::string(9 << 20, ' ')}})), "too large"},
        {Zip(countless, ZIP_CM_STORE), "1001 entries"},
        {Zip(FilesOf("new", {{"storeConfig.json/x", ""}})), "storeConfig.json"},
        {Zip(FilesOf("new", {{"clientSettings.json", R"({"ServerRegions": [)"}})), "clientSettings.json"},
        {Zip(FilesOf("new", {{"awards.json", std::string(100'000, '[')}})), "too deeply"},
        {Zip(FilesOf("new", {{"awards.json", "{}"}})), "runnersRoad.steps"},
        {Zip(FilesOf("new", {{"BattlePass/twin.json", R"({"id": 1})"}})), "another season pass"},
    };
    for (const auto& hostile : cases) {
        // A refusal alone isn't enough: the restart shows that the old bundle is still complete,
        // and the last check that nothing was written next to the configuration folder.
        EXPECT_THAT([&] { InstallConfigBundle("new", hostile.first); },
                    ThrowsMessage<std::exception>(HasSubstr(hostile.second)));
        EXPECT_EQ(AfterARestart(), "old old");
        EXPECT_FALSE(fs::exists(outside));
    }
}

TEST_F(Bundle, OneThatIsCutAnywhereIsRefused) {
    const std::string whole = Zip(FilesOf("new"));
    // Tries every proper prefix, from no bytes to all but the last. A zip file keeps its directory
    // at the end, so even a short cut damages it.
    for (size_t length = 0; length < whole.size(); ++length) {
        EXPECT_ANY_THROW(InstallConfigBundle("new", whole.substr(0, length))) << length;
    }
    EXPECT_EQ(AfterARestart(), "shipped Fox");
}

TEST_F(Bundle, WhatAKilledInstallationLeftBehindDoesNoHarm) {
    InstallConfigBundle("old", Zip(FilesOf("old")));
    const fs::path unpacked = Device.PersistentFolder() / "Downloads/Unpacked";
    fs::create_directories(unpacked / "Dynamic");
    // Half a file in the unpacking folder must not be read at the next start, which takes its
    // files from Config/Dynamic.
    std::ofstream(unpacked / "Dynamic/awards.json") << R"({"half)";
    EXPECT_EQ(AfterARestart(), "old old");

    // Imitates a stop in the middle of the exchange, with the old folder moved away and no new one
    // in its place. The start falls back to the shipped files, and the next installation has to
    // cope with the leftovers.
    fs::rename(Device.PersistentFolder() / "Config/Dynamic", unpacked / "Replaced");
    EXPECT_EQ(AfterARestart(), "shipped Fox");
    InstallConfigBundle("new", Zip(FilesOf("new")));
    EXPECT_EQ(AfterARestart(), "new new");
}

TEST_F(Bundle, FilesThatBreakLaterGiveWayToTheShippedOnes) {
    InstallConfigBundle("old", Zip(FilesOf("old")));
    // Leaves the 12 characters up to the blank after "Animals": and so no valid JSON. One broken
    // file makes the hash fall back too, which keeps files of different bundles from mixing.
    fs::resize_file(Config::GetWritePath("Dynamic/storeConfig"), 12);
    EXPECT_EQ(AfterARestart(), "shipped Fox");
    EXPECT_TRUE(Config::ConfigReadComplete);
    EXPECT_THAT(Log.Lines(), Contains(HasSubstr("Config file had errors. Try to use local files instead")));
}

TEST_F(Bundle, IsAskedForAgainAfterAWait) {
    ConfigDownload download = Download("new");
    EXPECT_EQ(SecondsToTheNextRequest(download), 0);
    web.Progress(0.5f);
    download.Update();
    EXPECT_EQ(progress, 0.5f);
    web.Fail("the connection was cut");
    // The second request comes after 4 seconds and the third after 1, so the wait gets shorter as
    // attempts run out.
    EXPECT_EQ(SecondsToTheNextRequest(download), 4);
    web.Answer(404);
    EXPECT_EQ(SecondsToTheNextRequest(download), 1);
    web.Answer(200, Zip(FilesOf("new")));
    // The second update runs only because the first returned false. It must return false as well
    // and not report success again.
    EXPECT_FALSE(download.Update() || download.Update());

    EXPECT_EQ(told, "success");
    EXPECT_EQ(web.Requests.back().Url, "https://files/new.zip");
    EXPECT_THAT(Log.Lines(), ElementsAre(HasSubstr("was cut attempts left 2"), HasSubstr("Code: 404 attempts left 1")));
    EXPECT_EQ(AfterARestart(), "new new");
}

TEST_F(Bundle, IsGivenUpAfterThreeAttempts) {
    Log.Allow({"no zip archive"});
    InstallConfigBundle("old", Zip(FilesOf("old")));
    ConfigDownload download = Download("new");
    // The answer has status 200 but is no archive, so a bad body uses up an attempt just as a
    // failed request does. The loop ends when the download is over without a new request.
    for (SecondsToTheNextRequest(download); web.IsWaiting(); SecondsToTheNextRequest(download)) web.Answer(200, "PK");
    EXPECT_EQ(web.Requests.size(), 3u);
    EXPECT_EQ(told, "failure");
    EXPECT_EQ(AfterARestart(), "old old");
}

TEST_F(Bundle, AHashThatLeadsElsewhereIsNeverAskedFor) {
    Log.Allow({"can't name a file"});
    for (const char* hash : {"", "../x", "a/b", "a\\b", "..", "a?b", "a#b", "a b", "a%2fb"}) {
        EXPECT_FALSE(Download(hash).Update()) << hash;
        // Empties the record for the next hash, so each one has to report its own failure exactly
        // once.
        EXPECT_EQ(std::exchange(told, ""), "failure");
    }
    EXPECT_TRUE(web.Requests.empty());
}

TEST_F(Bundle, AnAnswerToADownloadThatWasDroppedGoesNowhere) {
    // The temporary download dies at the end of this statement, after its request went out. The
    // late answer must neither call back nor install anything.
    Download("new").Update();
    web.Answer(200, Zip(FilesOf("new")));
    EXPECT_EQ(told, "");
    EXPECT_EQ(AfterARestart(), "shipped Fox");
}

}  // namespace

}  // namespace Vantrell::Game
