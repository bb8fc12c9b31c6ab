/*
 * Shows the translation of a term with its parameters filled in. Setting a term or parameters, or
 * a change of language, leads to Translate, whose result goes to SetText. Translate looks up the
 * term, lets a whole number among the parameters choose the plural form and then fills in the
 * values. Left-aligned text moves to the right in languages read from there.
 */
#include "platform/text/localized_text.h"

#include "foundation/format.h"
#include "foundation/text/local_numbers.h"
#include "foundation/text/numbers.h"
#include "platform/canvas/mirroring.h"
#include "platform/objects/object_fields.h"
#include "platform/text/languages.h"
#include "platform/text/reading_direction.h"

namespace Vantrell {

namespace {

// In one go, so that what is put in is never taken for a parameter. Those without a value stay.
std::string Fill(std::string_view text, const ByName<std::string>& values, auto show) {
    std::string filled;
    // With only N = 2 known, "Lap {[N]} of {[MAX]}" becomes "Lap 2 of {[MAX]}". A "{[" that is
    // never closed ends the loop and is copied with the rest.
    for (size_t begin, end; (begin = text.find("{[")) != text.npos && (end = text.find("]}", begin)) != text.npos;) {
        const auto value = values.find(text.substr(begin + 2, end - begin - 2));
        filled += text.substr(0, value == values.end() ? end + 2 : begin);
        if (value != values.end()) filled += show(value->first, value->second);
        text.remove_prefix(end + 2);
    }
    return filled += text;
}

}  // namespace

const ObjectType<LocalizedText> LocalizedText::Type{
    "LocalizedText",
    Text::Type,
    Field<&LocalizedText::_term>(),
    Field<&LocalizedText::_parameters>(),
    Operation<&LocalizedText::SetTerm>(),
    CheckedBy<&LocalizedText::Check>(),
};

void LocalizedText::Check(JsonMistakes& mistakes) const {
    const auto text = Current<TextLookup>().Translate(_term);
    for (const auto& [name, value] : _parameters) {
        // An unknown term adds no mistake here, as there is no text to search for the parameter.
        if (!text || text->find("{[" + name + "]}") != text->npos) continue;
        mistakes.Add("_parameters." + name, Format("{0} has no such parameter: \"{1}\"", _term, *text));
    }
}

void LocalizedText::OnCreate() {
    _language = Languages::Get().OnChanged.Subscribe([this] {
        Refresh();
        // Needed even if the words stay the same, because the alignment follows the language's
        // direction.
        MarkLookChanged();
    });
    Refresh();
}

bool LocalizedText::HasTranslation() const { return IsKnownTerm(_term); }

void LocalizedText::SetTerm(const TermName& term) {
    _term = term;
    // Refresh would do nothing for an empty term and leave the old words standing.
    SetText(Translate());
}

void LocalizedText::SetParameter(const std::string& name, const std::string& value) {
    _parameters[name] = value;
    Refresh();
}

void LocalizedText::SetParameters(const TermParameters& parameters) {
    // Parameters that aren't named here keep their values, and the text is made only once for all.
    for (const auto& [name, value] : parameters) _parameters[name] = value;
    Refresh();
}

HorizontalAlignment LocalizedText::GetShownAlignment() const {
    const HorizontalAlignment align = GetHorizontalAlignment();
    if (align != HorizontalAlignment::Left || !Languages::Get().IsRightToLeft()) return align;
    // Only Left is ever turned, and in a mirrored canvas not even that.
    return IsInMirroredCanvas(GetObject()) ? align : HorizontalAlignment::Right;
}

void LocalizedText::Refresh() {
    if (!_term.empty()) SetText(Translate());
}

std::string LocalizedText::Translate() const {
    TextLookup& texts = Current<TextLookup>();
    // A term without a translation is shown itself.
    const std::string general = texts.Translate(_term).value_or(_term);
    std::optional<std::string> counted;
    // Fill serves only to visit the known parameters in the order of the text; its result is
    // dropped. The first whole number that finds a text decides: in "{[N]} of {[MAX]} laps" that
    // is N, if both are numbers.
    Fill(general, _parameters, [&](const std::string& name, const std::string& value) {
        const auto number = ParseNumber<int>(value);
        if (!counted && number) counted = texts.Translate(_term, name, *number);
        return "";
    });
    const std::string text = counted.value_or(general);
    // True for "{[A]}" but not for "{[A]}{[B]}", whose first "]}" comes before the end. A value
    // that is the whole text has no words around it to be isolated from.
    const bool isOneParameter = text.starts_with("{[") && text.find("]}") == text.size() - 2;
    return Fill(text, _parameters, [&](const std::string&, const std::string& value) {
        // A value may be a term itself and is then translated; any other goes through LocalNumber.
        const std::string words = texts.Translate(value).value_or(LocalNumber(value));
        return isOneParameter ? words : Isolated(words);
    });
}

}  // namespace Vantrell
