// Dresses the results in the theme of the track that was raced.
#include "foundation/log.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "ui/results/post_game.h"

namespace Vantrell::Game {

namespace {

Qelm::QelmTheme GetRacedTheme() {
    const Results* results = PostGame::GetResults();
    return results && results->Theme != Qelm::QelmTheme::None ? results->Theme : Qelm::QelmTheme::Forest;
}

}  // namespace

// Puts in the theme's template, behind the object's own children: the path, "/", prefix, theme and suffix name it.
// Where there is one for the track's own look, that one.
class BackgroundSpawner final : public Component {
public:
    static const ObjectType<BackgroundSpawner> Type;

private:
    std::string GetTemplatePath(std::string_view theme) const {
        return Format("{0}/{1}{2}{3}", _path, _prefix, theme, _suffix);
    }

    void OnCreate() override {
        const Results* results = PostGame::GetResults();
        const SceneObject* original =
            results && !results->Look.empty() ? FindTemplate(GetTemplatePath(results->Look)) : nullptr;
        if (!original) original = FindTemplate(GetTemplatePath(ToText(GetRacedTheme())));
        if (original) return original->Clone(GetObject())->MoveToFront();
        Core::Log::Loggers::Engine.Warn("Could not load theme prefab, did we change the naming convention?");
    }

    std::string _path = "Prefabs", _prefix, _suffix;
};

const ObjectType<BackgroundSpawner> BackgroundSpawner::Type{
    "BackgroundSpawner",
    Field<&BackgroundSpawner::_path>(),
    Field<&BackgroundSpawner::_prefix>(),
    Field<&BackgroundSpawner::_suffix>(),
};

// Of the objects that it lists, only those of the theme are active.
class ThemeSwitcher final : public Component {
public:
    static const ObjectType<ThemeSwitcher> Type;

    struct ThemedObject {
        Qelm::QelmTheme Theme = Qelm::QelmTheme::None;
        std::vector<Ref<SceneObject>> Targets;

        static constexpr auto Fields() {
            return FieldList(Field<&ThemedObject::Theme>(), Field<&ThemedObject::Targets>());
        }
    };

private:
    void OnStart() override {
        for (const auto& [theme, targets] : _themedObjects) {
            if (theme == Qelm::QelmTheme::None) continue;
            for (const auto& target : targets) Utils::Extensions::SafeSetActive(target, theme == GetRacedTheme());
        }
    }

    std::vector<ThemedObject> _themedObjects;
};

const ObjectType<ThemeSwitcher> ThemeSwitcher::Type{"ThemeSwitcher", Field<&ThemeSwitcher::_themedObjects>()};

}  // namespace Vantrell::Game
