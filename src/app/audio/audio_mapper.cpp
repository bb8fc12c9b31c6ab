/*
 * Finds the set of clips that belongs to a tag. Loading fills a map from tags to pointers, AddTag
 * can extend it later, and a lookup tries this map before it resolves a powerup's type through the
 * kinds. The pointers lead into _sounds and into sets that callers own, so none of these may move
 * while the map is in use.
 */
#include "app/audio/audio_mapper.h"

#include <algorithm>
#include <charconv>
#include <set>

#include "foundation/format.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

constexpr auto QelmAudioMapper::PowerupKind::Fields() {
    return FieldList(Field<&PowerupKind::Name>(), Field<&PowerupKind::Like>(), Field<&PowerupKind::Types>());
}

const ObjectType<QelmAudioMapper> QelmAudioMapper::Type{
    "QelmAudioMapper",
    Field<&QelmAudioMapper::_sounds>(),
    Field<&QelmAudioMapper::_powerupKinds>(),
    CheckedBy<&QelmAudioMapper::Check>(),
};

void QelmAudioMapper::OnLoad() {
    // A new load also drops the tags that AddTag and AddTags brought in.
    _audioByTag.clear();
    for (RandomAudio& set : _sounds) AddTag(set);
}

void QelmAudioMapper::AddTag(RandomAudio& set) {
    // The first set with a tag keeps it, as emplace leaves an existing entry alone.
    if (!set.Tag.empty()) _audioByTag.emplace(set.Tag, &set);
}

void QelmAudioMapper::AddTags(SoundDictionary& dictionary) {
    for (SoundDictionary::SoundPair& pair : dictionary.SoundPairs) AddTag(pair.Clips);
}

RandomAudio* QelmAudioMapper::GetByTag(std::string_view tag) const {
    if (const auto found = _audioByTag.find(tag); found != _audioByTag.end()) return found->second;
    return IsPowerupTag(tag) ? FindPowerupSet(tag) : nullptr;
}

RandomAudio* QelmAudioMapper::FindPowerupSet(std::string_view tag) const {
    if (_powerupKinds.empty()) return nullptr;
    int type = 0;
    const char* end = tag.data() + tag.size();
    // For "7001_hit" the type is 7001 and the suffix "_hit".
    const std::string suffix(std::from_chars(tag.data(), end, type).ptr, end);

    auto kind =
        std::ranges::find_if(_powerupKinds, [&](const auto& one) { return std::ranges::count(one.Types, type); });
    if (kind == _powerupKinds.end()) kind = _powerupKinds.begin();
    while (true) {
        if (const auto found = _audioByTag.find(kind->Name + suffix); found != _audioByTag.end()) return found->second;
        // The search covers just the kinds above this one, so each round moves towards the front
        // and the loop must end. If Like isn't found there, the result is kind itself.
        const auto model = std::ranges::find(_powerupKinds.begin(), kind, kind->Like, &PowerupKind::Name);
        if (model == kind) return nullptr;
        kind = model;
    }
}

std::vector<std::string> QelmAudioMapper::GetAllTags() const {
    std::vector<std::string> tags;
    for (const auto& [tag, set] : _audioByTag) tags.push_back(tag);
    return tags;
}

void QelmAudioMapper::Check(JsonMistakes& mistakes) const {
    std::set<std::string> tags, kinds;
    for (const RandomAudio& set : _sounds) {
        if (!tags.insert(set.Tag).second) mistakes.Add("_sounds", "two sets have the tag " + set.Tag);
        if (set.Clips.empty()) mistakes.Add("_sounds", set.Tag + " has no clip");
    }
    std::set<int> types;
    for (const PowerupKind& kind : _powerupKinds) {
        if (!kind.Like.empty() && !kinds.contains(kind.Like))
            mistakes.Add("_powerupKinds", Format("{0} is like {1}, which isn't above it", kind.Name, kind.Like));
        // Added after the test above, so that a kind which is like itself is reported too.
        kinds.insert(kind.Name);
        for (const int type : kind.Types) {
            if (!types.insert(type).second) mistakes.Add("_powerupKinds", Format("{0} is of two kinds", type));
        }
    }
}

}  // namespace Vantrell::Game
