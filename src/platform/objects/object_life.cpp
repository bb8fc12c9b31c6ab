/*
 * Takes components through their stages, from New to Over, and calls their hooks on the way. After
 * a change to the tree or to an active flag, UpdateActive collects what differs, then disables,
 * creates and enables in that order. Enabled components queue in _starting, RunStarts passes those
 * with frame hooks on to _withFrames, and RunHook walks that list. Destruction is noted in the
 * doomed lists and carried out by RunDestroys, which moves the memory to the buried lists. The
 * work lists hold plain pointers, so FreeBuried clears them before that memory goes.
 */
#include "platform/objects/object_life.h"

#include <algorithm>
#include <unordered_map>

#include "foundation/log.h"
#include "platform/frame/routine_list.h"
#include "platform/frame/world.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

using Core::Log::Loggers;

// Parents come before their children. It walks the live lists, so a visitor must not add or remove
// components or children; FindStaying only collects for that reason.
void ObjectLife::ForEach(SceneObject& object, auto&& visit) {
    for (const auto& component : object._components) visit(*component);
    for (const auto& child : object._children) ForEach(*child, visit);
}

void ObjectLife::Run(Component& component, void (Component::*hook)()) {
    try {
        (component.*hook)();
    } catch (const std::exception& exception) {
        // One failing hook is logged and the caller goes on with the next component.
        Loggers::Engine.Error(
            Format("{0} on {1} failed", component.GetType().GetName(), component.GetObject()->GetPath()), exception);
    }
}

// Hierarchy

void ObjectLife::Attach(std::unique_ptr<SceneObject> object, SceneObject* parent, LoadedScene* scene) {
    object->_parent = parent;
    // Only a root knows its scene; everything below finds it by walking up. Without a parent, the
    // scene must not be null.
    object->_scene = parent ? nullptr : scene;
    SceneObject& attached = *object;
    auto& siblings = parent ? parent->_children : scene->_roots;
    siblings.push_back(std::move(object));
    attached._transform.Change();
    attached._transform.NoteResize();
    if (parent) parent->NoteChangedChildren();
}

std::unique_ptr<SceneObject> ObjectLife::Detach(SceneObject& object) {
    // GetSiblings reads _parent and _scene, so the place has to be found before both are cleared.
    // The object must be in a tree or a scene.
    auto& siblings = object.GetSiblings();
    const auto place = siblings.begin() + object.GetSiblingIndex();
    // Ownership is taken out first, or erasing the entry would delete the object.
    std::unique_ptr<SceneObject> detached = std::move(*place);
    siblings.erase(place);
    SceneObject* parent = std::exchange(object._parent, nullptr);
    object._scene = nullptr;
    if (parent) parent->NoteChangedChildren();
    return detached;
}

void ObjectLife::AttachRoots(std::vector<std::unique_ptr<SceneObject>> roots, LoadedScene& scene) {
    std::vector<SceneObject*> attached;
    for (auto& root : roots) {
        attached.push_back(root.get());
        Attach(std::move(root), nullptr, &scene);
    }
    // Only now, with every root in place, do hooks run, so those of the first tree already find
    // the last one.
    UpdateActive(attached);
}

// Activation

void ObjectLife::Refresh(SceneObject& object, std::vector<Component*>& woken, std::vector<Component*>& resting) {
    // A child relies on its parent's _isActive, which is why the walk goes from the top down.
    const bool isInWorld = object._parent ? object._parent->_isActive : object._scene && !object._scene->_isOver;
    const bool isActive = isInWorld && object._isActiveSelf && !object._isOver;
    // Nothing below can have changed through this object either, so the walk stops. A child that
    // is switched off itself stays inactive when its parent wakes, and its own children aren't
    // visited.
    if (isActive == object._isActive) return;
    object._isActive = isActive;
    object.NoteShapeChange();
    if (object._parent) object._parent->NoteShapeChange();
    // Hooks wait until the walk is over, since they may change the very lists it goes through.
    for (const auto& component : object._components) (isActive ? woken : resting).push_back(component.get());
    for (const auto& child : object._children) Refresh(*child, woken, resting);
}

