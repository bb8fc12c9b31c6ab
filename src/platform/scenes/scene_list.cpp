/*
 * Queues requests to load and close scenes and carries them out when ApplyRequests runs. Load and
 * Unload put a Request at the end of _requests, and the SceneLoad that a caller gets shares its
 * Request, so it shows progress, failure and cancelling. For a load, Read fetches the content,
 * then Open attaches the roots and raises OnLoaded; Close destroys a scene's objects and raises
 * OnUnloaded. Opened scenes belong to _scenes, while _active and Request::closing merely point at
 * them, so Close has to clear up both.
 */
#include "platform/scenes/scene_list.h"

#include <algorithm>

#include "foundation/log.h"
#include "foundation/services/data_files.h"
#include "platform/frame/raise_safely.h"
#include "platform/frame/world.h"
#include "platform/objects/object_life.h"
#include "platform/scenes/data_reader.h"

namespace Vantrell {

using Core::Log::Loggers;

LoadedScene::LoadedScene(std::string name, int index) : _name(std::move(name)), _index(index) {}
// Defined here because the header only declares SceneObject, and destroying _roots needs the full
// type.
LoadedScene::~LoadedScene() = default;

std::vector<SceneObject*> LoadedScene::GetRoots() const {
    std::vector<SceneObject*> roots;
    roots.reserve(_roots.size());
    for (const auto& root : _roots) roots.push_back(root.get());
    return roots;
}

// A load, or the closing of a scene that was open when it was asked for.
struct SceneLoad::Request {
    std::string name;
    LoadMode mode = LoadMode::Additive;
    bool isInBackground = false;
    bool isHeld = false;
    // Set by Read once content is filled. A background load is then opened by a later
    // ApplyRequests.
    bool isReady = false;
    bool isOver = false;
    LoadedScene* closing = nullptr;
    DataReader::Scene content;
};

bool SceneLoad::IsDone() const { return !_request || _request->isOver; }
float SceneLoad::GetProgress() const { return IsDone() ? 1 : _request->isReady ? 0.9f : 0; }
void SceneLoad::AllowActivation() {
    if (_request) _request->isHeld = false;
}

SceneList::SceneList() : _persistent(std::make_unique<LoadedScene>("", -1)) {}
SceneList::~SceneList() = default;

SceneLoad SceneList::Load(std::string_view name, LoadMode mode) {
    SceneLoad load;
    load._request = std::make_shared<SceneLoad::Request>();
    load._request->name = name;
    load._request->mode = mode;
    _requests.push_back(load._request);
    return load;
}

SceneLoad SceneList::LoadInBackground(std::string_view name, LoadMode mode, Activation activation) {
    SceneLoad load = Load(name, mode);
    load._request->isInBackground = true;
    load._request->isHeld = activation == Activation::Held;
    return load;
}

// An open scene is marked at once, so Find passes over it from now on. With "Race" open twice, two
// calls close both, and a third returns false unless a load of "Race" waits.
bool SceneList::Unload(std::string_view name) {
    if (LoadedScene* open = Find(name)) {
        open->_isClosing = true;
        auto request = std::make_shared<SceneLoad::Request>();
        request->closing = open;
        _requests.push_back(std::move(request));
        return true;
    }
    // Cancelling also sets isOver: the caller's handle then reports the load as done, and a pass
    // of ApplyRequests that has already copied the queue skips it.
    const auto waiting = std::ranges::find_if(_requests, [&](const auto& request) {
        return !request->closing && !request->isOver && Json::EqualInAnyCase(request->name, name);
    });
    if (waiting == _requests.end()) return false;
    (*waiting)->isOver = true;
    _requests.erase(waiting);
    return true;
}

LoadedScene* SceneList::Find(std::string_view name) const {
    for (const auto& scene : _scenes) {
        if (!scene->_isClosing && Json::EqualInAnyCase(scene->_name, name)) return scene.get();
    }
    return nullptr;
}

// A copy, so that scenes can be closed while a caller walks it. Scenes that wait for their closing
// are still in it.
std::vector<LoadedScene*> SceneList::GetAll() const {
    std::vector<LoadedScene*> scenes;
    for (const auto& scene : _scenes) scenes.push_back(scene.get());
    return scenes;
}

LoadedScene& SceneList::GetActive() {
    if (!_active) _active = _scenes.emplace_back(std::make_unique<LoadedScene>("", -1)).get();
    return *_active;
}

void SceneList::ApplyRequests() {
    // What is asked for meanwhile waits for the next frame.
    for (const auto& request : std::vector(_requests.begin(), _requests.end())) {
        // An earlier request of this same pass may have cancelled this one, through Unload or
        // Close.
        if (request->isOver) continue;
        if (request->isInBackground && !request->isReady) {
            Read(*request);  // appears in the next frame at the earliest
            continue;
        }
        // A held load stays in the queue but doesn't hold up the requests behind it.
        if (request->isHeld) continue;
        // Done before the work starts, so that a listener that calls Unload can't take this
        // request for a load that still waits.
        request->isOver = true;
        _requests.remove(request);
        if (request->closing) {
            Close(*request->closing);
        } else if (request->isReady || Read(*request)) {
            Open(*request);
        }
    }
}

bool SceneList::Read(SceneLoad::Request& request) {
    DataReader reader(DataPath("scenes", request.name));
    request.isReady = reader.Open();
    if (request.isReady) {
        request.content = reader.ReadScene();
    } else {
        Loggers::Scene.Error("There is no scene {0}", request.name);
        request.isOver = true;
        // A background load is still queued here; for a direct one ApplyRequests has already
        // removed it. As Open is never reached, a failed Single load leaves the other scenes open.
        _requests.remove_if([&](const auto& waiting) { return waiting.get() == &request; });
    }
    return request.isReady;
}

void SceneList::Open(SceneLoad::Request& request) {
    const auto files = Current<DataFiles>().List("scenes");
    const auto place = std::ranges::find(files, DataPath("scenes", request.name));
    const int index = place == files.end() ? -1 : static_cast<int>(place - files.begin());

    if (request.mode == LoadMode::Single) {
        for (LoadedScene* scene : GetAll()) Close(*scene);
        for (LoadedScene* scene : GetAll()) Close(*scene);  // what listeners have made meanwhile
    }
    std::string& name = request.content.name;
    LoadedScene& scene =
        *_scenes.emplace_back(std::make_unique<LoadedScene>(name.empty() ? request.name : std::move(name), index));
    // Set before the roots are attached, so that GetActive already gives the new scene to whatever
    // runs from there on.
    if (request.mode == LoadMode::Single || !_active) _active = &scene;
    Current<World>().GetObjectLife().AttachRoots(std::move(request.content.roots), scene);
    RaiseSafely(OnLoaded, scene, request.mode);
}

void SceneList::Empty(LoadedScene& scene) {
    scene._isOver = true;
    ObjectLife& life = Current<World>().GetObjectLife();
    while (!scene._roots.empty()) life.DestroyNow(scene.GetRoots());
    life.FreeBuried();  // or what the next scene tells as it closes would still reach them
}

void SceneList::Close(LoadedScene& scene) {
    scene._isClosing = true;
    Empty(scene);
    // Another scene may soon lie at the same address, and a request that still waits to close this one would hit it.
    for (const auto& request : _requests) request->isOver |= request->closing == &scene;
    _requests.remove_if([](const auto& request) { return request->isOver; });
    // Keeps the scene alive until this method returns, since OnUnloaded still hands it to
    // listeners. The move leaves a null in _scenes, which the next line erases.
    const auto closed = std::move(*std::ranges::find(_scenes, &scene, &std::unique_ptr<LoadedScene>::get));
    std::erase(_scenes, nullptr);
    if (_active == &scene) _active = _scenes.empty() ? nullptr : _scenes.front().get();
    RaiseSafely(OnUnloaded, scene);
}

void SceneList::CloseAll() {
    _requests.clear();
    _active = _persistent.get();  // gets what last hooks still make
    for (LoadedScene* scene : GetAll()) Close(*scene);
    Empty(*_persistent);
}

}  // namespace Vantrell
