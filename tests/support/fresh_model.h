// A player of whom nothing is known yet, on a new device, with the smallest configuration:
//   FreshModel model;
//   model.Configure("Static/gameConfig", R"({"MaxAnimalLevel": 10})");
//   Storage::Account->SetLevel(3);
//   model.Clock.Advance(TimeSpan::FromDays(1));
// What a test changes here is gone with it. Handlers of static events are not: keep their Subscription in the test.
#pragma once

#include <filesystem>

#include "foundation/services/device.h"
#include "foundation/services/preferences.h"
#include "model/account/experiments.h"
#include "model/config/authored_records.h"
#include "model/config/config.h"
#include "model/hooks.h"
#include "model/remote_config.h"
#include "model/storage.h"
#include "support/known_texts.h"
#include "support/log_capture.h"
#include "support/memory_files.h"
#include "support/temporary_folder.h"
#include "support/test_clock.h"

namespace Vantrell::Game {

class MemorySecrets : public ProtectedStore {
public:
    std::optional<std::string> Read(std::string_view name) override {
        const auto secret = Secrets.find(name);
        return secret == Secrets.end() ? std::nullopt : std::optional(secret->second);
    }
    void Write(std::string_view name, std::string_view secret) override { Secrets[std::string(name)] = secret; }
    void Delete(std::string_view name) override { Secrets.erase(std::string(name)); }

    std::map<std::string, std::string, std::less<>> Secrets;
};

// Its folder is made when it is first asked for, and deleted in the end.
class TestDevice : public Device {
public:
    std::string UniqueIdentifier() override { return "this device"; }
    int SystemMemoryInMegabytes() override { return Memory; }
    std::string AppVersion() override { return Version; }
    std::filesystem::path PersistentFolder() override { return (_folder ? *_folder : _folder.emplace()).Path; }

    int Memory = 4096;
    std::string Version = "1.0.0";

private:
    std::optional<TemporaryFolder> _folder;
};

class FreshModel {
public:
    FreshModel() {
        Config::Reset();
        Storage::Clear();
    }
    ~FreshModel() {
        Config::Reset();
        Storage::Clear();
    }

    // Puts a file of the configuration in place. It counts from the next use of Config on.
    void Configure(std::string_view filename, std::string_view json) {
        Files.Files["Config/" + std::string(filename) + ".json"] = json;
        Config::Reset();
    }

    // The player is in this experiment and no other; its parameters are a JSON object.
    void TakePartIn(std::string experiment, std::string_view parameters) {
        const Group group{0, 0, 100, ReadJson<decltype(Group::Parameters)>(parameters, experiment)};
        Storage::Abba->SetExperiments({{std::move(experiment), group, false}});
    }

    // The app is closed and opened again.
    void Restart() { Storage::Clear(); }

    LogCapture Log;
    TestClock Clock;
    KnownTexts Texts;
    MemoryPreferences Preferences;
    MemorySecrets Secrets;
    TestDevice Device;
    Game::Hooks Hooks;
    AuthoredRecords Records;
    MemoryFiles Files{{{"Config/Dynamic/awards.json", "{}"},
                       {"Config/Dynamic/clientSettings.json", "{}"},
                       {"Config/Dynamic/configHash.json", "shipped"},
                       {"Config/Dynamic/storeConfig.json", "{}"},
                       {"Config/Settings/ApplicationConfig.json", "{}"},
                       {"Config/Settings/NetworkConfig.json", "{}"},
                       {"Config/Static/gameConfig.json", "{}"},
                       {"Config/Static/quests.json", "{}"}}};

private:
    Use<Vantrell::Preferences> _preferences{Preferences};
    Use<ProtectedStore> _secrets{Secrets};
    Use<Vantrell::Device> _device{Device};
    Use<Game::Hooks> _hooks{Hooks};
    Use<AuthoredRecords> _records{Records};
};

}  // namespace Vantrell::Game
