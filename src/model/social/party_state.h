// Invitations to parties, and the chat of the party that the player is in.
#pragma once

namespace Vantrell::Game {

class PartyState {};

}  // namespace Vantrell::Game