void ObjectLife::UpdateActive(std::span<SceneObject* const> roots) {
    std::vector<Component*> woken, resting;
    for (SceneObject* root : roots) Refresh(*root, woken, resting);
    for (Component* component : resting) UpdateWorking(*component);
    if (!resting.empty()) Current<World>().GetRoutines().EndInactive();
    // Also what a neighbour's creation has hidden meanwhile is created.
    for (Component* component : woken) Create(*component);
    // A second pass, so that no OnEnable runs before the creation hooks of all that woke together.
    // The state is checked afresh here: what a creation hook has disabled or hidden isn't enabled.
    for (Component* component : woken) UpdateWorking(*component);
}

void ObjectLife::Create(Component& component) {
    if (component._stage != Component::Stage::New) return;
    // Set before the hooks: a nested call then returns at once, and UpdateWorking doesn't yet
    // count the component as alive.
    component._stage = Component::Stage::Creating;
    const bool wasDoomed = IsDoomed(component);
    Run(component, &Component::BeforeCreate);
    // BeforeCreate may have destroyed the component on the spot; its stage has then moved on and
    // must not be set back.
    if (component._stage == Component::Stage::Creating) Run(component, &Component::OnCreate);
    if (component._stage != Component::Stage::Creating) return;
    // A component that gets doomed during its own creation hooks turns Silent: it is never enabled
    // or started, and later gets AfterDestroy but no OnDestroy. One that was doomed before them
    // becomes Created as usual.
    const bool isSilent = !wasDoomed && IsDoomed(component);
    component._stage = isSilent ? Component::Stage::Silent : Component::Stage::Created;
}

void ObjectLife::UpdateWorking(Component& component) {
    const bool isAlive = component._stage == Component::Stage::Created || component._stage == Component::Stage::Started;
    const bool isWorking = isAlive && component._isEnabled && component._object->_isActive;
    if (isWorking == component._isWorking) return;
    // Set before the hook, so that a nested call with the same outcome ends above instead of
    // running the hook twice.
    component._isWorking = isWorking;
    if (!isWorking) return Run(component, &Component::OnDisable);
    // Enabled, disabled and enabled again before RunStarts, a component is queued twice. The first
    // entry makes it Started and the second is then skipped.
    if (component._stage == Component::Stage::Created) _starting.push_back(&component);
    Run(component, &Component::OnEnable);
}

void ObjectLife::Awaken(Component& component) {
    // On an inactive object it stays New until Refresh finds the object active.
    if (!component._object->_isActive) return;
    Create(component);
    UpdateWorking(component);
}

// Hooks of the frame

void ObjectLife::RunStarts() {
    // Start hooks may bring new components, which start before this frame as well.
    for (size_t i = 0; i < _starting.size(); ++i) {
        // The reference is to the component, not to the list entry, so it holds even when a start
        // hook makes the list grow and move.
        Component& component = *_starting[i];
        // One that was disabled meanwhile is dropped here. It is still Created, so UpdateWorking
        // queues it again when it is next enabled.
        if (!component._isWorking || component._stage != Component::Stage::Created) continue;
        component._stage = Component::Stage::Started;
        if (component._type->HasFrameHooks()) _withFrames.push_back(&component);
        Run(component, &Component::OnStart);
    }
    _starting.clear();
}

void ObjectLife::RunHook(AnyObjectType::Hook hook) {
    const auto method = hook == AnyObjectType::FixedStep ? &Component::OnFixedStep
                        : hook == AnyObjectType::Frame   ? &Component::OnFrame
                                                         : &Component::OnLateFrame;
    for (size_t i = 0; i < _withFrames.size(); ++i) {
        Component& component = *_withFrames[i];
        // Asked right before each call, so a component that an earlier hook of this round has
        // disabled is passed over.
        if (component._isWorking && component._type->HasHook(hook)) Run(component, method);
    }
}

void ObjectLife::RunOnAll(void (Component::*hook)()) {
    for (SceneObject* root : GetRootObjects()) {
        for (Component* component : root->GetComponentsInChildren<Component>()) {
            if (component->_isWorking) Run(*component, hook);
        }
    }
}

// Shapes

void ObjectLife::AddReshaped(SceneObject& object) {
    // SceneObject::NoteShapeChange looks at this flag, which keeps the object in the list only
    // once.
    object._hasNewShape = true;
    _reshaped.emplace_back(&object);
}

std::vector<Ref<SceneObject>> ObjectLife::TakeReshaped() {
    for (SceneObject* object : _reshaped) {
        // The flags are cleared before the list is handed out, so a change made while it is worked
        // through enters the next list.
        if (object) object->_hasNewShape = false;
    }
    return std::exchange(_reshaped, {});
}

