// The data assets and templates that were asked for so far. Each exists once.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "platform/objects/asset.h"
#include "platform/objects/scene_object.h"

namespace Vantrell {

class AssetList {
public:
    Asset* Find(std::string_view name, const AnyObjectType* type);
    SceneObject* FindTemplate(std::string_view name);
    bool IsBeingRead(std::string_view templateName) const;
    static std::unique_ptr<Asset> Make(const AnyObjectType& type);

private:
    std::map<std::string, std::unique_ptr<Asset>> _assets;
    std::map<std::string, std::unique_ptr<SceneObject>> _templates;  // null while it is being read
};

}  // namespace Vantrell
