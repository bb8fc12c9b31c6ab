/*
 * Gathers players into parties and passes news among their members. A frame arrives in OnFrame;
 * Connect seats its sender through Create or Join, and from then on Receive sorts what that sender
 * says. A member with a Line is a human behind a connection, one without is a resident, whose news
 * is raised as OnNewsForResident. Seat keeps humans ahead of residents and the first member leads,
 * so much of the code need only look at Members.front(). Nobody is in two parties, because Create
 * and Join call Remove before they seat anyone.
 */
#include "standin/backend/lobby/parties.h"

#include <cmath>

#include "economy/wardrobe.h"
#include "foundation/length_prefix.h"
#include "model/items/outfit.h"
#include "standin/backend/accounts/names.h"
#include "standin/backend/social/friendships.h"
#include "standin/common/secrets.h"

namespace Vantrell::Game::Backend {

namespace {

PartyMessage MessageOfType(PartyWire::MessageType type) {
    PartyMessage message;
    message.set_type(type);
    return message;
}

// Takes const and mutable parties alike. The result is null for who isn't a member, and it points
// into Members, so don't hold it while members come or go.
auto* MemberOf(auto& party, const std::string& playerId) {
    const auto member = std::ranges::find(party.Members, playerId, &Parties::Member::Id);
    return member == party.Members.end() ? nullptr : &*member;
}

// The first match is the only one, since a player is taken out of the old party before getting a
// place in another.
auto* PartyAmong(auto& parties, const std::string& playerId) {
    const auto party = std::ranges::find_if(parties, [&](auto& one) { return MemberOf(one, playerId) != nullptr; });
    return party == parties.end() ? nullptr : &*party;
}

// A client's choice may get here before the entry point has heard of it, so what the account allows is believed.
PartyWire::PlayerLobbyState CardOf(const World& world, const Player& player, const PartyWire::PlayerLobbyState& wish) {
    // Of the animal, a wish can change only which one is shown and its outfit. The rest, trophies
    // included, is copied from the account. If the animal isn't allowed, the wished outfit is
    // dropped too.
    const Qelm::AnimalState wished = Utils::Extensions::FromProtoState(wish.animalstate());
    const bool hasAnimal = Economy::CanUseAnimal(player, wished.id, world.EconomyRules());
    Qelm::AnimalState animal = hasAnimal ? player.Animals.at(wished.id) : player.Animal();
    if (hasAnimal && Economy::CanWear(player, animal.id, wished.outfit)) animal.outfit = wished.outfit;

    PartyWire::PlayerLobbyState card;
    card.set_playerid(player.Id);
    // Without a session the version stays unset here. Seat then fills it in for residents, and
    // ChangeCard carries the old one over.
    if (const auto session = world.Sessions.find(player.Id); session != world.Sessions.end()) {
        card.set_version(session->second.Version);
    }
    card.set_username(player.Name);
    card.set_usernamecode(player.NameCode);
    *card.mutable_animalstate() = Utils::Extensions::ToProtoState(animal);
    card.set_level(player.Level);
    card.set_trophies(animal.trophies);
    card.set_icon(Economy::CanShowIcon(player, wish.icon()) ? wish.icon() : player.Icon);
    // These two are taken as the client tells them; the account has no say in them.
    card.set_state(wish.state());
    card.set_readytoplay(wish.readytoplay());
    if (const Clan* clan = world.ClanOf(player)) {
        card.set_clanname(clan->State.Name);
        for (const int part : clan->State.Emblem.ToList()) card.add_clanbadge(part);
    }
    return card;
}

}  // namespace

// The listener's callbacks hold this object's address, so it must stay where it was built. A
// connection that closes before it was seated has an empty PlayerId, for which Remove finds no
// party and does nothing.
Parties::Parties(Backend::World& world)
    : _world(world),
      _listener({world.Settings.Address, world.Settings.Ports.Party},
                StandIn::Listener::Frames(Socket::ReadBigEndianHeader, MaxFrameLength,
                                          std::bind_front(&Parties::OnFrame, this)),
                [this](Connection& closed) { Remove(closed.PlayerId); }) {}

void Parties::OnFrame(Connection& from, Socket::ByteView frame) {
    PartyMessage message;
    if (!message.ParseFromArray(frame.data(), static_cast<int>(frame.size()))) return from.Close();
    // Heartbeats are answered before anything else is looked at, so they work on a connection that
    // has no player yet.
    if (message.type() == PartyWire::HEARTBEAT) {
        from.Send(Utils::Extensions::ToByteArrayWithLengthPrefix(MessageOfType(PartyWire::HEARTBEAT)));
    } else if (!from.PlayerId.empty()) {
        // The id is copied because Remove clears the connection's own PlayerId, which could
        // otherwise change under the code that is still using it.
        Receive(std::string(from.PlayerId), message);
    } else if (message.has_connectionrequest()) {
        Connect(from, message.connectionrequest());
    }
}

// Either seats the player on this line or answers with an error code and closes it. A mode that
// the enum doesn't know becomes QUICK_PLAY.
void Parties::Connect(Connection& line, const PartyWire::ConnectionRequest& request) {
    using Asked = PartyWire::ConnectionRequest;
    const bool isGenuine = MayConnect(request.playerid(), line);
    if (isGenuine && request.requesttype() == Asked::CREATE) {
        Create(request.playerid(),
               PartyWire::GameMode_IsValid(request.gamemode()) ? request.gamemode() : PartyWire::QUICK_PLAY, &line);
    } else if (!isGenuine || !Join(request.playerid(), request.partyid(), &line)) {
        const auto party = std::ranges::find(_parties, request.partyid(), &Party::Id);
        // Only a genuine player learns that a party is full. Every other refusal, also that of
        // someone who was sent away from a party with free seats, reads as not found.
        const bool isFull = isGenuine && party != _parties.end() && party->Members.size() >= MaxMembers;
        PartyMessage refusal = MessageOfType(PartyWire::CONNECT);
        refusal.mutable_connectionrequest()->set_errorcode(isFull ? Asked::PARTY_FULL : Asked::PARTY_NOT_FOUND);
        line.Send(Utils::Extensions::ToByteArrayWithLengthPrefix(refusal));
        line.Close();
    }
}

// Who has signed in anew since the first connection was made may have lost it without a word.
bool Parties::MayConnect(const std::string& playerId, const Connection& line) const {
    // The player must be signed in, and from the same address as this connection.
    const auto entry = _world.Sessions.find(playerId);
    if (entry == _world.Sessions.end() || entry->second.Address != line.Address) return false;
    const Party* party = PartyOf(playerId);
    const Member* member = party ? MemberOf(*party, playerId) : nullptr;
    // An open connection keeps its seat unless the sign-in is newer. Seated at second 90 and
    // signed in at 100, the player may connect again, and Remove then closes the old line; seated
    // at 120, the newcomer is refused.
    if (member && member->Line && member->Line->IsOpen() && member->Since >= entry->second.Since) return false;
    // The others' clients pass over news that they can't read, and would never see who is there.
    return PartyWire::PlayerLobbyState().ParseFromString(
        CardOf(_world, _world.Players.At(playerId), {}).SerializeAsString());
}

std::string Parties::Create(const std::string& playerId, PartyWire::GameMode mode, Connection* line) {
    Remove(playerId);
    Party& party = _parties.emplace_back(Party{StandIn::RandomText(24), mode});  // who knows the id may join
    Seat(party, playerId, line);
    return party.Id;
}

bool Parties::Join(const std::string& playerId, const std::string& partyId, Connection* line) {
    // Leaving comes first, even if the join then fails. It frees the player's own seat in a full
    // party, and it can dissolve the very party that is asked for, so the search must come after
    // it.
    Remove(playerId);
    const auto party = std::ranges::find(_parties, partyId, &Party::Id);
    if (party == _parties.end() || party->Members.size() >= MaxMembers || party->SentAway.contains(playerId))
        return false;
    Seat(*party, playerId, line);
    return true;
}

// Undoes what a kick left behind: Join turns away whoever is in SentAway.
void Parties::Welcome(const std::string& guestId, const std::string& partyId) {
    const auto party = std::ranges::find(_parties, partyId, &Party::Id);
    if (party != _parties.end()) party->SentAway.erase(guestId);
}

// Clients add a newcomer at the end. Where that isn't its place, they all get the whole party again.
void Parties::Seat(Party& party, const std::string& playerId, Connection* line) {
    // A human goes before the first resident, a resident to the end. With humans A and B and
    // resident R, a new human C makes A, B, C, R. In a party of residents alone, the human becomes
    // the first and so the leader.
    const auto place = line ? std::ranges::find(party.Members, nullptr, &Member::Line) : party.Members.end();
    const bool isLast = place == party.Members.end();
    Member& member = *party.Members.insert(
        place, {CardOf(_world, _world.Players.At(playerId), {}), line, Current<Clock>().Steady()});
    if (line) {
        // From here on OnFrame hands this connection's messages to Receive instead of waiting for
        // a connection request.
        line->PlayerId = playerId;
        _world.InParties.insert(playerId);
    }

    PartyMessage whole = MessageOfType(PartyWire::PARTY_STATE);
    whole.mutable_partystate()->set_partyid(party.Id);
    whole.mutable_partystate()->set_gamemode(party.Mode);
    // Leadership follows from the place, so the flag is set anew on every card. Residents show the
    // version of the first member.
    for (Member& each : party.Members) {
        each.Card.set_leader(&each == &party.Members.front());
        if (!each.Line) each.Card.set_version(party.Members.front().Card.version());
        *whole.mutable_partystate()->add_players() = each.Card;
    }
    Send(member, whole);
    // Built only after the loop, which has given the newcomer's card its leader flag and version.
    PartyMessage joined = MessageOfType(PartyWire::PLAYER_JOINED);
    *joined.mutable_playerjoinedmessage()->mutable_state() = member.Card;
    SendToOthers(party, playerId, joined);
    if (!isLast) SendToOthers(party, playerId, whole);
}

// Residents don't stay behind alone.
void Parties::Remove(std::string playerId, bool isKicked) {
    // The id is taken by value: callers may pass the connection's own PlayerId, which is cleared
    // below.
    Party* party = PartyAmong(_parties, playerId);
    if (!party) return;
    // A copy, as the member is erased before the news goes out, yet its line is still needed.
    const Member gone = *MemberOf(*party, playerId);
    if (isKicked) party->SentAway.insert(playerId);
    std::erase_if(party->Members, [&](const Member& member) { return member.Id() == playerId; });

    PartyMessage left = MessageOfType(PartyWire::PLAYER_LEFT);
    left.mutable_playerleftmessage()->set_playerid(playerId);
    left.mutable_playerleftmessage()->set_waskicked(isKicked);
    // Who is first after the erasure leads now. The id is sent even if the leader is still the
    // same.
    if (!party->Members.empty()) left.mutable_playerleftmessage()->set_newhostid(party->Members.front().Id());
    SendToOthers(*party, playerId, left);
    if (isKicked) Send(gone, left);
    if (gone.Line) {
        // Cleared before closing, so that the listener's callback for this connection finds no
        // party and doesn't remove the player again.
        gone.Line->PlayerId.clear();
        gone.Line->Close();
        _world.InParties.erase(playerId);
        if (!_world.Sessions.contains(playerId) && _world.Players.Find(playerId))
            AnnouncePresence(_world, _world.Players.At(playerId));
    }
    // As humans sit in front, a first member without a line means that only residents are left.
    if (party->Members.empty() || !party->Members.front().Line) {
        _parties.remove_if([&](const Party& one) { return &one == party; });
    }
}

// Clients give two kinds of message the same type, so each is known by what it holds.
void Parties::Receive(const std::string& playerId, const PartyMessage& message) {
    Party* party = PartyAmong(_parties, playerId);
    // ChangeCard looks the player up in the world without a check of its own, so an unknown one
    // must stop here.
    if (!party || !_world.Players.Find(playerId)) return;
    Member& member = *MemberOf(*party, playerId);
    if (message.has_setplayerlobbystate()) {
        ChangeCard(*party, member, message.setplayerlobbystate().lobbystate());
    } else if (message.has_playerstateupdate()) {
        member.Card.set_state(message.playerstateupdate().playerstate());
        PartyMessage presence = MessageOfType(PartyWire::UPDATE_STATE);
        presence.mutable_playerstateupdate()->set_playerid(playerId);
        presence.mutable_playerstateupdate()->set_playerstate(member.Card.state());
        SendToOthers(*party, playerId, presence);
    } else if (message.has_chatmessage()) {
        Chat(*party, member, CleanLine(message.chatmessage().messagetext()));
    } else if (message.has_reportedplayermessage()) {
        Report(*party, member, message.reportedplayermessage().targetplayer());
    } else if (&member == &party->Members.front()) {
        // Whatever is left is an order, and orders count only from the first member. From others
        // they are dropped silently.
        Lead(*party, message);
    }
}

void Parties::ChangeCard(Party& party, Member& member, const PartyWire::PlayerLobbyState& wish) {
    PartyMessage changed = MessageOfType(PartyWire::SET_PLAYER_LOBBY_STATE);
    changed.mutable_setplayerlobbystate()->set_playerid(member.Id());
    auto& card = *changed.mutable_setplayerlobbystate()->mutable_lobbystate();
    card = CardOf(_world, _world.Players.At(member.Id()), wish);
    // CardOf knows neither the leader nor the version a resident has borrowed, so both are set
    // here before the new card replaces the old.
    card.set_version(member.Card.version());
    card.set_leader(&member == &party.Members.front());
    member.Card = card;
    SendToOthers(party, member.Id(), changed);
}

void Parties::Chat(const Party& party, const Member& member, const std::string& text) {
    const TimeSpan now = Current<Clock>().Steady();
    // With the expired entries gone, any that is found has time left. Rounding up then tells at
    // least 1 second, even for the last 0.2.
    std::erase_if(_mutedUntil, [&](const auto& entry) { return entry.second <= now; });
    if (const auto muted = _mutedUntil.find(member.Id()); muted != _mutedUntil.end()) {
        const TimeSpan left = muted->second - now;
        PartyMessage refusal = MessageOfType(PartyWire::MUTED_PLAYER);
        refusal.mutable_mutedplayermessage()->set_secondsleft(static_cast<int>(std::ceil(left.TotalSeconds())));
        return Send(member, refusal);
    }
    if (text.empty()) return;
    PartyMessage line = MessageOfType(PartyWire::CHAT);
    line.mutable_chatmessage()->set_playerid(member.Id());
    line.mutable_chatmessage()->set_messagetext(text);
    line.mutable_chatmessage()->set_messagedbid(NewObjectId());
    // The empty sender matches no member, so the speaker gets the line back as well.
    SendToOthers(party, {}, line);
}

void Parties::Report(Party& party, const Member& by, const std::string& playerId) {
    Member* reported = MemberOf(party, playerId);
    if (!reported || reported == &by) return;
    // Reports are kept with the member and vanish when it leaves, but a mute is kept by player id
    // and follows the player into the next party.
    reported->ReportedBy.insert(by.Id());
    if (reported->ReportedBy.size() < 2) return;
    reported->ReportedBy.clear();
    _mutedUntil[playerId] = Current<Clock>().Steady() + MuteTime;
    // Says nothing in the party: the mute has just been set, so Chat answers the reported member
    // with the seconds left.
    Chat(party, *reported, {});
}

// Only the part that was understood is passed on: a message could hold others that would speak in the server's name.
void Parties::Lead(Party& party, const PartyMessage& message) {
    const std::string leaderId = party.Members.front().Id();
    if (message.has_playerleftmessage()) {
        const std::string& id = message.playerleftmessage().playerid();
        // A leader can't kick itself. Remove sends the news on its own and might dissolve the
        // party, so nothing may touch the party after it.
        if (id != leaderId && MemberOf(party, id)) Remove(id, true);
        return;
    }
    PartyMessage order;
    if (message.has_setgamemode() && PartyWire::GameMode_IsValid(message.setgamemode().gamemode())) {
        // Remembered as well as passed on, because Seat tells the mode to those who join later.
        party.Mode = message.setgamemode().gamemode();
        order.set_type(PartyWire::SET_GAME_MODE);
        *order.mutable_setgamemode() = message.setgamemode();
    } else if (message.has_setpregamestatemessage()) {
        // Humans have to declare themselves ready again, while residents are ready at once.
        for (Member& member : party.Members) member.Card.set_readytoplay(!member.Line);
        order.set_type(PartyWire::SET_PREGAME_STATE);
        *order.mutable_setpregamestatemessage() = message.setpregamestatemessage();
    } else if (message.has_startmatchmakingmessage()) {
        order.set_type(PartyWire::START_MATCHMAKING);
        *order.mutable_startmatchmakingmessage() = message.startmatchmakingmessage();
    } else {
        return;
    }
    SendToOthers(party, leaderId, order);
}

const Parties::Party* Parties::PartyOf(const std::string& playerId) const { return PartyAmong(_parties, playerId); }

bool Parties::IsWithHumans(const std::string& playerId) const {
    const Party* party = PartyOf(playerId);
    // The first member is enough to tell, since no resident sits before a human.
    return party && party->Members.front().Line;
}

void Parties::Send(const Member& to, const PartyMessage& message) {
    if (to.Line) return to.Line->Send(Utils::Extensions::ToByteArrayWithLengthPrefix(message));
    OnNewsForResident.Raise(to.Id(), message);
}

void Parties::SendToOthers(const Party& party, const std::string& senderId, const PartyMessage& message) {
    // Handlers of a resident's news mustn't add or remove members of this party on the spot, as
    // the loop is still walking through them.
    for (const Member& member : party.Members) {
        if (member.Id() != senderId) Send(member, message);
    }
}

}  // namespace Vantrell::Game::Backend
