#include "platform/scenes/data_reader.h"

#include <algorithm>

#include "foundation/log.h"
#include "foundation/services/data_files.h"
#include "platform/art/sprite.h"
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

// Where mistakes go while all files are checked; the log otherwise.
std::vector<std::string>* mistakeList = nullptr;

struct PlaceForm {
    Vector3 position, scale;
    Quaternion rotation;
    static constexpr auto Fields() {
        return FieldList(Field<&PlaceForm::position>(), Field<&PlaceForm::rotation>(), Field<&PlaceForm::scale>());
    }
};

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

}  // namespace

std::string DataPath(std::string_view folder, std::string_view name, std::string_view ending) {
    std::string path = Format("{0}/{1}{2}", folder, name, ending);
    for (char& letter : path) {
        if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
    }
    return path;
}

bool DataReader::Open() {
    const auto content = Current<DataFiles>().Read(_path);
    if (!content) return false;
    try {
        _root = Json::ParseDocument(FillInStyle(*content), _path);
        SpellOutCalls(_root);
    } catch (const JsonError& error) {
        const std::string_view problem = error.what();
        Report("", problem.substr(_path.size() + 2));
    }
    return _root.is_object();
}

void DataReader::Report(std::string_view place, std::string_view problem) const {
    const std::string mistake = Format(place.empty() ? "{0}: {2}" : "{0}: {1}: {2}", _path, place, problem);
    if (mistakeList) {
        mistakeList->push_back(mistake);
    } else {
        Core::Log::Loggers::Scene.Error("{0}", mistake);
    }
}

void DataReader::ReportFound(std::string_view place, JsonMistakes& mistakes) const {
    for (const auto& [path, problem] : mistakes.Found) Report(place, Format("{0}: {1}", path, problem));
    mistakes.Found.clear();
}

// Objects

DataReader::Scene DataReader::ReadScene() {
    Scene scene;
    JsonMistakes mistakes;
    for (const auto& [key, value] : MembersOf(_root)) {
        mistakes.ReadWithin(key, [&, &key = key, &value = value] {
            if (key == "name") {
                scene.name = Json::ReadText(value);
            } else if (key == "objects") {
                for (const Node& node : ElementsOf(value)) {
                    scene.roots.push_back(Make(node));
                    Change(node, *scene.roots.back());
                }
            } else {
                throw std::runtime_error("this field is unknown");
            }
        });
    }
    ReportFound("", mistakes);
    ReadWaiting();
    return scene;
}

std::unique_ptr<SceneObject> DataReader::ReadTemplate() {
    if (!Open()) return nullptr;
    auto object = Make(_root);
    Change(_root, *object);
    JsonMistakes mistakes;
    mistakes.ReadWithin("parameters", [&] { DeclareParameters(_path, _root, *object); });
    ReportFound("", mistakes);
    ReadWaiting();
    return object;
}

std::unique_ptr<SceneObject> DataReader::Make(const Node& node) {
    JsonMistakes mistakes;
    std::unique_ptr<SceneObject> object;
    mistakes.ReadWithin("template", [&] {
        const std::string name = TextOf(node, "template");
        if (name.empty()) return;
        const SceneObject* original = FindTemplate(name);
        if (!original) throw std::runtime_error(Format("there is no template {0}, or it includes itself", name));
        object = ObjectLife::Copy(*original);
        object->Id.clear();
    });
    if (!object) object = ObjectLife::Make({});
    if (!mistakes.Found.empty()) ReportFound(TextOf(node, "name"), mistakes);
    return object;
}

void DataReader::Change(const Node& node, SceneObject& object) {
    const auto given = object.GetAllComponents();
    const auto firstWaiting = std::ssize(_waiting);
    JsonMistakes mistakes;
    const auto read = [&](std::string_view key, const Node& value) {
        if (key == "name") {
            Json::Read(value, object.Name);
        } else if (key == "id") {
            Json::Read(value, object.Id);
            if (!_ids.emplace(object.Id, &object).second) throw std::runtime_error("another object has the same id");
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
            AddComponents({&value, 1}, object, given);
        } else if (key == "components") {
            AddComponents(ElementsOf(value), object, given);
        } else if (key == "children") {
            for (const Node& child : ElementsOf(value)) {
                ObjectLife::Attach(Make(child), &object, nullptr);
                Change(child, *object.GetChild(object.GetChildCount() - 1));
            }
        } else if (key == "changes") {
            for (const auto& [id, change] : MembersOf(value)) {
                SceneObject* inner = object.FindById(id);
                if (!inner) throw std::runtime_error(Format("there is no {0} in the template", id));
                Change(change, *inner);
            }
        } else if (key != "template" && (key != "parameters" || &node != &_root)) {
            // Its fields are read before those that are written out beside it, which therefore win.
            const auto known = std::ssize(_waiting);
            Change(_spelledOut.emplace_back(SpellOutParameter(TextOf(node, "template"), key, value)), object);
            std::rotate(_waiting.begin() + firstWaiting, _waiting.begin() + known, _waiting.end());
        }
    };
    if (!node.is_object()) return Report(object.GetPath(), "an object was expected");
    for (const auto& [key, value] : MembersOf(node)) {
        mistakes.ReadWithin(key, [&, &key = key, &value = value] { read(key, value); });
    }
    if (!mistakes.Found.empty()) ReportFound(object.GetPath(), mistakes);
}

