// Drives the SocialServer: gives it the addresses, lets it work in each frame, and hangs up while the player is away.
// It lies on an object of its own that outlasts the screens, from its first use until the next soft restart:
//   SocialServerModule::Instance();               // the secure channel can be used
//   SocialServerModule::Instance().Initialize();  // once there is an account
#pragma once

#include "foundation/event.h"
#include "foundation/time/clock.h"
#include "platform/frame/routine.h"
#include "platform/objects/component.h"

namespace Vantrell::Game {

struct Hooks;

class SocialServerModule final : public Component {
public:
    static const ObjectType<SocialServerModule> Type;

    static SocialServerModule& Instance();
    void Initialize();      // connects and authenticates
    static void Restart();  // ends the connection, the party and the module

    static inline Event<> OnUpdated;  // in each frame, for who watches the connection
    static inline Event<> OnResumed;  // the player is back, and the connection is being made again

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnPause() override;
    void OnResume() override;
    Routine EndErrands();
    bool HasSlept();  // the machine, since this was last asked

    bool _initialized = false;
    TimeSpan _steadyTime = Current<Clock>().Steady();  // when HasSlept was last asked, and likewise the date
    DateTime _date = Current<Clock>().UtcNow();
};

// What the model sends to the entry point and asks of the party.
void ConnectOnlineToModel(Hooks& hooks);

}  // namespace Vantrell::Game
