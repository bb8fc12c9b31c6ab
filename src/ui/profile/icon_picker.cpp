// The grid from which the player picks a picture. A choice shows everywhere at once; server and party hear only of the
// last one, when the picker is hidden.
#include "app/online/player_choices.h"
#include "app/party/party_module.h"
#include "avatars/players/names/usernames.h"
#include "model/items/inventory.h"
#include "model/messages/account.h"
#include "model/storage.h"
#include "model/store/product.h"
#include "platform/lists/row_models.h"
#include "platform/objects/object_fields.h"
#include "widgets/lists/highlight_element.h"

namespace Vantrell::Game {

namespace {

// One picture in the grid. Cells do not know each other: Select writes the active icon into the
// inventory, and every enabled cell hears of it through the event and sets its own highlight.
class PlayerIconElement final : public Component {
public:
    static const ObjectType<PlayerIconElement> Type;

    void Set(int iconId) {
        _iconId = iconId;
        GetObject()->Name = std::to_string(iconId);
        _icon->SetPlayerIcon(iconId);
        // The event tells only of changes, so a newly filled cell has to read the present state
        // itself. Without this a reused view would keep the highlight of the icon it showed
        // before.
        _highlight.HardSetSelection(iconId == Storage::Inventory->Icons.ActiveIcon());
    }
    void Select() { Storage::Inventory->Icons.SetActiveIcon(_iconId); }

private:
    void OnEnable() override {
        // The callback reads _iconId when the event comes, so a cell that is filled with another
        // icon needs no new subscription. It holds a bare this, which is why OnDisable ends it.
        _changes = Storage::Inventory->Icons.OnActiveIconChangedEvent.Subscribe(
            [this](int iconId) { _highlight.SetHighlight(iconId == _iconId); });
    }
    void OnDisable() override { _changes.End(); }

    Ref<PlayerIcon> _icon;
    HighlightElement _highlight;

    int _iconId = 0;
    Subscription _changes;
};
const ObjectType<PlayerIconElement> PlayerIconElement::Type{
    "PlayerIconElement",
    Required<&PlayerIconElement::_icon>(),
    Field<&PlayerIconElement::_highlight>(),
    Operation<&PlayerIconElement::Select>(),
};

class PlayerIconsList final : public RecyclingList {
public:
    static const ObjectType<PlayerIconsList> Type;

    void ShowOwnIcons() {
        std::vector<int> ids;
        // Only the ids are kept in the rows, so no row holds on to a product of the inventory.
        for (const Product* icon : Storage::Inventory->Icons.GetAllAvailableIcons()) ids.push_back(icon->ProductId);
        _iconIds.Reset(std::move(ids));
    }

private:
    std::unique_ptr<RowView> CreateViewsHolder(int) override { return MakeView(*_cell); }
    void UpdateViewsHolder(RowView& view) override {
        view.Root->GetComponent<PlayerIconElement>()->Set(_iconIds[view.ItemIndex]);
    }

    Ref<SceneObject> _cell;
    RowModels<int> _iconIds{*this};
};
const ObjectType<PlayerIconsList> PlayerIconsList::Type{"PlayerIconsList", RecyclingList::Type,
                                                        Required<&PlayerIconsList::_cell>()};

class PlayerIconPicker final : public Component {
public:
    static const ObjectType<PlayerIconPicker> Type;

private:
    void OnEnable() override {
        // The mark against which OnDisable compares. It is taken anew each time the picker is
        // shown.
        _iconUponEntry = Storage::Inventory->Icons.ActiveIcon();
        _list->ShowOwnIcons();
    }

    void OnDisable() override {
        const int icon = Storage::Inventory->Icons.ActiveIcon();
        // Compares only the first and the last icon. Entering with 3 and picking 5, then 9, sends
        // one request with 9; picking 5 and then 3 again sends nothing.
        if (icon == _iconUponEntry) return;
        SendChoice(ChangePlayerIconRequest{icon});
        // The party card is a second copy of the icon, so it is changed as well, but only while
        // there is a party.
        if (!PartyModule::InParty()) return;
        PartyModule::Instance().ChangeOwnCard([icon](PartyModule::Card& card) { card.set_icon(icon); });
    }

    Ref<PlayerIconsList> _list;
    int _iconUponEntry = 0;
};
const ObjectType<PlayerIconPicker> PlayerIconPicker::Type{"PlayerIconPicker", Required<&PlayerIconPicker::_list>()};

}  // namespace

}  // namespace Vantrell::Game
