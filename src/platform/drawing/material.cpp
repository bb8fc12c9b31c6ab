/*
 * Answers what a shader is to be given: a value set on the material wins, else the shader's
 * default counts. Check compares the names read from a file with the shader's properties, while
 * the setters take any name.
 */
#include "platform/drawing/material.h"

#include "foundation/format.h"
#include "foundation/text/misspelling.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

const ObjectType<Material> Material::Type{
    "Material",
    Required<&Material::_shader>(),
    Field<&Material::_colors>(),
    Field<&Material::_floats>(),
    Field<&Material::_textures>(),
    Field<&Material::_queue>(),
    Field<&Material::_keywords>(),
    CheckedBy<&Material::Check>(),
};

void Material::Check(JsonMistakes& mistakes) const {
    const auto check = [&](std::string_view field, const auto& values) {
        for (const auto& [name, value] : values) {
            if (HasProperty(name)) continue;
            // The mistake is filed under field and name, such as "_floats._Middle", and the loop
            // goes on, so one pass reports all unknown names.
            mistakes.Add(Format("{0}.{1}", field, name),
                         Format("the shader {0} has no such property{1}", _shader->GetName(),
                                DidYouMeanKey(name, _shader->Properties)));
        }
    };
    check("_colors", _colors);
    check("_floats", _floats);
    check("_textures", _textures);
}

// Fields are copied one by one, so a new field must be added here as well. The textures themselves
// stay shared with the original.
std::unique_ptr<Material> Material::Copy() const {
    auto copy = std::make_unique<Material>();
    copy->_shader = _shader;
    copy->_colors = _colors;
    copy->_floats = _floats;
    copy->_textures = _textures;
    copy->_queue = _queue;
    copy->_keywords = _keywords;
    return copy;
}

bool Material::HasProperty(std::string_view name) const { return _shader && _shader->Properties.contains(name); }

std::array<float, 4> Material::GetDefault(std::string_view name) const {
    // Four zeros when there is no shader or it lacks the property, so the getters need no check of
    // their own.
    return HasProperty(name) ? _shader->Properties.find(name)->second.Default : std::array<float, 4>{};
}

Color Material::GetColor(std::string_view name) const {
    if (const auto set = _colors.find(name); set != _colors.end()) return set->second;
    const auto [red, green, blue, alpha] = GetDefault(name);
    return {red, green, blue, alpha};
}

float Material::GetFloat(std::string_view name) const {
    const auto set = _floats.find(name);
    // A default always has four numbers; a float is the first of them.
    return set != _floats.end() ? set->second : GetDefault(name)[0];
}

Texture* Material::GetTexture(std::string_view name) const {
    const auto set = _textures.find(name);
    // Textures have no default here: null means that none was set.
    return set != _textures.end() ? set->second.Get() : nullptr;
}

int Material::GetQueue() const { return _queue.value_or(_shader ? _shader->Queue : RenderQueue::Transparent); }

void Material::SetKeyword(const std::string& keyword, bool isOn) {
    // Erased first even when switching on, so that a keyword never stands twice; one set again
    // moves to the end.
    std::erase(_keywords, keyword);
    if (isOn) _keywords.push_back(keyword);
}

}  // namespace Vantrell
