// Events that run for some days and change the game through their tags, such as doubled paw tokens or animals to try.
// They have a namespace of their own, since Event alone is what handlers follow (foundation/event.h).
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/json/forms.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell::Qelm::LiveEvents {

struct Event {
    static constexpr std::string_view TagPawTokenDoubler = "PawToken2x";
    static constexpr std::string_view TagAnimalTryout = "TryOut";
    static constexpr std::string_view AllTags[] = {TagPawTokenDoubler, TagAnimalTryout};

    virtual ~Event() = default;

    bool IsActive(int64_t now) const { return startTime <= now && now <= endTime; }  // in Unix milliseconds
    int64_t TimeLeftInSeconds() const;
    const std::string& GetPlayerPrefsHash() const { return key; }
    bool HasTag(std::string_view tag) const;
    bool HasTags(std::span<const std::string_view> tags) const;  // all of them

    std::string key;
    int64_t startTime = 0;  // Unix milliseconds, as endTime
    int64_t endTime = 0;
    int minClientVersion = 0;
    std::vector<std::string> tags;

    static constexpr auto Fields() {
        return FieldList(Field<&Event::key>(), Field<&Event::startTime>(), Field<&Event::endTime>(),
                         Field<&Event::minClientVersion>(), Field<&Event::tags>());
    }
};

struct TryoutAnimal {
    int animalId = 0;
    PowerupLoadout powerupLoadout;
    static constexpr auto Fields() {
        return FieldList(Field<&TryoutAnimal::animalId>(), Field<&TryoutAnimal::powerupLoadout>());
    }
};

// Lends animals to players who don't own them.
struct AnimalTryoutEvent : Event {
    bool IsAnimalIdOnTryout(int animalId) const;

    std::vector<TryoutAnimal> animals;

    static constexpr auto Fields() { return FieldList(Event::Fields(), Field<&AnimalTryoutEvent::animals>()); }
};

// As a server sends it. A null among the events stays one.
using EventList = std::vector<std::shared_ptr<const Event>>;

}  // namespace Vantrell::Qelm::LiveEvents

template <>
inline constexpr auto Vantrell::JsonKinds<Vantrell::Qelm::LiveEvents::Event> =
    KindList(JsonKind<Qelm::LiveEvents::AnimalTryoutEvent>("animals"), JsonKind<Qelm::LiveEvents::Event>());
