/*
 * Clones a template picked by the amount over a parent object and fills in its number and picture.
 * TrySpawn finds the template, stretches the copy over the parent and hands product and amount to
 * the FloatingText inside it. Initialize then works on whichever of label and icon are set.
 */
#include "widgets/currency/floating_text.h"

#include "foundation/text/terms.h"
#include "model/tables/badge_templates.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<FloatingText> FloatingText::Type{
    "FloatingText",
    Field<&FloatingText::_icon>(),
    Field<&FloatingText::_paramsManager>(),
    Field<&FloatingText::_amountParam>(),
    Field<&FloatingText::_iconNameFormat>(),
    Field<&FloatingText::_iconAtlases>(),
    Operation<&FloatingText::Destroy>(),
};

SceneObject* FloatingText::TrySpawn(SceneObject& parent, const std::string& product, int amount) {
    // An empty name means that no template fits this amount, so it gives up before anything is
    // cloned.
    const std::string_view name = FloatingTextPrefabConfig::TryGetPrefab(amount);
    const SceneObject* original = name.empty() ? nullptr : FindTemplate(name);
    if (!original) return nullptr;
    SceneObject* element = original->Clone(&parent);
    element->GetTransform().SetLayout(
        {.AnchorMin = {0, 0}, .AnchorMax = {1, 1}, .AnchoredPosition = {0.5f, 0.5f}, .SizeDelta = {1, 1}});
    // The text may sit on a child that is still inactive, and a search of active ones alone would
    // miss it.
    if (auto* text = element->GetComponentInChildren<FloatingText>(Inactive::Include))
        text->Initialize(product, amount);
    return element;
}

void FloatingText::Initialize(const std::string& product, int amount) {
    if (_paramsManager) _paramsManager->SetParameter(_amountParam, amount);
    if (!_icon) return;
    const std::string name = Utils::StringUtils::FillParameter(_iconNameFormat, "ID", product);
    Sprite* sprite = nullptr;
    // The first atlas with a sprite of that name wins.
    for (const SpriteAtlas* atlas : _iconAtlases) {
        if (atlas && !sprite) sprite = atlas->GetSprite(name);
    }
    _icon->SetSprite(sprite);
    // With no sprite found the image is switched off instead of standing there blank.
    _icon->SetEnabled(sprite != nullptr);
}

}  // namespace Vantrell::Game
