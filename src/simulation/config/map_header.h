// What the lists of maps say about a map without opening it: how it is called, when it is offered, which scene shows
// it.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <utility>

#include "foundation/json/fields.h"

namespace Vantrell::Qelm {

enum class QelmTheme { None, Forest, Candy, Cloudy, NUM_THEMES };

constexpr auto DeclaredNames(QelmTheme) {
    using enum QelmTheme;
    return std::array{std::pair{None, "None"}, std::pair{Forest, "Forest"}, std::pair{Candy, "Candy"},
                      std::pair{Cloudy, "Cloudy"}};
}

enum class QelmMapCategory { None, Flat, Vertical };

struct MapHeader {
    int mapId = 0;  // its key in the file
    std::string displayName;
    QelmTheme theme = QelmTheme::None;
    QelmMapCategory Category = QelmMapCategory::None;
    int mapPool = 0;
    // The versions of the game that may offer it.
    std::optional<std::string> minVersion;
    std::optional<std::string> maxVersion;

    static constexpr auto Fields() {
        return FieldList(Field<&MapHeader::mapId>(), Field<&MapHeader::displayName>(), Field<&MapHeader::theme>(),
                         Field<&MapHeader::Category>(), Field<&MapHeader::mapPool>(), Field<&MapHeader::minVersion>(),
                         Field<&MapHeader::maxVersion>());
    }
};

struct MapSceneIndex {
    int MapId = 0;
    std::string Filename;

    static constexpr auto Fields() {
        return FieldList(Field<&MapSceneIndex::MapId>(), Field<&MapSceneIndex::Filename>());
    }
};

}  // namespace Vantrell::Qelm
