// A recorded sound. The clip "Ui/Click" is data/sounds/ui/click with the ending .ogg, .flac or .wav. Its file is read
// when it is first named; the speaker has it decoded when it is first heard.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "platform/objects/asset.h"

namespace Vantrell {

struct Recording {
    std::vector<int16_t> Decode() const;  // on any thread; the channels take turns
    float GetLength() const { return static_cast<float>(Frames) / static_cast<float>(PerSecond); }  // seconds

    int Channels = 1;  // or 2
    int PerSecond = 44100;
    int64_t Frames = 0;
    std::string Content;  // of the file
};

class AudioClip final : public Asset {
public:
    static const ObjectType<AudioClip> Type;

    static bool Exists(std::string_view name);  // without decoding it

    float GetLength() const { return _recording->GetLength(); }
    const std::shared_ptr<const Recording>& GetRecording() const { return _recording; }

private:
    static std::unique_ptr<Asset> Load(const std::string& name);

    std::shared_ptr<const Recording> _recording;
};

}  // namespace Vantrell
