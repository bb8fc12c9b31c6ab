// What a rewarded video is watched for. Its name is also the placement that the service is told.
#pragma once

#include <array>
#include <utility>

namespace Vantrell::Game {

enum class VideoType : int {
    GemVideo,
    DailyOffer,
    DailyOfferCoins,
    DailyOfferPawTokenDoubler,
    DailyAnimalXpDoubler,
    Unknown
};

constexpr auto DeclaredNames(VideoType) {
    using enum VideoType;
    return std::array{std::pair{GemVideo, "GemVideo"},
                      std::pair{DailyOffer, "DailyOffer"},
                      std::pair{DailyOfferCoins, "DailyOfferCoins"},
                      std::pair{DailyOfferPawTokenDoubler, "DailyOfferPawTokenDoubler"},
                      std::pair{DailyAnimalXpDoubler, "DailyAnimalXpDoubler"},
                      std::pair{Unknown, "Unknown"}};
}

}  // namespace Vantrell::Game
