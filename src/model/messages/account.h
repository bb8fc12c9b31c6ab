// The account of a player who is signed in: name, icon, settings, and what ends its connection.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "model/account/experiments.h"
#include "model/account/synced_settings.h"
#include "model/messages/message.h"

namespace Vantrell::Game {

// Without a Fields list the request has no content of its own; its type says it all.
struct HeartbeatRequest {
    static constexpr auto RequestType = RequestTypes::Normal::Heartbeat;
};
struct HeartbeatResponse {};

struct SetLanguageRequest {
    static constexpr auto RequestType = RequestTypes::Normal::SetLanguage;
    std::string LanguageCode;
    // The string is the name under which the member travels, so it must stay as the server knows
    // it even when the member is renamed. A new member needs a Field of its own here, or it takes
    // no part.
    static constexpr auto Fields() { return FieldList(Field("a", &SetLanguageRequest::LanguageCode)); }
};
struct SetLanguageResponse {};

// One request carries one kind of settings. As Value replaces the whole set, start from the
// present bits and change the one that is meant: with 5 stored, turning on the bit worth 2 sends
// 7, not 2.
struct UpdateSettingsRequest {
    static constexpr auto RequestType = RequestTypes::Normal::UpdateSettings;
    SettingsType Type = SettingsType::None;
    int64_t Value = 0;  // the whole set of bits
    static constexpr auto Fields() {
        return FieldList(Field("a", &UpdateSettingsRequest::Type), Field("b", &UpdateSettingsRequest::Value));
    }
};
struct UpdateSettingsResponse {};

struct ChangeUsernameRequest {
    static constexpr auto RequestType = RequestTypes::Normal::ChangeUsername;
    std::string NewUsername;
    static constexpr auto Fields() { return FieldList(Field("a", &ChangeUsernameRequest::NewUsername)); }
};
struct ChangeUsernameResponse {
    // These have to match the numbers that the server sends. The enum is unscoped, so they compare
    // with a plain int without a cast.
    enum : int {
        NoNameChangeCode = 15,
        InsufficientCurrencyCode = 16,
        ProfanityErrorCode = 70,
        CooldownNotDoneCode = 134
    };
    std::string Username;
    int UsernameCode = 0;
    int CurrencyUsed = 0;  // an item id
    // Counts pieces of the item that CurrencyUsed names, so the two have to be read together.
    int Cost = 0;
    static constexpr auto Fields() {
        return FieldList(Field("a", &ChangeUsernameResponse::Username),
                         Field("b", &ChangeUsernameResponse::UsernameCode),
                         Field("c", &ChangeUsernameResponse::CurrencyUsed), Field("d", &ChangeUsernameResponse::Cost));
    }
};

struct GetRenameCooldownTimeLeftRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetRenameCooldownTimeLeft;
};
struct GetRenameCooldownTimeLeftResponse {
    int SecondsLeft = 0;
    static constexpr auto Fields() { return FieldList(Field("a", &GetRenameCooldownTimeLeftResponse::SecondsLeft)); }
};

struct ChangePlayerIconRequest {
    static constexpr auto RequestType = RequestTypes::Normal::ChangePlayerIcon;
    int IconId = 0;
    static constexpr auto Fields() { return FieldList(Field("a", &ChangePlayerIconRequest::IconId)); }
};
struct ChangePlayerIconResponse {};

struct ScheduleDeletionRequest {
    static constexpr auto RequestType = RequestTypes::Normal::ScheduleDeletion;
};
struct ScheduleDeletionResponse {};

// What the server sends unasked

struct ScheduledForDeletionResponse {
    // What is left, not a moment in time, so the receiver has to note when it came in order to
    // count down from it.
    int64_t SecondsRemaining = 0;
    static constexpr auto Fields() { return FieldList(Field("a", &ScheduledForDeletionResponse::SecondsRemaining)); }
};

struct BanResponse {
    // Absent and 0 are two different things: no time given, against a time that has run out. Test
    // for a value before counting down.
    std::optional<int64_t> SecondsRemaining;
    static constexpr auto Fields() { return FieldList(Field("a", &BanResponse::SecondsRemaining)); }
};

struct MaintenanceResponse {
    std::string Message;
    int64_t SecondsRemaining = 0;
    static constexpr auto Fields() {
        return FieldList(Field("a", &MaintenanceResponse::Message), Field("b", &MaintenanceResponse::SecondsRemaining));
    }
};

struct GetExperimentAssignmentsResponse {
    std::vector<ExperimentDTO> Experiments;
    static constexpr auto Fields() { return FieldList(Field("a", &GetExperimentAssignmentsResponse::Experiments)); }
};

}  // namespace Vantrell::Game
