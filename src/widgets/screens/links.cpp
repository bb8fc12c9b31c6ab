// For scene files: where a click leads. The button's "onPress" names the operation.
//   {"template": "Widgets/Button", "id": "shop", "onPress": "#shop.OnClick",
//    "components": [{"component": "OpenSceneOnClick", "_sceneName": "Shop", "_additive": true}]}
#include "foundation/plain_log.h"
#include "foundation/services/data_files.h"
#include "platform/device/application.h"
#include "platform/frame/world.h"
#include "platform/objects/object_fields.h"
#include "platform/scenes/data_reader.h"
#include "widgets/button/qelm_button.h"
#include "widgets/screens/screen_arguments.h"

namespace Vantrell::Game {

// Opens the scene that the scene file names. A name that SceneManager knows as a screen goes
// first, then any other scene that has a data file, and a name that is neither is logged.
class OpenSceneOnClick final : public Component {
public:
    static const ObjectType<OpenSceneOnClick> Type;

    void OnClick() {
        if (const auto scene = SceneManager::TryGetScene(_sceneName)) {
            SceneManager::Load(*scene, _additive, false);
        } else if (Current<DataFiles>().Read(DataPath("scenes", _sceneName))) {  // no screen, such as a tool
            // A scene of this kind that is already open is left as it is, so a second click
            // doesn't load it twice.
            if (!Current<World>().Scenes.Find(_sceneName))
                SceneManager::Load(_sceneName, _additive ? LoadMode::Additive : LoadMode::Single, false);
        } else {
            Core::Log::WriteLine(
                Core::Log::Severity::Error,
                Format("Tried to load scene with name '{0}' from object: {1}", _sceneName, GetObject()->Name));
        }
    }

private:
    // Reports a wrong name as a mistake in the scene file, before anyone clicks. It looks for the
    // data file alone, so the name of a known screen needs one too.
    void Check(JsonMistakes& mistakes) const {
        if (!Current<DataFiles>().Read(DataPath("scenes", _sceneName)))
            mistakes.Add("_sceneName", Format("there is no scene {0}", _sceneName));
    }

    std::string _sceneName;
    // Unless the scene file sets this, the new scene is loaded in place of what is open.
    bool _additive = false;
};

const ObjectType<OpenSceneOnClick> OpenSceneOnClick::Type{
    "OpenSceneOnClick",
    Required<&OpenSceneOnClick::_sceneName>(),
    Field<&OpenSceneOnClick::_additive>(),
    Operation<&OpenSceneOnClick::OnClick>(),
    CheckedBy<&OpenSceneOnClick::Check>(),
};

// Clears the way back to the listed screens in one click. Scenes are listed as Scene values, so
// one that is known only by its name can't be excepted.
class CloseAllScenesExceptOnClick final : public Component, public ClosesOnClick {
public:
    static const ObjectType<CloseAllScenesExceptOnClick> Type;
    void OnClick() { SceneManager::UnloadAllExcept(_exceptions); }

private:
    std::vector<Scene> _exceptions;
};

const ObjectType<CloseAllScenesExceptOnClick> CloseAllScenesExceptOnClick::Type{
    "CloseAllScenesExceptOnClick",
    Field<&CloseAllScenesExceptOnClick::_exceptions>(),
    Operation<&CloseAllScenesExceptOnClick::OnClick>(),
};

// Opens the social screen at a given category, which travels with the request as the screen's
// arguments.
class OpenSocialAtCategory final : public Component {
public:
    static const ObjectType<OpenSocialAtCategory> Type;
    void Open() { OpenScreen(SocialArguments{_category}, _additive ? LoadMode::Additive : LoadMode::Single); }

private:
    SocialCategory _category = SocialCategory::None;
    // The default is the reverse of that in OpenSceneOnClick: unless told otherwise, this opens
    // over the current screen.
    bool _additive = true;
};

const ObjectType<OpenSocialAtCategory> OpenSocialAtCategory::Type{
    "OpenSocialAtCategory",
    Field<&OpenSocialAtCategory::_category>(),
    Field<&OpenSocialAtCategory::_additive>(),
    Operation<&OpenSocialAtCategory::Open>(),
};

class OpenWebsite final : public Component {
public:
    static const ObjectType<OpenWebsite> Type;

    void OnClick() {
        // Without an address the click does nothing, and nothing is logged.
        if (!url.empty()) Current<Application>().OpenAddress(url);
    }

    // Registered by its member, as the other fields are, so scene files write it without the
    // leading underscore.
    std::string url;
};

const ObjectType<OpenWebsite> OpenWebsite::Type{
    "OpenWebsite",
    Field<&OpenWebsite::url>(),
    Operation<&OpenWebsite::OnClick>(),
};

}  // namespace Vantrell::Game
