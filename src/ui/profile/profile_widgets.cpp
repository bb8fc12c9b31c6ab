// The small parts of a profile, each of which shows one thing of the record.
#include <algorithm>

#include "app/party/party_offer.h"
#include "app/screens/modal_dialogue.h"
#include "avatars/players/names/clan_banner.h"
#include "avatars/players/names/usernames.h"
#include "avatars/players/social/player_actions.h"
#include "avatars/presenter/ui_animal.h"
#include "foundation/text/terms.h"
#include "model/account/player_account.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/config/game_configuration.h"
#include "model/display/player_names.h"
#include "model/items/inventory.h"
#include "model/social/friends_state.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "simulation/player_data/item_terms.h"
#include "ui/account/change_username.h"
#include "ui/profile/profile_data.h"
#include "ui/social/clans/clan_words.h"
#include "widgets/bars/lag_progress_bar.h"
#include "widgets/button/qelm_button.h"
#include "widgets/labels/player_words.h"

namespace Vantrell::Game {

namespace {

// Joins a component with the interface through which the record arrives. The widgets below
// override Set and may get it more than once, so Set has to overwrite what an earlier record left.
class ProfileBase : public Component, public IProfileDataReceiver {};

// The bar runs from 0 to maximum. The same share is given for both of the last two arguments, so
// they can't disagree.
void ShowOnProfileBar(LagProgressBar& bar, int value, int maximum) {
    const float share = ShareOfRange(value, 0, maximum);
    bar.Initialize(0, maximum, value, share, share);
}

// The local player's name follows a renaming at once.
class ProfileUsername : public ProfileBase {
public:
    static const ObjectType<ProfileUsername> Type;

    // Remembers whether the record is the local player's, because the account events that arrive
    // later carry no record to ask.
    void Set(const ProfileData& data) override {
        _isSelf = data.IsSelf();
        Show(data.PlayerName, data.PlayerCode);
    }

private:
    void OnCreate() override {
        // The argument of the event is ignored and both parts are read from the account, so one
        // handler serves the change of the name and the change of the code. Until a record of the
        // local player has been set, _isSelf is false and the handler draws nothing.
        const auto showOwn = [this](const auto&) {
            if (_isSelf) Show(Storage::Account->Username(), Storage::Account->UsernameCode());
        };
        _changes = {Storage::Account->OnUsernameChangedEvent.Subscribe(showOwn),
                    Storage::Account->OnUsernameCodeChangedEvent.Subscribe(showOwn)};
    }

    void Show(const std::string& username, int code) {
        using Utils::Extensions::FormatAsUsername;
        // The name passes through Verbatim before the branch, so it is treated alike with and
        // without the code.
        const std::string name = Verbatim(username);
        if (!_showCode) return _text->SetText(name);
        // The colour is optional. Without one the overload that takes no colour is used, and the
        // code keeps that function's own look.
        _text->SetText(_codeColor ? FormatAsUsername(name, code, *_codeColor) : FormatAsUsername(name, code));
    }

    Ref<Text> _text;
    bool _showCode = false;
    std::optional<Color> _codeColor;

    bool _isSelf = false;
    std::array<Subscription, 2> _changes;
};
const ObjectType<ProfileUsername> ProfileUsername::Type{
    "ProfileUsername",
    Required<&ProfileUsername::_text>(),
    Field<&ProfileUsername::_showCode>(),
    Field<&ProfileUsername::_codeColor>(),
};

class ProfileUsernameHeader final : public ProfileUsername {
public:
    static const ObjectType<ProfileUsernameHeader> Type;

