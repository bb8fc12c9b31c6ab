// The chosen friend, with animal and clan, and what the player can do with them. A friend's record has no outfit, so
// the panel asks the entry point, once for each friend.
#pragma once

#include <map>
#include <optional>
#include <string>

#include "app/online/question.h"
#include "foundation/event.h"
#include "model/social/friend.h"
#include "platform/objects/component.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell {
class Text;
}

namespace Vantrell::Game {

class ClanSetBannerView;
class Friends;
class PlayerIcon;
class QelmButton;
class UIAnimal;

class FriendProfile final : public Component {
public:
    static const ObjectType<FriendProfile> Type;

    void Set(Friends& parent, const Friend& player);  // nothing happens for the one who is shown
    void Clear();
    const Friend* GetTargetFriend() const { return _friend ? &*_friend : nullptr; }
    void CacheOutfit(const std::string& playerId, const Qelm::AnimalState& outfit);

    void SendFriendRequest();
    void Invite();
    void SetAsFavourite(bool isFavourite);
    void ViewProfile();
    void Remove();  // asks first

    Event<const Friend&> OnSetEvent;

private:
    void OnEnable() override;
    void OnDisable() override { _changes.End(); }
    void Refresh();
    void ShowClan();
    void UpdateRender();

    Ref<UIAnimal> _uiAnimal;
    Ref<SceneObject> _loadingIndicator, _friendButtons;
    Ref<Text> _name, _code, _clanName;
    Ref<ClanSetBannerView> _clanBanner;
    Ref<SceneObject> _noClanName, _noClanBanner;
    Ref<PlayerIcon> _icon;
    Ref<QelmButton> _favoriteFriendToggle;

    Ref<Friends> _parent;
    std::optional<Friend> _friend;
    Question _details;
    std::map<std::string, Qelm::AnimalState> _outfitCache;
    Subscription _changes;
};

}  // namespace Vantrell::Game
