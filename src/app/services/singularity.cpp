/*
 * Keeps one object alive across scene loads and passes the application's pauses and returns on to
 * the services. A pause logs the session and clears its statistics before notifications and links
 * hear of it; a return begins a new session first and then wakes the services. A second component
 * gives other objects the same long life, with one holder for each key in a map that belongs to
 * the world.
 */
#include "app/services/singularity.h"

#include <map>

#include "app/screens/scene_manager.h"
#include "app/services/game_service.h"
#include "app/services/kv_analytics.h"
#include "app/services/outside/dynamic_link.h"
#include "app/services/outside/notifications.h"
#include "foundation/time/clock.h"
#include "model/account/statistics.h"
#include "model/storage.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

// Lets its object outlast the scenes. Of unique ones with the same key only one lives: the older, or the newer.
class DoNotDestroy final : public Component {
public:
    static const ObjectType<DoNotDestroy> Type;

private:
    void OnCreate() override {
        // Without a key there is nothing to compare, so an object marked as unique then survives
        // beside others like it.
        if (_isUnique && !_key.empty()) {
            Ref<DoNotDestroy>& holder = InWorld<std::map<std::string, Ref<DoNotDestroy>>>()[_key];
            // The newcomer leaves before it is recorded or made to survive, and the holder stays
            // as it was.
            if (holder && !_destroyOld) return GetObject()->Destroy();
            if (holder) holder->GetObject()->Destroy();
            holder = this;
        }
        GetObject()->SurviveSceneLoads();
    }

    bool _isUnique = false;
    bool _destroyOld = false;
    std::string _key;
};
const ObjectType<DoNotDestroy> DoNotDestroy::Type{
    "DoNotDestroy",
    Field<&DoNotDestroy::_isUnique>(),
    Field<&DoNotDestroy::_destroyOld>(),
    Field<&DoNotDestroy::_key>(),
};

}  // namespace

const ObjectType<Singularity> Singularity::Type{"Singularity"};

bool Singularity::CreateIfNotAlready() {
    // A reference to the world's own slot, so the assignment below is what later callers find.
    Ref<Singularity>& instance = InWorld<Ref<Singularity>>();
    if (instance) return false;
    instance = SceneObject::Create("_SINGULARITY")->AddComponent<Singularity>();
    return true;
}

Singularity& Singularity::Instance() {
    CreateIfNotAlready();
    return *InWorld<Ref<Singularity>>();
}

void Singularity::OnCreate() {
    _startedSessionAt = Current<Clock>().Steady();
    GetObject()->SurviveSceneLoads();
}

// Counts from the start or the last return, so it also holds soon after a start without any pause.
// With a session begun at 100 s and secondsBack of 30, it is true at 130 s and false at 131 s.
bool Singularity::RecentlyPaused(double secondsBack) const {
    return (Current<Clock>().Steady() - _startedSessionAt).TotalSeconds() <= secondsBack;
}

void Singularity::ShutdownRestart() { SceneManager::Load(Scene::SoftRestart, LoadMode::Single); }

void Singularity::OnPause() {
    BaseAnalyticCall::LogBreadcrumb("Pause app");
    _pauseTime = Current<Clock>().UtcNow();
    KVAnalytics::LogPlayerAccountData();
    // The cast cuts the fraction off: 59.9 seconds are logged as 59.
    KVAnalytics::LogPlayerSessionData(static_cast<int>((Current<Clock>().Steady() - _startedSessionAt).TotalSeconds()));
    // Comes after both logs, so that the session's statistics are still whole while they are sent.
    Storage::Statistics->ClearSessionStatistics();
    Notifications::OnPause();
    DynamicLink::Instance().OnPause();
}

void Singularity::OnResume() {
    BaseAnalyticCall::LogBreadcrumb("Unpause app");
    _startedSessionAt = Current<Clock>().Steady();
    // Exactly two hours are not enough. The calls below run even when a restart has been asked
    // for.
    if (Current<Clock>().UtcNow() - _pauseTime > TimeSpan::FromHours(2)) ShutdownRestart();
    Notifications::OnResume();
    DynamicLink::Instance().OnResume();
    GameService::Instance().OnResumed();
}

}  // namespace Vantrell::Game
