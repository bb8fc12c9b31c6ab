// Makes objects and assets out of one file below data/. README.md tells what the files look like.
// A mistake in a file never stops it: it is reported with the file, object and field, and the rest is read.
#pragma once

#include <list>
#include <map>
#include <memory>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/json/document.h"
#include "platform/objects/asset.h"
#include "platform/objects/scene_object.h"

namespace Vantrell {

// Such as "scenes/mainmenu.json" for "MainMenu".
std::string DataPath(std::string_view folder, std::string_view name, std::string_view ending = ".json");
// Such as "icons/coin" for "sprites/icons/coin.json".
std::string NameOfDataFile(std::string_view path);

class DataReader {
public:
    explicit DataReader(std::string path) : _path(std::move(path)) {}

    // False without a report when there is no such file.
    bool Open();

    struct Scene {
        std::string name;  // empty when the file doesn't tell one
        std::vector<std::unique_ptr<SceneObject>> roots;
    };
    Scene ReadScene();

    // Null when there is no such file, or when it holds something else.
    std::unique_ptr<SceneObject> ReadTemplate();
    std::unique_ptr<Asset> MakeAsset();
    void ReadFields(Asset& asset);

private:
    struct WaitingComponent {
        Component* component;
        const Json::Node* fields;
        bool isNew;  // else it belongs to an included template, and these are changes
    };

    // Still without what the node says of it, and without its parent.
    std::unique_ptr<SceneObject> Make(const Json::Node& node, const SceneObject* parent);
    void Change(const Json::Node& node, SceneObject& object);
    void ChangeInner(std::string_view id, const Json::Node& change, SceneObject& object);
    void AddComponents(std::span<const Json::Node> nodes, SceneObject& object, const std::vector<Component*>& given);
    void ReadWaiting();
    void ReadFields(const Json::Node& node, Referable& object, const AnyObjectType& type, bool isNew);
    void Excuse(const SceneObject& object);
    void CheckRules(const SceneObject& object) const;  // with all below it
    void CheckRules(const Referable& object, const AnyObjectType& type, std::string_view place) const;
    SceneObject* FindById(std::string_view path) const;
    void Report(std::string_view place, std::string_view problem) const;
    void ReportFound(std::string_view place, JsonMistakes& mistakes) const;

    std::string _path;
    Json::Node _root;
    std::list<Json::Node> _spelledOut;  // the long forms of parameters, to which waiting components point
    std::map<std::string, SceneObject*, std::less<>> _ids;
    std::vector<WaitingComponent> _waiting;  // their references may lead to what comes later in the file
    // What has a mistake that is told already, here or in its template. Its rules would only tell the consequences.
    std::set<const Referable*> _excused;
};

}  // namespace Vantrell
