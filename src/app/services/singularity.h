// The one object that lives for the whole run and hears the application go to the background and come back. A session
// lasts from the start or a return until the next pause; after more than two hours away the client starts afresh.
#pragma once

#include "foundation/time/date_time.h"
#include "platform/objects/component.h"

namespace Vantrell::Game {

class Singularity final : public Component {
public:
    static const ObjectType<Singularity> Type;

    static bool CreateIfNotAlready();  // true when it had to
    static Singularity& Instance();

    bool RecentlyPaused(double secondsBack) const;  // the session is no older than that
    static void ShutdownRestart();                  // a soft restart

private:
    void OnCreate() override;
    void OnPause() override;
    void OnResume() override;

    TimeSpan _startedSessionAt;  // on the steady clock
    DateTime _pauseTime;         // a device that sleeps may stop the steady one
};

}  // namespace Vantrell::Game
