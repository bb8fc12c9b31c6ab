// Carries out what happens to objects and components: creation, hooks in their order, destruction. Used by the sources
// of the engine; components ask SceneObject and Component. What is destroyed keeps its memory until the end of the
// frame, so that it may ask for it in its own hooks.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "platform/objects/scene_object.h"

namespace Vantrell {

class ObjectLife {
public:
    // Puts an object that is nowhere below a parent or into a scene.
    static void Attach(std::unique_ptr<SceneObject> object, SceneObject* parent, LoadedScene* scene);
    static std::unique_ptr<SceneObject> Detach(SceneObject& object);

    // Puts whole trees into a scene: all their components are created before any is enabled.
    void AttachRoots(std::vector<std::unique_ptr<SceneObject>> roots, LoadedScene& scene);

    // Brings the components in line with what is active now.
    void UpdateActive(std::span<SceneObject* const> roots);
    void UpdateWorking(Component& component);
    void Awaken(Component& component);  // one that was added to an object

    void DestroyLater(SceneObject& object);
    void DestroyLater(Component& component);
    void DestroyNow(SceneObject& object) { DestroyNow(std::vector{&object}); }
    // Together: the last hooks of each still find all the others.
    void DestroyNow(std::vector<SceneObject*> objects);
    void DestroyNow(Component& component);

    static bool IsDoomed(const Component& component);  // it is being destroyed, or soon will be

    void RunStarts();
    void RunHook(AnyObjectType::Hook hook);
    void RunOnAll(void (Component::*hook)());  // of those that work
    static void Run(Component& component, void (Component::*hook)());
    void RunDestroys();
    void FreeBuried();  // what is destroyed, while nobody is at work who may hold a plain pointer to it

    // Rectangles whose size, children or wishes changed since the list was last taken; each is in it once.
    void AddReshaped(SceneObject& object);
    std::vector<Ref<SceneObject>> TakeReshaped();
    static void TellOfResize(SceneObject& object);  // unless its components know that size already

    // Objects that no scene knows yet: a file is being read, or a template waits to be cloned.
    static std::unique_ptr<SceneObject> Make(std::string name);
    static Component& AddDormant(SceneObject& object, const AnyObjectType& type);
    static std::unique_ptr<SceneObject> Copy(const SceneObject& original);

private:
    class Copies;
    static std::unique_ptr<SceneObject> CopyTree(const SceneObject& original, Copies& copies);
    static void Refresh(SceneObject& object, std::vector<Component*>& woken, std::vector<Component*>& resting);
    static void ForEach(SceneObject& object, auto&& visit);
    static bool IsGoing(const SceneObject& object);  // it or a parent is being destroyed
    void Create(Component& component);
    static std::vector<Component*> FindStaying(const std::vector<SceneObject*>& objects);
    void RunLastHooks(Component& component);
    static void Bury(Component& component);
    static void Bury(SceneObject& object);

    std::vector<Component*> _starting;
    std::vector<Component*> _withFrames;  // started, with a hook for frames; in the order of their starts
    std::vector<Ref<SceneObject>> _reshaped;
    std::vector<Ref<SceneObject>> _doomedObjects;
    std::vector<Ref<Component>> _doomedComponents;
    std::vector<std::unique_ptr<SceneObject>> _buriedObjects;
    std::vector<std::unique_ptr<Component>> _buriedComponents;
};

}  // namespace Vantrell
