// Makes objects and assets out of one file below data/. README.md tells what the files look like.
// A mistake in a file never stops it: it is reported with the file, object and field, and the rest is read.
#pragma once

#include <list>
#include <map>
#include <memory>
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

    std::unique_ptr<SceneObject> Make(const Json::Node& node);  // still without what the node says of it
    void Change(const Json::Node& node, SceneObject& object);
    void AddComponents(std::span<const Json::Node> nodes, SceneObject& object, const std::vector<Component*>& given);
    void ReadWaiting();
    void ReadFields(const Json::Node& node, Referable& object, const AnyObjectType& type, bool isNew);
    SceneObject* FindById(std::string_view path) const;
    void Report(std::string_view place, std::string_view problem) const;
    void ReportFound(std::string_view place, JsonMistakes& mistakes) const;

    std::string _path;
    Json::Node _root;
    std::list<Json::Node> _spelledOut;  // the long forms of parameters, to which waiting components point
    std::map<std::string, SceneObject*, std::less<>> _ids;
    std::vector<WaitingComponent> _waiting;  // their references may lead to what comes later in the file
};

}  // namespace Vantrell
