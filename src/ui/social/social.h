// The screen of friends and inbox, each a page with a tab. It hands the entry point's answers to the panels that wait
// for them, and while it is open, friends see the player "talking to friends".
#pragma once

#include "app/screens/base_scene.h"
#include "app/screens/open_screen.h"

namespace Vantrell::Game {

class Category;
class FriendProfile;
class FriendSearchList;
class Popup;
struct Hooks;

class Social final : public BaseScene {
public:
    static const ObjectType<Social> Type;

    // With None it opens at the inbox if something waits there.
    static bool Load(SocialCategory category, bool additive = true);
    void Close();

    SocialCategory GetCurrentCategory() const { return _category; }
    void ShowCategory(SocialCategory category);

    Event<SocialCategory> OnCategoryChangedEvent;

    Scene GetScene() const override { return Scene::Friends; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }

private:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;
    void SuccessCallback(const Request* request, const Response& response) override;

    Ref<Category> _friends, _inbox;
    SocialCategory _category = SocialCategory::Friends;
    Ref<FriendProfile> _friendProfile;
    Ref<FriendSearchList> _friendSearch;
    Ref<Popup> _popup;  // knows what the back button does
};

// What the model asks of the chat, and the keyboard that outlasts all screens.
void ConnectSocialToModel(Hooks& hooks);

}  // namespace Vantrell::Game
