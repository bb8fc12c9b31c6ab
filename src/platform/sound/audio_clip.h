// A recorded sound. The clip "Ui/Click" is data/sounds/ui/click with the ending .ogg, .flac or .wav; it is decoded
// whole when it is first named.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/objects/asset.h"

namespace Vantrell {

struct Samples {
    int Channels = 1;  // or 2
    int PerSecond = 44100;
    std::vector<int16_t> Values;  // the channels take turns
};

class AudioClip final : public Asset {
public:
    static const ObjectType<AudioClip> Type;

    static bool Exists(std::string_view name);  // without decoding it

    float GetLength() const;  // seconds
    const std::shared_ptr<const Samples>& GetSamples() const { return _samples; }

private:
    static std::unique_ptr<Asset> Load(const std::string& name);

    std::shared_ptr<const Samples> _samples;
};

}  // namespace Vantrell
