// Gives the model sound, analytics and the operators' remote values for as long as this lives. Make it after the world.
#pragma once

#include "model/hooks.h"
#include "model/remote_config.h"

namespace Vantrell::Game {

class ServicesForModel final : RemoteConfigSource {
public:
    explicit ServicesForModel(Hooks& hooks);

private:
    std::optional<int> GetInt(std::string_view key) override;
    std::optional<bool> GetBool(std::string_view key) override;

    Use<RemoteConfigSource> _use{*this};
};

}  // namespace Vantrell::Game
