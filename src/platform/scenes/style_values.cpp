#include "platform/scenes/style_values.h"

#include <charconv>
#include <map>
#include <optional>

#include "foundation/json/document.h"
#include "foundation/log.h"
#include "foundation/services/data_files.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

namespace {

using Core::Log::Loggers;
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
            for (const auto& member : file.items()) {
                if (values.emplace(member.key(), Json::ToJson(member.value())).second) continue;
                Loggers::Scene.Error("{0}: {1}: another value has the same name", path, member.key());
            }
        } catch (const JsonError& error) {
            Loggers::Scene.Error("{0}", error.what());
        }
    }
    return values;
}

std::optional<std::string> WithOpacity(std::string_view json, std::string_view percentText) {
    int percent = 0;
    const auto [end, error] = std::from_chars(percentText.data(), percentText.data() + percentText.size(), percent);
    if (error != std::errc() || end != percentText.data() + percentText.size() || !json.starts_with('"')) return {};
    const auto color = Color::FromHex(json.substr(1, json.size() - 2));
    if (!color) return {};
    return Format("\"{0}\"", JsonForm<Color>::To(color->WithAlpha(static_cast<float>(percent) / 100)));
}

std::string FillIn(std::string_view json, int depth);

std::optional<std::string> FindValue(std::string_view name, int depth) {
    auto& values = InWorld<StyleGuide>().values;
    if (!values) values = ReadValues();
    const size_t slash = name.find('/');
    const auto found = values->find(name.substr(0, slash));
    if (found == values->end() || depth == deepest) return {};
    const std::string value = FillIn(found->second, depth + 1);
    return slash == name.npos ? value : WithOpacity(value, name.substr(slash + 1));
}

std::string FillIn(std::string_view json, int depth) {
    std::string filled;
    for (size_t begin, end;
         (begin = json.find("\"$")) != json.npos && (end = json.find('"', begin + 1)) != json.npos;) {
        const bool isWithinText = begin > 0 && json[begin - 1] == '\\';
        const auto value = isWithinText ? std::nullopt : FindValue(json.substr(begin + 2, end - begin - 2), depth);
        filled += json.substr(0, value ? begin : end + 1);
        if (value) filled += *value;
        json.remove_prefix(end + 1);
    }
    return filled += json;
}

}  // namespace

std::string FillInStyle(std::string_view json) { return FillIn(json, 0); }

}  // namespace Vantrell
