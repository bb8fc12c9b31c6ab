/*
 * Turns the short forms of scene files into the long form. DeclareParameters notes, under the path
 * of a template's file, which place inside the template each parameter stands for.
 * SpellOutParameter later looks a parameter up there and builds the nested "changes" that set this
 * place to the given value. Templates that a file builds on or includes must therefore be declared
 * before it. SpellOutCalls needs none of this and rewrites short calls by the form of their text
 * alone.
 */
#include "platform/scenes/short_forms.h"

#include <algorithm>
#include <cctype>
#include <map>
#include <optional>
#include <vector>

#include "foundation/format.h"
#include "foundation/text/misspelling.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "platform/scenes/data_reader.h"
#include "platform/scenes/references.h"

namespace Vantrell {

namespace {

struct ParameterPlace {
    std::vector<std::string> ids;  // from the template's own object inwards
    std::string component;         // none: the key is one of the object's
    std::string key;
};
using ParameterPlaces = std::map<std::string, ParameterPlace, std::less<>>;

struct DeclaredParameters {
    std::map<std::string, ParameterPlaces> byPath;
};

// An undeclared template gets an empty entry instead of an error. The references stay valid while
// other entries are added, as std::map doesn't move its elements.
const ParameterPlaces& ParametersOf(std::string_view templateName) {
    return InWorld<DeclaredParameters>().byPath[DataPath("templates", templateName)];
}

std::string TemplateOf(const Json::Node& object) {
    const auto name = object.find("template");
    return name != object.end() && name->is_string() ? name->get<std::string>() : "";
}

// Searches depth first, the node itself before what lies in it, and returns the first match, or
// null. The result points into the given node.
const Json::Node* FindWritten(const Json::Node& node, const std::string& id) {
    if (!node.is_structured()) return nullptr;
    if (const auto own = node.find("id"); own != node.end() && *own == id) return &node;
    for (const Json::Node& inner : node) {
        if (const Json::Node* found = FindWritten(inner, id)) return found;
    }
    return nullptr;
}

// "#label:Text._text" has its dot at 11 and its colon at 6, which gives the id "label", the
// component "Text" and the key "_text". Without a '#' the place lies in the template's own object.
ParameterPlace ReadPlace(const std::string& text, const Json::Node& file, SceneObject& made) {
    const size_t dot = text.find('.');
    if (dot == text.npos) throw std::runtime_error("a place such as #label:Text._text was expected");
    ParameterPlace place{{}, text.substr(0, dot), text.substr(dot + 1)};
    SceneObject* object = &made;
    if (text.starts_with('#')) {
        // Without a colon the id ends at the dot: "#area.children" gives the id "area", and the
        // erasing below leaves no component.
        const size_t colon = std::min(text.find(':'), dot);
        place.ids = {text.substr(1, colon - 1)};
        place.component.erase(0, colon + 1);
        object = made.FindById(place.ids.front());
        if (!object) throw std::runtime_error(Format("#{0} leads nowhere", place.ids.front()));
    }
    if (!place.component.empty()) {
        const Component* component = FindNumbered(object->GetAllComponents(), place.component);
        if (!component || (place.key != "enabled" && !component->GetType().FindField(place.key))) {
            throw std::runtime_error(Format("{0} leads nowhere", text));
        }
    } else if (const Json::Node* included = place.ids.empty() ? nullptr : FindWritten(file, place.ids.front())) {
        // The key may be a parameter of the included template. If "heading" of the template used
        // by #card stands for _text of Text in "title", the place becomes that one with the ids
        // "card", "title". Otherwise the key stays one of the object's own and isn't checked here.
        const ParameterPlaces& inner = ParametersOf(TemplateOf(*included));
        if (const auto forwarded = inner.find(place.key); forwarded != inner.end()) {
            const std::string id = place.ids.front();
            place = forwarded->second;
            place.ids.insert(place.ids.begin(), id);
        }
    }
    return place;
}

// "#flag.SetActive(true)" has its dot at 5 and its bracket at 15: target "#flag", operation
// "SetActive", argument true. An argument that isn't valid JSON is taken as a text, and empty
// brackets give none.
std::optional<Json::Node> ReadShortCall(const Json::Node& value) {
    if (!value.is_string()) return {};
    const std::string& text = value.get_ref<const std::string&>();
    const size_t dot = text.find('.'), bracket = std::min(text.find('('), text.size());
    const auto isLetter = [&](size_t at) { return std::isalpha(static_cast<unsigned char>(text[at])) != 0; };
    // Keeps ordinary texts out: a space before the bracket, or no letter after the '#' or the dot,
    // means that this is no call. A space within the argument is fine.
    if (!text.starts_with('#') || dot >= bracket || text.find(' ') < bracket || !isLetter(1) || !isLetter(dot + 1)) {
        return {};
    }
    Json::Node call = Json::Node::object();
    call["target"] = text.substr(0, dot);
    call["operation"] = text.substr(dot + 1, bracket - dot - 1);
    if (bracket == text.size()) return call;
    if (!text.ends_with(')')) return {};
    const std::string argument = text.substr(bracket + 1, text.size() - bracket - 2);
    if (!argument.empty())
        call["argument"] = Json::Node::accept(argument) ? Json::Node::parse(argument) : Json::Node(argument);
    return call;
}

}  // namespace

// The path must be spelled as DataPath gives it for the template's name, or ParametersOf won't
// find the entry.
void DeclareParameters(const std::string& path, const Json::Node& file, SceneObject& made) {
    ParameterPlaces& places = InWorld<DeclaredParameters>().byPath[path];
    // The base template's parameters come first, so that one of the same name declared here
    // replaces the inherited one.
    places = ParametersOf(TemplateOf(file));
    const auto declared = file.find("parameters");
    if (declared == file.end()) return;
    if (!declared->is_object()) throw std::runtime_error("an object was expected");
    for (const auto& [name, place] : declared->items()) {
        try {
            places[name] = ReadPlace(Json::ReadText(place), file, made);
        } catch (const std::exception& error) {
            throw std::runtime_error(name + ": " + error.what());
        }
    }
}

Json::Node SpellOutParameter(std::string_view templateName, std::string_view parameter, const Json::Node& value) {
    const ParameterPlaces& places = ParametersOf(templateName);
    const auto found = places.find(parameter);
    if (found == places.end()) {
        const std::string keys[] = {"name",      "id",   "active",     "layer",    "tag",      "place",
                                    "rectangle", "look", "components", "children", "template", "changes"};
        // A misspelled key of an ordinary object is likelier to be explained by these, so they are
        // tried before the template's parameters are listed.
        if (const std::string nearest = DidYouMean(parameter, keys); !nearest.empty()) {
            throw std::runtime_error("this field is unknown" + nearest);
        }
        std::string names;
        for (const auto& [name, place] : places) names += (names.empty() ? "" : ", ") + name;
        throw std::runtime_error(names.empty() ? "this field is unknown"
                                               : Format("this field is unknown; {0} takes {1}", templateName, names));
    }
    const ParameterPlace& place = found->second;
    Json::Node spelled = Json::Node::object();
    Json::Node* inner = &spelled;
    // Each id goes one level deeper. The ids "card", "title" with the component "Text", the key
    // "_text" and the value "Hi" give {"changes": {"card": {"changes": {"title": {"components":
    // [{"component": "Text", "_text": "Hi"}]}}}}}.
    for (const std::string& id : place.ids) inner = &(*inner)["changes"][id];
    if (!place.component.empty()) {
        inner = &(*inner)["components"][0];
        (*inner)["component"] = place.component;
    }
    (*inner)[place.key] = value;
    return spelled;
}

void SpellOutCalls(Json::Node& value) {
    if (auto call = ReadShortCall(value)) {
        // A call that stands alone becomes a list of one; within a list it replaces its element,
        // so that no list in a list arises.
        value = Json::Node::array();
        value.push_back(std::move(*call));
    } else if (value.is_array()) {
        for (Json::Node& element : value) {
            if (auto listed = ReadShortCall(element)) {
                element = std::move(*listed);
            } else {
                SpellOutCalls(element);
            }
        }
    } else if (value.is_object()) {
        for (auto member = value.begin(); member != value.end(); ++member) {
            // Places of parameters can look like calls: "#area.children" would become the
            // operation "children" of #area.
            if (member.key() != "parameters") SpellOutCalls(member.value());
        }
    }
}

}  // namespace Vantrell
