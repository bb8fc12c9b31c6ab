/*
 * Shows a board as a scrolling list and keeps the player's own place in view beside it. Populate
 * turns each row into a model for one of three kinds of view, which OnCreate ties to their
 * templates. A view asks the Leaderboards scene who is selected and hands taps back to it.
 * PopulateWith also notes the index of the player's own row, from which OnLateFrame decides each
 * frame whether the separate own place shows and how long the list is.
 */
#include "ui/leaderboards/leaderboard_list.h"

#include <algorithm>

#include "platform/objects/object_fields.h"
#include "ui/leaderboards/leaderboard_rows.h"
#include "ui/leaderboards/leaderboards.h"

namespace Vantrell::Game {

namespace {

// Element isn't used inside, but it makes the models of plain and Elites players two different
// types, though both hold a LeaderboardPlayerRow.
template <class Element, class Row>
struct RankingModel : ModelBase {
    explicit RankingModel(Row row) : Info(std::move(row)) {}
    Row Info;
};

template <class Element, class Row, void (Leaderboards::*select)(const std::string&)>
class RankingView final : public ViewBase<RankingModel<Element, Row>> {
    void Update(const ModelBase& model) override {
        const Ref<Leaderboards> screen = BaseScene::TryGetScene<Leaderboards>();
        Element* element = this->Root->template GetComponent<Element>();
        // Set comes before the highlight, as it gives the element its id. The tap reads that id
        // when it happens, so an element filled again with another row reports the one it shows by
        // then.
        element->Set(
            this->ModelToType(model).Info, [screen, element] { (*screen.*select)(element->Id()); },
            screen->GetCurrentContext());
        element->Highlight.HardSetSelection(element->Id() == screen->LastSelectedId());
    }
};

using RankingElement = RankingView<PlayerLeaderboardElement, LeaderboardPlayerRow, &Leaderboards::HighlightPlayer>;
using ElitesRankingElement =
    RankingView<ElitesLeaderboardElement, LeaderboardPlayerRow, &Leaderboards::HighlightPlayer>;
using DuosRankingElement = RankingView<DuosLeaderboardElement, LeaderboardDuosRow, &Leaderboards::HighlightTeam>;

}  // namespace

constexpr auto LeaderboardScrollList::Templates::Fields() {
    return FieldList(Field<&Templates::RankingElement>(), Field<&Templates::DuosElement>(),
                     Field<&Templates::ElitesElement>());
}

const ObjectType<LeaderboardScrollList> LeaderboardScrollList::Type{
    "LeaderboardScrollList",
    MixedList::Type,
    Field<&LeaderboardScrollList::_templates>(),
    Required<&LeaderboardScrollList::_ownPlace>(),
    Field<&LeaderboardScrollList::_roomOfOwnPlace>(),
};

void LeaderboardScrollList::OnCreate() {
    AddKind<RankingElement>(_templates.RankingElement);
    AddKind<ElitesRankingElement>(_templates.ElitesElement);
    AddKind<DuosRankingElement>(_templates.DuosElement);
}

template <class View, class Row, class Own>
void LeaderboardScrollList::PopulateWith(const std::vector<Row>& rows, const Own& own, std::string Row::*id) {
    std::vector<std::shared_ptr<ModelBase>> models;
    for (const Row& row : rows) models.push_back(std::make_shared<typename View::Model>(row));
    Rows.Reset(std::move(models));
    // The first board after PopulateEmpty scrolls to the top, while one that replaces another
    // leaves the position alone. The exchange stands first so that an empty board sets the flag
    // too.
    if (!std::exchange(_hasBoard, true) && !rows.empty()) ScrollTo(0, 1);
    // With 50 rows and the player twelfth this is 11; without a row of their own it is 50, which
    // IsOwnRowInSight takes as out of sight.
    _ownIndex = own ? std::ranges::find(rows, (*own->row).*id, id) - rows.begin() : std::ssize(rows);
}

void LeaderboardScrollList::Populate(const LeaderboardPlayerResponse& board, Qelm::GameMode mode) {
    if (mode == Qelm::GameMode::QuickPlay) {
        return PopulateWith<RankingElement>(board.PlayerList, board.Highlight, &LeaderboardPlayerRow::rowId);
    }
    // Who has no points has no place.
    const bool hasPlace = board.Highlight && board.Highlight->row->rating != 0;
    // Leaderboards::ApplyResponseToUI makes the same test for the own place, and the two have to
    // agree: there the reason is shown, here no row is looked for.
    PopulateWith<ElitesRankingElement>(board.PlayerList, hasPlace ? board.Highlight : std::nullopt,
                                       &LeaderboardPlayerRow::rowId);
}

void LeaderboardScrollList::Populate(const GetDuosLeaderboardResponse& board) {
    PopulateWith<DuosRankingElement>(board.TeamList, board.Highlight, &LeaderboardDuosRow::teamId);
}

void LeaderboardScrollList::PopulateEmpty() {
    Rows.Reset({});
    _hasBoard = false;
}

// Above the own place, whether that is there just now or not.
bool LeaderboardScrollList::IsOwnRowInSight() const {
    const RowView* own = _ownIndex < GetItemCount() ? FindView(_ownIndex) : nullptr;
    if (!own) return false;
    const Transform &row = own->Root->GetTransform(), &place = _ownPlace->GetTransform(), &list = GetTransform();
    const Rect area = row.GetRect();
    const auto heightIn = [&](const Transform& other, float y) { return other.FromWorld(row.ToWorld({0, y, 0})).Y; };
    // The row's lower edge is held against the top of the own place and not against the end of the
    // list, which OnLateFrame moves; otherwise showing the place could change the answer.
    return heightIn(place, area.Min.Y) >= place.GetRect().Max().Y &&
           heightIn(list, area.Max().Y) <= list.GetRect().Max().Y;
}

void LeaderboardScrollList::OnLateFrame() {
    MixedList::OnLateFrame();
    const bool showsOwnPlace = _hasBoard && !IsOwnRowInSight();
    if (showsOwnPlace == _ownPlace->IsActiveSelf()) return;
    _ownPlace->SetActive(showsOwnPlace);
    RectangleLayout layout = GetTransform().GetLayout();
    // With a room of 80 the list gets 80 shorter and moves up by 40, so with its pivot in the
    // middle the upper edge stays put. This runs at a change alone, so the layout at the start has
    // to suit whether the place is active then.
    const float growth = showsOwnPlace ? -_roomOfOwnPlace : _roomOfOwnPlace;
    layout.SizeDelta.Y += growth;
    layout.AnchoredPosition.Y -= growth / 2;
    GetTransform().SetLayout(layout);
}

void LeaderboardScrollList::ShowSelection(const std::string& id) {
    // Rows without a view need nothing here: they read LastSelectedId from the screen when they
    // are updated.
    for (const RowView* view : GetVisibleViews()) {
        LeaderboardElement* element = view->Root->GetComponent<LeaderboardElement>();
        element->Highlight.SetHighlight(element->Id() == id);
    }
}

}  // namespace Vantrell::Game
