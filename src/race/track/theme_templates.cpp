/*
 * Looks up a template in two steps, first the kind by its id, then the theme among the entries of
 * that kind, and reports a failure by throwing instead of returning an empty name.
 */
#include "race/track/theme_templates.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/format.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

// The return type is deduced from the body, so this has to be defined before anything that uses
// it.
constexpr auto ThemeTemplateMapper::ThemeTemplateEntry::Fields() {
    return FieldList(Field<&ThemeTemplateEntry::Theme>(), Field<&ThemeTemplateEntry::Template>());
}

constexpr auto ThemeTemplateMapper::ThemeTemplateObject::Fields() {
    using Self = ThemeTemplateObject;
    return FieldList(Field<&Self::Id>(), Field<&Self::DefaultTemplate>(), Field<&Self::Entries>());
}

const ObjectType<ThemeTemplateMapper> ThemeTemplateMapper::Type{"ThemeTemplateMapper",
                                                                Required<&ThemeTemplateMapper::ThemedTemplates>()};

// The result refers to a string inside this asset and is valid only as long as that stays
// unchanged. Of several matches, the first counts.
const std::string& ThemeTemplateMapper::FindVariant(std::string_view id, Qelm::QelmTheme theme) const {
    const auto kind = std::ranges::find(ThemedTemplates, id, &ThemeTemplateObject::Id);
    if (kind != ThemedTemplates.end()) {
        const auto entry = std::ranges::find(kind->Entries, theme, &ThemeTemplateEntry::Theme);
        const std::string& variant = entry == kind->Entries.end() ? kind->DefaultTemplate : entry->Template;
        // An unknown id and an empty name end alike, in the exception below.
        if (!variant.empty()) return variant;
    }
    throw std::runtime_error(Format("{0} has no template for {1}, not even a default", GetName(), id));
}

}  // namespace Vantrell::Game
