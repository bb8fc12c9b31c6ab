/*
 * Writes names, codes, clans and icons into labels and images. PlayerUsername and PlayerIcon show
 * whatever they are handed, for any player. The self variants feed them from the account, clan and
 * inventory: on enable they subscribe to changes and then write the current value once, and on
 * disable they drop their subscriptions. What changed while they were disabled is thus caught up
 * with at the next enable.
 */
#include "avatars/players/names/usernames.h"

#include "model/account/player_account.h"
#include "model/display/player_names.h"
#include "model/items/inventory.h"
#include "model/social/clans.h"
#include "model/storage.h"
#include "platform/canvas/image.h"
#include "platform/objects/object_fields.h"
#include "widgets/labels/player_words.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

const ObjectType<PlayerUsername> PlayerUsername::Type{
    "PlayerUsername",
    Field<&PlayerUsername::_text>(),
    Field<&PlayerUsername::_clanText>(),
    Field<&PlayerUsername::_showCode>(),
    Field<&PlayerUsername::_codeColor>(),
    Field<&PlayerUsername::_selfStyle>(),
};

const ObjectType<SelfUsername> SelfUsername::Type{"SelfUsername"};

const ObjectType<UserNameCodeIsolated> UserNameCodeIsolated::Type{
    "UserNameCodeIsolated",
    Field<&UserNameCodeIsolated::_codeText>(),
    Field<&UserNameCodeIsolated::_codeColor>(),
    Field<&UserNameCodeIsolated::_selfStyle>(),
};

const ObjectType<PlayerIcon> PlayerIcon::Type{"PlayerIcon"};
const ObjectType<SelfProfileIcon> SelfProfileIcon::Type{"SelfProfileIcon", PlayerIcon::Type};

void PlayerUsername::Set(std::string_view username, int code, std::string_view clanName, bool showName) {
    // Without a name label the clan label isn't touched either.
    if (!_text) return;
    std::string shown = Verbatim(username);
    // Code 0 is a real code and is shown; the default of -1 in NameplateContent is not.
    if (code >= 0 && _showCode) shown = Utils::Extensions::FormatAsUsername(shown, code, _codeColor);
    // Name and code must both match, since another player may bear the same name.
    const bool isSelf = username == Storage::Account->Username() && code == Storage::Account->UsernameCode();
    _text->SetText(isSelf ? InStyle(shown, _selfStyle) : shown);
    _text->GetObject()->SetActive(showName);

    if (!_clanText) return;
    // With a clan the term is emptied first, so that the clan's own name is the last thing
    // written.
    _clanText->SetTerm(clanName.empty() ? "CLANS/NO_CLAN" : "");
    if (!clanName.empty()) _clanText->SetText(Verbatim(clanName));
}

void PlayerUsername::SetFontMaterial(Material* material) {
    if (_text) _text->SetMaterial(material);
}

void SelfUsername::OnEnable() {
    // Each handler ignores what the event carries and reads everything anew, so one Set serves all
    // four events.
    _changes.push_back(Storage::Account->OnUsernameChangedEvent.Subscribe([this](const std::string&) { Set(); }));
    _changes.push_back(Storage::Account->OnUsernameCodeChangedEvent.Subscribe([this](int) { Set(); }));
    _changes.push_back(Clans::OnJoinedClan.Subscribe([this] { Set(); }));
    _changes.push_back(Clans::OnLeaveClan.Subscribe([this] { Set(); }));
    Set();
}

void SelfUsername::Set() {
    // Looked up on each call; without a PlayerUsername beside it nothing happens.
    auto* name = GetComponent<PlayerUsername>();
    if (!name) return;
    const std::optional<ClanState>& clan = Storage::Clan->State;
    // No clan is passed as an empty name, which PlayerUsername turns into its no-clan term.
    name->Set(Storage::Account->Username(), Storage::Account->UsernameCode(), clan ? clan->Name.c_str() : "", true);
}

void UserNameCodeIsolated::OnEnable() {
    _changes = Storage::Account->OnUsernameCodeChangedEvent.Subscribe<&UserNameCodeIsolated::Set>(this);
    // The event tells only of later changes, so the present code is written by hand.
    Set(Storage::Account->UsernameCode());
}

void UserNameCodeIsolated::Set(int code) {
    if (!_codeText) return;
    _codeText->SetText(InStyle(Utils::Extensions::FormatAsCode(code, _codeColor), _selfStyle));
    _codeText->GetObject()->SetActive(true);
}

void PlayerIcon::SetPlayerIcon(int iconId) {
    if (auto* image = GetComponent<Image>()) image->SetSprite(QelmSpriteMapper::Instance().GetPlayerIcon(iconId));
}

void SelfProfileIcon::OnEnable() {
    PlayerIcons& icons = Storage::Inventory->Icons;
    // Binds the base class's setter directly, as the event carries the new icon's id.
    _changes = icons.OnActiveIconChangedEvent.Subscribe<&PlayerIcon::SetPlayerIcon>(this);
    SetPlayerIcon(icons.ActiveIcon());
}

}  // namespace Vantrell::Game
