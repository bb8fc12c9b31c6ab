// A reward that flies from where it was won to where it is kept. The counter there goes back to what the player had
// before, and counts up with each piece that arrives; however the flight ends, it then shows what the player owns.
//   Storage::Inventory->AddItem(Items::Coins, 250, false);
//   FlyReward(card.GetTransform(), {.ProductId = Items::Coins, .Amount = 250});
#pragma once

#include <functional>

#include "platform/objects/transform.h"

namespace Vantrell::Game {

struct FlyingReward {
    int ProductId = 0;
    int Amount = 0;           // the inventory has it already
    int StillToCome = 0;      // that it has as well, but which is shown later
    Transform* To = nullptr;  // none: the product's tracked counter. Without one nothing flies
    float Delay = 0;          // seconds
    std::function<void(float arrivedShare)> OnArrival{};  // for a bar that is to fill along
    std::function<void()> OnComplete{};  // also when nothing flew; not once the source's screen is gone
};

void FlyReward(Transform& from, FlyingReward reward);

}  // namespace Vantrell::Game
