// The frame of the carousel. That changes the selected animal in the model alone; the entry point and the party hear
// of the choice once, when the screen closes.
#include "app/online/player_choices.h"
#include "app/online/social_server.h"
#include "app/services/analytic_call.h"
#include "model/account/player_account.h"
#include "model/items/animals.h"
#include "model/messages/animals.h"
#include "model/season/events.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/animals/shown_animal.h"
#include "ui/outfits/outfit_commit.h"

namespace Vantrell::Game {

class AnimalsScreen final : public BaseScene {
public:
    static const ObjectType<AnimalsScreen> Type;

    Scene GetScene() const override { return Scene::Animals; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }

private:
    void OnCreate() override {
        // Must be read before the player can turn the carousel, because OnDestroy compares against
        // it.
        _avatarUponEntry = Storage::Animals->AnimalId();
        SocialServer::Instance().SendPlayerStateUpdate(PlayerOnlineState::Animals);
        BaseAnalyticCall::LogEvent("enter_animal_carousel");
        TrySetFreeAnimalTryoutSeen();
    }

    void OnDestroy() override {
        const int id = Storage::Animals->AnimalId();
        // A choice also counts as news when it equals the one upon entry but an earlier request
        // for it has had no answer. Going from one animal to another and back, with nothing
        // unanswered, sends nothing.
        const bool isNews = id != _avatarUponEntry || IsChoiceUnanswered(SelectAnimalRequest{id});
        // The carousel can stop at an animal that the player may not race with. Such a selection
        // isn't sent.
        if (isNews && Storage::Animals->CanRaceWith(id)) SendSelectedAnimal();
        // Happens whether or not a choice was sent.
        ReportBackInMenu();
    }

    static void TrySetFreeAnimalTryoutSeen() {
        // Without the rotation unlocked, the offers aren't marked as seen.
        if (!Storage::Account->HasUnlockedFreeAnimalRotation) return;
        const auto tryout = Storage::Events->TryGetActiveEventOfType<Animals::AnimalTryoutEvent>();
        if (tryout) Storage::Animals->SetHasSeenAnimalTryoutSelections(*tryout);
    }

    int _avatarUponEntry = 0;
};

const ObjectType<AnimalsScreen> AnimalsScreen::Type{"AnimalsScreen", BaseScene::Type};

}  // namespace Vantrell::Game
