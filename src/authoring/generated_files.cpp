/*
 * Turns JSON documents into text, either on one line or broken over several, and reports generated
 * files whose content on disk differs from what would be generated now. Both layouts share the
 * same recursive writer for a single line. The comparison is exact, so a change to the spacing
 * here makes files laid out by it count as out of date until they are written again.
 */
#include "authoring/generated_files.h"

#include "foundation/format.h"
#include "foundation/json/document.h"
#include "foundation/services/data_files.h"

namespace Vantrell::Authoring {

namespace {

using Json::Node;

std::string Enclose(const Node& node, const std::string& content) {
    return node.is_array() ? '[' + content + ']' : '{' + content + '}';
}
// Elements of an array get no key, since items() names them by their index.
std::string KeyIn(const Node& node, const std::string& key) { return node.is_object() ? Json::ToJson(key) + ": " : ""; }
std::string WriteLine(const Node& node) {
    if (!node.is_structured()) return Json::ToJson(node);
    std::string line;
    // Nested values are written the same way, so an object holding a list becomes {"a": [1, 2]}.
    for (const auto& [key, value] : node.items()) {
        line += (line.empty() ? "" : ", ") + KeyIn(node, key) + WriteLine(value);
    }
    return Enclose(node, line);
}

// indent is where the closing bracket goes, column where the value itself begins, behind its key.
std::string Write(const Node& node, size_t indent = 0, size_t column = 0) {
    static constexpr size_t lineLength = 120;
    const std::string line = WriteLine(node);
    // Less than 120 leaves room for a comma after the value. Behind the key "Effects" at indent 2
    // the value starts in column 13, so up to 106 characters stay on the line. Simple values are
    // never broken, however long.
    if (!node.is_structured() || column + line.size() < lineLength) return line;
    std::string lines;
    for (const auto& [name, value] : node.items()) {
        const std::string key = KeyIn(node, name);
        lines += (lines.empty() ? "\n" : ",\n") + std::string(indent + 2, ' ') + key +
                 Write(value, indent + 2, indent + 2 + key.size());
    }
    return Enclose(node, lines + '\n' + std::string(indent, ' '));
}

}  // namespace

std::string WriteJsonLine(const Node& document) { return WriteLine(document); }
std::string LayOutJson(const Node& document) { return Write(document) + '\n'; }

void CheckUpToDate(AuthoredData& data, std::span<const GeneratedFile> files, std::string_view command) {
    for (const auto& [path, text] : files) {
        // A file that can't be read gives no text and so is reported like one that differs.
        if (Current<DataFiles>().Read(path) == text) continue;
        data.Report(path, "the whole file",
                    Format("it doesn't follow from what people wrote; run `author {0}`", command));
    }
}

}  // namespace Vantrell::Authoring