    // With a name change in the inventory the renaming screen opens directly. Without one a
    // dialogue tells the price first, and its first option leads to the same screen, while the
    // other is a plain cancel.
    void TryChange() {
        if (Storage::Inventory->HasItem(Items::NameChange)) return ChangeUsername::Load();
        ModalDialogue::Show("PLAYER_PROFILE/NO_NAME_TAG_HEADER", "PLAYER_PROFILE/NO_NAME_TAG_BODY",
                            ModalDialogue::Option("PLAYER_PROFILE/CHANGE_NAME", ChangeUsername::Load),
                            ModalDialogue::Option("MISC/CANCEL"), {}, {}, {{"COST", DescribeCost()}});
    }

private:
    // Joins the costs of the product into one line. Costs of 500 in currency A and 20 in currency
    // B become "500 A + 20 B", with the translated names in place of the letters. A product that
    // is missing or has no costs gives the fixed text instead, so nothing below dereferences null.
    static std::string DescribeCost() {
        const Product* nameTag = StoreConfiguration::GetProduct(Items::NameChange);
        if (!nameTag || !nameTag->Costs) return "Null Product / Cost (204)!";
        std::string words;
        for (const auto& [currency, amount] : *nameTag->Costs) {
            const std::string name = Utils::Extensions::TryApplyTranslation(NameTermOf(currency));
            // The words are still empty at the first cost, which therefore gets no plus sign; each
            // later one is preceded by it.
            words += Format("{0}{1} {2}", words.empty() ? "" : " + ", amount, name);
        }
        return words;
    }
};
const ObjectType<ProfileUsernameHeader> ProfileUsernameHeader::Type{"ProfileUsernameHeader", ProfileUsername::Type,
                                                                    Operation<&ProfileUsernameHeader::TryChange>()};

// The local player's picture is the one that is chosen on this device, of which the server may not know yet.
class ProfileIcon final : public ProfileBase {
public:
    static const ObjectType<ProfileIcon> Type;

    void Set(const ProfileData& data) override {
        // Drops what an earlier record subscribed to. Otherwise a widget that first showed the
        // local player and then somebody else would go on putting the local player's icon and code
        // over the other's.
        _changes = {};
        ShowCode(data.PlayerCode);
        PlayerIcons& icons = Storage::Inventory->Icons;
        // The own icon comes from the inventory and not from the record; for others the record is
        // the only source.
        _icon->SetPlayerIcon(data.IsSelf() ? icons.ActiveIcon() : data.PlayerIconId);
        // Only the own profile follows the events below, since they tell of the local player
        // alone.
        if (!data.IsSelf()) return;
        _changes = {icons.OnActiveIconChangedEvent.Subscribe([this](int icon) { _icon->SetPlayerIcon(icon); }),
                    Storage::Account->OnUsernameCodeChangedEvent.Subscribe<&ProfileIcon::ShowCode>(this)};
    }

private:
    // Code 1234 is shown as "#1234". The label is an optional field, unlike the icon, which is why
    // the text goes through SetTextSafe. The method also serves directly as the handler of the
    // code's event.
    void ShowCode(int code) { Utils::Extensions::SetTextSafe(_code, Format("#{0}", code)); }

    Ref<PlayerIcon> _icon;
    Ref<Text> _code;
    std::array<Subscription, 2> _changes;
};
const ObjectType<ProfileIcon> ProfileIcon::Type{"ProfileIcon", Required<&ProfileIcon::_icon>(),
                                                Field<&ProfileIcon::_code>()};

// Beside the button that invites the player to the party.
class ProfilePartyOffer final : public ProfileBase {
public:
    static const ObjectType<ProfilePartyOffer> Type;

    // The id is kept because later changes of the party redraw the offer without a new record.
    void Set(const ProfileData& data) override {
        _playerId = data.PlayerId;
        Show();
    }

private:
    void OnCreate() override {
        // Several things can change an offer, so this gives a list of subscriptions, all of which
        // lead to the same redraw with the id that was set last.
        _changes = FollowPartyOffers([this] { Show(); });
    }

    // The references are dereferenced without a check; that holds because all three are declared
    // as Required below.
    void Show() { ShowPartyOffer(_playerId, *_button, *_label, *_offlineSign); }

