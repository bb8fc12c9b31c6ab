/*
 * Makes the buttons of a choice by cloning a template, and leaves the marking of the selected one
 * to the caller.
 */
#include "ui/social/clans/forms/clan_choice.h"

#include "platform/objects/object_fields.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

const ObjectType<ClanChoice> ClanChoice::Type{
    "ClanChoice",
    Required<&ClanChoice::_picture>(),
    Required<&ClanChoice::_selectedMarker>(),
    Field<&ClanChoice::_caption>(),
};

ClanChoice* ClanChoice::Create(const SceneObject& choiceTemplate, SceneObject& container, std::string name,
                               std::function<void()> onClicked) {
    // The template must carry both a QelmButton and a ClanChoice. The clone lives below the
    // container; a caller that replaces its choices destroys their objects, as the banner editor
    // does.
    SceneObject* choice = choiceTemplate.Clone(&container);
    choice->Name = std::move(name);
    choice->GetComponent<QelmButton>()->OnPointerUpCallback.Add(std::move(onClicked));
    return choice->GetComponent<ClanChoice>();
}

}  // namespace Vantrell::Game
