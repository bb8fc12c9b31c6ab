/*
 * Makes scenes, templates and assets from JSON files. For objects it works in two passes: Make and
 * Change build the whole tree and only note down each component with its JSON, then ReadWaiting
 * reads their fields, when every id of the file is known and references can point ahead. Rules are
 * checked last, on finished objects. A mistake is reported with its place and reading goes on, so
 * one pass finds many. The waiting list points into _root and _spelledOut, which must outlast it.
 */
#include "platform/scenes/data_reader.h"

#include <algorithm>

#include "foundation/format.h"
#include "foundation/services/data_files.h"
#include "foundation/text/misspelling.h"
#include "foundation/text/unicode.h"
#include "platform/frame/world.h"
#include "platform/objects/object_fields.h"
#include "platform/objects/object_life.h"
#include "platform/scenes/asset_list.h"
#include "platform/scenes/data_check.h"
#include "platform/scenes/references.h"
#include "platform/scenes/short_forms.h"
#include "platform/scenes/style_values.h"

namespace Vantrell {

namespace {

using Json::Node;

// Filled from the object before it is read, so that what "place" leaves out stays as it was.
// Change fills it by the order of these members: position, scale, rotation.
struct PlaceForm {
    Vector3 position, scale;
    Quaternion rotation;
    static constexpr auto Fields() {
        return FieldList(Field<&PlaceForm::position>(), Field<&PlaceForm::rotation>(), Field<&PlaceForm::scale>());
    }
};

// The layout must stay the first member, since the others take their starting values from it and
// members are initialized in the order of their declaration.
struct RectangleForm {
    RectangleLayout layout;
    Vector2 anchorMin = layout.AnchorMin, anchorMax = layout.AnchorMax, pivot = layout.Pivot;
    Vector2 position = layout.AnchoredPosition, size = layout.SizeDelta;
    static constexpr auto Fields() {
        return FieldList(Field<&RectangleForm::anchorMin>(), Field<&RectangleForm::anchorMax>(),
                         Field<&RectangleForm::pivot>(), Field<&RectangleForm::position>(),
                         Field<&RectangleForm::size>());
    }
};

const Node::object_t& MembersOf(const Node& node) {
    if (!node.is_object()) throw std::runtime_error("an object was expected");
    return node.get_ref<const Node::object_t&>();
}

const Node::array_t& ElementsOf(const Node& node) {
    if (!node.is_array()) throw std::runtime_error("a list was expected");
    return node.get_ref<const Node::array_t&>();
}

// Null when there is none.
const Node* Find(const Node& node, std::string_view key) {
    if (!node.is_object()) return nullptr;
    for (const auto& [name, value] : MembersOf(node)) {
        if (name == key) return &value;
    }
    return nullptr;
}

std::string TextOf(const Node& node, std::string_view key) {
    const Node* value = Find(node, key);
    return value ? Json::ReadText(*value) : std::string();
}

// An object without a name is told by its id, or else by its number among its siblings.
std::string PlaceOf(const SceneObject& object) {
    const SceneObject* parent = object.GetParent();
    // A child with the name Flag below Host is "Host/Flag"; without a name but with the id flag it
    // is "Host/#flag", and with neither "Host/[1]" for the sibling index 1. A root with neither
    // gives an empty text, and its children then stand without a slash in front.
    std::string own = object.Name.empty() && !object.Id.empty() ? '#' + object.Id : object.Name;
    if (!parent) return own;
    if (own.empty()) own = Format("[{0}]", object.GetSiblingIndex());
    const std::string above = PlaceOf(*parent);
    return above.empty() ? own : above + '/' + own;
}

void CollectIds(const SceneObject& object, std::vector<std::string>& ids) {
    if (!object.Id.empty()) ids.push_back(object.Id);
    for (const SceneObject* child : object.GetChildren()) CollectIds(*child, ids);
}

// Called once a class has turned out not to fit. A known class that can be made must therefore be
// of the other kind, a component instead of an asset or the reverse.
std::string ExplainUnknownClass(std::string_view key, std::string_view name) {
    if (name.empty()) return Format("\"{0}\" is missing, which names the class", key);
    const std::string missing = Format("there is no {0} \"{1}\"", key, name);
    if (const AnyObjectType* type = AnyObjectType::Find(name)) {
        if (!type->CanBeMade()) return missing + "; that class is abstract";
        return missing + (type->IsComponent() ? "; that class is a component" : "; that class is an asset");
    }
    const std::string nearest = DidYouMean(name, AnyObjectType::GetAllNames());
    return missing + (nearest.empty() ? "; a class is known once it has a Type of its own" : nearest);
}

std::string ExplainUnknownField(const AnyObjectType& type, std::string_view key) {
    std::vector<std::string> names;
    for (const FieldEntry* field : type.GetFields()) names.emplace_back(field->name);
    return "this field is unknown" + DidYouMean(key, names);
}

// Null, "", [] and {} are empty; 0 and false are values.
bool IsEmptyValue(const Node& value) { return value.empty() || value == ""; }

}  // namespace

// Takes off the first folder and the ending: "templates/ui/button.json" becomes "ui/button".
// Without a slash nothing is cut in front, since npos + 1 is 0.
std::string NameOfDataFile(std::string_view path) {
    path.remove_prefix(path.find('/') + 1);
    return std::string(path.substr(0, path.rfind('.')));
}

std::string DataPath(std::string_view folder, std::string_view name, std::string_view ending) {
    return ToLowerAscii(Format("{0}/{1}{2}", folder, name, ending));
}

bool DataReader::Open() {
    const auto content = Current<DataFiles>().Read(_path);
    // A missing file is not reported here, unlike broken text or a root that is no object. The
    // caller has to tell of it where it matters.
    if (!content) return false;
    try {
        // The style is put into the text before it is parsed, and calls are spelled out in the
        // parsed tree, so the rest of the reader meets neither short form.
        _root = Json::ParseDocument(FillInStyle(*content), _path);
        SpellOutCalls(_root);
    } catch (const JsonError& error) {
        ReportDataMistake(_path, error);
        return false;
    }
    if (!_root.is_object()) Report("", "the file must hold one object");
    return _root.is_object();
}

void DataReader::Report(std::string_view place, std::string_view problem) const {
    ReportDataMistake(_path, place, problem);
}

void DataReader::ReportFound(std::string_view place, JsonMistakes& mistakes) const {
    for (const auto& [path, problem] : mistakes.Found) Report(place, Format("{0}: {1}", path, problem));
    // Emptied so that the same list can be used again without telling a mistake twice.
    mistakes.Found.clear();
}

// Objects

DataReader::Scene DataReader::ReadScene() {
    Scene scene;
    JsonMistakes mistakes;
    // Open must have returned true before, as MembersOf throws for a root that is no object and
    // nothing here would catch it.
    for (const auto& [key, value] : MembersOf(_root)) {
        mistakes.ReadWithin(key, [&, &key = key, &value = value] {
            if (key == "name") {
                scene.name = Json::ReadText(value);
                // The name has to lead back to this file: a scene named "Menu" belongs in the file
                // that DataPath gives for "menu". The game itself doesn't compare them.
                if (IsCheckingData() && DataPath("scenes", scene.name) != _path) {
                    throw std::runtime_error(
                        Format("the scene {0} would be looked for in {1}", scene.name, DataPath("scenes", scene.name)));
                }
            } else if (key == "objects") {
                for (const Node& node : ElementsOf(value)) {
                    // The objects are held by pointer, so they stay where they are when the list
                    // grows. _ids and _waiting rely on that.
                    scene.roots.push_back(Make(node, nullptr));
                    Change(node, *scene.roots.back());
                }
            } else {
                throw std::runtime_error("this field is unknown; a scene has a name and objects");
            }
        });
    }
    ReportFound("", mistakes);
    // Only now does each object of the scene exist, so a field may refer to one that stands
    // further down in the file.
    ReadWaiting();
    for (const auto& root : scene.roots) CheckRules(*root);
    return scene;
}

std::unique_ptr<SceneObject> DataReader::ReadTemplate() {
    if (!Open()) return nullptr;
    auto object = Make(_root, nullptr);
    Change(_root, *object);
    JsonMistakes mistakes;
    mistakes.ReadWithin("parameters", [&] { DeclareParameters(_path, _root, *object); });
    ReportFound("", mistakes);
    ReadWaiting();
    CheckRules(*object);
    return object;
}

std::unique_ptr<SceneObject> DataReader::Make(const Node& node, const SceneObject* parent) {
    JsonMistakes mistakes;
    std::unique_ptr<SceneObject> object;
    mistakes.ReadWithin("template", [&] {
        const std::string name = TextOf(node, "template");
        if (name.empty()) return;
        // This must come before IsBeingRead is asked. A template that is still being read gives
        // null here and keeps its null place; one without a file has its place erased again. So
        // the two can be told apart.
        const SceneObject* original = FindTemplate(name);
        if (Current<World>().GetAssets().IsBeingRead(name))
            throw std::runtime_error(Format("{0} would include itself", name));
        if (!original) throw std::runtime_error(Format("there is no template {0}{1}", name, HintAtFile(name)));
        object = ObjectLife::Copy(*original);
        // The copy's root gets an id only from the node that includes it. The ids inside stay, for
        // "changes" and for paths such as "panel/button" to find.
        object->Id.clear();
        // The mistakes of the template are told for its own file. The rules would only repeat
        // their consequences for each copy.
        if (PassOnMistakes(DataPath("templates", name), _path)) Excuse(*object);
    });
    // After a mistake an empty object takes the place of the template, so that the rest of the
    // node is still read and checked.
    if (!object) object = ObjectLife::Make({});
    if (!mistakes.Found.empty()) {
        // The object has no name from this node yet, since Change comes later, so the name is
        // taken from the JSON.
        const Node* name = Find(node, "name");
        const std::string above = parent ? PlaceOf(*parent) : "",
                          own = name && name->is_string() ? Json::ReadText(*name) : "";
        ReportFound(above.empty() || own.empty() ? above + own : above + '/' + own, mistakes);
    }
    return object;
}

void DataReader::Change(const Node& node, SceneObject& object) {
    // Only components that were there before this node can be changed by it. Two new ones of the
    // same class in one list therefore become two components, rather than the second changing the
    // first.
    const auto given = object.GetAllComponents();
    const auto firstWaiting = std::ssize(_waiting);
    JsonMistakes mistakes;
    const auto read = [&](std::string_view key, const Node& value) {
        // A value with an unknown style name is reported and not read, so it doesn't bring a
        // second complaint about its form.
        if ((key == "place" || key == "rectangle") && FindUnknownStyleValues(value, mistakes)) return;
        if (key == "name") {
            Json::Read(value, object.Name);
        } else if (key == "id") {
            Json::Read(value, object.Id);
            // The slash parts the ids of a path in FindById, so an id that held one could not be
            // found again.
            if (object.Id.find_first_of("#/:.") != object.Id.npos)
                throw std::runtime_error("an id has none of # / : .");
            // The first object keeps the id, and references go on leading to it.
            if (const auto [first, isNew] = _ids.emplace(object.Id, &object); !isNew) {
                throw std::runtime_error(Format("{0} has the id {1} already", PlaceOf(*first->second), object.Id));
            }
        } else if (key == "active") {
            object.SetActive(Json::ReadBool(value));
        } else if (key == "layer") {
            Json::Read(value, object.Layer);
        } else if (key == "tag") {
            Json::Read(value, object.Tag);
        } else if (key == "place") {
            Transform& transform = object.GetTransform();
            PlaceForm place{transform.GetLocalPosition(), transform.GetLocalScale(), transform.GetLocalRotation()};
            Json::Read(value, place);
            transform.SetLocalRotation(place.rotation);
            transform.SetLocalScale(place.scale);
            transform.SetLocalPosition(place.position);
        } else if (key == "rectangle") {
            RectangleForm form{object.GetTransform().GetLayout()};
            Json::Read(value, form);
            object.GetTransform().SetLayout({form.anchorMin, form.anchorMax, form.pivot, form.position, form.size});
        } else if (key == "look") {
            // A look is a single component, read as a list of one.
            AddComponents({&value, 1}, object, given);
        } else if (key == "components") {
            AddComponents(ElementsOf(value), object, given);
        } else if (key == "children") {
            for (const Node& child : ElementsOf(value)) {
                // The child is attached before it is read, so that its mistakes are told with the
                // full place below its parents.
                ObjectLife::Attach(Make(child, &object), &object, nullptr);
                Change(child, *object.GetChild(object.GetChildCount() - 1));
            }
        } else if (key == "changes") {
            for (const auto& [id, change] : MembersOf(value)) {
                mistakes.ReadWithin(id, [&, &id = id, &change = change] { ChangeInner(id, change, object); });
            }
        } else if (key != "template" && (key != "parameters" || &node != &_root)) {
            // Its fields are read before those that are written out beside it, which therefore win.
            const auto known = std::ssize(_waiting);
            // The spelled out JSON is kept in _spelledOut because _waiting points into it until
            // the fields are read.
            Change(_spelledOut.emplace_back(SpellOutParameter(TextOf(node, "template"), key, value)), object);
            // Moves what the parameter added to the front of this object's part of the list. If
            // own1 and own2 were waiting and the parameter adds p, the order becomes p, own1,
            // own2, and the later ones write over the earlier.
            std::rotate(_waiting.begin() + firstWaiting, _waiting.begin() + known, _waiting.end());
        }
    };
    if (!node.is_object()) return Report(PlaceOf(object), "an object was expected");
    for (const auto& [key, value] : MembersOf(node)) {
        mistakes.ReadWithin(key, [&, &key = key, &value = value] { read(key, value); });
    }
    if (!mistakes.Found.empty()) ReportFound(PlaceOf(object), mistakes);
}

void DataReader::ChangeInner(std::string_view id, const Node& change, SceneObject& object) {
    SceneObject* inner = object.FindById(id);
    if (!inner) {
        std::vector<std::string> ids;
        CollectIds(object, ids);
        throw std::runtime_error("nothing in the template has this id" + DidYouMean(id, ids));
    }
    // Change passes over this key, so without the check the template would be left out and nobody
    // told.
    if (Find(change, "template")) throw std::runtime_error("a change can't put in a template; a new child can");
    Change(change, *inner);
}

void DataReader::AddComponents(std::span<const Node> nodes, SceneObject& object, const std::vector<Component*>& given) {
    for (const Node& node : nodes) {
        if (!node.is_object()) throw std::runtime_error("a component was expected: {\"component\": ...}");
        const std::string name = TextOf(node, "component");
        // "Lamp[1]" names the class Lamp. Without a bracket find gives npos, and the whole name is
        // taken.
        const std::string_view className = std::string_view(name).substr(0, name.find('['));
        const AnyObjectType* type = AnyObjectType::Find(className);
        if (!type || !type->CanBeMade() || !type->IsComponent()) {
            // Only this component is left out; those after it are still read.
            Report(PlaceOf(object), ExplainUnknownClass("component", className));
            continue;
        }
        Component* component = FindNumbered(given, name);
        const bool isNew = !component;
        // It is added without its fields, which ReadWaiting fills in once the ids are known.
        if (isNew) component = &ObjectLife::AddDormant(object, *type);
        // A numbered component that is new must have come to stand at its number. With one Lamp
        // there, "Lamp[1]" adds the second and fits, while "Lamp[3]" finds nothing at its place
        // and is reported.
        if (name != className && FindNumbered(object.GetAllComponents(), name) != component) {
            Report(PlaceOf(object),
                   Format("there is no {0} to change, nor is it the next one; they count from 0", name));
        }
        _waiting.push_back({component, &node, isNew});
    }
}

SceneObject* DataReader::FindById(std::string_view path) const {
    const size_t slash = path.find('/');
    // Only the first id of a path is one of this file. For "panel/button" the object panel is
    // looked up here, and button is searched for inside it, which reaches the ids that came with a
    // template.
    const auto own = _ids.find(path.substr(0, slash));
    if (own == _ids.end()) return nullptr;
    return slash == std::string_view::npos ? own->second : FindByIds(*own->second, path.substr(slash + 1));
}

// Fields

void DataReader::ReadWaiting() {
    // Lends this reader's ids to the references for as long as the fields are being read.
    const ReferenceScope scope([this](std::string_view id) { return FindById(id); });
    // The order counts: where two entries set the same field of a component, the later one wins.
    for (const WaitingComponent& waiting : _waiting) {
        ReadFields(*waiting.fields, *waiting.component, waiting.component->GetType(), waiting.isNew);
    }
    _waiting.clear();
}

void DataReader::ReadFields(const Node& node, Referable& object, const AnyObjectType& type, bool isNew) {
    auto* component = dynamic_cast<Component*>(&object);
    const std::string_view typeKey = component ? "component" : "asset";
    JsonMistakes mistakes;
    mistakes.ReadWithin(type.GetName(), [&] {
        for (const auto& [key, value] : MembersOf(node)) {
            if (key == typeKey) continue;
            mistakes.ReadWithin(key, [&, &key = key, &value = value] {
                // Each component may have this key, though it isn't looked up among the fields of
                // its type.
                if (component && key == "enabled") return component->SetEnabled(Json::ReadBool(value));
                const FieldEntry* field = type.FindField(key);
                if (!field) throw std::runtime_error(ExplainUnknownField(type, key));
                if (FindUnknownStyleValues(value, mistakes)) return;
                if (field->isRequired && IsEmptyValue(value)) throw std::runtime_error("this field must not be empty");
                field->Read(value, object);
            });
        }
        // A component that came with a template may leave out required fields, since this node
        // only changes it. A new one must name them all.
        if (!isNew) return;
        for (const FieldEntry* field : type.GetFields()) {
            // Only fields that are absent are added here; one that is there but empty has been
            // told above.
            if (field->isRequired && !Find(node, field->name))
                mistakes.Add(field->name, "this field must be filled in");
        }
    });
    if (mistakes.Found.empty()) return;
    // An object with faulty fields is not held to its rules, which could fail just because a value
    // wasn't read.
    _excused.insert(&object);
    ReportFound(component ? PlaceOf(*component->GetObject()) : "", mistakes);
}

// Rules

void DataReader::Excuse(const SceneObject& object) {
    _excused.insert(&object);
    for (const Component* component : object.GetAllComponents()) _excused.insert(component);
    for (const SceneObject* child : object.GetChildren()) Excuse(*child);
}

void DataReader::CheckRules(const SceneObject& object) const {
    // In the game this spares the walk through the whole tree.
    if (!IsCheckingData()) return;
    const RectangleLayout layout = object.GetTransform().GetLayout();
    // An anchorMin.X of 1 with an anchorMax.X of 0 is a mistake; equal values are allowed. The
    // object's own excuse covers only its rectangle, as components and children are looked up for
    // themselves.
    if ((layout.AnchorMin.X > layout.AnchorMax.X || layout.AnchorMin.Y > layout.AnchorMax.Y) &&
        !_excused.contains(&object)) {
        Report(PlaceOf(object), "rectangle: anchorMin lies beyond anchorMax");
    }
    for (const Component* component : object.GetAllComponents())
        CheckRules(*component, component->GetType(), PlaceOf(object));
    for (const SceneObject* child : object.GetChildren()) CheckRules(*child);
}

void DataReader::CheckRules(const Referable& object, const AnyObjectType& type, std::string_view place) const {
    if (!IsCheckingData() || _excused.contains(&object)) return;
    JsonMistakes mistakes;
    mistakes.ReadWithin(type.GetName(), [&] { type.Check(object, mistakes); });
    ReportFound(place, mistakes);
}

// Assets

std::unique_ptr<Asset> DataReader::MakeAsset() {
    if (!Open()) return nullptr;
    const std::string name = TextOf(_root, "asset");
    const AnyObjectType* type = AnyObjectType::Find(name);
    if (!type || !type->CanBeMade() || type->IsComponent()) {
        Report("", ExplainUnknownClass("asset", name));
        return nullptr;
    }
    // The asset comes back without its fields. AssetList::Find enters it in its list first and
    // then calls ReadFields on this same reader, which still holds the parsed file.
    return AssetList::Make(*type);
}

void DataReader::ReadFields(Asset& asset) {
    // An asset counts as new, so its required fields must all be there.
    ReadFields(_root, asset, asset.GetType(), true);
    CheckRules(asset, asset.GetType(), "");
}

}  // namespace Vantrell
