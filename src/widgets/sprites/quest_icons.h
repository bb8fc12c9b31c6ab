// Which sprite stands for a quest: that of what it is counted in, else that of the product it names, else that of its
// objective. A product's sprite is named by its id, in one of the atlases.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "model/config/authored_records.h"
#include "model/season/quests.h"

namespace Vantrell::Game {

class QuestIconsConfig : public AuthoredRecord<QuestIconsConfig> {
public:
    static constexpr std::string_view Path = "QuestIcons";

    static std::optional<std::string> TryGet(const Qelm::QuestDefinition& quest);  // the sprite's name

    static constexpr auto Fields() {
        return FieldList(Field("Types", &QuestIconsConfig::_types), Field("Resources", &QuestIconsConfig::_resources),
                         Field("Atlases", &QuestIconsConfig::_atlases),
                         Field("UseAnimalProfileIcons", &QuestIconsConfig::_useAnimalProfileIcons));
    }

private:
    struct QuestType {
        Qelm::QuestObjective Type = Qelm::QuestObjective::None;
        std::string Sprite;
        static constexpr auto Fields() { return FieldList(Field<&QuestType::Type>(), Field<&QuestType::Sprite>()); }
    };
    struct QuestResource {
        Qelm::QuestResource Resource = Qelm::QuestResource::None;
        std::string Sprite;
        bool DisableResourceIdOverride = false;  // it stands also for a quest that names a product
        static constexpr auto Fields() {
            return FieldList(Field<&QuestResource::Resource>(), Field<&QuestResource::Sprite>(),
                             Field<&QuestResource::DisableResourceIdOverride>());
        }
    };

    std::string GetIcon(const Qelm::QuestDefinition& quest) const;
    std::string GetProductIcon(int productId) const;

    std::vector<QuestType> _types;
    std::vector<QuestResource> _resources;
    std::vector<std::string> _atlases;
    bool _useAnimalProfileIcons = false;
};

}  // namespace Vantrell::Game
