/*
 * Looks up the emblem by kind and the name by id, and puts them into the view that the caller
 * hands over.
 */
#include "ui/results/ranks/rank_emblem.h"

#include <algorithm>

#include "foundation/text/unicode.h"
#include "model/config/game_configuration.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

void ShowRankEmblem(Image& image, int rank, RankKind kind) {
    const QelmSpriteMapper& sprites = QelmSpriteMapper::Instance();
    const RankEmblem* emblem =
        kind == RankKind::Team ? sprites.TryGetMedalRankEmblem(rank) : sprites.TryGetTrophyRankEmblem(rank);
    if (emblem) image.SetSprite(emblem->EmblemBig);
}

void ShowRankName(LocalizedText& label, int rank) {
    const std::vector<Rank>& ranks = Config::Game().Ranks;
    // Searched by id, so the order of the ranks doesn't matter; one named Gold gets the term
    // "RANKS/GOLD".
    const auto found = std::ranges::find(ranks, rank, &Rank::Id);
    label.SetTerm(found == ranks.end() ? "" : "RANKS/" + ToUpperAscii(found->Name));
}

}  // namespace Vantrell::Game
