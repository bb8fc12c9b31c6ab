/*
 * Shows a short message as a scene of its own. Load leaves the term and its parameters in the
 * world's NextFloatMessage and then loads the scene, which picks them up in OnCreate, so they have
 * to be stored first. Clicks on a spawner and the model's hook both end in Load.
 */
#include "widgets/popups/float_message.h"

#include "app/screens/scene_manager.h"
#include "foundation/log.h"
#include "model/hooks.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "platform/text/languages.h"

namespace Vantrell::Game {

namespace {

struct NextFloatMessage {
    bool operator==(const NextFloatMessage&) const = default;

    std::string term;
    ByName<std::string> parameters;
};

}  // namespace

const ObjectType<FloatMessageScene> FloatMessageScene::Type{
    "FloatMessageScene",
    BaseScene::Type,
    Required<&FloatMessageScene::_floatMessage>(),
    Operation<&FloatMessageScene::UnloadScene>(),
};

const ObjectType<FloatMessageSpawner> FloatMessageSpawner::Type{
    "FloatMessageSpawner",
    Required<&FloatMessageSpawner::_messageTerm>(),
    Field<&FloatMessageSpawner::_localizationParams>(),
    Operation<&FloatMessageSpawner::OnClick>(),
};

void FloatMessageScene::Load(std::string_view messageTerm, const TermParameters& params) {
    // An unknown term is only logged; the message is still shown.
    if (!IsKnownTerm(messageTerm)) Core::Log::Loggers::Game.Error("Missing term {0}", messageTerm);
    NextFloatMessage& next = InWorld<NextFloatMessage>();
    // This copy is what the merged message is compared with. The same term and values again skip
    // the unloading, while any difference removes the old scene, so that OnCreate can read the new
    // message.
    const NextFloatMessage last = next;
    next.term = messageTerm;
    for (const auto& [name, value] : params) next.parameters[name] = value;
    if (next != last) SceneManager::Unload(Scene::FloatMessage);
    SceneManager::Load(Scene::FloatMessage);
}

void FloatMessageScene::OnCreate() {
    const NextFloatMessage& next = InWorld<NextFloatMessage>();
    _floatMessage->SetTerm(next.term);
    _floatMessage->SetParameters({next.parameters.begin(), next.parameters.end()});
}

// The animation also ends as another message takes this one's place, which then has to stay.
void FloatMessageScene::UnloadScene() {
    if (IsWorking()) SceneManager::Unload(Scene::FloatMessage);
}

void FloatMessageSpawner::OnClick() {
    FloatMessageScene::Load(_messageTerm, {_localizationParams.begin(), _localizationParams.end()});
}

// The hook passes no parameters, so a term with placeholders gets the values that earlier messages
// left.
void ConnectWidgetsToModel(Hooks& hooks) {
    hooks.ShowFloatMessage = [](std::string_view term) { FloatMessageScene::Load(term); };
}

}  // namespace Vantrell::Game
