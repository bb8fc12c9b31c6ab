// Secrets on a desktop. They go into the user's keyring. Where none runs, each lies in a file that only this user can
// read, apart from the preferences, and the log says so.
#pragma once

#include <filesystem>

#include "foundation/services/preferences.h"

namespace Vantrell {

class Keyring final : public ProtectedStore {
public:
    // The folder also tells the secrets of several installations apart.
    explicit Keyring(std::filesystem::path folder) : _folder(std::move(folder)) {}

    std::optional<std::string> Read(std::string_view name) override;
    void Write(std::string_view name, std::string_view secret) override;
    void Delete(std::string_view name) override;

private:
    std::filesystem::path FileOf(std::string_view name) const;

    std::filesystem::path _folder;
};

}  // namespace Vantrell
