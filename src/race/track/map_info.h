// The root of a track's scene: what the lists of maps say about it, and the colours of its sky. `Export` makes of the
// scene the map on which client and server race; nothing else makes one.
#pragma once

#include <span>

#include "platform/objects/component.h"
#include "simulation/config/map_config.h"
#include "simulation/config/map_header.h"

namespace Vantrell::Game {

// The sorting layers of a race's picture. Runners and powerups are on Default.
struct SortingLayers {
    static constexpr int LevelBackground = -1, Default = 0, LevelForeground = 1;
};

struct ExportedMap {
    Qelm::MapHeader Header;
    Qelm::MapSceneIndex Scene;
    Qelm::MapConfig Map;
    std::vector<std::string> Problems;  // with any of them it must not be written
};

class MapInfo final : public Component {
public:
    static const ObjectType<MapInfo> Type;

    int MapId = 0;
    std::string MapName;  // empty: that of the scene
    Qelm::QelmTheme MapTheme{};
    Qelm::QelmMapCategory MapCategory{};
    int MapPool = 0;
    std::string Look;                    // where the track isn't dressed as its theme
    std::string MinVersion, MaxVersion;  // of the games that may offer it; empty: any
    bool ApplySpriteOrdering = true, ApplyMeshOrdering = true;

    Color SkyTop{1, 0, 0, 1}, SkyMid = Color::White, SkyBottom{0, 0, 1, 1};
    float SkyMiddlePerc = 0.5f;

    // The scene needn't be open. The order of its objects is that of the entities, and so part of the race.
    ExportedMap Export(std::string_view sceneName, std::span<SceneObject* const> roots) const;

    // What lies more than a unit behind the race or before it goes to the layers for that, in the order of its depth.
    void SpriteOrdering() const;

private:
    void OnStart() override;
    void OnFrame() override;

    float _spriteOrderingFidelity = 100;
};

}  // namespace Vantrell::Game
