/*
 * Puts the values of the style files into JSON texts before they are parsed. GetValues reads the
 * files once and keeps them in the world's StyleGuide. FillIn looks for texts that begin with '$'
 * and asks FindValue for each, which in turn runs FillIn on the value found, since values may name
 * others. Names that can't be resolved stay in the text, and FindUnknownStyleValues reports them
 * after parsing, when their place in the document is known.
 */
#include "platform/scenes/style_values.h"

#include <cctype>
#include <map>
#include <optional>

#include "foundation/format.h"
#include "foundation/json/document.h"
#include "foundation/services/data_files.h"
#include "foundation/text/misspelling.h"
#include "foundation/text/numbers.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "platform/scenes/data_check.h"

namespace Vantrell {

namespace {

using Values = std::map<std::string, std::string, std::less<>>;  // as JSON texts

constexpr int deepest = 8;  // values within values; a circle of them ends here with a name left over

struct StyleGuide {
    std::optional<Values> values;  // read when the first one is needed
};

Values ReadValues() {
    Values values;
    for (const std::string& path : Current<DataFiles>().List("style")) {
        if (!path.ends_with(".json")) continue;
        try {
            const Json::Node file = Json::ParseDocument(Current<DataFiles>().Read(path).value_or(""), path);
            Values own;
            for (const auto& member : file.items()) own.emplace(member.key(), Json::ToJson(member.value()));
            // Merging moves over the names that are new and leaves the rest in own, so the file
            // read first wins and the leftovers are the duplicates to report.
            values.merge(own);
            for (const auto& left : own) ReportDataMistake(path, left.first, "another file has a value of this name");
        } catch (const JsonError& error) {
            // A file that can't be parsed is reported and left out; the others still count.
            ReportDataMistake(path, error);
        }
    }
    return values;
}

const Values& GetValues() {
    auto& values = InWorld<StyleGuide>().values;
    if (!values) values = ReadValues();
    return *values;
}

// The value must be a JSON text that holds a colour, quotes included. For "$ink/25" the percent
// text is "25" and the alpha 0.25.
std::optional<std::string> WithOpacity(std::string_view json, std::string_view percentText) {
    const auto percent = ParseNumber<int>(percentText);
    if (!percent || !json.starts_with('"')) return {};
    const auto color = Color::FromHex(json.substr(1, json.size() - 2));
    if (!color) return {};
    return Format("\"{0}\"", JsonForm<Color>::To(color->WithAlpha(static_cast<float>(*percent) / 100)));
}

std::string FillIn(std::string_view json, int depth);

std::optional<std::string> FindValue(std::string_view name, int depth) {
    const Values& values = GetValues();
    const size_t slash = name.find('/');
    const auto found = values.find(name.substr(0, slash));
    // FillInStyle starts at depth 0, so eight values within each other are resolved and the ninth
    // name is left as it stands.
    if (found == values.end() || depth == deepest) return {};
    const std::string value = FillIn(found->second, depth + 1);
    return slash == name.npos ? value : WithOpacity(value, name.substr(slash + 1));
}

std::string FillIn(std::string_view json, int depth) {
    std::string filled;
    for (size_t begin, end;
         (begin = json.find("\"$")) != json.npos && (end = json.find('"', begin + 1)) != json.npos;) {
        // A quote after a backslash belongs to a longer text and doesn't begin one, so what
        // follows it is left alone.
        const bool isWithinText = begin > 0 && json[begin - 1] == '\\';
        const auto value = isWithinText ? std::nullopt : FindValue(json.substr(begin + 2, end - begin - 2), depth);
        // A found value brings its own quotes if it is a text, so the quotes around the name go
        // too: "$gap" can become the number 8. Without a value the name is copied unchanged.
        filled += json.substr(0, value ? begin : end + 1);
        if (value) filled += *value;
        json.remove_prefix(end + 1);
    }
    return filled += json;
}

std::string ExplainLeftOver(std::string_view text) {
    // For "$ink/25" this gives "ink"; without a slash the length is huge and substr takes the
    // rest.
    const std::string_view name = text.substr(1, text.find('/') - 1);
    if (!GetValues().contains(name))
        return Format("there is no value ${0} in style/{1}", name, DidYouMeanKey(name, GetValues()));
    if (text.find('/') == text.npos) return Format("{0} stands for itself in the end", text);
    return Format("{0}: only a colour takes an opacity, and that is a whole number", text);
}

}  // namespace

std::string FillInStyle(std::string_view json) { return FillIn(json, 0); }

bool FindUnknownStyleValues(const Json::Node& filled, JsonMistakes& mistakes) {
    // The caller's list may already hold mistakes, so the result goes by what was added here.
    const size_t before = mistakes.Found.size();
    if (filled.is_string()) {
        const std::string& text = filled.get_ref<const std::string&>();
        if (text.starts_with('$') && std::isalpha(static_cast<unsigned char>(text[1])))
            mistakes.Add("", ExplainLeftOver(text));
    } else if (filled.is_structured()) {
        for (const auto& inner : filled.items()) {
            if (!inner.value().is_string() && !inner.value().is_structured()) continue;
            mistakes.ReadWithin(filled.is_array() ? '[' + inner.key() + ']' : inner.key(),
                                [&] { FindUnknownStyleValues(inner.value(), mistakes); });
        }
    }
    return mistakes.Found.size() > before;
}

}  // namespace Vantrell
