// How a component and the components below it in the scene find each other: the parent refreshes its sub-elements, and
// they read what they show from the nearest context provider above them.
#pragma once

#include "platform/objects/scene_object.h"

namespace Vantrell::Utils {

// A component that belongs to a parent of type T.
template <class T>
class ISubElement {
public:
    virtual ~ISubElement() = default;

    virtual void Refresh(T& parent) = 0;

    // Refreshes all sub-elements on the parent's object and on those below it.
    static void RefreshChildComponents(T& parent, Inactive inactive = Inactive::Include) {
        for (ISubElement* child : parent.GetObject()->template GetComponentsInChildren<ISubElement>(inactive)) {
            child->Refresh(parent);
        }
    }
};

// Something that has a context of type T, such as the entity that an actor shows.
template <class T>
class IContextProvider {
public:
    virtual ~IContextProvider() = default;

    T Context() const {
        T context{};
        GetContext(context);
        return context;
    }

private:
    // Fills a parameter instead of returning, so that one class can provide contexts of several types.
    virtual void GetContext(T& context) const = 0;
};

}  // namespace Vantrell::Utils
