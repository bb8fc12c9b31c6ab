/*
 * Turns the texts of references into the objects, components or assets they mean. FindReferred
 * takes a text with "#" as an id, which the innermost ReferenceScope looks up, and any other as
 * the name of an asset or template. Where the text names no component, Choose picks the first part
 * of the object that the wish accepts. Failures are thrown as std::runtime_error with a message
 * for whoever wrote the file.
 */
#include "platform/scenes/references.h"

#include <charconv>

#include "foundation/format.h"
#include "foundation/services/data_files.h"
#include "foundation/text/misspelling.h"
#include "platform/objects/object_fields.h"
#include "platform/scenes/data_reader.h"

namespace Vantrell {

namespace {

// The innermost living scope, or null. Each scope remembers the one before it and puts it back, so
// they have to end in reverse order.
ReferenceScope* current = nullptr;

// The order decides when several parts fit: the object itself, its transform, then its components
// as listed.
Referable* Choose(SceneObject& object, std::string_view text, const ReferenceWish& wish) {
    if (wish.fits(object)) return &object;
    if (wish.fits(object.GetTransform())) return &object.GetTransform();
    for (Component* component : object.GetAllComponents()) {
        if (wish.fits(*component)) return component;
    }
    throw std::runtime_error(Format("{0} has no component that fits here", text));
}

std::string ExplainUnknownName(std::string_view name, const ReferenceWish& wish) {
    // Only texts without "#" get here, so an id that exists means that the sign was forgotten.
    if (wish.takesObjects && ReferenceScope::Find(name)) return Format("{0} leads nowhere; did you mean #{0}?", name);
    const std::string_view kind = wish.assetType ? wish.assetType->GetName() : wish.takesAssets ? "asset" : "template";
    return Format("there is no {0} {1}{2}", kind, name, HintAtFile(name));
}

}  // namespace

std::string HintAtFile(std::string_view name) {
    std::vector<std::string> names;
    for (const std::string& path : ListFilesBelow("")) {
        names.push_back(NameOfDataFile(path));
        if (Json::EqualInAnyCase(names.back(), name)) return Format("; {0} is of another kind, or can't be read", path);
    }
    return DidYouMean(name, names);
}

Component* FindNumbered(std::span<Component* const> components, std::string_view text) {
    const size_t bracket = text.find('[');
    const std::string_view name = text.substr(0, bracket);
    int number = 0;
    // Reading stops at the closing bracket. If there is no number in the brackets, it stays 0,
    // which means the first.
    if (bracket != std::string_view::npos) std::from_chars(&text[bracket] + 1, text.data() + text.size(), number);
    for (Component* component : components) {
        if (component->GetType().GetName() == name && number-- == 0) return component;
    }
    return nullptr;
}

// Follows only the object that FindById gives for the first part; if the rest isn't below it, the
// result is null.
SceneObject* FindByIds(SceneObject& start, std::string_view path) {
    const size_t slash = path.find('/');
    SceneObject* found = start.FindById(path.substr(0, slash));
    return found && slash != std::string_view::npos ? FindByIds(*found, path.substr(slash + 1)) : found;
}

ReferenceScope::ReferenceScope(Finder find) : _find(std::move(find)), _before(std::exchange(current, this)) {}
ReferenceScope::~ReferenceScope() { current = _before; }
SceneObject* ReferenceScope::Find(std::string_view id) { return current ? current->_find(id) : nullptr; }

Referable* FindReferred(std::string_view text, const ReferenceWish& wish) {
    if (!text.starts_with('#')) {
        // Assets go before templates: one that is found but doesn't fit throws, and no template of
        // that name is tried.
        if (Asset* asset = wish.takesAssets ? FindAnyAsset(text, wish.assetType) : nullptr) {
            if (wish.fits(*asset)) return asset;
            throw std::runtime_error(Format("{0} is of another type", text));
        }
        SceneObject* object = wish.takesObjects ? FindTemplate(text) : nullptr;
        if (!object) throw std::runtime_error(ExplainUnknownName(text, wish));
        return Choose(*object, text, wish);
    }
    const size_t colon = text.find(':');
    // In "#other:Sequencer[1]" the colon is at 6, so five letters from 1 on give "other". Without
    // a colon the count is huge, and substr takes all that is left.
    SceneObject* object = ReferenceScope::Find(text.substr(1, colon - 1));
    if (!object) throw std::runtime_error(Format("{0} leads nowhere", text));
    if (colon == std::string_view::npos) return Choose(*object, text, wish);
    Component* component = FindNumbered(object->GetAllComponents(), text.substr(colon + 1));
    if (!component) throw std::runtime_error(Format("{0} has no {1}", text.substr(0, colon), text.substr(colon + 1)));
    // A component that is named outright has to fit itself; no other is chosen in its place.
    if (!wish.fits(*component)) throw std::runtime_error(Format("{0} is of another type", text));
    return component;
}

}  // namespace Vantrell
