// What makes sounds heard. It only obeys: what plays and how far it has come is known to the audio sources, so a game
// without a speaker behaves the same.
#pragma once

#include <memory>
#include <optional>

#include "foundation/services/service.h"

namespace Vantrell {

struct Recording;

struct VoiceSettings {
    float Volume = 1;
    float Pitch = 1;
    float Pan = 0;  // from -1, left, to 1; sounds with two channels keep their own
    bool Loop = false;

    bool operator==(const VoiceSettings&) const = default;
};

class Speaker {
public:
    using Voice = int;  // never given twice; one that has ended is ignored

    virtual ~Speaker() = default;
    virtual void Prepare(const std::shared_ptr<const Recording>&) {}  // it will be heard soon
    // Nothing while a long one is being decoded: ask again in the next frame.
    virtual std::optional<Voice> Start(std::shared_ptr<const Recording>, float /*fromSeconds*/, const VoiceSettings&) {
        return 0;
    }
    virtual void Change(Voice, const VoiceSettings&) {}
    virtual void Stop(Voice) {}

    static Speaker& Default();  // silent
};

// The machine's own, or the output of that name; a silent one, with a line in the log, when there is none.
std::unique_ptr<Speaker> OpenSpeaker(const char* outputName = nullptr);

}  // namespace Vantrell
