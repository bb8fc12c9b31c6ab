/*
 * Merges text styles field by field, reads a style out of a material and looks up named styles. An
 * unset optional means that a style says nothing about that field, so layers can be applied in
 * turn and the later one wins. The named styles are found through the asset at each call.
 */
#include "platform/text/text_style.h"

#include "foundation/text/misspelling.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

void TextStyle::Apply(const TextStyle& other) {
    // Stays ahead of the loop: a style that brings both gradient and colour then sets its own
    // colour again, while one with only a gradient leaves none to tint it.
    if (other.Gradient) Color.reset();
    ForEachField<TextStyle>([&](const auto& field) {
        // A set field is replaced whole, so a new outline brings its width and colour together.
        if (other.*field.member) this->*field.member = other.*field.member;
    });
}

bool TextStyle::IsTextMaterial(const Material* material) { return material && material->HasProperty("_OutlineWidth"); }

TextStyle TextStyle::FromMaterial(const Material* material) {
    if (!IsTextMaterial(material)) return {};
    return {.Outline = Border{material->GetFloat("_OutlineWidth"), material->GetColor("_OutlineColor")},
            .Shadow = Vantrell::Shadow{.Offset = {material->GetFloat("_ShadowX"), material->GetFloat("_ShadowY")},
                                       .Blur = material->GetFloat("_ShadowBlur"),
                                       .Color = material->GetColor("_ShadowColor")}};
}

const ObjectType<TextStyles> TextStyles::Type{"TextStyles", Field<&TextStyles::_styles>()};

const TextStyle* TextStyles::Find(std::string_view name) {
    const TextStyles* all = name.empty() ? nullptr : FindAsset<TextStyles>("Text/Styles");
    if (!all) return nullptr;
    const auto found = all->_styles.find(name);
    return found == all->_styles.end() ? nullptr : &found->second;
}

void TextStyles::CheckName(const std::string& name) {
    if (Find(name)) return;
    const TextStyles* all = FindAsset<TextStyles>("Text/Styles");
    throw std::runtime_error("there is no style " + name + (all ? DidYouMeanKey(name, all->_styles) : ""));
}

}  // namespace Vantrell
