/*
 * Writes a name and a rating on the plate for whoever is selected. SetPlayerStats and SetTeamStats
 * both go through Show, which makes the plate visible before it fills the labels; players may get
 * a rank icon besides. SetVisible hides by way of the canvas group and leaves the object active.
 */
#include "ui/leaderboards/leaderboard_stats.h"

#include "foundation/log.h"
#include "model/store/store_configuration.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

const ObjectType<LeaderboardDisplayStats> LeaderboardDisplayStats::Type{
    "LeaderboardDisplayStats",
    Required<&LeaderboardDisplayStats::_playerNameLabel>(),
    Required<&LeaderboardDisplayStats::_trophiesLabel>(),
    Field<&LeaderboardDisplayStats::_rankIcon>(),
    Required<&LeaderboardDisplayStats::_canvasGroup>(),
};

void LeaderboardDisplayStats::SetPlayerStats(const LeaderboardPlayerDetails& details,
                                             const std::string& playerUsername) {
    const Qelm::AnimalState& animal = details.Outfit;
    // An animal that the store configuration doesn't know is only logged; its trophies are shown
    // all the same.
    if (!StoreConfiguration::GetProduct(animal.id)) Core::Log::Loggers::Game.Info("Unkown animal {0}", animal.id);
    Show(playerUsername, animal.trophies);
    // Ranks below 1 are looked up as 1, so an animal of rank 0 gets the emblem of the first rank.
    const RankEmblem* emblem =
        QelmSpriteMapper::Instance().TryGetTrophyRankEmblem(std::max(animal.rank, 1), details.PlayerId);
    if (emblem) Utils::Extensions::SetSpriteSafe(_rankIcon, emblem->Emblem);
}

void LeaderboardDisplayStats::SetTeamStats(const LeaderboardDuosDetails& details, const std::string& teamName) {
    Show(teamName, details.medals);
}

void LeaderboardDisplayStats::Show(const std::string& name, int rating) {
    SetVisible(true);
    _playerNameLabel->SetText(name);
    _trophiesLabel->SetText(std::to_string(rating));
}

void LeaderboardDisplayStats::SetVisible(bool visible) {
    _canvasGroup->SetAlpha(visible ? 1 : 0);
    // A transparent group could still catch touches, so these are switched along with the alpha.
    _canvasGroup->SetTakesTouches(visible);
}

}  // namespace Vantrell::Game
