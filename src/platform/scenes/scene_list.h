// The scenes that are open. Loading and unloading are only asked for here: they happen between two frames, in the order
// in which they were asked for, so that callers may go on and lists of live screens may be walked meanwhile.
// A scene lies in data/scenes, in a file named like it in lower case. Names are found whatever their letter case.
#pragma once

#include <functional>
#include <list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/event.h"

namespace Vantrell {

class SceneObject;

enum class LoadMode {
    Single,    // closes all other scenes first
    Additive,  // on top of them
};

class LoadedScene {
public:
    LoadedScene(std::string name, int index);
    ~LoadedScene();

    const std::string& GetName() const { return _name; }  // as its file writes it
    int GetIndex() const { return _index; }               // the place of its file among all; -1 without a file
    std::vector<SceneObject*> GetRoots() const;

private:
    friend class SceneObject;
    friend class ObjectLife;
    friend class SceneList;
    std::string _name;
    int _index;
    bool _isClosing = false;  // was asked for
    bool _isOver = false;     // goes right now: what its last hooks put into it never wakes
    std::vector<std::unique_ptr<SceneObject>> _roots;
};

// A load that was asked for. Dropping it changes nothing.
class SceneLoad {
public:
    bool IsDone() const;        // the scene is there, or the load was cancelled or failed
    float GetProgress() const;  // 0.9 while a scene that is ready waits for AllowActivation
    void AllowActivation();

private:
    friend class SceneList;
    struct Request;
    std::shared_ptr<Request> _request;
};

class SceneList {
public:
    SceneList();
    ~SceneList();

    SceneLoad Load(std::string_view name, LoadMode mode);
    // Prepares the scene while frames go on. With Activation::Held it appears only after AllowActivation.
    enum class Activation { Free, Held };
    SceneLoad LoadInBackground(std::string_view name, LoadMode mode, Activation activation = Activation::Free);

    // The oldest open scene of that name or, when none is open, the load that waits longest, which is cancelled.
    // False when there is neither.
    bool Unload(std::string_view name);

    // Null when it isn't open.
    LoadedScene* Find(std::string_view name) const;
    // Those that are open, in the order of their loading.
    std::vector<LoadedScene*> GetAll() const;
    // Where new root objects go: the scene that was loaded singly last.
    LoadedScene& GetActive();
    void SetActive(LoadedScene& scene) { _active = &scene; }
    // Holds what survives scene loads. Never closed, and not among GetAll.
    LoadedScene& GetPersistent() { return *_persistent; }

    Event<LoadedScene&, LoadMode> OnLoaded;  // all its objects are created and enabled, none has started
    Event<LoadedScene&> OnUnloaded;          // its objects are gone

private:
    friend class World;
    void ApplyRequests();
    void CloseAll();
    bool Read(SceneLoad::Request& request);
    void Open(SceneLoad::Request& request);
    void Close(LoadedScene& scene);
    static void Empty(LoadedScene& scene);

    std::unique_ptr<LoadedScene> _persistent;
    std::vector<std::unique_ptr<LoadedScene>> _scenes;
    LoadedScene* _active = nullptr;
    std::list<std::shared_ptr<SceneLoad::Request>> _requests;
};

}  // namespace Vantrell
