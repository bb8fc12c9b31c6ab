// The duos that a player has raced in. The page asks for them when it is first shown.
#include "app/online/question.h"
#include "app/online/social_server.h"
#include "avatars/players/names/usernames.h"
#include "model/account/player_account.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/lists/row_models.h"
#include "platform/objects/object_fields.h"
#include "ui/profile/player_profile.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

namespace {

using Profile2V2Model = std::optional<ProfileData::Profile2V2Data>;  // none: an empty row

// One row of the list, with a view for a team and one for an empty slot.
class Profile2V2Element final : public Component {
public:
    static const ObjectType<Profile2V2Element> Type;

    // Rows are reused for other teams while the list scrolls, so both views are switched each
    // time, and an empty row returns before it reads a team.
    void Set(const Profile2V2Model& team) {
        _filledView->SetActive(team.has_value());
        _emptyView->SetActive(!team);
        if (!team) return;

        constexpr int lastCountedPlace = 10000;
        // Places 1 to 10000 are shown as numbers, so 10000 gives "10000". Both 10001 and 0 give
        // "10000+", which means a team without a place reads like one far down.
        const bool isCounted = team->Position >= 1 && team->Position <= lastCountedPlace;
        _rank->SetText(isCounted ? std::to_string(team->Position) : "10000+");
        _medals->SetText(std::to_string(team->Medals));
        // The three names are optional fields and go through SetTextSafe. The texts and icons set
        // directly are Required.
        Utils::Extensions::SetTextSafe(_teamName, team->TeamName);
        Utils::Extensions::SetTextSafe(_playerAName, team->PlayerA.Username);
        Utils::Extensions::SetTextSafe(_playerBName, team->PlayerB.Username);
        _playerAIcon->SetPlayerIcon(team->PlayerA.Icon);
        _playerBIcon->SetPlayerIcon(team->PlayerB.Icon);
        // A rank below 1 takes the emblem of rank 1. If no emblem is found, the image is left
        // alone.
        const RankEmblem* emblem = QelmSpriteMapper::Instance().TryGetMedalRankEmblem(std::max(team->Rank, 1));
        if (emblem) _medalEmblem->SetSprite(emblem->Emblem);
    }

private:
    Ref<SceneObject> _filledView, _emptyView;
    Ref<Text> _teamName, _playerAName, _playerBName, _rank, _medals;
    Ref<PlayerIcon> _playerAIcon, _playerBIcon;
    Ref<Image> _medalEmblem;
};
const ObjectType<Profile2V2Element> Profile2V2Element::Type{
    "Profile2V2Element",
    Required<&Profile2V2Element::_filledView>(),
    Required<&Profile2V2Element::_emptyView>(),
    Field<&Profile2V2Element::_teamName>(),
    Field<&Profile2V2Element::_playerAName>(),
    Field<&Profile2V2Element::_playerBName>(),
    Required<&Profile2V2Element::_rank>(),
    Required<&Profile2V2Element::_medals>(),
    Required<&Profile2V2Element::_playerAIcon>(),
    Required<&Profile2V2Element::_playerBIcon>(),
    Required<&Profile2V2Element::_medalEmblem>(),
};

class Profile2V2List final : public RecyclingList {
public:
    static const ObjectType<Profile2V2List> Type;

    // Wraps each team in an optional and fills up with empty rows to the minimum. With 3 teams and
    // a minimum of 50 there are 47 empty rows; with 60 teams nothing is added, and nothing is cut
    // off either.
    void Set(const std::vector<ProfileData::Profile2V2Data>& teams) {
        std::vector<Profile2V2Model> rows(teams.begin(), teams.end());
        // The size is compared as a signed number because the minimum is an int. Growing the
        // vector adds optionals without a value, which the row draws as empty.
        if (_allowEmptySlots && std::ssize(rows) < _minimumSlots) rows.resize(_minimumSlots);
        _rows.Reset(std::move(rows));
    }

private:
    std::unique_ptr<RowView> CreateViewsHolder(int) override { return MakeView(*_row); }
    void UpdateViewsHolder(RowView& view) override {
        // The view may have shown another row before, so the model is looked up by the index it
        // has now.
        view.Root->GetComponent<Profile2V2Element>()->Set(_rows[view.ItemIndex]);
    }

    Ref<SceneObject> _row;
    bool _allowEmptySlots = true;
    int _minimumSlots = 50;

    // Tied to this list on construction, so the rows are replaced through Reset and not by
    // assigning a vector.
    RowModels<Profile2V2Model> _rows{*this};
};
const ObjectType<Profile2V2List> Profile2V2List::Type{
    "Profile2V2List",
    RecyclingList::Type,
    Required<&Profile2V2List::_row>(),
    Field<&Profile2V2List::_allowEmptySlots>(),
    Field<&Profile2V2List::_minimumSlots>(),
};

// List and message are hidden in the file.
class Profile2V2Page final : public PageBase {
public:
    static const ObjectType<Profile2V2Page> Type;

    void Set(const ProfileData& data) override {
        // No entries at all means that the answer isn't there yet, so the waiting sign stays. An
        // empty list is an answer too: it ends the waiting and brings up the message.
        if (!data.Profile2V2Entries) return;
        const bool hasTeams = !data.Profile2V2Entries->empty();
        _waiting->SetActive(false);
        _list->GetObject()->SetActive(hasTeams);
        // Filled even without teams. The padded rows aren't seen then, because the line above has
        // hidden the list.
        _list->Set(*data.Profile2V2Entries);
        _message->GetObject()->SetActive(!hasTeams);
        // The choice depends on the local player's account, also on the profile of somebody else:
        // those who have duos are invited to play, the others are told to unlock them.
        _message->SetTerm(Storage::Account->HasUnlocked2v2 ? "PLAYER_PROFILE/PLAY_DUOS_WITH_FRIEND"
                                                           : "PLAYER_PROFILE/UNLOCK_DUOS");
    }

private:
    void OnCreate() override {
        // A refusal brings no record and so no call of Set, which would otherwise end the waiting.
        // List and message stay as they are.
        _refusals = SocialServer::OnNetworkErrorEvent.Subscribe([this](const Request*, const Response& response) {
            if (response.As<GetPlayerProfileFor2v2TeamsResponse>()) _waiting->SetActive(false);
        });
        // Without a connection no answer would come to take the sign away, so it is shown only if
        // one can be expected and the teams aren't there already.
        _waiting->SetActive(!GetScreen().IsTeamsReady && SocialServer::Instance().IsConnectedAndAuthenticated());
        // Asked after the subscription above, so that a refusal finds its handler in place.
        _teams.Ask(GetPlayerProfileFor2v2TeamsRequest{GetScreen().GetPlayerId()});
    }

    Ref<Profile2V2List> _list;
    Ref<LocalizedText> _message;
    Ref<SceneObject> _waiting;
    Question _teams;
    Subscription _refusals;
};
const ObjectType<Profile2V2Page> Profile2V2Page::Type{
    "Profile2V2Page",
    PageBase::Type,
    Required<&Profile2V2Page::_list>(),
    Required<&Profile2V2Page::_message>(),
    Required<&Profile2V2Page::_waiting>(),
};

}  // namespace

}  // namespace Vantrell::Game
