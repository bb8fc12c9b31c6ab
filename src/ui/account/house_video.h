// The rewarded videos of a desktop, for as long as this lives: five seconds of our own, in the scene "HouseVideo".
// Who closes it sooner gets nothing.
#pragma once

#include "platform/device/mobile_services.h"

namespace Vantrell::Game {

class HouseVideos final : public Advertisements {
public:
    bool IsAvailable() const override { return true; }
    bool IsVideoReady() override { return true; }
    void ShowVideo(std::string_view placement) override;

private:
    Use<Advertisements> _use{*this};
};

}  // namespace Vantrell::Game
