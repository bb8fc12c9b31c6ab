// For scene files: what has happened in the player's clan, the newest last, and the field for its message of the day.
#include "app/online/social_server.h"
#include "foundation/time/clock.h"
#include "model/account/player_account.h"
#include "model/display/labels.h"
#include "model/messages/clans.h"
#include "model/social/clan_ranks.h"
#include "model/social/clans.h"
#include "model/storage.h"
#include "platform/canvas/image.h"
#include "platform/objects/object_fields.h"
#include "platform/scenes/mappers.h"
#include "platform/touch/text_field.h"
#include "ui/social/clans/clan_routers.h"
#include "ui/social/clans/clan_words.h"
#include "widgets/labels/player_words.h"
#include "widgets/lists/auto_scrolling_list.h"

namespace Vantrell::Game {

// Lists the events of the clan as rows and sends the message of the day that a player writes. The
// list follows the events in Storage::Clan, picks one of two row templates by the event's type,
// and hands each event to the ClanEventView on its row. That view keeps a copy of the event, so
// that it can write its words again after a rename. The controller of the message works apart from
// the list: it fills its field from the screen's router and queues a request when the submitted
// text differs from it.
class ClanEventView final : public Component {
public:
    static const ObjectType<ClanEventView> Type;

    void Set(const ClanEvent& event) {
        _lastSet = event;
        // Whole seconds, cut off and not rounded: 59.9 becomes 59.
        const auto secondsAgo = static_cast<int64_t>((Current<Clock>().UtcNow() - event.Date()).TotalSeconds());
        // MinValue stands for an event without a date. Its label stays empty, and the seconds
        // above go unused.
        _date->SetText(event.Date() == DateTime::MinValue ? "" : Utils::Extensions::ToFormattedChatTime(secondsAgo));
        // The argument of value_or is evaluated even if the type has its own sprite, so Get(0)
        // runs for every event and the mapper needs an entry for 0.
        _icon->SetSprite(_icons->TryGet(static_cast<int>(event.Type)).value_or(_icons->Get(0)));
        SetMainText();
    }

private:
    void OnCreate() override {
        // The new name isn't taken from the event: the words are described afresh, whether or not
        // they mention the player.
        _renames = Storage::Account->OnUsernameChangedEvent.Subscribe([this](const std::string&) { SetMainText(); });
    }

    void SetMainText() {
        const ClanEventWords words = DescribeClanEvent(_lastSet);
        _username->GetObject()->SetActive(!words.Name.empty());
        _username->SetTerm(words.Name);
        if (_lastSet.Type == ClanEventType::MessageOfTheDay) {
            const std::string* text = _lastSet.TryGetArgument(0);
            // The message is what a player wrote, so it is set as text and not looked up as a
            // term. An event without the argument leaves the row's text empty.
            return _mainText->SetText(text ? ShownMotd(*text) : "");
        }
        // Parameters go before the term, so that a reused row doesn't pair the new term with the
        // values of its former event.
        _mainText->SetParameters(words.Parameters);
        _mainText->SetTerm(words.Term);
    }

    Ref<LocalizedText> _username, _mainText;
    Ref<Text> _date;
    Ref<Image> _icon;
    Ref<Core::Utils::Mappers::IntSpriteMapper> _icons;  // by the type's number; 0 for all others

    ClanEvent _lastSet;
    Subscription _renames;
};

const ObjectType<ClanEventView> ClanEventView::Type{
    "ClanEventView",
    Required<&ClanEventView::_username>(),
    Required<&ClanEventView::_mainText>(),
    Required<&ClanEventView::_date>(),
    Required<&ClanEventView::_icon>(),
    Required<&ClanEventView::_icons>(),
};

class ClanEventList final : public AutoScrollingList<ClanEvent> {
public:
    static const ObjectType<ClanEventList> Type;

private:
    struct ClanEventViewsHolder : RowView {
        // Which of the two templates the row was made from; IsRecyclable compares it with the next
        // event.
        bool IsMotd = false;
    };

    void OnStart() override {
        Follow(Storage::Clan->Events);
        _leaving = Clans::OnLeaveClan.Subscribe([this] { SetData(); });
    }

    bool IsMotd(int index) const { return _data[index].Type == ClanEventType::MessageOfTheDay; }
    std::unique_ptr<RowView> CreateViewsHolder(int index) override {
        auto view = MakeView<ClanEventViewsHolder>(IsMotd(index) ? *MessageOfTheDay : *SystemEvent);
        view->IsMotd = IsMotd(index);
        return view;
    }
    // The two kinds of rows are built from different templates, so a row can be reused just for
    // its own kind. The cast holds because CreateViewsHolder makes no other type of holder.
    bool IsRecyclable(const RowView& view, int index) const override {
        return static_cast<const ClanEventViewsHolder&>(view).IsMotd == IsMotd(index);
    }
    void UpdateViewsHolder(RowView& view) override {
        view.Root->GetComponent<ClanEventView>()->Set(_data[view.ItemIndex]);
    }

    Ref<SceneObject> SystemEvent, MessageOfTheDay;  // templates
    Subscription _leaving;
};

const ObjectType<ClanEventList> ClanEventList::Type{
    "ClanEventList",
    AnyAutoScrollingList::Type,
    Required<&ClanEventList::SystemEvent>(),
    Required<&ClanEventList::MessageOfTheDay>(),
};

// Its field has the clan's message, until the player writes another. The new one comes back as an event.
class ClanMOTDController final : public DataRouterView<RoutedClan> {
public:
    static const ObjectType<ClanMOTDController> Type;

    void Submit() { OnSetNewMOTD(_input->GetText()); }
    void OnSetNewMOTD(const std::string& newMOTD) {
        const Clans& clan = *Storage::Clan;
        // Rank and membership are looked up at the moment of sending, as they may have changed
        // since the screen opened.
        if (!clan.IsInClan() || !Utils::Extensions::CanChangeMOTD(clan.ClanRank)) return;
        // _shown is what the field was last filled with, so submitting it untouched sends nothing.
        // It isn't updated here; that is left to OnDataChanged.
        if (newMOTD != _shown) SocialServer::Instance().QueueRequest(SetClanMotdRequest{newMOTD});
    }

private:
    void OnDataChanged() override {
        const std::string current = Router->Get() ? Shortened(Router->Get()->MessageOfTheDay.Text, 200, 1) : "";
        // The exchange stores the new text and compares the former one with it. Other changes of
        // the details thus leave alone what the player is typing, and filling the field doesn't
        // count as the player's input.
        if (std::exchange(_shown, current) != current) _input->SetTextWithoutNotify(current);
    }

    Ref<TextField> _input;
    std::string _shown;
};

const ObjectType<ClanMOTDController> ClanMOTDController::Type{
    "ClanMOTDController",
    Required<&ClanMOTDController::_input>(),
    Operation<&ClanMOTDController::Submit>(),
    Operation<&ClanMOTDController::OnSetNewMOTD>(),
};

}  // namespace Vantrell::Game
