/*
 * Turns typed text into a query and shows players as rows that can be clicked. PlayerQuery splits
 * the text and can also match a player locally, while PlayerList wraps players or a single message
 * in row models and sends clicks to its subclass. FriendSearchList keeps the server's raw matches
 * and builds its rows from them again whenever the friends change. A search calls SetLoading first
 * and OnResultsReceived at its end, with an empty list if nothing came.
 */
#include "ui/social/friends/friend_search.h"

#include "foundation/text/input_checker.h"
#include "foundation/text/numbers.h"
#include "foundation/text/unicode.h"
#include "model/social/friends_state.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/social/friends/friend_element.h"
#include "ui/social/friends/friends.h"

namespace Vantrell::Game {

std::string PlayerQuery::SanitizeInput(std::string text) {
    return Utils::InputChecker::SanitizePlayerSearch(std::move(text));
}

// "ann" gives the name alone, "ann#12" adds the code 12, and "#12" leaves the name empty, which
// callers have to expect.
PlayerQuery PlayerQuery::Split(std::string_view text) {
    const size_t hash = text.find('#');
    PlayerQuery query{std::string(text.substr(0, hash)), {}};
    if (hash == text.npos) return query;
    // A second "#" ends the digits, so "ann#12#3" has the code 12. Without one, the length comes
    // out far too large and substr cuts it to the end of the text.
    const std::string_view digits = text.substr(hash + 1, text.find('#', hash + 1) - hash - 1);
    query.Code = ParseNumber<int>(digits);
    return query;
}

// An empty name fits everybody. The code is compared as text from its start: 12 fits 12 and 1234
// but not 312.
bool PlayerQuery::Fits(const Friend& player) const {
    return ToLowerAscii(player.Username).find(ToLowerAscii(Name)) != std::string::npos &&
           (!Code || std::to_string(player.UsernameCode).starts_with(std::to_string(*Code)));
}

// Any list of players

namespace {

struct PlayerModel : ModelBase {
    explicit PlayerModel(std::shared_ptr<const Friend> player) : Player(std::move(player)) {}
    std::shared_ptr<const Friend> Player;
};

struct TermModel : ModelBase {
    explicit TermModel(std::string term) : Term(std::move(term)) {}
    std::string Term;
};

class TermView final : public ViewBase<TermModel> {
    void Update(const ModelBase& model) override {
        Root->GetComponentInChildren<LocalizedText>()->SetTerm(ModelToType(model).Term);
    }
};

}  // namespace

class PlayerList::PlayerView final : public ViewBase<PlayerModel> {
    // The cast holds because PlayerView is private to PlayerList, which registers it only for
    // itself in OnCreate.
    void Init(MixedList& parent) override { _list = static_cast<PlayerList*>(&parent); }
    void Update(const ModelBase& model) override {
        const std::shared_ptr<const Friend>& player = ModelToType(model).Player;
        FriendElement& row = *Root->GetComponent<FriendElement>();
        // The handler holds its own share of the player, so a click still has a valid one after
        // the model of the row has been replaced.
        row.Set(*player, [list = _list, player] { list->OnClicked(*player); });
        row.HardSetSelection(_list->IsSelected(*player));
    }

    PlayerList* _list = nullptr;
};

const ObjectType<PlayerList> PlayerList::Type{
    "PlayerList",
    MixedList::Type,
    Required<&PlayerList::_playerTemplate>(),
    Required<&PlayerList::_messageTemplate>(),
};

void PlayerList::OnCreate() {
    AddKind<PlayerView>(_playerTemplate);
    AddKind<TermView>(_messageTemplate);
}

void PlayerList::ShowPlayers(const FriendList& players) {
    std::vector<std::shared_ptr<ModelBase>> rows;
    for (const auto& player : players) rows.push_back(std::make_shared<PlayerModel>(player));
    Rows.Reset(std::move(rows));
}

void PlayerList::ShowMessage(std::string term) { Rows.Reset({std::make_shared<TermModel>(std::move(term))}); }

// What the server has found

const ObjectType<FriendSearchList> FriendSearchList::Type{
    "FriendSearchList",
    PlayerList::Type,
    Required<&FriendSearchList::_loading>(),
};

void FriendSearchList::OnEnable() {
    PlayerList::OnEnable();
    ClearResults();
    _changes = Storage::Friends->Friends.OnChangedEvent.Subscribe([this] {
        // Without matches there is nothing to bring up to date, and rebuilding would wipe away the
        // message that nothing was found.
        if (!_rawResults.empty()) ShowResults();
    });
}

void FriendSearchList::OnDisable() {
    PlayerList::OnDisable();
    _changes.End();
}

// The old matches go first; otherwise a change among the friends during the wait would bring them
// back.
void FriendSearchList::SetLoading() {
    ClearResults();
    _loading->SetActive(true);
}

void FriendSearchList::OnResultsReceived(std::vector<Friend> results) {
    _rawResults = std::move(results);
    _rawResults.empty() ? ShowMessage("SOCIAL/NO_SEARCH_RESULTS") : ShowResults();
    ScrollTo(0);
    _loading->SetActive(false);
}

void FriendSearchList::ClearResults() {
    _rawResults.clear();
    Rows.Reset({});
}

// Of a friend the model knows more than the search tells: whether a favourite, and what the friend is doing.
void FriendSearchList::ShowResults() {
    FriendList players;
    for (const Friend& match : _rawResults) {
        // A stranger is copied, since the rows share ownership of their players while the raw
        // matches are replaced by the next search.
        players.push_back(match.IsFriend() ? Storage::Friends->GetFriendById(match.PlayerId)
                                           : std::make_shared<Friend>(match));
    }
    ShowPlayers(players);
}

// The page above decides what a click means: a friend opens in its panel, anyone else in the
// screen of profiles.
void FriendSearchList::OnClicked(const Friend& player) {
    if (auto* page = GetObject()->GetComponentInParent<Friends>()) page->Set(player);
}

}  // namespace Vantrell::Game
