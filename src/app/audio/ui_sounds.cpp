#include "app/audio/ui_sounds.h"

#include <map>

#include "foundation/log.h"
#include "foundation/text/misspelling.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "platform/sound/audio_source.h"

namespace Vantrell::Game {

namespace {

class UiSounds final : public Asset {
public:
    static const ObjectType<UiSounds> Type;

    static AudioClip* FindClip(std::string_view tag) {
        const UiSounds* sounds = Get();
        if (!sounds) return nullptr;
        const auto found = sounds->_clips.find(tag);
        return found == sounds->_clips.end() ? nullptr : found->second.Get();
    }
    static std::string HintAtTag(std::string_view tag) { return Get() ? DidYouMeanKey(tag, Get()->_clips) : ""; }

private:
    static const UiSounds* Get() { return FindAsset<UiSounds>("Audio/UiSounds"); }

    std::map<std::string, Ref<AudioClip>, std::less<>> _clips;  // by tag
};
const ObjectType<UiSounds> UiSounds::Type{"UiSounds", Field<&UiSounds::_clips>()};

struct Sources {
    Ref<SceneObject> holder;
};

AudioSource& TakeSilentSource() {
    Ref<SceneObject>& holder = InWorld<Sources>().holder;
    if (!holder) {
        holder = SceneObject::Create("UiSounds");
        holder->SurviveSceneLoads();
    }
    for (AudioSource* source : holder->GetComponents<AudioSource>()) {
        if (!source->IsPlaying()) return *source;
    }
    return *holder->AddComponent<AudioSource>();
}

}  // namespace

void CheckSoundTag(const std::string& tag) {
    if (!UiSounds::FindClip(tag))
        throw std::runtime_error("there is no sound with the tag " + tag + UiSounds::HintAtTag(tag));
}

void PlayUiSound(std::string_view tag) {
    AudioClip* clip = UiSounds::FindClip(tag);
    if (!clip) return Core::Log::Loggers::Sound.Warn("There is no sound with the tag {0}", tag);
    AudioSource& source = TakeSilentSource();
    source.Clip = clip;
    source.Play();
}

}  // namespace Vantrell::Game
