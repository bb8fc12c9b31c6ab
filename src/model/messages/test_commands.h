// What testers may ask of a server that allows it. A command without fields of its own is a CheatingRequest:
//   Request(RequestTypes::Secure::CheatingWipeOffers, CheatingRequest{playerId, token})
// They are written with Omit::Nothing, and who sends one reads the reply as the record that it expects.
#pragma once

#include <string>
#include <vector>

#include "model/items/item_counts.h"
#include "model/messages/message.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell::Game {

struct CheatingRequest {
    std::string PlayerId;
    std::string AuthToken;
    static constexpr auto Fields() {
        return FieldList(Field("playerId", &CheatingRequest::PlayerId),
                         Field("authToken", &CheatingRequest::AuthToken));
    }
};

struct AddItemsRequest : CheatingRequest {
    static constexpr auto RequestType = RequestTypes::Secure::CheatingAddItems;
    ItemCounts ProductsToAdd;  // 0 or less takes away
    static constexpr auto Fields() {
        return FieldList(CheatingRequest::Fields(), Field("productsToAdd", &AddItemsRequest::ProductsToAdd));
    }
};
struct AddItemsResponse {
    ItemCounts ProductsAdded;
    static constexpr auto Fields() { return FieldList(Field("a", &AddItemsResponse::ProductsAdded)); }
};

struct SetTrophiesRequest : CheatingRequest {
    static constexpr auto RequestType = RequestTypes::Secure::CheatingSetTrophies;
    OrderedMap<int, int> NewTrophies;  // by animal
    static constexpr auto Fields() {
        return FieldList(CheatingRequest::Fields(), Field("newTrophies", &SetTrophiesRequest::NewTrophies));
    }
};

struct SetAnimalLevelRequest : CheatingRequest {
    static constexpr auto RequestType = RequestTypes::Secure::CheatingSetAnimalLevel;
    OrderedMap<int, int> NewLevels;  // by animal
    static constexpr auto Fields() {
        return FieldList(CheatingRequest::Fields(), Field("newLevels", &SetAnimalLevelRequest::NewLevels));
    }
};

struct SetPowerupLoadout : CheatingRequest {
    static constexpr auto RequestType = RequestTypes::Secure::CheatingSetPowerupLoadout;
    Qelm::PowerupLoadout Loadout;
    int AnimalId = 0;
    static constexpr auto Fields() {
        return FieldList(CheatingRequest::Fields(), Field("loadout", &SetPowerupLoadout::Loadout),
                         Field("animalId", &SetPowerupLoadout::AnimalId));
    }
};

struct SetGemBankRequest : CheatingRequest {
    static constexpr auto RequestType = RequestTypes::Secure::CheatingSetGemBank;
    int _daysSinceLastLogin = 0;
    static constexpr auto Fields() {
        return FieldList(CheatingRequest::Fields(),
                         Field("daysSinceLastLogin", &SetGemBankRequest::_daysSinceLastLogin));
    }
};

struct SetAccountLevelRequest : CheatingRequest {
    static constexpr auto RequestType = RequestTypes::Secure::CheatingSetAccountLevel;
    int _newAccountLevel = 0;
    static constexpr auto Fields() {
        return FieldList(CheatingRequest::Fields(),
                         Field("newAccountLevel", &SetAccountLevelRequest::_newAccountLevel));
    }
};

struct SetAccountExperienceRequest : CheatingRequest {
    static constexpr auto RequestType = RequestTypes::Secure::CheatingSetAccountExperience;
    int _experience = 0;
    static constexpr auto Fields() {
        return FieldList(CheatingRequest::Fields(), Field("newExperience", &SetAccountExperienceRequest::_experience));
    }
};

struct IncrementGamesPlayedRequest : CheatingRequest {
    static constexpr auto RequestType = RequestTypes::Secure::CheatingIncrementGamesPlayed;
};

struct SetRunnersRoadIdsClaimedRequest : CheatingRequest {
    static constexpr auto RequestType = RequestTypes::Secure::CheatingSetRunnersRoadIdsClaimed;
    std::vector<std::string> RunnersRoadIds;
    static constexpr auto Fields() {
        return FieldList(CheatingRequest::Fields(),
                         Field("runnersRoadIds", &SetRunnersRoadIdsClaimedRequest::RunnersRoadIds));
    }
};

struct WipeBattlePassQuestsRequest : CheatingRequest {
    static constexpr auto RequestType = RequestTypes::Secure::CheatingWipeBattlePassQuests;
    int BattlePassId = 0;
    static constexpr auto Fields() {
        return FieldList(CheatingRequest::Fields(), Field("battlePassId", &WipeBattlePassQuestsRequest::BattlePassId));
    }
};

struct SetExperimentAssignmentRequest : CheatingRequest {
    static constexpr auto RequestType = RequestTypes::Secure::CheatingSetExperimentAssignment;
    std::string ExperimentId;
    int GroupId = 0;
    static constexpr auto Fields() {
        return FieldList(CheatingRequest::Fields(),
                         Field("experimentId", &SetExperimentAssignmentRequest::ExperimentId),
                         Field("groupId", &SetExperimentAssignmentRequest::GroupId));
    }
};

// The reply to CheatingGetExperiments is one of a list of Experiment.
template <class T>
struct SingleResponse {
    T Value{};
    static constexpr auto Fields() { return FieldList(Field("a", &SingleResponse::Value)); }
};

}  // namespace Vantrell::Game