void DataReader::AddComponents(std::span<const Node> nodes, SceneObject& object, const std::vector<Component*>& given) {
    for (const Node& node : nodes) {
        const std::string name = TextOf(node, "component");
        const std::string_view className = std::string_view(name).substr(0, name.find('['));
        const AnyObjectType* type = AnyObjectType::Find(className);
        if (!type || !type->CanBeMade() || !type->IsComponent()) {
            Report(object.GetPath(), Format("there is no component \"{0}\"", name));
            continue;
        }
        Component* component = FindNumbered(given, name);
        const bool isNew = !component;
        if (isNew) component = &ObjectLife::AddDormant(object, *type);
        _waiting.push_back({component, &node, isNew});
    }
}

SceneObject* DataReader::FindById(std::string_view path) const {
    const size_t slash = path.find('/');
    const auto own = _ids.find(path.substr(0, slash));
    if (own == _ids.end()) return nullptr;
    return slash == std::string_view::npos ? own->second : FindByIds(*own->second, path.substr(slash + 1));
}

// Fields

void DataReader::ReadWaiting() {
    const ReferenceScope scope([this](std::string_view id) { return FindById(id); });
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
                if (component && key == "enabled") return component->SetEnabled(Json::ReadBool(value));
                const FieldEntry* field = type.FindField(key);
                if (!field) throw std::runtime_error("this field is unknown");
                field->Read(value, object);
            });
        }
        if (!isNew) return;
        for (const FieldEntry* field : type.GetFields()) {
            const Node* value = field->isRequired ? Find(node, field->name) : nullptr;
            if (!field->isRequired || (value && !Json::IsNull(*value))) continue;
            mistakes.ReadWithin(field->name, [] { throw std::runtime_error("this field must be filled in"); });
        }
    });
    if (!mistakes.Found.empty()) ReportFound(component ? component->GetObject()->GetPath() : "", mistakes);
}

// Assets

std::unique_ptr<Asset> DataReader::MakeAsset() {
    if (!Open()) return nullptr;
    const std::string name = TextOf(_root, "asset");
    const AnyObjectType* type = AnyObjectType::Find(name);
    if (!type || !type->CanBeMade() || type->IsComponent()) {
        Report("", Format("there is no asset \"{0}\"", name));
        return nullptr;
    }
    return AssetList::Make(*type);
}

void DataReader::ReadFields(Asset& asset) { ReadFields(_root, asset, asset.GetType(), true); }

// The check of all files

std::vector<std::string> FindDataMistakes() {
    std::vector<std::string> mistakes = FindSpriteMistakes();
    mistakeList = &mistakes;
    const auto forEach = [&](auto& self, const std::string& folder, const std::string& inner, auto visit) -> void {
        for (const std::string& path : Current<DataFiles>().List(inner)) {
            if (!path.ends_with(".json")) continue;
            const std::string name = path.substr(folder.size() + 1, path.size() - folder.size() - 6);
            if (path == DataPath(folder, name)) {
                visit(name);
            } else {
                mistakes.push_back(path + ": the name of the file must be in lower case");
            }
        }
        for (const std::string& path : Current<DataFiles>().ListFolders(inner)) self(self, folder, path, visit);
    };
    forEach(forEach, "assets", "assets", [](const std::string& name) { FindAnyAsset(name, nullptr); });
    forEach(forEach, "templates", "templates", [](const std::string& name) { FindTemplate(name); });
    forEach(forEach, "scenes", "scenes", [](const std::string& name) {
        DataReader reader(DataPath("scenes", name));
        if (reader.Open()) reader.ReadScene();
    });
    mistakeList = nullptr;
    return mistakes;
}

}  // namespace Vantrell
