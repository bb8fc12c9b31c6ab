// The chat, in a window over the menu: one page for the party and one for the clan.
#pragma once

#include <vector>

#include "app/online/question.h"
#include "app/screens/base_scene.h"
#include "platform/objects/authored_event.h"

namespace Vantrell::Game {

class QelmButton;

class Chat final : public BaseScene {
public:
    static const ObjectType<Chat> Type;
    enum class Category : int { Party, Clan };

    static void Load(Category category);
    static Category GetStartingCategory();  // the clan's, unless the player has company in a party
    static bool InClanChat();               // lines that come now count as seen

    Category GetCategory() const { return _lastSetCategory; }
    void SetPartyCategory() { SetCategory(Category::Party); }
    void SetClanCategory() { SetCategory(Category::Clan); }

    Scene GetScene() const override { return Scene::Chat; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }
    bool FullScreenBlocker() const override { return false; }

private:
    void OnCreate() override;
    void SetCategory(Category category);
    void AskForClanChat();

    std::vector<Ref<QelmButton>> _tabButtons;  // in the order of the categories
    AuthoredEvent<> OnPartySelected, OnClanSelected;

    Category _lastSetCategory = Category::Party;
    Question _clanChat;
    Subscription _joins, _leaves;
};

}  // namespace Vantrell::Game
