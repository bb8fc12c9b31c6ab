/*
 * Runs the form that founds a clan, together with the two showcase banners beside it. Input is
 * cleaned and kept in fields, Refresh shows the banner and the price, and OnCreateClanClick checks
 * both terms and funds before it sends the request. The banner isn't kept in the form but in the
 * model's RandomEmblem, where the showcase and the banner editor find the same one.
 */
#include "ui/social/clans/forms/clan_create.h"

#include "app/online/social_server.h"
#include "app/screens/modal_dialogue.h"
#include "model/items/item_kinds.h"
#include "model/messages/clans.h"
#include "model/messages/error_codes.h"
#include "model/social/clan_rules.h"
#include "model/social/clans.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/objects/object_fields.h"
#include "ui/buying/cost_currency.h"
#include "ui/buying/currency_top_off.h"

namespace Vantrell::Game {

namespace {

// Can be null if the store has no such product, so both callers check it.
const Product* FindCharter() { return StoreConfiguration::GetProduct(Items::ClanCharter); }

}  // namespace

const ObjectType<ClanShowCaseBannersView> ClanShowCaseBannersView::Type{
    "ClanShowCaseBannersView",
    Required<&ClanShowCaseBannersView::_leftBanner>(),
    Required<&ClanShowCaseBannersView::_rightBanner>(),
};

void ClanShowCaseBannersView::OnStart() {
    _contexts = ClanScene->OnContextChanged.Subscribe([this] { SetBanners(); });
    // The subscription tells only of later changes of context.
    SetBanners();
}

// Members see their clan's emblem, others the one prepared for a new clan. Public, in effect, for
// ClanCreate too, which calls it after an edit because no context changes then.
void ClanShowCaseBannersView::SetBanners() {
    const Clans& clan = *Storage::Clan;
    for (const auto& banner : {_leftBanner, _rightBanner})
        banner->SetBannerView(clan.IsInClan() ? clan.State->Emblem : clan.RandomEmblem);
}

const ObjectType<ClanCreate> ClanCreate::Type{
    "ClanCreate",
    ClanTermsForm::Type,
    Required<&ClanCreate::_nameInput>(),
    Required<&ClanCreate::_cost>(),
    Required<&ClanCreate::_bannerView>(),
    Field<&ClanCreate::_showcaseBanners>(),
    Required<&ClanCreate::_bannerEditor>(),
    Field<&ClanCreate::_bannerPreview>(),
    Field<&ClanCreate::_showcase>(),
    Operation<&ClanCreate::OnCreateClanClick>(),
    Operation<&ClanCreate::OnEditBannerClicked>(),
};

void ClanCreate::OnEnable() {
    // The form opens on its overview, even if it was left with the banner editor open.
    _bannerEditor->SetActive(false);
    ClanTermsForm::OnEnable();
    // Buying currency can make the charter affordable, which changes how its cost is shown.
    // OnDisable clears the list, so opening the form again doesn't subscribe twice.
    _subscriptions.push_back(CurrencyTopOff::OnCurrencyTopOffPurchaseCompleted.Subscribe([this] { Refresh(); }));
}

void ClanCreate::OnDisable() {
    _subscriptions.clear();
    // Undoes what ShowBannerEditor did, in case the form is left during an edit.
    if (_showcase) _showcase->SetActive(true);
    if (_bannerPreview) _bannerPreview->SetActive(false);
}

void ClanCreate::OnInputFieldChanged() {
    _clanName = CleanClanName(_nameInput->GetText());
    // Writes the cleaned name back without notifying, since a notification would call this handler
    // again.
    if (_clanName != _nameInput->GetText()) _nameInput->SetTextWithoutNotify(_clanName);
    ClanTermsForm::OnInputFieldChanged();
}

bool ClanCreate::CanSubmit() const { return IsValidClanName(_clanName) && AreValidClanTags(_clanTags); }

void ClanCreate::Refresh() {
    ClanTermsForm::Refresh();
    _bannerView->SetBannerView(GetEmblem());
    if (const Product* charter = FindCharter())
        _cost->SetCost(charter->Price, CanAfford(charter->Currency, charter->Price), charter->Currency);
}

void ClanCreate::OnCreateClanClick() {
    // The terms are checked before the funds, so nobody is led to buy currency for a clan that
    // can't be founded yet.
    if (!CanSubmit())
        return ModalDialogue::Show("CLANS/MODAL_UNABLE_TO_CREATE_CLAN_HEADER",
                                   "CLANS/MODAL_UNABLE_TO_CREATE_CLAN_DESC");
    const Product* charter = FindCharter();
    // Without enough funds the click ends here, and the player has to click again after topping
    // up.
    if (charter && !EnsureFunds(charter->Currency, charter->Price)) return;
    _purchase.Send(
        CreateClanRequest{_clanName, GetEmblem(), _open, _sumTrophiesRequirement, _clanTags, {GetLanguage()}});
}

const Emblem& ClanCreate::GetEmblem() const { return Storage::Clan->RandomEmblem; }

void ClanCreate::OnApplyBannerClicked(const Emblem& emblem) {
    // Stored first, because the showcase and Refresh both read the banner from the model.
    Storage::Clan->RandomEmblem = emblem;
    ShowBannerEditor(false);
    _showcaseBanners->SetBanners();
    Refresh();
}

// The editor and its preview take the place of the overview and the showcase, so the two pairs are
// switched in opposite ways.
void ClanCreate::ShowBannerEditor(bool isShown) {
    _overview->SetActive(!isShown);
    _showcase->SetActive(!isShown);
    _bannerPreview->SetActive(isShown);
    _bannerEditor->SetActive(isShown);
}

}  // namespace Vantrell::Game
