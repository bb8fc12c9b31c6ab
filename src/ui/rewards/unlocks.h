// The parts of the game that open or are taught as the player gets on: their words and pictures, the short loop that
// shows each at work, and the card that announces one.
#pragma once

#include "platform/objects/authored_event.h"
#include "ui/rewards/item_view.h"

namespace Vantrell::Game {

struct Unlock {
    int ProductId;
    const char* NameTerm;   // what it is called
    const char* TitleTerm;  // the news
    const char* DescriptionTerm;
    const char* Icon;  // in Icons/Road

    Sprite* GetIcon() const;
};
const Unlock* FindUnlock(int productId);  // null for any other product

// Plays a template of "RunnersRoad" below its object. Its own template is Rewards/Demo.
class UnlockDemo final : public Component {
public:
    static const ObjectType<UnlockDemo> Type;

    void SetDemoMedia(int productId);  // names the template
    void ShowAbility(int animalId, Sprite* icon);

private:
    void Play(const std::string& name);

    Ref<SceneObject> _demo;
};

// Its template is Rewards/UnlockCard. Only its button leaves it, and that comes after a pause. Outside of the reward
// screen, `onNext` says what the button does.
class UnlockCard final : public ItemReward::ViewBase {
public:
    static const ObjectType<UnlockCard> Type;

    bool Set(const Product& product, int quantity, bool summary, bool muteSound) override;
    void SetupScene();  // as an AbilityOverlay
    bool Continue() override;
    void NextButtonPressed();

private:
    bool Show(int productId);
    void TeachAbilityOf(int animalId);
    Routine AllowContinueLater();

    Ref<LocalizedText> _title, _description;
    Ref<Image> _icon;
    Ref<UnlockDemo> _demo;
    Ref<SceneObject> _nextButton;
    float _continuePausedTime = 3;  // seconds
    AuthoredEvent<> _onNext;
};

// The same card announces an animal's ability, on a screen of its own.
using AbilityOverlay = UnlockCard;

}  // namespace Vantrell::Game
