/*
 * Sizes a crowd once from the ranks in the match, then works out each spectator's place, hop and
 * sway in every frame from the time and the seat alone. Nothing is stored per spectator:
 * SteadyChance gives the same answers each time, so the crowd stays itself while it moves.
 */
#include "race/track/scenery/wavy_dudes.h"

#include <algorithm>

#include "model/config/config.h"
#include "model/config/game_configuration.h"
#include "model/match/game_session_data.h"
#include "model/storage.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<WavyDudes> WavyDudes::Type{
    "WavyDudes",
    SceneryRenderer::Type,
    Field<&WavyDudes::_crowdType>(),
    Field<&WavyDudes::_count>(),
    Required<&WavyDudes::_sprites>(),
    Field<&WavyDudes::_width>(),
    Field<&WavyDudes::_scale>(),
    Field<&WavyDudes::_haze>(),
};

void WavyDudes::OnStart() {
    SceneryRenderer::OnStart();
    const Match* match = Storage::GameSessionData->GetMatch();
    if (!match) return;
    const GameConfiguration& game = Config::Game();
    int rank = 1;
    for (const auto& player : match->matchPlayers)
        rank = std::max(rank, GameConfiguration::GetRankFromTrophies(player.state.trophies));

    const std::vector<int>* sizesByType[] = {&game.CrowdSizeBackGroundBig, &game.CrowdSizeBackGroundSmall,
                                             &game.CrowdSizeForeGround1, &game.CrowdSizeForeGround2};
    const std::vector<int>& sizes = *sizesByType[static_cast<size_t>(_crowdType) % std::size(sizesByType)];
    // Rank 1 takes the first size. A rank beyond the list leaves the count as it was set, and so
    // does the lack of a match.
    if (rank <= std::ssize(sizes)) _count = sizes[rank - 1];
}

void WavyDudes::KeepSprites() {
    for (const Ref<Sprite>& sprite : _sprites) Keep(sprite, 1);
}

void WavyDudes::Compose(Rect seen) {
    const Vector2 middle = GetWorldPosition().XY();
    if (_sprites.empty() || std::abs(middle.X - seen.Center().X) > seen.Size.X + _width) return;
    // Rows at different places get different numbers, as a rule, and so don't move alike: (4, 1)
    // gives 19.
    const int row = int(middle.X * 3 + middle.Y * 7);
    // The time starts over each hour, since a float would lose the fractions of a large number and
    // the movement would stutter.
    const auto time = static_cast<float>(std::fmod(FrameTime::Now().SinceLaunch, 3600));
    // Every second one stands before its neighbours.
    for (const int first : {0, 1}) {
        for (int seat = first; seat < _count; seat += 2) {
            const auto chance = [&](int question) { return SteadyChance(seat, row * 8 + question); };
            const Sprite* look = _sprites[(size_t(std::abs(row)) + size_t(seat)) % _sprites.size()];
            // From 4.5 to 6.5 radians a second, each with a start of its own.
            const float beat = time * (4.5f + 2 * chance(0)) + 6 * chance(1);
            // With 8 seats over a width of 10, seat 0 stands between -4.56 and -4.19 from the
            // middle. The absolute sine makes a bounce that never goes below the ground; those in
            // front stand 0.15 lower.
            const Vector2 place(((float(seat) + 0.35f + 0.3f * chance(2)) / float(_count) - 0.5f) * _width,
                                std::abs(std::sin(beat)) * (0.15f + 0.25f * chance(3)) - 0.15f * float(first));
            const Scatter::Item spectator{
                .Look = look, .Scale = _scale * (0.88f + 0.16f * chance(4)), .IsFlipped = chance(5) < 0.5f};
            // The cosine leans them most at landing, to alternate sides, and sets them upright at
            // the top of the hop.
            if (look) AddSprite(spectator, middle + place, _haze, 0.1f * std::cos(beat));
        }
    }
}

}  // namespace Vantrell::Game
