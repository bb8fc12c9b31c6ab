/*
 * Turns a template and some content into a hidden bubble that the caller then shows. Both ways of
 * asking clone through Spawn and write the content in Fill, which lets null through, so a missing
 * template comes back to the caller as null. CreateFor first searches the target's children for a
 * bubble that it can use again.
 */
#include "widgets/popups/popup_factory.h"

#include "foundation/log.h"

namespace Vantrell::Game {

namespace {

PopupBubble* Fill(PopupBubble* bubble, const BubbleContent& content) {
    if (bubble) bubble->SetTitleTerm(content.Title).SetDescriptionTerm(content.Description).SetIcon(content.Icon);
    return bubble;
}

}  // namespace

PopupBubble* PopupFactory::Create(const BubbleContent& content) { return Fill(Spawn(content.Template), content); }

PopupBubble* PopupFactory::CreateFor(const SceneObject& target, const BubbleContent& content) {
    const SceneObject* original = content.Template ? content.Template : Load();
    if (!original) return nullptr;
    for (const SceneObject* child : target.GetChildren()) {
        auto* bubble = child->GetComponent<PopupBubble>();
        // Matching _madeFrom keeps bubbles of different templates apart. One that is still shown
        // is passed over, so a call during that time makes a second.
        if (bubble && bubble->_madeFrom == original && !bubble->IsShown()) return Fill(&bubble->Refresh(), content);
    }
    PopupBubble* bubble = Spawn(original);
    if (bubble) bubble->_madeFrom = original;
    return Fill(bubble, content);
}

PopupBubble* PopupFactory::Spawn(const SceneObject* bubbleTemplate) {
    const SceneObject* original = bubbleTemplate ? bubbleTemplate : Load();
    // Checked before cloning, so a template that is no bubble leaves no stray clone behind.
    if (!original || !original->GetComponent<PopupBubble>()) return nullptr;
    SceneObject* object = original->Clone();
    object->SetActive(false);
    return &object->GetComponent<PopupBubble>()->Refresh();
}

const SceneObject* PopupFactory::Load() {
    const SceneObject* original = FindTemplate(ResourcesPath);
    if (!original) {
        Core::Log::Loggers::System.Error(
            "Failed to load Popup Bubble Prefab object from resources. If the path has changed make sure to update "
            "PopupFactory.ResourcesPath");
    }
    return original;
}

}  // namespace Vantrell::Game
