// The plate below the selected player's or team's animals.
#pragma once

#include "model/messages/leaderboards.h"
#include "platform/canvas/canvas_group.h"
#include "platform/canvas/image.h"
#include "platform/text/text.h"

namespace Vantrell::Game {

// A plate with a name and a rating that starts hidden and appears with the first stats it is
// given. Whoever owns it calls SetVisible(false) when the selection goes, and the next
// SetPlayerStats or SetTeamStats brings it back.
class LeaderboardDisplayStats final : public Component {
public:
    static const ObjectType<LeaderboardDisplayStats> Type;

    // Both make it visible.
    void SetPlayerStats(const LeaderboardPlayerDetails& details, const std::string& playerUsername);
    void SetTeamStats(const LeaderboardDuosDetails& details, const std::string& teamName);
    void SetVisible(bool visible);

private:
    void OnCreate() override { SetVisible(false); }
    void Show(const std::string& name, int rating);

    Ref<Text> _playerNameLabel, _trophiesLabel;
    Ref<Image> _rankIcon;
    Ref<CanvasGroup> _canvasGroup;
};

}  // namespace Vantrell::Game
