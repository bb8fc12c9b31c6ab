// The services of a phone, one narrow interface each: Current<Analytics>().LogEvent(...).
// Each class as it stands here is that of a device without the service: it says that it is unavailable, drops what it
// is told, and fails what it is asked for. Everything happens on the main thread.
#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "foundation/event.h"
#include "foundation/task.h"
#include "foundation/time/date_time.h"

namespace Vantrell {

class ServiceUnavailable : public std::runtime_error {
public:
    ServiceUnavailable() : runtime_error("unavailable") {}
};

template <class Self>
class OptionalService {
public:
    virtual ~OptionalService() = default;
    virtual bool IsAvailable() const { return false; }

    static Self& Default() {
        static Self unavailable;
        return unavailable;
    }

protected:
    template <class T = void>
    static Task<T> Done(typename Task<T>::Value value = {}) {
        const TaskSource<T> source;
        source.Complete(std::move(value));
        return source.GetTask();
    }
    template <class T = void>
    static Task<T> Unavailable() {
        const TaskSource<T> source;
        source.Fail(std::make_exception_ptr(ServiceUnavailable()));
        return source.GetTask();
    }
};

using NamedTexts = std::vector<std::pair<std::string, std::string>>;

// What analytics, crash reports, remote configuration, links and push messages stand on. A failure names the status.
struct ServiceDependencies : OptionalService<ServiceDependencies> {
    virtual Task<> CheckAndFix() { return Unavailable(); }
};

struct Analytics : OptionalService<Analytics> {
    using Parameter = std::pair<std::string, std::variant<int64_t, double, std::string>>;

    virtual void LogEvent(std::string_view /*name*/, std::span<const Parameter>) {}
    virtual void SetUserId(std::string_view) {}
    virtual void SetUserProperty(std::string_view /*name*/, std::string_view /*value*/) {}
};

struct CrashReports : OptionalService<CrashReports> {
    virtual void LogBreadcrumb(std::string_view) {}
    virtual void Report(const std::exception&) {}  // one that the game has survived
    virtual void SetUserId(std::string_view) {}
    virtual void SetKey(std::string_view /*key*/, std::string_view /*value*/) {}
};

struct RemoteConfiguration : OptionalService<RemoteConfiguration> {
    virtual Task<> SetDefaults(const NamedTexts&) { return Unavailable(); }
    virtual Task<> Fetch(std::chrono::seconds /*unlessYoungerThan*/) { return Unavailable(); }
    virtual Task<> Activate() { return Unavailable(); }  // what was fetched counts from now on
    virtual std::optional<std::string> GetValue(std::string_view /*key*/) { return {}; }
};

struct Links : OptionalService<Links> {
    struct Request {
        std::string DeepLink, Domain;
        std::string Source, Medium, Campaign;
        std::string BundleId, StoreId;
    };
    struct ShortLink {
        std::string Address;
        std::vector<std::string> Warnings;
    };

    virtual Task<ShortLink> Shorten(const Request&) { return Unavailable<ShortLink>(); }
    virtual void Start() {}         // somebody listens now
    Event<std::string> OnReceived;  // the deep link that opened the game
};

struct PushMessages : OptionalService<PushMessages> {
    struct Message {
        NamedTexts Data;
        bool WasTapped = false;
    };

    Event<std::string> OnToken;
    Event<const Message&> OnMessage;
};

struct DeviceNotifications : OptionalService<DeviceNotifications> {
    struct Notification {
        std::string Title, Text;
        std::string TapData;
        DateTime LocalTime;
        std::string SmallIcon, LargeIcon;
    };
    struct Tap {
        int Id;
        std::string Data;
    };

    virtual int Schedule(const Notification&) { return -1; }  // its id
    virtual void CancelAll() {}                               // those that show, too
    virtual std::optional<Tap> GetLastTap() { return {}; }
};

struct Advertisements : OptionalService<Advertisements> {
    struct Impression {
        std::string Platform, Network, Unit, Instance, Placement;
        std::optional<double> Revenue;  // US dollars
    };

    virtual void SetMetaData(std::string_view /*key*/, std::string_view /*value*/) {}
    virtual void Start(std::string_view /*appKey*/, bool /*mayTarget*/) {}
    virtual bool IsVideoReady() { return false; }
    virtual void ShowVideo(std::string_view /*placement*/) {}

    // Reward and close come in either order.
    Event<> OnRewarded;
    Event<> OnClosed;
    Event<int> OnShowFailed;  // with a code, instead of both
    Event<const Impression&> OnImpression;
};

// The player's account with the phone's own service for games.
struct GameAccounts : OptionalService<GameAccounts> {
    struct Player {
        std::string Id, Name;
    };

    virtual Task<Player> SignIn() { return Unavailable<Player>(); }
    virtual bool IsSignedIn() { return false; }
    virtual void SignOut() {}
    virtual Task<std::string> GetServerAuthCode() { return Unavailable<std::string>(); }  // good for one request
    virtual Task<> ReportAchievement(std::string_view /*id*/, double /*percent*/) { return Unavailable(); }
    virtual void ShowAchievements() {}
};

struct StoreReview : OptionalService<StoreReview> {
    virtual Task<> Ask() { return Unavailable(); }  // ends when the player is back
};

}  // namespace Vantrell
