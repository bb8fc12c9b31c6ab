// How a device comes by an account: registering, the platform's game service, a code from another device, recovery.
// All of these are posted over the secure channel, and most carry a secret: they are never logged.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "model/messages/message.h"
#include "model/social/foreign_name.h"

namespace Vantrell::Game {

// The numbers follow from the order, with iOS as 0 and Android as 1. A further platform belongs at
// the end, so that these two keep theirs.
enum class BackendPlatform : int { iOS, Android };

// The base of requests that speak for an existing account and of answers that hand one over. A
// derived record without members of its own inherits Fields and needs nothing more. One that adds
// members declares its own Fields, which hides this one, and has to list Credentials::Fields() in
// it; otherwise the id and the token would silently drop out.
struct Credentials {
    std::string PlayerId;
    std::string AuthToken;
    static constexpr auto Fields() {
        // Records that build on this list can't use "p" and "a" again for something else.
        return FieldList(Field("p", &Credentials::PlayerId), Field("a", &Credentials::AuthToken));
    }
};

// Doesn't derive from Credentials, as there is no account yet; the id and token come with the
// answer.
struct RegisterRequest {
    static constexpr auto RequestType = RequestTypes::Secure::Register;
    std::optional<std::string> Username;
    std::string DeviceId;
    std::string Language;  // of the system, by its English name
    std::string Architecture;
    std::string Model;
    // Text here and in the two game service logins, but a BackendPlatform in the requests that
    // link a device.
    std::string Platform;
    std::string Version;
    std::optional<std::string> GooglePlayServerAuthToken;
    std::optional<std::string> ApplePlayerId;
    // "a" and "p" are the architecture and the platform in this record, not the token and the
    // player id that they are in Credentials.
    static constexpr auto Fields() {
        return FieldList(Field("u", &RegisterRequest::Username), Field("d", &RegisterRequest::DeviceId),
                         Field("l", &RegisterRequest::Language), Field("a", &RegisterRequest::Architecture),
                         Field("i", &RegisterRequest::Model), Field("p", &RegisterRequest::Platform),
                         Field("v", &RegisterRequest::Version), Field("s", &RegisterRequest::GooglePlayServerAuthToken),
                         Field("r", &RegisterRequest::ApplePlayerId));
    }
};
// The account arrives through the base, under "p" and "a", and the name that it was given comes
// beside it.
struct RegisterResponse : Credentials {
    std::string Username;
    int UsernameCode = 0;
    static constexpr auto Fields() {
        return FieldList(Credentials::Fields(), Field("u", &RegisterResponse::Username),
                         Field("t", &RegisterResponse::UsernameCode));
    }
};

// The game service

struct LoginWithGoogleGamesRequest {
    static constexpr auto RequestType = RequestTypes::Secure::LoginGooglePlayGames;
    std::string AuthCode;
    std::string DeviceId;
    std::string Platform;
    static constexpr auto Fields() {
        return FieldList(Field("t", &LoginWithGoogleGamesRequest::AuthCode),
                         Field("d", &LoginWithGoogleGamesRequest::DeviceId),
                         Field("e", &LoginWithGoogleGamesRequest::Platform));
    }
};
// Empty on purpose: the inherited field list reads the id and the token, just as it does for
// LoginWithGameCenterResponse and AccountRecoveryResponse.
struct LoginWithGoogleGamesResponse : Credentials {};

// GameKit hands out the key's address, the signature, the salt and the timestamp together, and the
// signature covers the salt and the timestamp. They have to be sent as one set: mixing values of
// two calls makes the signature fail.
struct LoginWithGameCenterRequest {
    static constexpr auto RequestType = RequestTypes::Secure::LoginGameCenter;
    std::string GameCenterId;
    std::string Signature;
    int64_t Timestamp = 0;
    std::string PublicKeyUrl;
    std::string Salt;
    std::string DeviceId;
    std::string Platform;
    static constexpr auto Fields() {
        // "p" is the Game Center id here and not the id of an account. "s" is the signature, which
        // is why the salt goes as "l".
        return FieldList(
            Field("p", &LoginWithGameCenterRequest::GameCenterId), Field("s", &LoginWithGameCenterRequest::Signature),
            Field("t", &LoginWithGameCenterRequest::Timestamp), Field("k", &LoginWithGameCenterRequest::PublicKeyUrl),
            Field("l", &LoginWithGameCenterRequest::Salt), Field("d", &LoginWithGameCenterRequest::DeviceId),
            Field("e", &LoginWithGameCenterRequest::Platform));
    }
};
struct LoginWithGameCenterResponse : Credentials {};

// Ties a game service to the account in the base. Both ids are optional and nothing here demands
// one, so it is up to the caller to fill in the one for its platform.
struct RegisterGameServiceRequest : Credentials {
    static constexpr auto RequestType = RequestTypes::Secure::RegisterGameServices;
    std::optional<std::string> AppleGameCenterId;
    std::optional<std::string> GooglePlayServicesId;
    static constexpr auto Fields() {
        return FieldList(Credentials::Fields(), Field("r", &RegisterGameServiceRequest::AppleGameCenterId),
                         Field("s", &RegisterGameServiceRequest::GooglePlayServicesId));
    }
};
struct RegisterGameServiceResponse {
    // Starts as false, so a record that was never filled doesn't pass for a success.
    bool SuccessfulRegistration = false;
    // Where the service belongs to another account already: its name, id and token.
    std::optional<ForeignName> ErrorString;
    // This and the token below are of the other account, not of the one that sent the request.
    // They mustn't be confused with the device's own credentials, and both need a check for
    // absence first.
    std::optional<std::string> ExistingAccountId;
    std::optional<std::string> ExistingAccountToken;
    static constexpr auto Fields() {
        return FieldList(Field("s", &RegisterGameServiceResponse::SuccessfulRegistration),
                         Field("p", &RegisterGameServiceResponse::ErrorString),
                         Field("h", &RegisterGameServiceResponse::ExistingAccountId),
                         Field("i", &RegisterGameServiceResponse::ExistingAccountToken));
    }
};

struct RemovePlayServicesRequest : Credentials {
    static constexpr auto RequestType = RequestTypes::Secure::RemovePlayServices;
};
// Has no members, yet its row in secureAnswers has a reader, so the body holds this type and a
// handler can recognise it.
struct RemovePlayServicesResponse {};

struct RemoveGameCenterRequest : Credentials {
    static constexpr auto RequestType = RequestTypes::Secure::RemoveGameCenter;
};
struct RemoveGameCenterResponse {};

// Another device

struct StartLinkDeviceRequest : Credentials {
    static constexpr auto RequestType = RequestTypes::Secure::StartDeviceLink;
    // Android unless set, so a device with iOS has to fill this in.
    BackendPlatform Platform = BackendPlatform::Android;
    static constexpr auto Fields() {
        return FieldList(Credentials::Fields(), Field("f", &StartLinkDeviceRequest::Platform));
    }
};
struct StartLinkDeviceResponse {
    // The code that the player types on the other device, where it becomes
    // CompleteLinkDeviceRequest::Token.
    std::string TokenToDisplay;
    // A duration and not a point in time, so the countdown has to start from the moment the answer
    // arrives.
    int SecondsRemaining = 0;
    static constexpr auto Fields() {
        return FieldList(Field("a", &StartLinkDeviceResponse::TokenToDisplay),
                         Field("b", &StartLinkDeviceResponse::SecondsRemaining));
    }
};

// The base is the account of the device that sends this; Token is what refers to the other device.
struct CompleteLinkDeviceRequest : Credentials {
    static constexpr auto RequestType = RequestTypes::Secure::CompleteDeviceLink;
    BackendPlatform Platform = BackendPlatform::Android;
    std::string Token;  // as the player typed it
    std::optional<std::string> AppleGameCenterPlayerId;
    std::optional<std::string> GoogleRefreshToken;
    static constexpr auto Fields() {
        return FieldList(Credentials::Fields(), Field("f", &CompleteLinkDeviceRequest::Platform),
                         Field("t", &CompleteLinkDeviceRequest::Token),
                         Field("r", &CompleteLinkDeviceRequest::AppleGameCenterPlayerId),
                         Field("s", &CompleteLinkDeviceRequest::GoogleRefreshToken));
    }
};
// Brings no id and no token, so the device can't take new credentials from this answer.
struct CompleteLinkDeviceResponse {};

// Getting an account back

struct GetSupportCodeRequest : Credentials {
    static constexpr auto RequestType = RequestTypes::Secure::GetSupportCode;
};
struct GetSupportCodeResponse {
    std::string _supportCode;
    static constexpr auto Fields() { return FieldList(Field("a", &GetSupportCodeResponse::_supportCode)); }
};

// Carries no credentials: the recovery code takes their place, and AccountRecoveryResponse brings
// the id and token to go on with.
struct AccountRecoveryRequest {
    static constexpr auto RequestType = RequestTypes::Secure::AccountRecovery;
    std::string RecoveryCode;
    static constexpr auto Fields() { return FieldList(Field("recoveryCode", &AccountRecoveryRequest::RecoveryCode)); }
};
struct AccountRecoveryResponse : Credentials {};

// Goes over the secure channel with credentials of its own, although the answer to
// ScheduleDeletion is in the table of the normal one.
struct CancelScheduledDeletionRequest : Credentials {
    static constexpr auto RequestType = RequestTypes::Secure::CancelScheduledDeletion;
};
struct CancelScheduledDeletionResponse {};

}  // namespace Vantrell::Game