    Ref<QelmButton> _button;
    Ref<LocalizedText> _label;
    Ref<SceneObject> _offlineSign;
    std::string _playerId;
    std::vector<Subscription> _changes;
};
const ObjectType<ProfilePartyOffer> ProfilePartyOffer::Type{
    "ProfilePartyOffer",
    Required<&ProfilePartyOffer::_button>(),
    Required<&ProfilePartyOffer::_label>(),
    Required<&ProfilePartyOffer::_offlineSign>(),
};

// Beside the button that asks the player for friendship.
class ProfileFriendshipOffer final : public ProfileBase {
public:
    static const ObjectType<ProfileFriendshipOffer> Type;

    // Keeps the id for the redraws that the list of asked players triggers.
    void Set(const ProfileData& data) override {
        _playerId = data.PlayerId;
        Show();
    }

private:
    void OnCreate() override {
        // A request that is added to or taken from the asked players changes the offer at once,
        // without waiting for a new record.
        _requests = Storage::Friends->AskedPlayers.OnChangedEvent.Subscribe([this] { Show(); });
    }

    void Show() { ShowFriendshipOffer(_playerId, *_button, *_label); }

    Ref<QelmButton> _button;
    Ref<LocalizedText> _label;
    std::string _playerId;
    Subscription _requests;
};
const ObjectType<ProfileFriendshipOffer> ProfileFriendshipOffer::Type{
    "ProfileFriendshipOffer",
    Required<&ProfileFriendshipOffer::_button>(),
    Required<&ProfileFriendshipOffer::_label>(),
};

class ProfileLevel final : public ProfileBase {
public:
    static const ObjectType<ProfileLevel> Type;

    void Set(const ProfileData& data) override {
        _level->SetText(std::to_string(data.PlayerLevel));
        // Below the highest level the bar shows the experience against what the current level
        // requires. At the highest level, or above it, there is no next one to measure against, so
        // the bar is simply filled.
        if (data.PlayerLevel < Config::Awards().MaxAccountLevel) {
            return ShowOnProfileBar(*_bar, data.PlayerXp, Config::Awards().GetXpRequiredToLevel(data.PlayerLevel));
        }
        _bar->SetImmediate(1, 1);
        _bar->SetMax();
    }

private:
    Ref<Text> _level;
    Ref<LagProgressBar> _bar;
};
const ObjectType<ProfileLevel> ProfileLevel::Type{"ProfileLevel", Required<&ProfileLevel::_level>(),
                                                  Required<&ProfileLevel::_bar>()};

// Without a clan it stays as it is; the page hides it.
class ProfileClan final : public ProfileBase {
public:
    static const ObjectType<ProfileClan> Type;

    void Set(const ProfileData& data) override {
        // The lines below dereference ClanState, so a record without a clan has to leave here.
        if (!data.HasClan()) return;
        _name->SetText(Verbatim(data.ClanState->Name));
        _rank->SetTerm(ClanRankTerm(data.ClanRank));
        _banner->SetBannerView(data.ClanState->Emblem);
    }

private:
    Ref<ClanSetBannerView> _banner;
    Ref<Text> _name;
    Ref<LocalizedText> _rank;
};
const ObjectType<ProfileClan> ProfileClan::Type{"ProfileClan", Required<&ProfileClan::_banner>(),
                                                Required<&ProfileClan::_name>(), Required<&ProfileClan::_rank>()};

// Beside an image. The page hands the record over again when a friend's mark changes.
class ProfileFavoriteFriend final : public ProfileBase {
public:
    static const ObjectType<ProfileFavoriteFriend> Type;

    void Set(const ProfileData& data) override {
        // For a player who isn't a friend there may be no record, so it is tested before its mark
        // is read; such a player gets the default icon.
        const std::shared_ptr<Friend> record = Storage::Friends->GetFriendById(data.PlayerId);
        Ref(GetComponent<Image>())->SetSprite(record && record->Favorite ? _favoriteIcon : _defaultIcon);
    }

private:
    Ref<Sprite> _favoriteIcon, _defaultIcon;
};
const ObjectType<ProfileFavoriteFriend> ProfileFavoriteFriend::Type{"ProfileFavoriteFriend",
                                                                    Required<&ProfileFavoriteFriend::_favoriteIcon>(),
                                                                    Required<&ProfileFavoriteFriend::_defaultIcon>()};

// The way to a collection in which each animal has reached the highest rank.
class ProfileProgression final : public ProfileBase {
public:
    static const ObjectType<ProfileProgression> Type;

