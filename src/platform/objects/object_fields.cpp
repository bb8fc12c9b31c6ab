/*
 * Turns the calls that scene data gives to events into targets, operations and arguments. The
 * target is found first, then the operation by its name, and the argument last, because the
 * operation decides how it is read. Finding the operation may move the target from an object to
 * one of its components. Mistakes leave as runtime_error with a text for whoever wrote the data.
 */
#include "platform/objects/object_fields.h"

#include <cmath>

#include "foundation/format.h"
#include "foundation/json/document.h"
#include "platform/scenes/data_check.h"
#include "platform/scenes/references.h"

namespace Vantrell {

// These match the extern template lines in the header. A type listed there but not here would fail
// to link.
template const ValueOperations ValueOperations::Of<bool>;
template const ValueOperations ValueOperations::Of<int>;
template const ValueOperations ValueOperations::Of<float>;
template const ValueOperations ValueOperations::Of<std::string>;
template const ValueOperations ValueOperations::Of<Vector2>;
template const ValueOperations ValueOperations::Of<Vector3>;
template const ValueOperations ValueOperations::Of<Color>;
template const ValueOperations ValueOperations::Of<Ref<SceneObject>>;
template const ValueOperations ValueOperations::Of<AuthoredEvent<>>;

namespace {

// What every object and every component can do.
const OperationEntry objectOperations[] = {
    Operation<&SceneObject::SetActive>(),
    Operation<&SceneObject::Destroy>(),
};
const OperationEntry componentOperations[] = {
    Operation<&Component::SetEnabled>(),
};

// The result points into the given list, which must outlive it.
const OperationEntry* FindIn(std::span<const OperationEntry> operations, std::string_view name) {
    const auto found = std::ranges::find(operations, name, &OperationEntry::name);
    return found == operations.end() ? nullptr : &*found;
}

// The target becomes the component that has the operation.
const OperationEntry* FindOperation(Ref<Referable>& target, std::string_view name) {
    if (const auto* asset = dynamic_cast<Asset*>(target.Get())) return asset->GetType().FindOperation(name);
    if (const auto* component = dynamic_cast<Component*>(target.Get())) {
        // The type's own operation wins over the shared one of the same name.
        const OperationEntry* operation = component->GetType().FindOperation(name);
        return operation ? operation : FindIn(componentOperations, name);
    }
    const auto* object = dynamic_cast<SceneObject*>(target.Get());
    if (!object) return nullptr;
    // Here the shared ones win, so Destroy on an object means the object even if a component has a
    // Destroy too. SetEnabled isn't among them: it needs a component as target, unless a
    // component's type lists it.
    if (const OperationEntry* operation = FindIn(objectOperations, name)) return operation;
    for (Component* component : object->GetAllComponents()) {
        const OperationEntry* operation = component->GetType().FindOperation(name);
        if (!operation) continue;
        // The method is later called on the target itself through a bare method pointer, so the
        // target must be the component whose type has the operation. The first such component
        // wins.
        target = component;
        return operation;
    }
    return nullptr;
}

EventArgument ReadArgument(const std::string& json, const OperationEntry& operation) {
    const Json::Node node = Json::ParseDocument(json, "argument");
    // Null gives the empty argument, index 0, which the check of the whole list takes as left out.
    if (Json::IsNull(node)) return {};
    switch (operation.argument) {
        case ArgumentKind::None:
            // Leads to the throw at the end, as anything but null is one argument too many.
            break;
        case ArgumentKind::Flag:
            return Json::ReadNew<bool>(node);
        case ArgumentKind::Integer:
            return Json::ReadNew<int64_t>(node);
        case ArgumentKind::Number:
            return Json::ReadNew<double>(node);
        case ArgumentKind::Text:
            RunNameCheck(operation.checkName, Json::ReadText(node));
            return Json::ReadNew<std::string>(node);
        case ArgumentKind::Object:
            // Assets and objects are both allowed here; assetType and fits narrow them to what the
            // operation takes.
            return Ref<Referable>(
                FindReferred(Json::ReadText(node), {true, true, operation.assetType, operation.fits}));
    }
    throw std::runtime_error("it takes none");
}

}  // namespace

void RunNameCheck(NameCheck check, const std::string& name) {
    // Ordinary texts have no check, and an empty name counts as not filled in, so both pass.
    if (check && !name.empty() && IsCheckingData()) check(name);
}

template <>
void Json::Read(const Node& node, AuthoredCalls& form) {
    const auto isText = [](const Node& call) { return call.is_string(); };  // a sound short call is spelled out by now
    if (node.is_object() || std::any_of(node.begin(), node.end(), isText)) {
        throw std::runtime_error("a call such as \"#id.Operation(argument)\", or a list of calls, was expected");
    }
    Read(node, form.calls);
    if (!IsCheckingData()) return;
    for (const AuthoredCall& call : form.calls) {
        const ArgumentKind wanted = call.Operation ? call.Operation->argument : ArgumentKind::None;
        // Fine are calls with their own argument, operations that take none, and those that take
        // what the event passes on. An event that gives an integer can't feed an operation that
        // wants a text, and one that gives nothing feeds none. A call without an operation counts
        // as taking none, so the line below has a name to show.
        if (call.Argument.index() != 0 || wanted == ArgumentKind::None || wanted == form.given) continue;
        throw std::runtime_error(Format("{0} needs an argument that this event doesn't give", call.Operation->name));
    }
}

AuthoredCall JsonForm<AuthoredCall>::From(const Form& form) {
    AuthoredCall call;
    call.Target = JsonForm<Ref<Referable>>::From(form.target);
    // An empty text reads as an empty reference without an error, so it has to be caught here.
    if (!call.Target) throw std::runtime_error("a target was expected");
    call.Operation = FindOperation(call.Target, form.operation);
    if (!call.Operation) throw std::runtime_error(Format("{0} has no operation {1}", form.target, form.operation));
    try {
        call.Argument = ReadArgument(form.argument.json, *call.Operation);
    } catch (const std::runtime_error& error) {
        // Puts the operation in front of the reason, as in "the argument of Destroy: it takes
        // none".
        throw std::runtime_error(Format("the argument of {0}: {1}", form.operation, error.what()));
    }
    return call;
}

}  // namespace Vantrell
