// News that drops down over the screen on which they lie: a friend has come, somebody asks something, the Elites are
// open. Widgets/SocialNews has all three, whose bubbles lie on one spot: a question takes the place of other news,
// which never speaks over a neighbour. The player's setting SocialDropdowns switches the first two off.
#pragma once

#include <string>
#include <variant>
#include <vector>

#include "model/social/friend.h"
#include "model/social/party_state.h"
#include "platform/frame/routine.h"
#include "widgets/popups/popup_bubble.h"

namespace Vantrell::Game {

class BubbleListener : public Component {
public:
    static const ObjectType<BubbleListener> Type;
    void Hide() { _bubble->Hide(); }

protected:
    virtual void Listen() = 0;
    // Sounds, silences its neighbour, and gives the emptied bubble to be filled and shown.
    PopupBubble& Announce();
    bool IsSpeaking() const { return _bubble->IsShown() && _bubble->GetObject()->IsActive(); }
    BubbleListener* FindSpeakingNeighbour() const;

    void OnEnable() final;
    void OnDisable() override { _news.clear(); }

    std::vector<Subscription> _news;

private:
    Ref<PopupBubble> _bubble;
};

// Of several, the one that was enabled last speaks. A friend who stays online is announced once.
class FriendOnlineBubbleListener final : public BubbleListener {
public:
    static const ObjectType<FriendOnlineBubbleListener> Type;

private:
    void Listen() override;
    void OnDisable() override;
    void CheckFriends();
    void Show(const Friend& player);
};

// One question at a time: what others ask meanwhile is left to the inbox.
class SocialInviteActionBubbleListener final : public BubbleListener {
public:
    static const ObjectType<SocialInviteActionBubbleListener> Type;

private:
    void Listen() override;
    void OnFriendRequest(const std::shared_ptr<Friend>& sender);
    void OnPartyInvite(const PartyInvite& invite);
    bool MayAsk() const;

    std::variant<std::monostate, std::shared_ptr<Friend>, PartyInvite> _context;  // what was last asked
};

// Once for each play window of a cycle in which the player takes part.
class JoinElitesBubbleListener final : public BubbleListener {
public:
    static const ObjectType<JoinElitesBubbleListener> Type;

private:
    void Listen() override { _wait = StartRoutine(AwaitPlayWindow()); }
    void OnDisable() override { _wait.Stop(); }
    Routine AwaitPlayWindow();

    Ref<Sprite> _icon;
    RoutineHandle _wait;
};

}  // namespace Vantrell::Game
