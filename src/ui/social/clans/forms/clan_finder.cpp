// For scene files: the open clans, and the form that narrows them down. The first answer is kept for the whole run, and
// each visit begins with it.
#include "app/online/social_server.h"
#include "avatars/players/names/clan_banner.h"
#include "foundation/format.h"
#include "model/messages/clans.h"
#include "model/social/clans.h"
#include "model/storage.h"
#include "platform/lists/row_models.h"
#include "platform/objects/object_fields.h"
#include "ui/social/clans/clan_inspect.h"
#include "ui/social/clans/clan_words.h"
#include "ui/social/clans/forms/clan_form.h"
#include "widgets/labels/player_words.h"
#include "widgets/screens/network_warning.h"

namespace Vantrell::Game {

// A row of the clan list. Rows are recycled, so Set has to overwrite each label as well as the id
// that a tap uses; a part left out would still show the clan that the row held before.
class ClanDiscoverListElement final : public Component {
public:
    static const ObjectType<ClanDiscoverListElement> Type;

    void Set(const OpenClanState& clan) {
        _clanId = clan.Id;
        _clanName->SetText(VerbatimName(clan.Name));
        _tags->SetText(ClanTagLine(clan.Tags));
        // A clan of 12 reads "12 / " followed by the model's limit, which is the same for all
        // rows.
        _amountOfMembers->SetText(Format("{0} / {1}", clan.Members, Clans::MaxClanMembers));
        _rating->SetText(std::to_string(clan.Rating));
        _emblem->SetBannerView(clan.Emblem);
    }
    void OnClick() {
        // The id stays empty until Set has run with a clan, so a tap on a row that was never
        // filled opens nothing.
        if (!_clanId.empty()) ClanInspect::Load(_clanId);
    }

private:
    Ref<Text> _clanName, _tags, _amountOfMembers, _rating;
    Ref<ClanSetBannerView> _emblem;
    std::string _clanId;
};

const ObjectType<ClanDiscoverListElement> ClanDiscoverListElement::Type{
    "ClanDiscoverListElement",
    Required<&ClanDiscoverListElement::_clanName>(),
    Required<&ClanDiscoverListElement::_tags>(),
    Required<&ClanDiscoverListElement::_amountOfMembers>(),
    Required<&ClanDiscoverListElement::_rating>(),
    Required<&ClanDiscoverListElement::_emblem>(),
    Operation<&ClanDiscoverListElement::OnClick>(),
};

// Shows the model's open clans. It never asks for them itself: a search elsewhere changes the
// model, the model's event calls SetData, and the rows are filled from the copy in _data.
class ClanDiscoverList final : public RecyclingList {
public:
    static const ObjectType<ClanDiscoverList> Type;

private:
    void OnCreate() override {
        // Subscribed at creation and not each time the list is shown, since one subscription
        // serves for as long as the list exists.
        _changes = Clans::OnClanDiscoverChanged.Subscribe([this] { SetData(); });
    }
    void OnStart() override {
        // Covers clans that reached the model before this list was there to hear the event. With
        // none, SetData must not run yet: it would hide the spinner and claim that nothing was
        // found while the first answer is still on its way.
        if (Storage::Clan->OpenClanStates.Count() > 0) SetData();
    }

    // Also runs for an answer without clans, which is how "none found" gets shown: the count is 0,
    // the spinner goes and the sign appears. With 5 clans both are off.
    void SetData() {
        _data.Reset(Storage::Clan->OpenClanStates.ToArray());
        _spinner->SetActive(false);
        _noneFound->SetActive(_data.GetCount() == 0);
        // A new result starts from a fixed scroll position, not from where the player had scrolled
        // to in the previous one.
        SetNormalizedPosition(1);
    }
    std::unique_ptr<RowView> CreateViewsHolder(int) override { return MakeView(*_row); }
    void UpdateViewsHolder(RowView& view) override {
        // ItemIndex counts in _data, so the rows must be drawn from the same copy that SetData
        // filled.
        view.Root->GetComponent<ClanDiscoverListElement>()->Set(_data[view.ItemIndex]);
    }

    Ref<SceneObject> _row;      // a template
    Ref<SceneObject> _spinner;  // until the first answer
    Ref<SceneObject> _noneFound;

    RowModels<OpenClanState> _data{*this};
    Subscription _changes;
};

const ObjectType<ClanDiscoverList> ClanDiscoverList::Type{
    "ClanDiscoverList",
    RecyclingList::Type,
    Required<&ClanDiscoverList::_row>(),
    Required<&ClanDiscoverList::_spinner>(),
    Required<&ClanDiscoverList::_noneFound>(),
};

// Starts the first search of a visit, and sends searches for the filter form. The answers don't
// come back here; the list hears of them through the model.
class ClanJoinSearch final : public Component {
public:
    static const ObjectType<ClanJoinSearch> Type;

    // Static, so that the filter form needs no reference to this component. An empty list of tags
    // is a valid filter, and the first search uses it.
    static void SearchWithFilter(std::vector<ClanTags> filterTags, std::string language) {
        SocialServer::Instance().QueueRequest(GetOpenClansRequest{std::move(filterTags), std::move(language)});
    }

private:
    void OnCreate() override {
        // A lost search is queued again with the same tags and language, or the list could wait
        // for an answer that never comes. Other kinds of request are left alone.
        _losses = SocialServer::OnRequestLost.Subscribe([](const Request& lost) {
            if (lost.As<GetOpenClansRequest>()) SocialServer::Instance().QueueRequest(lost);
        });
        Clans& clan = *Storage::Clan;
        // Nothing kept means that no first answer has arrived yet, so the widest search is sent:
        // no tags, and the first language of the list.
        if (clan.DefaultOpenClans.empty()) return SearchWithFilter({}, std::string(Clans::LANGUAGE_LIST[0]));
        // The kept answer replaces whatever the last filtered search left in the model, so a visit
        // doesn't begin with old filters applied.
        clan.OpenClanStates.ClearWith(clan.DefaultOpenClans);
        clan.OnGotOpenClans();
    }

    Subscription _losses;
};

const ObjectType<ClanJoinSearch> ClanJoinSearch::Type{"ClanJoinSearch"};

// Its object and the search panel take turns.
class ClanJoinFilters final : public ClanSelectedTagsProvider {
public:
    static const ObjectType<ClanJoinFilters> Type;

    void OnSearchWithFiltersClicked() {
        // Checked before anything closes: without a connection the form stays open, with the
        // player's choices in it.
        if (!NetworkWarning::RequireConnection()) return;
        OnCancelSearchClicked();
        // The tags are copied into the request, so the form still has them when it is opened
        // again.
        ClanJoinSearch::SearchWithFilter(_clanTags, GetLanguage());
    }
    void OnCancelSearchClicked() {
        _searchPanel->SetActive(true);
        GetObject()->SetActive(false);
    }

private:
    Ref<SceneObject> _searchPanel;
};

const ObjectType<ClanJoinFilters> ClanJoinFilters::Type{
    "ClanJoinFilters",
    ClanSelectedTagsProvider::Type,
    Field<&ClanJoinFilters::_searchPanel>(),
    Operation<&ClanJoinFilters::OnSearchWithFiltersClicked>(),
    Operation<&ClanJoinFilters::OnCancelSearchClicked>(),
};

}  // namespace Vantrell::Game
