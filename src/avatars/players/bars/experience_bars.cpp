/*
 * Plays gains of experience on two bars, with the stages of PostRaceBar. The account's bar climbs
 * through the levels, filling and emptying for each one that it passes, while an animal's bar
 * stays at the stored level and splits the gain into a part without doublers and a part from them.
 * In both, DoSequence starts a coroutine that queues the steps of one stage and awaits PlayStage
 * before it sets up the next. At the highest level SetMax takes the place of counting.
 */
#include "avatars/players/bars/experience_bars.h"

#include "app/audio/ui_sounds.h"
#include "model/config/award_configuration.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {
constexpr const char* levelReachedSound = "ClaimMinor";
}

const ObjectType<PlayerLevelBar> PlayerLevelBar::Type{
    "PlayerLevelBar",
    PostRaceBar::Type,
    Field<&PlayerLevelBar::_level>(),
    Field<&PlayerLevelBar::_onLevelUp>(),
};

const ObjectType<AnimalExperienceBar> AnimalExperienceBar::Type{
    "AnimalExperienceBar",
    PostRaceBar::Type,
    Field<&AnimalExperienceBar::_animalLevel>(),
    Field<&AnimalExperienceBar::_doublerSequencing>(),
    Field<&AnimalExperienceBar::_setAnimalExperienceDoublerActive>(),
    Field<&AnimalExperienceBar::_onDoublerAnimalExperienceBarSequencerStart>(),
    Field<&AnimalExperienceBar::_activateOnMax>(),
    Field<&AnimalExperienceBar::_deActivateOnMax>(),
    Field<&AnimalExperienceBar::_onFilled>(),
};

// The account

void PlayerLevelBar::Set(int level, int xp, int min, int max) {
    const float share = ShareOfRange(xp, min, max);
    Initialize(min, max, xp, share, share);
    SetLevel(level);
}

void PlayerLevelBar::SetLevel(int level) {
    if (_level) _level->Set(level, false);
}

void PlayerLevelBar::DoSequence(int levelFrom, int levelTo, int xpFrom, int xpTo) {
    StartSequence(PlayLevels(levelFrom, levelTo, xpFrom, xpTo));
}

Routine PlayerLevelBar::PlayLevels(int levelFrom, int levelTo, int xpFrom, int xpTo) {
    // Levels 4 to 6 with experience 80 to 30 give three stages: from 80 to the end of level 4,
    // from 0 to the end of level 5, and from 0 to 30 in level 6. Only the first starts at xpFrom,
    // which the loop then sets to 0.
    for (int level = levelFrom; level <= levelTo; ++level, xpFrom = 0) {
        SetLevel(level);
        // The highest level has nothing to count towards, so the sequence ends here, even if
        // levelTo lies beyond it.
        if (level >= Config::Awards().MaxAccountLevel) {
            SetImmediate(1, 1);
            SetMax();
            co_return;
        }
        if (level < levelTo) {
            QueueLevelUp(level, xpFrom);
        } else {
            const int need = Config::Awards().GetXpRequiredToLevel(level);
            PrepareStage(_sequencing, 0, need, xpFrom, xpTo);
            QueueCount(_sequencing, ShareOfRange(xpTo, 0, need), xpTo);
            QueueWait(_sequencing.EndDelay);
        }
        co_await PlayStage();
    }
}

void PlayerLevelBar::QueueLevelUp(int level, int xpFrom) {
    const int need = Config::Awards().GetXpRequiredToLevel(level);
    PrepareStage(_sequencing, 0, need, xpFrom, need);
    QueueCount(_sequencing, 1, need);
    QueueFlashIn(_sequencing, [this] {
        _onLevelUp.Raise();
        PlayUiSound(levelReachedSound);
    });
    // The bar empties and takes the next level's cap between the two flashes, so that the jump
    // from full to empty falls while the flash is up.
    QueueSetCapValues(0, Config::Awards().GetXpRequiredToLevel(level + 1)).QueueFillImmediate(0, 0);
    // This runs later, when the parameters of this method are gone, so it holds a copy of `level`.
    QueueAction([=, this] { SetLevel(level + 1); });
    QueueFlashOut(_sequencing);
}

// An animal

int AnimalExperienceBar::GetLevel() const { return Storage::Animals->GetLevel(_animalId); }

// Asked anew each time, so it goes with the level that is stored at that moment.
int AnimalExperienceBar::GetNeed() const {
    return Config::Store().AnimalUpgradeConfig.GetAnimalExperienceForLevel(GetLevel());
}

