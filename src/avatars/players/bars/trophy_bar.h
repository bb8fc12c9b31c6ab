// An animal's way through its rank, with the rank's emblem; and its twin for a team's medals. The bar shows the share
// of the rank, the number is the total. Their templates are Widgets/TrophyBar and Widgets/MedalBar.
#pragma once

#include <optional>
#include <string_view>

#include "avatars/players/bars/post_race_bar.h"
#include "model/items/item_counts.h"
#include "platform/scenes/vant_event.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

// What a race has changed. For a team the trophies are its medals.
struct TrophyGain {
    int RankFrom = 1, RankTo = 1;
    int TrophiesFrom = 0, TrophiesTo = 0;
    ItemCounts Rewards;  // of a new rank; the inventory has them already
    bool FirstTimeReachedElitesWithAnAnimal = false;
    std::string AnimalName;
};

class PlayerTrophyBar : public PostRaceBar {
public:
    static const ObjectType<PlayerTrophyBar> Type;
    using PlayerId = std::optional<std::string_view>;  // none: the local player

    // Which screen celebrates a new rank. The sequence waits until it is closed, and then lets the rewards fly.
    enum class SceneOpenType : int { Default, MedalRank, TrophyRank };
    friend constexpr auto DeclaredNames(SceneOpenType) {
        using enum SceneOpenType;
        return std::array{std::pair{Default, "Default"}, std::pair{MedalRank, "MedalRank"},
                          std::pair{TrophyRank, "TrophyRank"}};
    }

    void Set(int rank, int trophies, int min, int max, PlayerId playerId = {});
    void SetStanding(int rank, int trophies, PlayerId playerId = {});  // within the rank's own range
    void UpdateIcon(int rankId, PlayerId playerId = {});
    using PostRaceBar::SetText;
    void SetText(const std::string& text);  // as it stands
    void SetClearStyle(bool clear);         // the number alone, as on other players' plates

    void DoSequence(TrophyGain gain, Action onComplete = {});

private:
    virtual const RankEmblem* FindEmblem(int rankId, PlayerId playerId) const;
    void PlayTickSound() const override;

    Routine PlayRanks(TrophyGain gain, Action onComplete);
    void QueueRankUp(int rank, int trophiesFrom, const TrophyGain& gain);
    void QueueCelebration(int rank, const TrophyGain& gain);
    void QueueLastRank(int rank, int trophiesFrom, int trophiesTo);
    void JuiceRewards(const ItemCounts& rewards);

    SceneOpenType _sceneOpenType = SceneOpenType::Default;
    Ref<Core::Utils::Events::VantEvent> _onTrophyBarFilled;
    Ref<Image> _rankIcon;
    std::vector<Ref<SceneObject>> _clearStyleObjects, _normalStyleObjects;
    Ref<Transform> _juiceFrom;           // none: the bar
    Ref<SceneObject> _coinTab, _gemTab;  // counters, which may be hidden until then
};

class TeamMedalBar final : public PlayerTrophyBar {
public:
    static const ObjectType<TeamMedalBar> Type;

private:
    const RankEmblem* FindEmblem(int rankId, PlayerId) const override;
};

}  // namespace Vantrell::Game
