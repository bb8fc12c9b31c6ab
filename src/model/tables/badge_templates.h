// The templates of what is put onto other things: amounts that float up from a counter, and badges. Each is held by its
// name; an empty name stands for none.
#pragma once

#include <string>

#include "model/config/authored_records.h"

namespace Vantrell::Game {

// Picks the template name for a change of an amount by its sign, and for a badge by its colour and
// type. The lookups return views into strings that the records own, so a view must not outlive its
// record or a change to it. Zero, None and values outside the enums give an empty view instead of
// an error.
struct FloatingTextPrefabConfig : AuthoredRecord<FloatingTextPrefabConfig> {
    static constexpr std::string_view Path = "FloatingTextPrefabConfig";

    static std::string_view TryGetPrefab(int amount) {
        if (amount == 0) return {};
        return amount > 0 ? Instance().Incremental : Instance().Decremental;
    }

    std::string Decremental;
    std::string Incremental;

    static constexpr auto Fields() {
        return FieldList(Field<&FloatingTextPrefabConfig::Decremental>(),
                         Field<&FloatingTextPrefabConfig::Incremental>());
    }
};

enum class NotificationColor : int { Red, Green };
// The values serve as indices in NotificationPrefabBundle::Get, so a type that is added or moved
// here needs the same place in the array there.
enum class NotificationType : int { None, Icon, Text, New, ExclamationMark, LevelUp };

struct NotificationPrefabBundle {
    std::string_view Get(NotificationType type) const {
        // In the order of NotificationType; the empty first entry stands for None.
        const std::string_view byType[] = {{}, Icon, Text, New, ExclamationMark, LevelUp};
        // A negative value turns into a huge index here, so the single check against the size
        // covers both ends.
        const auto index = static_cast<size_t>(type);
        return index < std::size(byType) ? byType[index] : std::string_view();
    }

    std::string Icon, Text, New, ExclamationMark, LevelUp;

    static constexpr auto Fields() {
        return FieldList(Field<&NotificationPrefabBundle::Icon>(), Field<&NotificationPrefabBundle::Text>(),
                         Field<&NotificationPrefabBundle::New>(), Field<&NotificationPrefabBundle::ExclamationMark>(),
                         Field<&NotificationPrefabBundle::LevelUp>());
    }
};

struct NotificationPrefabs : AuthoredRecord<NotificationPrefabs> {
    static constexpr std::string_view Path = "NotificationPrefabs";

    std::string_view Get(NotificationColor color, NotificationType type) const {
        if (color == NotificationColor::Red) return Red.Get(type);
        // A colour that is neither of the two gives no template, rather than falling back to
        // green.
        return color == NotificationColor::Green ? Green.Get(type) : std::string_view();
    }

    NotificationPrefabBundle Red, Green;

    static constexpr auto Fields() {
        return FieldList(Field<&NotificationPrefabs::Red>(), Field<&NotificationPrefabs::Green>());
    }
};

}  // namespace Vantrell::Game