void ObjectLife::TellOfResize(SceneObject& object) {
    const Vector2 size = object._transform.GetSize();
    // The new size is stored before the hooks run. A hook that leads back here with the same size
    // ends at this line.
    if (std::exchange(object._transform._toldSize, size) == size) return;
    for (Component* component : object.GetAllComponents()) {
        if (component->_isWorking) Run(*component, &Component::OnResize);
    }
}

// Destruction

bool ObjectLife::IsDoomed(const Component& component) {
    if (component._isDoomed) return true;
    // A doomed parent dooms all below it, though only the parent carries the flag.
    for (const SceneObject* object = component._object; object; object = object->_parent) {
        if (object->_isDoomed) return true;
    }
    return false;
}

bool ObjectLife::IsGoing(const SceneObject& object) {
    // Unlike IsDoomed, this asks whether destruction has begun, not whether it was requested.
    return object._isOver || (object._parent && IsGoing(*object._parent));
}

void ObjectLife::DestroyLater(SceneObject& object) {
    // A second request adds no second entry.
    if (std::exchange(object._isDoomed, true)) return;
    _doomedObjects.emplace_back(&object);
}

void ObjectLife::DestroyLater(Component& component) {
    if (std::exchange(component._isDoomed, true)) return;
    _doomedComponents.emplace_back(&component);
}

void ObjectLife::Bury(Component& component) {
    component._stage = Component::Stage::Over;
    component._isWorking = false;
    // Every Ref reads as empty from here on, while the memory stays in a buried list until
    // FreeBuried.
    component.Vanish();
}

void ObjectLife::Bury(SceneObject& object) {
    object._isOver = true;
    for (const auto& component : object._components) Bury(*component);
    for (const auto& child : object._children) Bury(*child);
    object._transform.Vanish();
    object.Vanish();
}

void ObjectLife::RunLastHooks(Component& component) {
    using Stage = Component::Stage;
    if (component._stage >= Stage::Leaving) return;
    // Leaving no longer counts as alive, so the call below can only disable. OnDestroy goes to
    // those whose creation was completed, AfterDestroy also to Creating and Silent ones, and
    // neither to those still New.
    const Stage reached = std::exchange(component._stage, Stage::Leaving);
    UpdateWorking(component);  // some last hook has woken it once more
    if (reached == Stage::Created || reached == Stage::Started) Run(component, &Component::OnDestroy);
    if (reached != Stage::New) Run(component, &Component::AfterDestroy);
}

// Those that still have last hooks to come.
std::vector<Component*> ObjectLife::FindStaying(const std::vector<SceneObject*>& objects) {
    std::vector<Component*> staying;
    for (SceneObject* object : objects) {
        ForEach(*object, [&](Component& component) {
            const Component::Stage stage = component._stage;
            if (stage != Component::Stage::New && stage < Component::Stage::Leaving) staying.push_back(&component);
        });
    }
    return staying;
}

void ObjectLife::DestroyNow(std::vector<SceneObject*> objects) {
    // Objects whose destruction has begun are dropped, so a hook that asks for the same object
    // again starts nothing.
    std::erase_if(objects, [](SceneObject* object) { return std::exchange(object->_isOver, true); });
    for (SceneObject* object : objects) object->_isDoomed = true;
    // With _isOver set, Refresh finds these trees inactive, so their components are disabled
    // before the first OnDestroy.
    UpdateActive(objects);
    // Again for what the hooks have moved here meanwhile.
    for (auto leaving = FindStaying(objects); !leaving.empty(); leaving = FindStaying(objects)) {
        // All rest by now, unless one of them asked for this while their object was being hidden.
        for (Component* component : leaving) UpdateWorking(*component);
        // Each one leaves the search by reaching Leaving or by being moved out of these trees, so
        // the loop ends once hooks bring in nothing new.
        for (Component* component : leaving) {
            if (IsGoing(*component->_object)) RunLastHooks(*component);  // else a hook has put it in safety
        }
    }
    for (SceneObject* object : objects) {
        // The buried list takes ownership, which keeps the object valid for the next line.
        _buriedObjects.push_back(Detach(*object));
        Bury(*object);
    }
}

