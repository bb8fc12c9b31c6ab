/*
 * Answers from SDL, ICU and uname what the game asks of a desktop. An address goes first through
 * OpenAddress, which looks at its prefix, and only then to the virtual Open, which here hands it
 * to SDL.
 */
#include "platform/device/application.h"

#include <SDL2/SDL.h>
#include <sys/utsname.h>
#include <unicode/locid.h>

#include "foundation/log.h"

namespace Vantrell {

using Core::Log::Loggers;

void Application::OpenAddress(std::string_view address) {
    if (address.starts_with("https://") || address.starts_with("http://") || address.starts_with("mailto:")) {
        Open(address);
    } else {
        Loggers::System.Warn("This is no address of the web or of mail: {0}", address);
    }
}

std::string_view DesktopApplication::PlatformName() { return SDL_GetPlatform(); }

std::string DesktopApplication::SystemLanguage() {
    icu::UnicodeString name;
    std::string text;
    return icu::Locale::getDefault().getDisplayLanguage(icu::Locale::getEnglish(), name).toUTF8String(text);
}

std::string DesktopApplication::ProcessorType() {
    utsname system{};
    uname(&system);
    return system.machine;
}

void DesktopApplication::CopyToClipboard(std::string_view text) { SDL_SetClipboardText(std::string(text).c_str()); }

std::string DesktopApplication::ReadClipboard() {
    // SDL allocates this text, so SDL_free has to release it, after the return below has copied it
    // into a string.
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

bool DesktopApplication::HasTouchScreen() {
    for (int i = 0; i < SDL_GetNumTouchDevices(); ++i) {
        // Only a direct device is a screen under the finger. A touchpad is an indirect one and
        // doesn't count.
        if (SDL_GetTouchDeviceType(SDL_GetTouchDevice(i)) == SDL_TOUCH_DEVICE_DIRECT) return true;
    }
    return false;
}

void DesktopApplication::KeepAwake() { SDL_DisableScreenSaver(); }

void DesktopApplication::Open(std::string_view address) {
    if (SDL_OpenURL(std::string(address).c_str()) != 0) Loggers::System.Warn("No browser opens: {0}", SDL_GetError());
}

}  // namespace Vantrell
