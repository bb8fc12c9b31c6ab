// The catalogue of all sounds, the asset "Audio/Sounds": it leads from a tag to a set of clips.
// A powerup's tags are its type and a suffix, such as "7001_hit". Types that sound alike are one kind: the set is then
// that of "Saw_hit" or, where the kind has none, that of the kind which it is like. Most suffixes of a type are silent.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "app/audio/random_audio.h"
#include "platform/objects/asset.h"

namespace Vantrell {
class JsonMistakes;
}

namespace Vantrell::Game {

class QelmAudioMapper final : public Asset {
public:
    static const ObjectType<QelmAudioMapper> Type;
    static QelmAudioMapper* Singleton() { return FindAsset<QelmAudioMapper>("Audio/Sounds"); }

    RandomAudio* GetByTag(std::string_view tag) const;  // null when there is none
    bool HasTag(std::string_view tag) const { return GetByTag(tag) != nullptr; }
    std::vector<std::string> GetAllTags() const;
    static bool IsPowerupTag(std::string_view tag) { return !tag.empty() && tag[0] >= '0' && tag[0] <= '9'; }

    // Further sets, which must outlive the catalogue. One without a tag is skipped.
    void AddTag(RandomAudio& set);
    void AddTags(SoundDictionary& dictionary);

private:
    struct PowerupKind {
        std::string Name;
        std::string Like;  // a kind further up in the list
        std::vector<int> Types;
        static constexpr auto Fields();
    };

    void OnLoad() override;
    void Check(JsonMistakes& mistakes) const;
    RandomAudio* FindPowerupSet(std::string_view tag) const;

    std::vector<RandomAudio> _sounds;
    std::vector<PowerupKind> _powerupKinds;  // the first is also that of all types which none names

    std::map<std::string, RandomAudio*, std::less<>> _audioByTag;
};

}  // namespace Vantrell::Game