void ObjectLife::DestroyNow(Component& component) {
    component._isDoomed = true;
    component._isEnabled = false;
    // Must come before RunLastHooks, though that would disable it too: here the stage still is
    // what it was.
    UpdateWorking(component);
    RunLastHooks(component);
    // If its own OnDestroy calls this function, the inner call finds it Leaving, skips the hooks
    // and buries it. The outer call must stop, as the component is no longer in its object's list.
    if (component._stage == Component::Stage::Over) return;  // its hooks were faster
    Bury(component);
    Current<World>().GetRoutines().EndInactive();
    auto& components = component._object->_components;
    // Searched only after the hooks, which may have added or removed other components.
    const auto place = std::ranges::find(components, &component, &std::unique_ptr<Component>::get);
    _buriedComponents.push_back(std::move(*place));
    components.erase(place);
}

void ObjectLife::RunDestroys() {
    // Destruction hooks may ask for more, of either kind.
    while (!_doomedObjects.empty() || !_doomedComponents.empty()) {
        // The list is swapped for an empty one, so hooks can add requests while the old ones are
        // worked through.
        for (SceneObject* object : std::exchange(_doomedObjects, {})) {
            // When parent and child are both listed and the parent goes first, the child is buried
            // with it; its Ref is then empty and is skipped.
            if (object) DestroyNow(*object);
        }
        for (Component* component : std::exchange(_doomedComponents, {})) {
            if (component) DestroyNow(*component);
        }
    }
    FreeBuried();
}

void ObjectLife::FreeBuried() {
    const auto isOver = [](const Component* component) { return component->_stage == Component::Stage::Over; };
    std::erase_if(_withFrames, isOver);
    std::erase_if(_starting, isOver);
    // The members are empty before anything is deleted. Locals go in reverse order, so objects are
    // deleted before the single components.
    const auto components = std::exchange(_buriedComponents, {});
    const auto objects = std::exchange(_buriedObjects, {});
}

// Making and copying

std::unique_ptr<SceneObject> ObjectLife::Make(std::string name) {
    return std::unique_ptr<SceneObject>(new SceneObject(std::move(name)));
}

Component& ObjectLife::AddDormant(SceneObject& object, const AnyObjectType& type) {
    // The cast isn't checked: the type must be one of components, and one that can be made.
    std::unique_ptr<Component> component(static_cast<Component*>(type.Make().release()));
    component->_object = &object;
    component->_type = &type;
    object._components.push_back(std::move(component));
    return *object._components.back();
}

// Maps each original object, transform and component to its copy, and lists the component pairs
// whose fields are still to be copied.
class ObjectLife::Copies final : public CopiedObjects {
public:
    Referable* FindCopy(const Referable* original) const override {
        const auto copy = All.find(original);
        // Null means that the original lies outside the copied tree.
        return copy == All.end() ? nullptr : copy->second;
    }
    std::unordered_map<const Referable*, Referable*> All;
    std::vector<std::pair<const Component*, Component*>> Components;
};

std::unique_ptr<SceneObject> ObjectLife::CopyTree(const SceneObject& original, Copies& copies) {
    auto copy = Make(original.Name);
    copy->Tag = original.Tag;
    copy->Layer = original.Layer;
    copy->Id = original.Id;
    copy->_isActiveSelf = original._isActiveSelf;
    copies.All.emplace(&original, copy.get());
    copies.All.emplace(&original._transform, &copy->_transform);
    for (const auto& component : original._components) {
        if (component->_stage == Component::Stage::Over) continue;
        Component& added = AddDormant(*copy, *component->_type);
        added._isEnabled = component->_isEnabled;
        copies.All.emplace(component.get(), &added);
        copies.Components.emplace_back(component.get(), &added);
    }
    for (const auto& child : original._children) {
        copy->_children.push_back(CopyTree(*child, copies));
        // Linked directly, without Attach: the tree is in no scene yet, so no one needs to be
        // told.
        copy->_children.back()->_parent = copy.get();
    }
    copy->_transform.CopyFrom(original._transform);
    return copy;
}

std::unique_ptr<SceneObject> ObjectLife::Copy(const SceneObject& original) {
    Copies copies;
    auto copy = CopyTree(original, copies);
    // Fields wait until the whole tree exists. A field in the first child may refer to a component
    // of the second, whose copy would otherwise not be found yet.
    for (const auto& [from, to] : copies.Components) {
        for (const FieldEntry* field : from->_type->GetFields()) {
            field->operations->copy(*from, *to, field->place, copies);
        }
    }
    return copy;
}

}  // namespace Vantrell
