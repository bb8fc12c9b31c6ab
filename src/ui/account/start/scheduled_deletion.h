// All that a player sees whose account is to be deleted: how long it still lives, and a way to keep it. The entry
// point's notice opens it, with ScheduledDeletionArguments.
#pragma once

#include "app/screens/base_scene.h"
#include "widgets/labels/time_labels.h"

namespace Vantrell::Game {

class ScheduledDeletion final : public BaseScene {
public:
    static const ObjectType<ScheduledDeletion> Type;

    void BUTTON_CancelDeletion();
    void Quit();

    Scene GetScene() const override { return Scene::ScheduledDeletion; }
    bool FullScreenBlocker() const override { return false; }

private:
    void OnStart() override;

    Ref<LocalizationTimeManager> TimeManager;
};

}  // namespace Vantrell::Game
