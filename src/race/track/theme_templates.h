// Which template shows a kind of thing in which theme. It is asked when a track's scene is written; in the scene the
// variant then stands like any other template.
#pragma once

#include "platform/objects/asset.h"
#include "simulation/config/map_header.h"

namespace Vantrell::Game {

class ThemeTemplateMapper final : public Asset {
public:
    static const ObjectType<ThemeTemplateMapper> Type;

    // The name of a template. Throws std::runtime_error when there is none, not even a default.
    const std::string& FindVariant(std::string_view id, Qelm::QelmTheme theme) const;

private:
    struct ThemeTemplateEntry {
        Qelm::QelmTheme Theme{};
        std::string Template;
        static constexpr auto Fields();
    };
    struct ThemeTemplateObject {
        std::string Id;
        std::string DefaultTemplate;  // for themes without an entry
        std::vector<ThemeTemplateEntry> Entries;
        static constexpr auto Fields();
    };

    std::vector<ThemeTemplateObject> ThemedTemplates;
};

}  // namespace Vantrell::Game
