// For as long as this lives, the game uses the real parts of this machine instead of those that do nothing or forget.
// A program makes it after its window and before its world.
#pragma once

#include "foundation/services/device.h"
#include "platform/device/application.h"
#include "platform/device/keyring.h"
#include "platform/device/saved_preferences.h"
#include "platform/device/web_client.h"
#include "platform/sound/speaker.h"

namespace Vantrell {

class Desktop {
public:
    SavedPreferences& GetPreferences() { return _preferences; }

private:
    SavedPreferences _preferences{Current<Device>().PersistentFolder() / "preferences.json"};
    Keyring _keyring{Current<Device>().PersistentFolder()};
    WebClient _web;
    DesktopApplication _application;
    std::unique_ptr<Speaker> _speaker = OpenSpeaker();

    Use<Preferences> _usePreferences{_preferences};
    Use<ProtectedStore> _useKeyring{_keyring};
    Use<Http> _useWeb{_web};
    Use<Application> _useApplication{_application};
    Use<Speaker> _useSpeaker{*_speaker};
};

}  // namespace Vantrell
