/*
 * Loads assets and templates when they are first asked for and owns them from then on. Files that
 * lead back to themselves are met in two ways: an asset can be found before its fields are read,
 * while a template holds a null place until it is complete. What fails to load isn't kept, so the
 * next request tries again.
 */
#include "platform/scenes/asset_list.h"

#include "foundation/format.h"
#include "platform/frame/world.h"
#include "platform/scenes/data_reader.h"

namespace Vantrell {

Asset* FindAnyAsset(std::string_view name, const AnyObjectType* type) {
    return Current<World>().GetAssets().Find(name, type);
}

SceneObject* FindTemplate(std::string_view name) { return Current<World>().GetAssets().FindTemplate(name); }

Asset* AssetList::Find(std::string_view name, const AnyObjectType* type) {
    const auto load = type ? type->GetLoader() : nullptr;
    // Types with a loader keep their assets under type and name, with the letters as given. The
    // others go by their path in lower case, whatever type was asked for.
    const std::string key = load ? Format("{0}:{1}", type->GetName(), name) : DataPath("assets", name);
    if (const auto known = _assets.find(key); known != _assets.end()) return known->second.get();

    std::unique_ptr<Asset> loaded;
    DataReader reader(key);
    if (load) {
        loaded = load(std::string(name));
        if (loaded) loaded->_type = type;
    } else {
        loaded = reader.MakeAsset();
    }
    if (!loaded) return nullptr;
    loaded->_name = name;
    // It is known before its fields are read, since other assets in them may lead back here.
    Asset& asset = *_assets.emplace(key, std::move(loaded)).first->second;
    if (!load) reader.ReadFields(asset);
    asset.OnLoad();
    return &asset;
}

std::unique_ptr<Asset> AssetList::Make(const AnyObjectType& type) {
    // The cast isn't checked, so the type must be that of an asset; DataReader::MakeAsset turns
    // components away before it comes here.
    std::unique_ptr<Asset> asset(static_cast<Asset*>(type.Make().release()));
    asset->_type = &type;
    return asset;
}

bool AssetList::IsBeingRead(std::string_view templateName) const {
    const auto known = _templates.find(DataPath("templates", templateName));
    return known != _templates.end() && !known->second;
}

SceneObject* AssetList::FindTemplate(std::string_view name) {
    const std::string path = DataPath("templates", name);
    const auto [place, isNew] = _templates.emplace(path, nullptr);
    // The place may still be null, if this template is being read further up the call stack.
    // Returning that null ends the circle, and IsBeingRead lets the caller tell it from a missing
    // file.
    if (!isNew) return place->second.get();
    auto object = DataReader(path).ReadTemplate();
    if (!object) {
        _templates.erase(path);
        return nullptr;
    }
    return (_templates[path] = std::move(object)).get();
}

}  // namespace Vantrell
