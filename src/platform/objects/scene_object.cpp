/*
 * Changes the tree of objects and searches it, while ObjectLife runs the hooks. Making, cloning
 * and moving go the same way: Attach puts the object in place, then UpdateActive wakes or rests
 * what the new place calls for. The parent's list of children owns an object, or the scene's list
 * of roots; plain pointers given out own nothing.
 */
#include "platform/objects/scene_object.h"

#include <algorithm>

#include "platform/frame/world.h"
#include "platform/objects/object_life.h"

namespace Vantrell {

namespace {
ObjectLife& Life() { return Current<World>().GetObjectLife(); }
}  // namespace

SceneObject::~SceneObject() = default;

SceneObject* SceneObject::Create(std::string name, SceneObject* parent) {
    auto object = ObjectLife::Make(std::move(name));
    SceneObject* const created = object.get();
    ObjectLife::Attach(std::move(object), parent, parent ? nullptr : &Current<World>().Scenes.GetActive());
    Life().UpdateActive({&created, 1});
    return created;
}

SceneObject* SceneObject::Clone(SceneObject* parent) const {
    auto copy = ObjectLife::Copy(*this);
    SceneObject* const cloned = copy.get();
    ObjectLife::Attach(std::move(copy), parent, parent ? nullptr : &Current<World>().Scenes.GetActive());
    // The creation and enabling hooks of an active clone run in here, before the caller gets the
    // pointer. Its fields are already copied by then.
    Life().UpdateActive({&cloned, 1});
    return cloned;
}

// Only noted here; the hooks and the removal follow in RunDestroys, whereas DestroyNow does both
// before it returns.
void SceneObject::Destroy() { Life().DestroyLater(*this); }
void SceneObject::DestroyNow() { Life().DestroyNow(*this); }

void SceneObject::SetActive(bool isActive) {
    if (_isActiveSelf == isActive) return;
    _isActiveSelf = isActive;
    SceneObject* const changed = this;
    Life().UpdateActive({&changed, 1});
}

// Hierarchy

LoadedScene* SceneObject::GetScene() const {
    const SceneObject* root = this;
    while (root->_parent) root = root->_parent;
    return root->_scene;
}

std::vector<std::unique_ptr<SceneObject>>& SceneObject::GetSiblings() const {
    // An object without a parent must be in a scene here, so this can't be asked between Detach
    // and Attach.
    return _parent ? _parent->_children : _scene->_roots;
}

void SceneObject::NoteShapeChange() {
    if (_isActive && _transform.IsRectangle() && !_hasNewShape) Life().AddReshaped(*this);
}

void SceneObject::NoteChangedChildren() {
    // Counts for inactive objects too, which NoteShapeChange leaves out.
    ++hierarchyVersion;
    NoteShapeChange();
}

void SceneObject::SetParent(SceneObject* parent, KeepPlace keep) {
    if (parent == _parent || _isOver) return;
    // IsInside is also true for the object itself. The check comes before Detach, so the tree is
    // unchanged when this throws.
    if (parent && parent->IsInside(this)) throw std::logic_error("An object can't be put into itself: " + GetPath());
    // Scene and place in the world are read first, since Detach clears the links they depend on.
    LoadedScene* scene = parent ? nullptr : GetScene();
    const Vector3 position = _transform.GetPosition();
    const Quaternion rotation = _transform.GetRotation();
    const Vector3 scale = _transform.GetScale();

    ObjectLife::Attach(ObjectLife::Detach(*this), parent, scene);
    if (keep == KeepPlace::InWorld) {
        const Vector3 outer = parent ? parent->GetTransform().GetScale() : Vector3(1, 1, 1);
        // A world scale of 6 below a parent scaled by 2 becomes a local 3. Below a scale of 0 no
        // local value could restore it, so the world value is kept.
        const auto divide = [](float inner, float outer) { return outer == 0 ? inner : inner / outer; };
        _transform.SetLocalScale({divide(scale.X, outer.X), divide(scale.Y, outer.Y), divide(scale.Z, outer.Z)});
        _transform.SetRotation(rotation);
        _transform.SetPosition(position);
    }
    SceneObject* const moved = this;
    Life().UpdateActive({&moved, 1});
}

void SceneObject::MoveToScene(LoadedScene& scene) {
    if (_isOver || (!_parent && _scene == &scene)) return;
    const Vector3 position = _transform.GetPosition();
    const Quaternion rotation = _transform.GetRotation();
    const Vector3 scale = _transform.GetScale();
    ObjectLife::Attach(ObjectLife::Detach(*this), nullptr, &scene);
    // A root has no parent to scale or turn it, so the world values can be set as local ones.
    _transform.SetLocalScale(scale);
    _transform.SetLocalRotation(rotation);
    _transform.SetLocalPosition(position);
    SceneObject* const moved = this;
    Life().UpdateActive({&moved, 1});
}

void SceneObject::SurviveSceneLoads() { MoveToScene(Current<World>().Scenes.GetPersistent()); }

std::vector<SceneObject*> SceneObject::GetChildren() const {
    std::vector<SceneObject*> children;
    children.reserve(_children.size());
    for (const auto& child : _children) children.push_back(child.get());
    return children;
}

int SceneObject::GetSiblingIndex() const {
    const auto& siblings = GetSiblings();
    return static_cast<int>(std::ranges::find(siblings, this, &std::unique_ptr<SceneObject>::get) - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
    if (_isOver) return;
    auto& siblings = GetSiblings();
    const auto from = siblings.begin() + GetSiblingIndex();
    // Out of range moves to the nearest end: with three siblings, 9 becomes 2 and -1 becomes 0.
    const auto to = siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
    if (from == to) return;
    if (from < to) {
        // Moving A to 2 in A B C D gives B C A D: those between step forward by one.
        std::rotate(from, from + 1, to + 1);
    } else {
        // Moving D to 1 in A B C D gives A D B C: those between step back by one.
        std::rotate(to, from, from + 1);
    }
    if (_parent) _parent->NoteChangedChildren();
}

bool SceneObject::IsInside(const SceneObject* ancestor) const {
    // Starts with the object itself, so it is inside itself; a null ancestor gives false.
    const SceneObject* object = this;
    while (object && object != ancestor) object = object->_parent;
    return object != nullptr;
}

// Components and look-ups

Component* SceneObject::AddComponent(const AnyObjectType& type) {
    Component& component = ObjectLife::AddDormant(*this, type);
    // On an active object the creation and enabling hooks run before the pointer is returned.
    Life().Awaken(component);
    return &component;
}

SceneObject* SceneObject::FindByName(std::string_view name) {
    // Depth first, the object itself included. Inactive objects are found too, unlike in
    // FindObject.
    if (Name == name) return this;
    for (const auto& child : _children) {
        if (SceneObject* found = child->FindByName(name)) return found;
    }
    return nullptr;
}

SceneObject* SceneObject::FindById(std::string_view id) {
    if (Id == id) return this;
    for (const auto& child : _children) {
        if (SceneObject* found = child->FindById(id)) return found;
    }
    return nullptr;
}

std::string SceneObject::GetPath() const { return _parent ? _parent->GetPath() + '/' + Name : Name; }

std::vector<SceneObject*> GetRootObjects() {
    SceneList& scenes = Current<World>().Scenes;
    std::vector<SceneObject*> roots;
    const auto add = [&](const LoadedScene& scene) {
        const auto more = scene.GetRoots();
        roots.insert(roots.end(), more.begin(), more.end());
    };
    for (const LoadedScene* scene : scenes.GetAll()) add(*scene);
    // The persistent scene's roots come last, so FindObject prefers a match from the scenes listed
    // before it.
    add(scenes.GetPersistent());
    return roots;
}

SceneObject* FindObject(std::string_view name) {
    // A lambda can't name itself, so it is handed in as self.
    const auto find = [&](auto& self, SceneObject* object) -> SceneObject* {
        // Nothing below an inactive object is active, so the whole branch is skipped.
        if (!object->IsActive()) return nullptr;
        if (object->Name == name) return object;
        for (SceneObject* child : object->GetChildren()) {
            if (SceneObject* found = self(self, child)) return found;
        }
        return nullptr;
    };
    for (SceneObject* root : GetRootObjects()) {
        if (SceneObject* found = find(find, root)) return found;
    }
    return nullptr;
}

}  // namespace Vantrell
