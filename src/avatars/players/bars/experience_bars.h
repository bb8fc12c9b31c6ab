// The way to the next level: of the account (Widgets/LevelBar), and of an animal (Widgets/AnimalExperienceBar).
#pragma once

#include "avatars/players/bars/level_badges.h"
#include "avatars/players/bars/post_race_bar.h"
#include "platform/scenes/vant_event.h"

namespace Vantrell::Game {

class PlayerLevelBar final : public PostRaceBar {
public:
    static const ObjectType<PlayerLevelBar> Type;

    void Set(int level, int xp, int min, int max);
    void SetLevel(int level);
    void DoSequence(int levelFrom, int levelTo, int xpFrom, int xpTo);  // each experience within its level

private:
    Routine PlayLevels(int levelFrom, int levelTo, int xpFrom, int xpTo);
    void QueueLevelUp(int level, int xpFrom);

    Ref<PlayerLevel> _level;
    AuthoredEvent<> _onLevelUp;
};

// It stays within one level: an animal rises only when the player says so, and until then the bar stays full.
class AnimalExperienceBar final : public PostRaceBar {
public:
    static const ObjectType<AnimalExperienceBar> Type;

    void Refresh(int animalId);  // a GetAnimalIdFromContext beside it has the last word on the animal
    // `xpDoublersDiff` is 0 or negative: so much of the gain came from doublers, and is shown in a stage of its own.
    void DoSequence(int xpTotalFrom, int xpTotalTo, int xpDoublersDiff);

private:
    void OnEnable() override;
    void OnStart() override { Refresh(_animalId); }
    void OnDisable() override;
    void SetExperienceBar();
    void OnAnimalMaxLevel();

    Routine PlayGains(int from, int withoutDoublers, int to);
    void PrepareGain(const StageTimes& times, int from, int to);
    void QueueGain(const StageTimes& times, int from, int to);
    int GetLevel() const;
    int GetNeed() const;

    Ref<AnimalLevel> _animalLevel;
    StageTimes _doublerSequencing;
    Ref<Core::Utils::Events::VantEvent> _setAnimalExperienceDoublerActive, _onDoublerAnimalExperienceBarSequencerStart;
    std::vector<Ref<SceneObject>> _activateOnMax, _deActivateOnMax;
    AuthoredEvent<> _onFilled;

    int _animalId = 0;
    Subscription _upgrades;
};

}  // namespace Vantrell::Game
