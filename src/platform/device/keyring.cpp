/*
 * Keeps each secret in the keyring through libsecret, or in a file of its own when the keyring is
 * away or refuses. The path of that file is also the key in the keyring, so all three operations
 * start with FileOf. A change to the folder or to the naming makes stored secrets unfindable.
 */
#include "platform/device/keyring.h"

#include <cstdlib>
#include <libsecret/secret.h>

#include "foundation/log.h"
#include "foundation/whole_file.h"

namespace Vantrell {

namespace {

// In the keyring a secret is found by the file that it would otherwise have.
const SecretSchema* Schema() {
    static const SecretSchema* const schema =
        secret_schema_new("Vantrell", SECRET_SCHEMA_NONE, "file", SECRET_SCHEMA_ATTRIBUTE_STRING, nullptr);
    return schema;
}

bool MayHaveKeyring() { return std::getenv("DBUS_SESSION_BUS_ADDRESS"); }

}  // namespace

std::filesystem::path Keyring::FileOf(std::string_view name) const {
    std::string file = "secret-";
    // Two hexadecimal digits a byte make any name fit for a file: "a/b" becomes "secret-612F62".
    // The cast keeps bytes above 127 from being formatted as negative numbers.
    for (const char letter : name) file += Format("{0:X2}", static_cast<uint8_t>(letter));
    return _folder / file;
}

// A file comes first: it was written while the keyring was away, so it is the newer one.
std::optional<std::string> Keyring::Read(std::string_view name) {
    const std::filesystem::path file = FileOf(name);
    if (auto secret = ReadWholeFile(file); secret || !MayHaveKeyring()) return secret;
    const std::unique_ptr<char, decltype(&secret_password_free)> secret(
        secret_password_lookup_sync(Schema(), nullptr, nullptr, "file", file.c_str(), nullptr), secret_password_free);
    return secret ? std::optional<std::string>(secret.get()) : std::nullopt;
}

void Keyring::Write(std::string_view name, std::string_view secret) {
    const std::filesystem::path file = FileOf(name);
    if (MayHaveKeyring() &&
        secret_password_store_sync(Schema(), SECRET_COLLECTION_DEFAULT, "Vantrell", std::string(secret).c_str(),
                                   nullptr, nullptr, "file", file.c_str(), nullptr)) {
        // An older file has to go once the keyring has the secret, since Read would prefer it to
        // the new one.
        RemoveWholeFile(file);
    } else if (ReplaceWholeFile(file, secret)) {
        Core::Log::Loggers::System.Info("There is no keyring, so {0} lies in a file that only you can read.", name);
    }
}

void Keyring::Delete(std::string_view name) {
    const std::filesystem::path file = FileOf(name);
    // Either place may hold the secret, so both are cleared.
    RemoveWholeFile(file);
    if (MayHaveKeyring()) secret_password_clear_sync(Schema(), nullptr, nullptr, "file", file.c_str(), nullptr);
}

}  // namespace Vantrell
