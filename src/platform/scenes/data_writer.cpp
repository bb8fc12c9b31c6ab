/*
 * Splices the changed fields of one component into the text of a JSON file without writing the
 * document anew. WriteFields parses the text only to be sure that it is sound, then looks for the
 * component in the raw text, where spacing and order are still there. For each field of the type
 * it compares the component with a fresh one that was filled from the text, and replaces or
 * inserts a value only where the two differ. Every edit shifts the places behind it, so they are
 * looked up again for each field.
 */
#include "platform/scenes/data_writer.h"

#include <optional>
#include <vector>

#include "foundation/format.h"
#include "foundation/json/document.h"
#include "platform/objects/object_fields.h"
#include "platform/scenes/references.h"
#include "platform/scenes/scene_list.h"
#include "platform/scenes/short_forms.h"
#include "platform/scenes/style_values.h"

namespace Vantrell {

namespace {

// Finds its way in a text that is known to be sound JSON. A place is the index of a value's first letter.
class JsonText {
public:
    explicit JsonText(std::string_view text) : _text(text) {}

    size_t SkipSpace(size_t place) const { return std::min(_text.find_first_not_of(" \t\r\n", place), _text.size()); }

    // The index just behind the value. A number or bare word that ends the text gives npos. There
    // are no checks of bounds, so the text has to be parsed successfully before.
    size_t EndOf(size_t place) const {
        if (_text[place] == '"') {
            for (++place; _text[place] != '"'; ++place) {
                // The letter after a backslash is passed over as well, so an escaped quote doesn't
                // end the string.
                if (_text[place] == '\\') ++place;
            }
            return place + 1;
        }
        if (_text[place] != '{' && _text[place] != '[') return _text.find_first_of(" \t\r\n,]}", place);
        size_t end = place + 1;
        // Leaves the end of the last member; with empty brackets it stays right behind the opening
        // one.
        ForEach(place, [&](std::string_view, size_t inner) { end = EndOf(inner); });
        return SkipSpace(end) + 1;
    }

    // Calls visit(key, place) for each member of an object or element of a list; elements have no key.
    void ForEach(size_t place, auto visit) const {
        const bool isObject = _text[place] == '{';
        if (!isObject && _text[place] != '[') return;
        for (place = SkipSpace(place + 1); _text[place] != '}' && _text[place] != ']';) {
            std::string_view key;
            if (isObject) {
                const size_t end = EndOf(place);
                // Cuts off both quotes: the key "id" at place 4 ends at 8, so two letters from 5
                // on are taken. Escapes stay undecoded.
                key = _text.substr(place + 1, end - place - 2);
                place = SkipSpace(SkipSpace(end) + 1);  // past the colon
            }
            visit(key, place);
            place = SkipSpace(EndOf(place));
            if (_text[place] == ',') place = SkipSpace(place + 1);
        }
    }

    // Of a key that is written twice, the last one counts.
    std::optional<size_t> Find(size_t object, std::string_view wanted) const {
        std::optional<size_t> found;
        ForEach(object, [&](std::string_view key, size_t place) {
            if (key == wanted) found = place;
        });
        return found;
    }

    bool Says(size_t object, std::string_view key, std::string_view value) const {
        const auto place = Find(object, key);
        return place && _text.substr(*place + 1, EndOf(*place) - *place - 2) == value;
    }

private:
    std::string_view _text;
};

// The object with that id, somewhere below a place.
std::optional<size_t> FindObject(const JsonText& text, size_t place, std::string_view id) {
    // The outer object is tried before those inside it, and the first match in the order of the
    // text wins.
    if (text.Says(place, "id", id)) return place;
    std::optional<size_t> found;
    text.ForEach(place, [&](std::string_view, size_t inner) {
        if (!found) found = FindObject(text, inner, id);
    });
    return found;
}

// The number tells how many components of the same class come before this one in the object. For
// the second Sequencer it is 1: the first entry with the plain name lowers it to 0, and the next
// such entry is the match.
std::optional<size_t> FindComponent(const JsonText& text, size_t object, const Component& component) {
    const std::string_view name = component.GetType().GetName();
    int number = 0;
    for (const Component* other : component.GetObject()->GetAllComponents()) {
        if (other == &component) break;
        if (&other->GetType() == &component.GetType()) ++number;
    }
    std::vector<size_t> listed;
    const auto add = [&](std::string_view, size_t place) { listed.push_back(place); };
    text.ForEach(object, [&](std::string_view key, size_t place) {
        if (key == "look") add(key, place);
        if (key == "components") text.ForEach(place, add);
    });
    for (const size_t place : listed) {
        if (text.Says(place, "component", Format("{0}[{1}]", name, number))) return place;
        if (text.Says(place, "component", name) && number-- == 0) return place;
    }
    return {};
}

SceneObject& GetRoot(SceneObject& object) { return object.GetParent() ? GetRoot(*object.GetParent()) : object; }

}  // namespace

std::string WriteFields(std::string_view file, const Component& component) {
    Json::ParseDocument(file, "The file to be changed");  // throws unless it is sound
    SceneObject& object = *component.GetObject();
    std::string written(file);
    // Builds a new JsonText on each call, since that holds only a view, which an edit of the
    // string invalidates.
    const auto findPlace = [&]() -> std::optional<size_t> {
        const JsonText text(written);
        const auto place = object.Id.empty() ? std::nullopt : FindObject(text, text.SkipSpace(0), object.Id);
        return place ? FindComponent(text, *place, component) : std::nullopt;
    };
    // Checked before any edit, because the loop below uses the result of findPlace without asking
    // again.
    if (!findPlace()) {
        throw std::runtime_error(
            Format("The file has no {0} of an object #{1}", component.GetType().GetName(), object.Id));
    }

    // Lets "#id" in the values lead to objects of the same scene, or of the same tree when the
    // object is in no scene. It has to live as long as fields are read.
    const ReferenceScope scope([&](std::string_view path) -> SceneObject* {
        for (SceneObject* root : object.GetScene() ? object.GetScene()->GetRoots() : std::vector{&GetRoot(object)}) {
            if (SceneObject* found = FindByIds(*root, path)) return found;
        }
        return nullptr;
    });
    const auto other = component.GetType().Make();  // reads what the text says now
    for (const FieldEntry* field : component.GetType().GetFields()) {
        const size_t place = *findPlace();
        const JsonText text(written);
        const auto value = text.Find(place, field->name);
        const size_t end = value ? text.EndOf(*value) : 0;
        if (value) {
            JsonMistakes mistakes;  // a value that can't be read is replaced
            mistakes.ReadWithin(field->name, [&] {
                // Styles are filled in on a copy of the text and short forms in the parsed node,
                // so the file keeps its own spelling when the value hasn't changed.
                const std::string said = FillInStyle(std::string_view(written).substr(*value, end - *value));
                Json::Node spelled = Json::ParseDocument(said, "");
                SpellOutCalls(spelled);
                field->Read(spelled, *other);
            });
        }
        const std::string now = field->Write(component);
        // Both sides are written by the same field, so another spelling of an equal value is no
        // change. A field that the text lacks still has the class's default in the fresh
        // component.
        if (now == field->Write(*other)) continue;
        if (value) {
            written.replace(*value, end - *value, now);
        } else {
            // Ends up behind the last member. There is at least the "component" that the search
            // matched, so the leading comma is right.
            size_t last = place + 1;
            text.ForEach(place, [&](std::string_view, size_t member) { last = text.EndOf(member); });
            written.insert(last, Format(", \"{0}\": {1}", field->name, now));
        }
    }
    return written;
}

}  // namespace Vantrell
