/*
 * Packs game events into a bit stream and keeps the session's list of hits and blocks for the
 * views. Frame events enter through AddFrameEvent, which drops repeats and stamps the current
 * frame. Since Rewind erases what it undoes, the list stays sorted by frame.
 */
#include "simulation/session/race_events.h"

#include <algorithm>

#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

// Three bits hold 0 to 7, so at most seven events of one reliability fit into a message.
constexpr int HeaderBits = 3;  // of the count and of each type

std::vector<FrameEvent> Select(const std::vector<FrameEvent>& events, auto isWanted) {
    std::vector<FrameEvent> selected;
    std::ranges::copy_if(events, std::back_inserter(selected), isWanted);
    return selected;
}

}  // namespace

void QelmGameEvent::EncodeAllEvents(NOXBitStream& stream, std::span<const QelmGameEvent> events, bool reliable) {
    stream.WriteInt(static_cast<int>(std::ranges::count(events, reliable, &QelmGameEvent::IsReliable)), HeaderBits,
                    false);
    for (const QelmGameEvent& event : events) {
        if (event.IsReliable() == reliable) stream.WriteInt(event.Type, HeaderBits, false);
    }
}

void QelmGameEvent::DecodeAllEvents(NOXBitStream& stream, std::vector<QelmGameEvent>& events) {
    for (int left = stream.ReadInt(HeaderBits, false); left > 0; --left) {
        const int type = stream.ReadInt(HeaderBits, false);
        if (type == GameOver) {
            events.emplace_back(type);
        } else {
            // The bits of the unknown type have been read by now, so the next type is still read
            // from the right place.
            Core::Log::Loggers::Engine.Error("Cannot decode event {0}!", type);
        }
    }
}

bool FrameEvent::IsSameAs(const FrameEvent& other) const {
    // By id, because an entity that a rollback removed may come back as another object with the
    // same id.
    return What == other.What && Source->GetId() == other.Source->GetId() && Other->GetId() == other.Other->GetId();
}

bool FrameEvent::RequiresConfirmation() const {
    // For a block it is the owner of the source that counts; without an owner the event requires
    // confirmation.
    const Entity* concerned = What == Kind::Hit ? Other : Source->GetOwner();
    return !concerned || !concerned->IsLocalPlayer;
}

void QelmSession::AddFrameEvent_Hit(Entity& source, Entity& target, FrameEvent::ReactionFlags reaction) {
    AddFrameEvent({FrameEvent::Kind::Hit, &source, &target, reaction});
}

void QelmSession::AddFrameEvent_Block(Entity& source, Entity& blocked) {
    AddFrameEvent({FrameEvent::Kind::Block, &source, &blocked});
}

void QelmSession::AddFrameEvent(FrameEvent event) {
    // Of repeated reports the first stays, with its own frame and reaction, until it is removed.
    if (std::ranges::any_of(_frameEvents, [&](const FrameEvent& known) { return known.IsSameAs(event); })) return;
    event.Frame = _frameCounter;
    _frameEvents.push_back(event);
}

std::vector<FrameEvent> QelmSession::GetFrameEventsForEntity(const Entity& source) const {
    return Select(_frameEvents, [&](const FrameEvent& event) { return event.Source == &source; });
}

std::vector<FrameEvent> QelmSession::GetFrameEventsForEntityType(int entityType) const {
    return Select(_frameEvents, [&](const FrameEvent& event) { return event.Source->GetEntityType() == entityType; });
}

void QelmSession::RemoveAllPastEvents(int upToFrame) {
    std::erase_if(_frameEvents, [&](const FrameEvent& event) { return event.Frame <= upToFrame; });
}

}  // namespace Vantrell::Qelm
