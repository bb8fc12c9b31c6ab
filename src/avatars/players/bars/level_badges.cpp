/*
 * Puts a level and a sign that it can rise on a badge, and keeps the badge in step with an animal.
 * The context picks the animal: the one in focus on the details screen, one set by hand, or else
 * the current one of Storage::Animals. Events of the animals lead to Refresh, which asks for the
 * level and the chance to rise anew and passes both to PlayerLevel::Set.
 */
#include "avatars/players/bars/level_badges.h"

#include "model/account/progression.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "widgets/screens/screen_arguments.h"

namespace Vantrell::Game {

const ObjectType<PlayerLevel> PlayerLevel::Type{
    "PlayerLevel",
    Field<&PlayerLevel::_text>(),
    Field<&PlayerLevel::_levelUpIcon>(),
    Field<&PlayerLevel::_bg>(),
    Field<&PlayerLevel::_maxLevelBg>(),
};

const ObjectType<AnimalLevel> AnimalLevel::Type{
    "AnimalLevel",
    PlayerLevel::Type,
    Field<&AnimalLevel::_context>(),
    Operation<&AnimalLevel::Refresh>(),
};

const ObjectType<AnimalNextLevel> AnimalNextLevel::Type{
    "AnimalNextLevel",
    AnimalLevel::Type,
    Field<&AnimalNextLevel::_deltaLevel>(),
};

const ObjectType<GetAnimalIdFromContext> GetAnimalIdFromContext::Type{
    "GetAnimalIdFromContext",
    Field<&GetAnimalIdFromContext::_context>(),
};

void PlayerLevel::Set(int level, bool canLevelUp) {
    ManualRefresh(level, canLevelUp);
    if (!_bg || !_maxLevelBg) return;
    // Read once, before the first change of sprite, so that the original can come back for a level
    // below the maximum. The optional tells "not read yet" from an image without a sprite.
    if (!_defaultBg) _defaultBg = _bg->GetSprite();
    _bg->SetSprite(GameConfiguration::AnimalIsMaxLevel(level) ? _maxLevelBg : *_defaultBg);
}

void PlayerLevel::ManualRefresh(int level, bool canLevelUp) {
    Utils::Extensions::SetTextSafe(_text, std::to_string(level));
    Utils::Extensions::SafeSetActive(_levelUpIcon, canLevelUp);
}

void AnimalLevel::OnCreate() {
    _levelUpSequencer = GetObject()->GetComponentInChildren<Core::Sequencer>();
    // These last until OnDestroy, so a hidden badge keeps up as well. The sequencer is looked up
    // first because OnAnimalUpgraded relies on it.
    _changes.push_back(Storage::Animals->OnAnimalUpgraded.Subscribe([this](int) { OnAnimalUpgraded(); }));
    _changes.push_back(Storage::Animals->UpgradableAnimals.OnChangedEvent.Subscribe([this] { Refresh(); }));
    Refresh();
}

void AnimalLevel::OnAnimalUpgraded() {
    // Without a sequencer, or while hidden, the badge takes the new level at once.
    if (!_levelUpSequencer || !GetObject()->IsActive()) return Refresh();
    StartRoutine(CelebrateAfterReward());
}

Routine AnimalLevel::CelebrateAfterReward() {
    // The celebration waits until the reward screen is gone.
    co_await Until([] { return !SceneManager::IsSceneLoaded(Scene::ItemReward); });
    _levelUpSequencer->Play();
}

void AnimalLevel::SetContext(AnimalLevelContext context) {
    _context = context;
    Refresh();
}

void AnimalLevel::SetManualAnimalId(int animalId) {
    // Set before the context, since SetContext refreshes and would otherwise show the previous
    // animal.
    _manualId = animalId;
    SetContext(AnimalLevelContext::Manual);
}

void AnimalLevel::Refresh() {
    // A manual badge without an animal keeps what ManualRefresh or Set gave it. GetLevel is
    // virtual: for an animal at level 3, an AnimalNextLevel with a _deltaLevel of 1 shows 4.
    if (!IsManuallyRefreshed() || _manualId != 0) Set(GetLevel(), CanLevelUp());
}

int AnimalLevel::GetAnimalId() const {
    if (_context == AnimalLevelContext::AnimalDetails) return ArgumentsOf<AnimalDetailsArguments>().AnimalInFocus;
    // SelectedAnimal and PostGame both end up at the current animal.
    return IsManuallyRefreshed() ? _manualId : Storage::Animals->AnimalId();
}

Qelm::AnimalState& AnimalLevel::GetAnimalState() const { return Storage::Animals->Get(GetAnimalId()); }

int AnimalLevel::GetLevel() const { return Storage::Animals->GetLevel(GetAnimalId()); }

bool AnimalLevel::CanLevelUp() const {
    if (_context == AnimalLevelContext::SelectedAnimal) {
        // The last gain goes in negated, 30 as -30, as a difference to the animal's experience.
        return Storage::Animals->CanLevelUpAnimalDeltaExperience(-Storage::Progression->LastGameAnimalExperienceGained);
    }
    return Storage::Animals->EnoughExperienceToLevelUpAnimal(GetAnimalId(), GetLevel());
}

// Manual gives 0, at which AnimalExperienceBar::Refresh stops.
int GetAnimalIdFromContext::GetAnimalId() const {
    if (_context == SceneContext::AnimalDetails) return ArgumentsOf<AnimalDetailsArguments>().AnimalInFocus;
    return _context == SceneContext::PostGame ? Storage::Animals->AnimalId() : 0;
}

}  // namespace Vantrell::Game
