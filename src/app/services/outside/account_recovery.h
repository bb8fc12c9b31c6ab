// The prompt that a link with a recovery code opens. It replaces all screens, and each way out ends in a soft restart.
#pragma once

#include <string>

namespace Vantrell::Game {

class AccountRecovery {
public:
    static void Load(const std::string& recoveryCode);
    static void OnAccept(const std::string& recoveryCode);
};

}  // namespace Vantrell::Game
