/*
 * Shows how far the runners are between start and finish. OnStart makes one marker for each player
 * and a spot to go with it, at the same index. Each late frame writes fresh spots from the
 * runners' positions, lets GroupRaceBarSpots spread those that are too close, and has Place carry
 * them over to the markers. When everyone is done the bar plays its way out and stops.
 */
#include "race/hud/race_bar.h"

#include <algorithm>
#include <array>

#include "platform/objects/object_fields.h"
#include "race/driver/game_controller.h"
#include "race/hud/runner_badge.h"

namespace Vantrell::Game {

const ObjectType<RaceBar> RaceBar::Type{
    "RaceBar",
    Required<&RaceBar::_marker>(),
    Required<&RaceBar::_ownWay>(),
    Required<&RaceBar::_outSequencer>(),
    Field<&RaceBar::_groupingThreshold>(),
    Field<&RaceBar::_localPlayerScale>(),
    Field<&RaceBar::_groupedColor>(),
};

// Spreads close spots evenly around their mean. With a threshold of 10, spots at 100, 106 and 118
// form a group, as 118 is within the 20 that two members reach, and they move to 98, 108 and 118.
// There may be no more spots than MaxNumberOfPlayers.
void GroupRaceBarSpots(std::span<RaceBarSpot> spots, float threshold) {
    constexpr size_t most = Qelm::QelmSession::MaxNumberOfPlayers;
    struct Group {
        std::array<RaceBarSpot*, most> members;
        int size = 0;
        bool isTaken = false;
    };
    std::array<Group, most> groups;
    for (size_t i = 0; i < spots.size(); ++i) {
        Group& group = groups[i];
        if (group.isTaken || spots[i].HasFinished) continue;
        group.members[group.size++] = &spots[i];
        for (size_t j = i + 1; j < spots.size(); ++j) {
            if (spots[j].HasFinished || std::abs(spots[i].X - spots[j].X) >= threshold * group.size) continue;
            group.members[group.size++] = &spots[j];
            groups[j].isTaken = true;
        }
    }

    // Spots are moved only now, because the grouping above compares their original places.
    for (Group& group : groups) {
        const auto members = std::span(group.members).first(group.size);
        // Equal places are ordered by address, so that runners side by side don't swap from frame
        // to frame.
        std::ranges::sort(members, {}, [](const RaceBarSpot* spot) { return std::pair(spot->X, spot); });
        float middle = 0;
        for (const RaceBarSpot* member : members) middle += member->X / group.size;
        for (int k = 0; k < group.size; ++k) {
            *members[k] = {middle + threshold * (k - (group.size - 1) / 2.0f), false, group.size, k == 0};
        }
    }
}

void RaceBar::OnStart() {
    const Qelm::QelmSession* session = GameController::GetSession();
    if (!session) return SetEnabled(false);
    // The distance between the two is a divisor in OnLateFrame.
    if (session->FinishLinePos.X == session->PlayerSpawnPos.X) {
        Core::Log::Loggers::Game.Error("No START/FINISH line?");
        return SetEnabled(false);
    }
    for (Player* player : Player::GetPlayersList()) {
        SceneObject* object = _marker->Clone(_marker->GetParent());
        object->SetActive(true);
        RunnerBadge* badge = object->GetComponentInChildren<RunnerBadge>();
        badge->Show(*player);
        if (player->IsLocalPlayer()) badge->GetTransform().SetLocalScale({_localPlayerScale, _localPlayerScale, 1});
        _markers.push_back({badge, object->FindByName("Arrow")->GetComponent<Graphic>()});
    }
    _spots.resize(_markers.size());
}

void RaceBar::OnLateFrame() {
    const Qelm::QelmSession* session = GameController::GetSession();
    if (!session) return;
    const float width = _marker->GetParent()->GetTransform().GetSize().X;
    const auto fromStart = [&](Qelm::Vector2D place) {
        return NOX::FixedMath::ToFloat(place.X - session->PlayerSpawnPos.X);
    };
    for (size_t i = 0; i < _markers.size(); ++i) {
        const Qelm::PlayerEntity& runner = _markers[i].badge->GetRunner();
        const float share = fromStart(runner.GetPosition(0)) / fromStart(session->FinishLinePos);
        // The bar's middle is 0: at a width of 800, a quarter of the way is -200.
        _spots[i] = {width * (share - 0.5f), runner.ServerConfirmedDone};
        if (runner.IsLocalPlayer) _ownWay->SetFillAmount(share);
    }
    GroupRaceBarSpots(_spots, _groupingThreshold);
    for (size_t i = 0; i < _markers.size(); ++i) Place(_markers[i], _spots[i]);

    if (!std::ranges::all_of(_spots, &RaceBarSpot::HasFinished)) return;
    _outSequencer->Play();
    // Keeps the closing animation from starting again in the next frame.
    SetEnabled(false);
}

void RaceBar::Place(const Marker& marker, const RaceBarSpot& spot) const {
    SceneObject& object = *marker.badge->GetObject()->GetParent();
    object.SetActive(!spot.HasFinished);
    object.GetTransform().SetAnchoredPosition({spot.X, object.GetTransform().GetAnchoredPosition().Y});
    // The leader is drawn last.
    const int order = object.GetParent()->GetChildCount() - std::max(marker.badge->GetRunner().GetRacePosition(0), 1);
    if (object.GetSiblingIndex() != order) object.SetSiblingIndex(order);

    Transform& arrow = marker.arrow->GetTransform();
    marker.arrow->SetEnabled(spot.HasArrow);
    marker.arrow->SetColor(spot.GroupSize > 1 ? _groupedColor : marker.badge->GetColor());
    // The leftmost marker carries the group's arrow, moved to the middle: by 10 for three markers
    // 10 apart.
    arrow.SetAnchoredPosition({_groupingThreshold * (spot.GroupSize - 1) / 2, arrow.GetAnchoredPosition().Y});
}

}  // namespace Vantrell::Game