    // Adds up the trophies of the animals, each counted up to the goal of the highest rank, and
    // shows them against that goal for the whole collection. With a goal of 500, three animals in
    // the store and two owned with 700 and 200 trophies, the bar stands at 500 + 200 = 700 of
    // 1500.
    void Set(const ProfileData& data) override {
        const int goal = GameConfiguration::GetTrophiesRequiredForRank(GameConfiguration::GetMaxRank());
        int trophies = 0;
        // Clamping each animal before adding keeps the surplus of one from making up for another,
        // so the bar fills only when all of them have reached the goal.
        for (const auto& animal : data.Animals) trophies += std::clamp(animal.Trophies, 0, goal);
        // The maximum counts the animals that the store doesn't hide, not those in the record, so
        // animals the player lacks weigh as zero.
        ShowOnProfileBar(*_bar, trophies, goal * StoreConfiguration::GetNumberOfNonHiddenAnimals());
    }

private:
    Ref<LagProgressBar> _bar;
};
const ObjectType<ProfileProgression> ProfileProgression::Type{"ProfileProgression",
                                                              Required<&ProfileProgression::_bar>()};

class ProfileSelectedAnimal final : public ProfileBase {
public:
    static const ObjectType<ProfileSelectedAnimal> Type;

    void Set(const ProfileData& data) override {
        // The page may hand over the same record many times. Comparing with the outfit shown last
        // keeps the animal from being shown anew each time, and a record without a selected animal
        // leaves the present one standing.
        if (data.SelectedAnimal && data.SelectedAnimal != _animal->GetAvatarRenderHelper().GetPreviousOutfit()) {
            _animal->Show(*data.SelectedAnimal);
        }
    }

private:
    Ref<UIAnimal> _animal;
};
const ObjectType<ProfileSelectedAnimal> ProfileSelectedAnimal::Type{"ProfileSelectedAnimal",
                                                                    Required<&ProfileSelectedAnimal::_animal>()};

class StatElement final : public ProfileBase {
public:
    static const ObjectType<StatElement> Type;

    void Set(const ProfileData& data) override {
        // The test is on whether the record has the value, not on the value itself, so a 0 is
        // written as "0". A statistic that the record lacks leaves the label as authored or as
        // last set.
        if (const std::optional<int> value = data.TryGetStat(_stat)) _text->SetText(std::to_string(*value));
    }

private:
    // Chosen in the authored object, so that one class serves every statistic; None is what
    // remains if nothing was chosen.
    ProfileStat _stat = ProfileStat::None;
    Ref<Text> _text;
};
const ObjectType<StatElement> StatElement::Type{"StatElement", Field<&StatElement::_stat>(),
                                                Required<&StatElement::_text>()};

// Beside a label, whose AMOUNT and TOTAL it fills.
class UnlockedAnimalCount final : public ProfileBase {
public:
    static const ObjectType<UnlockedAnimalCount> Type;

    // The total is the number of animal products in the store, whereas the navigation of the
    // profile counts the configured avatars. Whoever changes one of the two totals should look at
    // the other.
    void Set(const ProfileData& data) override {
        const Ref<LocalizedText> label = GetComponent<LocalizedText>();
        label->SetParameter("AMOUNT", std::ssize(data.Animals));
        label->SetParameter("TOTAL", std::ssize(StoreConfiguration::GetProducts(ProductKind::Animal)));
    }
};
// Has no fields: the label is looked up on the same object whenever a record arrives.
const ObjectType<UnlockedAnimalCount> UnlockedAnimalCount::Type{"UnlockedAnimalCount"};

}  // namespace

}  // namespace Vantrell::Game
