// What a player is doing, as friends see it. Servers share these numbers.
#pragma once

namespace Vantrell::Game {

enum class PlayerOnlineState : int {
    Unknown,
    Online,
    Offline,
    Playing,
    InParty,
    Animals,
    Customize,
    Social,
    Shop,
    DropTables,
    GameMode
};

constexpr bool IsOnline(PlayerOnlineState state) {
    return state != PlayerOnlineState::Unknown && state != PlayerOnlineState::Offline;
}

}  // namespace Vantrell::Game
