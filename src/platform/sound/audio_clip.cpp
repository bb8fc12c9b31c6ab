/*
 * Loads sound files and decodes them with libsndfile from memory. Load opens a file just to check
 * it and to learn its channels, rate and length, then keeps the undecoded content in a Recording.
 * Decode opens that content anew with a decoder of its own, so calls on several threads share no
 * reading position.
 */
#include "platform/sound/audio_clip.h"

#include <algorithm>
#include <cstring>
#include <sndfile.h>

#include "foundation/log.h"
#include "foundation/services/data_files.h"
#include "platform/objects/object_fields.h"
#include "platform/scenes/data_reader.h"

namespace Vantrell {

const ObjectType<AudioClip> AudioClip::Type{"AudioClip", LoadedBy{&AudioClip::Load}};

namespace {

// A file in memory, as the decoder reads it.
struct Bytes {
    static sf_count_t Size(void* self) { return std::ssize(static_cast<Bytes*>(self)->all); }
    static sf_count_t Tell(void* self) { return static_cast<Bytes*>(self)->place; }
    // Stays within the content: in 100 bytes, -10 from the end gives 90 and +10 gives 100.
    static sf_count_t Seek(sf_count_t distance, int from, void* self) {
        const sf_count_t origin = from == SEEK_SET ? 0 : from == SEEK_CUR ? Tell(self) : Size(self);
        return static_cast<Bytes*>(self)->place = std::clamp<sf_count_t>(origin + distance, 0, Size(self));
    }
    static sf_count_t Read(void* target, sf_count_t count, void* self) {
        Bytes& bytes = *static_cast<Bytes*>(self);
        // Near the end fewer bytes are given than asked for, and at the end 0.
        count = std::min(count, Size(self) - bytes.place);
        std::memcpy(target, bytes.all.data() + bytes.place, count);
        bytes.place += count;
        return count;
    }

    // Not owned; the content must outlive the decoder.
    std::string_view all;
    sf_count_t place = 0;
};

// The order of the members matters: sf_open_virtual uses the three before sound, and sound is
// closed before they go.
struct OpenFile {
    explicit OpenFile(std::string_view content) : bytes{content} {}

    Bytes bytes;
    SF_VIRTUAL_IO reader{Bytes::Size, Bytes::Seek, Bytes::Read, nullptr, Bytes::Tell};
    SF_INFO info{};
    const std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> sound{sf_open_virtual(&reader, SFM_READ, &info, &bytes),
                                                            sf_close};
};

struct ClipFile {
    std::string path, content;
};

std::optional<ClipFile> ReadClipFile(std::string_view name) {
    // The first ending that has a file wins, so an .ogg hides a .wav of the same name.
    for (const char* ending : {".ogg", ".flac", ".wav"}) {
        std::string path = DataPath("sounds", name, ending);
        if (auto content = Current<DataFiles>().Read(path)) return ClipFile{std::move(path), std::move(*content)};
    }
    return {};
}

}  // namespace

// Also true for a file that Load would refuse.
bool AudioClip::Exists(std::string_view name) { return ReadClipFile(name).has_value(); }

std::unique_ptr<Asset> AudioClip::Load(const std::string& name) {
    std::optional<ClipFile> file = ReadClipFile(name);
    if (!file) return nullptr;
    const OpenFile open(file->content);
    if (!open.sound || open.info.channels > 2) {
        // Without an open sound there is no handle to ask, and sf_strerror takes null for the
        // error of the last failed opening.
        Core::Log::Loggers::Sound.Error("{0}: {1}", file->path,
                                        open.sound ? "more than two channels" : sf_strerror(nullptr));
        return nullptr;
    }
    auto clip = std::make_unique<AudioClip>();
    clip->_recording = std::make_shared<Recording>(
        Recording{open.info.channels, open.info.samplerate, open.info.frames, std::move(file->content)});
    return clip;
}

std::vector<int16_t> Recording::Decode() const {
    const OpenFile open(Content);
    std::vector<int16_t> values;
    values.reserve(Frames * Channels);
    // As floats, since compressed sounds may overshoot a little.
    float piece[4096];
    // The count asked for must be a multiple of the channels; 4096 suits both one and two.
    while (const sf_count_t count = sf_read_float(open.sound.get(), piece, std::ssize(piece))) {
        for (const float value : std::span(piece, count)) {
            // 0.5 becomes 16383. Without the clamp, 1.2 would give 39320, which an int16_t can't
            // hold.
            values.push_back(static_cast<int16_t>(std::clamp(value, -1.0f, 1.0f) * INT16_MAX));
        }
    }
    return values;
}

}  // namespace Vantrell
