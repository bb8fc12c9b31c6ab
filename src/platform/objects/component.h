// What gives an object of a scene its look and behaviour. A component names its fields and operations once, in its
// source; scene files, checks, saving and cloning work on that list (object_type.h).
//   class Greeter final : public Component {
//   public:
//       static const ObjectType<Greeter> Type;
//       void Greet();
//   private:
//       void OnStart() override;
//       Ref<TextLabel> _label;
//   };
//
// Life: OnCreate once, when the object is active for the first time. OnEnable whenever the component begins to work:
// it is enabled, and its object is active. OnStart once, before its first frame. OnFrame and OnLateFrame in each frame,
// OnFixedStep in each step of fixed length. OnDisable when it stops working; OnDestroy once, if it was ever created.
// All components of a scene are created before any starts. The constructor knows no object yet. An exception ends only
// the hook that throws; it is logged.
#pragma once

#include <cstdint>
#include <vector>

#include "platform/objects/object_type.h"
#include "platform/objects/ref.h"

namespace Vantrell {

class Routine;
class RoutineHandle;
class SceneObject;
class Transform;

class Component : public Referable {
public:
    using HookOwner = Component;

    SceneObject* GetObject() const { return _object; }
    Transform& GetTransform() const;
    const AnyObjectType& GetType() const { return *_type; }

    bool IsEnabled() const { return _isEnabled; }
    void SetEnabled(bool isEnabled);
    // Enabled, and the object active in the hierarchy.
    bool IsWorking() const { return _isWorking; }

    // The component alone, at the end of the frame or at once; SceneObject::Destroy takes the whole object.
    void Destroy();
    void DestroyNow();

    // Short for the same look-ups on the object; they are explained there.
    template <class T>
    T* GetComponent() const;
    template <class T>
    std::vector<T*> GetComponents() const;

    // Runs at once up to its first wait. Ends with the object's deactivation or destruction (routine.h).
    RoutineHandle StartRoutine(Routine routine);
    void StopAllRoutines();

protected:
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}
    virtual void OnFixedStep() {}
    virtual void OnFrame() {}
    virtual void OnLateFrame() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}

    virtual void OnPause() {}   // the application goes to the background
    virtual void OnResume() {}  // and comes back
    virtual void OnQuit() {}

    virtual void OnResize() {}  // its rectangle has a new size; told once the frame's layout is settled

private:
    template <class T>
    friend class ObjectType;
    friend class SceneObject;
    friend class ObjectLife;
    friend class World;

    // For a base class whose work the classes on top of it must not be able to leave out: it makes these two final.
    // The second one follows the first in any case, also where OnDestroy throws or isn't due.
    virtual void BeforeCreate() {}
    virtual void AfterDestroy() {}

    SceneObject* _object = nullptr;
    const AnyObjectType* _type = nullptr;
    bool _isEnabled = true;
    bool _isWorking = false;
    bool _isDoomed = false;  // asked to be destroyed
    enum class Stage : uint8_t {
        New,
        Creating,
        Created,
        Started,
        Silent,   // was destroyed in its own creation and gets no more hooks
        Leaving,  // its last hooks have begun; others still find it
        Over,
    } _stage = Stage::New;
};

}  // namespace Vantrell

#include "platform/objects/scene_object.h"
