// A level as a number on a badge: any that it is told (Widgets/LevelBadge), or that of one of the player's animals,
// which it follows (Widgets/AnimalLevel).
#pragma once

#include <array>
#include <optional>

#include "platform/canvas/image.h"
#include "platform/frame/routine.h"
#include "platform/text/text.h"
#include "widgets/sequencer/sequencer.h"

namespace Vantrell::Qelm {
struct AnimalState;
}

namespace Vantrell::Game {

class PlayerLevel : public Component {
public:
    static const ObjectType<PlayerLevel> Type;

    void Set(int level, bool canLevelUp);            // from the animals' highest level on, it has another background
    void ManualRefresh(int level, bool canLevelUp);  // leaves the background alone

private:
    Ref<Text> _text;
    Ref<SceneObject> _levelUpIcon;
    Ref<Image> _bg;
    Ref<Sprite> _maxLevelBg;
    std::optional<Ref<Sprite>> _defaultBg;
};

enum class AnimalLevelContext : int { SelectedAnimal, AnimalDetails, Manual, PostGame };
constexpr auto DeclaredNames(AnimalLevelContext) {
    using enum AnimalLevelContext;
    return std::array{std::pair{SelectedAnimal, "SelectedAnimal"}, std::pair{AnimalDetails, "AnimalDetails"},
                      std::pair{Manual, "Manual"}, std::pair{PostGame, "PostGame"}};
}

// With a sequencer on or below it, an upgrade plays that, which has to call Refresh.
class AnimalLevel : public PlayerLevel {
public:
    static const ObjectType<AnimalLevel> Type;

    void SetContext(AnimalLevelContext context);
    void SetManualAnimalId(int animalId);
    bool IsManuallyRefreshed() const { return _context == AnimalLevelContext::Manual; }
    void Refresh();

    int GetAnimalId() const;
    Qelm::AnimalState& GetAnimalState() const;
    virtual int GetLevel() const;
    bool CanLevelUp() const;  // on the main menu, not by the experience that is still to fly in

private:
    void OnCreate() override;
    void OnDestroy() override { _changes.clear(); }
    void OnAnimalUpgraded();
    Routine CelebrateAfterReward();

    AnimalLevelContext _context = AnimalLevelContext::SelectedAnimal;
    int _manualId = 0;
    Ref<Core::Sequencer> _levelUpSequencer;
    std::vector<Subscription> _changes;
};

class AnimalNextLevel final : public AnimalLevel {
public:
    static const ObjectType<AnimalNextLevel> Type;
    int GetLevel() const override { return AnimalLevel::GetLevel() + _deltaLevel; }

private:
    int _deltaLevel = 1;
};

enum class SceneContext : int { AnimalDetails, PostGame, Manual };
constexpr auto DeclaredNames(SceneContext) {
    using enum SceneContext;
    return std::array{std::pair{AnimalDetails, "AnimalDetails"}, std::pair{PostGame, "PostGame"},
                      std::pair{Manual, "Manual"}};
}

// Tells the components beside it which animal their screen is about.
class GetAnimalIdFromContext final : public Component {
public:
    static const ObjectType<GetAnimalIdFromContext> Type;

    SceneContext GetContext() const { return _context; }
    int GetAnimalId() const;  // 0 for none

private:
    SceneContext _context = SceneContext::AnimalDetails;
};

}  // namespace Vantrell::Game
