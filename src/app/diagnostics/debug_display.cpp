/*
 * Keeps one table of texts per world, with a flag that tells a reader whether to draw it again.
 * Store raises the flag for a new id or another text, and FetchData lowers it.
 */
#include "app/diagnostics/debug_display.h"

#include <algorithm>

#include "platform/frame/world_state.h"

namespace Vantrell::Game {

namespace {

struct DebugBoard {
    DebugDisplay::Entries entries;
    bool hasChanged = false;
};

}  // namespace

bool DebugDisplay::HasChanged() { return InWorld<DebugBoard>().hasChanged; }

const DebugDisplay::Entries& DebugDisplay::FetchData() {
    // A reference to the live table: a later Store shows in it, and may move its entries.
    auto& board = InWorld<DebugBoard>();
    board.hasChanged = false;
    return board.entries;
}

void DebugDisplay::Store(std::string_view id, std::string text) {
    auto& board = InWorld<DebugBoard>();
    const auto entry = std::ranges::find(board.entries, id, &Entries::value_type::first);
    if (entry == board.entries.end()) {
        board.entries.emplace_back(id, std::move(text));
    } else if (entry->second != text) {
        entry->second = std::move(text);
    } else {
        // Writing the same value again, as in each frame, leaves the flag as it was.
        return;
    }
    board.hasChanged = true;
}

}  // namespace Vantrell::Game
