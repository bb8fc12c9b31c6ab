/*
 * Finds the hash of the local configuration, and the version that app and server have in common.
 */
#include "model/config/application_config.h"

#include "foundation/semantic_version_string.h"
#include "foundation/services/device.h"
#include "model/config/config.h"

namespace Vantrell::Game {

void ApplicationConfig::LoadLocalConfigHash() { _localConfigHash = Config::GetText("Dynamic/configHash").value_or(""); }

const std::string& ApplicationConfig::GetLocalConfigHash() {
    // A missing hash stays empty, so it is looked up again at the next call.
    if (_localConfigHash.empty()) LoadLocalConfigHash();
    return _localConfigHash;
}

std::string ApplicationConfig::GetClampedVersion() const {
    using Util::SemanticVersionString;
    const std::string app = Current<Device>().AppVersion();
    const SemanticVersionString server(_serverVersion);
    // The initial 0.0.0 counts as no server version. Server 1.4.0 with app 1.5.0 gives 1.4.0.
    return server > SemanticVersionString() ? SemanticVersionString::Min(server, app).ToString() : app;
}

}  // namespace Vantrell::Game