void AnimalExperienceBar::OnEnable() {
    _upgrades = Storage::Animals->OnAnimalUpgraded.Subscribe<&AnimalExperienceBar::Refresh>(this);
}

void AnimalExperienceBar::OnDisable() {
    PostRaceBar::OnDisable();
    _upgrades.End();
}

void AnimalExperienceBar::Refresh(int animalId) {
    // Without a context the argument counts, which for an upgrade is the animal that the event
    // names.
    const auto* context = GetComponent<GetAnimalIdFromContext>();
    _animalId = context ? context->GetAnimalId() : animalId;
    // With no animal known there is no level to look up. This is the case at the start, until a
    // context or a caller names one.
    if (_animalId == 0) return;
    if (GameConfiguration::AnimalIsMaxLevel(GetLevel())) OnAnimalMaxLevel();
    // Only the details screen draws the standing here; elsewhere the bar waits for DoSequence.
    if (context && context->GetContext() == SceneContext::AnimalDetails) SetExperienceBar();
}

void AnimalExperienceBar::SetExperienceBar() {
    if (GameConfiguration::AnimalIsMaxLevel(GetLevel())) {
        Initialize(0, 0, 0, 0, 0);
        return SetMax();
    }
    const int xp = Storage::Animals->GetAnimalExperienceCount(_animalId);
    Initialize(0, GetNeed(), xp, 0, ShareOfRange(xp, 0, GetNeed()));
    SetText(xp);
}

void AnimalExperienceBar::OnAnimalMaxLevel() {
    for (const auto& object : _activateOnMax) Utils::Extensions::SafeSetActive(object, true);
    for (const auto& object : _deActivateOnMax) Utils::Extensions::SafeSetActive(object, false);
}

void AnimalExperienceBar::DoSequence(int xpTotalFrom, int xpTotalTo, int xpDoublersDiff) {
    Refresh(_animalId);  // it may be asked before its own start
    if (GameConfiguration::AnimalIsMaxLevel(GetLevel())) {
        Initialize(0, 100, 100, 1, 1);
        return SetMax();
    }
    // The difference is 0 or below, so adding it gives the end of the first stage: from 100 to 180
    // with -30 plays 100 to 150, then 150 to 180.
    StartSequence(PlayGains(xpTotalFrom, xpTotalTo + xpDoublersDiff, xpTotalTo));
}

Routine AnimalExperienceBar::PlayGains(int from, int withoutDoublers, int to) {
    PrepareGain(_sequencing, from, withoutDoublers);
    QueueGain(_sequencing, from, withoutDoublers);
    co_await PlayStage();
    if (to <= withoutDoublers) co_return;

    // PrepareStage sets the bar up at once and not through the queue, so this has to wait until
    // the first stage is over.
    PrepareGain(_doublerSequencing, withoutDoublers, to);
    // Raised at once, whereas the event below is queued behind the stage's Delay and comes as the
    // bar starts to move.
    if (_setAnimalExperienceDoublerActive) _setAnimalExperienceDoublerActive->Raise();
    QueueAction([this] {
        if (_onDoublerAnimalExperienceBarSequencerStart) _onDoublerAnimalExperienceBarSequencerStart->Raise();
    });
    QueueGain(_doublerSequencing, withoutDoublers, to);
    co_await PlayStage();
}

void AnimalExperienceBar::PrepareGain(const StageTimes& times, int from, int to) {
    // The badge offers the upgrade from the beginning if the animal already had enough before this
    // stage.
    if (_animalLevel) _animalLevel->ManualRefresh(GetLevel(), from >= GetNeed());
    PrepareStage(times, 0, GetNeed(), from, to);
}

void AnimalExperienceBar::QueueGain(const StageTimes& times, int from, int to) {
    const int need = GetNeed();
    QueueCount(times, ShareOfRange(to, 0, need), to);
    // Only the stage that crosses the need celebrates. With a need of 200, 150 to 210 flashes,
    // while 150 to 180 and 210 to 230 just wait.
    if (from >= need || to < need) {
        QueueWait(times.EndDelay);
        return;
    }
    QueueFlashIn(times, [this] {
        if (_animalLevel) _animalLevel->ManualRefresh(GetLevel(), true);
        _onFilled.Raise();
        PlayUiSound(levelReachedSound);
    });
    QueueFlashOut(times);
}

}  // namespace Vantrell::Game
