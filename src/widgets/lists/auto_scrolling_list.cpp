/*
 * Keeps a list at its newest row by means of one flag, which says whether to follow the end. The
 * player's scrolling sets it from where the list comes to lie; resizes and new rows only read it,
 * and a fresh set of rows turns it on again.
 */
#include "widgets/lists/auto_scrolling_list.h"

#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<AnyAutoScrollingList> AnyAutoScrollingList::Type{
    "AutoScrollingList",
    RecyclingList::Type,
    Field<&AnyAutoScrollingList::_loadingIndicator>(),
};

void AnyAutoScrollingList::OnWheel(Vector2 notches) {
    RecyclingList::OnWheel(notches);
    _autoScrollOnNew = IsAtEnd();
}

void AnyAutoScrollingList::OnLateFrame() {
    // Taken before the base class's step, so that a movement ending within that step still has its
    // resting place checked.
    const bool isMovedByPlayer = IsDragging() || GetVelocity() != 0;
    RecyclingList::OnLateFrame();
    if (isMovedByPlayer) _autoScrollOnNew = IsAtEnd();
}

void AnyAutoScrollingList::OnResize() {
    RecyclingList::OnResize();
    // Position 0 is the end of the list.
    if (_autoScrollOnNew) SetNormalizedPosition(0);
}

void AnyAutoScrollingList::OnItemsSet() {
    ShowLoadingIndicator(GetItemCount() == 0);
    _autoScrollOnNew = true;
    if (GetItemCount() > 0) SetNormalizedPosition(0);
}

void AnyAutoScrollingList::OnItemInserted() {
    constexpr float seconds = 0.2f;
    ShowLoadingIndicator(false);
    if (!_autoScrollOnNew) return;
    if (!IsWorking()) return SetNormalizedPosition(0);
    GlideTo([this] { return GetLargestOffset(); }, seconds, {});
}

void AnyAutoScrollingList::ShowLoadingIndicator(bool isShown) {
    if (_loadingIndicator) _loadingIndicator->SetActive(isShown);
}

}  // namespace Vantrell::Game
