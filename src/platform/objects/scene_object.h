// An object of a scene: a name, a place, ordered children, and components that make something of it.
// It belongs to its parent or to its scene, and lives until it is destroyed; keep it in a Ref<SceneObject>.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/objects/component.h"
#include "platform/objects/transform.h"

namespace Vantrell {

class LoadedScene;

enum class Inactive { Skip, Include };
enum class KeepPlace { InParent, InWorld };

class SceneObject final : public Referable {
public:
    // A new one without components, as the last child or, without a parent, as the last root of the active scene.
    static SceneObject* Create(std::string name, SceneObject* parent = nullptr);
    ~SceneObject() override;

    // A deep copy with all fields that the components name; references inside the copied tree lead to the copies.
    // Templates are used this way. Its components are created before this returns, and start before their first frame.
    SceneObject* Clone(SceneObject* parent = nullptr) const;

    // At the end of the frame, or at once. Both may be asked for by the object's own components.
    void Destroy();
    void DestroyNow();

    std::string Name;
    std::string Tag;
    int Layer = 0;
    std::string Id;  // by which its scene file refers to it, without the "#"

    Transform& GetTransform() { return _transform; }
    const Transform& GetTransform() const { return _transform; }

    // The own flag; an object is active in the hierarchy when its parents are too.
    bool IsActiveSelf() const { return _isActiveSelf; }
    bool IsActive() const { return _isActive; }
    void SetActive(bool isActive);

    // Hierarchy. A root object has no parent but a scene.
    SceneObject* GetParent() const { return _parent; }
    LoadedScene* GetScene() const;  // null for a template
    void SetParent(SceneObject* parent, KeepPlace keep = KeepPlace::InWorld);
    int GetChildCount() const { return static_cast<int>(_children.size()); }
    SceneObject* GetChild(int index) const { return _children.at(index).get(); }
    std::vector<SceneObject*> GetChildren() const;  // a copy, so that the caller may change the hierarchy meanwhile
    int GetSiblingIndex() const;
    void SetSiblingIndex(int index);  // beyond the last means last
    void MoveToFront() { SetSiblingIndex(0); }
    void MoveToBack() { SetSiblingIndex(INT32_MAX); }
    bool IsInside(const SceneObject* ancestor) const;  // the ancestor itself counts as inside
    // Stays when its scene is closed. A child leaves its parent for it.
    void SurviveSceneLoads();
    void MoveToScene(LoadedScene& scene);
    // Grows whenever any object gets, loses or reorders children.
    static int64_t GetHierarchyVersion() { return hierarchyVersion; }

    // Components, in authored order. T may be an interface.
    template <class T>
    T* AddComponent() {
        static_assert(std::is_same_v<decltype(T::Type), const ObjectType<T>>,
                      "the class lacks its own: static const ObjectType<...> Type;");
        return static_cast<T*>(AddComponent(T::Type));
    }
    Component* AddComponent(const AnyObjectType& type);
    template <class T>
    T* GetComponent() const {
        for (const auto& component : _components) {
            if (T* found = As<T>(*component)) return found;
        }
        return nullptr;
    }
    template <class T>
    std::vector<T*> GetComponents() const {
        std::vector<T*> found;
        Collect(found);
        return found;
    }
    // The object itself comes first, then its descendants from top to bottom.
    template <class T>
    T* GetComponentInChildren(Inactive inactive = Inactive::Skip) const {
        if (inactive == Inactive::Skip && !_isActive) return nullptr;
        if (T* found = GetComponent<T>()) return found;
        for (const auto& child : _children) {
            if (T* found = child->GetComponentInChildren<T>(inactive)) return found;
        }
        return nullptr;
    }
    template <class T>
    std::vector<T*> GetComponentsInChildren(Inactive inactive = Inactive::Skip) const {
        std::vector<T*> found;
        CollectInChildren(found, inactive);
        return found;
    }
    // The object itself comes first, then its parents from near to far.
    template <class T>
    T* GetComponentInParent(Inactive inactive = Inactive::Skip) const {
        for (const SceneObject* object = this; object; object = object->_parent) {
            if (inactive == Inactive::Skip && !object->_isActive) continue;
            if (T* found = object->GetComponent<T>()) return found;
        }
        return nullptr;
    }
    std::vector<Component*> GetAllComponents() const { return GetComponents<Component>(); }

    // The object itself or the first descendant with this name or id, active or not; null when there is none.
    SceneObject* FindByName(std::string_view name);
    SceneObject* FindById(std::string_view id);

    std::string GetPath() const;  // such as "Shop/List/Row", for messages

    // Puts an active rectangle on the list that layouts work through. New sizes, children and activity do so
    // themselves.
    void NoteShapeChange();

private:
    friend class Component;
    friend class ObjectLife;
    friend class Transform;

    explicit SceneObject(std::string name) : Name(std::move(name)) {}
    std::vector<std::unique_ptr<SceneObject>>& GetSiblings() const;
    void NoteChangedChildren();
    template <class T>
    static T* As(Component& component) {
        if (component._stage == Component::Stage::Over) return nullptr;
        if constexpr (std::is_same_v<T, Component>) {
            return &component;
        } else {
            return dynamic_cast<T*>(&component);
        }
    }
    template <class T>
    void Collect(std::vector<T*>& found) const {
        for (const auto& component : _components) {
            if (T* fitting = As<T>(*component)) found.push_back(fitting);
        }
    }
    template <class T>
    void CollectInChildren(std::vector<T*>& found, Inactive inactive) const {
        if (inactive == Inactive::Skip && !_isActive) return;
        Collect(found);
        for (const auto& child : _children) child->CollectInChildren(found, inactive);
    }

    static inline int64_t hierarchyVersion = 0;

    Transform _transform{*this};
    SceneObject* _parent = nullptr;
    LoadedScene* _scene = nullptr;  // of a root object
    std::vector<std::unique_ptr<SceneObject>> _children;
    std::vector<std::unique_ptr<Component>> _components;
    bool _isActiveSelf = true;
    bool _isActive = false;  // also false while it is in no scene
    bool _isDoomed = false;
    bool _isOver = false;
    bool _hasNewShape = false;  // it is on that list
};

// The roots of all open scenes, the oldest scene first, then what survives scene loads.
std::vector<SceneObject*> GetRootObjects();

// The first live component of a type in all open scenes; null when there is none.
template <class T>
T* FindComponent(Inactive inactive = Inactive::Skip) {
    for (const SceneObject* root : GetRootObjects()) {
        if (T* found = root->GetComponentInChildren<T>(inactive)) return found;
    }
    return nullptr;
}

// The first active object with this name in all open scenes; null when there is none.
SceneObject* FindObject(std::string_view name);

template <class T>
T* Component::GetComponent() const {
    return _object->GetComponent<T>();
}
template <class T>
std::vector<T*> Component::GetComponents() const {
    return _object->GetComponents<T>();
}

}  // namespace Vantrell
