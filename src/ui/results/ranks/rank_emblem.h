// How the screens of ranks show one: the large emblem and the name.
#pragma once

#include "platform/canvas/image.h"
#include "platform/text/localized_text.h"

namespace Vantrell::Game {

enum class RankKind : bool { Animal, Team };

void ShowRankEmblem(Image& image, int rank, RankKind kind);  // a rank without one leaves the image as it is
void ShowRankName(LocalizedText& label, int rank);

}  // namespace Vantrell::Game
