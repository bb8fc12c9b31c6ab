// A player of whom nothing is known yet, on a new device: what FreshModel and TestGame have in common.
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
#include "support/memory_files.h"
#include "support/temporary_folder.h"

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

class FreshPlayer {
public:
    // Puts a file of the configuration in place. It counts from the next use of Config on.
    void Configure(std::string_view filename, std::string_view json) {
        _files->Files["Config/" + std::string(filename) + ".json"] = json;
        Config::Reset();
    }

    // The player is in this experiment and no other; its parameters are a JSON object.
    void TakePartIn(std::string experiment, std::string_view parameters) {
        const Group group{0, 0, 100, ReadJson<decltype(Group::Parameters)>(parameters, experiment)};
        Storage::Abba->SetExperiments({{std::move(experiment), group, false}});
    }

    // The app is closed and opened again.
    void Restart() { Storage::Clear(); }

    MemoryPreferences Preferences;
    MemorySecrets Secrets;
    TestDevice Device;
    Game::Hooks Hooks;
    AuthoredRecords Records;

protected:
    ~FreshPlayer() {
        Preferences.DeleteAll();  // or the emptied model would read them once more
        Forget();
    }

    // Once clock and files are in place.
    void Begin(MemoryFiles& files) {
        _files = &files;
        Forget();
    }

private:
    static void Forget() {
        Config::Reset();
        Storage::Clear();
    }

    MemoryFiles* _files = nullptr;
    Use<Vantrell::Preferences> _preferences{Preferences};
    Use<ProtectedStore> _secrets{Secrets};
    Use<Vantrell::Device> _device{Device};
    Use<Game::Hooks> _hooks{Hooks};
    Use<AuthoredRecords> _records{Records};
};

}  // namespace Vantrell::Game
