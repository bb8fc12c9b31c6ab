// A phone with all its services while this lives. What the game asks of it stands in Calls, a line each, such as
// "event race_started map=3". Every request succeeds at once.
#pragma once

#include <map>

#include "foundation/format.h"
#include "platform/device/application.h"
#include "platform/device/mobile_services.h"

namespace Vantrell {

// Stands in for the phone's services with recorders that write requests down as text and answer at
// once. Each service is a member built on Recorder, which puts itself in use for as long as it
// lives, so the phone must exist before the tested code asks for a service. Requests go through
// Note into the one list Calls, which therefore shows their order across services. Queries such as
// GetValue or Reachability answer from the public fields and leave no line.
class RecordedPhone {
    template <class Service>
    class Recorder : public Service {
    public:
        explicit Recorder(RecordedPhone& phone) : _phone(phone) {}
        bool IsAvailable() const override { return true; }

    protected:
        template <class... Args>
        Task<> Note(std::string_view format, const Args&... args) {
            _phone.Calls.push_back(Format(format, args...));
            // Done comes from the template parameter Service, so the name is found only through
            // this. Callers that return void drop the finished task.
            return this->Done();
        }

        RecordedPhone& _phone;

    private:
        Use<Service> _use{*this};
    };
    using Text = std::string_view;

public:
    // These fields stand before the recorders, so they are built first and destroyed last; a
    // recorder can reach them throughout its life.
    std::vector<std::string> Calls;
    // The comparator std::less<> lets GetValue search with a string_view without making a string
    // first.
    std::map<std::string, std::string, std::less<>> RemoteValues;
    std::optional<DeviceNotifications::Tap> LastTap;
    // This and Network are read at each query, so a test may change them in the middle of a run.
    bool HasShareSheet = true;
    NetworkReachability Network = NetworkReachability::ViaLocalAreaNetwork;

private:
    // A struct without a name cannot declare a constructor, so it inherits the one of Recorder
    // that takes the phone. The other unnamed recorders do the same.
    struct : Recorder<Application> {
        using Recorder::Recorder;
        void Open(Text address) override { Note("open {0}", address); }
        NetworkReachability Reachability() override { return _phone.Network; }
        void CopyToClipboard(Text text) override { Note("copy {0}", text); }
        bool HasShareSheet() const override { return _phone.HasShareSheet; }
        void Share(Text text) override { Note("share {0}", text); }
        void KeepAwake() override { Note("keep awake"); }
    } _application{*this};

    struct : Recorder<ServiceDependencies> {
        using Recorder::Recorder;
        Task<> CheckAndFix() override { return Done(); }
    } _dependencies{*this};

    struct : Recorder<Analytics> {
        using Recorder::Recorder;
        void LogEvent(Text name, std::span<const Parameter> parameters) override {
            std::string line(name);
            for (const Parameter& parameter : parameters) {
                // The value is a variant, and the generic lambda formats whichever type it holds.
                // For race_started with map 3, line becomes "race_started map=3".
                std::visit([&](const auto& value) { line += Format(" {0}={1}", parameter.first, value); },
                           parameter.second);
            }
            Note("event {0}", line);
        }
        void SetUserId(Text id) override { Note("analytics user {0}", id); }
        void SetUserProperty(Text name, Text value) override { Note("property {0}={1}", name, value); }
    } _analytics{*this};

    struct : Recorder<CrashReports> {
        using Recorder::Recorder;
        void LogBreadcrumb(Text text) override { Note("breadcrumb {0}", text); }
        void Report(const std::exception& exception) override { Note("report {0}", exception.what()); }
        void SetUserId(Text id) override { Note("report user {0}", id); }
        void SetKey(Text key, Text value) override { Note("report key {0}={1}", key, value); }
    } _crashReports{*this};

    struct : Recorder<RemoteConfiguration> {
        using Recorder::Recorder;
        Task<> SetDefaults(const NamedTexts& defaults) override {
            // insert leaves existing keys alone, so a value that the test has set beforehand wins:
            // with "speed" at "2", a default of "1" changes nothing.
            _phone.RemoteValues.insert(defaults.begin(), defaults.end());
            return Note("remote defaults");
        }
        // Neither Fetch nor Activate touches RemoteValues; what stands there is visible to
        // GetValue even before them.
        Task<> Fetch(std::chrono::seconds age) override { return Note("remote fetch {0}", age.count()); }
        Task<> Activate() override { return Note("remote activate"); }
        std::optional<std::string> GetValue(Text key) override {
            const auto found = _phone.RemoteValues.find(key);
            // An unknown key gives nullopt, which differs from a key whose value is an empty text.
            return found == _phone.RemoteValues.end() ? std::nullopt : std::optional(found->second);
        }
    } _remoteConfiguration{*this};

    struct : Recorder<Links> {
        using Recorder::Recorder;
        Task<ShortLink> Shorten(const Request& request) override {
            Note("shorten {0}", request.DeepLink);
            // The result depends on the domain alone: "go" gives "go/short" for any deep link.
            return Done<ShortLink>({request.Domain + "/short", {}});
        }
    } _links{*this};

    // Needs no overrides of its own; it is merely available.
    Recorder<PushMessages> _pushMessages{*this};

    struct : Recorder<DeviceNotifications> {
        using Recorder::Recorder;
        int Schedule(const Notification& notification) override {
            Note("notify {0} at {1}: {2}", notification.TapData, notification.LocalTime.ToIso(), notification.Text);
            // Note has already added its line, so the first id is at least 1. After four earlier
            // lines it is 5, and ids stay distinct as long as the test does not shorten Calls.
            return static_cast<int>(_phone.Calls.size());
        }
        void CancelAll() override { Note("cancel notifications"); }
        // Reading does not use up the tap; it is given again until the test resets LastTap.
        std::optional<Tap> GetLastTap() override { return _phone.LastTap; }
    } _notifications{*this};

    struct : Recorder<Advertisements> {
        using Recorder::Recorder;
        void SetMetaData(Text key, Text value) override { Note("ads {0}={1}", key, value); }
        void Start(Text, bool mayTarget) override { Note("ads start {0}", mayTarget); }
        bool IsVideoReady() override { return true; }
        void ShowVideo(Text placement) override { Note("video {0}", placement); }
    } _advertisements{*this};

    struct : Recorder<GameAccounts> {
        using Recorder::Recorder;
        Task<Player> SignIn() override {
            isSignedIn = true;
            Note("sign in");
            return Done<Player>({"player-id", "Player"});
        }
        bool IsSignedIn() override { return isSignedIn; }
        void SignOut() override {
            isSignedIn = false;
            Note("sign out");
        }
        Task<std::string> GetServerAuthCode() override { return Done<std::string>("auth-code"); }
        Task<> ReportAchievement(Text id, double percent) override { return Note("achievement {0} {1}", id, percent); }
        void ShowAchievements() override { Note("show achievements"); }
        // Starts signed out, and only SignIn and SignOut change it. GetServerAuthCode does not
        // look at it.
        bool isSignedIn = false;
    } _gameAccounts{*this};

    struct : Recorder<StoreReview> {
        using Recorder::Recorder;
        Task<> Ask() override { return Note("review"); }
    } _storeReview{*this};
};

}  // namespace Vantrell
