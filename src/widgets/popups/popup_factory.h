// Makes bubbles from the shared template or from another one. They come hidden, and go with the element that they are
// shown at.
//   PopupFactory::CreateFor(*button, {.Title = "SHOP/SOLD_OUT"})->SetDuration(2).ShowAt(button);
#pragma once

#include <string_view>

#include "widgets/popups/popup_bubble.h"

namespace Vantrell::Game {

struct BubbleContent {
    const SceneObject* Template = nullptr;  // none: the shared one
    Sprite* Icon = nullptr;
    PopupBubble::Term Title{}, Description{};
};

// All give null when there is no template, or when it is no bubble.
class PopupFactory {
public:
    static constexpr std::string_view ResourcesPath = "Prefabs/UI/PopupBubble";

    // A new one, for a caller that keeps it.
    static PopupBubble* Create(const BubbleContent& content = {});
    // For a caller that asks again and again: the hidden one that an earlier call left at the target, if there is one.
    static PopupBubble* CreateFor(const SceneObject& target, const BubbleContent& content = {});

    static PopupBubble* Spawn(const SceneObject* bubbleTemplate);
    static const SceneObject* Load();
};

}  // namespace Vantrell::Game
