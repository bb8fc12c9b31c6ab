// Tells what a part of the game is, which the player may not have unlocked yet. Its template is RunnersRoad/InfoPopup,
// a Widgets/Popup.
#pragma once

#include "widgets/popups/popup.h"

namespace Vantrell::Game {

class UnlockDemo;

class RunnersRoadInfoPopup final : public Popup {
public:
    static const ObjectType<RunnersRoadInfoPopup> Type;

    void InitInfoPopup(int productId);  // and opens it; nothing happens for a product that is no unlock

private:
    Ref<LocalizedText> _description;
    Ref<UnlockDemo> _demo;
};

}  // namespace Vantrell::Game
