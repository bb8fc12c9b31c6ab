// Analytics and crash reports reach a RecordedPhone only once the mobile services have started, as the loading screen
// has them do. What the start itself asked of the phone is forgotten.
#pragma once

#include "app/services/mobile_start.h"
#include "support/recorded_phone.h"
#include "support/screens/test_stage.h"

namespace Vantrell::Game {

inline void StartServices(RecordedPhone& phone, TestStage& stage) {
    BaseMobileServices::InitMobileServices(BaseRemoteConfig::GetDefaultsValues(), {}, {});
    stage.RunFrames(4);
    phone.Calls.clear();
}

}  // namespace Vantrell::Game
